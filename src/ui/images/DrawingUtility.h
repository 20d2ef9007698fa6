#pragma once

#include "base/Types.h"

#include <QColor>
#include <QImage>

#include <array>
#include <atomic>

class QPainter;
class QPainterPath;
class QPixmap;
class QWidget;

/// The corner that a quarter of a circle rounds.
enum eEllipseSector : int { SECTOR_TOP_LEFT, SECTOR_TOP_RIGHT, SECTOR_BOTTOM_RIGHT, SECTOR_BOTTOM_LEFT };

/// Geometry, shapes and colours that several drawings share.
class cDrawingUtility {
public:
    /// Null, with a trace, before start-up has made it.
    static cDrawingUtility *Instance();

    static inline std::atomic<bool> mAllowUpdates = true;
    /// Asks for a repaint, from any thread, while updates are allowed.
    static void Update(QWidget *Widget);
    static void SetHighQuality(QPainter &Painter);

    /// By so much on every side.
    static QRect ShrunkRect(const QRect &Rect, int By) { return Rect.adjusted(By, By, -By, -By); }
    static QRectF ShrunkRectF(const QRectF &Rect, double By) { return Rect.adjusted(By, By, -By, -By); }
    static void ShrinkRect(QRect &Rect, int By) { Rect = ShrunkRect(Rect, By); }
    static void ShrinkRectF(QRectF &Rect, double By) { Rect = ShrunkRectF(Rect, By); }
    /// For QRect and QRectF.
    template <class tRect>
    static void CentreRectInRect(tRect &Inner, const tRect &Outer)
    {
        Inner.moveTo(Outer.left() + (Outer.width() - Inner.width()) / 2,
                     Outer.top() + (Outer.height() - Inner.height()) / 2);
    }

    /// Both go on from where the path stands.
    static void DrawClockwiseQuarterEllipse(QPainterPath &Path, eEllipseSector Sector, int Radius);
    static void DrawAntiClockwiseQuarterEllipse(QPainterPath &Path, eEllipseSector Sector, int Radius);

    /// Adds a closed rectangle, clockwise from its top left corner. A corner is rounded by the minor radius when its
    /// flag is set, else by the major one.
    static void DrawMajorMinorRoundedRect(QPainterPath &Path, QRectF Rect, double Major, double Minor, bool TopLeft,
                                          bool TopRight, bool BottomRight, bool BottomLeft);
    /// The same with sharp corners where they are not rounded. Flags go clockwise from the top left.
    static void DrawMajorMinorRoundedRect(QPainterPath &Path, QRectF Rect, double Major, double Minor,
                                          std::array<bool, 4> Rounded, std::array<bool, 4> IsMinor);

    /// The arc of a pan control: it spans the angle, in radians, across the width, Offset below its usual place.
    static void DrawEyeBrowOutline(QPainterPath &Path, QSize Size, double Angle, double Offset);

    /// For every pixel that is not fully transparent.
    static void ApplyAlpha(QImage &Image, UBYTE Alpha);
    /// The hue goes round; the others stop at their ends.
    static QColor TransformColour(const QColor &Colour, int Hue, int Saturation, int Value, int Alpha);
    static void RotateByDegrees(QPixmap &Pixmap, double Degrees);
    /// Transparent when the file can't be read.
    static QImage LoadSvgAtSize(const QString &Path, const QSize &Size);
};

/// Null before start-up has made it, and after the pages have gone.
extern cDrawingUtility *gDrawingUtility;
