#pragma once

#include "IPCtlrManagerBase.h"
#include "IPCtlrSoftCCSettingManager.h"

#include <deque>

class cEnginebaySceneHeaderGetter;

/// The slot of a wall controller with screens: besides keys and LEDs it has rotaries or faders, layers and a
/// brightness.
class cIPCtlrManager : public cIPCtlrManagerBase, private cContinuousControlOwner {
public:
    cIPCtlrManager(const sSlot &Slot, const sUnit &Unit, const cEnginebaySceneHeaderGetter &SceneHeaders);
    ~cIPCtlrManager() override { Unregister(); }

    /// Keys that recall the scene show its name.
    void NewSceneHeader(UWORD Scene);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;
    void NewMixerConfiguration(const cMixerConfigurationBase &Configuration) override;

private:
    using tSetting = cIPCtlrContinuousControllerSetting;

    struct sControl {
        /// None while the setting names something that the unit does not have.
        std::unique_ptr<cIPCtlrSoftCCSettingManager> mFunction;
        UWORD mValue = 0;
        sLevelRange mRange = {0, 0xFFFF, false};
    };

    struct sScreen : cIPCtlrLCDScreenManager {
        using cIPCtlrLCDScreenManager::cIPCtlrLCDScreenManager;

        bool mShifted = false;
        /// The connection over which it was shifted last.
        UWORD mShiftedOver = INVALID_CONNECTION;
    };

    void CreateAssignments() override;
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

    void SetContinuousControllerValue(int Control, UWORD Value) override;
    void SetContinuousControllerRange(int Control, const sLevelRange &Range) override;
    void CancelChoice(int Control) override;
    void ShowWidgets(int Control) override;
    void ShowControls(int Control) override;
    std::string SceneName(int Scene) const override;

    int Screens() const { return Model().mScreens; }
    int Controls() const { return Model().mValues.mCount; }
    int Layers() const { return Model().mKeys.mLayers; }
    tSetting &SettingAt(int Layer, int Control) const { return mSettings[Layer * Controls() + Control]; }
    bool Latches(int Screen) const;

    bool HandleSetting(const cZuNetMessage &Message);
    bool HandleControl(const cZuNetMessage &Message);
    bool NewContinuousControllerSetting(int Layer, int Control, const tSetting &Setting);
    void CreateControls();
    void CreateControlsOf(int Screen);
    void Shift(int Screen, bool Shifted, bool Cancelled);

    /// Where the screens show an LED; none for those of the utility strip.
    std::optional<nLCDScreen::eParameter> SideOf(int LED) const;
    void SetupScreen(int LED);

    void SetAutoDim(bool AutoDim);
    /// The brightness that the level which is set stands for.
    UWORD Brightness() const;
    void ShowBrightness(UWORD Brightness);

    const cMixerConfigurationBase &mConfiguration;
    const cEnginebaySceneHeaderGetter &mSceneHeaders;
    UWORD &mBrightnessLevel;
    bool &mAutoDim;
    tSetting *const mSettings;

    std::deque<sScreen> mScreens;
    std::vector<sControl> mControls;
    int mIdleTicks = 0;
    bool mDimmed = false;
};
