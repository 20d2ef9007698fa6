/*
 * Checks the subscriptions between net objects: who is on the inform list of a source, who is told
 * about a change, and how the entries vanish when an object or a connection goes. Subscriptions
 * are messages sent to the source, so they count once Deliver has run; the source then tells the
 * subscriber, which remembers whom to inform of its own end. Other units are played by mUnits,
 * which collects what would go out to them as messages or datagrams. Handles are unique within one
 * unit, so a subscriber is known by connection and handle together.
 */
#include "MessagingCoreTest.h"
#include "OtherUnits.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr UWORD VALUE = PARAMETER_BASE;
constexpr UWORD OTHER_VALUE = PARAMETER_BASE + 1;
constexpr UWORD NUMBER_OF_PARAMETERS = 2;

/// Says which parameters it was asked to sync.
class cSource : public cRecordingObject {
public:
    cSource() : cRecordingObject("Source", NUMBER_OF_PARAMETERS) { }

    // Called for a subscription that asks for a sync; what it records shows whether a repeated one
    // asks again.
    void UpdateNewObject(UWORD, UWORD, UWORD, UWORD SourceMethod) override { mSynced.push_back(SourceMethod); }

    std::vector<int> mSynced;
};

class cNetObjectTest : public cMessagingCoreTest {
protected:
    void Subscribe(const cNetObject &Subscriber, UWORD SourceMethod, UWORD Method = VALUE, bool Sync = false)
    {
        mUnits.Send(LOCAL_CONNECTION, mSource.GetHandle(), M_OBJECT_ADD_TO_INFORM_LIST, LOCAL_CONNECTION,
                    Subscriber.GetHandle(), Method, SourceMethod, false, Sync);
    }

    void Unsubscribe(const cNetObject &Subscriber, UWORD SourceMethod, UWORD Method = VALUE)
    {
        // The UWORD(0) fills the two bytes that hold the datagram and sync flags in a
        // subscription.
        mUnits.Send(LOCAL_CONNECTION, mSource.GetHandle(), M_OBJECT_REMOVE_FROM_INFORM_LIST, LOCAL_CONNECTION,
                    Subscriber.GetHandle(), Method, SourceMethod, UWORD(0));
    }

    /// A message with a value from the object to mSource.
    static cZuNetMessage From(const cNetObject &Sender, UWORD ConnectionId = LOCAL_CONNECTION)
    {
        // The connection and source name the originator, whom InformOtherObjects leaves out.
        cZuNetMessage Message;
        Message.SetValues(UBYTE(5));
        Message.mConnectionId = ConnectionId;
        Message.mSource = Sender.GetHandle();
        Message.mMethod = VALUE;
        return Message;
    }

    cOtherUnits mUnits;
    cSource mSource;
    cRecordingObject mOne{"One"};
    cRecordingObject mOther{"Other"};
};

TEST_F(cNetObjectTest, ASubscriptionCountsOnce)
{
    Subscribe(mOne, VALUE, OTHER_VALUE, true);
    Subscribe(mOne, VALUE, OTHER_VALUE, true);
    Subscribe(mOne, OTHER_VALUE);
    Deliver();
    EXPECT_EQ(1, mSource.GetNumberOfInformListItems(VALUE));
    EXPECT_EQ(1, mSource.GetNumberOfInformListItems(OTHER_VALUE));
    // The second, equal subscription adds no entry and causes no second sync. The subscriber is
    // told twice in total, once for each of the two different subscriptions.
    EXPECT_THAT(mSource.mSynced, ElementsAre(VALUE));
    EXPECT_THAT(mOne.Received(M_OBJECT_ADD_TO_DELETE_LIST), SizeIs(2));

    // The source parameter fits but the subscriber's own method does not, and in the next line the
    // object does not, so the entry stays.
    Unsubscribe(mOne, VALUE, VALUE);
    Unsubscribe(mOther, VALUE, OTHER_VALUE);
    Deliver();
    EXPECT_EQ(1, mSource.GetNumberOfInformListItems(VALUE)) << "Other methods and objects are other subscriptions";
    Unsubscribe(mOne, VALUE, OTHER_VALUE);
    Unsubscribe(mOne, VALUE, OTHER_VALUE);
    Deliver();
    EXPECT_EQ(0, mSource.GetNumberOfInformListItems(VALUE));
    EXPECT_THAT(mOne.Received(M_OBJECT_REMOVE_FROM_DELETE_LIST), SizeIs(1));
}

TEST_F(cNetObjectTest, SubscriptionsOutOfRangeAndShortOnesAreRefused)
{
    // Parameters are counted from PARAMETER_BASE, 0x1000, so with two of them 0x1002 gives index 2
    // and 0xFFF gives -1, both outside 0 to 1.
    ExpectErrorTrace("Add Parameter out of range Object Name: \"Source\" Parameter: 2, mNumberOfParameters: 2");
    ExpectErrorTrace("DestinationMethod: 0x1000, SourceMethod: 0x1002");
    ExpectErrorTrace("Add Parameter out of range Object Name: \"Source\" Parameter: -1, mNumberOfParameters: 2");
    ExpectErrorTrace("DestinationMethod: 0x1000, SourceMethod: 0xFFF");
    ExpectErrorTrace("Remove Parameter out of range Object Name: \"Source\" Parameter: 4098 Adjusted: 2, "
                     "mNumberOfParameters: 2");
    ExpectErrorTrace("Method: 4096");
    ExpectErrorTrace("Short subscription");
    ExpectErrorTrace("Short unsubscription");
    Subscribe(mOne, VALUE + NUMBER_OF_PARAMETERS);
    Subscribe(mOne, VALUE - 1);
    Unsubscribe(mOne, VALUE + NUMBER_OF_PARAMETERS);
    // The ULONG takes the place of connection and handle, and both methods follow, but the two
    // flag bytes are missing.
    mUnits.Send(LOCAL_CONNECTION, mSource.GetHandle(), M_OBJECT_ADD_TO_INFORM_LIST, ULONG(0), UWORD(VALUE),
                UWORD(VALUE));
    mUnits.Send(LOCAL_CONNECTION, mSource.GetHandle(), M_OBJECT_REMOVE_FROM_INFORM_LIST);
    Deliver();
    EXPECT_THAT(mOne.mMessages, IsEmpty());

    ExpectErrorTrace("Parameter out of range Object Name: \"Source\" Parameter: -1");
    EXPECT_EQ(0, mSource.GetNumberOfInformListItems(4095));
}

TEST_F(cNetObjectTest, AConnectionCannotMakeItRememberWithoutEnd)
{
    constexpr int MOST = 300000;
    const UWORD Rack = mUnits.Add("Rack", {});
    cRecordingObject Large("Large", MAX_PARAMETERS);
    // Turns a number into a subscription of its own: the quotient serves as handle and the
    // remainder as parameter, so no two numbers count as the same one. The message goes straight
    // into the object, without Deliver. The result is the number of answers sent: 1 if accepted, 0
    // if refused.
    const auto SubscribeOnce = [&](UWORD ConnectionId, int Which) {
        cZuNetMessage Message;
        Message.SetValues(ConnectionId, UWORD(Which / MAX_PARAMETERS), VALUE, UWORD(VALUE + Which % MAX_PARAMETERS),
                          false, false);
        Message.mMethod = M_OBJECT_ADD_TO_INFORM_LIST;
        Large.EntrypointMessage(Message);
        return std::exchange(mUnits.mMessages, {}).size();
    };
    for (int i = 0; i < MOST; ++i)
        ASSERT_EQ(SubscribeOnce(Rack, i), 1);
    ExpectErrorTrace("Connection 1 has too many subscriptions");
    EXPECT_EQ(SubscribeOnce(Rack, MOST), 0);
    EXPECT_EQ(SubscribeOnce(mUnits.Add("Bar", {}), MOST), 1) << "others have their own room";
    // The end of the connection removes its entries and gives its room back.
    Large.ConnectionTerminated(Rack, false);
    EXPECT_EQ(SubscribeOnce(Rack, MOST), 1);
}

TEST_F(cNetObjectTest, TheOriginatorOfAChangeKnowsItAlready)
{
    const UWORD Rack = mUnits.Add("Rack", {});
    Subscribe(mOne, VALUE);
    Subscribe(mOther, VALUE, OTHER_VALUE);
    // The same handles, but on another unit; and one of them by datagram.
    for (const bool Datagram : {false, true})
        mUnits.Send(Rack, mSource.GetHandle(), M_OBJECT_ADD_TO_INFORM_LIST, Rack, mOne.GetHandle(),
                    UWORD(VALUE + Datagram), VALUE, Datagram, false);
    Deliver();
    // Drops the answers to the subscriptions, so that what is counted below are the changes.
    mUnits.mMessages.clear();

    // The local mOne is left out as the originator. The object with the same handle on Rack is
    // another one and still gets its message and its datagram.
    mSource.InformOtherObjects(From(mOne));
    Deliver();
    EXPECT_THAT(mOne.Received(VALUE), IsEmpty());
    EXPECT_THAT(mOther.Received(OTHER_VALUE), ElementsAre(ElementsAre(5)));
    EXPECT_EQ(mSource.GetHandle(), mOther.mMessages.back().mSource);
    EXPECT_THAT(mUnits.mMessages, SizeIs(1));
    EXPECT_THAT(mUnits.mDatagrams, SizeIs(1));

    // This call informs mOne alone. The next one comes from Rack, so it reaches mOne and mOther
    // but sends Rack no message: both have two values now, and mUnits still has one message.
    mSource.InformThisObject(From(mOne));
    mSource.InformOtherObjects(From(mOne, Rack));
    Deliver();
    EXPECT_THAT(mOne.Received(VALUE), SizeIs(2));
    EXPECT_THAT(mOther.Received(OTHER_VALUE), SizeIs(2));
    EXPECT_THAT(mUnits.mMessages, SizeIs(1));
}

TEST_F(cNetObjectTest, AnObjectThatGoesLeavesNoSubscriptions)
{
    {
        cRecordingObject Passing("Passing");
        Subscribe(Passing, VALUE);
        Subscribe(Passing, OTHER_VALUE, VALUE);
        Subscribe(Passing, OTHER_VALUE, OTHER_VALUE);
        Subscribe(mOne, VALUE);
        Unsubscribe(Passing, OTHER_VALUE, VALUE);
        // Delivered within the block, so that Passing learns of its subscriptions and can tell the
        // source when it goes.
        Deliver();
    }
    Deliver();
    // Passing still had two subscriptions at its end, but the source is told once. The entry left
    // for VALUE is that of mOne.
    EXPECT_THAT(mSource.Received(M_OBJECT_DELETED), SizeIs(1));
    EXPECT_EQ(1, mSource.GetNumberOfInformListItems(VALUE));
    EXPECT_EQ(0, mSource.GetNumberOfInformListItems(OTHER_VALUE));

    // Who has no subscription left tells nobody.
    Unsubscribe(mOne, VALUE);
    Deliver();
    mOne.Unregister();
    Deliver();
    EXPECT_THAT(mSource.Received(M_OBJECT_DELETED), SizeIs(1));
}

TEST_F(cNetObjectTest, AnObjectThatGoesBeforeItHearsOfItsSubscriptionLeavesNone)
{
    // The temporary object is gone at the end of this statement, so the subscription below names a
    // handle that no longer has an object.
    const UWORD Gone = cRecordingObject("Passing").GetHandle();
    mUnits.Send(LOCAL_CONNECTION, mSource.GetHandle(), M_OBJECT_ADD_TO_INFORM_LIST, LOCAL_CONNECTION, Gone, VALUE,
                VALUE, UWORD(0));
    Deliver();
    EXPECT_EQ(0, mSource.GetNumberOfInformListItems(VALUE));
}

TEST_F(cNetObjectTest, AnObjectThatGoesIsForgottenByItsSubscribers)
{
    {
        cRecordingObject Passing("Passing");
        // One way, and both ways: each is told once.
        Link({.mSourceParam = VALUE, .mDestParam = VALUE, .mSourcePath = "Passing", .mDestinationPath = "One"});
        Link({.mSourceParam = VALUE, .mDestParam = OTHER_VALUE, .mSourcePath = "Passing", .mDestinationPath = "One"});
        Link({.mSourceParam = VALUE, .mDestParam = VALUE, .mSourcePath = "Passing", .mDestinationPath = "Source"},
             true);
    }
    Deliver();
    EXPECT_THAT(mOne.Received(M_OBJECT_DELETED), SizeIs(1));
    EXPECT_THAT(mSource.Received(M_OBJECT_DELETED), SizeIs(1));
    EXPECT_EQ(0, mSource.GetNumberOfInformListItems(VALUE));
}

TEST_F(cNetObjectTest, AnEndedConnectionTakesItsSubscriptionsAlong)
{
    const UWORD Rack = mUnits.Add("Rack", {}), Stage = mUnits.Add("Stage", {});
    Subscribe(mOne, VALUE);
    for (const UWORD ConnectionId : {Rack, Stage}) {
        mUnits.Send(ConnectionId, mSource.GetHandle(), M_OBJECT_ADD_TO_INFORM_LIST, ConnectionId, mOne.GetHandle(),
                    VALUE, VALUE, UWORD(0));
        mUnits.Send(ConnectionId, mSource.GetHandle(), M_OBJECT_ADD_TO_DELETE_LIST);
    }
    Deliver();
    gRegistryRouter->ConnectionTerminated(Rack, false);
    // What remains are the local subscription of mOne and that of Stage.
    EXPECT_EQ(2, mSource.GetNumberOfInformListItems(VALUE));
    mUnits.mMessages.clear();
    // Both messages must go to Stage: one because it subscribed, one because it asked to be told
    // of the deletion. Rack did the same but has ended.
    mSource.Unregister();
    ASSERT_THAT(mUnits.mMessages, SizeIs(2)) << "Who informs it and who listens to it are told that it goes";
    for (const cZuNetMessage &Message : mUnits.mMessages)
        EXPECT_EQ(Stage, Message.mConnectionId);
}

/// Has none of the functions that its base wants from it.
class cBareObject : public cNetObject {
public:
    cBareObject() : cNetObject("Bare", 1, true, true) { }
};

TEST_F(cNetObjectTest, TheBaseTellsWhatAClassIsMissing)
{
    ExpectErrorTrace("Object Bare, scanned with no ActionTick?");
    ExpectErrorTrace("Object Bare, tock scanned with no ActionTock?");
    ExpectErrorTrace("UpdateNewObject needs overloading to enable sync-up");
    ExpectErrorTrace("Object Name: \"Bare\" SourceMethod: 0x1000, Destination Handle: 0x");
    ExpectErrorTrace("NYI - M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE for Bare on 15");
    ExpectErrorTrace("NYI - M_ALL_RELATIVE_UPDATE_CURRENT_STORE for Bare on 19");
    ExpectErrorTrace("Unknown Method: 4096  Source: ");
    ExpectErrorTrace("This object (Bare) should have been unregistered by now");
    {
        cBareObject Bare;
        // The last flag asks for a sync, which leads to the base's own UpdateNewObject and its
        // trace.
        mOne.Send(Bare, M_OBJECT_ADD_TO_INFORM_LIST, LOCAL_CONNECTION, mOne.GetHandle(), VALUE, VALUE, false, true);
        for (const UWORD Method :
             {UWORD(M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE), UWORD(M_ALL_RELATIVE_UPDATE_CURRENT_STORE), VALUE})
            mOne.Send(Bare, Method);
        Tick();
        EXPECT_THAT(mOne.Received(M_REPLY_FAIL), SizeIs(2));
    }
    // Bare was destroyed without being unregistered, which is reported, yet the registry must not
    // keep its name or tick it any more.
    Tick();
    EXPECT_EQ(INVALID_HANDLE, gRegistryRouter->GetObjectHandle("Bare"));
}

} // namespace
