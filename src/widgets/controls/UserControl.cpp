/*
 * Keeps a control's position as a fraction from 0 to 1 and turns drags, wheel turns and positions
 * from 0 to 255 into it. A user's move ends in SetCurrentPos(), which stores through UpdateToPos()
 * and then emits PositionChanged. A driver calls UpdateToPos() directly, so its value does not
 * come back as a user's move. GetNewFloatForDelta() computes a position without storing it, so a
 * drag needs a second call to take effect.
 */
#include "UserControl.h"

#include "base/Trace.h"
#include "ui/images/DrawingUtility.h"
#include "ui/theme/ThemeColours.h"
#include "ui/theme/UISettings.h"
#include "widgets/text/LabeledComponent.h"
#include "widgets/text/UIUtility.h"

#include <QWheelEvent>

namespace {

constexpr int TOP_POSITION = 255;

/// Raw units for each unit of a drag: three for each 256 of the range.
int StepSize(const sControllerRange &Range)
{
    // A span of 1024 gives 12, and one of 65535 gives 768, cut to 256. The lower limit keeps a
    // short range movable, since a span of 40 would end as 0.
    return std::clamp(int(Range.Span() * 3 / 256.0 + 0.5), 1, 256);
}

} // namespace

cUserControl::cUserControl(QFlags<cControlData::ControlFlags> Flags, QWidget *Parent)
    : cSingleTouchWidget(Parent), cExternalControlState(Flags)
{
    // The requests may be emitted on any thread; the connection then queues the call to the
    // widget's own thread.
    connect(this, &cUserControl::RequestShow, this, &QWidget::show);
    connect(this, &cUserControl::RequestHide, this, &QWidget::hide);
}

void cUserControl::UpdateToPos(float Position)
{
    // NaN fails the comparison and becomes 0.
    mPosition = Position > 0 ? std::min(Position, 1.0F) : 0;
    Repaint();
}

void cUserControl::SetContinuousControlSettings(const sControllerRange &Range)
{
    mRange = Range;
    mHasSettings = true;
}

void cUserControl::SetCurrentPos(float Position)
{
    const float Before = mPosition;
    UpdateToPos(Position);
    // Compares what was stored after limiting, so pushing on at either end emits nothing.
    if (mPosition != Before)
        emit PositionChanged(mPosition);
}

int cUserControl::CurrentPos() const
{
    return int(mPosition * TOP_POSITION + 0.5);
}

void cUserControl::SetCurrentIntPosSquish(int Position)
{
    if (Position > TOP_POSITION)
        ERR_TRACE("Pos %d is greater than 255", Position);
    if (Position < 0)
        ERR_TRACE("Pos %d is negative", Position);
    SetCurrentPos(float(Position) / TOP_POSITION);
}

float cUserControl::GetNewFloatForDelta(int Right, int Up, float Divisor)
{
    // The longer axis counts, and Up wins a tie. Twenty pixels give 10, or 1 with a divisor of 8.
    const int Delta = int(std::floor((std::abs(Right) > std::abs(Up) ? Right : Up) * 0.5) / Divisor);
    if (Delta == 0)
        return mPosition;
    const sControllerRange Range = mRange;
    if (mContinuousControllerType == DELTA || mContinuousControllerType == DELAYED_DELTA)
        return mDeltaLaw.Move(Range, mPosition, SWORD(Delta));
    // Over a span of 1024 a Delta of 10 moves an ABSOLUTE control by 120 raw units, but a
    // NON_LINEAR one by 10.
    return cDeltaLaw::ApplyRawModifierInt(Range, mPosition,
                                          mContinuousControllerType == ABSOLUTE ? Delta * StepSize(Range) : Delta);
}

void cUserControl::wheelEvent(QWheelEvent *Event)
{
    if (!IsMovable()) {
        Event->ignore();
        return;
    }
    constexpr int NOTCHES_PER_RANGE = 100;
    // A touch pad sends parts of a notch.
    const int Angle = mWheelAngle + Event->angleDelta().y();
    // The remainder waits for the next event: three angles of 50 give 0, 0 and 1 notch, and leave
    // 30.
    mWheelAngle = Angle % QWheelEvent::DefaultDeltasPerStep;
    const int Notches = Angle / QWheelEvent::DefaultDeltasPerStep;
    const int Divisor = Event->modifiers().testFlag(Qt::ControlModifier) ? FINE_DIVISOR : 1;
    const sControllerRange Range = mRange;
    // A span of 1000 moves by 10 a notch, or by 1 with Ctrl. A span below 100 would give 0 without
    // the lower limit.
    const int PerNotch = std::max(Range.Span() / NOTCHES_PER_RANGE / Divisor, 1);
    SetCurrentPos(cDeltaLaw::ApplyRawModifierInt(Range, mPosition, Notches * PerNotch));
}

void cUserControl::SetTouched(bool Touched)
{
    if (mTouched.exchange(Touched) != Touched)
        emit DraggingChanged(Touched);
}

void cUserControl::SetBypassed(bool Bypassed)
{
    mBypassed = Bypassed;
    VisualUpdate();
}

void cUserControl::EnableExternalControlEffect(bool Enable)
{
    mEffectEnabled = Enable;
    VisualUpdate();
}

void cUserControl::SetOpaque()
{
    cUIUtility::SetOpaque(this);
}

cTextDisplay *cUserControl::GetTextDisplay()
{
    ERR_TRACE("GetTextDisplay was not overloaded");
    return nullptr;
}

void cUserControl::Repaint()
{
    cDrawingUtility::Update(this);
}

void cUserControl::VisualUpdate()
{
    const bool Glows = IsDisplayedAsConnected() && mEffectEnabled;
    // Built at the first glow and afterwards only switched on and off. The widget that receives
    // the effect owns it, and the QPointer turns null if it is deleted there.
    if (Glows && !mEffect) {
        mEffect = new QGraphicsDropShadowEffect;
        if (const cThemeColours *Theme = cThemeColours::Instance())
            mEffect->setColor(Theme->property("tftActiveColour").value<QColor>());
        mEffect->setBlurRadius(20);
        mEffect->setOffset(0, 0);
        (qobject_cast<cLabeledComponent *>(parent()) ? parentWidget() : this)->setGraphicsEffect(mEffect);
    }
    if (mEffect)
        mEffect->setEnabled(Glows);
    Repaint();
}

bool cUserControl::MayDisplayAsConnected() const
{
    const cUISettings *Settings = cUISettings::Instance();
    return Settings && Settings->mEnableDisplayAsConnected;
}

void cUserControl::LookChanged(bool Displayed)
{
    VisualUpdate();
    emit DisplayAsConnected(Displayed);
}
