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

} // namespace
