/*
 * Sets up a soft control surface whose keys follow the sound on input channels. The base class
 * does the work; the code here gives it its parameters and the default settings of its LEDs.
 */
#include "LevelSensingSoftSwitches.h"

#include "model/mixer/MeteringRepeaterBase.h"

cLevelSensingSoftSwitches::cLevelSensingSoftSwitches(const sUnit &Unit)
    : cSoftControlManager(nLevelSensing::OBJECT, Unit, {9146, 13675},
                          {.mParameters = nLevelSensing::KEYS,
                           .mLabel = "Level Sensing Mgr",
                           .mRecalledKeys = &Unit.Recalled(sOtherSceneSafeRecallFilter::eLevelSensing),
                           .mRecalledLEDs = &Unit.Recalled(sOtherSceneSafeRecallFilter::eLevelSensing),
                           .mIsSensor = true})
{
    Start([this] {
        for (UBYTE Key = 0; Key < nLevelSensing::KEYS.mKeys; ++Key) {
            cSoftControlSetting Setting;
            Setting.mFunction = cSoftControlSetting::eLevelSensing;
            // LED n watches channel n, both counted from 0. It goes on at -18 but off only at -30,
            // so that a level wavering around one threshold does not make it flicker.
            Setting.mLevelSensing = {.mMeteringPoint = eMeterInputPostPEQ,
                                     .mChannel = Key,
                                     .mOnThreshold = GainOf(-18),
                                     .mOffThreshold = GainOf(-30),
                                     .mHoldTime = 50};
            mBank.StoreSetting({sSoftControlPlace::LED, Key}, Setting);
        }
    });
}
