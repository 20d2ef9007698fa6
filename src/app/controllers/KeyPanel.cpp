#include "KeyPanel.h"

#include "ui/items/KeyRules.h"

#include <QThread>

namespace {

// In ms: what the unit takes for a tap, and what it never does.
constexpr int LONGEST_TAP = 320;
constexpr int SURE_HOLD = 400;
/// How long the unit has, in ms, to confirm a press.
constexpr int LONGEST_WAIT = 10000;

} // namespace

cPanelKey::cPanelKey(cUnitMirror &Mirror, UWORD Id) : mMirror(Mirror), mId(Id)
{
    Mirror.Follow(Id, [this](UBYTE State) {
        mDown = State != 0;
        mUnitAnswers = true;
        if (mDown && std::exchange(mPressIsOnItsWay, false)) {
            mSincePress.start();
            if (mRelease.isActive())
                mRelease.start(SURE_HOLD);
        }
        emit valueChanged();
    });
    mRelease.setSingleShot(true);
    mRelease.setTimerType(Qt::PreciseTimer);
    mRelease.callOnTimeout([this] { mMirror.Send(mId, false); });
}

cPanelKey::~cPanelKey()
{
    setValue(false);
    if (!mRelease.isActive())
        return;
    QThread::msleep(std::min(mRelease.remainingTime(), SURE_HOLD));
    mMirror.Send(mId, false);
}

void cPanelKey::setValue(bool Down)
{
    if (std::exchange(mHeldHere, Down) == Down)
        return;
    mDown = Down;
    // The unit still takes the key for held.
    if (mRelease.isActive()) {
        mRelease.stop();
        return;
    }
    if (Down) {
        mSincePress.start();
        mPressIsOnItsWay = mUnitAnswers;
    }
    const int Missing = mPressIsOnItsWay ? LONGEST_WAIT : SURE_HOLD - int(mSincePress.elapsed());
    if (!Down && Missing > 0 && cKeyRules::TimeHeld() >= LONGEST_TAP)
        mRelease.start(Missing);
    else
        mMirror.Send(mId, Down);
}

cPanelLED::cPanelLED(cUnitMirror &Mirror, UWORD Id)
{
    const auto Show = [this](UBYTE Colour) {
        mColour = Colour;
        emit integerValueChanged();
    };
    Mirror.Follow(Id, Show, cUnitMirror::eFromUnit);
}
