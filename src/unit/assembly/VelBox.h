#pragma once

#include "AudioCoreDM.h"

#include "base/NonVolatileStorageManager.h"
#include "unit/board/UnitHardware.h"
#include "unit/metering/ChromaticMeter.h"
#include "unit/midi/SceneCustomMIDI.h"
#include "unit/objects/UnitFollower.h"
#include "unit/scenes/UnitSceneManager.h"
#include "unit/services/ClockSourceSelector.h"
#include "unit/services/CustomIPSend.h"
#include "unit/services/DateTimeManager.h"
#include "unit/services/FrontPanelBrightness.h"
#include "unit/services/PSUStatusMonitor.h"
#include "unit/services/UserProfileManager.h"
#include "unit/services/VelIdentification.h"

class cEmailNotificationManager;
class cEmailNotificationSender;
class cEmbeddedPatchRecall;
class cExpansionModule;
class cFindMe;
class cFrontPanel;
class cExpansion;
class cGPIODriver;
class cIPCtlrManagerHolderBase;
class cLevelSensingSoftSwitches;
class cMIDISoftControlManager;
class cPlaybackManager;
class cScheduledEventManager;
class cTCPMidiServerThread;
class cTindleRGBLEDDriver;
class cUnitMIDIManager;
class QHostAddress;
class cUpdateUploader;
namespace CustomController {
class cConfigManagerVarrow;
}

/// A whole unit, on the hardware that it is given. One exists at a time; its files lie where cFileLocations has them
/// for its type. Built, initialised and deleted under the poll lock; in between its objects work on the syscall thread.
///
/// The members are the building plan: they are made in this order, each with its place in stored memory, and deleted in
/// reverse.
class cVelBox : public cMixerConfigurationFollower {
public:
    explicit cVelBox(nZemUnitType::eZemUnitType UnitType, sUnitHardware Hardware = {});
    ~cVelBox() override;

    /// Without a name it has the one that it was last given. RescanScenes brings the headers of all stored scenes up to
    /// date, which takes its time.
    void Initialise(const std::string &UnitName, bool RescanScenes = false);
    /// After Initialise, under the poll lock: lets MIDI controllers connect at this address of the computer, as the
    /// security allows: without one, that which the unit keeps. If the port is not to be had the unit runs on without,
    /// and the answer says why; else it is empty.
    QString StartTCPMIDIServer(const QHostAddress &Address,
                               std::optional<cVelIdentification::eTCPMIDISecurity> Security = {});
    /// After Initialise, without the poll lock: from now on the unit announces itself, and answers who looks for it.
    void StartFindMe();
    /// Ends the unit's own threads. They may want the poll lock, so call it without that, before the unit is deleted.
    void DestroyEmailNotificationManagerThread();

    /// The hardware's tick: a step of every driver that talks to the board. After Initialise, under the poll lock.
    /// Nothing gives it on a desktop.
    void TickEvent();

    /// What the unit's objects look up from now on.
    void SetRecall(const sRecall &Recall);

    /// False where its files can't be written: the next start knows nothing of this one.
    bool KeepsSettings() const { return mStorage.IsKept(); }
    const std::string &GetUnitName() const { return mIdentification->GetUnitName(); }
    cAudioCoreDM &GetAudioCore() { return *mAudioCore; }
    /// Null on a Zem-64.
    const cFrontPanel *GetFrontPanel() const { return mFrontPanel.get(); }

private:
    void InputStereoChanged(UBYTE Pair) override;
    void ZoneStereoChanged(UBYTE Pair) override;
    void StereosChanged() override;
    void MixerConfigAboutToChange() override;
    void CurrentSettingsStored(bool AtOnce) override;
    void MixerConfigChanged(bool AtOnce) override;

    const nZemUnitType::eZemUnitType mUnitType;
    sUnitFollowers mFollowers;

    const sUnitHardware mHardware;
    cNonVolatileStorageManager mStorage;
    cUserProfileManager mUserProfiles{mHardware.mLinuxGPIO.mAdministratorReset != 0};
    cFPGADelayUnit mDelayUnit;
    const std::unique_ptr<cDateTimeDriver> mDateTimeDriver;
    const std::unique_ptr<cPSUStatusMonitorDriver> mPSUDriver;
    const cClockSourceSelectorDriver mClockSource{mStorage, *mHardware.mGPIODriver};
    const std::unique_ptr<cTindleRGBLEDDriver> mRGBLED;
    cUnitMicPreInputDriver mMicPreamps;

    // From here on by Initialise.
    std::unique_ptr<cVelIdentification> mIdentification;
    std::unique_ptr<cFindMe> mFindMe;
    std::unique_ptr<cPlaybackManager> mPlaybackManager;
    std::unique_ptr<cAudioCoreDM> mAudioCore;
    std::unique_ptr<cExpansion> mExpansion;
    std::unique_ptr<cIPCtlrManagerHolderBase> mWallControllers;
    std::unique_ptr<cMIDISoftControlManager> mMIDISoftControls;
    std::unique_ptr<cUnitMIDIManager> mMIDIManager;
    std::unique_ptr<cGPIODriver> mGPIO;
    std::unique_ptr<cLevelSensingSoftSwitches> mLevelSensing;
    /// The Zem-64 has no front panel.
    std::unique_ptr<cFrontPanel> mFrontPanel;
    std::unique_ptr<cFrontPanelBrightness> mFrontPanelBrightness;
    std::unique_ptr<cEmbeddedPatchRecall> mEmbeddedRecall;
    std::unique_ptr<cUnitSceneManager> mSceneManager;
    std::unique_ptr<cScheduledEventManager> mScheduledEvents;
    std::unique_ptr<cChromaticMeter> mChromaticMeter;
    std::unique_ptr<cSceneCustomMIDI> mSceneCustomMIDI;
    std::unique_ptr<cCustomIPSend> mCustomIPSend;
    std::unique_ptr<cUpdateUploader> mUpdateUploader;
    std::unique_ptr<cEmailNotificationManager> mEmailManager;
    std::unique_ptr<cEmailNotificationSender> mEmailSender;
    std::unique_ptr<CustomController::cConfigManagerVarrow> mConfigManager;
    std::unique_ptr<cTCPMidiServerThread> mTCPMIDIServer;
    std::unique_ptr<cExpansionModule> mExpansionModule;
};
