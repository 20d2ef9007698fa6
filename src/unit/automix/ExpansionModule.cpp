#include "ExpansionModule.h"

#include "unit/board/UnitHardware.h"
#include "unit/metering/MeteringDriver.h"

cExpansionModule::cExpansionModule(const sUnitHardware &Hardware, nZemUnitType::eZemUnitType UnitType,
                                   cNonVolatileStorageManager &Storage, cMeteringDriverBase &Meters,
                                   const sRecall &Recall)
    : mMeters(Meters)
{
    cSPIMasterBase &SPIMaster = *Hardware.mSPIMaster;
    // The module is asked what it is, but the kind of unit decides.
    cSPIMasterBase::sSPIConfig Config{.mClockkHz = 1000, .mRead = 1, .mChipSelect = CHIP_SELECT_EXPANSION_MODULE_ID};
    UBYTE Ident = 0;
    SPIMaster.SPITransaction(Config, &Ident, 1);
    if (UnitType == nZemUnitType::ZEM_16_MOBBET)
        return;
    const auto Image = Hardware.mImages.find(IMAGE_AEC_MODULE);
    mDriver.emplace(SPIMaster, Image == Hardware.mImages.end() ? std::span<const UBYTE>() : Image->second);
    mController.emplace(SPIMaster, Storage, Recall);
    mMeters.SetMeterAECDataPointer(mController->GetMeterDataPointer());
}

cExpansionModule::~cExpansionModule()
{
    mMeters.SetMeterAECDataPointer(nullptr);
}

void cExpansionModule::TickEvent()
{
    if (!mDriver)
        return;
    mDriver->DoNextTransaction();
    // Commands to FPGAs that have not started would be lost.
    if (mDriver->IsRunning())
        mController->TickEvent();
}
