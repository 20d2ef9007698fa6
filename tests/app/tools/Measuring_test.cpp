/*
 * Drives the measuring tools from both ends: the backends as the pages use them, and a second
 * program or the unit itself on the network. Publish plays the unit's meters, while the objects
 * called Other show what has really been sent. Run has to come between an edit and its check on
 * the other side.
 */
#include "ToolsTest.h"

namespace {

using namespace nMonitor;

class cMeasuringTest : public cToolsTest {
protected:
    /// One block of meters as the unit publishes it: silence but for one word.
    void Publish(UWORD Method, int Words, int Word, double dB)
    {
        std::vector<SWORD> Block(Words, GAIN_OFF);
        // The remaining words stay at GAIN_OFF, so a backend that reads the wrong word shows
        // silence.
        Block[Word] = GainOf(dB);
        cRecordingObject("Sources").Send(Context().mMeteringRepeater, Method, std::span(Block));
        Run();
    }
};

TEST_F(cMeasuringTest, EveryProgramDescribesTheListenPointUntilTheZonesChange)
{
    cMonitoringNetObject &Mine = mTools->mMonitoring;
    cUnitMirror Other("Other", "Monitor Manager", 3);
    sSource Heard;
    Other.Follow(0x1000, [&](const sSource &Source) { Heard = Source; });
    Input(4).setName("Lectern");
    Zone(0).setName("");
    Zone(2).setName("Bar");
    Run();

    // A source names its point, 0 for inputs or 1 for outputs, and its two halves, which are equal
    // for a single channel. Ways count on after the four zones: zone 1 has 4 and 5, zone 2 has 6
    // and 7, so the second way of the pair 1/2 is 5 and 7.
    const struct {
        sPlace mPlace;
        sSource mSource;
        const char *mText;
    } CASES[] = {
        {sPlace::Input(4), {MONITOR_GATE, 0, 4, 5}, "I/P5/6(Lectern) Post Gate"},
        {sPlace::Zone(2), {MONITOR_INSERT_RETURN_A, 1, 2, 2}, "Zn3(Bar) Post Insert"},
        {sPlace::Way(0, 1), {MONITOR_PEQ, 1, 5, 7}, "Zn1/2X2 Post Filter"},
    };
    for (const auto &Case : CASES) {
        Mine.SetMonitoringPoint(Case.mPlace, Case.mSource.mPoint);
        Run();
        EXPECT_EQ(Heard, Case.mSource);
        // The other program switches listening off and then on again, so the text below must come
        // from the network and not from what Mine has set itself.
        Other.Send(0x1000, UBYTE(0));
        Run();
        EXPECT_EQ(Mine.monitoringPointInfo(), "Off");
        Other.Send(0x1000, Case.mSource);
        Run();
        EXPECT_EQ(Mine.monitoringPointInfo().toStdString(), Case.mText);
    }

    Mine.SetMonitoringPoint(sPlace::Input(4), MONITOR_GATE);
    // Splitting the pairs has to move the second half back to the first: 4 and 5 become 4 and 4.
    Context().mConfiguration.SetInputsStereoConfig({});
    Run();
    EXPECT_EQ(Heard, (sSource{MONITOR_GATE, 0, 4, 4}));
    // Whichever half is heard when the pair is formed, the source becomes the whole pair.
    for (const int Half : {4, 5}) {
        Context().mConfiguration.SetInputsStereoConfig({});
        Run();
        Mine.SetMonitoringPoint(sPlace::Input(Half), MONITOR_GATE);
        Context().mConfiguration.SetInputsStereoConfig({false, false, true});
        Run();
        EXPECT_EQ(Heard, (sSource{MONITOR_GATE, 0, 4, 5})) << Half;
    }

    SetZones(3, {});
    EXPECT_EQ(Mine.monitoringPointInfo(), "Off");
    EXPECT_FALSE(Heard.IsOn());
}

TEST_F(cMeasuringTest, TheAnalyserShowsItsMetersAndTheyFallAsTheUnitSays)
{
    cRTABackend &Analyser = mTools->mAnalyser;
    auto *Right = qobject_cast<cParamHubMeterDriver *>(Analyser.metersR()[17]);
    Right->AddWatches(1);
    Analyser.peakBandDriver()->AddWatches(1);
    const cRTABand *Both = Analyser.rtaMetersCombined()->itemAt(17);
    cParamHub Other("Other", "Metering Repeater", 1607);
    auto *Decay = Other.CCDriverForParam(0x15D4, 0, 0xFFFF);
    Run();
    // Sets a fall of 3 dB a reading, at 256 steps to a dB.
    Decay->setNetworkValue(0x8000 - 3 * 256);
    Run();

    // A block has 8 words and then 31 bands for each side, 70 in all. Word 8 + 31 + 17 is band 17
    // of the right side, so the left meter stays at 0.
    for (int Reading = 0; Reading < 4; ++Reading)
        Publish(0x1006, 70, 8 + 31 + 17, -24);
    EXPECT_EQ(Right->value(), 0.5);
    EXPECT_EQ(Analyser.metersL()[17]->property("value"), 0);
    EXPECT_EQ(Both->value(), 0.5);
    EXPECT_EQ(Analyser.peakBandDriver()->property("integerValue"), 17);
    // Word 0 isn't a band, so band 17 now reads silence. Its meter must not drop at once but go
    // from -24 by 3 to -27 dB.
    Publish(0x1006, 70, 0, -24);
    EXPECT_EQ(Right->networkValue(), -27 * 256);

    // 40 dB in a second.
    cMeteringBallisticsBackend &Ballistics = mTools->mBallistics;
    Ballistics.mDecayTime->setNetworkValue(1 + 6 * 65536 / 11);
    Run();
    // 205 / 256 is about 0.8 dB a reading, so 40 dB take 50 readings. The default of 384 is 1.5
    // dB.
    EXPECT_EQ(Decay->networkValue(), 0x8000 - 205);
    Ballistics.reset();
    Run();
    EXPECT_EQ(Decay->networkValue(), 0x8000 - 384);
    EXPECT_EQ(Ballistics.decayDriver->networkValue(), 0x8000 - 384);

    Ballistics.gridItemChosen(0, 3, 1);
    EXPECT_EQ(Ballistics.exampleChannelBackend(), &Zone(3));
    // Leaves three zones, so the fourth, chosen as the example, is gone and the first input takes
    // its place.
    SetZones(3, {});
    EXPECT_EQ(Ballistics.exampleChannelBackend(), &Input(0));
}

TEST_F(cMeasuringTest, EditsBetweenTwoTicksReachEachItsOwnGenerator)
{
    cSignalGeneratorBackend &Generators = mTools->mGenerators;
    // No Run stands between these edits. Index 8 is past the last generator, so its gain lands on
    // number 8, which index 7 has just set: 0x7007 gives way to 0x7008. Number 2 isn't edited and
    // keeps 0x800A.
    for (const int Index : {5, 0, 7, 8}) {
        Generators.setIndex(Index);
        Generators.gainDriver()->setNetworkValue(0x7000 + Index);
    }
    Run();
    for (const auto &[Number, Gain] : {std::pair{'1', 0x7000}, {'2', 0x800A}, {'6', 0x7005}, {'8', 0x7008}}) {
        cParamHub Other("Other", std::string("Signal Generator 0") + Number, 4);
        const auto *Held = Other.CCDriverForParam(0x1002, 0, 0xFFFF);
        Run();
        EXPECT_EQ(Held->networkValue(), Gain) << Number;
    }
}

TEST_F(cMeasuringTest, TheChromaticMeterKeepsItsStepsInOrderAndColoursTheHighestLevel)
{
    cChromaticMeterBackend &Meter = mTools->mChromaticMeter;
    auto *First = static_cast<cChromaticMeterStepBackend *>(Meter.steps()[0]);
    auto *Second = static_cast<cChromaticMeterStepBackend *>(Meter.steps()[1]);
    const int Default = First->mappedColour();
    // A step can't pass its neighbour: asked for 0x8000, the second one stops at the level of the
    // first.
    Second->levelDriver->setNetworkValue(0x8000);
    EXPECT_EQ(Second->levelDriver->networkValue(), First->levelDriver->networkValue());

    First->setMappedColour(7);
    First->intensityDriver->setValue(0);
    Meter.setCurrentStatusUpdatesActive(true);
    Run();
    // Turns the step's level into dB and adds 1, just enough to be over it. Both steps now have
    // the same level, and the colour of the first must win.
    for (int Reading = 0; Reading < 4; ++Reading)
        Publish(0x1002, 160, 0, (First->levelDriver->networkValue() - 0x8000) / 256.0 + 1);
    EXPECT_EQ(Meter.currentStatus(), QColor(0, 0, 255));
    Meter.setCurrentStatusUpdatesActive(false);
    EXPECT_EQ(Meter.currentStatus(), QColor(Qt::black));

    Meter.reset();
    Run();
    EXPECT_EQ(First->mappedColour(), Default);
}

} // namespace
