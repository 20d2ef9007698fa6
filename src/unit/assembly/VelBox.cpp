/*
 * Owns the unit's hardware, storage and audio core, and the services and control surfaces built on
 * them. Initialise must run after construction and before the other calls: it builds the objects
 * in order of need, recalls the power-up scene and has the outputs switched on. Stereo and
 * configuration changes go to the audio core first and then to the followers, so that these meet
 * channels already brought up to date. Recall state is kept in mFollowers.mRecall, which other
 * objects hold by reference.
 */
#include "VelBox.h"

#include "base/FileLocations.h"
#include "base/Trace.h"
#include "base/UnitTypeNames.h"
#include "base/Version.h"
#include "unit/automix/ExpansionModule.h"
#include "unit/expansion/Expansion.h"
#include "unit/layouts/ConfigManagerVarrow.h"
#include "unit/midi/MIDISoftControlManager.h"
#include "unit/midi/TCPMidiServer.h"
#include "unit/midi/UnitMIDIManager.h"
#include "unit/scenes/EmbeddedPatchRecall.h"
#include "unit/services/BoardPlaybackManagers.h"
#include "unit/services/EmailNotificationManager.h"
#include "unit/services/EmailNotificationSender.h"
#include "unit/services/IPMessageSender.h"
#include "unit/services/ScheduledEventManager.h"
#include "unit/services/UpdateUploader.h"
#include "unit/surfaces/FrontPanel.h"
#include "unit/surfaces/GPIODriver.h"
#include "unit/surfaces/IPCtlrManagerHolderBase.h"
#include "unit/surfaces/LevelSensingSoftSwitches.h"
#include "zunet/transport/FindMe.h"

using namespace nZemUnitType;

namespace {

constexpr qint64 STORED_MEMORY_SIZE = 2 * 1024 * 1024;

// Both bounds keep the index inside the table of names; ZEM_REAL_HW itself also gives Unknown.
const char *BoxTypeOf(eZemUnitType UnitType)
{
    return UnitType > ZEM_REAL_HW && UnitType < NUMBER_OF_ZEM_UNIT_TYPES ? UNIT_TYPE_NAMES[UnitType] : "Unknown";
}

std::unique_ptr<cDateTimeDriver> MakeDateTimeDriver(eZemUnitType UnitType, cSystemClock &Clock)
{
    if (UnitType == ZEM_64_VARROW)
        return std::make_unique<cVarrowDateTimeDriver>(Clock);
    return std::make_unique<cTindleDateTimeDriver>(Clock);
}

std::unique_ptr<cPSUStatusMonitorDriver> MakePSUDriver(eZemUnitType UnitType, cHWGPIODriverBase &GPIODriver)
{
    if (UnitType == ZEM_64_VARROW)
        return std::make_unique<cVarrowPSUStatusMonitorDriver>(GPIODriver);
    return std::make_unique<cTindlePSUStatusMonitorDriver>();
}

} // namespace

cVelBox::cVelBox(eZemUnitType UnitType, sUnitHardware Hardware)
    : mUnitType(UnitType), mHardware(std::move(Hardware)),
      mStorage(cFileLocations::NonVolatileFilePath(), STORED_MEMORY_SIZE, false, true),
      mDelayUnit(*mHardware.mFDSPDriver, 2 * cFPGADelayUnitBase::FIRST_MIX_CHANNEL),
      mDateTimeDriver(MakeDateTimeDriver(UnitType, *mHardware.mClock)),
      mPSUDriver(MakePSUDriver(UnitType, *mHardware.mGPIODriver)), mRGBLED(std::make_unique<cTindleRGBLEDDriver>()),
      mMicPreamps(*mHardware.mSPIMaster, *mHardware.mGPIODriver, UnitType)
{
    cFileLocations::ProtectOwnFiles();
    if (UnitType == ZEM_64_VARROW)
        mDateTimeDriver->SyncDateTime();
}

cVelBox::~cVelBox() = default;

// The order matters. The audio core supplies the channel mapper, mixer configuration and MIDI
// targets that later objects are given, and storage is handed out from a next free address, so a
// new object in between can shift the places of those behind it.
void cVelBox::Initialise(const std::string &UnitName, bool RescanScenes)
{
    mIdentification =
        std::make_unique<cVelIdentification>(mHardware, NO_HARDWARE_FAILURE, mUnitType, BoxTypeOf(mUnitType), UnitName);
    if (mUnitType == ZEM_64_VARROW)
        mPlaybackManager = std::make_unique<cVarrowPlaybackManager>(mStorage);
    else
        mPlaybackManager = std::make_unique<cTindlePlaybackManager>(mStorage, *mHardware.mAudioPlayer);
    mAudioCore = std::make_unique<cAudioCoreDM>(mUnitType, mStorage, *mHardware.mFDSPDriver, mDelayUnit, mMicPreamps,
                                                *this, mFollowers);
    mExpansion = std::make_unique<cExpansion>(mUnitType, mHardware, mStorage, mAudioCore->GetChannelMapper(),
                                              mFollowers.mRecall);
    const cSoftControlManager::sUnit ForSurfaces = {mStorage, mAudioCore->GetMixerConfiguration(), mFollowers};
    mWallControllers = std::make_unique<cIPCtlrManagerHolderBase>(ForSurfaces, mUnitType, !mHardware.mIsInRack);
    mMIDISoftControls = std::make_unique<cMIDISoftControlManager>(ForSurfaces);
    mMIDIManager = std::make_unique<cUnitMIDIManager>(mAudioCore->GetMIDITargets(), *mPlaybackManager,
                                                      *mMIDISoftControls, mFollowers);
    mMIDIManager->AddPreamps(eAudioSourceType::eLocalInput, mMicPreamps);
    mMIDIManager->AddPreamps(eAudioSourceType::eIOPortInput, mExpansion->IOPort());
    // Tether may return null, and then the MIDI manager gets no preamps for it.
    if (cInputDriverBase *const Tether = mExpansion->Tether())
        mMIDIManager->AddPreamps(eAudioSourceType::eTetherInput, *Tether);
    mGPIO = std::make_unique<cGPIODriver>(*mHardware.mGPIODriver, ForSurfaces);
    mLevelSensing = std::make_unique<cLevelSensingSoftSwitches>(ForSurfaces);
    // With zero keys no front panel is made, and the LED driver is not given one.
    if (const int Keys = nFrontPanel::NumberOfKeys(mUnitType)) {
        mFrontPanel = std::make_unique<cFrontPanel>(ForSurfaces, *mIdentification, Keys);
        mRGBLED->SetFrontPanel(mFrontPanel.get());
        mFrontPanelBrightness = std::make_unique<cFrontPanelBrightness>(mStorage, mFollowers.mRecall);
    }
    mEmbeddedRecall =
        std::make_unique<cEmbeddedPatchRecall>(mStorage, mIdentification->GetUnitName(), mHardware.mIsInRack);
    mSceneManager = std::make_unique<cUnitSceneManager>(mStorage, mAudioCore->GetMixerConfiguration(),
                                                        std::bind_front(&cVelBox::SetRecall, this));
    if (RescanScenes)
        mSceneManager->RescanAllScenes();
    mScheduledEvents = std::make_unique<cScheduledEventManager>(mStorage, *mHardware.mClock);
    mChromaticMeter = std::make_unique<cChromaticMeter>(mStorage);
    mSceneCustomMIDI = std::make_unique<cSceneCustomMIDI>();
    mCustomIPSend = std::make_unique<cCustomIPSend>(mHardware.mIsInRack);
    mUpdateUploader = std::make_unique<cUpdateUploader>(mUnitType == ZEM_64_VARROW ? "Unknown" : "", mUserProfiles,
                                                        *mHardware.mCommandRunner);
    mEmailManager = std::make_unique<cEmailNotificationManager>(mIdentification->GetUnitName(), mStorage);
    if (mHardware.mSendsEmail) {
        mEmailSender = std::make_unique<cEmailNotificationSender>();
        mEmailManager->SetEmailNotificationSender(*mEmailSender);
    }
    mConfigManager = std::make_unique<CustomController::cConfigManagerVarrow>(
        mUserProfiles, mAudioCore->GetMixerConfiguration(), mFollowers);
    mExpansionModule = std::make_unique<cExpansionModule>(mHardware, mUnitType, mStorage,
                                                          mAudioCore->GetMeteringDriver(), mFollowers.mRecall);
    mIdentification->SetExpansionModuleType(mExpansionModule->GetType());

    mStorage.ReportLostBlocks();
    // Of an offline one the program says so.
    if (mHardware.mIsInRack && !KeepsSettings())
        ERR_TRACE("This unit can't save settings: all that is changed now is lost when it restarts");
    mSceneManager->FinishInterruptedChange();
    // Nothing is heard before the unit has the settings that it is to start with.
    const auto SwitchOutputsOn = [this] { mHardware.mGPIODriver->SetGPOState(GPO_UNIT_OUTPUTS_ON, true); };
    // On true, switching on is left to the scene manager, which holds the callback; on false it is
    // done here, or the unit would stay silent.
    if (!mSceneManager->RecallPowerupScene(SwitchOutputsOn))
        SwitchOutputsOn();
}

// Without a Security argument the stored mode applies. Returns the server's refusal, or an empty
// text if there was none or no server was wanted. With TLS wanted and refused, the active mode
// becomes NO_TCP_MIDI while the stored wish stays.
QString cVelBox::StartTCPMIDIServer(const QHostAddress &Address,
                                    std::optional<cVelIdentification::eTCPMIDISecurity> Security)
{
    if (Security)
        mIdentification->SetTCPMIDISecurity(*Security);
    const auto Wanted = mIdentification->GetTCPMIDISecurity();
    if (Wanted != cVelIdentification::NO_TCP_MIDI)
        mTCPMIDIServer =
            std::make_unique<cTCPMidiServerThread>(Wanted == cVelIdentification::TCP_MIDI_TLS, mUserProfiles, Address);
    const QString Refusal = mTCPMIDIServer ? mTCPMIDIServer->GetRefusal() : QString();
    mIdentification->SetActiveTCPMIDISecurity(Refusal.isEmpty() ? Wanted : cVelIdentification::NO_TCP_MIDI);
    return Refusal;
}

void cVelBox::StartFindMe()
{
    // The first character is skipped, and so is the one between the digits: a number shaped xA.BC
    // gives A, B and C.
    const char *const Digits = VERSION_NUMBER + 1;
    // std::size counts the closing null, so one less is the length of the number, and REV is what
    // follows that many characters of VERSION_TEXT.
    const QString Details = QString(R"({"V":["%1","%2","%3"], "N":"%4", "REV":"%5", "T":"%6"})")
                                .arg(QChar(Digits[0]), QChar(Digits[2]), QChar(Digits[3]), UNIT_MODEL_NAMES[mUnitType],
                                     VERSION_TEXT + std::size(VERSION_NUMBER) - 1, UNIT_TYPE_NAMES[mUnitType]);
    const cPollLock Lock;
    const auto Name = [this] { return QString::fromLatin1(GetUnitName().c_str()); };
    mFindMe = std::make_unique<cFindMe>("Varrow Find", Name(), Details, nullptr, true);
    // The new name is read when the unit is renamed and travels by value. invokeMethod then runs
    // SetUnitName in the thread that mFindMe lives in, queued if that is another one.
    mIdentification->WhenRenamed([=, this] {
        QMetaObject::invokeMethod(mFindMe.get(), [FindMe = mFindMe.get(), New = Name()] { FindMe->SetUnitName(New); });
    });
}

// Stops more than its name says: the TCP MIDI server and the IP message senders go too. Resetting
// an empty pointer does nothing, so no server need have been started. The lock is released before
// the server is deleted.
void cVelBox::DestroyEmailNotificationManagerThread()
{
    if (mEmailSender) {
        const cPollLock Lock;
        mEmailSender.reset();
    }
    mTCPMIDIServer.reset();
    cIPMessageSender::StopAll();
}

void cVelBox::TickEvent()
{
    mExpansionModule->TickEvent();
    mPSUDriver->TickEvent();
    mAudioCore->TickEvent();
    mExpansion->TickEvent();
}

// Copies into the same object each time, so references handed out in Initialise stay good. The
// copy comes first because RecallBegins adds its findings to it. When mIsUnderWay is false, only
// the copy is made.
void cVelBox::SetRecall(const sRecall &Recall)
{
    mFollowers.mRecall = Recall;
    if (Recall.mIsUnderWay)
        mAudioCore->RecallBegins();
}

void cVelBox::InputStereoChanged(UBYTE Pair)
{
    mAudioCore->InputStereoChanged(Pair);
    for (cUnitFollower *Follower : mFollowers)
        Follower->InputStereoChanged(Pair);
}

void cVelBox::ZoneStereoChanged(UBYTE Pair)
{
    mAudioCore->ZoneStereoChanged(Pair);
    for (cUnitFollower *Follower : mFollowers)
        Follower->ZoneStereoChanged(Pair);
}

void cVelBox::StereosChanged()
{
    for (cUnitFollower *Follower : mFollowers)
        Follower->NewMixerConfiguration(mAudioCore->GetMixerConfiguration());
}

// Takes nothing down itself. The scene manager is handed the next step, which deletes the mix
// channels, so their settings have to be stored before it runs.
void cVelBox::MixerConfigAboutToChange()
{
    mSceneManager->KeepSettingsAcross([this] { CurrentSettingsStored(false); });
}

// The audio core copies the old configuration before the commit replaces it; the other way round,
// it would later compare the new one with itself.
void cVelBox::CurrentSettingsStored(bool AtOnce)
{
    mAudioCore->MixerConfigAboutToChange();
    mAudioCore->GetMixerConfiguration().CommitNewConfiguration(AtOnce);
}

// Settings can only be restored into rebuilt channels, and SettingsAreBack corrects pairs and
// levels after that. It runs even with AtOnce, when nothing is restored, because it opens the
// outputs closed during the rebuilding.
void cVelBox::MixerConfigChanged(bool AtOnce)
{
    mAudioCore->MixerConfigChanged();
    if (!AtOnce)
        mSceneManager->RestoreCurrentSettings();
    mAudioCore->SettingsAreBack();
    for (cUnitFollower *Follower : mFollowers)
        Follower->NewMixerConfiguration(mAudioCore->GetMixerConfiguration());
}
