/*
 * Checks a hub and its drivers against cTarget, a small object in the same process that keeps the
 * raw bytes of each parameter. An edit of a driver travels to the target as a message, and changes
 * of the target travel back to its subscribers. Nothing moves by itself: Tick() drives the
 * messages and processEvents() brings their values to the GUI thread, so a test can stop between
 * the two. Stall() holds messages back at the target to imitate a slow link. Other tests change,
 * replace or remove the target or the hub while links and edits are still pending.
 */
#include "MessagingCoreTest.h"

#include "app/hub/HubBackend.h"

#include <QCoreApplication>

#include <map>

namespace {

/// An object of the unit: keeps its parameters as they come, and tells subscribers.
class cTarget : public cNetObject {
public:
    explicit cTarget(const std::string &Name) : cNetObject(Name, 16) { }
    // Unregisters while this class is still whole; a message that came during the base destructor
    // would no longer find these overrides and members.
    ~cTarget() override { Unregister(); }

    /// Another program changes a parameter.
    void Change(UWORD Id, const std::string &Data)
    {
        // Stored as well as told, so that whoever subscribes later gets the same value from
        // UpdateNewObject(). Nothing goes into mReceived, which is left to what hubs send.
        mValues[Id] = Data;
        mSendMessage = Message(Data);
        InformEverybodyOf(Id);
    }

    /// What it is sent from now on waits on the way, until the link is whole again.
    void Stall() { mStalls = true; }
    void GoOn()
    {
        // The flag must fall first, or EntrypointMessage() would queue each message again. Taking
        // the list out beforehand keeps the loop apart from the member, and the messages go
        // through in the order of their arrival.
        mStalls = false;
        for (cZuNetMessage &Message : std::exchange(mOnTheirWay, {}))
            EntrypointMessage(Message);
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        // Everything waits here, the messages about subscriptions as well as the edits.
        if (mStalls) {
            mOnTheirWay.push_back(Message);
            return;
        }
        if (Message.mMethod < PARAMETER_BASE) {
            cNetObject::EntrypointMessage(Message);
            return;
        }
        const std::string Data(reinterpret_cast<const char *>(Message.mData.get()), Message.mLength);
        // mValues keeps only the latest data of a parameter, mReceived each message in its order.
        // A test can thus tell a right end value from superfluous messages on the way there.
        mValues[Message.mMethod] = Data;
        mReceived.emplace_back(Message.mMethod, Data);
        InformOtherObjects(Message);
    }

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override
    {
        // A parameter without a value gets no answer, so its driver stays as it was made.
        if (!mValues.count(SourceMethod))
            return;
        // The next line replaces the whole message and with it the source, which therefore has to
        // be saved and put back.
        const UWORD Source = mSendMessage.mSource;
        mSendMessage = Message(mValues[SourceMethod]);
        mSendMessage.mSource = Source;
        SendTo(ConnectionId, Handle, DestinationMethod);
    }

    std::map<UWORD, std::string> mValues;
    std::vector<std::pair<UWORD, std::string>> mReceived;
    std::vector<cZuNetMessage> mOnTheirWay;

private:
    static cZuNetMessage Message(const std::string &Data)
    {
        cZuNetMessage Message(UWORD(Data.size()));
        std::ranges::copy(Data, Message.mData.get());
        return Message;
    }

    bool mStalls = false;
};

class cParamHubTest : public cMessagingCoreTest {
protected:
    /// Messages, ticks and what they bring to the GUI thread.
    static void Run(int Ticks = 1)
    {
        // The ticks come first, so that values delivered by them are shown within the same Run().
        Tick(Ticks);
        QCoreApplication::processEvents();
    }

    // Takes the length from the array, less the closing zero. "\0\1" thus gives two bytes, where a
    // string made from a plain pointer would end at the first zero and be empty.
    template <std::size_t tSize>
    static std::string Bytes(const char (&Text)[tSize])
    {
        return {Text, tSize - 1};
    }

    using tReceived = std::vector<std::pair<UWORD, std::string>>;

    cTarget mTarget{"Target"};
};

/// Each kind of driver: what a value looks like on the way.
const struct {
    const char *mWhat;
    cParamHubDriver *(*mMake)(cParamHub &Hub);
    const char *mProperty;
    // What the unit holds before the hub links. Numbers have their high byte first: 0xE8 0x00 is
    // -6144, halfway between -12288 and 0, so the meter shows 0.5. Its other two bytes are not
    // shown, and the odd fifth byte of the signed numbers is dropped.
    std::string mFromUnit;
    // What the property shows after the first value. It has to differ from the driver's initial
    // state, because the test expects exactly one signal. Names are understood in both encodings:
    // the single byte E9 and the pair C3 A9 each give é.
    QVariant mShown;
    // Put into the same property afterwards. It must differ from mShown, because the test counts a
    // second signal.
    QVariant mSet;
    // What the unit must receive. Positions are scaled: 0.5 of 0x4A is 0x25, and 0.0 between 10
    // and 20 is 10. Numbers out of range are limited: 0xFFFE becomes 0x8A00, and -9 becomes -5.
    // Two drivers send 0 for a special end: the fader at its bottom 0x4400, and the time one step
    // above its top, at 21. Names leave as Latin-1 with a closing zero, and a letter that it lacks
    // becomes a question mark.
    std::string mToUnit;
} FORMS[] = {
    {"a switch",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.BoolDriverForParam(0x1000); },
     "value",
     {"\1"},
     true,
     false,
     {"\0", 1}},
    {"a switch that the unit holds inverted",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.BoolDriverForParam(0x1000, true); },
     "value",
     {"\0", 1},
     true,
     false,
     {"\1"}},
    {"a byte",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.UBYTEDriverForParam(0x1000); },
     "value",
     {"\xFF"},
     255,
     7,
     {"\7"}},
    {"the position of a fader",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.BalanceDriverForParam(0x1000); },
     "value",
     {"\0\x4A", 2},
     1.0F,
     0.5F,
     {"\0\x25", 2}},
    {"a fader that is off at its bottom",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.GainDriverForParam(0x1000, 0x4400, 0x8A00, true); },
     "networkValue",
     {"\x80\0", 2},
     0x8000,
     0x4400,
     {"\0\0", 2}},
    {"a fader beyond its top",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.GainDriverForParam(0x1000, 0x4400, 0x8A00, true); },
     "valueUWORD",
     {"\xFF\xFF", 2},
     0xFFFF,
     0xFFFE,
     {"\x8A\0", 2}},
    {"a time that is infinite at its top",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.CCDriverForParam(0x1000, 10, 20, false, true); },
     "value",
     {"\0\x0F", 2},
     0.5F,
     0.0F,
     {"\0\x0A", 2}},
    {"infinity",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.CCDriverForParam(0x1000, 10, 20, false, true); },
     "networkValue",
     {"\0\x0F", 2},
     15,
     21,
     {"\0\0", 2}},
    {"a meter",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.SWORDDriverForParam(0x1000, -12288, 0); },
     "value",
     {"\xE8\0\xF0\0", 4},
     0.5F,
     1.0F,
     {"\0\0", 2}},
    {"a signed number",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.SWORDDriverForParam(0x1000, -5, 5); },
     "valueSWORD",
     {"\xFF\xFE"},
     -2,
     -9,
     {"\xFF\xFB"}},
    {"several bytes",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.MultiUBYTEDriverForParam(0x1000, 2); },
     "value",
     {"\1\xFF"},
     QVariant::fromValue(QList<int>{1, 255}),
     QVariant::fromValue(QList<int>{3, 2, 1}),
     {"\3\2\1"}},
    {"several signed numbers and half a one",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.MultiSWORDDriverForParam(0x1000, 2); },
     "value",
     {"\xFF\xFF\0\1\7", 5},
     QVariant::fromValue(QList<int>{-1, 1}),
     QVariant::fromValue(QList<int>{-2}),
     {"\xFF\xFE"}},
    {"a name as Latin-1",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.StringDriverForParam(0x1000); },
     "value",
     {"Caf\xE9\0\0", 6},
     QString("Café"),
     QString("Bär\u0416"),
     {"B\xE4r?\0", 5}},
    {"a name as UTF-8",
     [](cParamHub &Hub) -> cParamHubDriver * { return Hub.StringDriverForParam(0x1000); },
     "value",
     {"Caf\xC3\xA9\0", 6},
     QString("Café"),
     QString(),
     {"\0", 1}},
};

TEST_F(cParamHubTest, DriversShowAndSendValuesInTheFormOfTheirKind)
{
    // The values are compared as QVariants, and the lists inside them have to be compared by their
    // contents.
    QMetaType::registerComparators<QList<int>>();
    for (const auto &Form : FORMS) {
        SCOPED_TRACE(Form.mWhat);
        // Set before the hub exists, so the value arrives as the answer to its subscription. Each
        // form gets a new hub, since they all use the same parameter id with different kinds of
        // drivers.
        mTarget.mValues = {{0x1000, Form.mFromUnit}};
        mTarget.mReceived.clear();
        cParamHub Hub("Hub", "Target", 16);
        cParamHubDriver *Driver = Form.mMake(Hub);
        int Changes = 0;
        QObject::connect(Driver, &cParamHubDriver::valueChanged, [&] { ++Changes; });
        Run();
        EXPECT_EQ(Driver->property(Form.mProperty), Form.mShown);
        EXPECT_EQ(Changes, 1);

        Driver->setProperty(Form.mProperty, Form.mSet);
        // The edit shows at once, before anything is sent. The same count after Run() proves that
        // no echo signals it again.
        EXPECT_EQ(Changes, 2);
        Run();
        EXPECT_EQ(mTarget.mReceived, (tReceived{{0x1000, Form.mToUnit}}));
        EXPECT_EQ(Changes, 2);
    }
}

TEST_F(cParamHubTest, ATextShowsTheLettersThatTheUnitKeeps)
{
    cParamHub Hub("Hub", "Target", 16);
    auto *Name = Hub.StringDriverForParam(0x1000);
    // The Cyrillic letter is not in Latin-1, so the driver shows its replacement right away,
    // without waiting for the unit.
    Name->setValue("Bär \u0416");
    EXPECT_EQ(Name->value(), "Bär ?");
}

TEST_F(cParamHubTest, AValueThatIsTooShortChangesNothing)
{
    cParamHub Hub("Hub", "Target", 16);
    auto *Fader = Hub.GainDriverForParam(0x1000, 0, 100, false);
    auto *Name = Hub.StringDriverForParam(0x1001);
    auto *Range = Hub.RangeDriverForParam(0x1002);
    // The fader gets one byte instead of two, the name has no closing zero, and four bytes are too
    // few for the range. Each driver must keep its initial state.
    mTarget.mValues = {{0x1000, "\1"}, {0x1001, "no end"}, {0x1002, "\1\1\1\1"}};
    ExpectErrorTrace("Message too short: Hub");
    Run();
    EXPECT_EQ(Fader->valueUWORD(), 0);
    EXPECT_EQ(Name->value(), "");
    EXPECT_EQ(Range->max(), 255);
}

TEST_F(cParamHubTest, OfReadingsThatHaveWaitedOnlyTheNewestIsShown)
{
    cTarget Target("Meters");
    cParamHub Hub("Meter Hub", "Meters", 16, cParameterPost::eNewestReadings);
    std::vector<int> Shown;
    for (const UWORD Id : {0x1000, 0x1001}) {
        cParamHubCCDriver *Driver = Hub.CCDriverForParam(Id, 0, 100);
        QObject::connect(Driver, &cParamHubDriver::valueChanged,
                         [&, Driver] { Shown.push_back(Driver->valueUWORD()); });
    }
    Run();
    // Three readings wait before the GUI thread has its turn. The 3 takes the place of the 1 it
    // replaces, so it is shown ahead of the 2.
    Target.Change(0x1000, Bytes("\0\1"));
    Target.Change(0x1001, Bytes("\0\2"));
    Target.Change(0x1000, Bytes("\0\3"));
    Run();
    Target.Change(0x1001, Bytes("\0\4"));
    // A reading of another length does not replace the one that waits, so both 4 and 5 are shown.
    // The value is taken from the first two bytes.
    Target.Change(0x1001, Bytes("\0\5 and more"));
    Run();
    EXPECT_EQ(Shown, (std::vector{3, 2, 4, 5}));
}

TEST_F(cParamHubTest, TheUnitGetsTheLastEditOfEachTickInTheOrderOfTheFirstOnes)
{
    auto Hub = std::make_unique<cParamHub>("Hub", "Target", 16);
    auto *First = Hub->UBYTEDriverForParam(0x1001);
    auto *Second = Hub->UBYTEDriverForParam(0x1000);
    Run();
    // All four edits fall into one tick. The parameter edited first keeps its place but sends its
    // last value, so 3 goes out before 2, and neither the 1 nor the repeated 3 makes a message of
    // its own.
    First->setValue(1);
    Second->setValue(2);
    First->setValue(3);
    First->setValue(3);
    Run(3);
    EXPECT_EQ(mTarget.mReceived, (tReceived{{0x1001, "\3"}, {0x1000, "\2"}}));

    mTarget.mReceived.clear();
    First->setValue(4);
    // No tick has passed since the edit, so ending the hub must still send it.
    Hub.reset();
    Run();
    EXPECT_EQ(mTarget.mReceived, (tReceived{{0x1001, "\4"}}));
}

TEST_F(cParamHubTest, AFaderIsAlsoSentWhereItStandsAlready)
{
    mTarget.mValues = {{0x1000, Bytes("\0\0")}, {0x1001, Bytes("\0\0")}};
    cParamHub Hub("Hub", "Target", 16);
    cParamHubCCDriver *const Drivers[] = {Hub.GainDriverForParam(0x1000, 0x4400, 0x8A00, true),
                                          Hub.CCDriverForParam(0x1001, 0, 10)};
    Run();
    // Both drivers already stand at 0. Only the gain driver sends the value again; the plain one
    // leaves out an edit that changes nothing.
    for (cParamHubCCDriver *Driver : Drivers)
        Driver->setNetworkValue(0);
    Run();
    EXPECT_EQ(mTarget.mReceived, (tReceived{{0x1000, Bytes("\0\0")}}));
}

TEST_F(cParamHubTest, EditsThatCrossEndWithWhatTheUnitHoldsHoweverSlowTheLinkIs)
{
    mTarget.mValues = {{0x1000, "\1"}};
    cParamHub Hub("Hub", "Target", 16);
    auto *Driver = Hub.UBYTEDriverForParam(0x1000);
    Run();
    const int FOR_A_MINUTE = 3000;
    mTarget.Stall();
    // The edit to 2 waits at the target while the change to 3 comes the other way and is shown.
    // When the edit arrives at last, the unit holds 2, and the driver has to return from 3 to 2.
    Driver->setValue(2);
    Run();
    mTarget.Change(0x1000, "\3");
    Run(FOR_A_MINUTE);
    EXPECT_EQ(Driver->value(), 3);
    mTarget.GoOn();
    Run();
    EXPECT_EQ(mTarget.mValues[0x1000], "\2");
    EXPECT_EQ(Driver->value(), 2);

    // Once the crossing is settled, changes by others must show as before.
    mTarget.Change(0x1000, "\4");
    Run();
    EXPECT_EQ(Driver->value(), 4);
}

TEST_F(cParamHubTest, AnAnswerToAnEarlierEditDoesNotMoveTheControlUnderTheHand)
{
    mTarget.mValues = {{0x1000, "\1"}};
    cParamHub Hub("Hub", "Target", 16);
    auto *Driver = Hub.UBYTEDriverForParam(0x1000);
    Run();
    std::vector<int> Shown;
    QObject::connect(Driver, &cParamHubDriver::valueChanged, [&] { Shown.push_back(Driver->value()); });
    // Each edit gets a tick of its own, so none is merged with the next and all four are on their
    // way together.
    mTarget.Stall();
    for (const int Value : {2, 3, 4, 5}) {
        Driver->setValue(Value);
        Run();
    }
    // Four edits, and one question with the end of its subscription.
    EXPECT_EQ(mTarget.mOnTheirWay.size(), 6U);
    // The target now takes the old edits one after another and answers. None of those answers may
    // show in the list of values, which would then step backwards.
    mTarget.GoOn();
    // The first answer has come, and an edit has not left yet.
    Driver->setValue(6);
    Run();
    Driver->setValue(7);
    // Events are handled without a tick, so the edit to 7 has not been sent yet, and nothing that
    // still reaches the GUI thread may move the control back.
    QCoreApplication::processEvents();
    Run(2);
    EXPECT_EQ(Shown, (std::vector{2, 3, 4, 5, 6, 7}));
    EXPECT_EQ(mTarget.mValues[0x1000], "\7");
}

TEST_F(cParamHubTest, AValueThatStillWaitsToBeShownDoesNotHideALaterEditForGood)
{
    mTarget.mValues = {{0x1000, "\1"}};
    cParamHub Hub("Hub", "Target", 16);
    auto *Driver = Hub.UBYTEDriverForParam(0x1000);
    // The first value has come, but the GUI thread is busy.
    Tick(1);
    // The 1 is delivered but not shown yet when this edit is made. It comes out after the edit
    // although it is older, and the driver must still end at 2 like the unit.
    Driver->setValue(2);
    Run(14);
    EXPECT_EQ(mTarget.mValues[0x1000], "\2");
    EXPECT_EQ(Driver->value(), 2);
}

TEST_F(cParamHubTest, TheAwaitedParameterIsSignalledOnce)
{
    cParamHub Hub("Hub", "Target", 16);
    Hub.UBYTEDriverForParam(0x1001);
    Hub.UBYTEDriverForParam(0x1004);
    Hub.RequestSignalOnFirstMessage(0x1004);
    int Signals = 0;
    QObject::connect(&Hub, &cParamHub::firstMessageReceivedSignal, [&] { ++Signals; });
    Run();
    // Each pair holds a parameter and the number of signals so far. The first is not the awaited
    // one, the second is, and its repetition adds nothing.
    for (const auto &[Id, Expected] : {std::pair<UWORD, int>(0x1001, 0), {0x1004, 1}, {0x1004, 1}}) {
        mTarget.Change(Id, "\1");
        Run();
        EXPECT_EQ(Signals, Expected);
    }
}

TEST_F(cParamHubTest, ADriverIsMadeOnceAndOnlyOfOneKind)
{
    // Two parameters allow the ids 0x1000 and 0x1001 only; 0x1002 is the 4098 of the last trace.
    cParamHub Hub("Hub", "Target", 2);
    auto *Switch = Hub.BoolDriverForParam(0x1000);
    auto *Fader = Hub.CCDriverForParam(0x1001, 0, 10);
    EXPECT_EQ(Hub.BoolDriverForParam(0x1000), Switch);
    EXPECT_EQ(Hub.CCDriverForParam(0x1001, 0, 10), Fader);

    ExpectErrorTrace("Bool driver requested with different param");
    // Other settings are traced, but the existing driver is returned with its old ones. Another
    // kind of driver gives a null pointer, which a caller has to expect.
    EXPECT_EQ(Hub.BoolDriverForParam(0x1000, true), Switch);
    ExpectErrorTrace("Requested CCDriver, one already exists");
    EXPECT_EQ(Hub.CCDriverForParam(0x1001, 0, 11), Fader);
    ExpectErrorTrace("Requested UBYTE driver for param 4096 but Boolw driver already in use");
    EXPECT_EQ(Hub.UBYTEDriverForParam(0x1000), nullptr);
    ExpectErrorTrace("Invalid param 4098 requested");
    EXPECT_EQ(Hub.StringDriverForParam(0x1002), nullptr);
    Run();
}

TEST_F(cParamHubTest, AHubFollowsOneTargetAfterAnother)
{
    cTarget Other("Other");
    mTarget.mValues = {{0x1000, "\1"}};
    Other.mValues = {{0x1000, "\2"}};
    cParamHub Hub("Hub", "", 16);
    auto *Driver = Hub.UBYTEDriverForParam(0x1000);
    int FirstMessages = 0;
    QObject::connect(&Hub, &cParamHub::firstMessageReceivedSignal, [&] { ++FirstMessages; });
    Run();
    EXPECT_EQ(FirstMessages, 0);

    // With an empty name the hub follows nobody and keeps the last value, hence the second 2. Only
    // the current target may have a subscription, so its count is compared with a bool: 1 for the
    // target, 0 for the other.
    const std::pair<const char *, int> TARGETS[] = {{"Target", 1}, {"Other", 2}, {"", 2}, {"Target", 1}};
    for (const auto &[Target, Value] : TARGETS) {
        SCOPED_TRACE(Target);
        Hub.Retarget(Target);
        Run();
        EXPECT_EQ(Driver->value(), Value);
        for (cTarget *Object : {&mTarget, &Other})
            EXPECT_EQ(Object->GetNumberOfInformListItems(0x1000), Object->GetName() == std::string(Target));
    }
    // The signal came with the very first value and is not repeated for later targets.
    EXPECT_EQ(FirstMessages, 1);

    // An edit just before belongs to the old target.
    Driver->setValue(7);
    Hub.Retarget("Other");
    Run();
    EXPECT_EQ(mTarget.mReceived, (tReceived{{0x1000, "\7"}}));
    EXPECT_EQ(Other.mReceived, tReceived());
    EXPECT_EQ(Driver->value(), 2);
    Hub.Retarget("Target");
    Run();
    mTarget.mReceived.clear();

    // Values that nobody tells by himself.
    mTarget.mValues[0x1000] = std::string(1, '\0');
    // The line above writes the value without telling subscribers, so the hub has to ask for it.
    Hub.RefreshLink(0x1000);
    Run();
    EXPECT_EQ(Driver->value(), 0);

    Driver->setValue(6);
    // Clearing drops the edit that has not been sent, ends the subscription and frees the id for
    // another kind of driver, as the lines below check.
    Hub.ClearParam(0x1000);
    Run();
    EXPECT_TRUE(mTarget.mReceived.empty());
    EXPECT_EQ(mTarget.GetNumberOfInformListItems(0x1000), 0);
    EXPECT_NE(Hub.BoolDriverForParam(0x1000), nullptr);
    Run();
}

TEST_F(cParamHubTest, AnEditWaitsForItsLinkAndReachesOnlyTheObjectThatItWasMeantFor)
{
    cTarget Other("Other");
    mTarget.mValues = {{0x1000, "\1"}};
    Other.mValues = {{0x1000, "\2"}};
    // A link to a missing object holds up those behind it.
    std::optional<cParamHub> Obstacle;
    // While the obstacle lives, the links made after it stay waiting, which gives a test time to
    // edit or retarget before its hub is linked.
    const auto HoldUpLinks = [&] { Obstacle.emplace("Obstacle", "Nobody", 16).UBYTEDriverForParam(0x1000); };
    const auto LetLinksGo = [&] {
        Run(60);
        Obstacle.reset();
        Run(15);
    };

    HoldUpLinks();
    cParamHub Hub("Hub", "Target", 16);
    auto *Driver = Hub.UBYTEDriverForParam(0x1000);
    // No link exists yet. The edit is kept until there is one, and the 1 that the target holds
    // must not replace it.
    Driver->setValue(3);
    LetLinksGo();
    EXPECT_EQ(mTarget.mReceived, (tReceived{{0x1000, "\3"}}));
    EXPECT_EQ(Driver->value(), 3);

    mTarget.mReceived.clear();
    HoldUpLinks();
    Hub.Retarget("Other");
    // Meant for Other, although its link is still held up. Going back to Target must not redirect
    // this edit, nor lose it: 4 goes to Other and the following 5 to Target.
    Driver->setValue(4);
    Run();
    Hub.Retarget("Target");
    Driver->setValue(5);
    LetLinksGo();
    EXPECT_EQ(Other.mReceived, (tReceived{{0x1000, "\4"}}));
    EXPECT_EQ(mTarget.mReceived, (tReceived{{0x1000, "\5"}}));
    EXPECT_EQ(Driver->value(), 5);
}

TEST_F(cParamHubTest, AnEditOfATargetThatHasGoneReachesItsSuccessorOrNobody)
{
    // The first flag says whether an edit is still on its way when the target goes, the second
    // whether the successor is reported without a gap.
    for (const auto &[IsOnItsWay, ComesBackAtOnce] :
         {std::pair(false, true), {false, false}, {true, true}, {true, false}}) {
        SCOPED_TRACE(testing::Message() << IsOnItsWay << ComesBackAtOnce);
        std::optional<cTarget> Block("Block");
        cParamHub Hub("Hub", "Block", 16);
        auto *Driver = Hub.UBYTEDriverForParam(0x1000);
        Run();
        if (IsOnItsWay) {
            // The stalled edit stays in the old object and is lost with it, so only the hub can
            // bring the value to the successor.
            Block->Stall();
            Driver->setValue(2);
            Run(3);
        }
        // The old object is destroyed before the new one is made. The successor starts with 1 and
        // knows nothing of the hub's subscription.
        Block.emplace("Block").mValues = {{0x1000, "\1"}};
        Deliver();
        Driver->setValue(2);
        Run(3);
        // An empty name reports that the target is gone with nobody in its place, which gives up
        // the pending edit. The successor then keeps its 1 and the driver follows it; without this
        // step the 2 reaches the successor.
        if (!ComesBackAtOnce)
            Hub.TargetReplaced("");
        Hub.TargetReplaced("Block");
        Run(15);
        EXPECT_EQ(Block->mValues[0x1000], ComesBackAtOnce ? "\2" : "\1");
        EXPECT_EQ(Driver->value(), ComesBackAtOnce ? 2 : 1);
    }
}

/// Waits for some other messages to be delivered, then calls a function on the syscall thread.
class cFuse : public cNetObject {
public:
    explicit cFuse(std::function<void()> Function) : cNetObject("Fuse", 0), mFunction(std::move(Function)) { }
    ~cFuse() override { Unregister(); }

    // Each message carries the number of those still to follow, and its delivery sends the next
    // one. Light(0) calls the function on the first delivery, Light(3) on the fourth.
    void Light(int Length) { SendToMyself(NON_PARAMETER_BASE, UWORD(Length)); }
    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (const UWORD Left = Message.GetDataBufferUWORD(0))
            Light(Left - 1);
        else
            mFunction();
    }

private:
    const std::function<void()> mFunction;
};

TEST_F(cParamHubTest, AHubMayEndAtAnyMomentOfItsLinkingAndAnotherOneTakesItsPlace)
{
    for (UWORD Id = 0x1000; Id < 0x1010; ++Id)
        mTarget.mValues[Id] = "\1";
    std::unique_ptr<cParamHub> Hub;
    const auto Start = [&] {
        Hub = std::make_unique<cParamHub>("Hub", "Target", 16);
        for (UWORD Id = 0x1000; Id < 0x1010; ++Id)
            Hub->UBYTEDriverForParam(Id);
    };
    cFuse Fuse([&] { Hub.reset(); });
    // Each round burns one delivery longer, so the hub ends one step later in its linking than in
    // the round before.
    for (int Moment = 0; Moment < 60; ++Moment) {
        SCOPED_TRACE(Moment);
        Start();
        Fuse.Light(Moment);
        Run();
        EXPECT_FALSE(Hub);
        // A link left half made would keep the builder busy and hold up those that follow.
        EXPECT_FALSE(gSystemBuilder->IsBusy());

        // The next hub has the same name, target and parameters, so remains of the first one would
        // get in its way. All sixteen values must arrive.
        Start();
        Run();
        for (UWORD Id = 0x1000; Id < 0x1010; ++Id)
            EXPECT_EQ(Hub->UBYTEDriverForParam(Id)->value(), 1);
        // Needed before the next round: Start() makes the new hub before the pointer lets go of
        // the old one, and two of the same name would exist for a moment.
        Hub.reset();
    }
}

TEST_F(cParamHubTest, WhoHearsOfAValueMayEndTheHub)
{
    mTarget.mValues = {{0x1000, "\1"}, {0x1001, "\1"}};
    auto Hub = std::make_unique<cParamHub>("Hub", "Target", 16);
    Hub->UBYTEDriverForParam(0x1001);
    // The hub is destroyed from within a signal of its own driver while the other parameter has a
    // value to show as well. After the signal, the delivery must touch neither the hub nor its
    // drivers.
    QObject::connect(Hub->UBYTEDriverForParam(0x1000), &cParamHubDriver::valueChanged, [&] { Hub.reset(); });
    Run();
    EXPECT_FALSE(Hub);
}

} // namespace
