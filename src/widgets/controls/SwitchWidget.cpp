/*
 * Runs a button whose state changes through SetState, from gestures, the hold timer or callers,
 * and each change redraws it and signals. BeginGesture decides from the modes whether the press
 * switches, whether the timer has to, or whether that is left to EndGesture. Painting uses
 * mSwitchImages, and DrawBody when there are none. UpdateLook asks for the repaint and brings the
 * label into line.
 */
#include "SwitchWidget.h"

#include "base/Trace.h"
#include "ui/images/DrawingUtility.h"
#include "ui/images/SwitchImageFactory.h"
#include "widgets/text/TextDisplay.h"
#include "widgets/text/UIUtility.h"

#include <QPainter>
#include <QPainterPath>

namespace {

// The size until a layout sets one; CreateSwitchImages fetches no images for it.
constexpr QSize NOT_LAID_OUT{1, 1};
constexpr int HOLD_MS = 1000;

QColor WithAlpha(QColor Colour, int Alpha)
{
    Colour.setAlpha(Alpha);
    return Colour;
}

QLinearGradient Gradient(QPoint From, QPoint To, QColor First, QColor Last)
{
    QLinearGradient Gradient(From, To);
    Gradient.setStops({{0, First}, {1, Last}});
    return Gradient;
}

} // namespace

cSwitchWidget::cSwitchWidget(QWidget *Parent) : cSwitchControlWidget(Parent)
{
    resize(NOT_LAID_OUT);
    mPressAndHoldTimer.setSingleShot(true);
    mPressAndHoldTimer.setInterval(HOLD_MS);
    connect(&mPressAndHoldTimer, &QTimer::timeout, this, &cSwitchWidget::PressAndHoldTimeout);
}

void cSwitchWidget::SetState(UBYTE State)
{
    // No signal for an unchanged state, so two switches that set each other come to rest.
    if (State == GetState())
        return;
    if (State >= mNumberOfStates) {
        ERR_TRACE("SwitchValue out of range (%d), mNumberOfStates: %d,  mCurrentState: %d", State, mNumberOfStates,
                  GetState());
        ERR_TRACE("For: %s", qPrintable(objectName()));
        return;
    }
    mCurrentState = State;
    UpdateLook();
    emit StateChangedSignal(State);
}

void cSwitchWidget::SetNumberOfStates(UWORD NumberOfStates)
{
    // NextState divides by this number, so it must not be 0; a refused number leaves the old one.
    if (NumberOfStates == 0)
        ERR_TRACE("A switch needs at least one state");
    else if (NumberOfStates > 256)
        ERR_TRACE("NumberOfStates must be less that 256, the maximum number of discrete states a UBYTE can have");
    else
        mNumberOfStates = NumberOfStates;
}

void cSwitchWidget::SetInverted(bool Inverted)
{
    mInverted = Inverted;
    UpdateLook();
}

void cSwitchWidget::BeginGesture(QPoint)
{
    const bool Switches =
        !mMouseControlSuspended && !mMomentary && mPressActivated && !(mRadioSwitch && DisplayState() != 0);
    // Has to be set before SetPressed, which starts the timer by it. A radio switch that is
    // already on does not switch, but its hold still counts, to signal Pressed.
    mHoldCounts = mPressAndHold && (Switches || mRadioSwitch);
    SetPressed(true);
    // A momentary switch with a single state has no 1 to go to and stays at 0.
    if (mMomentary && !mMouseControlSuspended)
        SetState(mNumberOfStates > 1 ? 1 : 0);
    else if (Switches && !mPressAndHold)
        SetState(NextState());
    // A held radio switch signals from PressAndHoldTimeout instead, once the second is over.
    if (!(mRadioSwitch && mPressAndHold))
        emit Pressed();
}

void cSwitchWidget::PressAndHoldTimeout()
{
    if (mRadioSwitch)
        emit Pressed();
    else
        SetState(NextState());
}

void cSwitchWidget::UpdateGesture(QPoint Point)
{
    // Sliding off stops the hold timer, and sliding back starts the full second anew.
    if (IsNear(Point) != mPressed)
        SetPressed(!mPressed);
}

void cSwitchWidget::EndGesture(QPoint Point)
{
    SetPressed(false);
    // A momentary switch goes off wherever the finger lifts. Otherwise a gesture broken off ends
    // too far away to switch or to signal Released.
    if (mMomentary && !mMouseControlSuspended)
        SetState(0);
    else if (!mMouseControlSuspended && !mPressActivated && IsNear(Point))
        SetState(NextState());
    if (IsNear(Point))
        emit Released();
}

bool cSwitchWidget::IsNear(QPoint Point) const
{
    return cUIUtility::IsNearBounds(rect(), Point, cUIUtility::NEAR_PIXELS);
}

void cSwitchWidget::SetPressed(bool Pressed)
{
    mPressed = Pressed;
    if (Pressed && mHoldCounts)
        mPressAndHoldTimer.start();
    else
        mPressAndHoldTimer.stop();
    UpdateLook();
}

void cSwitchWidget::SetStyle(const QString &Style, bool LabelFollowsPress)
{
    mStyle = Style;
    mLabelFollowsPress = LabelFollowsPress;
    // Only ever turned on: a later style without the word leaves the switch momentary.
    mMomentary = mMomentary || Style.contains("MOMENTARY_");
    SetNumberOfStates(cSwitchImageFactory::Instance()->GetDefaultNumberOfSwitchStates(Style));
    CreateSwitchImages();
}

void cSwitchWidget::CreateSwitchImages()
{
    // Without a style, images from SetSwitchImages survive a resize. A rotated switch of 20 by 60
    // asks for images of 60 by 20, which are turned when painted.
    if (!mStyle.isEmpty() && size() != NOT_LAID_OUT)
        mSwitchImages =
            cSwitchImageFactory::Instance()->GetSwitchImages(mRotateVertically ? size().transposed() : size(), mStyle);
    UpdateLook();
}

void cSwitchWidget::SetSwitchImages(const cSwitchImages *Images)
{
    mSwitchImages = Images;
    SetNumberOfStates(Images->GetNumberOfStates());
    UpdateLook();
}

void cSwitchWidget::SetManualOnColour(QColor Colour)
{
    if (mSwitchImages)
        ERR_TRACE("SetManualOnColour called but mSwitchImages have been set. Manual painting ignored.");
    mManualOnColour = Colour;
    UpdateLook();
}

void cSwitchWidget::SetOffsets(int Top, int Right, int Bottom, int Left)
{
    // QMargins takes the left side first, unlike the parameters.
    mOffsets = {Left, Top, Right, Bottom};
    UpdateLook();
}

void cSwitchWidget::SetRotateVirticaly(bool Rotated)
{
    mRotateVertically = Rotated;
    CreateSwitchImages();
}

void cSwitchWidget::SetTransparent(bool Transparent)
{
    mTransparent = Transparent;
    UpdateLook();
}

void cSwitchWidget::SetFonts(const sFontStyle &Off, const sFontStyle &On, const sFontStyle &Disabled)
{
    mOffFontStyle = Off;
    mOnFontStyle = On;
    mDisabledFontStyle = Disabled;
    if (!mLabel) {
        mLabel = new cTextDisplay({}, Off, this);
        // A child made after its parent is shown stays hidden without this.
        mLabel->show();
    }
    UpdateLook();
}

void cSwitchWidget::SetLabelText(const QString &Off, const QString &On)
{
    mOffLabelText = Off;
    mOnLabelText = On;
    if (!mLabel) {
        ERR_TRACE("Call to SetLabelText() for unconstructed label! (use SetFonts() initially). Using default styles "
                  "for now.");
        const sFontStyle &Black = cFontManager::Instance()->mBlackTextStyle;
        SetFonts(Black, Black);
    }
    UpdateLook();
    if (objectName().isEmpty()) {
        QString Name = Off;
        ClearObjectNameIllegalChars(Name);
        setObjectName(Name);
    }
}

void cSwitchWidget::SetAlignment(Qt::Alignment Alignment)
{
    // Not remembered, so it needs the label that SetFonts makes.
    if (mLabel)
        mLabel->SetAlignment(Alignment);
}

void cSwitchWidget::SetLabelXOffset(int X)
{
    mLabelXOffset = X;
    UpdateLook();
}

void cSwitchWidget::UpdateLook()
{
    cDrawingUtility::Update(this);
    if (!mLabel)
        return;
    mLabel->SetFontStyle(!isEnabled() ? mDisabledFontStyle : DisplayState() != 0 ? mOnFontStyle : mOffFontStyle);
    mLabel->SetText(GetLabelText());
    mLabel->SetTextOrientation(mRotateVertically ? Qt::Vertical : Qt::Horizontal);
    // A widget of 40 by 20 gets a label of 36 by 18 at 2, 1; a press may move it down by one
    // pixel.
    mLabel->setGeometry(mLabelXOffset, mLabelFollowsPress && mPressed ? 2 : 1, width() - 4, height() - 2);
}

void cSwitchWidget::resizeEvent(QResizeEvent *)
{
    CreateSwitchImages();
}

void cSwitchWidget::changeEvent(QEvent *Event)
{
    if (Event->type() == QEvent::EnabledChange)
        UpdateLook();
}

void cSwitchWidget::paintEvent(QPaintEvent *)
{
    if (mTransparent)
        return;
    if (!mSwitchImages) {
        ManuallyPaintSwitch();
        return;
    }
    const auto Look = !isEnabled() ? cSwitchImages::DISPLAY_STATE_DISABLED
                      : mPressed   ? cSwitchImages::DISPLAY_STATE_DOWN
                                   : cSwitchImages::DISPLAY_STATE_UP;
    mSwitchImages->Paint(this, DisplayState(), Look, mOffsets, mRotateVertically);
}

void cSwitchWidget::ManuallyPaintSwitch()
{
    QRect Target = (rect() - mOffsets).adjusted(0, 0, -2, -2);
    if (Target.isEmpty())
        return;
    const QImage Body = DrawBody(Target.size());
    // The finished picture is scaled as a whole: 40 by 20 without offsets gives 38 by 18, and
    // pressed 36 by 17, moved in by 1 each way.
    if (mPressed) {
        const QSize Smaller = Target.size() * 0.95;
        Target = QRect(Target.topLeft() +
                           QPoint(Target.width() / 2 - Smaller.width() / 2, Target.height() / 2 - Smaller.height() / 2),
                       Smaller);
    }
    QPainter Painter(this);
    cDrawingUtility::SetHighQuality(Painter);
    Painter.drawImage(Target, Body);
}

QImage cSwitchWidget::DrawBody(QSize Size) const
{
    const int Width = Size.width(), Height = Size.height();
    const QPoint Top(Width / 2, 0);
    const bool On = DisplayState() != 0;
    const QColor Lit = WithAlpha(mManualOnColour, 255), Unlit = WithAlpha(mManualOnColour.darker(450), 128);
    QPainterPath Outline;
    // Half the pen width of 3 inside, so the outline is not cut off at the edge.
    Outline.addRoundedRect(1.5, 1.5, Width - 3, Height - 3, Height / 5, Height / 5);

    // In device pixels for sharpness; with the ratio set, the drawing below still counts in
    // logical ones.
    QImage Body(Size * devicePixelRatioF(), QImage::Format_ARGB32_Premultiplied);
    Body.setDevicePixelRatio(devicePixelRatioF());
    Body.fill(Qt::transparent);
    QPainter Painter(&Body);
    cDrawingUtility::SetHighQuality(Painter);
    Painter.fillPath(Outline, On ? WithAlpha(Qt::white, 190) : Qt::black);
    Painter.setPen(QPen(Qt::black, 3));
    Painter.setBrush(On ? Gradient({}, {Width, Height}, Lit, Lit.darker(200))
                        : Gradient(Top, {Width / 2, Height}, Unlit, Unlit.darker(500)));
    Painter.drawPath(Outline);
    // The gloss fades to alpha 90 at half height and stays there below.
    Painter.fillPath(Outline,
                     Gradient(Top, {Width / 2, Height / 2}, WithAlpha(Qt::white, 180), WithAlpha(Qt::white, 90)));
    if (!isEnabled()) {
        // Tints only what is drawn already, so the rounded corners stay transparent.
        Painter.setCompositionMode(QPainter::CompositionMode_SourceAtop);
        Painter.fillRect(0, 0, Width, Height, QColor(50, 50, 50, 180));
    }
    // The painter must let go of the image before it is returned.
    Painter.end();
    return Body;
}
