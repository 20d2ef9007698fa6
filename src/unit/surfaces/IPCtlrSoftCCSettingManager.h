#pragma once

#include "IPCtlrLCDScreenManager.h"

#include "model/controllers/IPCtlrContinuousControllerSetting.h"
#include "model/controllers/SoftControlSetting.h"
#include "model/mixer/MixerConfiguration.h"
#include "QueueLink.h"

/// The slot of a wall controller, as its rotaries and faders see it.
class cContinuousControlOwner {
public:
    /// Where the control stands, and how far it goes.
    virtual void SetContinuousControllerValue(int Control, UWORD Value) = 0;
    virtual void SetContinuousControllerRange(int Control, const sLevelRange &Range) = 0;
    /// Ends the shift of the control's rotary; nothing is chosen.
    virtual void CancelChoice(int Control) = 0;
    /// The control has used the top and the bottom of its screen, and gives them back to the keys.
    virtual void ShowWidgets(int Control) = 0;
    /// Draws what the controls of that control's screen show together: the shifted one has the last word.
    virtual void ShowControls(int Control) = 0;
    /// Empty for a scene that no unit has.
    virtual std::string SceneName(int Scene) const = 0;

protected:
    ~cContinuousControlOwner() = default;
};

/// Carries out one setting of a rotary or fader, and shows it on the screen. Another setting gets another object, so
/// that no link of the old one is left for a moment.
class cIPCtlrSoftCCSettingManager : public cNetObject {
public:
    struct sControl {
        std::string mName;
        cContinuousControlOwner &mOwner;
        int mIndex;
        cIPCtlrLCDScreenManager &mScreen;
        /// The rotary works it while it is shifted. Colour and east widget are the first control's.
        bool mIsSecond;
    };

    /// Null when the setting names something that the unit does not have. A first control that has no level to show
    /// clears its screen.
    static std::unique_ptr<cIPCtlrSoftCCSettingManager> Create(const sControl &Control,
                                                               const cIPCtlrContinuousControllerSetting &Setting,
                                                               const cMixerConfigurationBase &Configuration);
    ~cIPCtlrSoftCCSettingManager() override { Unregister(); }

    /// Somebody has moved the control.
    virtual void ContinuousControllerValueChanged(UWORD Value) = 0;
    /// The shift has begun or ended. What was chosen meanwhile counts, unless it is cancelled.
    void RotarySwitchStateChanged(bool Shifted, bool Cancelled);
    /// Draws its part of the screen.
    virtual void Show() = 0;

protected:
    cIPCtlrSoftCCSettingManager(const sControl &Control, const cIPCtlrContinuousControllerSetting &Setting, bool Scan);

    virtual void ShiftChanged(bool /*Cancelled*/) { Show(); }

    sLinkEnd Own(UWORD Parameter) const { return {GetName(), Parameter}; }
    sLevelRange RangeOfSetting() const;

    cContinuousControlOwner &mOwner;
    const int mIndex;
    cIPCtlrLCDScreenManager &mScreen;
    const bool mIsSecond;
    const cIPCtlrContinuousControllerSetting mSetting;
    bool mShifted = false;
};
