/*
 * Splits a limiter into cLimiter, which holds the settings, and cLimiterDriver, which creates it
 * and writes to the DSP; each applied setting goes from Apply through mDriver to one Change
 * method.
 */
#pragma once

#include "model/protocol/Limiter.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/objects/LinkedIntermediate.h"
#include "unit/objects/UnitDriver.h"

class cLimiterDriver;

/// The limiter at the end of a zone or of a crossover way.
class cLimiter : public cUnitSettings {
public:
    enum eSetting { eThreshold, eAttack, eRelease, eBypassed };
    static const sSettingsTable TABLE;

    cLimiter(const std::string &Name, cLimiterDriver &Driver, cNonVolatileStorageManager &Storage, bool LoadDefaults);
    ~cLimiter() override;

protected:
    void Apply(int Setting) override;

private:
    // Used by each Apply, so the driver has to outlive this object.
    cLimiterDriver &mDriver;
};

/// Writes a limiter's four coefficients.
class cLimiterDriver : public cUnitDriver<cLimiter> {
public:
    // Places in the coefficient memory, one word each.
    struct sAddresses {
        UWORD mThreshold;
        UWORD mBypass;
        UWORD mAttack;
        UWORD mRelease;
    };

    cLimiterDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                   const sAddresses &Addresses, bool LoadDefaults);

    void ChangeThreshold(GAIN Threshold);
    /// Seconds.
    void ChangeAttack(double Time);
    // Seconds too, but divided by a constant of its own.
    void ChangeRelease(double Time);
    void ChangeBypass(bool Bypassed);

private:
    cFPGAAudioProc &mProcessor;
    const sAddresses mAddresses;
};
