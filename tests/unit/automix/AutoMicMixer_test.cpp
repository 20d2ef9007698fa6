/*
 * Feeds made-up meter levels to a running unit and checks which gain the automatic mixer gives the
 * first three inputs. Levels count only once ticks follow, so Speak fills the meters and then
 * ticks, and Outputs reads the gains afterwards. All tests share one start, with inputs 0 to 2 in
 * the first slots, unmuted, and a hold of 60 ticks. Settings go in as numbered parameters and come
 * back through Shown or as the whole status, which later tests send back whole, damaged or from
 * another model.
 */
#include "SoundTest.h"

#include <complex>

using testing::ElementsAre;
using testing::Le;

namespace {

const std::string AMM = "Automatic Mic Mixer";
constexpr int EMPTY = 254;
constexpr UWORD ON = 4097, NUMBER = 4161, SLOTS = 4162, HOLD = 4164, PER_OPEN_MIC = 4165, PRIORITY = 4166, MODE = 4230,
                SOLO = 4233, CHAIR = 4297, BEST_MIC = 4362, CHAIR_THRESHOLD = 4434, BYPASS = 4435, MUTED = 4444;

class cAutoMicMixerTest : public cSoundTest {
protected:
    // Slots are shared out evenly among the mixers: with two of them, 0 to 7 belong to the first
    // and 8 to 15 to the second. A list of more than 16 would be cut.
    static std::vector<int> Slots(std::vector<int> First)
    {
        First.resize(16, EMPTY);
        return First;
    }

    /// The levels of the first inputs, for that many ticks; the others are silent.
    void Speak(const std::vector<double> &Levels, int Ticks = 1)
    {
        auto &Meters = mUnit->GetAudioCore().GetMeteringDriver().GetMeterData();
        for (std::size_t Input = 0; Input < 16; ++Input) {
            const double dB = Input < Levels.size() ? Levels[Input] : OFF;
            // The scale is linear with 0x1FFFFF at 0 dB, so -20 dB becomes a tenth of it, 209715.
            // Both ranges of meters have to agree.
            Meters[640 + Input] = Meters[704 + Input] = ULONG(0x1FFFFF * std::pow(10, dB / 20));
        }
        TickHardware(Ticks);
    }

    double Output(int Input) { return GainAt(PROCESSOR_INPUT, 128 * Input + 2); }
    std::vector<double> Outputs() { return {Output(0), Output(1), Output(2)}; }
    /// What the AMM hears of the input.
    double Heard(int Input) { return GainAt(PROCESSOR_INPUT, 128 * Input + 78); }
    static auto Are(double First, double Second, double Third)
    {
        // The meters' curve is a little off, too.
        const auto Near = [](double dB) { return testing::DoubleNear(dB, 0.25); };
        return ElementsAre(Near(First), Near(Second), Near(Third));
    }

    void SetUp() override
    {
        // A muted input comes out at OFF whoever talks, so the inputs in use are unmuted first.
        for (int Input = 0; Input < 4; ++Input)
            Send("Mixer", UWORD(0x7080 + Input), false);
        Send(AMM, HOLD, UWORD(60));
        SendBytes(AMM, SLOTS, Slots({0, 1, 2}));
    }
};

TEST_F(cAutoMicMixerTest, TheBestMicOpensIsHeldAndStaysOpenAsTheLastOne)
{
    Speak({});
    EXPECT_THAT(Outputs(), Are(0, OFF, OFF));
    EXPECT_THAT(Output(3), Is(0));

    Speak({-30, -20, -30});
    EXPECT_THAT(Outputs(), Are(-40, 0, -40));
    Speak({-30, -20, -19});
    EXPECT_THAT(Outputs(), Are(-40, 0, -40)) << "1 dB more is not enough";
    // 3 dB more is enough. Input 1 stays open for the hold of 60 ticks, and two open mics cost 10
    // * log10(2) = 3 dB each. These ticks end one short of the hold, and the next one closes it.
    Speak({-30, -20, -17}, 59);
    EXPECT_THAT(Outputs(), Are(-40, -3, -3));
    Speak({-30, -20, -17});
    EXPECT_THAT(Outputs(), Are(-40, -40, 0));
    // Recalling the status already in force must not change which mic is open.
    SendBytes(AMM, 14, Status(AMM));
    Speak({}, 300);
    EXPECT_THAT(Outputs(), Are(-40, -40, 0));

    Tick();
    // Two bytes for each of 16 inputs, the first a signed number of dB: 0xD8 is 216 - 256 = -40.
    const std::vector<int> Told = Shown(AMM, 4096);
    ASSERT_EQ(Told.size(), 32u);
    EXPECT_THAT(std::vector(Told.begin(), Told.begin() + 6), ElementsAre(0xD8, 0, 0xD8, 0, 0, 0));
    Speak({-10});
    Tick();
    EXPECT_EQ(Shown(AMM, 4096).at(0), 0);
}

TEST_F(cAutoMicMixerTest, WithoutBestMicAllLoudOnesOpenAndComeDownByTheirNumber)
{
    Send(AMM, BEST_MIC, false);
    Speak({-9, -11, -9});
    EXPECT_THAT(Outputs(), Are(-3, -40, -3));
    Send(AMM, PER_OPEN_MIC, UBYTE(1));
    // This setting takes 15 instead of 10 times the logarithm of the open mics: 15 * log10(3) =
    // 7.16.
    Speak({-9, -9, -9});
    EXPECT_THAT(Outputs(), Are(-7.16, -7.16, -7.16));
}

TEST_F(cAutoMicMixerTest, AChairAboveItsThresholdLowersTheOthersForFiftyTicks)
{
    Send(AMM, CHAIR + 2, true);
    Speak({-20, OFF, -41});
    EXPECT_THAT(Outputs(), Are(0, -40, -40));
    Send(AMM, CHAIR_THRESHOLD, UWORD(0x8060));
    // The chair's -41 dB now lies above the threshold. Two open mics cost 3 dB, and the one that
    // is no chair loses another 10, which makes -13. A mic that is closed anyway stays at -40.
    Speak({-20, OFF, -41});
    Speak({-20}, 49);
    EXPECT_THAT(Outputs(), Are(-13, -40, -3));
    Speak({-20}, 2);
    EXPECT_THAT(Outputs(), Are(0, -40, -40));
}

TEST_F(cAutoMicMixerTest, AMixerKeepsAMicOpenWhenItsLastOneMovesToAnother)
{
    Send(AMM, NUMBER, UBYTE(2));
    Send(AMM, CHAIR + 2, true);
    Send(AMM, PRIORITY + 2, Word(6));
    Speak({OFF, OFF, -20});
    Speak({}, 50);
    ASSERT_THAT(Outputs(), Are(-40, -40, 0));

    // Places 8 and 9 belong to the second mixer. The first one loses its only open mic and has to
    // open another, while input 2 arrives without its chair and with priority 0, shown as 0x80.
    SendBytes(AMM, SLOTS, Slots({0, 1, EMPTY, EMPTY, EMPTY, EMPTY, EMPTY, EMPTY, 2, 3}));
    Speak({});
    EXPECT_THAT(Outputs(), Are(0, -40, 0));
    EXPECT_THAT(Shown(AMM, CHAIR + 2), ElementsAre(0));
    EXPECT_THAT(Shown(AMM, PRIORITY + 2), ElementsAre(0x80, 0));

    Speak({OFF, -20, OFF, -20});
    EXPECT_THAT(Outputs(), Are(-40, 0, -40));
    EXPECT_THAT(Output(3), Is(0)) << "Each mixer counts its own open mics";
}

TEST_F(cAutoMicMixerTest, AMicKeepsItsSettingsWhileOthersOfItsMixerComeAndGo)
{
    Send(AMM, SOLO + 1, true);
    Send(AMM, CHAIR + 1, true);
    Send(AMM, PRIORITY + 1, Word(6));
    Send(AMM, ON + 2, false);
    for (const auto &Inputs : std::vector<std::vector<int>>{{1, 2}, {0, 1, 2, 3}, {2, 1}}) {
        SendBytes(AMM, SLOTS, Slots(Inputs));
        EXPECT_EQ(Shown(AMM, SLOTS), Slots(Inputs));
        EXPECT_THAT(Shown(AMM, SOLO + 1), ElementsAre(1));
        EXPECT_THAT(Shown(AMM, CHAIR + 1), ElementsAre(1));
        EXPECT_THAT(Shown(AMM, PRIORITY + 1), ElementsAre(0x86, 0));
        EXPECT_THAT(Shown(AMM, ON + 2), ElementsAre(0));
    }
}

TEST_F(cAutoMicMixerTest, SharedGainFollowsLevelsAndPrioritiesAndFallsOnlyInSteps)
{
    Send(AMM, MODE, false);
    // Each gain is the level less the sum of all powers: 0.1 + 0.001 + 0.0001 is -9.95 dB, which
    // leaves about 0, -20 and -30.
    Speak({-10, -30, -40});
    EXPECT_THAT(Outputs(), Are(0, -20, -30));
    // The sum is now -7 dB, so the shares are -3, -3 and -38. Input 1 rises to its share at once,
    // input 0 stays where it was.
    Speak({-10, -10, -45});
    EXPECT_THAT(Outputs(), Are(0, -3, -38)) << "A fall of 3 dB is not followed, one of 8 dB is";
    Send(AMM, PRIORITY + 1, Word(15));
    // The priority is added to the level before the sum: -10, 5 and -45 add up to 5.1 dB.
    Speak({-10, -10, -45});
    EXPECT_THAT(Outputs(), Are(-15.1, -0.1, -50.1));

    Send(AMM, PRIORITY, Word(-95));
    Send(AMM, PRIORITY + 1, Word(127));
    Speak({-50, 0, -10});
    EXPECT_THAT(Output(0), Le(-90)) << "Sums don't wrap";
}

TEST_F(cAutoMicMixerTest, SoloMuteOffAndBypassGoBeforeTheTalker)
{
    const auto Talk = [this] { Speak({-20}); };
    Send(AMM, SOLO + 2, true);
    Shown(AMM, SOLO + 2);
    // A mixer has one solo at most, so this one ends that of input 2. The others go down to -96,
    // further than a closed mic.
    Send(AMM, SOLO + 1, true);
    Talk();
    EXPECT_THAT(Outputs(), Are(-96, 0, -96));
    EXPECT_THAT(Shown(AMM, SOLO + 2), ElementsAre(0));

    Send(AMM, ON + 1, false);
    Send("Mixer", 0x7082, true);
    Talk();
    EXPECT_THAT(Outputs(), Are(0, 0, OFF));
    EXPECT_THAT(Shown(AMM, SOLO + 1), ElementsAre(0));
    EXPECT_THAT(Shown(AMM, MUTED + 2), ElementsAre(1));

    Send(AMM, ON + 1, true);
    for (const bool Bypass : {false, true, false}) {
        Send(AMM, BYPASS, Bypass);
        Talk();
        EXPECT_THAT(Outputs(), Bypass ? Are(0, 0, 0) : Are(0, -40, OFF));
    }
    SendBytes(AMM, SLOTS, Slots({}));
    Talk();
    EXPECT_THAT(Outputs(), Are(0, 0, 0));
}

TEST_F(cAutoMicMixerTest, ItHearsInputsThroughTheirFadersAndItsFilter)
{
    Send("Mixer", 0x7000, Word(-12));
    EXPECT_THAT(Heard(0), Is(-12));
    Send(AMM, 4443, false);
    EXPECT_THAT(Heard(0), Is(0));
    Send(AMM, 4572, true);
    EXPECT_THAT(Heard(0), Is(-96));

    // The gain at a frequency, from b2, b1, b0, a2, a1.
    const auto Response = [this](int Address, double Hertz) {
        const auto At = [&](int Offset) {
            return SLONG(DSP(PROCESSOR_INPUT, 0x8000 + Address + Offset)) / 268435456.0;
        };
        const std::complex<double> z = std::polar(1.0, -2 * M_PI * Hertz / 96000);
        // z is the delay of one sample at 96 kHz. The feedback coefficients are stored with their
        // signs turned, hence the two minus signs below the line.
        return 20 * std::log10(std::abs((At(2) + At(1) * z + At(0) * z * z) / (1.0 - At(4) * z - At(3) * z * z)));
    };
    Send(AMM, 4231, FreqToUWORD(500));
    Send(AMM, 4232, UWORD(1));
    EXPECT_THAT(Response(10, 500), Is(-3));
    EXPECT_THAT(Response(10, 5000), Is(0));
    EXPECT_THAT(Response(19, 40), Is(-3));
}

TEST_F(cAutoMicMixerTest, InputsKeepMixerAndPositionWhenTheNumberOfMixersChanges)
{
    Send(AMM, NUMBER, UBYTE(4));
    SendBytes(AMM, SLOTS, Slots({0, EMPTY, EMPTY, 1, 2, EMPTY, 3, EMPTY, 4}));
    Shown(AMM, SLOTS);
    Shown(AMM, ON + 4);
    Send(AMM, NUMBER, UBYTE(2));
    // Two mixers have eight slots each, so the second starts at 8 instead of 4, and input 3 at its
    // third place lands at 10. Input 4 goes out with the third mixer and is switched off.
    EXPECT_EQ(Shown(AMM, SLOTS), Slots({0, EMPTY, EMPTY, 1, EMPTY, EMPTY, EMPTY, EMPTY, 2, EMPTY, 3}));
    EXPECT_THAT(Shown(AMM, ON + 4), ElementsAre(0));
    EXPECT_THAT(Shown(AMM, BYPASS + 2), ElementsAre(1));
    Send(AMM, NUMBER, UBYTE(8));
    // Eight mixers have two slots each. Input 1 was at the fourth place of its mixer and input 3
    // at the third, so both drop out.
    EXPECT_EQ(Shown(AMM, SLOTS), Slots({0, EMPTY, 2}));
    EXPECT_THAT(Shown(AMM, BYPASS + 2), ElementsAre(0));
    EXPECT_THAT(Shown(AMM, BEST_MIC + 2), ElementsAre(1));
}

TEST_F(cAutoMicMixerTest, AnInputThatIsPairedLeavesItsMixer)
{
    Shown(AMM, SLOTS);
    Speak({OFF, OFF, -20});
    Reconfigure([](cMixerConfiguration &Configuration) { Configuration.SetInputPairStereo(0, true); });
    Speak({OFF, OFF, -20});
    EXPECT_EQ(Shown(AMM, SLOTS), Slots({EMPTY, EMPTY, 2}));
    EXPECT_THAT(Outputs(), Are(0, 0, 0));
    SendBytes(AMM, SLOTS, Slots({1, EMPTY, 2}));
    EXPECT_EQ(Shown(AMM, SLOTS), Slots({EMPTY, EMPTY, 2}));
}

TEST_F(cAutoMicMixerTest, WhoAsksForWhatCannotBeIsToldWhatHolds)
{
    ExpectErrorTrace("Invalid input number: 200");
    ExpectErrorTrace("Invalid Input or AMM - Input: 16 AMM: 0");
    ExpectErrorTrace("Invalid AMMNumber: 8");
    Send(AMM, ON + 1, false);
    // Input 1 is off and input 5 is in no mixer, so neither gets a solo. Mixer 6 does not exist
    // while there is only one. A threshold of 0 is raised to 0x8010. Of two equal inputs in the
    // slots the later one stays.
    const struct {
        UWORD mParameter;
        std::vector<int> mAsked;
        std::vector<int> mHolds;
    } CASES[] = {
        {ON + 5, {1}, {0}},
        {SOLO + 1, {1}, {0}},
        {SOLO + 5, {1}, {0}},
        {CHAIR + 1, {1}, {0}},
        {BYPASS + 6, {1}, {0}},
        {BEST_MIC + 6, {0}, {1}},
        {CHAIR_THRESHOLD, {0, 0}, {0x80, 0x10}},
        {SLOTS, Slots({2, 1, 2, 200, 16}), Slots({EMPTY, 1, 2})},
    };
    for (const auto &Case : CASES) {
        Link({Case.mParameter, Case.mParameter, AMM, "Client"});
        SendBytes(AMM, Case.mParameter, Case.mAsked);
        // The client has to be told exactly once, even if the request changed nothing, or it would
        // go on showing what it asked for.
        EXPECT_THAT(mClient.Received(Case.mParameter), ElementsAre(Case.mHolds)) << Case.mParameter;
    }

    ExpectErrorTrace("Invalid number of AMMs: 3");
    ExpectErrorTrace("Unhandled PAFL Source Point 5");
    Send(AMM, NUMBER, UBYTE(3));
    Send(AMM, 4700, UBYTE(5));
    EXPECT_THAT(Shown(AMM, NUMBER), ElementsAre(1));
    EXPECT_THAT(Shown(AMM, 4700), ElementsAre(0));
}

TEST_F(cAutoMicMixerTest, ScenesAndStoredMemoryHoldItsSettings)
{
    Send(AMM, SOLO + 1, true);
    Send(AMM, CHAIR + 2, true);
    Send(AMM, PRIORITY, Word(3));
    Send(AMM, PRIORITY + 1, Word(0.1));
    const auto Times = [](int Count, const char *Hex) { return QByteArray(Hex).repeated(Count); };
    // Version 2 and 16 inputs come first, then a flag for each input, the solos of eight mixers
    // with 0xFFFF for none, the number of mixers and the slots. The priority of 0.1 is stored as
    // 0x8000, in whole dB. The length is 50 + 6 * 16 = 146 bytes.
    const QByteArray Expected =
        QByteArray::fromHex("02 10 010101" + Times(13, "00") + "0001" + Times(7, "ffff") + "01 0000 0001 0002" +
                            Times(13, "00fe") + "01 29cb dd2e 5800 0078 00 8300" + Times(15, "8000") + "000001" +
                            Times(13, "00") + "7600" + Times(8, "01") + "8050" + Times(8, "00") + "01");
    const std::vector<UBYTE> Bytes(Expected.begin(), Expected.end());
    const std::vector<int> Stored(Bytes.begin(), Bytes.end());
    EXPECT_EQ(Status(AMM), Stored);

    Send("Unit Scene Manager", 258, UWORD(0));
    Tick(5);
    Send(AMM, NUMBER, UBYTE(8));
    Shown(AMM, NUMBER);
    Shown(AMM, CHAIR + 2);
    Send("Unit Scene Manager", 0x1000, UWORD(0));
    Tick(5);
    EXPECT_THAT(Shown(AMM, NUMBER), ElementsAre(1));
    EXPECT_THAT(Shown(AMM, CHAIR + 2), ElementsAre(1));

    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET);
    EXPECT_EQ(Status(AMM), Stored);
    Speak({});
    EXPECT_THAT(Outputs(), Are(-96, 0, -96));
}

TEST_F(cAutoMicMixerTest, AStatusThatCannotBeUsedChangesNothing)
{
    ExpectErrorTrace("AMM - Mismatch version numbers");
    ExpectErrorTrace("AMM - Invalid status");
    ExpectErrorTrace("Message too short");
    const std::vector<int> Good = Status(AMM);
    // Version, version of large units, inputs, a solo, the number of mixers, an input that there is not, one twice.
    for (const auto &[Offset, Value] : {std::pair(0, 3), {0, 1}, {1, 32}, {18, 0}, {34, 0}, {36, 16}, {36, 1}}) {
        std::vector<int> Bad = Good;
        Bad[std::size_t(Offset)] = Value;
        // One more byte differs, so that a unit which skips the bad field but takes the rest does
        // not look unchanged.
        Bad.back() = 0;
        SendBytes(AMM, 10, Bad);
        EXPECT_EQ(Status(AMM), Good) << Offset;
    }
    // Four inputs, the first with a solo, in eight mixers.
    std::vector<int> TooFew = {2, 4, 1, 0, 0, 0, 0, 0};
    TooFew.insert(TooFew.end(), 14, 0xFF);
    // Four inputs in eight mixers come to 4 / 8 = 0 slots each in whole numbers.
    TooFew.insert(TooFew.end(), {8, 0, 0, 0, EMPTY, 0, EMPTY, 0, EMPTY});
    TooFew.resize(Good.size());
    SendBytes(AMM, 10, TooFew);
    EXPECT_EQ(Status(AMM), Good);
}

TEST_F(cAutoMicMixerTest, ALargeUnitTakesTheStatusOfTheFirstVersion)
{
    Stop();
    Start(nZemUnitType::ZEM_64_VARROW, "Large");
    std::vector<int> Old = Status(AMM);
    ASSERT_EQ(Old.size(), 50u + 6 * 64);
    Old.erase(Old.begin());
    Old[0] = 1;
    // The first version has no byte for the number of inputs, so the number of mixers follows one
    // version byte, 64 flags and 16 bytes of solos, at 81.
    Old[17 + 64] = 4;
    SendBytes(AMM, 10, Old);
    EXPECT_THAT(Shown(AMM, NUMBER), ElementsAre(4));
}

TEST_F(cAutoMicMixerTest, MicsStayInTheirMixersOnAnotherModel)
{
    constexpr UWORD RESTORE = 10, RECALL = 14;
    // Unlike the fixture's matcher of this name, it builds a slot list from pairs of slot and
    // input.
    const auto Are = [](int Inputs, std::map<int, int> Filled) {
        std::vector<int> Slots(std::size_t(Inputs), EMPTY);
        for (const auto &[Slot, Input] : Filled)
            Slots[std::size_t(Slot)] = Input;
        return Slots;
    };
    Send(AMM, NUMBER, UBYTE(2));
    SendBytes(AMM, SLOTS, Are(16, {{0, 5}, {1, 1}, {10, 3}}));
    Send(AMM, CHAIR + 3, true);
    const std::vector<int> OfSmall = Status(AMM);

    Stop();
    Start(nZemUnitType::ZEM_64_VARROW, "Large");
    SendBytes(AMM, SLOTS, Are(64, {{0, 2}, {1, 40}}));
    SendBytes(AMM, RECALL, OfSmall);
    // The second mixer starts at 32 here, and inputs close up within theirs, so input 3 is no
    // longer third. Input 2 is known to the preset as unused and goes.
    EXPECT_EQ(Shown(AMM, SLOTS), Are(64, {{0, 5}, {1, 1}, {2, 40}, {32, 3}})) << "the preset knows no input 41";
    EXPECT_THAT(Shown(AMM, CHAIR + 3), ElementsAre(1));
    const std::vector<int> OfLarge = Status(AMM);
    SendBytes(AMM, RESTORE, OfSmall);
    EXPECT_EQ(Shown(AMM, SLOTS), Are(64, {{0, 5}, {1, 1}, {32, 3}}));
    Send(AMM, NUMBER, UBYTE(4));
    SendBytes(AMM, SLOTS, Are(64, {{0, 0}, {1, 1}, {2, 2}, {3, 3}, {4, 4}, {48, 40}}));
    const std::vector<int> OfOneRoom = Status(AMM);

    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET);
    SendBytes(AMM, RESTORE, OfLarge);
    EXPECT_EQ(Shown(AMM, SLOTS), Are(16, {{0, 5}, {1, 1}, {8, 3}}));
    // Four mixers would have four slots each on this model, too few for the five mics of the
    // first. As input 40 does not exist here, the others are empty and are given up.
    SendBytes(AMM, RESTORE, OfOneRoom);
    EXPECT_EQ(Shown(AMM, SLOTS), Are(16, {{0, 0}, {1, 1}, {2, 2}, {3, 3}, {4, 4}})) << "empty mixers took the places";
    EXPECT_THAT(Shown(AMM, NUMBER), ElementsAre(1));
}

} // namespace
