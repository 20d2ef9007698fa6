/*
 * Ties the stored settings of one mic preamp to the driver of its row of inputs. Each change goes
 * through Apply(), which hands the value to the driver and then lets the driver report it to MIDI.
 * The driver adds the kind of socket to the report, and reports nothing until ReportTo() has been
 * called.
 */
#include "AnalogueInput.h"

namespace {

constexpr auto SETTINGS = SettingsOf({
    {cAnalogueInput::eGain, Setting(nMicPre::GAIN)},
    {cAnalogueInput::ePhantomPower, Setting(nMicPre::PHANTOM_POWER)},
    {cAnalogueInput::ePad, Setting(nMicPre::PAD)},
});

// Differs from the order of the settings table: the pad is told before the phantom power.
constexpr UBYTE INFORM_ORDER[] = {cAnalogueInput::eGain, cAnalogueInput::ePad, cAnalogueInput::ePhantomPower};

constexpr UWORD UNUSED_PARAMETERS = nMicPre::OF_UNIT.mParameters - std::size(SETTINGS);

} // namespace

void cInputDriverBase::ReportTo(cMIDIReports &Reports, eAudioSourceType Sockets)
{
    mMIDI = &Reports;
    mSockets = Sockets;
}

void cInputDriverBase::SendMIDI(UWORD Input, eMIDIValue Which)
{
    if (mMIDI)
        mMIDI->ReportPreamp({mSockets, Input}, Which);
}

const sSettingsTable cAnalogueInput::TABLE = {.mSettings = SETTINGS,
                                              .mInformOrder = INFORM_ORDER,
                                              .mSentinelBegin = 0x7108,
                                              .mSentinelEnd = 0x8EF7,
                                              .mVersionTrace = "Version number mismatch, Version  = %d"};

cAnalogueInput::cAnalogueInput(const std::string &Name, cNonVolatileStorageManager &Storage, cInputDriverBase &Driver,
                               UWORD Input)
    : cUnitSettings(Name, TABLE, Storage, UNUSED_PARAMETERS), mDriver(Driver), mInput(Input)
{
    Start();
}

cAnalogueInput::~cAnalogueInput()
{
    Unregister();
}

void cAnalogueInput::Apply(int Setting)
{
    switch (Setting) {
    case eGain:
        // The driver gets the value before MIDI hears of it, since the report says only which
        // value has changed, not what it is now.
        mDriver.SetGain(mInput, GAIN(Value(eGain)));
        mDriver.SendMIDI(mInput, eMIDIValue::ePreampGain);
        break;
    case ePhantomPower:
        mDriver.SetPhPwr(mInput, Value(ePhantomPower));
        mDriver.SendMIDI(mInput, eMIDIValue::ePhantomPower);
        break;
    case ePad:
        mDriver.SetPad(mInput, Value(ePad));
        mDriver.SendMIDI(mInput, eMIDIValue::ePad);
        break;
    }
}
