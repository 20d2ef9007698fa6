/*
 * Checks that a block's backend stays tied to the right objects of the unit while pairs, zones and
 * crossover ways are rearranged. A test changes the configuration, lets the unit run, sets a value
 * through a backend and then reads the unit's object by its name through a separate hub. The
 * meters are checked by their ids, which depend on where a way's mix lies.
 */
#include "RunningUnitTest.h"

#include "app/processing/DelayBackend.h"
#include "model/protocol/Limiter.h"

namespace {

// A block with nothing but meters. As Q_OBJECT stands in a source file, the moc file has to be
// included at the end.
class cMeteredBlock : public cBlockBackend {
    Q_OBJECT
    BLOCK_METERS(left, right, nMetering::MIX_POST_LIMITER)

public:
    cMeteredBlock(cPageContext &Context, sPlace Place) : cBlockBackend(Context, nLimiter::BLOCKS[Place], Place) { }
};

class cResettableDelay : public cDelayBackend {
public:
    using cDelayBackend::cDelayBackend;
    // Opens the hub's reset to the tests.
    void Reset() { mHub.Reset(); }
};

class cBlockBackendTest : public cRunningUnitTest {
protected:
    cBlockBackendTest() { Start(); }

    void SetZones(int Zones, const QList<bool> &Pairs, const QList<int> &Ways)
    {
        Context().mConfiguration.SetZonesConfig(Zones, Pairs, Ways);
        Run();
    }

    /// What the unit's object holds.
    static int DelayOf(const std::string &Object)
    {
        // A fresh hub has no value of its own from the backend, so what it shows after Run came
        // from the unit.
        cParamHub Hub("Test", Object, 3);
        const auto *Driver = Hub.CCDriverForParam(0x1000, 0, 0xFFFF);
        Run();
        return Driver->networkValue();
    }

    static void Set(const cDelayBackend &Delay, int Samples)
    {
        Delay.valueDriver->setNetworkValue(Samples);
        Run();
    }
};

TEST_F(cBlockBackendTest, FollowsAPairOfInputs)
{
    cResettableDelay Left(Context(), sPlace::Input(2));
    const cDelayBackend Right(Context(), sPlace::Input(3));
    Run();
    // The second pair is inputs 2 and 3, which the unit names 03 and 04. While they are paired,
    // the left one's 500 reaches channel 04 and the right one's 1 does not.
    Context().mConfiguration.SetInputsStereoConfig({false, true});
    Run();
    Set(Left, 500);
    Set(Right, 1);
    EXPECT_EQ(DelayOf("Delay, Input Channel 04"), 500);

    Left.Reset();
    EXPECT_EQ(DelayOf("Delay, Input Channel 04"), 0);
    EXPECT_EQ(Left.valueDriver->networkValue(), 0);

    Context().mConfiguration.SetInputsStereoConfig({});
    Run();
    EXPECT_EQ(Right.valueDriver->networkValue(), 0);
    // Apart again, the right input has its own delay back: 70 reaches channel 04 and leaves
    // channel 03 at 0.
    Set(Right, 70);
    EXPECT_EQ(DelayOf("Delay, Input Channel 03"), 0);
    EXPECT_EQ(DelayOf("Delay, Input Channel 04"), 70);
}

TEST_F(cBlockBackendTest, FollowsZonesAndWays)
{
    const cDelayBackend First(Context(), sPlace::Zone(0));
    const cDelayBackend Last(Context(), sPlace::Zone(15));
    cResettableDelay Way(Context(), sPlace::Way(0, 2));
    Run();
    // Zone 0 gets three ways, and as the left one of a pair it passes them on to zone 1. Way 2 of
    // zone 0 is therefore also found as way 03 of zone 02.
    SetZones(4, {true}, {3});
    Set(First, 10);
    Set(Way, 30);
    EXPECT_EQ(DelayOf("Mix Delay, Zone 02"), 10);
    EXPECT_EQ(DelayOf("Mix Delay, XOver Zone 02 Way 03 - 03"), 30);

    // The number of ways is part of the object's name, so a fourth way moves the backend from "03
    // - 03" to "03 - 04".
    SetZones(4, {true}, {4});
    Set(Way, 40);
    EXPECT_EQ(DelayOf("Mix Delay, XOver Zone 01 Way 03 - 04"), 40);
    Way.Reset();
    EXPECT_EQ(DelayOf("Mix Delay, XOver Zone 02 Way 03 - 04"), 0);

    SetZones(16, {}, {});
    // No zone has ways any more, so this reset is called on a backend whose way is gone.
    Way.Reset();
    Set(Last, 16);
    EXPECT_EQ(DelayOf("Mix Delay, Zone 16"), 16);
}

TEST_F(cBlockBackendTest, TheMetersOfAWayMoveWithItsMix)
{
    const cMeteredBlock Limiter(Context(), sPlace::Way(2, 1));
    Run();
    EXPECT_EQ(Limiter.left(), nullptr);

    SetZones(4, {}, {2, 0, 3});
    // The mixes of the ways follow those of the zones: 4 zones, 2 ways of zone 0 and 1 way before
    // this one make mix 7.
    EXPECT_EQ(Limiter.left()->GetId(), 0x1408 + 4 + 2 + 1);
    EXPECT_EQ(Limiter.right(), nullptr);
    int Zone = 0;
    int Way = 0;
    EXPECT_TRUE(Context().mConfiguration.isZoneXOverWay(7, &Zone, &Way));
    EXPECT_EQ(std::pair(Zone, Way), std::pair(2, 1));
    // Mix 3 is the last zone. The five ways take mixes 4 to 8, so 9 belongs to none.
    EXPECT_FALSE(Context().mConfiguration.isZoneXOverWay(3));
    EXPECT_FALSE(Context().mConfiguration.isZoneXOverWay(9));

    SetZones(4, {false, true}, {0, 0, 3});
    EXPECT_EQ(Limiter.left()->GetId(), 0x1408 + 4 + 1);
    // Zones 2 and 3 are a pair with three ways each. The left ones take mixes 4 to 6, the right
    // ones 7 to 9, so the second ways are 5 and 8.
    EXPECT_EQ(Limiter.right()->GetId(), 0x1408 + 4 + 3 + 1);

    // Other ways alone close what may show them.
    int Closings = 0;
    QObject::connect(&mMainView, &cMainView::CloseAllPopups, &Limiter, [&] { ++Closings; });
    SetZones(4, {false, true}, {});
    EXPECT_EQ(Closings, 1);
    EXPECT_EQ(Limiter.left(), nullptr);
}

} // namespace

#include "BlockBackend_test.moc"
