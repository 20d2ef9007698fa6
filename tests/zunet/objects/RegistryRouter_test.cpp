/*
 * Checks how the registry hands out handles and names, finds objects by path here and on other
 * units, delivers queued messages, drives ticks and reports a full queue. The tests first create
 * objects and queue messages; nothing queued arrives until Deliver() or Tick() runs. Recording
 * objects keep what reached them, while mUnits plays the other units, both as sender and as
 * receiver. Expected error traces are announced before the call that raises them.
 */
#include "MessagingCoreTest.h"
#include "OtherUnits.h"

#include "base/FileLocations.h"

#include <QFile>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The using-declaration makes AskForObject callable from a test body, so a lookup can be started
// in the name of an ordinary object.
class cAskingObject : public cRecordingObject {
public:
    using cNetObject::AskForObject;
    using cRecordingObject::cRecordingObject;
};

class cRegistryRouterTest : public cMessagingCoreTest {
protected:
    cOtherUnits mUnits;
    cAskingObject mObject{"Channel Mapper"};
};

TEST_F(cRegistryRouterTest, AHandleRestsUntilAllOthersWereUsed)
{
    constexpr int MOST_IN_USE = 59999;
    const UWORD First = mObject.GetHandle();
    // This object takes the next handle and gives it back at once, so one handle below all later
    // ones is free but was used recently.
    auto Released = std::make_unique<cRecordingObject>("Released", 0);
    EXPECT_EQ(First + 1, Released->GetHandle());
    Released.reset();

    std::vector<std::unique_ptr<cRecordingObject>> Objects;
    // If First is 1, the loop makes 59998 objects. Together with mObject that is 59999 in use, and
    // of the handles 1 to 60000 only the released 2 is left.
    for (int i = First; i < MOST_IN_USE; ++i)
        Objects.push_back(std::make_unique<cRecordingObject>(std::to_string(i), 0));
    // The search goes on behind the last handle given out. A search for the lowest free one would
    // have returned First + 1 here.
    EXPECT_EQ(First + 2, Objects.front()->GetHandle());
    EXPECT_EQ(60000, Objects.back()->GetHandle());
    ExpectErrorTrace("Not enough handles available!");
    ExpectErrorTrace("Registry is full");
    // The limit is on the number of objects: one handle is still free, yet registration fails and
    // the object ends up with INVALID_HANDLE.
    EXPECT_EQ(INVALID_HANDLE, cRecordingObject("Too many", 0).GetHandle());

    Objects.pop_back();
    // Two handles are free now, 60000 and First + 1. The one that has rested longer is taken,
    // because the search starts over at the low end after 60000.
    EXPECT_EQ(First + 1, cRecordingObject("Last", 0).GetHandle());
}

TEST_F(cRegistryRouterTest, NamesAreUniqueAndHaveAtMost63Characters)
{
    const cRecordingObject Longest(std::string(63, 'x'));
    EXPECT_EQ(std::string(63, 'x'), gRegistryRouter->GetObjectName(Longest.GetHandle()));

    ExpectErrorTrace("ObjectName length too long: 64");
    ExpectErrorTrace("Name: \"yyy");
    // One character more than the limit: the name is refused as a whole, not cut to 63 characters,
    // and the object gets no handle.
    EXPECT_EQ(INVALID_HANDLE, cRecordingObject(std::string(64, 'y')).GetHandle());

    ExpectErrorTrace("Net object name is not unique, Channel Mapper");
    {
        const cRecordingObject Second("Channel Mapper");
        // The newcomer loses its name, and the object that registered first keeps both the name
        // and its entry.
        EXPECT_STREQ("", Second.GetName());
    }
    EXPECT_EQ(mObject.GetHandle(), gRegistryRouter->GetObjectHandle("Channel Mapper"));

    // The router has a handle but no name to return, which is no error. A handle above 60000 also
    // gives nullptr, but with a trace.
    EXPECT_EQ(nullptr, gRegistryRouter->GetObjectName(ROUTER_HANDLE));
    ExpectErrorTrace("Invalid Handle 60001");
    EXPECT_EQ(nullptr, gRegistryRouter->GetObjectName(60001));
}

TEST_F(cRegistryRouterTest, ObjectsAreFoundByPath)
{
    const UWORD Rack = mUnits.Add("Rack", {"Other", "Mixer"});
    const struct {
        const char *mPath;
        UWORD mMethod;
        // The expected data are single bytes. A found handle comes back as a UWORD with its high
        // byte first, so handle 2, the second object of Rack, reads {0, 2}; a failure carries no
        // data.
        std::vector<int> mData;
    } Cases[] = {{"Channel Mapper", M_REPLY_OK, {0, mObject.GetHandle()}},
                 {"Nobody", M_REPLY_FAIL, {}},
                 {"", M_REPLY_FAIL, {}},
                 {"/Channel Mapper", M_REPLY_FAIL, {}},
                 {"Rack/Mixer", M_REPLY_OK, {0, 2}},
                 {"Rack/Nobody", M_REPLY_FAIL, {}},
                 {"Attic/Mixer", M_REPLY_FAIL, {}}};
    for (const auto &[Path, Method, Data] : Cases) {
        mObject.mMessages.clear();
        mObject.AskForObject(LOCAL_CONNECTION, Path);
        Deliver();
        EXPECT_THAT(mObject.Received(Method), ElementsAre(Data)) << Path;
    }
    // Only paths that name a connected unit are passed on. Local names, the empty path, a leading
    // slash and the unknown Attic are answered without asking anyone.
    EXPECT_THAT(mUnits.mLookUps, ElementsAre("Rack/Mixer", "Rack/Nobody"));

    // A peer may ask for our objects, but not through us for those of others.
    ExpectErrorTrace("outside its data");
    mUnits.Send(Rack, ROUTER_HANDLE, M_REG_FIND_OBJECT, "Channel Mapper");
    mUnits.Send(Rack, ROUTER_HANDLE, M_REG_FIND_OBJECT, "Rack/Mixer");
    mUnits.Send(Rack, ROUTER_HANDLE, M_REG_FIND_OBJECT, "/");
    // A request without data has no path to read, which raises the trace announced above, and it
    // still gets a failure as its answer.
    mUnits.Send(Rack, ROUTER_HANDLE, M_REG_FIND_OBJECT);
    Deliver();
    std::vector<int> Answers;
    for (const cZuNetMessage &Answer : mUnits.mMessages)
        Answers.push_back(Answer.mMethod);
    EXPECT_THAT(Answers, ElementsAre(M_REPLY_OK, M_REPLY_FAIL, M_REPLY_FAIL, M_REPLY_FAIL));
    // The count is still the two from before, so the peer's "Rack/Mixer" was refused without being
    // forwarded.
    EXPECT_EQ(2u, mUnits.mLookUps.size());
}

/// Does something whenever it gets its first parameter.
class cActingObject : public cRecordingObject {
public:
    cActingObject(const std::string &Name, std::function<void()> Action) : cRecordingObject(Name), mAction(Action) { }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        // Recording comes first, so the message is already in mMessages when the action runs.
        cRecordingObject::EntrypointMessage(Message);
        if (Message.mMethod == PARAMETER_BASE)
            mAction();
    }

private:
    const std::function<void()> mAction;
};

TEST_F(cRegistryRouterTest, MessagesAreDeliveredInOrderWhileThePollMayRun)
{
    std::vector<ULONG> Counts;
    cActingObject Actor("Actor", [&] {
        // Counted before the action sends anything: the message now being handled and the queued
        // value 2 make 2.
        Counts.push_back(SyscallGetNumberOfMessagesInBuffer());
        mObject.Send(mObject, PARAMETER_BASE, UBYTE(3));
        // This takes effect in the middle of a delivery. Value 2 was queued before the stop and
        // still has to wait.
        gRegistryRouter->SetSyscallPollCanRun(false);
    });
    mObject.Send(mObject, PARAMETER_BASE, UBYTE(1));
    mObject.Send(Actor, PARAMETER_BASE);
    mObject.Send(mObject, PARAMETER_BASE, UBYTE(2));
    Deliver();
    EXPECT_THAT(Counts, ElementsAre(2)) << "The message that is being delivered counts";
    EXPECT_THAT(mObject.Received(PARAMETER_BASE), ElementsAre(ElementsAre(1)));
    EXPECT_EQ(2u, SyscallGetNumberOfMessagesInBuffer());

    // The two messages held back, 2 and then 3, now arrive in the order in which they were sent.
    gRegistryRouter->SetSyscallPollCanRun(true);
    Deliver();
    EXPECT_THAT(mObject.Received(PARAMETER_BASE), ElementsAre(ElementsAre(1), ElementsAre(2), ElementsAre(3)));
    EXPECT_EQ(0u, SyscallGetNumberOfMessagesInBuffer());
}

TEST_F(cRegistryRouterTest, OnlyValuesOfAnEndedConnectionStillArrive)
{
    const UWORD Rack = mUnits.Add("Rack", {});
    // Actor's message is queued first, so the drop happens during the delivery, ahead of all the
    // messages from Rack below.
    cActingObject Actor("Actor", [&] { gRegistryRouter->DropLinkMessagesOfConnection(Rack); });
    // The poll has taken these already when the connection ends.
    mObject.Send(Actor, PARAMETER_BASE);
    // Replies, lookups and subscription requests refer to a connection that no longer exists, so
    // they must vanish. The payload is 4 + 4 + 2 = 10 bytes.
    for (UWORD Method :
         {M_REPLY_OK, M_REPLY_FAIL, M_REG_FIND_OBJECT, M_OBJECT_ADD_TO_INFORM_LIST, M_OBJECT_REMOVE_FROM_INFORM_LIST,
          M_OBJECT_ADD_TO_DELETE_LIST, M_OBJECT_DELETED, M_OBJECT_REMOVE_FROM_DELETE_LIST})
        mUnits.Send(Rack, mObject.GetHandle(), Method, ULONG(0), ULONG(0), UWORD(0));
    mUnits.Send(Rack, mObject.GetHandle(), PARAMETER_BASE, UBYTE(1));
    Deliver();
    // These still wait.
    mUnits.Send(Rack, mObject.GetHandle(), M_REPLY_OK, UWORD(1));
    mUnits.Send(Rack, mObject.GetHandle(), NON_PARAMETER_BASE, UBYTE(2));
    gRegistryRouter->DropLinkMessagesOfConnection(Rack);
    Deliver();

    ASSERT_EQ(2u, mObject.mMessages.size());
    EXPECT_EQ(PARAMETER_BASE, mObject.mMessages[0].mMethod);
    EXPECT_EQ(NON_PARAMETER_BASE, mObject.mMessages[1].mMethod);
    // The value itself is kept, but its connection is replaced, so that a reply can't go to
    // whoever gets the old number next.
    EXPECT_EQ(INVALID_CONNECTION, mObject.mMessages[1].mConnectionId) << "Nobody is there for an answer";
}

class cTickedObject : public cNetObject {
public:
    cTickedObject(const std::string &Name, std::function<void()> Action)
        : cNetObject(Name, 0, true, true), mAction(Action)
    {
    }
    // Unregister() is called here while mAction and the overrides still exist; in a base class
    // destructor both would already be gone.
    ~cTickedObject() override { Unregister(); }

    void ActionTick() override
    {
        ++mTicks;
        mAction();
    }
    void ActionTock() override { ++mTocks; }

    int mTicks = 0;
    int mTocks = 0;

private:
    const std::function<void()> mAction;
};

TEST_F(cRegistryRouterTest, ObjectsComeAndGoDuringATick)
{
    const auto Nothing = [] {};
    // Declared ahead of Changing because its action refers to them, so they also outlive it.
    std::unique_ptr<cTickedObject> Before, After, New;
    cTickedObject Changing("Changing", [&] {
        Before.reset();
        After.reset();
        // The action runs on both ticks. Without this check the second would replace New and its
        // counts would start again.
        if (!New)
            New = std::make_unique<cTickedObject>("New", Nothing);
    });
    Before = std::make_unique<cTickedObject>("Before", Nothing);
    After = std::make_unique<cTickedObject>("After", Nothing);
    Tick(2);
    EXPECT_EQ(2, Changing.mTicks);
    EXPECT_EQ(2, Changing.mTocks);
    // New is created during the first tick and still counts two, so an object joins the round in
    // which it was made.
    EXPECT_EQ(2, New->mTicks);
    EXPECT_EQ(2, New->mTocks);
}

TEST_F(cRegistryRouterTest, OtherProcessesDoNotMoveItsTime)
{
    cTickedObject Ticked("Ticked", [] {});
    // Neither a peer on connection 3 nor a message without a valid connection may advance the
    // time; such ticks and tocks are ignored.
    for (UWORD ConnectionId : {UWORD(3), INVALID_CONNECTION}) {
        mUnits.Send(ConnectionId, ROUTER_HANDLE, M_REG_TICK);
        mUnits.Send(ConnectionId, ROUTER_HANDLE, M_REG_TOCK);
    }
    Deliver();
    EXPECT_EQ(0, Ticked.mTicks);
    EXPECT_EQ(0, Ticked.mTocks);
}

TEST_F(cRegistryRouterTest, AnObjectThatHasPausedItsTicksKeepsItsPlace)
{
    std::string Order;
    cTickedObject First("First", [&] { Order += '1'; });
    cTickedObject Second("Second", [&] { Order += '2'; });
    First.PauseTicks();
    Tick(2);
    First.ResumeTicks();
    Tick(1);
    // Two ticks without First give "22". After resuming, First comes ahead of Second again and
    // adds "12", rather than moving to the end.
    EXPECT_EQ("2212", Order);
    // Pausing stops the ticks only; the tocks went on through all three rounds.
    EXPECT_EQ(3, First.mTocks);
}

TEST_F(cRegistryRouterTest, TheQueueIsPrintedIntoAFile)
{
    const auto Send = [&](UWORD Destination, UWORD Method) {
        cZuNetMessage Message;
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = Destination;
        Message.mSource = mObject.GetHandle();
        Message.mMethod = Method;
        SyscallSendMessage(Message);
    };
    Send(ROUTER_HANDLE, M_TEST_PRINT_MESS_POOLS);
    // Handle 59000 is in range but unused, while 60001 in the next message is out of range. The
    // printout words the two differently.
    Send(59000, 20);
    Send(60001, NON_PARAMETER_BASE + 1);
    // PARAMETER_BASE is 4096, so the raw method is 4098 and the adjusted one 2. The source is
    // shown as remote because its handle belongs to connection 3, not to this registry.
    mUnits.Send(3, mObject.GetHandle(), PARAMETER_BASE + 2, UWORD(5));
    Deliver();
    QFile File(cFileLocations::MessagePoolsFilePath());
    ASSERT_TRUE(File.open(QFile::ReadOnly));
    const std::string Text = File.readAll().toStdString();
    for (const char *Line : {
             "-------------------Messpools Printout: ",
             "\nMessage - Connection ID: 0   RawMethod: 17  Adjusted: 17  Is: M_TEST_PRINT_MESS_POOLS   Length: 0   "
             "Source: \"Channel Mapper\"   Destination: \"Registry\"\n",
             "RawMethod: 20  Adjusted: 20  unspecified base method   Length: 0   "
             "Source: \"Channel Mapper\"   Destination: \"NULL Object - Handle 59000\"\n",
             "RawMethod: 257  Adjusted: 1  NON_PARAMETER_BASE method   Length: 0   "
             "Source: \"Channel Mapper\"   Destination: \"INVALID_HANDLE\"\n",
             "Connection ID: 3   RawMethod: 4098  Adjusted: 2  PARAMETER_BASE method   Length: 2   "
             "Source: \"Remote Object - Handle 1\"   Destination: \"Channel Mapper\"\n",
             "\n----------------------------------End: ",
         })
        EXPECT_THAT(Text, testing::HasSubstr(Line));

    ExpectErrorTrace("Messpools.txt is full");
    // If every request printed all that still waits behind it, this would come to about 1000 + 999
    // + ... + 1 = 500500 entries. The size limit has to stop that.
    for (int i = 0; i < 1000; ++i)
        Send(ROUTER_HANDLE, M_TEST_PRINT_MESS_POOLS);
    Deliver();
    EXPECT_LT(File.size(), 1300000);
    // QFile closes the file before removing it, so no separate close is needed.
    File.remove();
}

TEST_F(cRegistryRouterTest, AnUnknownRequestLeavesATrace)
{
    ExpectErrorTrace(
        "Reg EntrypointMessage unknown method 0x100, Message->mSource = 0x1, Message->mConnectionId = 0x3");
    mUnits.Send(3, ROUTER_HANDLE, NON_PARAMETER_BASE);
    Deliver();
}

TEST_F(cRegistryRouterTest, FullPoolsAreReportedOnce)
{
    // A router of its own is filled to the brim, so the global one that other objects use stays
    // usable.
    cRegistryRouter Router(cZuNetMessagePool::NEW_SMALL_MESSAGES);
    ExpectErrorTrace("Mess Pools Full");
    ExpectErrorTrace("Message Pools Full, Length: 0,  CID:65535, S:0, D:65535, M:7");
    ExpectErrorTrace("SysBuild LinkPerformance:-  Requested: 1   Made: 0   Queued: 1");
    ExpectErrorTrace("SysBuild is busy. Current link is:");
    ExpectErrorTrace("mSourcePath = Here, mDestinationPath = There");
    ExpectErrorTrace("SourceParam");
    // The report also describes what the system builder is doing. This link stays queued because
    // the test never delivers.
    gSystemBuilder->AddLinkCommandToList({.mSourcePath = "Here", .mDestinationPath = "There"});
    cZuNetMessage Message;
    for (ULONG i = 0; i < cZuNetMessagePool::NEW_SMALL_MESSAGES; ++i)
        Router.PostLocalMessage(Message);
    // The first message that finds no room is reported with its fields: method 7, and the defaults
    // for the rest.
    Message.mMethod = 7;
    Router.PostLocalMessage(Message);
    // The next one is lost as well, but without a second report. No trace for method 8 is
    // expected, and the count stays at the capacity.
    Message.mMethod = 8;
    Router.PostLocalMessage(Message);
    EXPECT_EQ(cZuNetMessagePool::NEW_SMALL_MESSAGES, Router.GetNumberOfMessagesInBuffer());
}

} // namespace
