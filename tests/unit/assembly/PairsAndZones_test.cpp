/*
 * Checks what a unit plays and stores while pairs, zones and crossover ways come and go, also
 * across scene recalls, restarts and a power cut. Zones fill the mixes from the first one on and
 * the ways follow right behind them, so a new number of zones gives mixes another role or moves
 * the ways. A test edits its own configuration, hands it over with Configure, and reads the output
 * factor of a mix or the status of an object. Helpers that listen to messages or stand in for the
 * DSP driver look at the unit in the middle of such a change.
 */
#include "VelBoxTest.h"

#include "unit/dsp/FPGAMixProc.h"

#include <filesystem>
#include <random>
#include <set>

using namespace nZemUnitType;
using testing::ElementsAre;

namespace {

// First parameters of rows: a level or mute adds the zone's number, and a group membership adds 32
// for each zone, plus the group.
constexpr UWORD ZONE_LEVEL = 0x7100, ZONE_MUTE = 0x71C0, GROUP_MUTE = 0x72C0, ZONE_IN_GROUP = 0x7AE0;
constexpr UWORD WAY_LEVEL = 0x1000, WAY_POLARITY = 0x1004;
constexpr UWORD ZERO_DB = 0x8000;
// A factor of 1 in the output word of a mix.
constexpr SLONG UNITY = 0x10000000;

/// What a unit plays after its pairs, zones and ways have changed.
class cPairsAndZonesTest : public cVelBoxTest {
protected:
    cPairsAndZonesTest()
    {
        mConfiguration.SetNumberOfZones(16);
        Start(ZEM_16_MOBBET);
    }

    /// The factor with which a mix leaves the unit.
    SLONG Output(UBYTE Mix)
    {
        // Links may still have changes to deliver, so they are awaited before the word is read. It
        // is signed, which shows a reversed polarity as a negative factor, and at() throws if the
        // mix was never written.
        WaitForLinks();
        return SLONG(mDSPWords.at({PROCESSOR_MIX, cFPGAMixProc::GetAddress(Mix, MIX_DIRECT_OUT)}));
    }

    /// Mixes 15 and 16 become the ways of zone 1, or zones again.
    void SetWays(UBYTE Ways)
    {
        // Zones and ways always fill the 16 mixes together. With two ways there are 14 zones, and
        // the ways sit in the mixes 14 and 15.
        mConfiguration.SetNumberOfZones(UBYTE(16 - Ways));
        mConfiguration.SetXOverWays(0, Ways);
        Configure(mConfiguration);
    }

    // The test's own copy. A change to it reaches the unit only with Configure.
    cMixerConfiguration mConfiguration{16, 16};
};

TEST_F(cPairsAndZonesTest, TheWaysInTheMixesOfAFormerPairAreNoPair)
{
    // Pair 7 is zones 14 and 15. Its flag stays set when the same mixes become ways.
    mConfiguration.SetZonePairStereo(7, true);
    Configure(mConfiguration);
    SetWays(2);
    // Silences the first way only. If the old pair still counted, mix 15 would follow mix 14.
    Send("XOver Levels 01", WAY_LEVEL, UWORD(0));
    EXPECT_EQ(Output(14), 0);
    EXPECT_EQ(Output(15), UNITY);

    const std::string Limiter = "Limiter, XOver Zone 01 Way 02 - 02";
    Send(Limiter, 0x1000, UWORD(0x7000));
    const auto Changed = Status(Limiter);
    // Clearing the flag that was left over must not reset or copy the settings of a way.
    mConfiguration.SetZonePairStereo(7, false);
    Configure(mConfiguration);
    EXPECT_EQ(Status(Limiter), Changed) << "the flag means nothing to the ways";
}

TEST_F(cPairsAndZonesTest, TheLastZoneIsNoPairWithTheWayBehindIt)
{
    // Pair 6 would be zones 12 and 13, but with 13 zones the mix 13 is already the first way. A
    // level for zone 12 must not reach it.
    mConfiguration.SetZonePairStereo(6, true);
    mConfiguration.SetNumberOfZones(13);
    mConfiguration.SetXOverWays(0, 2);
    Configure(mConfiguration);
    Send("Mixer", ZONE_LEVEL + 12, UWORD(0x7000));
    EXPECT_EQ(Output(13), UNITY);
}

TEST_F(cPairsAndZonesTest, NeitherAWayNorAZoneInheritsWhatItHasNoControlFor)
{
    // Mutes one zone directly and the other through its group. A way has neither control, so
    // nobody could open it again if it kept them.
    Send("Mixer", ZONE_MUTE + 14, true);
    Send("Mixer", ZONE_IN_GROUP + 32 * 15, true);
    Send("Mixer", GROUP_MUTE, true);
    SetWays(2);
    EXPECT_EQ(Output(14), UNITY);
    EXPECT_EQ(Output(15), UNITY);

    // The opposite direction: a zone has no control for the polarity, so it must not keep the one
    // of the way.
    Send("XOver Levels 01", WAY_POLARITY + 1, true);
    EXPECT_EQ(Output(15), -UNITY);
    SetWays(0);
    Send("Mixer", GROUP_MUTE, false);
    // A mix that turns from a way into a zone begins silent, so its level is raised before the
    // factor is read.
    Send("Mixer", ZONE_LEVEL + 15, ZERO_DB);
    EXPECT_EQ(Output(15), UNITY);
}

TEST_F(cPairsAndZonesTest, AWayThatBecomesAZoneBeginsSilentAlsoAfterItsMixWasSpare)
{
    SetWays(2);
    ASSERT_EQ(Output(14), UNITY);
    // With 15 zones and no ways, mix 14 becomes a zone and mix 15 is spare. In the next step mix
    // 15 becomes a zone as well and must be just as silent.
    mConfiguration.SetXOverWays(0, 0);
    mConfiguration.SetNumberOfZones(15);
    Configure(mConfiguration);
    EXPECT_EQ(Output(14), 0);
    SetWays(0);
    EXPECT_EQ(Output(15), 0);
}

TEST_F(cPairsAndZonesTest, APairIsToldOnlyWhenItsBlocksTakeEdits)
{
    /// Edits the pair's delay the moment that it hears of the pair.
    struct sPage : cRecordingObject {
        using cRecordingObject::cRecordingObject;
        void EntrypointMessage(cZuNetMessage &Message) override
        {
            // Sends the edit from within the delivery of the news, the earliest moment at which a
            // page could react.
            if (Message.mMethod == 0x1001)
                SendValues(LOCAL_CONNECTION, gRegistryRouter->GetObjectHandle("Delay, Input Channel 15 - Intermediate"),
                           0x1000, UWORD(960));
            cRecordingObject::EntrypointMessage(Message);
        }
    } Page("Page");
    // The link makes the unit tell the page about the pairs.
    Link({.mSourceParam = 0x1001,
          .mDestParam = 0x1001,
          .mSourcePath = "Mixer Configuration",
          .mDestinationPath = "Page"});
    const auto Default = Status("Delay, Input Channel 16");
    mConfiguration.SetInputPairStereo(7, true);
    Configure(mConfiguration);
    // Both halves must have taken the delay. If the news came before the pair's blocks were ready,
    // the edit would be missing in one of them.
    EXPECT_NE(Status("Delay, Input Channel 15"), Default);
    EXPECT_NE(Status("Delay, Input Channel 16"), Default);
}

TEST_F(cPairsAndZonesTest, TheRightHalfOfANewPairSoundsLikeTheLeftOneAlsoInOlderScenes)
{
    // One edit for each kind of block, and the two halves that must sound alike afterwards. Two
    // rows edit the right half, channel 04, and show that pairing replaces its settings with those
    // of the left one.
    const struct {
        const char *mIntermediate;
        UWORD mParameter;
        UWORD mValue;
        const char *mLeft;
        const char *mRight;
    } EDITS[] = {
        {"Gate Input Channel 03", 0x1001, 0x7000, "Gate Input Channel 03", "Gate Input Channel 04"},
        {"SCF Gate, Input Channel 03", 0x1008, 30000, "SCF Gate, Input Channel 03", "SCF Gate, Input Channel 04"},
        {"Compressor Input Channel 03", 0x1000, 0x7000, "Compressor Input Channel 03", "Compressor Input Channel 04"},
        {"Compressor Input Channel 04", 0x102B, 30000, "Compressor Input Channel 03", "Compressor Input Channel 04"},
        {"Parametric EQ, Input Channel 04", 0x1007, 0x8600, "Parametric EQ, Input Channel 03",
         "Parametric EQ, Input Channel 04"},
        {"Delay, Input Channel 03", 0x1000, 960, "Delay, Input Channel 03", "Delay, Input Channel 04"},
        {"XOver 01", 0x1011, 36707, "Parametric EQ, XOver Zone 01 Way 02 - 02",
         "Parametric EQ, XOver Zone 02 Way 02 - 02"},
        {"Second Parametric EQ,, XOver 01 Way 01", 0x1007, 0x8600, "GEQ-PEQ, XOver Zone 01 Way 01 - 02",
         "GEQ-PEQ, XOver Zone 02 Way 01 - 02"},
        {"GEQ, XOver 01 Way 01", 0x1021, 0x8600, "GEQ, XOver Zone 01 Way 01 - 02", "GEQ, XOver Zone 02 Way 01 - 02"},
        {"Limiter, XOver 01 Way 01", 0x1000, 0x7000, "Limiter, XOver Zone 01 Way 01 - 02",
         "Limiter, XOver Zone 02 Way 01 - 02"},
    };
    // 12 zones and two ways each for zones 0 and 1 use all 16 mixes, so that the ways of the two
    // zones can form pairs, too.
    mConfiguration.SetNumberOfZones(12);
    mConfiguration.SetXOverWays(0, 2);
    mConfiguration.SetXOverWays(1, 2);
    Configure(mConfiguration);
    std::map<std::string, std::vector<int>> Defaults;
    for (const auto &Edit : EDITS)
        Defaults[Edit.mLeft] = Status(Edit.mLeft);
    // Scene 0 holds the defaults and scene 1, stored below, the edits. Both are older than the
    // pairs.
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    for (const auto &Edit : EDITS)
        Send(Edit.mIntermediate + std::string(" - Intermediate"), Edit.mParameter, Edit.mValue);
    Tick(10);
    std::map<std::string, std::vector<int>> Before;
    for (const auto &Edit : EDITS) {
        Before[Edit.mLeft] = Status(Edit.mLeft);
        // The halves have to differ first, or finding them equal later would prove nothing.
        ASSERT_NE(Status(Edit.mRight), Before[Edit.mLeft]) << Edit.mRight;
    }
    const std::string Trim = "Digital Attenuator Input Channel 04";
    const auto TrimBefore = Status(Trim);
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(1));
    const auto ExpectBothHalves = [&](const char *When, const std::map<std::string, std::vector<int>> &OfLeft) {
        SCOPED_TRACE(When);
        // Gives the copies from left to right time to arrive before they are compared.
        Tick(10);
        for (const auto &Edit : EDITS) {
            EXPECT_EQ(Status(Edit.mLeft), OfLeft.at(Edit.mLeft)) << Edit.mLeft;
            EXPECT_EQ(Status(Edit.mRight), OfLeft.at(Edit.mLeft)) << Edit.mRight;
        }
    };

    mConfiguration.SetInputPairStereo(1, true);
    mConfiguration.SetZonePairStereo(0, true);
    Configure(mConfiguration);
    ExpectBothHalves("paired", Before);

    // The trim is not shared within a pair, so the recall has to bring back the right half's own
    // stored value.
    Send(Trim, 0x1000, UWORD(0x7000));
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(1));
    // The scene holds other settings for the right half. They must not come through, even though
    // the left half has no change to pass on.
    ExpectBothHalves("a recall that leaves the left half as it is", Before);
    EXPECT_EQ(Status(Trim), TrimBefore) << "each half has its own";
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    ExpectBothHalves("a recall that changes it", Defaults);
}

TEST_F(cPairsAndZonesTest, ARecallPatchesNoLoudspeakerToTheWaysOfAnotherCrossover)
{
    const std::string Patchbay = nPatchBay::OBJECT.mName;
    const auto PatchWays = [&](const std::vector<UBYTE> &Ways) {
        // Three bytes for a socket: the kind of source, 0, and the number of the way. Sockets
        // beyond the list get no source, so a call replaces the whole local patch.
        cZuNetMessage Message(UWORD(3 * nOutputPolarity::LOCAL.mCount));
        for (std::size_t Socket = 0; Socket < nOutputPolarity::LOCAL.mCount; ++Socket) {
            const bool IsPatched = Socket < Ways.size();
            Message.mData[3 * Socket] = UBYTE(IsPatched ? eAudioSourceType::eXOverWay : eAudioSourceType::eNoSource);
            Message.mData[3 * Socket + 1] = 0;
            Message.mData[3 * Socket + 2] = IsPatched ? Ways[Socket] : UBYTE(0);
        }
        Send(Patchbay, cChannelMapperBase::MethodOf(cChannelMapperBase::eLocalOutput), Message);
        return Status(Patchbay);
    };
    SetWays(2);
    const auto OfTwoWays = PatchWays({0, 1});
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    // Swaps the two ways, so that the recall has something to restore while the crossover is the
    // same.
    PatchWays({1, 0});
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(Status(Patchbay), OfTwoWays);

    // A third way leaves the patch as it was. Only the recall of a scene from the time of two ways
    // is at stake.
    SetWays(3);
    EXPECT_EQ(Status(Patchbay), OfTwoWays);
    // The second socket has the tweeter.
    const auto OfThreeWays = PatchWays({0, 2, 1});
    ASSERT_NE(OfThreeWays, OfTwoWays);
    // The scene would give the second socket way 1, which is now the middle band, in place of way
    // 2. So the patch made for three ways has to stay.
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(Status(Patchbay), OfThreeWays);
}

TEST_F(cPairsAndZonesTest, ARecallTakesOutputsBackFromZonesThatAreGone)
{
    const std::string Patchbay = nPatchBay::OBJECT.mName;
    const auto PatchFirstOutputTo = [&](UBYTE Zone) {
        cZuNetMessage Message(UWORD(3 * nOutputPolarity::LOCAL.mCount));
        for (std::size_t Socket = 0; Socket < nOutputPolarity::LOCAL.mCount; ++Socket) {
            Message.mData[3 * Socket] = UBYTE(Socket == 0 ? eAudioSourceType::eZone : eAudioSourceType::eNoSource);
            Message.mData[3 * Socket + 1] = 0;
            Message.mData[3 * Socket + 2] = Socket == 0 ? Zone : UBYTE(0);
        }
        Send(Patchbay, cChannelMapperBase::MethodOf(cChannelMapperBase::eLocalOutput), Message);
        return Status(Patchbay);
    };
    // Zone 15 is the last of 16 and is gone once there are just 8.
    const auto OfLastZone = PatchFirstOutputTo(15);
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    mConfiguration.SetNumberOfZones(8);
    Configure(mConfiguration);
    const auto OfOtherZone = PatchFirstOutputTo(4);
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(1));

    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    // Makes sure that the first recall has really handed the output to the missing zone. Otherwise
    // the second would have nothing to take back.
    ASSERT_EQ(Status(Patchbay), OfLastZone);
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(1));
    EXPECT_EQ(Status(Patchbay), OfOtherZone);
}

TEST_F(cPairsAndZonesTest, ARecallLeavesTheInsertOfANewZoneAlone)
{
    const std::string Patchbay = nPatchBay::OBJECT.mName;
    mConfiguration.SetNumberOfZones(8);
    Configure(mConfiguration);
    // The scene knows 8 zones, so it has nothing to say about the inserts of zones 8 to 15, which
    // are patched later.
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    mConfiguration.SetNumberOfZones(16);
    Configure(mConfiguration);
    cZuNetMessage Returns(3 * 16);
    for (int Zone = 0; Zone < 16; ++Zone) {
        // Only the new zones get a source. The old ones stay without.
        const auto Source = Zone < 8 ? eAudioSourceType::eNoSource : eAudioSourceType::eLocalInput;
        std::ranges::copy(std::array{UBYTE(Source), UBYTE(0), UBYTE(0)}, &Returns.mData[3 * Zone]);
    }
    Send(Patchbay, cChannelMapperBase::MethodOf(cChannelMapperBase::eZoneInsertReturn), Returns);
    const auto WithInserts = Status(Patchbay);
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(Status(Patchbay), WithInserts);
}

TEST_F(cPairsAndZonesTest, PartedChannelsListenToThemselvesAlsoAfterARecallOfTheirPair)
{
    const std::string GATE = "Gate side chain, Input Channel 02", COMPRESSOR = "Compressor side chain, Zone 02";
    const auto SetPairs = [&](bool Stereo) {
        mConfiguration.SetInputPairStereo(0, Stereo);
        mConfiguration.SetZonePairStereo(0, Stereo);
        Configure(mConfiguration);
    };
    // Both are right halves of the first pair, and their first status is that of a channel keyed
    // by itself.
    const auto OfGate = Status(GATE), OfCompressor = Status(COMPRESSOR);
    SetPairs(true);
    // Stored while paired, so the scene holds the keys of a pair. Its recall after the parting
    // must not tie the right halves to the left ones again.
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    SetPairs(false);
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(Status(GATE), OfGate);
    EXPECT_EQ(Status(COMPRESSOR), OfCompressor);
}

TEST_F(cPairsAndZonesTest, AKeyFromAPairIsPatchedFromItsLeftHalf)
{
    mConfiguration.SetInputPairStereo(2, true);
    Configure(mConfiguration);
    // The first byte is the kind of the key, 0 for an input and 1 for a zone, the second its
    // number.
    Send("Gate side chain, Input Channel 01", 0x1000, UBYTE(0), UBYTE(5));
    Send("Compressor side chain, Input Channel 01", 0x1000, UBYTE(1), UBYTE(5));
    const cChannelMapper &PatchBay = mUnit->GetAudioCore().GetChannelMapper();
    // Inputs 4 and 5 are a pair, so the key asked for as 5 comes from 4. Zones 4 and 5 are not, so
    // zone 5 stays as it is.
    EXPECT_EQ(PatchBay.GetSideChainKey(false, INPUT_CHANNEL, 0), cChannelMapper::tKey(INPUT_CHANNEL, 4));
    EXPECT_EQ(PatchBay.GetSideChainKey(true, INPUT_CHANNEL, 0), cChannelMapper::tKey(ZONE_CHANNEL, 5));
}

TEST_F(cPairsAndZonesTest, AZoneThatLeavesItsPairWithNewZonesIsKeyedByItselfAgain)
{
    const auto SelfKeyed = Status("Compressor side chain, Zone 02");
    mConfiguration.SetZonePairStereo(0, true);
    Configure(mConfiguration);
    mConfiguration.SetZonePairStereo(0, false);
    // Hands over the end of the pair and the new number of zones in one configuration, which must
    // reset the key just as the end of the pair alone would.
    SetWays(2);
    EXPECT_EQ(Status("Compressor side chain, Zone 02"), SelfKeyed);
}

TEST_F(cPairsAndZonesTest, TheEndOfAPairTellsWhatPagesDoNotFetchOfItsRightHalf)
{
    // Values set through the left half, and the parameter under which the right half has to tell
    // them.
    const struct {
        const char *mObject;
        UWORD mOfLeft;
        UWORD mOfRight;
        std::vector<int> mValue;
    } VALUES[] = {
        {"Mixer", 0x7040, 0x7041, {0, 50}},
        {"Mixer", 0x7180, 0x7181, {0, 51}},
        {"Mixer", 0x7240, 0x7241, {0, 10}},
        {"Mixer", 0x3004, 0x3044, {0, 52}},
        {"Expander Return Mixer", 0x2000, 0x2001, {0, 53}},
        {"Multi Priority Ducker", 0x1040, 0x1041, {0x90, 0}},
        {"Multi Priority Ducker", 0x1100, 0x1101, {7}},
    };
    const auto SetPairs = [&](bool Stereo) {
        mConfiguration.SetInputPairStereo(0, Stereo);
        mConfiguration.SetZonePairStereo(0, Stereo);
        Configure(mConfiguration);
    };
    SetPairs(true);
    for (const auto &[Object, OfLeft, OfRight, Value] : VALUES) {
        // Subscribes the client to the right half's parameter before the value is set.
        Link({.mSourceParam = OfRight, .mDestParam = OfRight, .mSourcePath = Object, .mDestinationPath = "Client"});
        cZuNetMessage Message(UWORD(Value.size()));
        std::ranges::copy(Value, Message.mData.get());
        Send(Object, OfLeft, Message);
    }
    // Drops what came while the channels were paired, so that the check finds exactly one message
    // for each value, sent by the parting itself.
    mClient.mMessages.clear();
    SetPairs(false);
    for (const auto &[Object, OfLeft, OfRight, Value] : VALUES)
        EXPECT_THAT(mClient.Received(OfRight), ElementsAre(Value)) << Object << " " << OfRight;
}

/// Copies the unit's stored memory at the moment when it hears of new zones.
class cZonesWitness : public cNetObject {
public:
    cZonesWitness() : cNetObject("Witness", 1) { }
    ~cZonesWitness() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod != 0x1000)
            return cNetObject::EntrypointMessage(Message);
        // Reads the file while the message is still being delivered, so the copy shows what would
        // be left if the unit stopped at that moment.
        QFile File(cFileLocations::NonVolatileFilePath());
        ASSERT_TRUE(File.open(QIODevice::ReadOnly));
        mStoredMemory = File.readAll();
    }

    QByteArray mStoredMemory;
};

void WriteStoredMemory(const QByteArray &Bytes)
{
    QFile File(cFileLocations::NonVolatileFilePath());
    // Opening for writing alone also empties the file. ASSERT_TRUE leaves the function on failure,
    // for which it has to return void.
    ASSERT_TRUE(File.open(QIODevice::WriteOnly));
    File.write(Bytes);
}

TEST_F(cPairsAndZonesTest, TheSettingsOfWaysAreStoredWhenNewZonesAreTold)
{
    SetWays(2);
    const std::string Limiter = "Limiter, XOver Zone 01 Way 02 - 02";
    Send(Limiter, 0x1000, UWORD(0x7000));
    const auto Changed = Status(Limiter);

    cZonesWitness Witness;
    Link({.mSourceParam = 0x1000,
          .mDestParam = 0x1000,
          .mSourcePath = "Mixer Configuration",
          .mDestinationPath = "Witness"});
    // The ways stay, but move from mixes 14 and 15 to 8 and 9. Their settings must be in the
    // stored memory before anybody hears of the new zones.
    mConfiguration.SetNumberOfZones(8);
    Configure(mConfiguration);
    Stop();
    // Replaced between Stop and Start, so that the unit begins with the memory as the witness saw
    // it.
    WriteStoredMemory(Witness.mStoredMemory);
    Start(ZEM_16_MOBBET);
    EXPECT_EQ(mUnit->GetAudioCore().GetMixerConfiguration().GetNumberOfZones(), 8);
    EXPECT_EQ(Status(Limiter), Changed);
}

/// Notes a mix whose filters change while it is heard.
class cDSPWithEars : public cDSPMemory {
public:
    explicit cDSPWithEars(tWords &Words) : cDSPMemory(Words), mWords(Words) { }

    void SetDSPCommand(eFPGAProcessors Processor, ULONG Address, const ULONG *Words, UBYTE Count) override
    {
        // A mix has 256 words. Taking the offset away from the address gives its first word, and
        // from there the word of its output.
        const ULONG Offset = Address % 256, Output = Address - Offset + MIX_DIRECT_OUT;
        // Must come before the base class takes the new words, as it compares with the old ones.
        // An output that was never written reads as 0 and counts as silent.
        if (Processor == PROCESSOR_MIX && Offset >= MIX_PARAMETRIC_EQ && Offset < MIX_GRAPHIC_EQ &&
            mWords[{Processor, Output}] != 0 && mWords[{Processor, Address}] != Words[0])
            mChanged.insert(int(Address / 256));
        cDSPMemory::SetDSPCommand(Processor, Address, Words, Count);
    }

    std::set<int> mChanged;

private:
    tWords &mWords;
};

TEST_F(cPairsAndZonesTest, NoTweeterPlaysTheWoofersBandWhileItsWayMovesToAnotherMix)
{
    SetWays(2);
    // The reversed polarity marks the second way, so that its output can be told from the first
    // one's after the move.
    Send("XOver Levels 01", WAY_POLARITY + 1, true);
    const auto DSP = std::make_shared<cDSPWithEars>(mDSPWords);
    // The unit takes the new driver when it starts again.
    mHardware.mFDSPDriver = DSP;
    Stop();
    Start(ZEM_16_MOBBET);
    ASSERT_EQ(Output(15), -UNITY);

    // Forgets what the start itself has written.
    DSP->mChanged.clear();
    // The ways move from mixes 14 and 15 to 13 and 14. Mix 14 thus changes from the woofer's band
    // to the tweeter's, and its filters may do so only while its output is 0.
    mConfiguration.SetNumberOfZones(13);
    Configure(mConfiguration);
    EXPECT_THAT(DSP->mChanged, testing::IsEmpty());
    EXPECT_EQ(Output(13), UNITY);
    EXPECT_EQ(Output(14), -UNITY);
}

/// The unit tells it of each mix that it has built.
struct cWatchedDSP : cFDSPDriver {
    void ForceUpdate() override { mOnUpdate(); }
    // Does nothing until a test sets it. An empty function would throw when called during the
    // start.
    std::function<void()> mOnUpdate = [] {};
};

TEST_F(cPairsAndZonesTest, APowerCutWhileTheMixesAreRebuiltLosesNoSetting)
{
    const auto DSP = std::make_shared<cWatchedDSP>();
    mHardware.mFDSPDriver = DSP;
    Stop();
    Start(ZEM_16_MOBBET);
    SetWays(2);
    const std::string Limiter = "Limiter, XOver Zone 01 Way 02 - 02";
    Send(Limiter, 0x1000, UWORD(0x7000));
    const auto Changed = Status(Limiter);

    int Built = 0;
    // Copies the unit's folder after 12 of the 16 mixes, as if the power had gone at that point.
    // The count goes on afterwards, so the copy is made only once.
    DSP->mOnUpdate = [&] {
        if (++Built == 12)
            std::filesystem::copy(mFolder.filePath("Unit").toStdString(), mFolder.filePath("Cut").toStdString(),
                                  std::filesystem::copy_options::recursive);
    };
    mConfiguration.SetNumberOfZones(8);
    Configure(mConfiguration);
    // One update for each mix, which proves that the copy was made in the middle of the
    // rebuilding.
    EXPECT_EQ(Built, 16);
    Stop();
    // Starts from the copy, which must already have the new number of zones and still the
    // limiter's setting.
    Start(ZEM_16_MOBBET, "Cut");
    EXPECT_EQ(mUnit->GetAudioCore().GetMixerConfiguration().GetNumberOfZones(), 8);
    EXPECT_EQ(Status(Limiter), Changed);

    // A later edit has to survive the next start. If the settings saved for the rebuilding were
    // restored again, 0x7000 would come back in place of 0x7200.
    Send(Limiter, 0x1000, UWORD(0x7200));
    const auto ChangedAgain = Status(Limiter);
    Stop();
    Start(ZEM_16_MOBBET, "Cut");
    EXPECT_EQ(Status(Limiter), ChangedAgain) << "restored only once";
}

TEST_F(cPairsAndZonesTest, TheUnitStartsWhateverItsStoredMemoryHolds)
{
    ExpectErrorTrace("");
    SetWays(2);
    Stop();
    QFile File(cFileLocations::NonVolatileFilePath());
    ASSERT_TRUE(File.open(QIODevice::ReadOnly));
    const QByteArray Sound = File.readAll();
    File.close();
    int Used = Sound.size();
    // Finds the end of the used part, so that the damage does not go into the zeros behind it.
    while (Sound[Used - 1] == 0)
        --Used;

    // A fixed seed, so that a failing round can be repeated with the same damage.
    std::mt19937 Random(1);
    for (int Round = 0; Round < 6; ++Round) {
        // Mostly bytes that could be flags: a block with a damaged sentinel is not read at all. The first rounds write
        // small numbers, which leave the stored configuration valid.
        QByteArray Damaged = Sound;
        // A byte of 0 or 1 is hit once in 4 times on average, any other once in 50. Each round
        // damages a fresh copy.
        for (int i = 0; i < Used; ++i) {
            if (Random() % (UBYTE(Sound[i]) <= 1 ? 4 : 50) == 0)
                Damaged[i] = char(Round < 2 ? 2 : Random());
        }
        WriteStoredMemory(Damaged);
        Start(ZEM_16_MOBBET);
        Tick(10);
        // 7 to 12 zones and the two ways always fit into the 16 mixes. The unit must not only
        // start, but also still accept a configuration.
        mConfiguration.SetNumberOfZones(UBYTE(7 + Round));
        Configure(mConfiguration);
        EXPECT_EQ(mUnit->GetAudioCore().GetMixerConfiguration().GetNumberOfZones(), 7 + Round);
        EXPECT_THAT(Status("Mixer"), testing::Not(testing::IsEmpty()));
        Stop();
    }
}

} // namespace
