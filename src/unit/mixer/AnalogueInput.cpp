#include "AnalogueInput.h"

namespace {

constexpr sUnitSetting SETTINGS[] = {
    {0x1001, FORM_GAIN, 5 * 256}, // eGain
    {0x1003, FORM_FLAG, 0},       // ePhantomPower
    {0x1004, FORM_FLAG, 0},       // ePad
};

constexpr UBYTE INFORM_ORDER[] = {cAnalogueInput::eGain, cAnalogueInput::ePad, cAnalogueInput::ePhantomPower};

/// 0x1000, 0x1002 and 0x1005.
constexpr UWORD UNUSED_PARAMETERS = 3;

} // namespace

const sSettingsTable cAnalogueInput::TABLE = {
    SETTINGS, INFORM_ORDER, 0x7108, 0x8EF7, 1, "Version number mismatch, Version  = %d"};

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
        mDriver.SetGain(mInput, GAIN(Value(eGain)));
        break;
    case ePhantomPower:
        mDriver.SetPhPwr(mInput, Value(ePhantomPower));
        mDriver.SendMIDIPhPwr(mInput, Value(ePhantomPower));
        break;
    case ePad:
        mDriver.SetPad(mInput, Value(ePad));
        mDriver.SendMIDIPad(mInput, Value(ePad));
        break;
    }
}
