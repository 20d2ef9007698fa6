#include "DrawingUtility.h"

#include "ui/theme/GlobalObject.h"

#include <QPainter>
#include <QPainterPath>
#include <QWidget>

cDrawingUtility *gDrawingUtility = nullptr;

cDrawingUtility *cDrawingUtility::Instance()
{
    return GlobalObject(gDrawingUtility, "gDrawingUtility");
}

void cDrawingUtility::Update(QWidget *Widget)
{
    // Whether the widget is visible is for its own thread to see.
    if (Widget)
        QMetaObject::invokeMethod(Widget, qOverload<>(&QWidget::update));
}

void cDrawingUtility::SetHighQuality(QPainter &Painter)
{
    Painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
}

void cDrawingUtility::DrawMajorMinorRoundedRect(QPainterPath &Path, QRectF Rect, double Major, double Minor,
                                                bool TopLeft, bool TopRight, bool BottomRight, bool BottomLeft)
{
    const auto Square = [](double X, double Y, double Radius) { return QRectF(X, Y, 2 * Radius, 2 * Radius); };
    const auto Radius = [=](bool IsMinor) { return IsMinor ? Minor : Major; };
    const double TL = Radius(TopLeft), TR = Radius(TopRight), BR = Radius(BottomRight), BL = Radius(BottomLeft);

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
