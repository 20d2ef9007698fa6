/*
 * Drives a whole unit by messages and checks which objects a stored scene brings back. The main
 * test feeds on the table OBJECTS, whose rows name an object, an edit that changes its status and
 * the filter flag that keeps it out of a recall. It stores scene 0, makes the edits, stores scene
 * 1 and then compares statuses and DSP words after recalls, filtered recalls and undos. A second
 * test covers the patch of inserts, and a third walks the registry for objects with a state that
 * no scene would hold. Request and Edit let ticks pass, so that a status is read only after
 * delayed settings have arrived.
 */
#include "VelBoxTest.h"

#include "unit/scenes/UnitSceneStorageManager.h"

#include <algorithm>
#include <set>

using namespace nZemUnitType;

namespace {

using tFilter = cUnitSceneSafesOrRecallFilter;
using tInput = sInputSceneSafeRecallFilter;
using tMix = sMixSceneSafeRecallFilter;
using tOther = sOtherSceneSafeRecallFilter;

/// One object of each kind that scenes hold.
struct sObjectCase {
    // Statuses are kept by this name, so rows that share a name, as the two of "Mix Mixer" do,
    // must also share their flag: the filtered recall expects the whole status of a name to be
    // either old or edited.
    const char *mName;
    /// An edit of something that it does not have at first.
    UWORD mMethod;
    // The bytes that follow the method in the message. They must lead to a status that differs
    // from the one at the start, or the check after the edits fails.
    std::vector<UBYTE> mValue;
    /// What leaves it out of a recall.
    bool &(*mFlag)(tFilter &Filter);
};

// Most rows take the second object of its kind, so its flag has index 1. The controllers show how
// one array serves several kinds: number 02 of three kinds sits at 1, 17 and 33, sixteen apart.
// One flag may also cover several rows, as eGEQ does for "GEQ" and "GEQ-PEQ", while the limiter of
// a crossover way follows eSpeakerProcessing of its zone and not eLimiter.
const sObjectCase OBJECTS[] = {
    {"Unit Analogue Input, Number 02", 0x1001, {0x90, 0}, [](tFilter &F) -> bool & { return F.mUnitMicPres[1][0]; }},
    {"Port B Analogue Input, Number 02", 0x1003, {1}, [](tFilter &F) -> bool & { return F.mIOPortMicPres[1][0]; }},
    {"Port B Digital Input, Number 02", 0x1000, {1}, [](tFilter &F) -> bool & { return F.mIOPortMicPres[3][0]; }},
    {"Port B Digital Output, Number 02", 0x1000, {1}, [](tFilter &F) -> bool & { return F.mIOPortMicPres[3][0]; }},
    {"Mix Delay, Zone 02", 0x1001, {0}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eDelay]; }},
    {"Parametric EQ, Zone 02", 0x1002, {1}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::ePEQ]; }},
    {"GEQ, Zone 02", 0x1000, {1}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eGEQ]; }},
    {"GEQ-PEQ, Zone 02", 0x1002, {1}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eGEQ]; }},
    {"Compressor, Zone 02", 0x1007, {1}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eCompressor]; }},
    {"Compressor side chain, Zone 02",
     0x1000,
     {0, 3},
     [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eCompressor]; }},
    {"Limiter, Zone 02", 0x1003, {0}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eLimiter]; }},
    {"Limiter, XOver Zone 01 Way 02 - 02",
     0x1003,
     {0},
     [](tFilter &F) -> bool & { return F.mMixes[0][tMix::eSpeakerProcessing]; }},
    {"Delay, Input Channel 02", 0x1001, {0}, [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eDelay]; }},
    {"Digital Attenuator Input Channel 02",
     0x1000,
     {0x70, 0},
     [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eTrim]; }},
    {"Gate Input Channel 02", 0x1006, {1}, [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eGate]; }},
    {"Gate side chain, Input Channel 02",
     0x1000,
     {0, 5},
     [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eGate]; }},
    {"SCF Gate, Input Channel 02", 0x1000, {0}, [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eGate]; }},
    {"Parametric EQ, Input Channel 02", 0x1002, {1}, [](tFilter &F) -> bool & { return F.mInputs[1][tInput::ePEQ]; }},
    {"Compressor Input Channel 02",
     0x1007,
     {1},
     [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eCompressor]; }},
    {"Compressor side chain, Input Channel 02",
     0x1000,
     {0, 5},
     [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eCompressor]; }},
    {"Unit Front Panel",
     0x1016,
     {3, 1, 0, 9},
     [](tFilter &F) -> bool & { return F.mOther[tOther::eFrontPanelSwitches + 1]; }},
    {"Unit Front Panel Brightness",
     0x1000,
     {1, 0},
     [](tFilter &F) -> bool & { return F.mOther[tOther::eFrontPanelBrightness]; }},
    {"Channel Mapper", 0x1000, std::vector<UBYTE>(48, 0),
     [](tFilter &F) -> bool & { return F.mChannelMapper[sChannelMapperSceneSafeRecallFilter::eInputPatch]; }},
    {"Output Socket Polarity", 0x1003, {1}, [](tFilter &F) -> bool & { return F.mOther[tOther::eOutputPolarity]; }},
    {"Automatic Mic Mixer", 0x1041, {4}, [](tFilter &F) -> bool & { return F.mOther[tOther::eAutoMicMixing]; }},
    {"Mixer", 0x7101, {0x70, 0}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eLevel]; }},
    {"Mix Mixer", 0x2042, {0x70, 0}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eZoneCrosspoints + 2]; }},
    {"Mix Mixer", 0x3042, {0, 1}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eZoneCrosspoints + 2]; }},
    {"Insert, Zone 02", 0x1001, {1}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eInserts]; }},
    {"Insert 1, Input Channel 02", 0x1002, {2}, [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eInserts]; }},
    {"Insert 2, Input Channel 02", 0x1001, {1}, [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eInserts]; }},
    {"Stereo Image Input Channel 02",
     0x1001,
     {4},
     [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eStereoImage]; }},
    {"Direct Output, Input Channel 02",
     0x1001,
     {0x70, 0},
     [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eDirectOutput]; }},
    {"Ambient Noise Compensator 02", 0x1002, {0x90, 0}, [](tFilter &F) -> bool & { return F.mANC[1]; }},
    {"Expander Return Mixer",
     0x1801,
     {0x70, 0},
     [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eEchoCancellerSends]; }},
    {"Input Channel Name Colour Manager",
     0x1001,
     {'A', 0},
     [](tFilter &F) -> bool & { return F.mInputs[1][tInput::eNameAndColour]; }},
    {"Zone Channel Name Colour Manager",
     0x1001,
     {'A', 0},
     [](tFilter &F) -> bool & { return F.mMixes[1][tMix::eNameAndColour]; }},
    {"Group Channel Name Colour Manager",
     0x1001,
     {'A', 0},
     [](tFilter &F) -> bool & { return F.mGroups[1][sGroupSceneSafeRecallFilter::eNameAndColour]; }},
    {"Remo6 Manager 02", 4189, {3, 1, 0, 9}, [](tFilter &F) -> bool & { return F.mIPControllers[1]; }},
    {"Remo8 Manager 02", 4102, {1}, [](tFilter &F) -> bool & { return F.mIPControllers[17]; }},
    {"Remo1 Manager 02", 4102, {1}, [](tFilter &F) -> bool & { return F.mIPControllers[33]; }},
    {"RemoGPIO Manager 02", 4133, {22, 1, 1}, [](tFilter &F) -> bool & { return F.mGPIOControllers[1][11]; }},
    {"GPIO Manager", 0x1009, {22, 1, 1}, [](tFilter &F) -> bool & { return F.mOther[tOther::eGPOutputs + 1]; }},
    {"level Sensing Soft Switch Manager",
     0x1002,
     {3, 1, 0, 9},
     [](tFilter &F) -> bool & { return F.mOther[tOther::eLevelSensing + 2]; }},
    {"Multi Priority Ducker", 0x10C1, {3}, [](tFilter &F) -> bool & { return F.mMixes[1][tMix::ePriorityInputs]; }},
};

/// The name without its numbers; a crossover way has what a zone has.
std::string KindOf(std::string Name)
{
    // "Limiter, XOver Zone 01 Way 02 - 02" is cut to "Limiter, Zone ", which is also what
    // "Limiter, Zone 02" gives. "XOver Levels 01" lacks the word Zone and stays a kind of its own.
    if (const auto Way = Name.find("XOver Zone"); Way != std::string::npos)
        Name.replace(Way, Name.size(), "Zone ");
    // Only digits go and spaces stay, which is why kinds written out by hand end in a space, as
    // "XOver Levels " does. Digits inside a word go too, so "Remo6 Manager 02" and "Remo8 Manager
    // 02" are both "Remo Manager ".
    std::erase_if(Name, [](char Character) { return Character >= '0' && Character <= '9'; });
    return Name;
}

// Reads the stored scene directly from the storage instead of asking the unit, so the result is
// what was really written.
std::set<std::string> KindsInScene(UWORD SceneNumber)
{
    std::set<std::string> Kinds;
    cUnitScene Scene;
    EXPECT_TRUE(cUnitSceneStorageManager::LoadScene(SceneNumber, Scene));
    // Objects lie one behind the other: mEnd of one is the offset of the next, and GetObject gives
    // nothing behind the last, which ends the loop.
    for (auto Object = Scene.mData.GetObject(0); Object; Object = Scene.mData.GetObject(Object->mEnd))
        Kinds.insert(KindOf(std::string(Object->mName)));
    return Kinds;
}

class cSceneObjectsTest : public cVelBoxTest {
protected:
    // Sends to the scene object of the unit. The answer is not checked here, so a refused request
    // shows up only in what the caller compares afterwards.
    template <class... tValues>
    void Request(UWORD Method, const tValues &...Values)
    {
        Send(nScenes::OBJECT.mName, Method, Values...);
        // Settings that would click are applied some ticks later.
        Tick(10);
    }

    // Goes to the object itself, past the scenes, as a user's change would.
    void Edit(const sObjectCase &Object)
    {
        Send(Object.mName, Object.mMethod, std::span(Object.mValue));
        Tick(10);
    }

    std::map<std::string, std::vector<int>> Statuses()
    {
        std::map<std::string, std::vector<int>> Statuses;
        for (const sObjectCase &Object : OBJECTS)
            Statuses[Object.mName] = Status(Object.mName);
        return Statuses;
    }
};

// Goes from the start state to the edited state and back in several ways. Scene 0 holds the first
// and scene 1 the second, and the unit is in the edited state whenever a pass of the filter loop
// begins.
TEST_F(cSceneObjectsTest, ARecallBringsBackEverythingButWhatItsFilterLeavesOut)
{
    Start(ZEM_16_MOBBET);
    // The rows need this layout: a second zone for the names with "Zone 02", and two ways on the
    // first zone for "XOver Zone 01 Way 02 - 02".
    cMixerConfiguration Configuration(16, 16);
    Configuration.SetNumberOfZones(12);
    Configuration.SetXOverWays(0, 2);
    Configure(Configuration);
    WaitForSound();

    Request(M_SCENE_STORE, UWORD(0));
    std::set<std::string> Tested;
    for (const sObjectCase &Object : OBJECTS)
        Tested.insert(KindOf(Object.mName));
    // These two kinds are in the scene but have no row. The levels of the crossover get their own
    // check at the end of this test.
    Tested.insert({"XOver Levels ", "Source Select Controller "});
    // What channels are made of names its flag where it is made, and Mirror_scenario recalls all of it.
    for (const sChannelBlock &Block : BLOCKS_OF_INPUTS)
        Tested.insert(KindOf(Block.mNames.mOfInput.Name(0)));
    for (const sChannelBlock &Block : BLOCKS_OF_MIXES)
        Tested.insert(KindOf(Block.mNames.mOfZone.Name(0)));
    // Equal sets work in both directions: a kind that is stored without a row fails, and so does a
    // row whose kind is no longer stored.
    EXPECT_EQ(KindsInScene(0), Tested) << "each kind of object has a row above";

    const auto Before = Statuses();
    const auto WordsBefore = mDSPWords;
    for (const sObjectCase &Object : OBJECTS)
        Edit(Object);
    Request(M_SCENE_STORE, UWORD(1));
    const auto After = Statuses();
    const auto WordsAfter = mDSPWords;
    // Guards the comparisons below. An edit without effect would leave both scenes alike for that
    // object, and its recall would then prove nothing.
    for (const auto &[Name, Status] : After)
        EXPECT_NE(Status, Before.at(Name)) << Name;

    // Recalls both scenes without a filter, once in each direction. The second recall also leaves
    // the unit in the edited state from which the loop below starts.
    Request(P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(Statuses(), Before);
    EXPECT_EQ(mDSPWords, WordsBefore);
    Request(P_SCENE_RECALL, UWORD(1));
    EXPECT_EQ(Statuses(), After);
    EXPECT_EQ(mDSPWords, WordsAfter);

    for (const sObjectCase &Object : OBJECTS) {
        SCOPED_TRACE(Object.mName);
        tFilter Filter;
        // A fresh filter recalls everything, so just this one flag is off. The filter is stored
        // with scene 0 and replaces that of the pass before.
        Object.mFlag(Filter) = false;
        Request(M_SCENE_SET_RECALL_FILTERS, UWORD(0), Filter);
        Request(P_SCENE_RECALL, UWORD(0));
        auto Expected = Before;
        // Asks the flags of all rows and not only the current one, because rows can share a flag.
        // With eCompressor of zone 02 off, both the compressor and its side chain must keep their
        // edited status.
        for (const sObjectCase &Other : OBJECTS) {
            if (!Other.mFlag(Filter))
                Expected[Other.mName] = After.at(Other.mName);
        }
        EXPECT_EQ(Statuses(), Expected);
        // Brings the edited state back for the next pass, so an object that one pass spoils cannot
        // hide in the following one.
        Request(M_SCENE_UNDO_RECALL);
        EXPECT_EQ(Statuses(), After);
    }
    EXPECT_EQ(mDSPWords, WordsAfter);

    // The levels of a crossover belong to the loudspeakers.
    const sObjectCase Levels = {"XOver Levels 01", 0x1000, {0x70, 0}, nullptr};
    // The row has no flag, as it is only used for the edit. Scene 0 does hold this kind, as the
    // set of kinds showed, and yet the recall must leave the edited value.
    Edit(Levels);
    const auto Edited = Status(Levels.mName);
    Request(P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(Status(Levels.mName), Edited);

    const sObjectCase InsertOfWay = {"Insert, XOver Zone 01 Way 02 - 02", 0x1001, {1}, nullptr};
    const auto Stored = Status(InsertOfWay.mName);
    Edit(InsertOfWay);
    EXPECT_NE(Status(InsertOfWay.mName), Stored);
    // With the speaker processing of zone 01 left out, the insert of its way must still come back
    // from scene 0, unlike the limiter of the same way.
    tFilter WithoutSpeakers;
    WithoutSpeakers.mMixes[0][tMix::eSpeakerProcessing] = false;
    Request(M_SCENE_SET_RECALL_FILTERS, UWORD(0), WithoutSpeakers);
    Request(P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(Status(InsertOfWay.mName), Stored);
}

// An output that carries an insert send counts as part of the insert and not of the output patch.
// Both directions are checked: the inserts recalled without the outputs, and the outputs without
// the inserts.
TEST_F(cSceneObjectsTest, SendsOfInsertsAreRecalledWithTheirReturns)
{
    using tPatch = sChannelMapperSceneSafeRecallFilter;
    using enum eAudioSourceType;
    Start(ZEM_16_MOBBET);
    const auto Patch = [&](eAudioSourceType Return, eAudioSourceType FirstOutput, eAudioSourceType SecondOutput) {
        const auto Set = [&](cChannelMapperBase::ePatchType Type, std::vector<eAudioSourceType> Sources) {
            std::vector<UBYTE> Table(cChannelMapperBase::NumberOfPatchPoints(Type, {16, 16, 0}) * 3u);
            // Each patch point takes three bytes, of which the first is the type of its source and
            // the others stay 0. Points behind the given list get eNoSource, so a call sets the
            // whole table and nothing of an earlier patch remains.
            for (std::size_t Point = 0; Point < Table.size() / 3; ++Point)
                Table[3 * Point] = UBYTE(Point < Sources.size() ? Sources[Point] : eNoSource);
            Send("Channel Mapper", cChannelMapperBase::MethodOf(Type), std::span(Table));
        };
        Set(cChannelMapperBase::eInputInsertReturn1, {Return});
        Set(cChannelMapperBase::eLocalOutput, {FirstOutput, SecondOutput});
        return Status("Channel Mapper");
    };
    const auto RecallWithout = [&](tPatch::eEntry Part) {
        tFilter Filter;
        Filter.mChannelMapper[Part] = false;
        Request(M_SCENE_SET_RECALL_FILTERS, UWORD(0), Filter);
        Request(P_SCENE_RECALL, UWORD(0));
        return Status("Channel Mapper");
    };

    // The scene has the send on the first output and eZone on the second. Recalled without the
    // output patch over an empty insert and eMonitorOutput, it brings the return and the send
    // back, while the second output keeps eMonitorOutput.
    const auto WithInsertAlone = Patch(eLocalInput, eInputInsertASend, eMonitorOutput);
    Patch(eLocalInput, eInputInsertASend, eZone);
    Request(M_SCENE_STORE, UWORD(0));
    Patch(eNoSource, eNoSource, eMonitorOutput);
    EXPECT_EQ(RecallWithout(tPatch::eOutputPatch), WithInsertAlone);

    // The reverse: the scene has no insert and eZone on the first output. Without the insert patch
    // the return and the send on the first output stay, and only the second output follows the
    // scene to eNoSource.
    Patch(eNoSource, eZone, eNoSource);
    Request(M_SCENE_STORE, UWORD(0));
    Patch(eLocalInput, eInputInsertASend, eMonitorOutput);
    EXPECT_EQ(RecallWithout(tPatch::eInsertPatch), Patch(eLocalInput, eInputInsertASend, eNoSource));
}

class cSceneObjectsOfAnyTypeTest : public cSceneObjectsTest, public testing::WithParamInterface<eZemUnitType> { };

// Fails when somebody adds an object with a state and forgets to list it for scenes. It runs once
// for each unit type below, since their registries can differ.
TEST_P(cSceneObjectsOfAnyTypeTest, NoObjectWithAStateIsForgotten)
{
    Start(GetParam());
    Request(M_SCENE_STORE, UWORD(0));
    EXPECT_EQ(mClient.mMessages.back().mMethod, M_REPLY_OK);

    std::set<std::string> Kinds(std::begin(ADDED_BY_HAND), std::end(ADDED_BY_HAND));
    // These belong to the controllers of the installation, not to a preset.
    Kinds.insert("MIDI Soft Control Manager");
    // No scene holds the stereo flags of an expander link.
    Kinds.insert({"Gable Net Object", "Port B Plus Coil Option Card"});
    for (const auto &[Name, Update] : ObjectsOfScenes(mUnit->GetAudioCore().GetMixerConfiguration(), true))
        Kinds.insert(KindOf(Name));
    ExpectErrorTrace("Unknown Method: 11");
    for (const auto &[Name, Handle] : Registry()) {
        // Skips kinds that scenes hold or that were listed above. As the insertion also remembers
        // a new kind, only the first of several numbered objects is asked.
        if (!Kinds.insert(KindOf(Name)).second)
            continue;
        // Makes the count below speak of this object alone. An object that also answers with a
        // status gives a second M_REPLY_OK and fails.
        mClient.mMessages.clear();
        Send(Name, M_ALL_GET_CURRENT_STORE);
        // One tells where the object is.
        EXPECT_THAT(mClient.Received(M_REPLY_OK), testing::SizeIs(1)) << Name << " is missing in SceneObjects.cpp";
    }
}

INSTANTIATE_TEST_SUITE_P(, cSceneObjectsOfAnyTypeTest, testing::Values(ZEM_64_VARROW, ZEM_32_TINDLE, ZEM_16_MOBBET),
                         [](const auto &Info) { return "Type" + std::to_string(Info.param); });

} // namespace
