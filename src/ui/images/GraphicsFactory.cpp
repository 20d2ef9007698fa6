/*
 * Turns a name into a picture of a button. RenderImage puts together each name that it knows,
 * compares it with the one asked for, and lets RenderButton paint the match into a fresh image.
 * The tables are constants, so calls share nothing that changes.
 */
#include "GraphicsFactory.h"

#include "DrawingUtility.h"

#include <QPainter>
#include <QPainterPath>

namespace {

struct sButton {
    const char *mStyle;
    const char *mOnColour;
};

constexpr sButton BUTTONS[] = {
    {"BASIC_GREEN_RECT_BUTTON", "#39B54A"},  {"BASIC_GREY_RECT_BUTTON", "#7F7F7F"},
    {"BASIC_YELLOW_RECT_BUTTON", "#F9ED32"}, {"BASIC_RED_RECT_BUTTON", "#FF0000"},
    {"BASIC_BLUE_RECT_BUTTON", "#00AEEF"},
};
constexpr const char *OFF = " *OFF*", *ON = " *State:1*";
constexpr const char *UP = "", *DOWN = "DOWN*", *DISABLED = "DISABLED*";

QImage RenderButton(QSize Size, const QColor &Fill, bool IsDisabled)
{
    QImage Image(Size, QImage::Format_ARGB32_Premultiplied);
    Image.fill(Qt::transparent);
    QPainter Painter(&Image);
    Painter.setRenderHint(QPainter::Antialiasing);
    Painter.setOpacity(IsDisabled ? 0.4 : 1.0);
    Painter.setPen("#58595B");
    Painter.setBrush(Fill);
    QPainterPath Path;
    const double Radius = Size.height() / 5.0;
    // One pixel of margin keeps the outline inside the image. Both radii are equal, so the flags
    // make no difference.
    cDrawingUtility::DrawMajorMinorRoundedRect(Path, QRectF(QPointF(0, 0), Size).adjusted(1, 1, -1, -1), Radius, Radius,
                                               false, false, false, false);
    Painter.drawPath(Path);
    return Image;
}

} // namespace

QImage cGraphicsFactory::RenderImage(const QString &Name, QSize Size)
{
    if (Size.isEmpty())
        return {};
    for (const auto &[Style, OnColour] : BUTTONS) {
        for (const char *State : {OFF, ON}) {
            for (const char *Look : {UP, DOWN, DISABLED}) {
                if (Name != QLatin1String(Style) + QLatin1String(State) + QLatin1String(Look))
                    continue;
                // OFF and ON can be compared as pointers because the loop hands on those very
                // constants. A pressed button has its fill darkened to 100 / 130, about 77 percent
                // of its brightness.
                const QColor Fill = State == ON ? OnColour : "#3C3C3C";
                return RenderButton(Size, Look == DOWN ? Fill.darker(130) : Fill, Look == DISABLED);
            }
        }
    }
    return {};
}
