/*
 * Checks the byte layout of two kinds of controller settings by reading them from messages and
 * packing them again. The soft control tests run one table of example bytes through reading,
 * packing, comparing and cutting short, then look at single values, other data versions, unknown
 * functions and excess lengths. The helpers turn bytes into a message or a setting and back, so
 * expectations can be written as plain byte lists. Where a call is to report an error, the
 * expected trace is announced just before it.
 */
#include "ErrorTraces.h"

#include "model/controllers/IPCtlrContinuousControllerSetting.h"
#include "model/controllers/SoftControlSetting.h"
#include "zunet/objects/ZuNetMessage.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

using tBytes = std::vector<UBYTE>;

cZuNetMessage MessageOf(const tBytes &Bytes)
{
    cZuNetMessage Message(UWORD(Bytes.size()));
    std::copy(Bytes.begin(), Bytes.end(), Message.mData.get());
    return Message;
}

// Gives the setting at its full message length, padding included, unlike PackMessage, which stops
// after the data in use.
template <class tSetting>
tBytes DataOf(const tSetting &Setting)
{
    cZuNetMessage Message;
    Setting.SetLengthAndPackMessage(Message);
    return {Message.mData.get(), Message.mData.get() + Message.mLength};
}

// Expects the read to succeed, so it suits unknown functions too, but not data that are too short
// or of another version.
cSoftControlSetting SettingOf(const tBytes &Bytes)
{
    cSoftControlSetting Setting;
    int Offset = 0;
    EXPECT_TRUE(Setting.FromMessage(MessageOf(Bytes), Offset));
    return Setting;
}

// Takes the first list by value, so the caller's list stays as it is.
tBytes Joined(tBytes First, const tBytes &Second)
{
    First.insert(First.end(), Second.begin(), Second.end());
    return First;
}

// The address fills a field of 16 bytes, with zeros after its text.
constexpr UBYTE IP_ADDRESS[] = {'1', '0', '.', '0', '.', '0', '.', '7', 0, 0, 0, 0, 0, 0, 0, 0};
// These are 24 bytes, while the packed message of this function has 72, the rest being zeros. It
// must stand above FORMS, which copies from it when the program starts.
const tBytes IP_MESSAGE = Joined(Joined({23, 1, 1}, {IP_ADDRESS, IP_ADDRESS + 16}), {0xC8, 0x01, 2, 'g', 'o'});

// One layout and the functions that share it.
struct sForm {
    const char *mCase;
    std::vector<UBYTE> mFunctions;
    /// Without the function.
    tBytes mData;
    // Counts the function byte and any padding: the MIDI string below has 6 bytes of content in a
    // message of 53.
    int mMessageLength;
    bool mValidForLED;
};

// Each function from 0 to 30 stands in exactly one row; 31 is used below as an unknown one. A new
// function needs a place here, or its layout goes untested.
const sForm FORMS[] = {
    {"unused", {0}, {}, 1, true},
    {"mutes", {1, 2, 7, 9, 10}, {1, 2, 5, 6, 1}, 6, true},
    {"scene recall", {3}, {1, 1, 0xF3}, 4, true},
    {"MIDI string", {4}, {1, 3, 0x90, 60, 127}, 53, false},
    {"layer", {5}, {1, 2}, 3, true},
    {"playback", {6}, {1, 1, 2, 1}, 5, true},
    {"level sensing", {8}, {1, 11, 3, 0xEE, 0, 0xED, 0, 0, 50}, 10, true},
    {"levels", {11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 24, 25, 26, 27, 28}, {1, 4, 9, 0x44, 0, 0x8A, 0, 1}, 9, false},
    {"paging", {21}, Joined({1, 7, 1, 0, 1}, tBytes(61, 0)), 67, true},
    {"LED colour", {22}, {1, 4}, 3, true},
    {"IP message", {23}, {IP_MESSAGE.begin() + 1, IP_MESSAGE.end()}, 72, false},
    {"zone source", {29}, {1, 9, 0x44, 0, 0x8A, 0, 1}, 8, false},
    {"scene select", {30}, {1, 0, 1, 1, 0}, 6, false},
};

TEST(SoftControlSetting, HasAFormForEachFunction)
{
    for (const sForm &Form : FORMS) {
        for (const UBYTE Function : Form.mFunctions) {
            SCOPED_TRACE(Form.mCase + std::to_string(Function));
            const tBytes Bytes = Joined({Function}, Form.mData);
            const cSoftControlSetting Setting = SettingOf(Bytes);
            EXPECT_EQ(Setting.mFunction, Function);
            EXPECT_EQ(Setting.GetMessageLength(), Form.mMessageLength);
            EXPECT_EQ(Setting.ValidForLED(), Form.mValidForLED);

            // Data shorter than the message length are expected to be followed by zeros.
            tBytes Padded = Bytes;
            Padded.resize(std::size_t(Form.mMessageLength));
            EXPECT_EQ(DataOf(Setting), Padded);

            // Between other data.
            cZuNetMessage Message = MessageOf(tBytes(Bytes.size() + 2, 0xEE));
            // One byte of 0xEE stands on each side. A scene recall of 4 bytes moves the offset
            // from 1 to 5 and must leave the byte at 5 alone, so PackMessage may not write any
            // padding.
            int Offset = 1;
            Setting.PackMessage(Message, Offset);
            EXPECT_EQ(Offset, int(Bytes.size()) + 1);
            EXPECT_EQ(tBytes(&Message.mData[1], &Message.mData[Message.mLength]), Joined(Bytes, {0xEE}));
            Offset = 1;
            cSoftControlSetting Read;
            EXPECT_TRUE(Read.FromMessage(Message, Offset));
            EXPECT_EQ(Offset, int(Bytes.size()) + 1);
            EXPECT_TRUE(Read == Setting);

            // Every byte counts.
            for (std::size_t i = 2; i < Bytes.size() && Bytes.size() == Padded.size(); ++i) {
                // Starts behind the function and the version. Forms with padding, the MIDI string
                // and the IP message, are left out by the loop's condition.
                tBytes Other = Bytes;
                Other[i] ^= 1;
                EXPECT_FALSE(SettingOf(Other) == Setting) << i;
            }
            // A byte less is not enough.
            Offset = 0;
            // A refused message must change neither the offset nor the setting.
            Read = {};
            EXPECT_FALSE(Read.FromMessage(MessageOf({Bytes.begin(), Bytes.end() - 1}), Offset));
            EXPECT_EQ(Offset, 0);
            EXPECT_TRUE(Read == cSoftControlSetting());
        }
    }
}

// Values of two bytes have the high byte first: 0x44, 0 is 0x4400.
TEST(SoftControlSetting, GivesTheDataOfItsFunctionOnly)
{
    const cSoftControlSetting Level = SettingOf({24, 1, 4, 9, 0x44, 0, 0x8A, 0, 1});
    EXPECT_EQ(Level.GetLevelData().mChannelA, 4);
    EXPECT_EQ(Level.GetLevelData().mRange.mMinimum, 0x4400);
    EXPECT_EQ(Level.GetLevelData().mRange.mMaximum, 0x8A00);
    EXPECT_STREQ(SettingOf(IP_MESSAGE).GetCustomIPMessage().mAddress, "10.0.0.7");
    // Thresholds are signed: 0xEE00 is 60928, and less 65536 that is -4608.
    EXPECT_EQ(SettingOf({8, 1, 11, 3, 0xEE, 0, 0xED, 0, 0, 50}).GetLevelSensingData().mOnThreshold, -4608);

    // Asking for the data of another function is reported and gives a channel of 0, not bytes of
    // the scene recall.
    ExpectErrorTrace("Invalid request for Level Data in SoftControlSetting");
    EXPECT_EQ(SettingOf({3, 1, 1, 1}).GetLevelData().mChannelB, 0);
}

// The second byte is the version. Version 2 is refused, so the first scene stays 1 and doesn't
// become 5.
TEST(SoftControlSetting, KeepsWhatItHasWhenDataAreOfAnotherVersion)
{
    cSoftControlSetting Setting = SettingOf({30, 1, 0, 1, 1, 0});
    int Offset = 0;
    ExpectErrorTrace("Version Mismatch");
    EXPECT_FALSE(Setting.FromMessage(MessageOf({30, 2, 0, 5, 0, 6}), Offset));
    EXPECT_EQ(Setting.GetSceneSelectData().mFirstScene, 1);
}

// Reading succeeds and keeps the number, but the bytes behind it are dropped. Such a setting
// equals nothing, not even itself, and its message is empty, though PackMessage still moves the
// offset by one.
TEST(SoftControlSetting, TakesAnUnknownFunctionWithoutData)
{
    ExpectErrorTrace("Unknown soft control number");
    const cSoftControlSetting Setting = SettingOf({31, 1, 2, 3});
    EXPECT_EQ(Setting.mFunction, 31);
    EXPECT_FALSE(Setting.ValidForLED());
    EXPECT_FALSE(Setting == Setting);
    EXPECT_EQ(DataOf(Setting), tBytes());
    cZuNetMessage Message(1);
    int Offset = 0;
    ExpectErrorTrace("Unknown soft control function");
    Setting.PackMessage(Message, Offset);
    EXPECT_EQ(Offset, 1);
}

// Of 200 MIDI bytes 50 are kept, and the length byte is corrected to match. An address that fills
// all 16 bytes loses its last character, as the text needs a closing zero.
TEST(SoftControlSetting, CutsWhatIsTooLongForIt)
{
    const cSoftControlSetting MIDI = SettingOf(Joined({4, 1, 200}, tBytes(200, 1)));
    EXPECT_EQ(MIDI.GetSoftSwitchMIDIStringData().mLength, 50);
    EXPECT_EQ(DataOf(MIDI), Joined({4, 1, 50}, tBytes(50, 1)));
    const cSoftControlSetting IP = SettingOf(Joined(Joined({23, 1, 0}, tBytes(16, '1')), {0, 80, 0}));
    EXPECT_STREQ(IP.GetCustomIPMessage().mAddress, "111111111111111");
}

// A setting that is not valid for an LED, such as a MIDI string, matches an unused LED and not one
// with the same setting.
TEST(SoftControlSetting, MatchesTheLEDThatShowsIt)
{
    const cSoftControlSetting Unused{};
    const cSoftControlSetting Mute = SettingOf({1, 1, 0, 5, 0, 0});
    const cSoftControlSetting MIDI = SettingOf({4, 1, 0});
    EXPECT_TRUE(Mute.MatchesLED(Mute));
    EXPECT_FALSE(Mute.MatchesLED(Unused));
    EXPECT_TRUE(MIDI.MatchesLED(Unused));
    EXPECT_FALSE(MIDI.MatchesLED(MIDI));
}

// Here the version comes first and the function second, the other way round than in a soft control
// setting.
TEST(ContinuousControllerSetting, Has12BytesInMessages)
{
    cIPCtlrContinuousControllerSetting Setting;
    EXPECT_EQ(DataOf(Setting), tBytes({1, 0, 0, 0, 0, 0, 0xFF, 0xFF, 0, 0, 0, 0}));

    const cIPCtlrContinuousControllerSetting Level = {
        eIPCtlrContinuousControllerFunction::eInputCrosspointLevel, 2, 3, 0x4500, 0x8A00, true, 4, true, true};
    const tBytes Bytes = {1, 6, 2, 3, 0x45, 0, 0x8A, 0, 1, 4, 1, 1};
    EXPECT_EQ(DataOf(Level), Bytes);
    int Offset = 1;
    // The 9 in front is skipped by the offset of 1, and the 12 bytes take it to 13.
    EXPECT_TRUE(Setting.FromMessage(MessageOf(Joined({9}, Bytes)), Offset));
    EXPECT_EQ(Offset, 13);
    EXPECT_TRUE(Setting == Level);

    Setting.Reset();
    // The assignment in the argument resets the offset and still passes the variable itself. With
    // 11 bytes the read fails and leaves the setting as Reset made it.
    EXPECT_FALSE(Setting.FromMessage(MessageOf({Bytes.begin(), Bytes.end() - 1}), Offset = 0));
    EXPECT_TRUE(Setting == cIPCtlrContinuousControllerSetting());
    // Another version is reported but still read, whereas a soft control setting refuses it.
    ExpectErrorTrace("Version number mismatch, Version  = 2");
    EXPECT_TRUE(Setting.FromMessage(MessageOf({2, 6, 2, 3, 0x45, 0, 0x8A, 0, 1, 4, 1, 1}), Offset = 0));
    EXPECT_TRUE(Setting == Level);
}

} // namespace
