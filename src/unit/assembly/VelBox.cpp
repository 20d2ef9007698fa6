#include "VelBox.h"

#include "FileLocations.h"

static constexpr qint64 STORED_MEMORY_SIZE = 2 * 1024 * 1024;

cVelBox::cVelBox(nZemUnitType::eZemUnitType UnitType, std::unique_ptr<cFDSPDriver> FDSPDriver)
    : mUnitType(UnitType), mStorage(cFileLocations::NonVolatileFilePath(), STORED_MEMORY_SIZE, false, true),
      mFDSPDriver(std::move(FDSPDriver)), mDelayUnit(*mFDSPDriver, 2 * cFPGADelayUnitBase::FIRST_MIX_CHANNEL),
      mMicPreamps(mSPIMaster, mGPIODriver, UnitType)
{
    std::ranges::fill(mSafeFlags.Entries(), false);
}

cVelBox::~cVelBox() = default;

void cVelBox::Initialise(const std::string &)
{
    mAudioCore = std::make_unique<cAudioCoreDM>(mUnitType, mStorage, *mFDSPDriver, mDelayUnit, mMicPreamps, *this);
}

void cVelBox::SetRecallFilters(const cUnitSceneSafesOrRecallFilter &Filter)
{
    // A filter names what is recalled, the objects want to know what is safe.
    std::ranges::transform(Filter.Entries(), mSafeFlags.Entries().begin(), std::logical_not());
    mAudioCore->SetRecallFilters(mSafeFlags);
}

void cVelBox::MixerConfigAboutToChange()
{
    CurrentSettingsStored(false);
}

void cVelBox::CurrentSettingsStored(bool AtOnce)
{
    mAudioCore->MixerConfigAboutToChange();
    mAudioCore->GetMixerConfiguration().CommitNewConfiguration(AtOnce);
}

void cVelBox::MixerConfigChanged(bool)
{
    mAudioCore->MixerConfigChanged();
}
