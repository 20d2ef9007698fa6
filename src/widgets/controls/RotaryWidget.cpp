/*
 * Turns drags into a position from 0 to 1 and paints it. Pointer, arc and tick all take their
 * angle from AngleOf, so they agree. The knob painters leave the painter's axes turned, and
 * paintEvent restores them before the arc. A gesture counts each move from the one before and ends
 * with the cursor back where it began.
 */
#include "RotaryWidget.h"

#include "base/Trace.h"
#include "ui/images/DrawingUtility.h"

#include <QGuiApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QtMath>

namespace {

/// From here on the painter's origin is the knob's centre, and it turns with the knob.
void Turn(QPainter &Painter, const QRectF &Knob, int Angle)
{
    Painter.translate(Knob.center());
    Painter.rotate(Angle);
}

} // namespace

cRotaryWidget::cRotaryWidget(QFlags<cControlData::ControlFlags> Flags, QWidget *Parent) : cUserControl(Flags, Parent)
{
    setSizePolicy(QSizePolicy::MinimumExpanding, QSizePolicy::MinimumExpanding);
}

void cRotaryWidget::SetColour(QColor Colour)
{
    // Runs at once in the widget's own thread and is queued from another, so the colour cannot
    // change during a paint.
    QMetaObject::invokeMethod(this, [this, Colour] { SetLook(mColour, Colour); });
}

void cRotaryWidget::SetBackground(QColor Colour)
{
    // Qt may skip clearing what lies beneath only if the fill covers it completely.
    if (Colour.alpha() == 255)
        SetOpaque();
    else
        setAttribute(Qt::WA_OpaquePaintEvent, false);
    SetLook(mBackground, Colour);
}

void cRotaryWidget::MakeRigid(int Width, int Height)
{
    setFixedSize(Width, Height);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void cRotaryWidget::SetStandardSize(eStandardRotarySizes Size)
{
    constexpr int PIXELS[] = {80, 56, 40, 35, 20};
    if (Size < SIZE_80 || Size > SIZE_20)
        ERR_TRACE("SetStandardSize unhandled Size: %d", Size);
    else
        MakeRigid(PIXELS[Size], PIXELS[Size]);
}

void cRotaryWidget::SetAffinePotImages(const sAffinePotImages *Images, bool FixSize)
{
    // Must not be null; copied, so the caller's struct may go. Angles now start at 0 instead of
    // 45.
    mImages = *Images;
    mMinimumAngle = 0;
    mSteps = Images->mSteps;
    mDegreesPerStep = UBYTE(Images->mDegreesPerStep);
    // KnobRect takes the margins off again: a picture of 40 with margins of 4 needs a widget of
    // 48.
    if (FixSize)
        MakeRigid(2 * Images->mHorizontalMargin + Images->mNormal.width(),
                  2 * Images->mVerticalMargin + Images->mNormal.height());
    Repaint();
}

int cRotaryWidget::AngleOf(float Position) const
{
    // Cuts to whole steps: by default 0 gives 45 degrees, 1 gives 315, and 0.5 gives 45 + 67 * 2 =
    // 179.
    return mMinimumAngle + int(float(mSteps) * std::clamp(Position, 0.0F, 1.0F)) * mDegreesPerStep;
}

void cRotaryWidget::mousePressEvent(QMouseEvent *Event)
{
    if (Event->button() == Qt::LeftButton)
        emit Pressed();
    cUserControl::mousePressEvent(Event);
}

void cRotaryWidget::BeginGesture(QPoint Point)
{
    mCursorAtStart = QCursor::pos();
    setCursor(Qt::BlankCursor);
    mLastPoint = Point;
    // UpdateGesture ignores the drag of a knob that is not marked here.
    SetTouched(IsMovable());
    AskToToggle();
    if (LooksConnectedWhileDragged())
        SetDisplayed(true);
}

void cRotaryWidget::UpdateGesture(QPoint Point)
{
    if (!IsTouched())
        return;
    const QPoint Moved = Point - std::exchange(mLastPoint, Point);
    const float Divisor = QGuiApplication::keyboardModifiers().testFlag(Qt::ControlModifier) ? FINE_DIVISOR : 1;
    // Screen y grows downwards, hence the minus. Without continuous settings, 27 pixels up on the
    // default travel of 270 degrees add 0.1.
    if (HasContinuousControlSettings())
        SetCurrentPos(GetNewFloatForDelta(Moved.x(), -Moved.y(), Divisor));
    else if (Travel() > 0)
        SetCurrentPos(GetPosition() + float(Moved.x() - Moved.y()) / float(Travel()) / Divisor);
}

void cRotaryWidget::EndGesture(QPoint)
{
    QCursor::setPos(mCursorAtStart);
    unsetCursor();
    SetTouched(false);
    if (LooksConnectedWhileDragged())
        SetDisplayed(false);
}

QRectF cRotaryWidget::KnobRect() const
{
    if (mImages) {
        const int Left = mImages->mHorizontalMargin, Top = mImages->mVerticalMargin;
        return rect().adjusted(Left, Top, -Left, -Top);
    }
    // 56 by 56 gives a radius of 22, and the 6 pixels left around it hold the tick.
    const int Radius = std::min(width(), height()) * 2 / 5;
    return QRect(width() / 2 - Radius, height() / 2 - Radius, 2 * Radius, 2 * Radius);
}

void cRotaryWidget::paintEvent(QPaintEvent *)
{
    QPainter Painter(this);
    cDrawingUtility::SetHighQuality(Painter);
    if (mBackground.isValid())
        Painter.fillRect(rect(), mBackground);
    const QRectF Knob = KnobRect();
    const int Angle = GetAngle();
    if (mZeroPoint)
        PaintZeroPoint(Painter, Knob);
    Painter.save();
    if (mImages)
        PaintImageKnob(Painter, Knob, Angle);
    else
        PaintColourKnob(Painter, Knob, Angle);
    Painter.restore();
    if (mStyle != NO_ARC)
        PaintArc(Painter, Knob, Angle);
}

void cRotaryWidget::PaintZeroPoint(QPainter &Painter, const QRectF &Knob) const
{
    // Sine and cosine count clockwise from the right here, as y grows downwards; 90 more makes 0
    // point down. Pictures need 45 more, which AngleOf leaves out for them.
    const double Angle = qDegreesToRadians(double(AngleOf(*mZeroPoint) + (mImages ? 135 : 90)));
    const auto OnEllipse = [&](QSizeF Size) {
        return QRectF(rect()).center() + QPointF(Size.width() * std::cos(Angle), Size.height() * std::sin(Angle)) / 2;
    };
    Painter.setPen(QPen(mZeroPointColour, 1));
    Painter.drawLine(OnEllipse(Knob.size()), OnEllipse(size()));
}

void cRotaryWidget::PaintColourKnob(QPainter &Painter, const QRectF &Knob, int Angle) const
{
    const double Radius = Knob.width() / 2;
    Painter.setPen(QPen(Qt::black, 0.5));
    Painter.setBrush(mStyle == NO_ARC ? mColour : GREY);
    Painter.drawEllipse(cDrawingUtility::ShrunkRectF(Knob, 0.5));

    Painter.save();
    Turn(Painter, Knob, Angle);
    // Turns with the pointer and cuts off the square pen end that would pass the knob's edge.
    Painter.setClipRect(Knob.translated(-Knob.center()));
    const QLineF Pointer(0, 0, 0, mStyle == NO_ARC ? Radius : Radius / 2);
    const int PointerWidth = std::min(width(), height()) / 10;
    Painter.setPen(QPen(QColor(0, 0, 0, 128), PointerWidth));
    Painter.drawLine(Pointer);
    Painter.setPen(QPen(Qt::white, PointerWidth / 2.0));
    Painter.drawLine(Pointer);
    Painter.restore();

    if (IsDisplayedAsConnected()) {
        Painter.setPen(QPen(QColor("#FFA500"), 4));
        Painter.setBrush(Qt::NoBrush);
        Painter.drawEllipse(cDrawingUtility::ShrunkRectF(Knob, 2));
    }
    if (!isEnabled())
        return;
    const auto White = [](int Alpha) { return QColor(255, 255, 255, Alpha); };
    const auto Dark = [](int Alpha) { return QColor(0x20, 0x20, 0x20, Alpha); };
    // Up and left of the middle: at 56 by 56, 17 against the knob's centre of 28.
    QRadialGradient Gloss(Radius - 5, Radius - 5, Radius);
    Gloss.setStops(
        {{0, White(150)}, {0.1, White(140)}, {0.5, White(100)}, {0.75, White(20)}, {0.95, Dark(90)}, {1, Dark(80)}});
    Painter.setPen(Qt::NoPen);
    Painter.setBrush(Gloss);
    Painter.drawEllipse(Knob);
}

void cRotaryWidget::PaintImageKnob(QPainter &Painter, const QRectF &Knob, int Angle) const
{
    Painter.drawImage(Knob, isEnabled() && IsDisplayedAsConnected() ? mImages->mConnected : mImages->mNormal);
    if (!isEnabled()) {
        Painter.drawImage(Knob, mImages->mDisabled);
        return;
    }
    Turn(Painter, Knob, Angle + mImages->mAngleOffset);
    Painter.drawImage(Knob.translated(-Knob.center()), mImages->mPointer);
}

void cRotaryWidget::PaintArc(QPainter &Painter, const QRectF &Knob, int Angle) const
{
    // Qt counts sixteenths of a degree anticlockwise from the right, so 225 is the lower left and
    // a negative span runs clockwise. At 179 degrees the arc from the minimum spans 45 - 179 =
    // -134. From the centre, at the top, 315 degrees give 45 - 315 + 135 = -135.
    constexpr int PER_DEGREE = 16;
    const bool FromCentre = mStyle == ARC_FROM_CENTRE;
    Painter.setPen(QPen(mColour, 3));
    Painter.drawArc(cDrawingUtility::ShrunkRectF(Knob, mImages ? mRadialInset : 0.5).adjusted(0.3, 0, 0, 0),
                    PER_DEGREE * (FromCentre ? 90 : 225),
                    PER_DEGREE * (mMinimumAngle - Angle + (FromCentre ? Travel() / 2 : 0)));
}
