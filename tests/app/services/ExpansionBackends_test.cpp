/*
 * Fits scripted expansion hardware to a unit and checks which devices, sockets and preamps the
 * backends report. The parts are put together before Start(), then RunSeconds() gives the unit
 * time to find them. Patches are made through the channel mapper, and a patch that needs an absent
 * socket makes connectionsStatusGood() false and puts the socket's name into missingSockets().
 */
#include "RunningUnitTest.h"
#include "ScriptedBus.h"

#include "app/services/PortBBackend.h"

using testing::ElementsAre;

namespace {

class cExpansionBackendsTest : public cRunningUnitTest {
protected:
    // Lets the unit tick 51 times for each second, taking the lock anew for every tick, and then
    // runs the program so that the backends hear of the result.
    void RunSeconds(int Seconds)
    {
        for (int i = 0; i < 51 * Seconds; ++i) {
            const cPollLock Lock;
            mUnit->TickEvent();
        }
        Run();
    }

    const std::shared_ptr<cScriptedBus> mBus = cScriptedBus::FitTo(mHardware);
};

TEST_F(cExpansionBackendsTest, StrandsBehindAGableCountFromOneAndOnlyFittedSocketsExist)
{
    mBus->mTether.mPHY = cScriptedLink::MBIT_1000;
    mBus->mTether.Add(cScriptedLink::GableAlpha());
    // The strand sits at port 2 but is listed as Strand 1, because strands are counted by
    // themselves.
    mBus->mTether.Add(cScriptedLink::StrandAlpha({1, 0, 3, 4})).mPort = 2;
    Start(nZemUnitType::ZEM_64_VARROW, 64);
    const cCoilStatusBackend Link("Link", Context(), cCoilStatusBackend::TETHER);
    RunSeconds(6);

    std::vector<std::string> Texts;
    for (const cCoilDeviceStatusBackend &Device : Link.Devices())
        Texts.push_back((Device.mProductType + "/" + Device.mDeviceType).toStdString());
    EXPECT_THAT(Texts, ElementsAre("GableAlpha/", "StrandAlpha/Strand 1 Primary"));
    EXPECT_TRUE(Link.connectionsStatusGood());

    // Sockets count from 0 here. The chosen ones include neighbours with different answers, such
    // as 47 with an input and 48 with nothing; a socket without an input has type 0.
    const struct {
        int mSocket;
        bool mHasInput;
        int mInputType;
        bool mHasOutput;
        bool mIsDigitalOutput;
    } SOCKETS[] = {{15, true, 2, true, false},  {47, true, 2, false, false},  {48, false, 0, false, false},
                   {64, true, 2, false, false}, {72, false, 0, false, false}, {80, true, 1, false, false},
                   {95, false, 0, true, true}};
    for (const auto &Socket : SOCKETS) {
        SCOPED_TRACE(Socket.mSocket);
        EXPECT_EQ(Link.IsInputConnected(Socket.mSocket), Socket.mHasInput);
        EXPECT_EQ(Link.InputType(Socket.mSocket), Socket.mInputType);
        EXPECT_EQ(Link.IsOutputConnected(Socket.mSocket), Socket.mHasOutput);
        EXPECT_EQ(Link.IsDigitalOutput(Socket.mSocket), Socket.mIsDigitalOutput);
    }
}

TEST_F(cExpansionBackendsTest, APatchedSocketThatIsMissingIsNoGoodSign)
{
    mBus->mTether.mPHY = cScriptedLink::MBIT_1000;
    sScriptedExpander &Hub = mBus->mTether.Add(cScriptedLink::StrandHub());
    sScriptedExpander &Beta = mBus->mTether.Add(cScriptedLink::StrandBeta());
    // Beta hangs behind the hub, so the hub stays while Beta comes and goes.
    Beta.mWay = &Hub;
    Start(nZemUnitType::ZEM_64_VARROW, 64);
    const cCoilStatusBackend Link("Link", Context(), cCoilStatusBackend::TETHER);
    // Plugs Beta in or out, waits until the unit has noticed, checks that socket 0 came or went
    // with it, and returns the overall verdict.
    const auto Plug = [&](bool IsPlugged) {
        Beta.mIsPlugged = IsPlugged;
        Beta.Restart();
        RunSeconds(6);
        EXPECT_EQ(Link.IsInputConnected(0), IsPlugged);
        EXPECT_EQ(Link.IsOutputConnected(0), IsPlugged);
        return Link.connectionsStatusGood();
    };
    // Both points get tether input 0 as their source, which is named "Tether Input 1" because
    // names count from one. In the second case the destination is a tether socket too, so both
    // ends are missing.
    const std::pair<sPatchPoint, const char *> POINTS[] = {
        {{cChannelMapperBase::eInputChannel, 3}, "Tether Input 1"},
        {{cChannelMapperBase::eTetherOutput, 2}, "Tether Input 1, Tether Output 3"},
    };
    for (const auto &[Point, Missing] : POINTS) {
        EXPECT_TRUE(Plug(true));
        // Without a patch, a missing socket is no fault.
        EXPECT_TRUE(Plug(false));
        Context().mChannelMapper.SetSourceForPatch(Point, {eAudioSourceType::eTetherInput, 0});
        EXPECT_FALSE(Plug(false));
        EXPECT_EQ(Link.missingSockets().toStdString(), Missing);
        EXPECT_TRUE(Plug(true));
        // Takes the patch away again, so that the next point starts without one.
        Context().mChannelMapper.SetSourceForPatch(Point, {});
    }

    EXPECT_TRUE(Plug(false));
    // Leaves zones 0 and 1, the second with two ways. Tether output 2 is missing throughout the
    // cases below, but that only matters if the source exists. Zone 2 is gone, so its patch
    // carries nothing. A way has its zone in the high byte: 0x101 is way 1 of zone 1, and 0x102
    // would be a third way there.
    Context().mConfiguration.SetZonesConfig(2, {}, {0, 2});
    Run();
    const struct {
        const char *mText;
        sAudioSource mSource;
        bool mIsGood;
    } CASES[] = {
        {"a zone", {eAudioSourceType::eZone, 1}, false},
        {"a zone that was removed", {eAudioSourceType::eZone, 2}, true},
        {"its insert", {eAudioSourceType::eZoneInsertSend, 2}, true},
        {"a way", {eAudioSourceType::eXOverWay, 0x101}, false},
        {"a way that was removed", {eAudioSourceType::eXOverWay, 0x102}, true},
    };
    for (const auto &[Text, Source, IsGood] : CASES) {
        Context().mChannelMapper.SetSourceForPatch(cChannelMapperBase::eTetherOutput, 2, Source);
        EXPECT_EQ(Link.connectionsStatusGood(), IsGood) << Text;
    }
}

TEST_F(cExpansionBackendsTest, ACardBringsItsChannelsAndTheirPreamps)
{
    mBus->mSlot.mCardId = 0x24;
    mBus->mSlot.DanteSays(2, {0x02, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    Start();
    const cPortBBackend Port(Context());
    const cChannelStatusBackend &Status = Context().mChannelStatus;
    const auto Input = [](UWORD Number) { return sAudioSource{eAudioSourceType::eIOPortInput, Number}; };
    // The unit has not had time to find the card, so not even its first input is present.
    EXPECT_FALSE(Status.AudioSourcePresent(Input(0)));
    // The remainder spreads these five inputs over five different channels: 7, 0, 1, 2 and 3.
    for (const UWORD Number : {63, 64, 65, 66, 67})
        Context().mChannelMapper.SetSourceForPatch(cChannelMapperBase::eInputChannel, Number % 8, Input(Number));

    RunSeconds(1);
    // The card brings inputs 0 to 63, so 63 is fine and 64 to 67 are missing. Three are named,
    // counted from one, and the fourth is only added as a number.
    EXPECT_EQ(Port.missingSockets().toStdString(),
              "I/O Port Input 65, I/O Port Input 66, I/O Port Input 67 and 1 more");
    EXPECT_TRUE(Status.AudioSourcePresent(Input(63)));
    EXPECT_FALSE(Status.AudioSourcePresent(Input(64)));
    EXPECT_EQ(Status.MicPreOf(Input(0)), "");
    EXPECT_EQ(Status.MicPreOf(Input(1)), "Port B Analogue Input, Number 02");
}

} // namespace
