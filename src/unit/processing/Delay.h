#pragma once

#include "model/protocol/Delay.h"
#include "unit/board/FPGADelayUnit.h"
#include "unit/objects/LinkedIntermediate.h"
#include "unit/objects/Settle.h"
#include "unit/objects/UnitDriver.h"

class cDelayDriver;

/// A channel's delay, in samples of the 96 kHz audio path. A change reaches the delay line a few ticks later.
class cDelay : public cUnitSettings {
public:
    enum eSetting { eDelay, eBypass };
    static const sSettingsTable TABLE;

    cDelay(const std::string &Name, cDelayDriver &Driver, cNonVolatileStorageManager &Storage, bool LoadDefaults);
    ~cDelay() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

protected:
    void Apply(int Setting) override;
    bool ReadOldStatus(UBYTE Version, cFieldReader &Status, std::span<SLONG> Values) const override;

private:
    cDelayDriver &mDriver;
    bool mMuteWhileChanging = false;
    cSettle mSettle{*this};
};

/// Writes the delay of one channel of the delay unit.
class cDelayDriver : public cUnitDriver<cDelay> {
public:
    cDelayDriver(const std::string &Name, cFPGADelayUnitBase &DelayUnit, UWORD Channel,
                 cNonVolatileStorageManager &Storage, bool LoadDefaults = false);

    void SetDelay(UWORD Samples) { mDelayUnit.WriteDelayAmount(mChannel, Samples); }

private:
    cFPGADelayUnitBase &mDelayUnit;
    const UWORD mChannel;
};
