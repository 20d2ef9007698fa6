#pragma once

class QPainter;
class QPainterPath;
class QRectF;
class QWidget;

/// Shapes that several drawings share.
class cDrawingUtility {
public:
    /// Null, with a trace, before start-up has made it.
    static cDrawingUtility *Instance();

    /// Asks for a repaint, from any thread.
    static void Update(QWidget *Widget);
    static void SetHighQuality(QPainter &Painter);

    /// Adds a closed rectangle, clockwise from its top left corner. A corner is rounded by the minor radius when its
    /// flag is set, else by the major one.
    static void DrawMajorMinorRoundedRect(QPainterPath &Path, QRectF Rect, double Major, double Minor, bool TopLeft,
                                          bool TopRight, bool BottomRight, bool BottomLeft);
};

/// Null before start-up has made it, and after the pages have gone.
extern cDrawingUtility *gDrawingUtility;
