/*
 * Compares the drawn curves of the crossover and the graphic equaliser with the filters that the
 * unit really uses. A mirror follows the unit's intermediate object and collects the coefficients
 * of its sections, from which the gain at a frequency is worked out. The drawn path is turned back
 * from pixels into decibels for the same frequency. Both sides need a Run after a change, and the
 * graph must be updated before it is read.
 */
#include "FilterResponse.h"
#include "RunningUnitTest.h"

#include "app/processing/GEQGraphBackend.h"
#include "app/processing/XOverGraphBackend.h"
#include "base/Convert.h"
#include "unit/processing/GraphicEQ.h"

namespace {

/// Of a curve that goes from the left to the right.
double YAt(const QObject *Curve, double X)
{
    // Looks for the first point at or beyond X and interpolates from the one before it. Right of
    // the last point, the last piece is extended. The path needs at least two points.
    const QPainterPath &Path = qobject_cast<const QPainterPathWrapper *>(Curve)->painterPath();
    int End = 1;
    while (End + 1 < Path.elementCount() && Path.elementAt(End).x < X)
        ++End;
    const QPointF From = Path.elementAt(End - 1), To = Path.elementAt(End);
    return From.y() + (To.y() - From.y()) * (X - From.x()) / (To.x() - From.x());
}

class cFilterCurvesTest : public cRunningUnitTest {
protected:
    cFilterCurvesTest()
    {
        Start();
        Context();
        Run();
    }

    /// By their numbers.
    using tSections = std::map<int, sBiquadWords>;

    static double UnitsGain(const tSections &Sections, double Frequency)
    {
        // The sections are passed one after another, so their gains multiply and their decibels
        // add up.
        double Sum = 0;
        for (const auto &[Number, Section] : Sections)
            Sum += Decibels(Response(Section, Frequency));
        return Sum;
    }
};

TEST_F(cFilterCurvesTest, TheCrossoverIsDrawnAsTheUnitFilters)
{
    cCrossover Crossover(Context(), sPlace::Zone(1));
    cXOverGraphBackend Graph(Context(), [&](int) { return &Crossover; });
    // 10 pixels for a dB, and for a tenth of a decade.
    Graph.setProperty("width", 300);
    Graph.setProperty("height", 450);
    // The top is 5 dB and 450 pixels lie below it, so the bottom is -40 dB. Half a pixel is taken
    // off because the line is drawn that much lower: 0 dB is at 50.5.
    const auto Drawn = [&](int Way, double X) { return 5 - (YAt(Graph.xoverLines()[Way], X) - 0.5) / 10; };
    Graph.setZone(1);
    Context().mConfiguration.SetZonesConfig(4, {}, {0, 3});
    Run();

    tSections Ways[3];
    cUnitMirror Unit("Test", "XOver 02 - Intermediate", 21);
    for (int Way = 0; Way < 3; ++Way) {
        // The three ways have methods of their own, from 0x1003 on. A section that comes again
        // replaces the one with its number, so the map holds the filter as it is now.
        Unit.Follow(
            UWORD(0x1003 + Way), [&, Way](sNumberedBand Band) { Ways[Way][Band.mNumber] = Band.mBand.mWords; },
            cUnitMirror::eNotice);
    }
    Run();

    // One pair of frequencies lies far apart, the other so close that the two crossovers affect
    // each other.
    for (const auto &[Low, High] : {std::pair(40, 16000), std::pair(1000, 1500)}) {
        Crossover.Frequency(0)->setNetworkValue(FreqToUWORD(Low));
        Crossover.Frequency(1)->setNetworkValue(FreqToUWORD(High));
        for (int Slope = 0; Slope < 6; ++Slope) {
            for (const auto Side : {cCrossover::eLower, cCrossover::eHigher}) {
                Crossover.SetSlope(0, Side, Slope);
                // The second crossover gets other slopes than the first, so that mixed ones are
                // tried too. The remainder keeps them below 6.
                Crossover.SetSlope(1, Side, (Slope + 1 + Side) % 6);
            }
            Run();
            Graph.UpdateVisuals();
            for (int Way = 0; Way < 3; ++Way) {
                for (int X = 0; X <= 300; X += 5) {
                    const double Gain = UnitsGain(Ways[Way], UWORDToFreq(UWORD(Graph.frequencyAt(X))));
                    // Below -40 dB the graph has no room, so both sides are cut off there before
                    // they are compared.
                    ASSERT_NEAR(std::max(Drawn(Way, X), -40.0), std::max(Gain, -40.0), 1)
                        << "way " << Way << ", slope " << Slope << ", pixel " << X;
                }
            }
        }
    }

    Context().mConfiguration.SetZonesConfig(4, {}, {0, 2});
    Run();
    Crossover.Frequency(0)->setNetworkValue(FreqToUWORD(1000));
    Crossover.SetSlope(0, cCrossover::eLower, 2);
    Crossover.SetSlope(0, cCrossover::eHigher, 2);
    Graph.UpdateVisuals();
    const QPointF Handle = Graph.property("points").toList().value(0).toPointF();
    // A decade is 100 pixels wide and the left edge is 20 Hz. 1000 Hz is 1.7 decades above it, at
    // pixel 170.
    EXPECT_NEAR(Handle.x(), 170, 0.5);
    // With this slope on both sides, the two ways meet 3 dB down at the crossover frequency.
    EXPECT_NEAR(Drawn(0, Handle.x()), -3, 0.1);
    EXPECT_NEAR(Drawn(1, Handle.x()), -3, 0.1);

    // No zone is chosen, so no line may be left over from the last one.
    Graph.setZone(-1);
    Graph.UpdateVisuals();
    EXPECT_TRUE(Graph.xoverLines().isEmpty());
}

TEST_F(cFilterCurvesTest, TheGraphicEqualiserIsDrawnAsTheUnitFilters)
{
    auto Equaliser = std::make_unique<cGEQFormBackend>(Context(), sPlace::Zone(0));
    cGEQGraphBackend Graph;
    Graph.setProperty("width", 1200);
    Graph.setProperty("height", 540);
    Graph.setDriver(Equaliser->geqGraphDriver());
    const auto Drawn = [&](double Frequency) {
        // Again 10 pixels for a dB, here from 24 dB at the top to -30 dB at the bottom.
        return 24 - (YAt(Graph.path(), Graph.getGraphPosFromFreq(Frequency)) - 0.5) / 10;
    };
    const auto Set = [&](int Band, int Gain) {
        // 0x8000 is no gain and a dB is 256 steps: 9 dB is 0x8900 and -12 dB is 0x7400.
        Equaliser->geqBackend()->faderDrivers[Band]->setProperty("networkValue", 0x8000 + 256 * Gain);
        Run(4);
        Graph.UpdateGraph();
    };
    // The graph follows the equaliser that the unit makes anew.
    Context().mConfiguration.SetZonesConfig(4, {true}, {});
    Run();
    tSections Sections;
    cUnitMirror Unit("Test", "GEQ, Zone Channel 01 - Intermediate", 61);
    Unit.Follow(
        UWORD(0x1003), [&](sGraphicEQSection Band) { Sections[Band.mBand] = Band.mWords; }, cUnitMirror::eFromUnit);

    // Band 15 lies at 1000 Hz. A decade lower its boost must no longer be seen.
    Set(15, 9);
    EXPECT_NEAR(Drawn(1000), 9, 0.2);
    EXPECT_NEAR(Drawn(100), 0, 0.2);
    Set(1, -12);
    // Raises the neighbour of band 15, so the curve has to add up two bands that overlap.
    Set(16, 12);
    Set(27, -7);
    for (double Frequency = 31; Frequency < 22000; Frequency *= 1.05)
        ASSERT_NEAR(Drawn(Frequency), UnitsGain(Sections, Frequency), 1) << Frequency;

    Equaliser->reset();
    Run(4);
    Graph.UpdateGraph();
    for (double Frequency = 25; Frequency < 22000; Frequency *= 1.05)
        ASSERT_NEAR(Drawn(Frequency), 0, 0.1) << Frequency;

    // The graph outlives the equaliser it was given. It must let go of the driver and draw a flat
    // line.
    Equaliser.reset();
    Graph.UpdateGraph();
    EXPECT_NEAR(Drawn(1000), 0, 0.01);
}

} // namespace
