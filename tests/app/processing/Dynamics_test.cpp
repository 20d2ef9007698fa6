/*
 * Checks the gate and compressor pages: the name of the side chain's source, the history of gain
 * reduction and the compressor's curve. The first two need a running unit, whose answers and meter
 * values arrive while it runs. The curve is worked out from its properties alone and is compared
 * in pixels.
 */
#include "RunningUnitTest.h"

#include "app/processing/CompressorBackend.h"
#include "app/processing/DynamicsCurves.h"
#include "app/processing/GateBackend.h"
#include "ui/lists/GridSelection.h"
#include "unit/metering/MeteringDriver.h"

namespace {

class cDynamicsTest : public cRunningUnitTest {
protected:
    cDynamicsTest() { Start(); }
};

TEST_F(cDynamicsTest, TheKeyIsNamedWhileItsChannelExists)
{
    cGateBackend Gate(Context(), sPlace::Input(0));
    cCompressorBackend Compressor(Context(), sPlace::Zone(2));
    Run();
    EXPECT_EQ(Gate.sideChainSourceString(), "Self Keyed");
    EXPECT_EQ(Compressor.sideChainSourceString(), "Self Keyed");
    EXPECT_EQ(Compressor.actualRatio(), 3);

    // The second number is the channel, counted from 0, and the third its type: 1 for zones, 0 for
    // inputs. So 4 and 1 give zone 5.
    Gate.gridItemChosen(2, 4, 1);
    Compressor.gridItemChosen(2, 2, 0);
    Run();
    EXPECT_EQ(Gate.sideChainSourceString(), "5: Zone 5");
    EXPECT_EQ(Compressor.sideChainSourceString(), "3: Input 3");
    const std::unique_ptr<QObject> Picker(Gate.createSideChainSelectGrid());
    EXPECT_EQ(Picker->property("title"), "Side Chain Source for Input 1 Gate");

    // The gate listens to the fifth zone, number 4. With four zones left it is gone, and the gate
    // falls back to its own signal.
    ExpectErrorTrace("Side chain of channel 0 can't listen to channel 4");
    Context().mConfiguration.SetZonesConfig(4, {}, {});
    Run();
    EXPECT_EQ(Gate.sideChainSourceString(), "Self Keyed");

    ExpectErrorTrace(
        "ZONE 2: Compressor for SideChainSelectDriver received bad data: Channel Type 0, Channel Number 200");
    // The backend complains at once and shows no name. The second complaint is expected only after
    // that, before the unit runs.
    Compressor.gridItemChosen(2, 200, 0);
    EXPECT_EQ(Compressor.sideChainSourceString(), "");
    ExpectErrorTrace("Side chain of channel 2 can't listen to channel 200");
    Run();
}

TEST_F(cDynamicsTest, TheHistoryFillsFromTheRightWhileItIsWatched)
{
    cGateBackend Gate(Context(), sPlace::Input(1));
    Context().mMeteringRepeater.Switch(true);
    auto &Meter = *qobject_cast<cHistoryMeterDriver *>(Gate.property("meterGateGRDriver").value<QObject *>());
    Meter.setWidth(500);
    Meter.setHeight(250);
    const auto Drawn = [&] { return Meter.path()->painterPath().boundingRect(); };
    // A tenth: 20 dB.
    mUnit->GetAudioCore().GetMeteringDriver().GetMeterData()[7 * 64 + 1] = 0x7FFFFF / 10;
    Run(10);
    EXPECT_TRUE(Drawn().isEmpty());

    // Without a watcher nothing was recorded, although the meter had a signal for ten ticks.
    Meter.AddWatches(1);
    Run(10);
    const QRectF First = Drawn();
    EXPECT_EQ(First.right(), 500);
    EXPECT_GT(First.left(), 450);
    // 20 dB take 200 of the 250 pixels, so the full height is 25 dB and the value is 1 - 20 / 25 =
    // 0.2.
    EXPECT_NEAR(First.height(), 200, 5);
    EXPECT_NEAR(Meter.value(), 0.2, 0.02);

    // The history grows by one pixel a tick, so its left edge moves by 30.
    Tick(30);
    QCoreApplication::processEvents();
    EXPECT_EQ(Drawn().left(), First.left() - 30);
    // More ticks than the 500 pixels have room for: the left edge stops at 0.
    Run(500);
    EXPECT_EQ(Drawn().left(), 0);

    // When the last watcher leaves, the history is dropped and the value returns to 1, which is no
    // reduction.
    Meter.AddWatches(-1);
    Run(10);
    EXPECT_TRUE(Drawn().isEmpty());
    EXPECT_EQ(Meter.value(), 1);
}

TEST(CompressorCurve, BendsAtItsKnee)
{
    // A pixel is a tenth of a dB.
    cCompQmlBackEnd Curve;
    Curve.setSize({660, 660});
    Curve.setProperty("threshold", -10);
    Curve.setProperty("ratio", 24);
    // The graph is 66 dB wide and high, from -46 to 20 dB. A threshold of -10 dB is thus 360
    // pixels from the left and 300 from the top.
    EXPECT_EQ(Curve.thresholdDragPoint(), QPointF(360, 300));
    // From the knee 300 pixels are left to the right edge. Ratio 24 acts as 4 to 1, so the curve
    // climbs 75 of them and ends at 225.
    EXPECT_NEAR(Curve.yPixelCoords()->painterPath().currentPosition().y(), 300 - 300 / 4, 0.01);

    ExpectErrorTrace("setRatio out of bounds 41");
    // The refused ratio must leave the old one in force: the end is still 75 pixels up, and 6 dB
    // of gain lift it by 60 more.
    Curve.setProperty("ratio", 41);
    Curve.setProperty("makeUpGain", 6);
    EXPECT_NEAR(Curve.madeUpCoords()->painterPath().currentPosition().y(), 300 - 300 / 4 - 60, 0.01);

    Curve.setProperty("softKnee", true);
    // A soft knee begins below the threshold, so the handle slides down the diagonal by 139
    // pixels, or 13.9 dB, in both directions.
    EXPECT_NEAR(Curve.thresholdDragPoint().x(), 360 - 139, 1);
    EXPECT_NEAR(Curve.thresholdDragPoint().y(), 300 + 139, 1);

    // In a small graph, too, the ratio's handle lies above the highest threshold.
    Curve.setSize({200, 200});
    Curve.setProperty("softKnee", false);
    Curve.setProperty("threshold", 18);
    EXPECT_NEAR(Curve.ratioLever(), 1, 0.01);
}

} // namespace
