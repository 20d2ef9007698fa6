/*
 * Checks a set of 33139 flags, seen as one flat list through Entries(), in the forms it takes in
 * messages and files. Many checks clear a single flag in a filter that is otherwise full, then
 * look where the gap turns up or whether it counts. Messages interleave some lists that lie one
 * after another in memory; files keep the flags between a version and a sentinel. What an older
 * file or a smaller model lacks is filled in, and a failed read must leave the filter as it was.
 */
#include "ErrorTraces.h"

#include "model/mixer/MixerConfiguration.h"
#include "model/scenes/UnitSceneSafesOrRecallFilter.h"
#include "zunet/objects/ZuNetMessage.h"

#include <gtest/gtest.h>
#include <QBuffer>

namespace {

// Places in Entries(). Each of 64 inputs takes 204 flags, so input 40 begins at 40 * 204 = 8160
// and the mixes at 64 * 204 = 13056. Each of 64 mixes takes 302, so mix 20 begins 6040 further on.
constexpr int INPUT_1 = 204;
constexpr int INPUT_2 = 408;
constexpr int INPUT_40 = 8160;
constexpr int MIXES = 13056;
constexpr int MIX_1 = MIXES + 302;
constexpr int MIX_20 = MIXES + 6040;
constexpr int OTHER = 32975;
constexpr int ECHO_CANCELLER = 33075;

/// A filter with all flags set but one.
cUnitSceneSafesOrRecallFilter FilterWithout(int Entry)
{
    cUnitSceneSafesOrRecallFilter Filter;
    Filter.Entries()[std::size_t(Entry)] = false;
    return Filter;
}

TEST(RecallFilter, LooksOnlyAtWhatTheMixerHas)
{
    // 16 inputs with 0 and 1 as a pair; 8 zones with 0 and 1 as a pair.
    cMixerConfiguration Configuration(16, 16);
    Configuration.SetInputPairStereo(0, true);
    Configuration.SetNumberOfZones(8);
    Configuration.SetZonePairStereo(0, true);

    // The right half of a pair, the image of a mono input and mixes that are no zones are passed
    // over. Input 40 counts although the mixer has only 16 inputs.
    const struct {
        const char *mCase;
        int mEntry;
        bool mCounts;
    } CASES[] = {
        {"a left input", 0, true},
        {"the image of a stereo input", 1, true},
        {"a right input", INPUT_1, false},
        {"the image of a mono input", INPUT_2 + 1, false},
        {"another item of a mono input", INPUT_2 + 2, true},
        {"an input that the unit does not have", INPUT_40, true},
        {"a zone", MIXES + 301, true},
        {"a right zone", MIX_1, false},
        {"a mix that is no zone", MIX_20, false},
        {"the last output of GPIO controller 8", 32971, true},
        {"the last echo canceller channel", 33138, true},
    };
    // Each entry is tried twice: as the only cleared flag it spoils "all" only if it counts, and
    // after the inversion, as the only set flag, it makes "any" true only if it counts.
    for (const auto &[Case, Entry, Counts] : CASES) {
        SCOPED_TRACE(Case);
        cUnitSceneSafesOrRecallFilter Filter = FilterWithout(Entry);
        EXPECT_TRUE(Filter.AreAnyFiltersSet(Configuration));
        EXPECT_EQ(Filter.AreAllFiltersSet(Configuration), !Counts);
        for (bool &Flag : Filter.Entries())
            Flag = !Flag;
        EXPECT_EQ(Filter.AreAnyFiltersSet(Configuration), Counts);
        EXPECT_FALSE(Filter.AreAllFiltersSet(Configuration));
    }
}

TEST(RecallFilter, TravelsWithItsParallelListsInterleaved)
{
    // Where the flag of each entry lies in the message.
    const struct {
        // In memory an input has three lists of 64 zones, from 12, 76 and 140. The message puts
        // the three flags of a zone together, at 12 + 3 * zone. The mute of zone 5 moves from 145
        // to 12 + 15 + 2 = 29.
        int mEntry;
        int mOffset;
    } CASES[] = {
        {11, 11},
        // Zone 0 and zone 5 of the first input: crosspoint, on, mute.
        {12, 12},
        {76, 13},
        {140, 14},
        {12 + 5, 12 + 15},
        {140 + 5, 14 + 15},
        {INPUT_1, 204},
        {MIXES + 13, MIXES + 13},
        {MIXES + 78 + 63, MIXES + 14 + 3 * 63 + 1},
        {MIXES + 270 + 2, MIXES + 206 + 3 * 2 + 2},
        {32500, 32500},
        {OTHER + 19, OTHER + 19},
        // Button 0 and button 7 of the front panel: switch, LED.
        {OTHER + 20, OTHER + 20},
        {OTHER + 28, OTHER + 21},
        {OTHER + 35, OTHER + 35},
        {33138, 33138},
    };
    for (const auto &[Entry, Offset] : CASES) {
        SCOPED_TRACE(Entry);
        // Two bytes ahead and one behind the filter, so that a start other than 0 is tried and
        // Position has to move by exactly 33139.
        cZuNetMessage Message(33139 + 3);
        int Position = 2;
        FilterWithout(Entry).AddSceneSafesOrRecallFilterToZuNetMessage(Message, Position);
        EXPECT_EQ(Position, 2 + 33139);
        // Looks at the whole filter, so a flag that lands in a second place is noticed as well.
        for (int i = 0; i < 33139; ++i)
            ASSERT_EQ(Message.GetDataBufferUBYTE(2 + i), i == Offset ? 0 : 1) << i;

        cUnitSceneSafesOrRecallFilter Read;
        Position = 2;
        EXPECT_TRUE(Read.GetSceneSafesOrRecallFilterFromZuNetMessage(Message, Position));
        EXPECT_EQ(Position, 2 + 33139);
        EXPECT_TRUE(std::ranges::equal(Read.Entries(), FilterWithout(Entry).Entries()));
    }
}

TEST(RecallFilter, StaysAsItIsWhenAMessageIsTooShort)
{
    cZuNetMessage Message;
    PackRecord(Message, cUnitSceneSafesOrRecallFilter());
    cUnitSceneSafesOrRecallFilter Filter = FilterWithout(7);
    // Starting one byte late leaves the message one byte short. Neither the offset nor a flag may
    // change then.
    int Offset = 1;
    ExpectErrorTrace("Truncated SceneSafesOrRecallFilter");
    EXPECT_FALSE(Filter.GetSceneSafesOrRecallFilterFromZuNetMessage(Message, Offset));
    EXPECT_EQ(Offset, 1);
    EXPECT_TRUE(std::ranges::equal(Filter.Entries(), FilterWithout(7).Entries()));
}

/// Bytes of a filter in a file: the version, flags, 186.
QByteArray File(char Version, const QByteArray &Flags)
{
    return QByteArray(1, Version) + Flags + '\xBA';
}

TEST(RecallFilter, HasItsFlagsBetweenAVersionAndASentinelInFiles)
{
    QBuffer Device;
    Device.open(QIODevice::ReadWrite);
    EXPECT_TRUE(Device << cUnitSceneSafesOrRecallFilter());
    EXPECT_EQ(Device.data(), File(3, QByteArray(33139, 1)));

    Device.seek(0);
    // Begins with a cleared flag, so that the read has something to set.
    cUnitSceneSafesOrRecallFilter Filter = FilterWithout(7);
    EXPECT_TRUE(Device >> Filter);
    EXPECT_TRUE(std::ranges::equal(Filter.Entries(), cUnitSceneSafesOrRecallFilter().Entries()));
}

TEST(RecallFilter, ReadsOlderFilesAndSetsWhatTheyLack)
{
    for (const char Version : {1, 2}) {
        SCOPED_TRACE(int(Version));
        // The files hold only zeros, so a flag that is set afterwards was filled in by the reader.
        // Version 1 has 6208 flags fewer than version 2: 96 in each of 64 mixes, and the 64 from
        // ECHO_CANCELLER on.
        QByteArray Bytes = File(Version, QByteArray(Version == 1 ? 26914 : 33122, 0));
        QBuffer Device(&Bytes);
        Device.open(QIODevice::ReadOnly);
        // Nearly all flags are set beforehand, which shows that the zeros of the file really
        // replace them.
        cUnitSceneSafesOrRecallFilter Filter = FilterWithout(OTHER + 5);
        EXPECT_TRUE(Device >> Filter);
        EXPECT_TRUE(Device.atEnd());
        for (int i = 0; i < 33139; ++i) {
            const bool IsEchoCanceller = (i >= MIXES && i < 32384 && (i - MIXES) % 302 >= 206) || i >= ECHO_CANCELLER;
            const bool IsButton = i >= OTHER + 20 && i < OTHER + 36;
            ASSERT_EQ(Filter.Entries()[std::size_t(i)], IsButton || (Version == 1 && IsEchoCanceller)) << i;
        }
    }
}

TEST(RecallFilter, WhatOnlyAnotherModelHasFollowsItsLike)
{
    using namespace nZemUnitType;
    using tInput = sInputSceneSafeRecallFilter;
    for (const auto Model : {ZEM_16_MOBBET, ZEM_32_TINDLE, ZEM_64_VARROW}) {
        SCOPED_TRACE(int(Model));
        cUnitSceneSafesOrRecallFilter Everything, Nothing;
        // With nothing cleared there is nothing to follow, so a full filter must stay full.
        Everything.AddWhatIsMissingOn(Model);
        EXPECT_TRUE(Everything.IsAsNew());

        // As the pages of that model leave it.
        const bool Is16 = Model == ZEM_16_MOBBET, Is64 = Model == ZEM_64_VARROW;
        // Clears everything, then sets again what the model does not have. The call must clear
        // those flags too, as all their like are cleared, so none may remain. For a model that has
        // all of a kind the range is empty, such as the inputs from 64 on.
        std::ranges::fill(Nothing.Entries(), false);
        std::fill(Nothing.mInputs + (Is16 ? 16 : Is64 ? 64 : 32), std::end(Nothing.mInputs), tInput());
        std::fill(Nothing.mUnitMicPres + (Is16 ? 8 : 12), std::end(Nothing.mUnitMicPres), sIOSceneSafeRecallFilter());
        std::fill(Nothing.mTetherMicPres + (Is64 ? 128 : 0), std::end(Nothing.mTetherMicPres),
                  sIOSceneSafeRecallFilter());
        std::fill(&Nothing.mIPControllers[Is16 ? 2 : Is64 ? 16 : 8], &Nothing.mIPControllers[16], true);
        std::fill(&Nothing.mOther[Is16 ? 24 : Is64 ? 20 : 28], &Nothing.mOther[28], true);
        std::ranges::fill(Nothing.mExpanderControl.mEntries, Is16);
        std::fill(&Nothing.mMixes[1][206], &Nothing.mMixes[1][301] + 1, Is16);
        Nothing.AddWhatIsMissingOn(Model);
        EXPECT_EQ(std::ranges::count(Nothing.Entries(), true), 0);
    }
    cUnitSceneSafesOrRecallFilter WithoutAMute;
    // One cleared mute among the 16 inputs of the model is enough to clear the mute of the inputs
    // it lacks. Each kind of flag follows its own like, so their level stays set, and input 15,
    // which the model has, is not touched.
    WithoutAMute.mInputs[3][tInput::eMute] = false;
    WithoutAMute.AddWhatIsMissingOn(ZEM_16_MOBBET);
    EXPECT_FALSE(WithoutAMute.mInputs[16][tInput::eMute]);
    EXPECT_TRUE(WithoutAMute.mInputs[16][tInput::eLevel]);
    EXPECT_TRUE(WithoutAMute.mInputs[15][tInput::eMute]);

    using tMix = sMixSceneSafeRecallFilter;
    cUnitSceneSafesOrRecallFilter OnlyMixing;
    // The flags from 206 to 301 of a mix follow the mute of that same mix, but not its PEQ.
    OnlyMixing.mMixes[1][tMix::ePEQ] = false;
    OnlyMixing.mMixes[2][tMix::eMute] = false;
    OnlyMixing.AddWhatIsMissingOn(ZEM_16_MOBBET);
    EXPECT_TRUE(OnlyMixing.mMixes[1][206]);
    EXPECT_TRUE(OnlyMixing.mMixes[1][301]);
    EXPECT_FALSE(OnlyMixing.mMixes[2][206]);
}

TEST(RecallFilter, KeepsItsFlagsWhenAFileCantBeRead)
{
    const struct {
        const char *mTrace;
        QByteArray mBytes;
        // An unknown version ends the read after its own byte, and an empty file reads as version
        // 0. The truncated one is used up: 1 + 19999 + 1 = 20001 bytes, where 33140 were expected
        // after the version. A wrong sentinel or a flag of 7 is only traced, and the flags are
        // taken.
        int mConsumed;
        bool mTaken;
    } CASES[] = {
        {"Unknown scene safes version: 4", File(4, QByteArray(33139, 1)), 1, false},
        {"Unknown scene safes version: 0", "", 0, false},
        {"Truncated SceneSafesOrRecallFilter (Expected 33140, got 20000)", File(3, QByteArray(19999, 1)), 20001, false},
        {"Unexpected safes sentinel = 1", File(3, QByteArray(33140, 1)), 33141, true},
        {"Bad conversion to boolean for UBYTE with value 0x7", File(3, QByteArray(33139, 7)), 33141, true},
    };
    for (const auto &[Trace, Bytes, Consumed, Taken] : CASES) {
        SCOPED_TRACE(Trace);
        QBuffer Device;
        Device.setData(Bytes);
        Device.open(QIODevice::ReadOnly);
        cUnitSceneSafesOrRecallFilter Filter = FilterWithout(7);
        ExpectErrorTrace(Trace);
        EXPECT_EQ(Device >> Filter, Taken);
        EXPECT_EQ(Device.pos(), Consumed);
        // Flag 7 starts out cleared and would be set by any file that is taken. In the truncated
        // case its byte is there and is 1, so this also shows that no part of the flags is taken
        // over.
        EXPECT_EQ(Filter.Entries()[7], Taken);
    }
}

} // namespace
