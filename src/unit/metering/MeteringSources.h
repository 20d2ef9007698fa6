#pragma once

#include "MeteringDriver.h"

#include "zunet/objects/NetObject.h"

/// Publishes the meters of the DSP on every tick, as levels, in a few large blocks. Repeaters split them.
class cMeteringSources : public cNetObject {
public:
    cMeteringSources(const std::string &Name, cMeteringDriverBase &Driver, UBYTE NumberOfInputs, UBYTE NumberOfZones);
    ~cMeteringSources() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD, UWORD, UWORD, UWORD) override { }
    void ActionTick() override;

private:
    /// Sets of meters in a row: for each channel its word of each set, 21-bit ones first.
    void InformChannels(UWORD Parameter, eMeterWord First, int FirstSet, int Sets, int Reductions, int Channels);
    void InformSingles();
    void InformAEC();

    cMeteringDriverBase &mDriver;
    const UBYTE mNumberOfInputs;
    const UBYTE mNumberOfZones;
    bool mPublishing = true;
};
