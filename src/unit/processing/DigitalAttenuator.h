#pragma once

#include "model/protocol/Attenuator.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/mixer/MIDIReports.h"
#include "unit/objects/UnitSettings.h"

/// An input's trim and polarity.
class cDigitalAttenuator : public cUnitSettings {
public:
    enum eSetting { eTrim, ePolarity };
    static const sSettingsTable TABLE;

    cDigitalAttenuator(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                       UWORD Address);
    ~cDigitalAttenuator() override;

    /// From now on MIDI hears of the trim, as that of this input.
    void ReportTo(cMIDIReports &Reports, int Input);

protected:
    void Apply(int Setting) override;

private:
    cFPGAAudioProc &mProcessor;
    const UWORD mAddress;
    cMIDIReports *mMIDI = nullptr;
    int mInput = 0;
};
