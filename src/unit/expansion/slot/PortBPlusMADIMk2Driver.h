#pragma once

#include "OptionCardDriverBase.h"
#include "PortBPlusMADINetObject.h"

/// The MADI card. One transfer gives it all settings and fetches the status of both links: after a change, and once a
/// second.
class cPortBPlusMADIMk2Driver : public cOptionCardDriverBase {
public:
    explicit cPortBPlusMADIMk2Driver(const sUnitHardware &Hardware);

    bool SetupCard() override;
    void CreateNetObjects(cNonVolatileStorageManager &Storage) override { mNetObject.emplace(Storage); }
    void SetRecallFlag(const bool &IsRecalled) override { mNetObject->SetRecallFlag(IsRecalled); }
    void TickEvent() override;

private:
    std::optional<cPortBPlusMADINetObject> mNetObject;
    int mTicks = 0;
};
