/*
 * Checks how a discovery object finds a unit, asks it for its identity and retries when that
 * fails. A simulated unit and the discovery object exchange messages within the test process;
 * Deliver lets pending messages through and Tick moves time on. The answer to the first question,
 * method 256, names the unit type and version, and this decides which further questions follow.
 * Tests change the prepared answers before the first Deliver, then look at the questions asked,
 * the information found and the number of completions.
 */
#include "MessagingCoreTest.h"

#include "model/identity/DiscoveryObjectBase.h"

using testing::ElementsAre;

namespace {

// Fills the text up to Size with Filler, or cuts it when it is longer, without a NUL in that case.
std::vector<UBYTE> Text(const std::string &Text, std::size_t Size, char Filler = 0)
{
    std::vector<UBYTE> Bytes(Text.begin(), Text.end());
    Bytes.resize(Size, UBYTE(Filler));
    return Bytes;
}

std::vector<UBYTE> operator+(std::vector<UBYTE> First, const std::vector<UBYTE> &Second)
{
    First.insert(First.end(), Second.begin(), Second.end());
    return First;
}

// One byte and five fields of 16 characters, 81 bytes in all. The gateway has 17 characters and is
// cut to 16, so its field is full to the last byte.
const std::vector<UBYTE> NETWORK_SETTINGS = std::vector<UBYTE>{0} + Text("10.0.0.5", 16, ' ') +
                                            Text("255.0.0.0", 16, ' ') + Text("10.0.0.1      XYZ", 16, ' ') +
                                            Text("10.0.0.2", 16, ' ') + Text("", 16, ' ');

/// Answers questions as a unit does. A method without an answer is refused.
class cIdentityObject : public cRecordingObject {
public:
    cIdentityObject() : cRecordingObject("Box Identification") { }

    // Methods from 256 up are recorded as questions and get either their prepared answer or a
    // refusal. Lower ones are not refused, but still reach the base class, which records every
    // message for Received.
    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod >= 256)
            mQuestions.push_back(Message.mMethod);
        const auto Answer = mAnswers.find(Message.mMethod);
        if (Answer != mAnswers.end())
            SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK, std::span<const UBYTE>(Answer->second));
        else if (Message.mMethod >= 256)
            Reply(Message, false);
        cRecordingObject::EntrypointMessage(Message);
    }

    // The text of 256 has 30 characters, so 31 leaves room for one NUL.
    std::map<UWORD, std::vector<UBYTE>> mAnswers = {
        {256, Text("Zem-32-Unit V1.30 - Rev. 75914", 31)},
        {257, {0}},
        {259, Text("Hall", 17)},
        {261, NETWORK_SETTINGS},
        {263, Text("LPC 1.07", 13)},
        {265, {1, 0, 0, 1, 0, 1}},
        {267, {1}},
        {268, Text("192.168.1.90", 16) + Text("00:11:22:33:44:55", 18)},
    };
    std::vector<int> mQuestions;
};

class cCountingDiscovery : public cDiscoveryObjectBase {
public:
    explicit cCountingDiscovery(UBYTE MaximumAttempts = 12)
        : cDiscoveryObjectBase("Discovery", "", "Box Identification", 0, MaximumAttempts)
    {
    }
    // Done here and not left to the base class, because once this destructor has run a call of
    // InitialEnquiryComplete no longer reaches the override.
    ~cCountingDiscovery() override { Unregister(); }

    // A count and not a flag, so that a second completion would be noticed.
    int mCompleted = 0;

private:
    void InitialEnquiryComplete() override { ++mCompleted; }
};

using cDiscoveryTest = cMessagingCoreTest;

TEST_F(cDiscoveryTest, AsksForEverythingAtOnceWhenItKnowsTheVersion)
{
    cIdentityObject Unit;
    cCountingDiscovery Discovery;
    Deliver();
    // The type comes first because the version in it decides about 267 and 268; 257 closes the
    // enquiry.
    EXPECT_THAT(Unit.mQuestions, ElementsAre(256, 259, 261, 263, 265, 267, 268, 257));
    EXPECT_EQ(Discovery.mCompleted, 1);
    EXPECT_TRUE(Discovery.IsIdentityFound());
    EXPECT_EQ(Discovery.GetIdentityConnection(), LOCAL_CONNECTION);

    const sUnitInformation &Found = Discovery.GetUnit();
    EXPECT_EQ(Found.mUnitType, nZemUnitType::ZEM_32_TINDLE);
    EXPECT_THAT(std::vector<int>({Found.mNumberOfInputs, Found.mNumberOfMixes, Found.mNumberOfLocalOutputs,
                                  Found.mNumberOfMicPres, Found.mNumberOfPlaybackSlots}),
                ElementsAre(32, 32, 12, 12, 1));
    EXPECT_EQ(Found.mVersionText, "V1.30 - Rev. 75914");
    EXPECT_EQ(Found.mUnitName, "Hall");
    EXPECT_EQ(Found.mNetworkSettings.mIPAddress, "10.0.0.5");
    EXPECT_EQ(Found.mNetworkSettings.mGateway, "10.0.0.1      X");
    EXPECT_EQ(Found.mNetworkSettings.mDNS2, "");
    EXPECT_EQ(Found.mLPCVersion, "LPC 1.07");
    EXPECT_THAT(Found.mDIPSwitches, ElementsAre(true, false, false, true, false, true));
    EXPECT_EQ(Found.mExpansionModuleType, EXPANSION_MODULE_AEC);
    EXPECT_EQ(Found.mActualIPAddress, "192.168.1.90");
    EXPECT_EQ(Found.mMACAddress, "00:11:22:33:44:55");
    EXPECT_EQ(Found.mBootStatus, 0);
}

TEST_F(cDiscoveryTest, WaitsForTheFirstAnswerOnly)
{
    cRecordingObject Slow("Box Identification");
    cCountingDiscovery Discovery;
    Deliver();
    // Until the type is known nothing else is asked. Its answer then releases the other seven
    // questions together, which makes 8 messages.
    EXPECT_EQ(Slow.mMessages.size(), 1u);
    Slow.Send(Discovery, M_REPLY_OK, "Zem-32-Unit V1.30 - Rev. 75914");
    Deliver();
    EXPECT_EQ(Slow.mMessages.size(), 8u);
    EXPECT_EQ(Discovery.mCompleted, 0);
}

TEST_F(cDiscoveryTest, ReadsTheVersionOutOfTheUnitType)
{
    // The digits after the point count one by one, so V1.30 is 1, 3, 0 and V1.07 is 1, 0, 7. V1.07
    // is asked neither 267 nor 268, V1.10 only 267, and V1.2b both. V1.3 lacks a third character
    // and leaves the version at 0, like any text that doesn't match; such a unit is asked
    // everything.
    const struct {
        const char *mAnswer;
        int mMajor;
        int mMinor;
        int mThird;
        char mLetter;
        /// Of the questions that older units can't answer.
        std::vector<int> mAsked;
    } CASES[] = {
        {"Zem-64-Unit V1.30 - Rev. 75914", 1, 3, 0, 0, {267, 268}},
        {"Zem-64-Unit V1.2b", 1, 2, 0, 'b', {267, 268}},
        {"Zem-64-Unit V1.10", 1, 1, 0, 0, {267}},
        {"Zem-64-Unit V1.07", 1, 0, 7, 0, {}},
        {"Zem-64-Unit V1.3", 0, 0, 0, 0, {267, 268}},
        {"Something else", 0, 0, 0, 0, {267, 268}},
        {"", 0, 0, 0, 0, {267, 268}},
    };
    for (const auto &[Answer, Major, Minor, Third, Letter, Asked] : CASES) {
        SCOPED_TRACE(Answer);
        cIdentityObject Unit;
        // Without a NUL.
        Unit.mAnswers[256] = Text(Answer, std::string(Answer).size());
        cCountingDiscovery Discovery;
        Deliver();
        EXPECT_TRUE(Discovery.IsIdentityFound());
        const sUnitInformation &Found = Discovery.GetUnit();
        EXPECT_EQ(Found.mVersionMajor, Major);
        EXPECT_EQ(Found.mVersionMinor, Minor);
        EXPECT_EQ(Found.mVersionThird, Third);
        EXPECT_EQ(Found.mVersionLetter, Letter);
        // The questions below 267 go to each unit, so only those that depend on the version are
        // left to compare.
        std::erase_if(Unit.mQuestions, [](int Question) { return Question < 267; });
        EXPECT_EQ(Unit.mQuestions, Asked);
    }
}

TEST_F(cDiscoveryTest, KeepsItsDefaultsWhenAnswersAreShort)
{
    cIdentityObject Unit;
    // Empty answers are still answers: the unit counts as found, and the fields keep the values
    // they had before the enquiry.
    for (auto &[Method, Answer] : Unit.mAnswers)
        Answer.clear();
    Unit.mAnswers[265] = {1, 1, 0, 1};
    cCountingDiscovery Discovery;
    Deliver();
    EXPECT_TRUE(Discovery.IsIdentityFound());
    const sUnitInformation &Found = Discovery.GetUnit();
    EXPECT_EQ(Found.mUnitType, nZemUnitType::NUMBER_OF_ZEM_UNIT_TYPES);
    EXPECT_EQ(Found.mBootStatus, 6);
    EXPECT_EQ(Found.mExpansionModuleType, EXPANSION_MODULE_NONE);
    // Four bytes came for six switches, so the last two stay off.
    EXPECT_THAT(Found.mDIPSwitches, ElementsAre(true, true, false, true, false, false));
}

TEST_F(cDiscoveryTest, LooksAgainForAUnitThatIsNotThere)
{
    cCountingDiscovery Discovery(3);
    // The next attempt comes with tick 125. The unit appears after tick 124, too late for the
    // first attempt, and is found one tick later.
    Tick(124);
    cIdentityObject Unit;
    EXPECT_EQ(Discovery.mCompleted, 0);
    Tick();
    EXPECT_EQ(Discovery.mCompleted, 1);
    EXPECT_TRUE(Discovery.IsIdentityFound());
}

TEST_F(cDiscoveryTest, GivesUpAfterTheLastAttempt)
{
    {
        cCountingDiscovery Discovery(1);
        Deliver();
        EXPECT_EQ(Discovery.mCompleted, 0);
        // With a single attempt allowed, the end comes without the wait of 125 ticks between
        // attempts.
        Tick(2);
        EXPECT_EQ(Discovery.mCompleted, 1);
        EXPECT_FALSE(Discovery.IsIdentityFound());
    }
    // A unit that refuses to answer.
    cIdentityObject Unit;
    Unit.mAnswers.erase(259);
    cCountingDiscovery Discovery(3);
    Deliver();
    // A refusal leads to the next attempt at once: all three happen within one Deliver, without a
    // tick. The enquiry is then completed without an identity.
    EXPECT_EQ(std::ranges::count(Unit.mQuestions, 259), 3);
    EXPECT_EQ(Discovery.mCompleted, 1);
    EXPECT_FALSE(Discovery.IsIdentityFound());
}

TEST_F(cDiscoveryTest, LooksAgainWhenTheConnectionEndsMeanwhile)
{
    // Deaf, so that the enquiry stays under way.
    cRecordingObject Deaf("Box Identification");
    cCountingDiscovery Discovery(2);
    Deliver();
    EXPECT_THAT(Deaf.Received(256), ElementsAre(ElementsAre()));
    // The end of a connection other than the one to the unit changes nothing, so even after 125
    // ticks there is no second question.
    Discovery.ConnectionTerminated(7, false);
    Tick(125);
    EXPECT_EQ(Deaf.Received(256).size(), 1u);
    // The end of the unit's own connection uses up the attempt, and the question is repeated after
    // the usual wait. When the same happens to the second and last attempt, the discovery
    // completes without an identity.
    Discovery.ConnectionTerminated(LOCAL_CONNECTION, true);
    Tick(125);
    EXPECT_EQ(Deaf.Received(256).size(), 2u);
    Discovery.ConnectionTerminated(LOCAL_CONNECTION, true);
    Tick();
    EXPECT_EQ(Discovery.mCompleted, 1);
    EXPECT_FALSE(Discovery.IsIdentityFound());
}

TEST_F(cDiscoveryTest, SendsCommandsToTheUnit)
{
    cIdentityObject Unit;
    cCountingDiscovery Discovery;
    Deliver();
    Discovery.SetUnitName("A name of more than 16");
    sNetworkSettings Settings = {false, "10.0.0.5", "255.0.0.0", "10.0.0.1", "10.0.0.2", ""};
    Discovery.SetNetworkSettings(Settings);
    Discovery.RequestSyncFS();
    Discovery.RequestReboot();
    Deliver();
    // Throws if no such message was received, which fails the test. The unit has no answers for
    // these commands and refuses them, but records them all the same.
    const auto ReceivedBytes = [&](UWORD Method) {
        const std::vector<int> Data = Unit.Received(Method).at(0);
        return std::vector<UBYTE>(Data.begin(), Data.end());
    };
    // 16 characters of the name are sent, followed by a NUL.
    EXPECT_EQ(ReceivedBytes(260), Text("A name of more t", 17));
    // The address fields are filled up with blanks, in the same layout in which the unit sends its
    // settings.
    EXPECT_EQ(ReceivedBytes(262), std::vector<UBYTE>{0} + Text("10.0.0.5", 16, ' ') + Text("255.0.0.0", 16, ' ') +
                                      Text("10.0.0.1", 16, ' ') + Text("10.0.0.2", 16, ' ') + Text("", 16, ' '));
    EXPECT_THAT(ReceivedBytes(264), ElementsAre());
    EXPECT_THAT(ReceivedBytes(266), ElementsAre());
    // The discovery object takes over the new values itself, with the name cut as it was sent; the
    // unit never sent them back.
    EXPECT_EQ(Discovery.GetUnit().mUnitName, "A name of more t");
    EXPECT_TRUE(Discovery.GetUnit().mNetworkSettings == Settings);
}

} // namespace
