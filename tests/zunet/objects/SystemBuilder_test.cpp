/*
 * Checks how the system builder turns queued link commands into subscriptions between objects,
 * here and on other units. A test adds commands, Deliver() or Tick() lets the builder work through
 * them, and the results show in three places: the subscriber counts of local objects, the messages
 * that mUnits received, and mFailed, which the failure callbacks fill. Whether a command has a
 * callback matters: with one, a missing object fails the link at once, and without one the link
 * waits for it. Commands are made in the order they were added, so a waiting link holds up those
 * behind it.
 */
#include "MessagingCoreTest.h"
#include "OtherUnits.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr UWORD VALUE = PARAMETER_BASE;

/// Keeps one value, tells it to new subscribers and passes changes on.
class cValueObject : public cRecordingObject {
public:
    using cRecordingObject::cRecordingObject;

    // The new value is stored and passed on before it is recorded. An object linked to another one
    // therefore forwards whatever reaches it, which several tests use to tell in which order
    // things happened.
    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == VALUE) {
            mValue = Message.GetDataBufferUBYTE(0);
            InformOtherObjects(Message);
        }
        cRecordingObject::EntrypointMessage(Message);
    }

    // This answers a subscriber that wants to be synced. It sends the value held at that moment, 7
    // if none has arrived yet.
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD) override
    {
        SendValues(ConnectionId, Handle, DestinationMethod, mValue);
    }

    UBYTE mValue = 7;
};

class cSystemBuilderTest : public cMessagingCoreTest {
protected:
    // Five seconds in 250 ticks makes 20 ms for each tick.
    static constexpr int TICKS_OF_FIVE_SECONDS = 250;

    // The callback notes the source path, so mFailed shows which links failed and in which order.
    sParameterLinkingCommand Command(const std::string &Source, const std::string &Destination, UWORD DestParam = VALUE)
    {
        return {.mSourceParam = VALUE,
                .mDestParam = DestParam,
                .mSourcePath = Source,
                .mDestinationPath = Destination,
                .mLinkFailedCallback = [this](const sParameterLinkingCommand &Failed) {
                    mFailed.push_back(Failed.mSourcePath);
                }};
    }

    /// Without a callback a link waits for its objects.
    sParameterLinkingCommand Patient(const std::string &Source, const std::string &Destination)
    {
        sParameterLinkingCommand Link = Command(Source, Destination);
        Link.mLinkFailedCallback = {};
        return Link;
    }

    /// The subscriptions that other units got: unit, object there, subscriber here, whether it wants to be synced.
    std::vector<std::vector<int>> Subscriptions() const
    {
        std::vector<std::vector<int>> Got;
        for (const cZuNetMessage &Message : mUnits.mMessages) {
            // The units also get plain values, which are skipped here. In the payload the
            // subscriber's handle takes bytes 2 and 3, and the sync flag is byte 9.
            if (Message.mMethod == M_OBJECT_ADD_TO_INFORM_LIST)
                Got.push_back({Message.mConnectionId, Message.mDestination, Message.GetDataBufferUWORD(2),
                               Message.GetDataBufferUBYTE(9)});
        }
        return Got;
    }

    std::vector<std::string> mFailed;
    cOtherUnits mUnits;
    cValueObject mFader{"Fader"};
    cValueObject mMotor{"Motor"};
    cRecordingObject mHand{"Hand"};
};

TEST_F(cSystemBuilderTest, ABidirectionalLinkSyncsOneWayAndFollowsBothWays)
{
    sParameterLinkingCommand Wanted = Command("Fader", "Motor");
    Wanted.mSync = true;
    // The second argument asks for the opposite direction too. Only the direction written in the
    // command is synced: Motor gets Fader's 7 and Fader gets nothing.
    gSystemBuilder->AddLinkCommandToList(Wanted, true);
    EXPECT_TRUE(gSystemBuilder->IsBusy());
    Deliver();
    EXPECT_FALSE(gSystemBuilder->IsBusy());
    EXPECT_THAT(mMotor.Received(VALUE), ElementsAre(ElementsAre(7)));
    EXPECT_THAT(mFader.Received(VALUE), IsEmpty());

    mHand.Send(mFader, VALUE, UBYTE(1));
    Deliver();
    mHand.Send(mMotor, VALUE, UBYTE(2));
    Deliver();
    // Each value arrives once on either side, although both objects pass on what they receive; a
    // change doesn't circle between them.
    EXPECT_THAT(mMotor.Received(VALUE), ElementsAre(ElementsAre(7), ElementsAre(1), ElementsAre(2)));
    EXPECT_THAT(mFader.Received(VALUE), ElementsAre(ElementsAre(1), ElementsAre(2)));

    Wanted.mRemove = true;
    // An unlink with the same flag has to take away both subscriptions, one on each object.
    Link(Wanted, true);
    EXPECT_EQ(0, mFader.GetNumberOfInformListItems(VALUE));
    EXPECT_EQ(0, mMotor.GetNumberOfInformListItems(VALUE));
}

TEST_F(cSystemBuilderTest, WhatALinkSyncsArrivesBeforeTheNextLinkIsMade)
{
    sParameterLinkingCommand Synced = Command("Fader", "Motor");
    Synced.mSync = true;
    gSystemBuilder->AddLinkCommandToList(Synced);
    Link(Command("Motor", "Hand"));
    EXPECT_THAT(mMotor.Received(VALUE), ElementsAre(ElementsAre(7)));
    // Motor passes values on, so if the 7 arrived after the second link was made, Hand would have
    // got it too.
    EXPECT_THAT(mHand.Received(VALUE), IsEmpty());
}

TEST_F(cSystemBuilderTest, ALinkDoesNotOvertakeWhatWasSentBeforeItWasAskedFor)
{
    sParameterLinkingCommand Synced = Patient("Fader", "Motor");
    Synced.mSync = Synced.mOnlyListens = true;
    gSystemBuilder->AddLinkCommandToList(Synced);
    // The builder already has work when this value is sent, and the second link is added after it.
    // If that link were made first, Hand would be synced with 7 and then get the 1 as a second
    // value.
    mHand.Send(mFader, VALUE, UBYTE(1));
    Synced.mDestinationPath = "Hand";
    Link(Synced);
    EXPECT_THAT(mHand.Received(VALUE), ElementsAre(ElementsAre(1)));
}

TEST_F(cSystemBuilderTest, ObjectsOfOtherUnitsAreAskedForTogetherAndLinkedInOrder)
{
    const UWORD Rack = mUnits.Add("Rack", {"Mixer", "Meter"});
    const UWORD Stage = mUnits.Add("Stage", {"Preamp"});
    sParameterLinkingCommand FromMixer = Command("Rack/Mixer", "Fader");
    FromMixer.mSync = true;
    gSystemBuilder->AddLinkCommandToList(FromMixer, true);
    gSystemBuilder->AddLinkCommandToList(Command("Stage/Preamp", "Fader"));
    gSystemBuilder->AddLinkCommandToList(Command("Rack/Meter", "Motor"));
    gSystemBuilder->AddLinkCommandToList(Command("Rack/Mixer", "Motor"));
    Deliver();

    // The commands name Mixer, Preamp, Meter and Mixer again. The lookups are grouped by unit and
    // ask for Mixer only once.
    EXPECT_THAT(mUnits.mLookUps, ElementsAre("Rack/Mixer", "Rack/Meter", "Stage/Preamp"));
    // The subscriptions keep the order of the commands, not that of the lookups. Only the first
    // one carries the sync flag.
    EXPECT_THAT(Subscriptions(),
                ElementsAre(ElementsAre(Rack, 1, mFader.GetHandle(), 1), ElementsAre(Stage, 1, mFader.GetHandle(), 0),
                            ElementsAre(Rack, 2, mMotor.GetHandle(), 0), ElementsAre(Rack, 1, mMotor.GetHandle(), 0)));
    // The other direction of the first link.
    mHand.Send(mFader, VALUE, UBYTE(1));
    Deliver();
    EXPECT_EQ(VALUE, mUnits.mMessages.back().mMethod);
    EXPECT_EQ(1, mUnits.mMessages.back().mDestination);
}

TEST_F(cSystemBuilderTest, AMissingObjectIsSoughtOnEveryTickUntilItComes)
{
    mUnits.Add("Rack", {});
    gSystemBuilder->AddLinkCommandToList(Patient("Lamp", "Motor"));
    gSystemBuilder->AddLinkCommandToList(Command("Fader", "Motor"));
    // One tick short of the time limit, the first link is still waiting.
    Tick(TICKS_OF_FIVE_SECONDS - 1);
    EXPECT_EQ(0, mFader.GetNumberOfInformListItems(VALUE)) << "The second link waits for the first";
    cValueObject Lamp("Lamp");
    // This is the 250th tick, the last one that counts. Lamp is found on it before the link would
    // be given up, and the link behind it follows in the same tick.
    Tick();
    EXPECT_FALSE(gSystemBuilder->IsBusy());
    EXPECT_EQ(1, Lamp.GetNumberOfInformListItems(VALUE));
    EXPECT_EQ(1, mFader.GetNumberOfInformListItems(VALUE));
    EXPECT_THAT(mFailed, IsEmpty());
}

TEST_F(cSystemBuilderTest, ALaterLinkGoesToTheObjectThatIsThereThen)
{
    const UWORD Rack = mUnits.Add("Rack", {"Mixer"});
    gSystemBuilder->AddLinkCommandToList(Command("Rack/Mixer", "Motor"));
    // This waiting link keeps the builder busy, so all the commands here belong to one run.
    gSystemBuilder->AddLinkCommandToList(Patient("Lamp", "Motor"));
    Deliver();
    // The object's handle changes from 1 to 101. The later command names the same path but must be
    // looked up afresh, or it would go to the old handle.
    mUnits.Rebuild(Rack);
    gSystemBuilder->AddLinkCommandToList(Command("Rack/Mixer", "Motor"));
    cValueObject Lamp("Lamp");
    Tick();
    EXPECT_THAT(Subscriptions(), ElementsAre(ElementsAre(Rack, 1, mMotor.GetHandle(), 0),
                                             ElementsAre(Rack, 101, mMotor.GetHandle(), 0)));
}

TEST_F(cSystemBuilderTest, MissingObjectsAreGivenUpAfterFiveSecondsInAll)
{
    mUnits.Add("Rack", {"Mixer"});
    ExpectErrorTrace("Can't find = \"Rack/Lamp\"");
    ExpectErrorTrace("Can't find = \"Bell\"");
    gSystemBuilder->AddLinkCommandToList(Patient("Rack/Lamp", "Motor"));
    gSystemBuilder->AddLinkCommandToList(Patient("Fader", "Bell"));
    gSystemBuilder->AddLinkCommandToList(Command("Rack/Mixer", "Motor"));
    Tick(TICKS_OF_FIVE_SECONDS - 1);
    EXPECT_THAT(mUnits.mMessages, IsEmpty());
    // Both missing objects are given up on the same tick. With a time limit for each, the last
    // link would have had to wait for 500 ticks.
    Tick();
    EXPECT_THAT(mUnits.mMessages, SizeIs(1)) << "The link behind them is made";
    EXPECT_FALSE(gSystemBuilder->IsBusy());

    // A new run has its own five seconds.
    gSystemBuilder->AddLinkCommandToList(Patient("Later", "Motor"));
    Tick(TICKS_OF_FIVE_SECONDS - 1);
    EXPECT_TRUE(gSystemBuilder->IsBusy());
}

TEST_F(cSystemBuilderTest, AnUnlinkOfAMissingObjectIsGivenUpAtOnce)
{
    ExpectErrorTrace("Can't find = \"Lamp\"");
    sParameterLinkingCommand Unlink = Patient("Lamp", "Motor");
    // There is nothing to remove from an object that doesn't exist, so waiting for it would only
    // hold up the commands behind. Even without a callback it ends at once.
    Unlink.mRemove = true;
    Link(Unlink);
    EXPECT_FALSE(gSystemBuilder->IsBusy());
}

TEST_F(cSystemBuilderTest, AnUnlinkFromAUnitThatHasGoneOpensNoConnection)
{
    sParameterLinkingCommand Unlink = Patient("Attic/Mixer", "Motor");
    Unlink.mRemove = true;
    Link(Unlink);
    // Connecting to a unit just to unlink from it would be pointless, so not even one attempt is
    // made.
    EXPECT_EQ(0, mUnits.mConnectionAttempts);
    EXPECT_FALSE(gSystemBuilder->IsBusy());
}

TEST_F(cSystemBuilderTest, ALinkWithACallbackIsGivenUpAtItsFirstMissWithoutATrace)
{
    mUnits.Add("Rack", {});
    gSystemBuilder->AddLinkCommandToList(Command("Lamp", "Motor"));
    gSystemBuilder->AddLinkCommandToList(Command("Rack/Lamp", "Motor"));
    Link(Command("Fader", "Motor"));
    // One miss is local and one is remote, and both are reported in the order of the commands.
    // Neither keeps the Fader link from being made.
    EXPECT_THAT(mFailed, ElementsAre("Lamp", "Rack/Lamp"));
    EXPECT_EQ(1, mFader.GetNumberOfInformListItems(VALUE));
    EXPECT_FALSE(gSystemBuilder->IsBusy());
}

TEST_F(cSystemBuilderTest, AnObjectThatGoesHoldsUpNobodyAndLeavesItsSuccessorNoLinks)
{
    std::optional<cValueObject> Control(std::in_place, "Control");
    // This source never appears, so the three commands behind it are still waiting when Control is
    // replaced.
    gSystemBuilder->AddLinkCommandToList(Patient("Not yet there", "Control"));
    gSystemBuilder->AddLinkCommandToList(Patient("Fader", "Control"));
    gSystemBuilder->AddLinkCommandToList(Patient("Control", "Fader"));
    gSystemBuilder->AddLinkCommandToList(Command("Attic/Mixer", "Control"));
    Deliver();
    // The old object is destroyed before the new one is built, so the name is free again. Every
    // command queued so far meant the old object, as source or as destination, and goes with it.
    Control.emplace("Control");
    gSystemBuilder->AddLinkCommandToList(Patient("Motor", "Control"));
    Tick();
    EXPECT_FALSE(gSystemBuilder->IsBusy());
    EXPECT_EQ(0, mFader.GetNumberOfInformListItems(VALUE));
    EXPECT_EQ(0, Control->GetNumberOfInformListItems(VALUE));
    // Only the link added after the replacement is made. The dropped ones don't call their
    // callbacks either.
    EXPECT_EQ(1, mMotor.GetNumberOfInformListItems(VALUE));
    EXPECT_THAT(mFailed, IsEmpty());
}

TEST_F(cSystemBuilderTest, AUnitThatCantBeReachedIsTriedOnce)
{
    ExpectErrorTrace("Can't find = \"Attic/Mixer\"");
    gSystemBuilder->AddLinkCommandToList(Command("Attic/Mixer", "Motor"));
    gSystemBuilder->AddLinkCommandToList(Command("Fader", "Motor"));
    gSystemBuilder->AddLinkCommandToList(Command("Attic/Meter", "Motor"));
    Deliver();
    EXPECT_THAT(mFailed, ElementsAre("Attic/Mixer", "Attic/Meter"));
    // The failed attempt also settles the later command for the same unit, while the local link
    // between them is made as usual.
    EXPECT_EQ(1, mUnits.mConnectionAttempts);
    EXPECT_EQ(1, mFader.GetNumberOfInformListItems(VALUE));
}

TEST_F(cSystemBuilderTest, ThousandsOfLinksToALostUnitGoWhileItOwesAnswers)
{
    constexpr int LINKS = 20000;
    mUnits.Add("Rack", {"Mixer"});
    mUnits.mAnswering = false;
    for (int i = 0; i < LINKS; ++i)
        gSystemBuilder->AddLinkCommandToList(Command("Rack/Mixer " + std::to_string(i), "Motor"));
    gSystemBuilder->AddLinkCommandToList(Command("Fader", "Motor"));
    Deliver();
    // At most 1000 lookups are left unanswered at a time; the other 19000 links wait without
    // having asked.
    EXPECT_THAT(mUnits.mLookUps, SizeIs(1000));
    EXPECT_TRUE(gSystemBuilder->IsBusy());

    mUnits.Lose("Rack");
    Deliver();
    // All the links end together, asked for or not, and the callbacks run in the order of the
    // commands, starting with number 0.
    EXPECT_THAT(mFailed, SizeIs(LINKS));
    EXPECT_EQ("Rack/Mixer 0", mFailed.front());
    EXPECT_EQ(1, mFader.GetNumberOfInformListItems(VALUE));
    EXPECT_FALSE(gSystemBuilder->IsBusy());
    EXPECT_EQ(1, mUnits.mConnectionAttempts);
}

TEST_F(cSystemBuilderTest, AnswersAreTakenOnlyFromTheUnitThatWasAsked)
{
    mUnits.Add("Rack", {"Mixer"});
    mUnits.mAnswering = false;
    Link(Command("Rack/Mixer", "Motor"));
    // Rack is connection 1. Replies from this unit itself, 0, and from an unknown one, 7, must not
    // be taken for its answer.
    for (UWORD ConnectionId : {0, 7})
        mUnits.Send(ConnectionId, gSystemBuilder->GetHandle(), M_REPLY_OK, UWORD(99));
    Deliver();
    EXPECT_TRUE(gSystemBuilder->IsBusy());
    EXPECT_THAT(mUnits.mMessages, IsEmpty());
}

TEST_F(cSystemBuilderTest, WaitingLinksCanBeDroppedWithoutTheirCallbacks)
{
    const UWORD Rack = mUnits.Add("Rack", {"Mixer"});
    mUnits.mAnswering = false;
    const auto Fill = [this] {
        gSystemBuilder->AddLinkCommandToList(Command("Rack/Mixer", "Motor"));
        gSystemBuilder->AddLinkCommandToList(Command("Fader", "Motor"));
        Deliver();
    };
    Fill();
    gSystemBuilder->DropCommands([](const auto &Waiting) { return Waiting.mSourcePath == "Rack/Mixer"; });
    // The head was the dropped link, so the next one moves up. It isn't made yet, because Rack
    // still owes an answer.
    EXPECT_EQ("Fader", gSystemBuilder->GetHead().mSourcePath);
    EXPECT_TRUE(gSystemBuilder->IsBusy());
    // Both ways of dropping skip the callbacks, which is why mFailed is empty at the end.
    gSystemBuilder->AbortAllLinksAndExitbusy();
    EXPECT_FALSE(gSystemBuilder->IsBusy());
    EXPECT_EQ("", gSystemBuilder->GetHead().mSourcePath);

    // Links that are asked for meanwhile are made when the unit has answered.
    Fill();
    EXPECT_EQ(0, mFader.GetNumberOfInformListItems(VALUE));
    mUnits.mAnswering = true;
    // This late failure answers the request of a link dropped earlier. The new link for the same
    // path must not fail from it: it asks again and is made.
    mUnits.Send(Rack, gSystemBuilder->GetHandle(), M_REPLY_FAIL);
    Tick();
    EXPECT_EQ(1, mFader.GetNumberOfInformListItems(VALUE));
    EXPECT_THAT(mUnits.mMessages, SizeIs(1));
    EXPECT_THAT(mFailed, IsEmpty());
}

TEST_F(cSystemBuilderTest, WhatIsLeftAfterADropIsMade)
{
    mUnits.Add("Rack", {"Mixer"});
    // The missing Lamp keeps all the commands behind it in the queue, so there is something to
    // drop.
    gSystemBuilder->AddLinkCommandToList(Patient("Lamp", "Motor"));
    for (int i = 0; i < 3; ++i)
        gSystemBuilder->AddLinkCommandToList(Command("Fader", "Motor"));
    gSystemBuilder->AddLinkCommandToList(Command("Rack/Mixer", "Motor"));
    Deliver();
    EXPECT_EQ(3u,
              gSystemBuilder->DropCommands([](const auto &Waiting) { return Waiting.mSourcePath == "Fader"; }).size());
    cValueObject Lamp("Lamp");
    Tick();
    EXPECT_EQ(1, Lamp.GetNumberOfInformListItems(VALUE));
    EXPECT_THAT(Subscriptions(), SizeIs(1));
    EXPECT_FALSE(gSystemBuilder->IsBusy());
}

TEST_F(cSystemBuilderTest, ADelegateDecidesForEachConnectionWhetherAllLinksGo)
{
    struct sDelegate : cConnectionTerminatedBehaviourDelegate {
        // Rack is connection 1 and Stage is 2, so only the loss of Stage ends all links.
        eConnectionTerminatedBehaviour GetConnectionTerminatedBehaviour(UWORD ConnectionId) override
        {
            return ConnectionId == 2 ? eAbortAllLinks : eDropLinksToTerminatedUnit;
        }
    } Delegate;
    // The behaviour passed here would abort everything, but the delegate's answer takes
    // precedence. The delegate is declared first, so it outlives the builder that points to it.
    cSystemBuilder Builder("Own Builder", eAbortAllLinks, &Delegate);
    for (const char *Unit : {"Rack", "Stage"}) {
        mUnits.Add(Unit, {});
        mUnits.OutgoingRemoteConnection(Unit);
    }
    Builder.AddLinkCommandToList(Command("Fader", "Motor"));
    mUnits.Lose("Rack");
    // The waiting link is local and has nothing to do with Rack, so it survives that loss. Losing
    // Stage then removes it all the same.
    EXPECT_TRUE(Builder.IsBusy());
    mUnits.Lose("Stage");
    EXPECT_FALSE(Builder.IsBusy());
}

} // namespace
