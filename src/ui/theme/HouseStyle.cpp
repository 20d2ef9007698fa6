#include "HouseStyle.h"

#include <QFont>
#include <QQuickStyle>
#include <QQuickWindow>

void UseHouseStyle()
{
    // The Material style, with the controls in its folder of our resources in place of Qt's.
    QQuickStyle::addStylePath(":/VarrowComponents");
    QQuickStyle::setStyle("Material");
    QQuickStyle::setFallbackStyle("Material");

    // Where Arial is missing its place takes a face that was drawn for screens, with figures of one width.
    QFont::insertSubstitution("Arial", "Roboto");

    // Drawn by the font engine: the scene graph's own glyphs blur at the sizes of a channel strip.
    QQuickWindow::setTextRenderType(QQuickWindow::NativeTextRendering);
}
