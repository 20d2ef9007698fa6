#pragma once

#include "AudioCoreDM.h"

#include "board/LinuxGPIO.h"

#include "NonVolatileStorageManager.h"

/// A whole unit, without its hardware. One exists at a time; its files lie where cFileLocations has them for its type.
/// Built, initialised and deleted under the poll lock; in between its objects work on the syscall thread.
///
/// The members are the building plan: they are made in this order, each with its place in stored memory, and deleted in
/// reverse.
class cVelBox : public cMixerConfigurationFollower {
public:
    /// Tests put a driver in the place of the DSP.
    explicit cVelBox(nZemUnitType::eZemUnitType UnitType,
                     std::unique_ptr<cFDSPDriver> FDSPDriver = std::make_unique<cFDSPDriver>());
    ~cVelBox() override;

    void Initialise(const std::string &UnitName);

    /// What the filter leaves out ignores the next recall.
    void SetRecallFilters(const cUnitSceneSafesOrRecallFilter &Filter);

    cAudioCoreDM &GetAudioCore() { return *mAudioCore; }

private:
    void InputStereoChanged(UBYTE Pair) override { mAudioCore->InputStereoChanged(Pair); }
    void ZoneStereoChanged(UBYTE Pair) override { mAudioCore->ZoneStereoChanged(Pair); }
    void StereosChanged() override { }
    void MixerConfigAboutToChange() override;
    void CurrentSettingsStored(bool AtOnce) override;
    void MixerConfigChanged(bool AtOnce) override;

    const nZemUnitType::eZemUnitType mUnitType;
    cUnitSceneSafesOrRecallFilter mSafeFlags;

    cLinuxGPIO mLinuxGPIO;
    cNonVolatileStorageManager mStorage;
    cSPIMaster mSPIMaster;
    cHWGPIODriver mGPIODriver;
    const std::unique_ptr<cFDSPDriver> mFDSPDriver;
    cFPGADelayUnit mDelayUnit;
    cUnitMicPreInputDriver mMicPreamps;

    // From here on by Initialise.
    std::unique_ptr<cAudioCoreDM> mAudioCore;
};
