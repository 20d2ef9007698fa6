/*
 * Converts between mixer values, with gains in 256ths of a decibel, and 7-bit MIDI data bytes.
 * Each row of LAWS joins a kind of value to its two conversions, and the lookups at the end find a
 * row by value or by NRPN number.
 */
#include "MIDILaws.h"

#include "MIDIReader.h"

#include "base/Convert.h"

#include <algorithm>

namespace {

constexpr int dB = 256;
constexpr int STEPS = MIDI_HIGHEST_DATA;

/// Gains that are spread evenly over the data bytes.
struct sScale {
    int mLowest;
    int mSpan;

    int FromByte(UBYTE Byte) const { return mLowest + Byte * mSpan / STEPS; }
    /// Rounds, so that a byte comes back as it was. What lies in the middle, as 0 dB of trim, belongs to the lower one.
    UBYTE ToByte(int Gain) const
    {
        // For 0 dB of trim this is 1572863 / 24576, just under 64, so the byte is 63. Without the
        // - 1 it would be 64.
        return UBYTE(std::clamp((2 * (Gain - mLowest) * STEPS + mSpan - 1) / (2 * mSpan), 0, STEPS));
    }
};
constexpr sScale LEVEL = {-48 * dB, 58 * dB};
constexpr sScale TRIM = {-24 * dB, 48 * dB};
constexpr sScale PREAMP = {5 * dB, 55 * dB};

int MIDIByteToLevel(UBYTE Byte)
{
    // The scale alone would make -13 of this byte, not 0.
    constexpr UBYTE UNITY = 105;
    return Byte == 0 ? GAIN_OFF : Byte == UNITY ? 0 : LEVEL.FromByte(Byte);
}

UBYTE LevelToMIDIByte(int Gain)
{
    // Steps of 116, rounded down: 0 dB gives 12288 / 116, which is 105 again. The lower bound of 1
    // reserves 0 for a level that is off.
    return Gain <= GAIN_OFF ? 0 : UBYTE(std::clamp((Gain - LEVEL.mLowest) / (LEVEL.mSpan / (STEPS + 1)), 1, STEPS));
}

int MIDIByteToTrim(UBYTE Byte)
{
    // The scale alone would give -49, about 0.2 dB too low.
    constexpr UBYTE UNITY = 63;
    return Byte == UNITY ? 0 : TRIM.FromByte(Byte);
}

UBYTE TrimToMIDIByte(int Gain)
{
    return TRIM.ToByte(Gain);
}

int MIDIByteToMicPreGain(UBYTE Byte)
{
    return PREAMP.FromByte(Byte);
}

UBYTE MicPreGainToMIDIByte(int Gain)
{
    return PREAMP.ToByte(Gain);
}

constexpr UBYTE HIGHEST_OFF = 0x3F;

int MIDIByteToBool(UBYTE Byte)
{
    return Byte > HIGHEST_OFF;
}

UBYTE BoolToMIDIByte(int On)
{
    return On ? MIDI_HIGHEST_DATA : HIGHEST_OFF;
}

using enum eMIDIValue;
using namespace nStrip;

constexpr sMIDILaw LAWS[] = {
    {eMute, {}, eGroup, MIDIByteToBool, BoolToMIDIByte},
    {eLevel, 0x17, eGroup, MIDIByteToLevel, LevelToMIDIByte},
    {eTrim, 0x18, eInput, MIDIByteToTrim, TrimToMIDIByte},
    {ePreampGain, 0x19, eInput, MIDIByteToMicPreGain, MicPreGainToMIDIByte},
    {ePad, 0x1A, eInput, MIDIByteToBool, BoolToMIDIByte},
    {ePhantomPower, 0x1B, eInput, MIDIByteToBool, BoolToMIDIByte},
    {eSendMute, {}, eZone, MIDIByteToBool, BoolToMIDIByte},
    {eSendLevel, {}, eZone, MIDIByteToLevel, LevelToMIDIByte},
};

} // namespace

const sMIDILaw &LawOf(eMIDIValue Value)
{
    // Each eMIDIValue needs a row in LAWS, since the result is dereferenced without a test.
    return *std::ranges::find(LAWS, Value, &sMIDILaw::mValue);
}

const sMIDILaw *LawOfNRPN(UBYTE Number)
{
    // A row without a number holds an empty optional, which equals no number, so it is never found
    // here.
    const auto Law = std::ranges::find(LAWS, std::optional(Number), &sMIDILaw::mNRPN);
    return Law == std::end(LAWS) ? nullptr : Law;
}
