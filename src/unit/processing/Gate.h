/*
 * Splits a gate into the object that holds its settings and the driver that knows its place in the
 * DSP. The driver creates the object and passes itself along; the object then calls one Change
 * method of the driver for each kind of setting.
 */
#pragma once

#include "model/protocol/Gate.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/objects/LinkedIntermediate.h"
#include "unit/objects/UnitDriver.h"

class cGateDriver;

/// An input channel's gate, or ducker.
class cGate : public cUnitSettings {
public:
    // eHoldSamples, eReleaseCoefficient and eAttackCoefficient are computed by Derive from the
    // times before them and are not set from outside defaults.
    enum eSetting {
        eType,
        eThreshold,
        eDepth,
        eHold,
        eHoldSamples,
        eRelease,
        eReleaseCoefficient,
        eAttack,
        eAttackCoefficient,
        eEnable
    };
    static const sSettingsTable TABLE;

    cGate(const std::string &Name, cGateDriver &Driver, cNonVolatileStorageManager &Storage);
    ~cGate() override;

    /// Loads the defaults of the present type.
    void LoadDefaultsAndInform() override;
    /// Makes a gate of a ducker, too.
    void Reset() override;

protected:
    void Apply(int Setting) override;
    void Derive(int Setting) override;
    SLONG DefaultOf(int Setting) const override;

private:
    cGateDriver &mDriver;
};

/// Writes a gate's eight words.
class cGateDriver : public cUnitDriver<cGate> {
public:
    cGateDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor, UWORD Base);

    void ChangeThreshold(GAIN Threshold);
    void ChangeDepth(int Type, GAIN Depth);
    void ChangeAttack(ULONG Coefficient);
    void ChangeRelease(ULONG Coefficient);
    void ChangeHold(ULONG Samples);
    void ChangeBypass(bool Enabled);

private:
    cFPGAAudioProc &mProcessor;
    // The words lie 14 to 21 behind this.
    const UWORD mBase;
};
