/*
 * Checks that automatic mic mixers and echo canceller channels stay consistent when this program,
 * another program and presets change them. The backends in mChannels are this program, and mOther
 * sends messages under a handle of its own as the other. Settle lets both sides take in what has
 * been sent, and SendAtOnce leaves that out, so that two changes can cross. Results are read as
 * patches through SourceOf, and from the backends as the user sees them.
 */
#include "RunningUnitTest.h"

#include "app/channels/ChannelBackends.h"
#include "model/protocol/Scenes.h"

namespace {

/// A Zem-32, and the channels of a program on it.
class cMicMixersAndEchoTest : public cRunningUnitTest {
protected:
    using enum cChannelMapperBase::ePatchType;
    using enum eAudioSourceType;

    cMicMixersAndEchoTest()
    {
        Start(nZemUnitType::ZEM_32_TINDLE, 32, 12);
        // The numbers have to be in place before the backends are built. These need the context of
        // a started unit, which is why mChannels is optional and filled here.
        mConnectedUnit.mNumberOfAECChannels = mConnectedUnit.mNumberOfExpanderReturns = 12;
        mChannels.emplace(Context());
        Settle();
    }

    static void Settle()
    {
        Run();
        Run();
    }
    /// As another program would.
    template <class... tValues>
    void Send(const std::string &Object, UWORD Method, const tValues &...Values)
    {
        SendAtOnce(Object, Method, Values...);
        Settle();
    }
    template <class... tValues>
    void SendAtOnce(const std::string &Object, UWORD Method, const tValues &...Values)
    {
        cZuNetMessage Message;
        Message.SetValues(Values...);
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = mOther.Find(Object);
        Message.mSource = mOther.GetHandle();
        Message.mMethod = Method;
        SyscallSendMessage(Message);
    }

    cInputChannelBackend &Input(int Number) { return *mChannels->mInputs.itemAt(Number); }
    cAMMManagerBackend &Mixers() { return mChannels->mMicMixers; }
    cAMMBackend &AMM(int Index) { return *static_cast<cAMMBackend *>(Mixers().ammList()[Index]); }
    cAECChannelBackend &AEC(int Number) { return *mChannels->mEchoCanceller.Channel(Number); }
    // Grid 0 chooses the microphone of a channel, grid 1 its far end, and grid 2 another channel
    // that joins it in a group.
    void Choose(int Number, int GridType, int Chosen)
    {
        AEC(Number).gridItemChosen(GridType, Chosen, -1);
        Settle();
    }
    sAudioSource SourceOf(cChannelMapperBase::ePatchType Type, int Index)
    {
        Settle();
        return Context().mChannelMapper.SourceOf({Type, Index});
    }

    cRecordingObject mOther{"Other Program"};
    std::optional<sChannelBackends> mChannels;
};

TEST_F(cMicMixersAndEchoTest, InputsAreInOneMixerUntilTheyArePaired)
{
    Send("Automatic Mic Mixer", 0x1041, UBYTE(2));
    AMM(1).gridItemsChanged(0, {8, 2, 4}, {true, true, true});
    // Input 4 is in the other mixer already and stays there, so this one gets nine members, 10 to
    // 18.
    AMM(0).gridItemsChanged(0, {4, 10, 11, 12, 13, 14, 15, 16, 17, 18}, QVector<bool>(10, true).toList());
    Settle();
    EXPECT_EQ(Mixers().ammPresence(4), 1);
    EXPECT_EQ(AMM(1).inputBackends(),
              (QList{Input(2).ammInputBackend(), Input(4).ammInputBackend(), Input(8).ammInputBackend()}));
    // A single mixer has no place for the second one's members. Four would have 8 of the 32 slots
    // each, which fits the outcome: nine members are too many, but 10 and 18, left after the next
    // change, are not.
    EXPECT_TRUE(Mixers().changeToNumberOfAMMsIsDestructive(1));
    EXPECT_TRUE(Mixers().changeToNumberOfAMMsIsDestructive(4));
    AMM(0).gridItemsChanged(0, {11, 12, 13, 14, 15, 16, 17}, {});
    EXPECT_FALSE(Mixers().changeToNumberOfAMMsIsDestructive(4));

    auto &Third = *static_cast<cAMMInputBackend *>(Input(2).ammInputBackend());
    int Changes = 0;
    QObject::connect(&Third, &cAMMInputBackend::bypassedChanged, [&] { ++Changes; });
    EXPECT_FALSE(Third.bypassed());
    Send("Automatic Mic Mixer", 0x1154, true);
    EXPECT_TRUE(Third.bypassed());
    EXPECT_EQ(Changes, 1);

    Context().mConfiguration.SetInputsStereoConfig({false, true});
    Settle();
    EXPECT_EQ(Third.ammPresence(), -1);
    EXPECT_EQ(AMM(1).inputBackends().size(), 2);
}

TEST_F(cMicMixersAndEchoTest, TwoWhoChooseMembersAtOnceGetBoth)
{
    Send("Automatic Mic Mixer", 0x1041, UBYTE(2));
    AMM(0).gridItemsChanged(0, {3, 4}, {true, true});
    Settle();
    // Another one takes 3 out, and puts 1 and 20 in.
    std::array<UBYTE, 32> Slots;
    // With two mixers, slots 0 to 15 are the first one's and the rest the second one's, so input
    // 20 in slot 16 goes to AMM(1).
    Slots.fill(nAutoMicMixer::EMPTY_SLOT);
    Slots[0] = 1;
    Slots[1] = 4;
    Slots[16] = 20;
    SendAtOnce("Automatic Mic Mixer", nAutoMicMixer::SLOTS.mId, std::span<const UBYTE>(Slots));
    // Chosen before the other program's message has been handled, and still based on 3 and 4. Both
    // changes must count as differences: one takes out 3 and adds 1, the other takes out 4 and
    // adds 5, which leaves 1 and 5.
    AMM(0).gridItemsChanged(0, {4, 5}, {false, true});
    Settle();
    Settle();
    const QList<QObject *> First = {Input(1).ammInputBackend(), Input(5).ammInputBackend()};
    EXPECT_EQ(AMM(0).inputBackends(), First);
    EXPECT_EQ(AMM(1).inputBackends(), QList<QObject *>{Input(20).ammInputBackend()});
}

TEST_F(cMicMixersAndEchoTest, AFarEndKeepsAReturnThatWorksWhileMembersComeAndGo)
{
    Choose(2, 0, 4);
    EXPECT_EQ(SourceOf(eExpansionModuleInput, 9), (sAudioSource{eInputInsertASend, 4}));
    // The numbers here fit four canceller outputs to a channel: 2 * 4 = 8 returns the microphone
    // of channel 2, and 2 * 4 + 2 = 10 is its far end's return below.
    EXPECT_EQ(SourceOf(eInputInsertReturn1, 4), (sAudioSource{eEchoCanceller, 8}));
    EXPECT_EQ(Input(4).aecChannelInsertA(), &AEC(2));
    EXPECT_TRUE(Input(4).insertA()->ReturnAssigned() && !Input(4).insertA()->bypassDriver->value());

    Context().mChannelMapper.SetSourceForPatch({eLocalOutput, 3}, {eInputInsertBSend, 8});
    // An empty text means that there is nothing to confirm. Input 8 has its insert B in use, while
    // its insert A is free.
    EXPECT_NE(AEC(2).shouldConfirmGridItemChosen(1, 8, -1), "") << "a device is in its insert";
    EXPECT_EQ(AEC(2).shouldConfirmGridItemChosen(0, 8, -1), "");
    EXPECT_EQ(AEC(2).shouldConfirmGridItemChosen(0, 4, 4), "") << "the present one";
    Send("Expander Return Mixer", nExpanderReturnMixer::SENDS.mOn[2][6].mId, true);
    EXPECT_THAT(AEC(2).shouldConfirmGridItemChosen(0, 8, -1).toStdString(), testing::HasSubstr("into zones: 7."))
        << "the next microphone would be heard where the last one was";
    Choose(2, 1, 8);
    EXPECT_EQ(SourceOf(eLocalOutput, 3), sAudioSource());
    Choose(2, 2, 5);
    EXPECT_EQ(AEC(5).multiMicAECs(), (QList{2, 5}));
    AEC(5).unassignNearFar();
    EXPECT_EQ(SourceOf(eInputInsertReturn2, 8), (sAudioSource{eEchoCanceller, 10}));

    // Channel 0 joins the group and takes over the return of the far end, which then comes from
    // output 2 instead of 10.
    Choose(2, 2, 0);
    Choose(2, 1, 9);
    EXPECT_EQ(SourceOf(eInputInsertReturn2, 8), sAudioSource());
    EXPECT_EQ(SourceOf(eInputInsertReturn2, 9), (sAudioSource{eEchoCanceller, 2}));
    EXPECT_EQ(Input(9).aecChannelInsertB(), &AEC(0));
    EXPECT_NE(AEC(2).shouldConfirmGridItemChosen(1, -1, 9), "");

    AEC(0).unassignAllMultiMic();
    EXPECT_EQ(SourceOf(eInputInsertReturn2, 9), sAudioSource());
    EXPECT_TRUE(AEC(0).IsUnassigned() && AEC(2).IsUnassigned());
}

TEST_F(cMicMixersAndEchoTest, AChannelThatWasTakenWhileTheUnitWasSilentBringsNobodyAnotherMicrophone)
{
    std::vector<UBYTE> Points(std::size_t(Context().mChannelMapper.NumberOfPatchPoints(eExpansionModuleInput) *
                                          cChannelMapperBase::BYTES_PER_SOURCE));
    WriteFields(sAudioSource{eInputInsertASend, 7}, Points.data(), Points.size(),
                std::size_t(nEchoCanceller::NearEndPoint(0) * cChannelMapperBase::BYTES_PER_SOURCE));
    SendAtOnce("Channel Mapper", cChannelMapperBase::MethodOf(eExpansionModuleInput), std::span(std::as_const(Points)));
    // Choose follows without a Run, so the message that gives channel 0 to input 7 has not been
    // handled when input 4 is picked. Input 4 must end up without a return, or it would carry the
    // microphone of input 7.
    mConnectedUnit.mIsSilent = true;
    Choose(0, 0, 4);
    EXPECT_EQ(SourceOf(eInputInsertReturn1, 4), sAudioSource());
    EXPECT_EQ(AEC(0).nearEndInputChannel(), &Input(7));
}

TEST_F(cMicMixersAndEchoTest, APresetChangesMembersWarningsAndSettings)
{
    Choose(2, 1, 8);
    Choose(2, 2, 5);
    Choose(5, 0, 4);
    Input(4).gateBackend()->bypassDriver->setValue(false);
    AEC(5).nlpLevelDriver()->setNetworkValue(9);
    Settle();
    // The microphone is that of channel 5, but the warning belongs to channel 2, the first of the
    // group. Input 4 is called channel 5 there, as the user counts from 1.
    EXPECT_EQ(AEC(2).warning(), "Input channel 5 Gate should be disabled");
    EXPECT_FALSE(AEC(5).hasWarning());
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(3));

    AEC(5).unassignNearFar();
    AEC(5).nlpLevelDriver()->setNetworkValue(1);
    Settle();
    EXPECT_FALSE(AEC(2).hasWarning() || AEC(2).isMultiMic());
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(3));
    EXPECT_EQ(AEC(2).multiMicAECs(), (QList{2, 5}));
    EXPECT_TRUE(AEC(2).hasWarning());
    EXPECT_EQ(AEC(5).nlpLevelDriver()->networkValue(), 9);
}

} // namespace
