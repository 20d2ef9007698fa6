/*
 * Checks that meter values are fetched from the unit in blocks, and only for as long as somebody
 * watches a meter in them. A hub's driver counts its watches, the repeater turns them into
 * subscriptions to blocks of the metering source, and the recording object shows which blocks have
 * a subscriber. A block lingers for a while after its last watch, so that a change of page does
 * not drop and fetch it again.
 */
#include "MessagingCoreTest.h"
#include "OtherUnits.h"

#include "app/context/PageMeteringRepeater.h"
#include "app/hub/ParamHub.h"

#include <QCoreApplication>

using namespace nMetering;
using testing::IsEmpty;

namespace {

class cPageMetersTest : public cMessagingCoreTest {
protected:
    cPageMetersTest() { mRepeater.Switch(true); }

    // Events are handled before the ticks, to pass on what the test has just asked for, and after
    // them, to deliver what the ticks have brought.
    static void Run(int Ticks = 2)
    {
        QCoreApplication::processEvents();
        Tick(Ticks);
        QCoreApplication::processEvents();
    }

    /// The numbers of the blocks that are taken from the unit.
    std::vector<int> Blocks()
    {
        std::vector<int> Taken;
        for (int Block = 0; Block < nMeteringSources::OBJECT.mParameters; ++Block) {
            if (mSources.GetNumberOfInformListItems(UWORD(PARAMETER_BASE + Block)) > 0)
                Taken.push_back(Block);
        }
        return Taken;
    }

    cRecordingObject mMixer{"Mixer", nMixer::OBJECT.mParameters};
    cRecordingObject mSources{nMeteringSources::OBJECT.mName, nMeteringSources::OBJECT.mParameters};
    cPageMeteringRepeater mRepeater{{.mNumberOfInputs = 16, .mNumberOfMixes = 16}};
    // Members are built in this order: the hub needs the repeater's name, and the repeater the
    // unit's objects.
    cParamHub mHub{"Meters", mRepeater.GetName(), nMetering::OBJECT.mParameters};
};

TEST_F(cPageMetersTest, AreTakenFromTheUnitWhileTheyAreWatched)
{
    const struct {
        sMeterParameter mMeter;
        std::vector<int> mBlocks;
    } CASES[] = {
        {INPUT_POST_TRIM[0], {1}},         {INPUT_POST_FADER[15], {1}},      {INPUT_COMPRESSOR_REDUCTION[3], {2}},
        {MIX_POST_EXTERNAL_INPUT[0], {3}}, {MIX_LIMITER_REDUCTION[15], {3}}, {SIGNAL_GENERATOR[7], {7}},
        {ANALYSER_RIGHT[30], {7}},         {ECHO_CANCELLER[47], {8}},        {HIGHEST, {1, 2, 3}},
    };
    for (const auto &[Meter, Expected] : CASES) {
        SCOPED_TRACE(Meter.mId);
        cParamHubMeterDriver &Driver = *mHub.Driver(Meter);
        Run();
        // A driver alone takes nothing from the unit. It needs a watch.
        EXPECT_THAT(Blocks(), IsEmpty());
        Driver.AddWatches(2);
        Run();
        EXPECT_EQ(Blocks(), Expected);
        Driver.AddWatches(-1);
        // One of the two watches is left, so the block stays even after twice the time for
        // lingering.
        Run(2 * cPageMeteringRepeater::LINGERING_TICKS);
        EXPECT_EQ(Blocks(), Expected);

        // As during a restore.
        mRepeater.Switch(false);
        Run();
        EXPECT_THAT(Blocks(), IsEmpty());
        // The watch was kept while the repeater was off, so the block comes back without a new
        // one.
        mRepeater.Switch(true);
        Run();
        EXPECT_EQ(Blocks(), Expected);

        Driver.AddWatches(-1);
        Run();
        EXPECT_EQ(Blocks(), Expected) << "the next page may show it again";
        Run(cPageMeteringRepeater::LINGERING_TICKS);
        EXPECT_THAT(Blocks(), IsEmpty());
    }
}

TEST_F(cPageMetersTest, BeginAnewWhenTheyAreSeenAgain)
{
    const auto Measure = [this](SWORD Level) {
        // Fills the block with one level for all its values, so it does not matter where the meter
        // watched here lies in it.
        const std::vector<SWORD> Block(std::size_t(16 * 5), Level);
        for (int Reading = 0; Reading < 5; ++Reading) {
            mSources.Send(mRepeater, MethodOfBlock(nMeteringSources::INPUT_BLOCK_1), std::span<const SWORD>(Block));
            Run(1);
        }
    };
    cParamHubMeterDriver &Driver = *mHub.Driver(INPUT_POST_TRIM[2]);
    Driver.AddWatches(1);
    Run();
    Measure(0);
    EXPECT_EQ(Driver.value(), 1);

    Driver.AddWatches(-1);
    // Long enough for the block to be dropped, so that the next watch is a new start.
    Run(2 * cPageMeteringRepeater::LINGERING_TICKS);
    Driver.AddWatches(1);
    // The old reading is gone as soon as the watch is added, before the unit has sent anything.
    EXPECT_EQ(Driver.value(), 0);
    Run();
    Measure(GAIN_OFF);
    EXPECT_EQ(Driver.value(), 0) << "an old level must not fall once more";
}

TEST_F(cMessagingCoreTest, MetersOfAUnitThatHasGoneDoNotCallItAgain)
{
    cOtherUnits Units;
    Units.Add("Rack", {nMixer::OBJECT.mName, nMeteringSources::OBJECT.mName});
    cPageMeteringRepeater Repeater{{.mPathPrefix = "Rack/", .mNumberOfInputs = 16, .mNumberOfMixes = 16}};
    cParamHub Hub{"Meters", Repeater.GetName(), nMetering::OBJECT.mParameters};
    Repeater.Switch(true);
    const auto Watch = [&Hub](sMeterParameter Meter) {
        Hub.Driver(Meter)->AddWatches(1);
        // Several rounds, so that a further attempt to connect would have time to show in the
        // count.
        for (int Round = 0; Round < 5; ++Round) {
            QCoreApplication::processEvents();
            Tick(2);
        }
    };
    Watch(INPUT_POST_TRIM[0]);
    EXPECT_EQ(Units.mConnectionAttempts, 1);
    Units.Lose("Rack");
    // Another meter gives the repeater a new reason to call the lost unit. The count must stay at
    // the one attempt made before.
    Watch(MIX_POST_FADER[0]);
    EXPECT_EQ(Units.mConnectionAttempts, 1);
}

} // namespace
