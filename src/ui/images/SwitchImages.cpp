/*
 * Stores an image for each state and look of a switch and paints the chosen one, stretched to fit,
 * onto a widget.
 */
#include "SwitchImages.h"

#include "DrawingUtility.h"

#include "base/Trace.h"

#include <QPainter>
#include <QWidget>

void cSwitchImages::SetPixmap(UBYTE State, eDisplayState DisplayState, const QImage &Image)
{
    // A state out of range makes at() throw. Filling an empty place leaves no trace.
    if (!std::exchange(mImages.at(State).at(DisplayState), Image).isNull())
        ERR_TRACE("cSwitchImages::SetPixmap() where a Pixmap already exists! Are you sure you meant to do this?");
}

void cSwitchImages::Paint(QWidget *Widget, UBYTE State, eDisplayState DisplayState, QMargins Offsets, bool Rotate) const
{
    if (!Widget || State >= mImages.size() || DisplayState >= NUMBER_OF_DISPLAY_STATES) {
        ERR_TRACE("cSwitchImages::Paint: mNumberOfStates: %d,  StateIndex: %d,  DisplayState: %d,  %s",
                  GetNumberOfStates(), State, DisplayState, Widget ? qPrintable(Widget->objectName()) : "NULL");
        return;
    }
    QPainter Painter(Widget);
    cDrawingUtility::SetHighQuality(Painter);
    QRect Target = Widget->rect() - Offsets;
    // Turned, a point (x, y) lands at (width - y, x), hence the swapped target. In a widget 40
    // wide, a left offset of 4 makes y run from 4 to 40, which is 36 down to 0 across the widget.
    if (Rotate) {
        Painter.translate(Widget->width(), 0);
        Painter.rotate(90);
        Target = QRect(Target.top(), Target.left(), Target.height(), Target.width());
    }
    Painter.drawImage(Target, mImages[State][DisplayState]);
}
