/*
 * Runs the unit's link to its expanders against scripted devices, which record each message by its
 * command number and can lose replies, fall silent or restart. A test adds devices, lets time pass
 * with Run or RunSeconds, and then looks at the slots that the link publishes, at what a device
 * got, or at its state. Discovery, setup and repetition all happen while time passes, so the
 * lengths of the waits are part of what is tested. After PullCable the speed of the link has to be
 * set again before anything can be found.
 */
#include "ExpansionTest.h"

#include "unit/dsp/CoeffLookup.h"

namespace {

constexpr char LINK[] = "Gable Net Object";
// Bytes of a slot's status.
constexpr int PRESENT = 9, UPDATE_STATE = 14, FIRST_INPUT = 28, PRODUCT = 30;

class cExpanderLinkTest : public cExpansionTest {
protected:
    cExpanderLinkTest() { Start(); }

    // Each slot has a parameter of its own from 4117 on, so slot 8, where a hub goes, is 4125.
    static std::vector<int> Slot(int Number) { return Value(LINK, UWORD(4117 + Number)); }
    // Slots 0 to 7 are for expanders, 8 and 9 for hubs. The list is in rising order, whatever the
    // order in which devices were found.
    static std::vector<int> Present()
    {
        std::vector<int> Slots;
        for (int Number = 0; Number < 10; ++Number) {
            if (Slot(Number)[PRESENT])
                Slots.push_back(Number);
        }
        return Slots;
    }

    static std::string Preamp(int Input) { return FormatText("Unit Tether Analogue Input, Number %02d", Input + 1); }
    // Three messages in a row without time between them, so a device should get one message with
    // the final state. The gain counts from 0x80: 30 dB is 0x9E.
    void SetPreamp(int Input, int dB, bool Pad, bool PhantomPower)
    {
        Send(Preamp(Input), 0x1001, {UBYTE(0x80 + dB), 0});
        Send(Preamp(Input), 0x1004, {Pad});
        Send(Preamp(Input), 0x1003, {PhantomPower});
    }

    cScriptedLink &mLink = mBus->mTether;
};

TEST_F(cExpanderLinkTest, AnExpanderIsFoundSetUpOnceAndPublished)
{
    // Set up already at the start, before there is any device on the link.
    EXPECT_EQ(mLink.mRegisters[0x1300], (tBytes{255, 255, 255, 255, 0, 0, 255, 255, 0, 0, 0, 0, 0, 0, 0xDD, 0}));
    // Set before the expander exists. It has to get this state with its first setup, and only
    // once.
    SetPreamp(1, 30, true, true);
    auto &Alpha = mLink.Add(cScriptedLink::StrandAlpha({1, 2, 3, 4}));
    RunSeconds(6);

    EXPECT_THAT(Slot(0), ElementsAre(0, 0, 0, 0, 4, 0xC4, 3, 2, 0x41, 1, 1, 0, 0, 0, 0, 1, 1, 0, 1, 1, 0, 0, 1, 2, 3, 4,
                                     0, 0, 0, 0, 0));
    EXPECT_THAT(Value(LINK, 4116), ElementsAre(1, 0, 0, 0, 0));
    EXPECT_EQ(mLink.mRegisters[0x1900], tBytes{2});
    // The card's number, then its inputs from the last to the first, so input 1 is the last byte
    // but one. In the byte before it, two bits for each input hold pad and phantom power: 0x0C are
    // the bits 2 and 3.
    EXPECT_THAT(Alpha.Got(9), ElementsAre(tBytes{0, 0x48, 0x48, 0, 0x48, 0x48, 0x48, 0x48, 0x0C, 0x16, 0x48}));
    EXPECT_THAT(Alpha.Got(22), ElementsAre(tBytes{1}));
    EXPECT_THAT(Alpha.Got(20), ElementsAre(tBytes{2, 0, 0, 0, 0}));
    EXPECT_THAT(Alpha.Got(21), ElementsAre(tBytes{3, 0, 0x11, 0x11, 0x0F}));
    EXPECT_THAT(Alpha.Got(38), IsEmpty());

    Send("Unit Tether Digital Input, Number 10", 0x1000, {1});
    Send("Unit Tether Digital Output, Number 14", 0x1000, {1});
    Alpha.mCardsThatAsk = 0x02;
    RunSeconds(2);
    EXPECT_EQ(Alpha.Got(20).back(), (tBytes{2, 0x02, 0, 0, 0}));
    EXPECT_EQ(Alpha.Got(21).back(), (tBytes{3, 0x08, 0x11, 0x41, 0x0D}));
    EXPECT_THAT(Alpha.Got(22), SizeIs(2));
}

TEST_F(cExpanderLinkTest, EveryKindOfPreampGetsItsOwnBytesAndTheRestOfItsGainDigitally)
{
    // Inputs are counted in cards of eight: 15 is the last of card 1 and 24 the first of card 3 on
    // most devices, but of card 2 with twelve on a card. As the bytes run backwards, input 15
    // comes first with 0x77 and input 24 last with 0x64. What the preamp cannot do itself is left
    // to the digital gain.
    const struct {
        const char *mName;
        sScriptedExpander mExpander;
        UBYTE mPHY;
        int mInput;
        int mdB;
        UBYTE mCommand;
        tBytes mBytes;
        GAIN mDigitalGain;
    } CASES[] = {
        {"eight on a card, gain beyond the range",
         cScriptedLink::StrandBeta(),
         cScriptedLink::MBIT_100,
         15,
         70,
         9,
         {1, 0x77, 0x48, 0xC0, 0x48, 0x48, 0x48, 0x48, 0, 0x48, 0x48},
         2278},
        {"deluxe",
         cScriptedLink::StrandAlpha({0, 7}),
         cScriptedLink::MBIT_100,
         15,
         31,
         23,
         {1, 10, 0x3E, 1, 0x31, 1, 0x31, 1, 0x31, 1, 0x31, 1, 0x31, 1, 0x31, 1, 0x31},
         0},
        {"twelve on a card",
         cScriptedLink::GableAlpha(),
         cScriptedLink::MBIT_1000,
         24,
         20,
         9,
         {2, 0xF0, 0x48, 0x48, 0x48, 0x48, 0, 0x48, 0x48, 0xF0, 0x48, 0x48, 0x48, 0x48, 3, 0x48, 0x64},
         153},
        {"Drift",
         cScriptedLink::Rook(0),
         cScriptedLink::MBIT_100,
         16,
         30,
         9,
         {2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x06, 0x16},
         0},
    };
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mName);
        mLink.mPHY = Case.mPHY;
        const auto &Expander = mLink.Add(Case.mExpander);
        RunSeconds(4);
        // The setup after discovery has used the same command, so only what comes after it is
        // counted.
        const std::size_t Before = Expander.Got(Case.mCommand).size();
        SetPreamp(Case.mInput, Case.mdB, true, true);
        Run(10);
        ASSERT_THAT(Expander.Got(Case.mCommand), SizeIs(Before + 1)) << "The last of three edits replaces the others";
        EXPECT_EQ(Expander.Got(Case.mCommand).back(), Case.mBytes);
        ULONG Coefficient = 0;
        mMapper->TakeChangedCoefficient(cChannelMapper::TETHER_INPUTS, UWORD(Case.mInput), Coefficient);
        EXPECT_EQ(Coefficient, COEFF_LOOKUP.GetCoeffS4d27(Case.mDigitalGain));

        // The next case must find an empty link, and the unit has to notice that this device is
        // gone.
        mLink.PullCable();
        mLink.mExpanders.clear();
        RunSeconds(2);
        EXPECT_THAT(Present(), IsEmpty());
    }
}

TEST_F(cExpanderLinkTest, OnlyAPreampIsMutedAndGetsItsDigitalGainBack)
{
    mLink.Add(cScriptedLink::StrandAlpha({1, 3}));
    SetPreamp(0, 60, false, false);
    RunSeconds(4);
    const auto NewCoefficient = [&](UWORD Input) {
        ULONG Coefficient = 0;
        // Taking a coefficient also clears its mark as changed, so a second call tells whether
        // something new has come since.
        const bool IsNew = mMapper->TakeChangedCoefficient(cChannelMapper::TETHER_INPUTS, Input, Coefficient);
        return IsNew ? std::optional(Coefficient) : std::nullopt;
    };
    for (const UWORD Input : {0, 8}) {
        // Uses up what the setup has left, so that the checks below see the muting alone.
        NewCoefficient(Input);
        mExpansion->Tether()->MuteInput(Input);
    }
    EXPECT_EQ(NewCoefficient(0), 0u);
    // Input 8 is the first on the second card, which has no preamps, so muting leaves it alone.
    EXPECT_EQ(NewCoefficient(8), std::nullopt);
    mExpansion->Tether()->UnMuteInput(0);
    EXPECT_EQ(NewCoefficient(0), COEFF_LOOKUP.GetCoeffS4d27(2278));
}

TEST_F(cExpanderLinkTest, AHubThatFallsSilentIsDroppedFromACardsLink)
{
    // The unit looks for its card at the start, so it is started once more after the card was put
    // in.
    mBus->mSlot.mCardId = 0x28;
    Start();
    cScriptedLink &Link = mBus->mSlot.mLink;
    Link.mPHY = cScriptedLink::MBIT_1000;
    auto &Hub = Link.Add(cScriptedLink::StrandHub());
    const auto IsPresent = [] { return Value("Port B Plus Coil Option Card", 4125)[PRESENT]; };
    RunSeconds(15);
    // The hub is kept for the first 8 seconds of silence and gone after 12, so single lost answers
    // do not drop it.
    Hub.mIsReachable = false;
    RunSeconds(8);
    EXPECT_TRUE(IsPresent());
    RunSeconds(4);
    EXPECT_FALSE(IsPresent());
}

TEST_F(cExpanderLinkTest, ACascadedExpanderGoesWithTheWayToIt)
{
    auto &First = mLink.Add(cScriptedLink::StrandBeta());
    auto &Second = mLink.Add(cScriptedLink::StrandBeta());
    mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(4);
    // There are three devices but room for two in a chain. The second one's inputs follow the 16
    // of the first.
    EXPECT_THAT(Present(), ElementsAre(0, 1));
    EXPECT_EQ(Slot(1)[FIRST_INPUT], 16);
    EXPECT_THAT(Second.Got(38), ElementsAre(tBytes{0}));
    mLink.mExpanders.pop_back();

    // The way to the second device is lost in two manners: its link goes, which clears a bit and
    // makes 0x33 into 0x31, or the first stops passing data through while the link still looks
    // well. Either way the first must stay.
    for (const bool TurnsRedundant : {false, true}) {
        Second.mIsReachable = false;
        Second.mSlot.reset();
        First.mThruMode = !TurnsRedundant;
        First.mStatusBits = TurnsRedundant ? 0x33 : 0x31;
        RunSeconds(2);
        EXPECT_THAT(Present(), ElementsAre(0));

        Second.mIsReachable = First.mThruMode = true;
        First.mStatusBits = 0x33;
        RunSeconds(3);
        EXPECT_THAT(Present(), ElementsAre(0, 1));
    }
}

TEST_F(cExpanderLinkTest, TwoHubsAreRedundantWaysToTheirExpanders)
{
    mLink.mPHY = cScriptedLink::MBIT_1000;
    auto &Primary = mLink.Add(cScriptedLink::StrandHub());
    auto &Secondary = mLink.Add(cScriptedLink::StrandHub());
    mLink.Add(cScriptedLink::StrandHub());
    auto &Beta = mLink.Add(cScriptedLink::StrandBeta(3));
    // A port number that no hub has. This device must not get a slot.
    mLink.Add(cScriptedLink::StrandBeta(200));
    // Old firmware counts ports in twos.
    mHardware.mImages.erase(IMAGE_STRAND_ALPHA);
    ExpectErrorTrace("Updating of Strand-Alpha devices is not supported.");
    mLink.Add({1, {'1', '9'}, {1}, 1});
    RunSeconds(5);
    EXPECT_EQ(mLink.mRegisters[0x0202], tBytes{1});
    // Behind a hub, a port's slot is twice its number, so port 3 gives slot 6. The device with old
    // firmware reports 1 and belongs in slot 4. Hubs take 8 and 9, and the third finds no place.
    EXPECT_THAT(Present(), ElementsAre(4, 6, 8, 9));
    // Each slot has 16 inputs, so slot 6 starts at 6 * 16 = 96.
    SetPreamp(96, 30, false, false);
    Run(5);
    EXPECT_EQ(Beta.Got(9).back().back(), 0x16);

    // Bit 3 is port 3. While one hub still reaches it, the expander stays; only the loss on both
    // drops it.
    Primary.mPortsWithoutLink = 0x08;
    RunSeconds(2);
    EXPECT_THAT(Present(), ElementsAre(4, 6, 8, 9));
    Secondary.mPortsWithoutLink = 0x08;
    RunSeconds(2);
    EXPECT_THAT(Present(), ElementsAre(4, 8, 9));
    mLink.PullCable();
    RunSeconds(1);
    EXPECT_THAT(Present(), IsEmpty());
}

TEST_F(cExpanderLinkTest, DriftDevicesAreToldTheirPlaceAndKeepCoilDevicesOut)
{
    auto &First = mLink.Add(cScriptedLink::Rook(0));
    auto &Second = mLink.Add(cScriptedLink::Rook(1));
    mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(4);
    EXPECT_EQ(mLink.mRegisters[0x1900], tBytes{6});
    // The order counts as well: the first device hears where it stands before the second is dealt
    // with, and the last message of each repeats its place.
    EXPECT_THAT(First.Got(7), ElementsAre(tBytes{36, 0}, tBytes{12, 0}, tBytes{4, 0}, tBytes{39, 3}, tBytes{5, 0}));
    EXPECT_THAT(Second.Got(7), ElementsAre(tBytes{48, 1}, tBytes{4, 1}, tBytes{39, 3}, tBytes{5, 1}));
    EXPECT_EQ(Slot(1)[FIRST_INPUT], 24);
    // The first device has 24 inputs, or three cards of eight, numbered 0 to 2. The second one's
    // cards go on from 3.
    EXPECT_THAT(Second.Got(9), testing::Contains(testing::Truly([](auto &Card) { return Card[0] == 3; })));
    EXPECT_FALSE(mLink.mExpanders.back().mSlot);
}

TEST_F(cExpanderLinkTest, ADisplayGetsEightCharactersOfEachText)
{
    auto &Beta = mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(3);
    // One lost reply makes the unit send the same text again, so the payload has to arrive twice
    // and unchanged.
    Beta.mLostReplies[27] = 1;
    static_cast<cExpanderPort *>(mExpansion->Tether())
        ->Link()
        .AddLCDDataMessage(0, {true, 5, {"Stage left", "Hi"}, {6, 7}});
    RunSeconds(2);
    // Texts are cut to eight characters or filled up with zeros: "Stage left" becomes "Stage le",
    // and "Hi" is followed by six zeros.
    const tBytes Payload = {1, 5, 'S', 't', 'a', 'g', 'e', ' ', 'l', 'e', 'H', 'i', 0, 0, 0, 0, 0, 0, 6, 7};
    EXPECT_THAT(Beta.Got(27), ElementsAre(Payload, Payload));
}

TEST_F(cExpanderLinkTest, AMessageWithoutReplyIsSentAgainButNeverAfterANewerOne)
{
    auto &Beta = mLink.Add(cScriptedLink::StrandBeta());
    Beta.mLostReplies[3] = 2;
    RunSeconds(5);
    EXPECT_THAT(Beta.Got(3), SizeIs(3));
    EXPECT_THAT(Present(), ElementsAre(0));

    // One more message than replies are lost: even after 20 the unit goes on until an answer
    // comes.
    for (const auto &[Lost, Sent] : {std::pair(1, 2u), {20, 21u}}) {
        Beta.mReceived.clear();
        Beta.mLostReplies[9] = Lost;
        SetPreamp(0, 30, false, false);
        RunSeconds(10);
        EXPECT_THAT(Beta.Got(9), SizeIs(Sent));
    }

    Beta.mReceived.clear();
    Beta.mLostReplies[9] = 1;
    SetPreamp(0, 40, false, false);
    // Long enough for the first setting to go out and its reply to be lost, but too short for the
    // repetition.
    Run(2);
    SetPreamp(0, 20, false, false);
    RunSeconds(2);
    // Two and not three: the newer setting takes the place of the repetition. Otherwise the old
    // gain could arrive last and stay.
    ASSERT_THAT(Beta.Got(9), SizeIs(2));
    EXPECT_EQ(Beta.Got(9).back().back(), 0x64);
}

TEST_F(cExpanderLinkTest, ADeviceThatMissedASettingGetsItAsSoonAsItAnswers)
{
    for (const sScriptedExpander &Model : {cScriptedLink::StrandBeta(), cScriptedLink::Rook(0)}) {
        auto &Expander = mLink.Add(Model);
        RunSeconds(4);
        SetPreamp(0, 30, false, true);
        RunSeconds(1);
        Expander.mIsReachable = false;
        // This change is made while the device cannot hear it. The device keeps its phantom power
        // on its own, so only a later message can switch it off.
        SetPreamp(0, 30, false, false);
        RunSeconds(3);
        Expander.mIsReachable = true;
        RunSeconds(2);
        EXPECT_FALSE(Expander.HasPhantomPower(0));

        mLink.PullCable();
        mLink.mExpanders.clear();
        RunSeconds(2);
    }
}

TEST_F(cExpanderLinkTest, ALateReplyConfirmsNoNewerSetting)
{
    constexpr UWORD TRANSMIT = 0x1700;

    auto &Beta = mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(4);
    Beta.mLostReplies[9] = 1;
    SetPreamp(0, 30, false, true);
    Run(1);
    // Kept for its third byte, the number by which a reply names its message.
    const tBytes Sent = mLink.mRegisters[TRANSMIT];
    ASSERT_EQ(Sent[3], 9);

    // It is to be sent again, behind all these.
    for (int Message = 0; Message < 200; ++Message)
        static_cast<cExpanderPort *>(mExpansion->Tether())->Link().AddLCDDataMessage(0, {});
    Run(15);
    // The newer setting goes out under another number and is lost on the way, so the device still
    // has phantom power on.
    SetPreamp(0, 30, false, false);
    Beta.mLostMessages[9] = 1;
    while (Beta.mLostMessages[9] > 0)
        Run(1);
    // The reply to the first message comes only now: four bytes follow the length, with slot 0 and
    // the old message's number. If the unit took it for the newer setting, it would never send
    // that again.
    mLink.mInbox.push_back({4, 0, Sent[2], 14, 0});
    RunSeconds(2);
    EXPECT_FALSE(Beta.HasPhantomPower(0));
}

TEST_F(cExpanderLinkTest, ACardGetsNothingThatWasMeantForAnotherKind)
{
    auto &Alpha = mLink.Add(cScriptedLink::StrandAlpha({1}));
    RunSeconds(4);
    // Keeps the setting unconfirmed, so that it is still being repeated when the card is
    // exchanged.
    Alpha.mLostReplies[9] = 100;
    SetPreamp(0, 30, false, true);
    RunSeconds(1);
    Alpha.mCards[0] = 7;
    RunSeconds(3);
    EXPECT_EQ(Alpha.mReceived.back().first, 8) << "Only its status is still asked for";
    EXPECT_FALSE(Alpha.HasPhantomPower(0));
}

TEST_F(cExpanderLinkTest, AnotherKindOfExpanderStartsWithoutPhantomPower)
{
    // Puts another device on the link and tells whether it has phantom power on input 0. The pause
    // lets the unit see the link without a device, and the speed is set anew after it.
    const auto Replace = [&](const sScriptedExpander &Model) {
        mLink.PullCable();
        mLink.mExpanders.clear();
        RunSeconds(2);
        mLink.mPHY = cScriptedLink::MBIT_100;
        const auto &Expander = mLink.Add(Model);
        RunSeconds(5);
        return Expander.HasPhantomPower(0);
    };
    const sScriptedExpander Beta = cScriptedLink::StrandBeta(), Gamma = {12, {'3', '4'}, {10, 10}};
    const sScriptedExpander Rook = cScriptedLink::Rook(0), Bastion = cScriptedLink::Rook(2);
    for (const auto &[Old, New] : {std::pair(Beta, Gamma), {Rook, Bastion}}) {
        Replace(Old);
        SetPreamp(0, 30, false, true);
        // The same kind of device gets its power back after a pause, so the setting was kept. That
        // makes the next line a real test: it is the change of kind that switches it off.
        EXPECT_TRUE(Replace(Old));
        EXPECT_FALSE(Replace(New));
    }
}

TEST_F(cExpanderLinkTest, AHubIsFoundThatTookTheCableOfAnExpanderAtOnce)
{
    mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(5);
    EXPECT_THAT(Present(), ElementsAre(0));
    // No time passes between removal and exchange, so the unit sees a new speed but never a link
    // without a device.
    mLink.mExpanders.clear();
    mLink.Add(cScriptedLink::StrandHub());
    mLink.mPHY = cScriptedLink::MBIT_1000;
    RunSeconds(6);
    EXPECT_THAT(Present(), ElementsAre(8));
}

TEST_F(cExpanderLinkTest, PhantomPowerOutlastsARestartWhereADeviceBehindHasTheSameNumbers)
{
    auto &Alpha = mLink.Add(cScriptedLink::StrandAlpha({1, 1, 1, 1}));
    mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(5);
    EXPECT_THAT(Present(), ElementsAre(0, 1));
    // Four cards of eight inputs reach beyond 15, into the numbers of the next slot. Input 20 is
    // on Alpha's third card, and what the Beta behind it reports at the restart must not switch it
    // off.
    SetPreamp(20, 30, false, true);
    Start();
    RunSeconds(7);
    EXPECT_THAT(Present(), ElementsAre(0, 1));
    EXPECT_TRUE(Alpha.HasPhantomPower(20));
}

TEST_F(cExpanderLinkTest, AUnitThatIsSwitchedOnLeavesAnothersExpandersAlone)
{
    mBus->mSlot.mCardId = 0x28;
    for (cScriptedLink *const Link : {&mLink, &mBus->mSlot.mLink}) {
        Link->mPHY = cScriptedLink::MBIT_1000;
        auto &Hub = Link->Add(cScriptedLink::StrandHub());
        // The hub has its slot from the other unit, so this one must not send it command 1.
        Hub.mSlot = 8;
        // The other unit's discoveries, once a second, may come at any moment of this one's round.
        for (const int Moment : {0, 25, 49}) {
            SCOPED_TRACE(Moment);
            // Otherwise the value from the round before would make the link look ready before the
            // unit has set it up.
            Link->mRegisters.clear();
            Start();
            for (int Ticks = 0; Ticks < 250; ++Ticks) {
                const bool IsHeard = Link->mRegisters[0x1900] == tBytes{3};
                if (IsHeard && Ticks % 50 == Moment)
                    Link->mInbox.push_back({15, 255, 0, 2, 'D', 'i', 's', 'c', 'o', 'v', 'e', 'r', 'y', 'V', '2', 0});
                Run(1);
            }
            EXPECT_THAT(Hub.Got(1), IsEmpty());
        }
    }
}

TEST_F(cExpanderLinkTest, TwoDevicesThatBelieveInOneSlotAreToldApart)
{
    mLink.mPHY = cScriptedLink::MBIT_1000;
    const auto &Hub = mLink.Add(cScriptedLink::StrandHub());
    auto &First = mLink.Add(cScriptedLink::StrandBeta(1));
    First.mWay = &Hub;
    RunSeconds(5);
    EXPECT_THAT(Present(), ElementsAre(2, 8));

    // It keeps its power and its slot while another takes its place.
    First.mIsPlugged = false;
    RunSeconds(2);
    auto &Second = mLink.Add(cScriptedLink::StrandBeta(1));
    Second.mWay = &Hub;
    RunSeconds(5);
    EXPECT_EQ(Second.mSlot, 2);
    // It still believes in slot 2, which now belongs to the other. Port 2 should give it slot 4.
    First.mPort = 2;
    First.mIsPlugged = true;
    RunSeconds(10);
    EXPECT_THAT(Present(), ElementsAre(2, 4, 8));
    // Slot 2 starts at input 32. With both devices still in one slot, both would get the power.
    SetPreamp(32, 30, false, true);
    RunSeconds(1);
    EXPECT_TRUE(Second.HasPhantomPower(0));
    EXPECT_FALSE(First.HasPhantomPower(0));
}

TEST_F(cExpanderLinkTest, ADeviceThatForgotItsSlotIsTakenAnew)
{
    auto &First = mLink.Add(cScriptedLink::StrandBeta());
    auto &Second = mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(5);
    // The slots alone would not do: a device that lost its settings has to get them back, and the
    // other must not get them by mistake.
    const auto ExpectSetUp = [&] {
        EXPECT_THAT(Present(), ElementsAre(0, 1));
        EXPECT_EQ(First.mSlot, 0);
        EXPECT_EQ(Second.mSlot, 1);
        EXPECT_TRUE(First.HasPhantomPower(0));
        EXPECT_FALSE(Second.HasPhantomPower(0));
    };
    SetPreamp(0, 30, false, true);
    RunSeconds(1);
    ExpectSetUp();

    // A cable that was out for less than the unit's look at it.
    First.Restart();
    Second.Restart();
    RunSeconds(6);
    ExpectSetUp();

    // The unit's program has started anew, and the devices have not.
    Start();
    RunSeconds(6);
    ExpectSetUp();
}

TEST_F(cExpanderLinkTest, ALostReplyDoesNotSwapTheDevicesOfAChain)
{
    auto &First = mLink.Add(cScriptedLink::StrandBeta());
    auto &Second = mLink.Add(cScriptedLink::StrandBeta());
    // The reply to the first device's command 2 is lost. The device knows its slot then but the
    // unit does not, and must not give that slot to the second.
    First.mLostReplies[2] = 1;
    RunSeconds(6);
    EXPECT_EQ(First.mSlot, 0);
    EXPECT_EQ(Second.mSlot, 1);

    for (const int Lost : {1, 3}) {
        mLink.PullCable();
        RunSeconds(2);
        mLink.mPHY = cScriptedLink::MBIT_100;
        First.mLostReplies[2] = Lost;
        RunSeconds(7);
        EXPECT_EQ(First.mSlot, 0);
        EXPECT_EQ(Second.mSlot, 1);
    }
}

TEST_F(cExpanderLinkTest, OneThatWasAloneMakesRoomForADeviceThatCanOnlyBeFirstIfItCanFollow)
{
    for (const bool CanFollow : {false, true}) {
        auto &First = mLink.Add(cScriptedLink::Rook(0));
        const auto &Second = mLink.Add(cScriptedLink::Rook(CanFollow ? 1 : 0));
        // The second device is alone at first and takes slot 0. Then the first appears ahead of
        // it. Only a device that can follow gives up slot 0 and moves to 1; otherwise it stays and
        // the newcomer gets nothing.
        First.mIsPlugged = false;
        RunSeconds(5);
        EXPECT_EQ(Second.mSlot, 0);

        mLink.PullCable();
        RunSeconds(2);
        First.mIsPlugged = true;
        mLink.mPHY = cScriptedLink::MBIT_100;
        RunSeconds(6);
        EXPECT_EQ(First.mSlot, CanFollow ? std::optional<UBYTE>(0) : std::nullopt);
        EXPECT_EQ(Second.mSlot, CanFollow ? 1 : 0);

        mLink.PullCable();
        mLink.mExpanders.clear();
        RunSeconds(2);
        mLink.mPHY = cScriptedLink::MBIT_100;
    }
}

TEST_F(cExpanderLinkTest, AnUpdateWritesTheWholeImageAndTheDeviceComesBack)
{
    // 9000 bytes more than the image had, in a pattern that repeats after 251, so that a block
    // that is missing or at a wrong address shows in the comparison.
    auto &Image = mHardware.mImages[IMAGE_STRAND_BETA];
    for (int i = 0; i < 9000; ++i)
        Image.push_back(UBYTE(i % 251));
    Link({4117, 0x1000, LINK, "Client"});
    auto &Beta = mLink.Add({.mModel = 4, .mVersion = {'4', '4'}, .mCards = {13, 13}, .mVersionOfImage = {'4', '5'}});
    // Blocks are sent again after lost replies, and a repetition must not shift those after it.
    Beta.mLostReplies[6] = 3;
    RunSeconds(12);

    tBytes Flash;
    for (ULONG Byte = 0; Byte < Image.size(); ++Byte)
        Flash.push_back(Beta.mFlash[0x80000 + Byte]);
    EXPECT_EQ(Flash, Image);
    std::vector<int> States;
    // The status is published more often than the state changes, so equal states in a row count
    // once. The update goes through 1, 2 and 3 and back to 0.
    for (const auto &Status : mClient.Received(0x1000)) {
        if (States.empty() || States.back() != Status[UPDATE_STATE])
            States.push_back(Status[UPDATE_STATE]);
    }
    EXPECT_THAT(States, ElementsAre(1, 2, 3, 0));
    EXPECT_THAT(Present(), ElementsAre(0));
    EXPECT_THAT(Beta.Got(38), ElementsAre(tBytes{1}));
}

TEST_F(cExpanderLinkTest, AnImageWithAHoleIsNeverCalledComplete)
{
    auto &Rook = mLink.Add({.mModel = 0, .mVersion = {1, 0x31}, .mVersionOfImage = {1, 0x32}});
    mHardware.mImages[IMAGE_ROOK_ALPHA].resize(16);
    // The first eight blocks get no reply. The unit must repeat the first one and not go on to the
    // next, and give up in the end without calling the image complete.
    Rook.mLostReplies = {{39, 100}, {6, 8}};
    RunSeconds(10);
    EXPECT_THAT(Rook.Got(6),
                testing::AllOf(SizeIs(8), testing::Each(testing::Truly([](auto &Data) { return !Data[0]; }))));
    RunSeconds(5);
    // The lost replies are used up after eight, so the second attempt needs two more messages for
    // the 16 bytes.
    EXPECT_THAT(Rook.Got(6), SizeIs(10)) << "It is written again, from the start";
    EXPECT_THAT(Present(), ElementsAre(0));
    EXPECT_EQ(Slot(0)[UPDATE_STATE], 0);
}

TEST_F(cExpanderLinkTest, ADeviceThatCannotBeUpdatedIsUsedAsItIs)
{
    const struct {
        const char *mName;
        std::size_t mTries;
        bool mConfirmsEnd = true;
        std::map<UBYTE, int> mLostReplies = {};
    } CASES[] = {
        {"it is updated, but reports another version", 1},
        {"it restarts without a word, and reports another version", 3, false},
        {"it never enters the update mode", 3, true, {{5, 1000}}},
    };
    ExpectErrorTrace("The Strand-Beta in slot 0 still has other firmware after its update. It is used as it is.");
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mName);
        mLink.mExpanders.clear();
        Start();
        // The new image reports the old version, so the update never seems to have worked. Without
        // a limit the unit would go on with it for ever.
        auto &Beta = mLink.Add({.mModel = 4,
                                .mVersion = {'4', '4'},
                                .mCards = {9, 9},
                                .mLostReplies = Case.mLostReplies,
                                .mConfirmsEnd = Case.mConfirmsEnd,
                                .mVersionOfImage = {'4', '4'}});
        // Fifteen minutes in all: five seconds of each are run tick by tick, and the clock is
        // moved over the rest.
        for (int Minute = 0; Minute < 15; ++Minute) {
            RunSeconds(5);
            mBus->Wait(std::chrono::seconds(55));
        }
        EXPECT_THAT(Beta.Got(5), SizeIs(Case.mTries));
        // One message for each of the two cards: the device is in use in spite of its firmware.
        EXPECT_THAT(Beta.Got(9), SizeIs(2));
    }
}

TEST_F(cExpanderLinkTest, TheDevicesOfAChainAreUpdatedOneAfterTheOther)
{
    auto &First = mLink.Add({.mModel = 4, .mVersion = {'4', '4'}, .mCards = {9, 9}, .mVersionOfImage = {'4', '5'}});
    auto &Second = mLink.Add(First);
    // Set after the copy was made, or the second device would have it, too, and restart itself.
    // Whatever restarts the first also cuts off the one behind it.
    First.mRestarts = [&] { Second.Restart(); };
    RunSeconds(12);
    EXPECT_THAT(Present(), ElementsAre(0, 1));
    for (const sScriptedExpander *Device : {&First, &Second}) {
        EXPECT_THAT(Device->Got(5), SizeIs(1));
        EXPECT_THAT(Device->Got(9), SizeIs(2));
    }
}

TEST_F(cExpanderLinkTest, AnUpdateThatHangsKeepsNobodyElseOut)
{
    // The reply to the start of the update is lost, so the device stays in state 2.
    mLink.Add({.mModel = 4, .mVersion = {'4', '4'}, .mLostReplies = {{5, 1}}});
    RunSeconds(4);
    EXPECT_EQ(Slot(0)[UPDATE_STATE], 2);
    mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(4);
    EXPECT_THAT(Present(), ElementsAre(0, 1));
    mBus->Wait(std::chrono::seconds(200));
    Run(1);
    // The hanging device is dropped in the end, and the one behind it keeps its slot.
    EXPECT_THAT(Present(), ElementsAre(1));
}

TEST_F(cExpanderLinkTest, OneThatFallsSilentDuringItsUpdateLeavesTheLinkToTheOthers)
{
    // Long enough for the update still to be going on when the device falls silent.
    mHardware.mImages[IMAGE_STRAND_BETA].resize(100000);
    auto &First = mLink.Add(cScriptedLink::StrandBeta());
    auto &Second = mLink.Add({.mModel = 4, .mVersion = {'4', '4'}, .mCards = {9, 9}});
    RunSeconds(6);
    for (int Seconds = 0; Seconds < 24; ++Seconds) {
        if (Seconds == 4) {
            EXPECT_EQ(Slot(1)[UPDATE_STATE], 2);
            Second.mIsReachable = false;
        }
        // A new setting for the first device each second, and it has to arrive within that second,
        // whatever the update is doing.
        SetPreamp(0, 30, false, Seconds % 2);
        RunSeconds(1);
        EXPECT_EQ(First.HasPhantomPower(0), Seconds % 2) << Seconds;
    }
    EXPECT_THAT(Present(), ElementsAre(0));
}

TEST_F(cExpanderLinkTest, WithoutAnImageADeviceKeepsItsFirmware)
{
    mHardware.mImages.clear();
    ExpectErrorTrace("Updating of Strand-Beta devices is not supported.");
    auto &Beta = mLink.Add({4, {'4', '4'}, {9, 9}});
    RunSeconds(5);
    EXPECT_THAT(Beta.Got(5), IsEmpty());
    EXPECT_THAT(Beta.Got(9), SizeIs(2));
}

TEST_F(cExpanderLinkTest, AFaultyLinkHangsAndOverwritesNothing)
{
    mLink.mPHYAnswers = false;
    RunSeconds(1);
    // A second has 50 ticks, so fewer than three transfers a tick: the unit does not stay in a
    // loop until the PHY answers.
    EXPECT_LT(mLink.mTransfers, 150);
    mLink.mPHYAnswers = true;
    mLink.mPHY = cScriptedLink::MBIT_10;
    mLink.Add(cScriptedLink::StrandBeta());
    RunSeconds(3);
    EXPECT_THAT(Present(), IsEmpty());

    mLink.mPHY = cScriptedLink::MBIT_100;
    mLink.mPollsOutOfStep = 3;
    // The first byte promises 17 more, but 254 follow.
    mLink.mInbox.push_back(tBytes(255, 17));
    ExpectErrorTrace("Discovery reply from unknown device type 0x63");
    mLink.Add({99, {'4', '0'}});
    RunSeconds(4);
    EXPECT_THAT(Present(), ElementsAre(0));

    // A reply for each possible number, so one of them fits whatever message is waiting. Its last
    // byte is out of the ordinary, and the device in slot 0 has to outlast it.
    for (int Id = 0; Id < 255; ++Id)
        mLink.mInbox.push_back({4, 0, UBYTE(Id), 14, 200});
    RunSeconds(8);
    EXPECT_THAT(Present(), ElementsAre(0));
}

TEST_F(cExpanderLinkTest, AnotherUnitOnTheLinkIsShownAsDualMaster)
{
    RunSeconds(2);
    // A discovery that this unit has not sent can only come from another one. It is shown in slot
    // 0 as a product of its own kind.
    mLink.mInbox.push_back({15, 255, 0, 2, 'D', 'i', 's', 'c', 'o', 'v', 'e', 'r', 'y', 'V', '2', 0});
    Run(6);
    EXPECT_THAT(Present(), ElementsAre(0));
    EXPECT_EQ(Slot(0)[PRODUCT], 10);
}

TEST_F(cExpanderLinkTest, SettingsAreStoredRecalledKeptSafeAndTracked)
{
    const std::string Output = "Unit Tether Digital Output, Number 02";
    EXPECT_THAT(Value(Output, 0x1000), ElementsAre(3));
    Send(Output, M_CURRENT_STORE_TRACKING_CHANGES, {1});
    // Nothing has been recalled yet, so there is no store that could be updated, and the request
    // fails.
    Send(Output, M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE);
    EXPECT_THAT(mClient.Received(M_REPLY_FAIL), SizeIs(1));
    Send(Output, M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED, {1, 2});
    Send(Output, M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE);
    // The version 1, then the setting 2 that was recalled.
    EXPECT_THAT(mClient.Received(M_REPLY_OK).back(), ElementsAre(1, 2));

    // With all entries of the filter off, the recall of 0 below must leave the 2 in place, which
    // is also what the restart brings back.
    std::ranges::fill(mRecall.mFilter.Entries(), false);
    Send(Output, M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED, {1, 0});
    Send(LINK, 4115, {1});
    Start();
    EXPECT_THAT(Value(Output, 0x1000), ElementsAre(2));
    EXPECT_THAT(Value(LINK, 4115), ElementsAre(1));
}

} // namespace
