/*
 * Turns an input's trim and polarity into a single DSP coefficient and writes it whenever a
 * setting is applied. After ReportTo() has named a receiver, applying the trim is also reported to
 * MIDI.
 */
#include "DigitalAttenuator.h"

#include "unit/dsp/CoeffLookup.h"

namespace {

constexpr auto SETTINGS = SettingsOf({
    {cDigitalAttenuator::eTrim, Setting(nAttenuator::TRIM)},
    {cDigitalAttenuator::ePolarity, Setting(nAttenuator::POLARITY)},
});

} // namespace

const sSettingsTable cDigitalAttenuator::TABLE = {.mSettings = SETTINGS,
                                                  .mSentinelBegin = 0x7109,
                                                  .mSentinelEnd = 0x8EF6,
                                                  .mVersionTrace = "Version number mismatch, Version  = %d"};

cDigitalAttenuator::cDigitalAttenuator(const std::string &Name, cNonVolatileStorageManager &Storage,
                                       cFPGAAudioProc &Processor, UWORD Address)
    : cUnitSettings(Name, TABLE, Storage), mProcessor(Processor), mAddress(Address)
{
    Start();
}

cDigitalAttenuator::~cDigitalAttenuator()
{
    Unregister();
}

void cDigitalAttenuator::ReportTo(cMIDIReports &Reports, int Input)
{
    mMIDI = &Reports;
    mInput = Input;
}

void cDigitalAttenuator::Apply(int Setting)
{
    // Both settings share this word, so it is computed from both, whichever of them changed.
    mProcessor.WriteCoefficientMemory(mAddress, COEFF_LOOKUP.GetCoeffS3d24(GAIN(Value(eTrim)), Value(ePolarity) != 0));
    // The pointer is null until ReportTo(), so values applied before then reach the DSP without a
    // report.
    if (mMIDI && Setting == eTrim)
        mMIDI->Report({eStripKind::eInput, mInput, eMIDIValue::eTrim});
}
