/*
 * Appends arcs and rounded outlines to paths that the callers own, changes images and colours, and
 * passes repaint requests to widgets. Both quarter functions end in one helper, and the rounded
 * rectangle with one flag for each corner ends in the one with two. Apart from the instance
 * pointer and the switch that holds back repaints, nothing is kept between calls.
 */
#include "DrawingUtility.h"

#include "ui/theme/GlobalObject.h"
#include "ui/theme/ScreenScaling.h"

#include <QPainter>
#include <QPainterPath>
#include <QSvgRenderer>
#include <QtMath>
#include <QWidget>

#include <span>

namespace {

// The arc starts at the current position, so its centre is worked out from there. Top left with
// the clock gives Start 0: from (0, 10) with radius 10 the centre is (10, 10), and the arc runs
// from 180 degrees to 90, ending at (10, 0). An unknown sector leaves the path as it was.
void DrawQuarter(QPainterPath &Path, eEllipseSector Sector, int Radius, bool Clockwise)
{
    if (Sector < SECTOR_TOP_LEFT || Sector > SECTOR_BOTTOM_LEFT) {
        ERR_TRACE("Unhandled enum value");
        return;
    }
    // Against the clock a quarter begins where the next one does with it.
    const int Start = (Sector + (Clockwise ? 0 : 1)) % 4;
    constexpr QPointF TO_CENTRE[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    const QPointF Centre = Path.currentPosition() + Radius * TO_CENTRE[Start];
    Path.arcTo(Centre.x() - Radius, Centre.y() - Radius, 2 * Radius, 2 * Radius, 180 - 90 * Start,
               Clockwise ? -90 : 90);
}

} // namespace

cDrawingUtility *gDrawingUtility = nullptr;

cDrawingUtility *cDrawingUtility::Instance()
{
    return GlobalObject(gDrawingUtility, "gDrawingUtility");
}

// The call is made at once on the widget's own thread and queued from any other. A null widget is
// ignored.
void cDrawingUtility::Update(QWidget *Widget)
{
    // Whether the widget is visible is for its own thread to see.
    if (Widget && mAllowUpdates)
        QMetaObject::invokeMethod(Widget, qOverload<>(&QWidget::update));
}

void cDrawingUtility::SetHighQuality(QPainter &Painter)
{
    Painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
}

void cDrawingUtility::DrawClockwiseQuarterEllipse(QPainterPath &Path, eEllipseSector Sector, int Radius)
{
    DrawQuarter(Path, Sector, Radius, true);
}

void cDrawingUtility::DrawAntiClockwiseQuarterEllipse(QPainterPath &Path, eEllipseSector Sector, int Radius)
{
    DrawQuarter(Path, Sector, Radius, false);
}

void cDrawingUtility::DrawMajorMinorRoundedRect(QPainterPath &Path, QRectF Rect, double Major, double Minor,
                                                bool TopLeft, bool TopRight, bool BottomRight, bool BottomLeft)
{
    DrawMajorMinorRoundedRect(Path, Rect, Major, Minor, {true, true, true, true},
                              {TopLeft, TopRight, BottomRight, BottomLeft});
}

void cDrawingUtility::DrawMajorMinorRoundedRect(QPainterPath &Path, QRectF Rect, double Major, double Minor,
                                                std::array<bool, 4> Rounded, std::array<bool, 4> IsMinor)
{
    const auto Square = [](double X, double Y, double Radius) { return QRectF(X, Y, 2 * Radius, 2 * Radius); };
    const auto Radius = [&](eEllipseSector Corner) { return !Rounded[Corner] ? 0 : IsMinor[Corner] ? Minor : Major; };
    const double TL = Radius(SECTOR_TOP_LEFT), TR = Radius(SECTOR_TOP_RIGHT);
    const double BR = Radius(SECTOR_BOTTOM_RIGHT), BL = Radius(SECTOR_BOTTOM_LEFT);

    // Each line stops one radius before its corner. From (0, 0) to (100, 40) with radius 10 the
    // top line ends at (90, 0), and the arc in the square at (80, 0) ends at (100, 10). With
    // radius 0 the line reaches the corner itself.
    Path.moveTo(Rect.left() + TL, Rect.top());
    Path.lineTo(Rect.right() - TR, Rect.top());
    Path.arcTo(Square(Rect.right() - 2 * TR, Rect.top(), TR), 90, -90);
    Path.lineTo(Rect.right(), Rect.bottom() - BR);
    Path.arcTo(Square(Rect.right() - 2 * BR, Rect.bottom() - 2 * BR, BR), 0, -90);
    Path.lineTo(Rect.left() + BL, Rect.bottom());
    Path.arcTo(Square(Rect.left(), Rect.bottom() - 2 * BL, BL), 270, -90);
    Path.lineTo(Rect.left(), Rect.top() + TL);
    Path.arcTo(Square(Rect.left(), Rect.top(), TL), 180, -90);
    Path.closeSubpath();
}

void cDrawingUtility::DrawEyeBrowOutline(QPainterPath &Path, QSize Size, double Angle, double Offset)
{
    const double Thickness = 8 * cScreenScaling::GetScalingFactor();
    const int Middle = Size.width() / 2;
    // Half the chord is Radius * sin(Angle / 2), which keeps both ends one thickness away from the
    // sides. A width of 200, a thickness of 8 and 60 degrees give 92 / 0.5 = 184, and an arc from
    // 120 degrees to 60.
    const double Radius = (Middle - Thickness) / std::sin(Angle / 2);
    const QRectF Square(Middle - Radius, Thickness / 2 + Offset, 2 * Radius, 2 * Radius);
    const double Degrees = qRadiansToDegrees(Angle);
    Path.arcMoveTo(Square, 90 + Degrees / 2);
    Path.arcTo(Square, 90 + Degrees / 2, -Degrees);
}

// The alpha replaces the old one and does not scale it, so a faint edge pixel becomes as opaque as
// the rest. After an alpha of 0 no later call brings the image back.
void cDrawingUtility::ApplyAlpha(QImage &Image, UBYTE Alpha)
{
    // Other formats have shorter lines, no alpha, or colours that depend on it.
    Image.convertTo(QImage::Format_ARGB32);
    for (int Y = 0; Y < Image.height(); ++Y) {
        for (QRgb &Pixel : std::span(reinterpret_cast<QRgb *>(Image.scanLine(Y)), std::size_t(Image.width()))) {
            if (qAlpha(Pixel) != 0)
                Pixel = qRgba(qRed(Pixel), qGreen(Pixel), qBlue(Pixel), Alpha);
        }
    }
}

QColor cDrawingUtility::TransformColour(const QColor &Colour, int Hue, int Saturation, int Value, int Alpha)
{
    const auto Limited = [](int Sum) { return std::clamp(Sum, 0, 255); };
    // The remainder keeps the sign of a negative sum, hence the second round: hue 10 and -30 give
    // -20, then 340.
    return QColor::fromHsv(((Colour.hue() + Hue) % 360 + 360) % 360, Limited(Colour.saturation() + Saturation),
                           Limited(Colour.value() + Value), Limited(Colour.alpha() + Alpha));
}

void cDrawingUtility::RotateByDegrees(QPixmap &Pixmap, double Degrees)
{
    Pixmap = Pixmap.transformed(QTransform().rotate(Degrees));
}

QImage cDrawingUtility::LoadSvgAtSize(const QString &Path, const QSize &Size)
{
    QImage Image(Size, QImage::Format_ARGB32);
    // A new QImage has undefined pixels, and the drawing may leave some of them untouched.
    Image.fill(Qt::transparent);
    QPainter Painter(&Image);
    SetHighQuality(Painter);
    QSvgRenderer(Path).render(&Painter, Image.rect());
    Painter.end();
    return Image;
}
