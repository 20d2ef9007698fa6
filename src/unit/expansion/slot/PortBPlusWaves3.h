/*
 * Drives the Waves card: the base class gets the register value and the image to program, and the
 * bridging switch object is added later.
 */
#pragma once

#include "BridgingSwitch.h"
#include "OptionCardDriverBase.h"

#include "model/protocol/OptionCards.h"

/// The Waves card: once programmed it needs no more words.
class cPortBPlusWaves3 : public cOptionCardDriverBase {
public:
    explicit cPortBPlusWaves3(const sUnitHardware &Hardware) : cOptionCardDriverBase(Hardware, {0x5F, IMAGE_WAVES_CARD})
    {
    }

    // The object stays empty until storage is at hand, so it exists only after this call.
    void CreateNetObjects(cNonVolatileStorageManager &Storage) override
    {
        mNetObject.emplace(nWaves::OBJECT, Storage, *mHardware.mEthernetSwitch);
    }

private:
    std::optional<cBridgingSwitch<nWaves::BRIDGING>> mNetObject;
};
