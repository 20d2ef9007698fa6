/*
 * Drives a whole unit by messages and checks what it tells back, what it registers and what it
 * writes to the DSP. Most tests call Start, then Configure for a mixer layout, change something
 * with Send and compare the bytes from Status. Stop followed by Start brings back the stored
 * settings, while a name given to Start makes a separate unit. Changes that travel over links or
 * reach the sound later need WaitForLinks, WaitForSound or Tick before they are checked. Zones,
 * ways and pairs are counted from 0 in calls but from 1 in object names.
 */
#include "EverySetting.h"
#include "VelBoxTest.h"

#include "base/FormatText.h"
#include "base/ReplaceFile.h"
#include "base/UnitTypeNames.h"
#include "model/protocol/AutoMicMixer.h"
#include "model/protocol/MixMixer.h"
#include "model/protocol/PatchBay.h"
#include "model/protocol/Scenes.h"
#include "model/protocol/SourceSelector.h"
#include "model/protocol/XOver.h"
#include "unit/midi/MIDITargets.h"

#include <random>
#include <set>

using namespace nZemUnitType;

namespace {

// The parameter is the model; the tests of this class run once for every model in the
// INSTANTIATE_TEST_SUITE_P below.
class cVelBoxOfAnyTypeTest : public cVelBoxTest, public testing::WithParamInterface<eZemUnitType> { };

TEST_P(cVelBoxOfAnyTypeTest, StartsWithTheSettingsOfItsLastRunAndLeavesNothingBehind)
{
    // Taken before the unit exists, so that an object left registered after Stop shows up as a
    // difference.
    const auto Before = Registry();
    Start(GetParam());
    const auto Running = Registry();
    const auto Defaults = Status("Gate Input Channel 02");
    auto Changed = Defaults;
    // Has to differ from the default, otherwise the second run could pass without having loaded
    // anything.
    Changed[1] = 1;
    cZuNetMessage Message(UWORD(Changed.size()));
    std::ranges::copy(Changed, Message.mData.get());
    Send("Gate Input Channel 02", M_ALL_SET_CURRENT_STORE, Message);
    Stop();
    EXPECT_EQ(Registry(), Before);

    Start(GetParam());
    // Names are compared without their handles, which may differ from one run to the next.
    EXPECT_TRUE(std::ranges::equal(
        Registry(), Running, {}, [](auto &Entry) { return Entry.first; }, [](auto &Entry) { return Entry.first; }));
    EXPECT_EQ(Status("Gate Input Channel 02"), Changed);
    Stop();
    EXPECT_EQ(Registry(), Before);
}

/// The files hold stored memory as version 1.30 wrote it, with settings of every object changed. They are never made
/// anew.
TEST_P(cVelBoxOfAnyTypeTest, KeepsTheSettingsThatTheFirstVersionStored)
{
    QFile Fixture(QCoreApplication::applicationDirPath() + "/memory/" + UNIT_MODEL_NAMES[GetParam()] + ".zlib");
    ASSERT_TRUE(Fixture.open(QIODevice::ReadOnly));
    // qUncompress expects Qt's format, with the length in four bytes ahead of the zlib data. It
    // returns an empty array for damaged data, which the next line catches.
    const QByteArray Stored = qUncompress(Fixture.readAll());
    ASSERT_FALSE(Stored.isEmpty());
    // The file has to lie where the unit looks for its memory before Start reads it.
    cFileLocations::SetRoot(mFolder.filePath("Unit"));
    cFileLocations::ConfigureForUnitType(GetParam());
    ASSERT_TRUE(ReplaceFile(cFileLocations::NonVolatileFilePath(), Stored));

    Start(GetParam());
    WaitForSound();
    Stop();
    QFile Memory(cFileLocations::NonVolatileFilePath());
    ASSERT_TRUE(Memory.open(QIODevice::ReadOnly));
    // Compares as many bytes as the old file had, so the memory may grow at its end, but what was
    // there must keep its place and value. EXPECT_TRUE keeps the raw bytes out of the failure
    // message.
    EXPECT_TRUE(Memory.read(Stored.size()) == Stored)
        << "The layout of stored memory has changed: after an update every unit would lose settings. What is new is "
           "stored by name, see docs/inside.md, \"Stored memory and files\".";
}

TEST_P(cVelBoxOfAnyTypeTest, EveryBlockOfEveryChannelTellsItsSettings)
{
    // The ends of these strings are part of the object names, with a comma in some and none in
    // others: "Gate " gives "Gate Input Channel 02", "Delay, " gives "Delay, Input Channel 02".
    // Making them uniform would break the lookup.
    constexpr const char *BLOCKS_OF_INPUTS[] = {
        "Delay, ",           "Digital Attenuator ", "Gate ",       "SCF Gate, ",
        "Gate side chain, ", "Parametric EQ, ",     "Compressor ", "Compressor side chain, ",
        "Stereo Image ",     "Direct Output, ",     "Insert 1, ",  "Insert 2, "};
    constexpr const char *BLOCKS_OF_ZONES[] = {"Parametric EQ, ",         "GEQ-PEQ, ",   "GEQ, ",     "Compressor, ",
                                               "Compressor side chain, ", "Mix Delay, ", "Limiter, ", "Insert, "};
    Start(GetParam());
    for (int Channel = 1; Channel <= cAudioCoreDM::NumberOfChannels(GetParam()); ++Channel) {
        for (const char *Block : BLOCKS_OF_INPUTS)
            EXPECT_THAT(Status(Block + FormatText("Input Channel %02d", Channel)), testing::Not(testing::IsEmpty()));
        for (const char *Block : BLOCKS_OF_ZONES)
            EXPECT_THAT(Status(Block + FormatText("Zone %02d", Channel)), testing::Not(testing::IsEmpty()));
    }
}

TEST_P(cVelBoxOfAnyTypeTest, HasTheObjectsThatPeersLookFor)
{
    const int Channels = cAudioCoreDM::NumberOfChannels(GetParam());
    const bool Is64 = Channels == 64, Is16 = Channels == 16;
    // Each format comes with the number of objects the model must have. A bool serves as 0 or 1:
    // Is64 * 128 is 128 on the 64 channel model and 0 on the others, and !Is16 * 12 is 0 on the
    // smallest one. A count of 0 means that the object must be absent. The front panel LEDs come
    // to 8 for 32 channels and 4 for 16.
    const struct {
        const char *mFormat;
        int mCount = 1;
    } KINDS[] = {
        {"User Profile Manager"},
        {"Date Time Manager"},
        {"Unit PSU Status Monitor"},
        {"Audio Clock Source"},
        {"PLL Locked"},
        {"Front Panel RGB LED"},
        {"Update Uploader"},
        {"Box Identification"},
        {"Playback Manager"},
        {"GPI %02d", 2},
        {"GPO %02d", 2},
        {"GPIO Manager"},
        {"level Sensing Soft Switch Manager"},
        {"Unit Front Panel", !Is64},
        {"Unit Front Panel Brightness", !Is64},
        {"Unit Front Panel Up Switch", !Is64},
        {"Unit Front Panel Down Switch", !Is64},
        {"Unit Front Panel Select Switch", !Is64},
        {"Unit Front Panel LED %02d", Is64 ? 0 : Channels / 4},
        {"Unit Coil Status Manager", Is64},
        {"Embedded Scene Recall"},
        {"Unit Scene Manager"},
        {"Scheduled Events Manager"},
        {"Chromatic Meter"},
        {"Scene Custom MIDI"},
        {"Custom IP Send"},
        {"Email Notification Manager"},
        {"Custom Controller Config Manager"},
        {"Zero dB Mic-Pre"},
        {"Mixer Configuration"},
        {"Channel Mapper"},
        {"Metering Sources"},
        {"Gable Net Object", Is64},
        {"Unit Tether Analogue Input, Number %02d", Is64 * 128},
        {"Unit Tether Digital Input, Number %02d", Is64 * 64},
        {"Unit Tether Digital Output, Number %02d", Is64 * 64},
        {"Port B Socket Type"},
        {"Option Card Discovery"},
        {"Multi Priority Ducker"},
        {"Mixer"},
        {"Mix Mixer"},
        {"Expander Return Mixer"},
        {"Input Channel Name Colour Manager"},
        {"Zone Channel Name Colour Manager"},
        {"Group Channel Name Colour Manager"},
        {"XOver Levels %02d", Channels},
        {"Global Direct Outputs"},
        {"Output Socket Polarity"},
        {"Delay Settings"},
        {"Monitor Manager"},
        {"Signal Generator %02d", 8},
        {"Automatic Mic Mixer"},
        {"Metering Repeater"},
        {"Source Select Controller %02d", Channels},
        {"Ambient Noise Compensator %02d", 64},
        {"IP Controller Holder"},
        {"Remo6 Manager %02d", 16},
        {"Remo8 Manager %02d", 16},
        {"Remo1 Manager %02d", 64},
        {"RemoGPIO Manager %02d", 8},
        {"Port B Plus Coil Option Card"},
        {"Port B Analogue Input, Number %02d", 128},
        {"Port B Digital Input, Number %02d", 64},
        {"Port B Digital Output, Number %02d", 64},
        {"MIDI Soft Control Manager"},
        {"MIDI Manager"},
        {"AEC Ganging", !Is16},
        {"AEC Channel %d", !Is16 * 12},
        {"Unit Analogue Input, Number %02d", Is16 ? 8 : 12},
        {"Delay, Input Channel %02d - Intermediate", Channels},
        {"Gate Input Channel %02d - Intermediate", Channels},
        {"SC Select Gate, Input Channel %02d - Intermediate", Channels},
        {"SC Select Compressor, Input Channel %02d - Intermediate", Channels},
        {"SCF Gate, Input Channel %02d - Intermediate", Channels},
        {"Insert 1, Input Channel %02d - Intermediate", Channels},
        {"Insert 2, Input Channel %02d - Intermediate", Channels},
        {"Parametric EQ, Input Channel %02d - Intermediate", Channels},
        {"Compressor Input Channel %02d - Intermediate", Channels},
        {"Delay, ZoneChannel %02d - Intermediate", Channels},
        {"Parametric EQ, Zone Channel %02d - Intermediate", Channels},
        {"Second Parametric EQ, Zone Channel %02d - Intermediate", Channels},
        {"GEQ, Zone Channel %02d - Intermediate", Channels},
        {"Limiter, ZoneChannel %02d - Intermediate", Channels},
        {"Compressor, Zone Channel %02d - Intermediate", Channels},
        {"SC Select Compressor, Zone Channel %02d - Intermediate", Channels},
        {"Insert, Zone Channel %02d - Intermediate", Channels},
    };
    Start(GetParam());
    for (const auto &[Format, Count] : KINDS) {
        std::set<std::string> Found;
        // Goes one number beyond the count, so that an object too many fails the test as well; for
        // a count of 0 that is number 1. A format without a number gives the same name each time,
        // which the set holds once.
        for (int Number = 1; Number <= Count + 1; ++Number) {
            if (const std::string Name = FormatText(Format, Number);
                gRegistryRouter->GetObjectHandle(Name) != INVALID_HANDLE)
                Found.insert(Name);
        }
        EXPECT_THAT(Found, testing::SizeIs(Count)) << Format;
    }
}

// The test names end in the number of the model's enum value, since an enum has no text of its own
// here.
INSTANTIATE_TEST_SUITE_P(, cVelBoxOfAnyTypeTest, testing::Values(ZEM_64_VARROW, ZEM_32_TINDLE, ZEM_16_MOBBET),
                         [](const auto &Info) { return "Type" + std::to_string(Info.param); });

TEST_F(cVelBoxTest, PagesSeeOneChannelForAStereoPairOfInputs)
{
    Start(ZEM_16_MOBBET);
    cMixerConfiguration Configuration(mUnit->GetAudioCore().GetMixerConfiguration());
    const auto Before = Registry();

    // Pair 1 is inputs 3 and 4.
    Configuration.SetInputPairStereo(1, true);
    Configure(Configuration);
    const auto Paired = Registry();
    EXPECT_FALSE(Paired.contains("Delay, Input Channel 04 - Intermediate"));
    // Objects that remain must keep their handles, or peers that hold them would lose their links.
    // Left out are channel 3, which now stands for the pair, and the soft and continuous objects.
    // A name that was not there before makes at() throw, so new objects fail too.
    for (const auto &[Name, Handle] : Paired) {
        if (Name.find("Channel 03 - ") == std::string::npos && Name.find(" Soft ") == std::string::npos &&
            Name.find(" Continuous ") == std::string::npos)
            EXPECT_EQ(Before.at(Name), Handle) << Name;
    }

    // The right channel follows the left one.
    Send("Gate Input Channel 03 - Intermediate", 0x1000, UBYTE(1));
    // The right channel's change has not necessarily arrived when Send returns.
    WaitForLinks();
    EXPECT_EQ(Status("Gate Input Channel 04"), Status("Gate Input Channel 03"));

    Configuration.SetInputPairStereo(1, false);
    Configure(Configuration);
    EXPECT_NE(mClient.Find("Delay, Input Channel 04 - Intermediate"), INVALID_HANDLE);
}

TEST_F(cVelBoxTest, ANewMixerConfigurationKeepsWhatTheZonesHave)
{
    Start(ZEM_16_MOBBET);
    Send("Limiter, Zone 02", 0x1000, UWORD(0x7000));
    const auto Changed = Status("Limiter, Zone 02");
    const auto Defaults = Status("Limiter, Zone 03");
    ASSERT_NE(Changed, Defaults);

    cMixerConfiguration Configuration(16, 16);
    // Zones and ways together take 14 of the 16 mixes in every round: 12 + 2, 11 + 3, 14 + 0 and
    // 12 + 2. That is why mix 15 is unused at the end.
    for (const UBYTE Ways : {2, 3, 0, 2}) {
        Configuration.SetNumberOfZones(UBYTE(14 - Ways));
        Configuration.SetXOverWays(0, Ways);
        Configure(Configuration);
        EXPECT_EQ(Status("Limiter, Zone 02"), Changed);
    }
    EXPECT_NE(mClient.Find("Limiter, XOver 01 Way 02 - Intermediate"), INVALID_HANDLE);
    EXPECT_NE(mClient.Find("Limiter, Unused Mix 15"), INVALID_HANDLE);
    // Way 2 went away in the round without a crossover and has come back with defaults, here taken
    // from a zone that nobody changed.
    EXPECT_EQ(Status("Limiter, XOver Zone 01 Way 02 - 02"), Defaults);
}

TEST_F(cVelBoxTest, SettingsMoveWithTheirCrossoverWaysToOtherMixes)
{
    // Comes to 157, counted in bytes from the start of the mixer's status.
    constexpr std::size_t GAIN_OF_ZONE_2 = 3 + 16 * 9 + 10;

    Start(ZEM_16_MOBBET);
    cMixerConfiguration Configuration(16, 16);
    Configuration.SetNumberOfZones(8);
    Configuration.SetXOverWays(0, 2);
    Configure(Configuration);
    const std::string Way = "Limiter, XOver Zone 01 Way 02 - 02";
    Send(Way, 0x1000, UWORD(0x7000));
    const auto Changed = Status(Way);
    Send("Mixer", 0x7101, UWORD(0x7200));
    std::map<int, cDSPMemory::tWords> Words;
    // The ways follow the zones, so they start at mix 9 with 8 zones and at mix 13 with 12. Each
    // layout comes twice: the first visit keeps the DSP words, the second must find the same ones,
    // so that moving there and back leaves no trace in the sound.
    for (const UBYTE Zones : {12, 8, 12, 8}) {
        SCOPED_TRACE(Zones);
        Configuration.SetNumberOfZones(Zones);
        Configure(Configuration);
        WaitForSound();
        EXPECT_EQ(Status(Way), Changed);
        // 0xF2 is 0x72, the high byte of the value sent, with its top bit set.
        EXPECT_EQ(Status("Mixer").at(GAIN_OF_ZONE_2), 0xF2);
        if (Words.contains(Zones))
            EXPECT_EQ(mDSPWords, Words[Zones]);
        Words[Zones] = mDSPWords;
    }
}

TEST_F(cVelBoxTest, AfterAnUndoNoFormerCrossoverWayComesBackLoudAsAZone)
{
    Start(ZEM_16_MOBBET);
    cMixerConfiguration Configuration(16, 16);
    // Hides the fixture's function of the same name, hence the qualified call inside.
    const auto Configure = [&](UBYTE Zones, UBYTE Ways) {
        Configuration.SetNumberOfZones(Zones);
        Configuration.SetXOverWays(0, Ways);
        cVelBoxTest::Configure(Configuration);
    };
    // Index 8 is the ninth mix: the first way while there are 8 zones and a crossover, and zone 9
    // once there are 9 zones.
    const auto LevelOfZone9 = [this] {
        return mUnit->GetAudioCore().GetMIDITargets().mMixer.GetLevel(cMixer::eZone, 8);
    };
    // As a way, the mix is open at level 0. The recall that follows gives the undo a state in
    // which this is so.
    Configure(8, 2);
    EXPECT_EQ(LevelOfZone9(), 0);
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    WaitForLinks();
    Configure(8, 0);
    // Undoes a recall made while the crossover existed, after the crossover has gone.
    Send(nScenes::OBJECT.mName, M_SCENE_UNDO_RECALL);
    WaitForLinks();
    Configure(9, 0);
    // Had the way's level 0 come back, the new zone would play at once at full mix level.
    EXPECT_EQ(LevelOfZone9(), GAIN_OFF);
}

TEST_F(cVelBoxTest, APresetFromBeforeAZoneCameLeavesItAlone)
{
    Start(ZEM_16_MOBBET);
    cMixerConfiguration Configuration(16, 16);
    for (const UBYTE Zones : {6, 7}) {
        Configuration.SetNumberOfZones(Zones);
        Configure(Configuration);
        // The scene is stored in the first round, with 6 zones, so it knows nothing of the
        // seventh.
        if (Zones == 6)
            Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
        WaitForLinks();
    }
    // Covers the mixer, the sends between mixes, the output patch and the limiter of zone 7, which
    // has index 6.
    const auto Settings = [this] {
        return std::array{Status(nMixer::OBJECT.mName), Status(nMixMixer::OBJECT.mName),
                          Status(nPatchBay::OBJECT.mName), Status(nLimiter::BLOCKS.mOfZone.Name(6))};
    };
    // Somebody is at work in the new zone, also between a recall and its undo.
    UBYTE Value = 0;
    // The first round recalls with Value 1, the second undoes with Value 2. As the values differ,
    // an undo that put back the zone's settings from before the recall would show.
    for (const UWORD Method : {UWORD(P_SCENE_RECALL), UWORD(M_SCENE_UNDO_RECALL)}) {
        ++Value;
        cZuNetMessage Groups(nMixer::GROUPS);
        // The groups are on in the first round and off in the second; the mute below goes the
        // other way round.
        std::fill_n(Groups.mData.get(), Groups.mLength, UBYTE(Value % 2));
        Send(nMixer::OBJECT.mName, nMixer::SEND_GROUPS[2][6].mId, Groups);
        Send(nMixer::OBJECT.mName, nMixer::ZONE_MUTE[6].mId, Value == 2);
        // Zone 7 as the target of a send and as its source: both belong to the new zone and must
        // survive. The times are 50, then 100.
        for (const sWordParameter &FadeTime : {nMixMixer::SENDS.mFadeTime[2][6], nMixMixer::SENDS.mFadeTime[6][2]})
            Send(nMixMixer::OBJECT.mName, FadeTime.mId, UWORD(50 * Value));
        sAudioSource Outputs[nOutputPolarity::LOCAL.mCount];
        // The first round gives zone 7 to one output, the second to two; the remaining outputs get
        // a default source.
        std::fill_n(Outputs, Value, sAudioSource{eAudioSourceType::eZone, 6});
        Send(nPatchBay::OBJECT.mName, cChannelMapperBase::MethodOf(cChannelMapperBase::eLocalOutput), Outputs);
        Send(nLimiter::BLOCKS.mOfZone.Intermediate(6), nLimiter::THRESHOLD.mId, UWORD(0x7000 + Value));
        const auto Before = Settings();
        Send(nScenes::OBJECT.mName, Method, UWORD(0));
        WaitForLinks();
        EXPECT_EQ(Settings(), Before);
    }
}

TEST_F(cVelBoxTest, AnUndoLeavesLoudspeakerLevelsAloneAsRecallsDo)
{
    Start(ZEM_16_MOBBET);
    cMixerConfiguration Configuration(16, 16);
    Configuration.SetNumberOfZones(6);
    Configuration.SetXOverWays(0, 2);
    Configure(Configuration);
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    const std::string Levels = nXOverLevels::OF_ZONE.Name(0);
    Send(Levels, nXOverLevels::LEVEL[0].mId, UWORD(0x7800));
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    WaitForLinks();
    // Differs from 0x7800, the level at the time of the recall, so an undo that restored that one
    // would be noticed.
    Send(Levels, nXOverLevels::LEVEL[0].mId, UWORD(0x6000));
    const auto Corrected = Status(Levels);
    Send(nScenes::OBJECT.mName, M_SCENE_UNDO_RECALL);
    WaitForLinks();
    EXPECT_EQ(Status(Levels), Corrected);
}

TEST_F(cVelBoxTest, TakesSourcesForInsertReturns)
{
    constexpr UWORD INPUT_INSERT_RETURNS = 0x1001;
    // The returns start at byte 51 of the status: 3 bytes, then 16 input sources of 3 bytes each.
    constexpr std::size_t BYTES_PER_SOURCE = 3, FIRST_RETURN = 3 + 16 * BYTES_PER_SOURCE;

    Start(ZEM_16_MOBBET);
    cZuNetMessage Message(16 * BYTES_PER_SOURCE);
    // Fills whole sources with the type's value, not just their type bytes. The check below looks
    // at the type of the first return.
    std::fill_n(Message.mData.get(), Message.mLength, UBYTE(eAudioSourceType::eLocalInput));
    Send("Channel Mapper", INPUT_INSERT_RETURNS, Message);
    EXPECT_EQ(Status("Channel Mapper").at(FIRST_RETURN), UBYTE(eAudioSourceType::eLocalInput));
}

/// An input that took its insert from such a source would be silent.
TEST_F(cVelBoxTest, SourcesThatOnlyAnotherModelHasFeedNothing)
{
    // Gives all inputs the same source type. The type is the first of a source's bytes, the others
    // stay 0.
    const auto PatchInputs = [this](int Inputs, eAudioSourceType Type) {
        cZuNetMessage Message(UWORD(Inputs * cChannelMapperBase::BYTES_PER_SOURCE));
        std::fill_n(Message.mData.get(), Message.mLength, 0);
        for (int Input = 0; Input < Inputs; ++Input)
            Message.mData[std::size_t(Input * cChannelMapperBase::BYTES_PER_SOURCE)] = UBYTE(Type);
        Send("Channel Mapper", 0x1000, Message);
    };
    // One input, the sixth, is enough to look at, as PatchInputs treats them alike.
    const auto TypeOfSource = [this] {
        return mUnit->GetAudioCore().GetChannelMapper().GetInputChannelSource(5).mSourceType;
    };
    const struct {
        eAudioSourceType mSource;
        eZemUnitType mModelWithoutIt;
        int mInputs;
    } CASES[] = {{eAudioSourceType::eTetherInput, ZEM_32_TINDLE, 32},
                 {eAudioSourceType::eEchoCanceller, ZEM_16_MOBBET, 16}};
    for (const auto &[Source, Model, Inputs] : CASES) {
        SCOPED_TRACE(UNIT_MODEL_NAMES[Model]);
        // The largest model has both sources, so its status is a valid record that the other model
        // cannot fully use.
        Start(ZEM_64_VARROW);
        PatchInputs(64, Source);
        EXPECT_EQ(TypeOfSource(), Source);
        const std::vector<int> Bytes = Status("Channel Mapper");
        Stop();

        Start(Model, "Other unit");
        // Starts from a source that every model has, so that a refused patch can be told from one
        // that cleared the source.
        PatchInputs(Inputs, eAudioSourceType::eLocalInput);
        PatchInputs(Inputs, Source);
        EXPECT_EQ(TypeOfSource(), eAudioSourceType::eLocalInput) << "a patch that is refused";
        cZuNetMessage Message(UWORD(Bytes.size()));
        std::ranges::copy(Bytes, Message.mData.get());
        Send("Channel Mapper", M_ALL_SET_CURRENT_STORE, Message);
        // Unlike a single patch, a complete status is not refused: the source that this model
        // lacks becomes no source, instead of leaving the old one in place.
        EXPECT_EQ(TypeOfSource(), eAudioSourceType::eNoSource) << "the other model's settings";
        Stop();
    }
}

TEST_F(cVelBoxTest, NothingOfTheLastSiteStaysAfterTheBackupOfAnotherModel)
{
    constexpr UBYTE ZONES_OF_BACKUP = 6, ZONES_BEFORE_AND_AFTER = 24;
    // Settings that may differ between the two units at the end, because loading a backup leaves
    // them as they were.
    const tParameterList KEPT = {"User Profile Manager|Monitor Manager|MIDI Soft Control Manager",
                                 "Gable Net Object|Port B Plus Coil Option Card",
                                 {"Automatic Mic Mixer", nAutoMicMixer::LISTEN_SOURCE},
                                 // Of several open sources, which one is marked.
                                 {"Source Select Controller", nSourceSelector::CURRENT_SOURCE},
                                 // An input's block that is out keeps its type, and what goes with that.
                                 "Gate Input Channel|Compressor Input Channel"};
    AllowErrorTrace("Invalid AMMNumber");
    for (const auto &[From, To] : {std::pair(ZEM_16_MOBBET, ZEM_64_VARROW), {ZEM_64_VARROW, ZEM_32_TINDLE}}) {
        Start(From, "Last model");
        // The next unit has no room for this crossover, whose way has an output.
        const UBYTE Mixes = cAudioCoreDM::NumberOfChannels(From);
        cMixerConfiguration WithCrossover(Mixes, Mixes);
        WithCrossover.SetNumberOfZones(ZONES_OF_BACKUP);
        WithCrossover.SetXOverWays(0, 2);
        Configure(WithCrossover);
        sAudioSource Outputs[12];
        Outputs[3] = {eAudioSourceType::eXOverWay, 1};
        Send(nPatchBay::OBJECT.mName, cChannelMapperBase::MethodOf(cChannelMapperBase::eLocalOutput), Outputs);
        // What was received earlier must go, since every M_REPLY_OK counted below becomes a part
        // of the backup.
        mClient.mMessages.clear();
        Send(nScenes::OBJECT.mName, M_SCENE_DOWNLOAD, CURRENT_SETTINGS_SCENE);
        WaitForLinks();
        // The first one says that the scene manager is found.
        auto Backup = mClient.Received(M_REPLY_OK);
        Backup.erase(Backup.begin());
        Stop();

        const UBYTE Channels = cAudioCoreDM::NumberOfChannels(To);
        cMixerConfiguration OfBackup(Channels, Channels), BeforeAndAfter(Channels, Channels);
        OfBackup.SetNumberOfZones(ZONES_OF_BACKUP);
        BeforeAndAfter.SetNumberOfZones(ZONES_BEFORE_AND_AFTER);
        const cEverySetting Settings(To, BeforeAndAfter);
        tToldState States[2];
        // The same backup goes into two units of the same model, one fresh and one whose settings
        // have all been worked on. If nothing of the former use stays, both end up alike.
        for (const bool IsUsed : {false, true}) {
            // The name is made from the model and IsUsed, so that no run starts with the stored
            // settings of another.
            Start(To, FormatText("%d %d", To, IsUsed).c_str());
            Configure(BeforeAndAfter);
            if (IsUsed) {
                cWitness Editor;
                // Ticks run between the changes, so that they take effect as they would in use.
                Settings.Change(
                    Editor, 1, [] {}, [] { Tick(30); });
            }
            Configure(OfBackup);
            Send(nScenes::OBJECT.mName, M_SCENE_UPLOAD_START, CURRENT_SETTINGS_SCENE);
            // The parts go back in the order in which they came, between the start message and the
            // ticks that let the unit finish.
            for (const std::vector<int> &Part : Backup) {
                const std::vector<UBYTE> Bytes(Part.begin(), Part.end());
                Send(nScenes::OBJECT.mName, M_SCENE_UPLOAD, std::span(Bytes));
            }
            Tick(30);
            // Back to 24 zones, because leftovers could also hide in zones 7 to 24, which the
            // backup does not have.
            Configure(BeforeAndAfter);
            Tick(30);
            States[IsUsed] = cWitness().mState;
            const cMixer &Mixer = mUnit->GetAudioCore().GetMIDITargets().mMixer;
            // Index 6 is the first mix after the 6 zones of the backup, where its crossover had a
            // way. As a zone it must come up silent.
            EXPECT_EQ(Mixer.GetLevel(cMixer::eZone, ZONES_OF_BACKUP), GAIN_OFF) << "a crossover way in the backup";
            Stop();
        }
        EXPECT_EQ(Settings.Differences(States[false], States[true], KEPT, States[true]), "");
    }
}

TEST_F(cVelBoxTest, ACrossoverCutsTheEqualisersOfItsWays)
{
    constexpr UWORD HZ_1000 = 36707;
    // The frequency lies 22 bytes into a band, after one byte ahead of the first band. Band 6 thus
    // has it at 28 * 6 + 23 = 191, band 0 at 23.
    constexpr std::size_t BAND_SIZE = 28, FREQUENCY_IN_BAND = 1 + 22;

    Start(ZEM_16_MOBBET);
    cMixerConfiguration Configuration(16, 16);
    Configuration.SetNumberOfZones(10);
    Configuration.SetXOverWays(2, 2);
    // Pairs zones 3 and 4, so the crossover set for zone 3 has to reach the ways of zone 4 as
    // well.
    Configuration.SetZonePairStereo(1, true);
    Configure(Configuration);
    Send("XOver 03 - Intermediate", 0x1011, HZ_1000);
    // Way 1 is cut in band 6 and way 2 in band 0, with the same frequency.
    for (const auto &[Name, Band] : std::map<std::string, std::size_t>{
             {"Zone 03 Way 01", 6}, {"Zone 03 Way 02", 0}, {"Zone 04 Way 01", 6}, {"Zone 04 Way 02", 0}}) {
        const auto Bytes = Status("Parametric EQ, XOver " + Name + " - 02");
        const std::size_t Frequency = BAND_SIZE * Band + FREQUENCY_IN_BAND;
        // Two bytes are read from here, the high one first: 143 * 256 + 99 = 36707.
        ASSERT_GT(Bytes.size(), Frequency + 1) << Name;
        EXPECT_EQ(Bytes[Frequency] * 256 + Bytes[Frequency + 1], HZ_1000) << Name;
    }
}

/// Everything that takes part in the mixer, in the order in which its status is loaded.
const struct {
    const char *mName;
    // Bounds the random parameter numbers, which count from PARAMETER_BASE.
    unsigned mNumberOfParameters;
} MIXER_OBJECTS[] = {{"Channel Mapper", 12},
                     {"Multi Priority Ducker", 600},
                     {"Mixer", 33504},
                     {"Mix Mixer", 0x5000},
                     {"Expander Return Mixer", 10240}};

TEST_F(cVelBoxTest, StatusAfterRandomTrafficMakesAnotherUnitTheSame)
{
    ExpectErrorTrace("");
    Start(ZEM_16_MOBBET);
    // The fixed seed makes a failure repeatable. The remainder in Below gives the same numbers
    // with every standard library, which the library's distributions do not promise.
    std::mt19937 Random(1);
    const auto Below = [&](unsigned End) { return Random() % End; };

    for (int i = 0; i < 5000; ++i) {
        const auto &Object = MIXER_OBJECTS[Below(std::size(MIXER_OBJECTS))];
        // Has 0 to 4 random bytes, so many messages do not fit the parameter they are sent to.
        cZuNetMessage Message(UWORD(Below(5)));
        std::generate_n(Message.mData.get(), Message.mLength, [&] { return UBYTE(Random()); });
        Send(Object.mName, UWORD(PARAMETER_BASE + Below(Object.mNumberOfParameters)), Message);
        if (i % 20 == 0)
            Tick();
        if (i % 100 == 0) {
            cMixerConfiguration Configuration(16, 16);
            // Asks for 1 to 20 zones with up to 4 ways in each of the first three, so layouts that
            // exceed the 16 mixes are tried too.
            Configuration.SetNumberOfZones(UBYTE(1 + Below(20)));
            for (UBYTE Pair = 0; Pair < 8; ++Pair) {
                Configuration.SetInputPairStereo(Pair, Below(2));
                Configuration.SetZonePairStereo(Pair, Below(2));
            }
            for (UBYTE Zone = 0; Zone < 3; ++Zone)
                Configuration.SetXOverWays(Zone, UBYTE(Below(5)));
            Configure(Configuration, Below(2));
        }
    }

    // A status says nothing about mixes that are no zones.
    cMixerConfiguration Configuration(mUnit->GetAudioCore().GetMixerConfiguration());
    // With 16 zones and no ways every mix is a zone, so the statuses describe the whole mixer.
    Configuration.SetNumberOfZones(16);
    for (UBYTE Zone = 0; Zone < 16; ++Zone)
        Configuration.SetXOverWays(Zone, 0);
    Configure(Configuration);

    std::map<std::string, std::vector<int>> Statuses;
    for (const auto &[Object, NumberOfParameters] : MIXER_OBJECTS)
        Statuses[Object] = Status(Object);
    // Sends the statuses back in the order of MIXER_OBJECTS. Both units go through this, so their
    // DSP words can be compared.
    const auto Load = [&] {
        for (const auto &[Object, NumberOfParameters] : MIXER_OBJECTS) {
            const auto &Bytes = Statuses[Object];
            cZuNetMessage Message(UWORD(Bytes.size()));
            std::ranges::copy(Bytes, Message.mData.get());
            Send(Object, M_ALL_SET_CURRENT_STORE, Message);
        }
        WaitForSound();
    };
    // Gains that were still on their way arrive.
    Load();
    // Taken after the first unit has loaded its own statuses, not straight after the random
    // traffic.
    const auto Words = mDSPWords;
    Stop();

    Start(ZEM_16_MOBBET, "Other unit");
    Configure(Configuration);
    Load();
    for (const auto &[Object, NumberOfParameters] : MIXER_OBJECTS)
        EXPECT_EQ(Status(Object), Statuses[Object]) << Object;
    EXPECT_EQ(mDSPWords, Words);
}

TEST_F(cVelBoxTest, LivesWithWhateverPeersSend)
{
    ExpectErrorTrace("");
    Start(ZEM_16_MOBBET);
    // One of each kind: they differ only in their numbers.
    std::vector<std::string> Names;
    std::set<std::string> Kinds;
    for (const auto &[Name, Handle] : Registry()) {
        std::string Kind = Name;
        // Without digits, "Gate Input Channel 01" and "Gate Input Channel 02" are the same kind,
        // and the first one found stands for both.
        std::erase_if(Kind, [](char Character) { return Character >= '0' && Character <= '9'; });
        if (Name != mClient.GetName() && Name != "Custom IP Send" && Kinds.insert(Kind).second)
            Names.push_back(Name);
    }
    std::mt19937 Random(1);
    const auto Below = [&](std::size_t End) { return Random() % End; };

    for (int i = 0; i < 10000; ++i) {
        const std::string &Name = Names[Below(Names.size())];
        // Some objects go with their zones.
        if (mClient.Find(Name) == INVALID_HANDLE)
            continue;
        // Three times out of four the number is among the first 32 parameters, otherwise among the
        // first 96.
        UWORD Method = UWORD(PARAMETER_BASE + Below(Below(4) ? 32 : 96));
        // Up to 95 bytes, all 0xFF in about half of the messages and random in the others.
        std::vector<int> Bytes(Below(96), 0xFF);
        if (Below(2))
            std::ranges::generate(Bytes, [&] { return int(Below(256)); });
        // About every third message is the object's own status with one byte changed, which has
        // the right length and so gets further than noise. The first byte stays as it is, so the
        // record needs at least two bytes; with one, Below would divide by 0.
        if (const auto Record = Below(3) == 0 ? Status(Name) : std::vector<int>(); Record.size() > 1) {
            Method = M_ALL_SET_CURRENT_STORE;
            Bytes = Record;
            Bytes[1 + Below(Bytes.size() - 1)] = int(Below(256));
        }
        cZuNetMessage Message(UWORD(Bytes.size()));
        std::ranges::copy(Bytes, Message.mData.get());
        Send(Name, Method, Message);
        if (i % 10 == 0)
            Tick();
    }
    WaitForLinks();
    Stop();
    // What the traffic left in stored memory must not keep the unit from starting again.
    Start(ZEM_16_MOBBET);
    EXPECT_THAT(Status("Mixer"), testing::Not(testing::IsEmpty()));
}

TEST_F(cVelBoxTest, SaysWhenStoredSettingsAreLost)
{
    Start(ZEM_16_MOBBET);
    Stop();
    QFile Memory(cFileLocations::NonVolatileFilePath());
    // ReadWrite does not truncate, so the two bytes written replace the beginning and the rest of
    // the memory stays.
    ASSERT_TRUE(Memory.open(QIODevice::ReadWrite));
    Memory.write("??");
    // Closing writes the bytes out before the unit reads the file.
    Memory.close();
    ExpectErrorTrace("Stored settings are damaged or of another version, 1 blocks");
    Start(ZEM_16_MOBBET);
}

} // namespace
