/*
 * Moves a rotary's setting into the values that the editor shows, and back again. One routine,
 * ExchangeAll, lists the fields for both directions, so loading and storing can't drift apart.
 * Which fields take part depends on the function, so mValues.mFunction has to be set before it
 * runs.
 */
#include "IPCContinuousControlSettingBackend.h"

namespace {

/// A rotary's range has this many steps for each preset.
constexpr int STEPS_OF_SCENE = 100;

} // namespace

// Exchange is LOAD or STORE and decides the direction. Only the fields of the chosen function's
// record are touched. A new field needs just one line here.
void cIPCContinuousControlSettingBackend::ExchangeAll(auto Exchange, cIPCtlrContinuousControllerSetting &Setting)
{
    const auto Scene = [&](UWORD &Stored, int &Shown) {
        // The division drops a remainder: 250 is shown as 2 and would be stored as 200.
        int Number = Stored / STEPS_OF_SCENE;
        Exchange(Number, Shown);
        // Matters when storing. When loading it changes only the caller's own copy of the setting.
        Stored = UWORD(Number * STEPS_OF_SCENE);
    };
    if (Has(LEVEL)) {
        ExchangeChannels(Exchange, Setting.mChannelA, Setting.mChannelB);
        Exchange(Setting.mRangeMinimum, mValues.mLevelMin);
        Exchange(Setting.mRangeMaximum, mValues.mLevelMax);
        Exchange(Setting.mMinusInfinityAtMinimum, mValues.mMinusInfinity);
        Exchange(Setting.mAudioTaper, mValues.mAudioTaper);
        Exchange(Setting.mShowValuesOnDisplay, mValues.mShowValues);
    } else if (Has(SOURCE)) {
        // A source control keeps its zone in the same channel value that other functions use for
        // theirs.
        Exchange(Setting.mSourceZone, mValues.mChannels[ZONE]);
    } else if (Has(SCENE_RANGE)) {
        Scene(Setting.mRangeMinimum, mValues.mSceneLow);
        Scene(Setting.mRangeMaximum, mValues.mSceneHigh);
    }
}

void cIPCContinuousControlSettingBackend::setFromContinuousControlSetting(int Index, int Location,
                                                                          cIPCtlrContinuousControllerSetting Setting)
{
    using enum eIPCtlrContinuousControllerFunction;
    mIndex = Index;
    mLocation = Location;
    // The rotary of the first row chooses, the others set levels.
    mFunctions = Location == 0 ? QList<int>{int(eUnused), int(eZoneControlSource), int(eSceneSelect)}
                               : QList<int>{int(eUnused),     int(eInputLevel),           int(eZoneLevel),
                                            int(eGroupLevel), int(eInputCrosspointLevel), int(eZoneCrosspointLevel)};
    // Starts from fresh values, so nothing of the control edited before remains in fields that
    // this function doesn't load.
    mValues = {.mFunction = int(Setting.mFunction)};
    ExchangeAll(LOAD, Setting);
    // Comes last, so that whoever listens finds the new values complete.
    Announce();
}

cIPCtlrContinuousControllerSetting cIPCContinuousControlSettingBackend::ToSetting()
{
    // Fields that the function doesn't use keep the defaults of a new setting, whatever the editor
    // held for them.
    cIPCtlrContinuousControllerSetting Setting;
    Setting.mFunction = eIPCtlrContinuousControllerFunction(mValues.mFunction);
    ExchangeAll(STORE, Setting);
    return Setting;
}

void cIPCContinuousControlSettingBackend::TakeDefaults(const sValues &)
{
    // Only these four values are set here; the others stay as they are.
    mValues.mAudioTaper = true;
    mValues.mLevelMin = LOWEST_LEVEL;
    mValues.mLevelMax = HIGHEST_LEVEL;
    mValues.mChannels[ZONE_TO] = 2;
}
