#pragma once

#include <QColor>
#include <QMouseEvent>

#include <memory>

class cTextDisplay;
struct sFontStyle;

/// How far a point is from a rectangle, and the rectangle's nearest pixel, counted from its top left corner.
struct sLocationDelta {
    int mDistance;
    int mX;
    int mY;

    bool operator==(const sLocationDelta &) const = default;
};

/// Small services for widgets.
class cUIUtility {
public:
    enum eAlignment { ALIGNMENT_LEFT, ALIGNMENT_CENTRE, ALIGNMENT_RIGHT };
    /// A finger this far from a widget still means it.
    static constexpr int NEAR_PIXELS = 20;

    static void SetTransparent(QWidget *Widget);
    /// For a widget that paints all of its pixels.
    static void SetOpaque(QWidget *Widget);
    static void DeleteAllChildren(QWidget *Widget);
    /// Traces each object without a name among this one and its ancestors.
    static void PrintObjectParentPath(const QObject *Object);

    /// Leading zeros for the whole digits: "-3.5" becomes "-003.5".
    static QString PadNumberString(const QString &Number, int Width, bool Truncate);
    static QString GetKeyboardButtonLabel(unsigned Key);
    /// Invalid when a negative amount takes a channel below 0.
    static QColor GetPastel(const QColor &Colour, int Amount);

    static bool IsNearBounds(QRect Rect, QPoint Point, int Distance);
    static bool IsNearBounds(const QWidget *Widget, const QMouseEvent *Event);
    static double Distance(double X1, double Y1, double X2, double Y2);
    static int DistanceInt(int X1, int Y1, int X2, int Y2);
    /// All fields are the largest int for an empty rectangle.
    static sLocationDelta GetFullLocationDelta(QPoint Point, QRect Rect);
    static sLocationDelta GetLocationDelta(QPoint Point, QRect Rect) { return GetFullLocationDelta(Point, Rect); }
    /// What the left button would do in place of the first finger.
    static std::unique_ptr<QMouseEvent> SynthesiseMouseEvent(const QTouchEvent *Event);

    /// Side by side on one baseline. Either may be null.
    static void LayoutTwinTextDisplays(QRect Rect, cTextDisplay *First, cTextDisplay *Second, eAlignment Alignment);
    /// Puts a labelled component in the widget's place, and the widget into it. Returns the label.
    static QWidget *Label(QWidget *Widget, const QString &Text, const sFontStyle &Style, QSize FixedSize = {});
};
