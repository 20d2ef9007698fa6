/*
 * Checks the laws that turn MIDI controller bytes into values and back, over the whole byte range
 * and at the bottom of the level scale.
 */
#include "unit/midi/MIDILaws.h"

#include <gtest/gtest.h>

using enum eMIDIValue;

namespace {

TEST(MIDILaws, AControllerGetsTheByteBackThatItHasSent)
{
    for (const eMIDIValue Value : {eLevel, eTrim, ePreampGain, eSendLevel}) {
        const sMIDILaw &Law = LawOf(Value);
        for (int Byte = 0; Byte < 128; ++Byte)
            EXPECT_EQ(Law.mToByte(Law.mFromByte(UBYTE(Byte))), Byte) << int(Value);
    }
    EXPECT_EQ(LawOf(eTrim).mToByte(0), 63);
}

// Byte 0 is kept for -32768, so even -60 * 256 has to give 1.
TEST(MIDILaws, OnlyALevelThatIsOffIsToldAsOff)
{
    for (const int Gain : {-60 * 256, -48 * 256, -48 * 256 + 1, -48 * 256 + 115})
        EXPECT_EQ(LawOf(eLevel).mToByte(Gain), 1) << Gain;
    EXPECT_EQ(LawOf(eLevel).mToByte(-32768), 0);
}

} // namespace
