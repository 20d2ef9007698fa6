/*
 * Steps a gain word up or down and keeps it equal to the target's level through a link in both
 * directions. A press sets the ramp and takes the first step at once; each ActionTick goes on from
 * there until the ramp rests.
 */
#include "LevelSoftControl.h"

namespace {

// In 1/256 dB.
constexpr int STEP_OF_PRESS = 256;
constexpr int STEP_OF_TICK = 76;

constexpr UWORD OFF = 0;

} // namespace

cLevelSoftControl::cLevelSoftControl(const sIdentity &Identity, const sMixTarget &Target, sMixFunction::eAction Action,
                                     const sLevelRange &Range, UWORD NumberOfParameters)
    : cSoftSwitchControl(Identity, NumberOfParameters, true), mAction(Action), mRange(Range)
{
    QueueLink({Target.Object(), Target.Level().mId}, Own(VALUE), {.mSync = true, .mBothWays = true});
}

void cLevelSoftControl::SwitchStateChanged(bool Pressed)
{
    // The key of a plain LEVEL control starts nothing: it only stops a ramp that the arrow keys
    // began.
    if (mAction != sMixFunction::LEVEL)
        Ramp(Pressed == mActsOnPress, mAction == sMixFunction::LEVEL_UP ? eUp : eDown);
    else if (Pressed != mActsOnPress)
        StopRamp();
}

void cLevelSoftControl::ArrowKey(bool Pressed, eRamp Direction)
{
    if (mAction == sMixFunction::LEVEL)
        Ramp(Pressed, Direction);
}

void cLevelSoftControl::Ramp(bool On, eRamp Direction)
{
    // Set first, so that a release finds the ramp resting and takes no step.
    mRamp = On ? Direction : eResting;
    ChangeLevel(STEP_OF_PRESS);
}

void cLevelSoftControl::ActionTick()
{
    ChangeLevel(STEP_OF_TICK);
}

void cLevelSoftControl::ChangeLevel(int Step)
{
    if (mRamp == eResting)
        return;
    // A recall may still be fading to where the level stands already, and who presses means now.
    if (const UWORD Level = LevelAfter(Step); Level != mLevel || Step == STEP_OF_PRESS) {
        mLevel = Level;
        InformEverybody(VALUE, mLevel);
    }
    DrawLevel();
}

UWORD cLevelSoftControl::LevelAfter(int Step) const
{
    if (mRamp == eUp)
        return UWORD(std::min<int>(mLevel == OFF ? mRange.mMinimum : mLevel + Step, mRange.mMaximum));
    // With a minimum of 1000, a press takes 1300 to 1044, and the next one to 1000, or to off when
    // the range has minus infinity there. Off stays off, as the minimum would be a step up.
    if (mLevel - Step >= mRange.mMinimum)
        return UWORD(mLevel - Step);
    return mLevel == OFF || mRange.mMinusInfinityAtMinimum ? OFF : mRange.mMinimum;
}

void cLevelSoftControl::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != VALUE)
        cNetObject::EntrypointMessage(Message);
    else if (Message.GetValues(mLevel))
        DrawLevel();
}
