#pragma once

#include "model/protocol/SignalGenerator.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/objects/UnitDriver.h"
#include "unit/objects/UnitSettings.h"

class cSignalGeneratorDriver;

/// One generator of test signals. Another kind of signal begins in silence, so that the switch is not heard.
class cSignalGeneratorManager : public cUnitSettings {
public:
    enum eSetting { eType, eFrequency, eLevel, eMute };

    cSignalGeneratorManager(const std::string &Name, cSignalGeneratorDriver &Driver,
                            cNonVolatileStorageManager &Storage);
    ~cSignalGeneratorManager() override;

    void ActionTick() override;

protected:
    void Apply(int Setting) override;
    SLONG FromParameter(int Setting, SLONG Value) const override;
    SLONG ToParameter(int Setting, SLONG Value) const override;

private:
    nSignalGenerator::eSignalType Type() const { return nSignalGenerator::eSignalType(Value(eType)); }
    void WriteSignal();
    void WriteGain();

    cSignalGeneratorDriver &mDriver;
    int mSilentTicksLeft = 0;
};

/// Writes a generator's oscillator, its two noise filters and the gains of both.
class cSignalGeneratorDriver : public cUnitDriver<cSignalGeneratorManager> {
public:
    cSignalGeneratorDriver(cFPGAMonitorProc &Processor, cNonVolatileStorageManager &Storage, UBYTE Index);

    /// Clears the gains and the filters.
    void Silence();
    /// Hertz.
    void SetSignal(nSignalGenerator::eSignalType Type, double Frequency);
    void SetGain(nSignalGenerator::eSignalType Type, GAIN Gain);

private:
    using tSection = std::array<ULONG, 5>;

    void NewFilterCoeffs(const tSection &First, const tSection &Second);
    void SetBandPass(double Frequency);

    cFPGAMonitorProc &mProcessor;
    const sSigGenParameterList mAddresses;
};
