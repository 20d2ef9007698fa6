/*
 * Reads an SVG icon from the program's resources, puts the colour asked for in place of its
 * currentColor, and paints it.
 */
#include "IconProvider.h"

#include <QFile>
#include <QPainter>
#include <QSvgRenderer>

QImage cIconProvider::requestImage(const QString &NameAndColour, QSize *Size, const QSize &RequestedSize)
{
    QFile File(":/VarrowComponents/icons/" + NameAndColour.section('/', 0, 0) + ".svg");
    if (!File.open(QFile::ReadOnly))
        return {};
    const QColor Colour('#' + NameAndColour.section('/', 1));
    QSvgRenderer Renderer(File.readAll().replace("currentColor", Colour.name().toLatin1()));

    QImage Icon(RequestedSize.isEmpty() ? Renderer.defaultSize() : RequestedSize, QImage::Format_ARGB32_Premultiplied);
    Icon.fill(Qt::transparent);
    QPainter Painter(&Icon);
    // The name of the colour leaves out its alpha, which comes back here as opacity: 80FF0000 is
    // drawn in #ff0000 at 128 / 255.
    Painter.setOpacity(Colour.alphaF());
    Renderer.render(&Painter);
    if (Size)
        *Size = Icon.size();
    return Icon;
}
