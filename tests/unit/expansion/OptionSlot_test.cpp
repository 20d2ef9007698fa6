/*
 * Drives the unit's option slot through a scripted card and compares what the unit writes to that
 * card with what a client then sees. Tests set up the slot, start the unit, send client messages
 * or feed in card reports, and let simulated time run before they look. The slot's record and the
 * unit's stored settings have different lives: a restart through the fixture wipes the first,
 * while the second carries over, and many tests rest on that contrast. Card-side state must
 * therefore be scripted after the restart, not before it.
 */
#include "ExpansionTest.h"

namespace {

constexpr char MADI[] = "Port B MADI Mk2", DANTE[] = "Port B Dante", SOCKETS[] = "Port B Socket Type";

class cOptionSlotTest : public cExpansionTest {
protected:
    // Assigning a fresh slot drops recorded writes, messages, link and fault settings, so later
    // expectations see this start alone. The card id has to be in place before the unit starts.
    // Settings sent by a client earlier in the test survive.
    void StartWith(UBYTE CardId)
    {
        mSlot = {};
        mSlot.mCardId = CardId;
        Start();
    }

    sScriptedSlot &mSlot = mBus->mSlot;
};

TEST_F(cOptionSlotTest, EachCardIsRecognisedAndProgrammedOnce)
{
    // An empty register list marks a card that is not programmed; its image is then never looked
    // up, so the default value there has no effect. Cards without an object of their own are
    // looked for under the socket types.
    const struct {
        UBYTE mId;
        tBytes mProgramRegister;
        eDeviceImage mImage = {};
        const char *mObject = SOCKETS;
    } CARDS[] = {
        {0x20, {}},
        {0x29, {}},
        {0x3F, {}},
        {0x21, {0x5F, 0x5E, 0x5F}, IMAGE_WAVES_CARD, "Port B Waves3"},
        {0x23, {0x5F, 0x5E, 0x5F}, IMAGE_WAVES_CARD, "Port B Waves3"},
        {0x25, {0x99, 0x98, 0x99}, IMAGE_DANTE_CARD, DANTE},
        {0x26, {0x99, 0x98, 0x99}, IMAGE_BRISA_DANTE_CARD, DANTE},
        {0x28, {0x3F, 0x3E, 0x3F, 0x7F, 0xBF}, IMAGE_TETHER_CARD},
        {0x2A, {0x7F, 0x7E, 0x7F, 0x81}, IMAGE_MADI_CARD, MADI},
    };
    Start();
    // Set once before the loop and read back after each card, so a start that disturbed this
    // unrelated setting would show up at that card.
    Send("Unit Tether Digital Output, Number 64", 0x1000, {1});
    for (const auto &Card : CARDS) {
        SCOPED_TRACE(int(Card.mId));
        StartWith(Card.mId);
        // Checked before time runs, because these writes must be complete when the start returns.
        EXPECT_EQ(mSlot.mProgramRegisterWrites, Card.mProgramRegister);
        RunSeconds(1);
        // Two control writes are expected for every card and a third only for a programmed one.
        // The image list holds one entry at most, so programming a card twice would fail the
        // comparison.
        std::vector<tBytes> Control = {{0x70, 0xF5}, {0x75, 0x65}}, Images;
        if (!Card.mProgramRegister.empty()) {
            Control.push_back({0x65, 0x65});
            Images = {mHardware.mImages[Card.mImage]};
        }
        EXPECT_EQ(mSlot.mControlWrites, Control);
        EXPECT_EQ(mSlot.mImages, Images);
        EXPECT_NE(mClient.Find(Card.mObject), INVALID_HANDLE);
        EXPECT_THAT(Value("Option Card Discovery", 0x1000), ElementsAre(Card.mId));
        EXPECT_THAT(Value("Unit Tether Digital Output, Number 64", 0x1000), ElementsAre(1));
    }
}

TEST_F(cOptionSlotTest, ACardThatCannotBeProgrammedIsStillShown)
{
    ExpectErrorTrace("I/O Port H/W failed = 4");
    ExpectErrorTrace("Port B Plus MADI Mk2 FPGA Programming failed");
    mSlot.mCardId = 0x2A;
    mSlot.mFPGAStarts = false;
    Start();
    // The good start of 0x2A in the table above ends 0x7F, 0x81. Here the last write remains 0x7F,
    // as the FPGA did not start.
    EXPECT_EQ(mSlot.mProgramRegisterWrites.back(), 0x7F);

    // Now the image is absent instead. The restart also puts the FPGA flag back to its default,
    // which keeps the two failures apart.
    mHardware.mImages.clear();
    StartWith(0x2A);
    EXPECT_THAT(mSlot.mImages, IsEmpty());
    EXPECT_THAT(Value(MADI, 0x101A), ElementsAre(1));
}

TEST_F(cOptionSlotTest, BridgingIsStoredButNoMatterOfScenes)
{
    for (const auto &[Id, Name, Parameter] : {std::tuple(0x21, "Port B Waves3", 0x1000), {0x24, DANTE, 0x1181}}) {
        StartWith(UBYTE(Id));
        // Forgets the states recorded during the start, so that the list begins with the first
        // message below.
        mSwitch->mStates.clear();
        Send(Name, UWORD(Parameter), {0});
        Send(Name, UWORD(Parameter), {1});
        Send(Name, M_ALL_SET_CURRENT_STORE, {1, 0});
        StartWith(UBYTE(Id));
        // False and true come from the two sends, and the last true from the restart. The store
        // message carried a 0, yet no second false appears.
        EXPECT_THAT(mSwitch->mStates, ElementsAre(false, true, true));
    }
}

TEST_F(cOptionSlotTest, SwappingCardsDamagesAndLosesNothing)
{
    StartWith(0x3F);
    StartWith(0x2A);
    mStorage->ReportLostBlocks();
    Send(MADI, 0x1018, {2});
    StartWith(0x24);
    mStorage->ReportLostBlocks();
    Send(DANTE, 0x1181, {1});

    // The 2 was set before a Dante card took the slot and the 1 before the MADI card came back, so
    // each kind must keep its own values while the other is plugged.
    StartWith(0x2A);
    EXPECT_THAT(Value(MADI, 0x1018), ElementsAre(2));
    StartWith(0x24);
    EXPECT_THAT(Value(DANTE, 0x1181), ElementsAre(1));
}

TEST_F(cOptionSlotTest, AnotherKindOfCardStartsWithoutPhantomPower)
{
    const std::string First = "Port B Analogue Input, Number 01";
    // Restarts with a card, optionally with an expander behind it, and returns parameter 0x1003
    // and the first byte of 0x1001. The expander is added after the restart because that replaces
    // the link too. The five seconds let it be found.
    const auto Plug = [&](UBYTE Card, UBYTE InExpander = 0) {
        mSlot.mLink.PullCable();
        StartWith(Card);
        if (InExpander)
            mSlot.mLink.Add(cScriptedLink::StrandAlpha({InExpander, InExpander}));
        RunSeconds(5);
        return std::pair(Value(First, 0x1003).at(0), Value(First, 0x1001).at(0));
    };
    Plug(0x27);
    Send(First, 0x1001, {0x9E, 0});
    Send(First, 0x1003, {1});
    EXPECT_EQ(Plug(0x2A), std::pair(1, 0x9E)) << "It has no preamps";
    EXPECT_EQ(Plug(0x24), std::pair(1, 0x9E));
    EXPECT_EQ(Plug(0x28), std::pair(1, 0x9E)) << "Nothing is behind it yet";
    // The first card with preamps since 0x27 clears the flag but keeps 0x9E. The cards in between
    // left both alone.
    EXPECT_EQ(Plug(0x28, 1), std::pair(0, 0x9E));
    // Goes through every message of this kind that the expander got, since a final 0 alone would
    // not reveal a 1 sent briefly before it.
    for (const tBytes &Preamps : mSlot.mLink.mExpanders.front().Got(9))
        EXPECT_EQ(Preamps.at(8) & 1, 0) << "Not even for a moment";

    Send(First, 0x1003, {1});
    // The same card and expander keep the flag. Changing only the expander's cards from 1 to 7
    // clears it, so the card id alone does not decide what counts as another kind.
    EXPECT_EQ(Plug(0x28, 1), std::pair(1, 0x9E));
    EXPECT_EQ(Plug(0x28, 7), std::pair(0, 0x9E));
}

TEST_F(cOptionSlotTest, MADISettingsReachTheCardAndItsStatusComesBack)
{
    StartWith(0x2A);
    Send(MADI, M_ALL_SET_CURRENT_STORE, {1, 2, 1, 0, 1, 1, 0, 0, 0, 0, 1, 1, 1});
    Run(49);
    // Exactly one message is allowed, so the whole group of settings has to reach the card
    // together.
    EXPECT_THAT(mSlot.mMessages, ElementsAre(tBytes{1, 0, 0, 0x28, 0x27, 0xF0, 0x05}));

    Link({0x1001, 0x1001, MADI, "Client"});
    mSlot.mMADIStatus[1] = 0x0D40;
    RunSeconds(2);
    EXPECT_THAT(mClient.Received(0x1001), ElementsAre(ElementsAre(64)));
    std::vector<int> Lit;
    // Gathers whichever of the 22 status parameters are not zero, which also proves that the other
    // 19 are off. The range stops before 0x1018, the first setting.
    for (UWORD Parameter = 0x1002; Parameter < 0x1018; ++Parameter) {
        if (Value(MADI, Parameter).at(0))
            Lit.push_back(Parameter);
    }
    EXPECT_THAT(Lit, ElementsAre(0x1003, 0x1007, 0x1009));

    // With the filter entries all false, the 0 sent for 0x1018 must not replace the 2 stored
    // above.
    std::ranges::fill(mRecall.mFilter.Entries(), false);
    Send(MADI, M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED, {1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    EXPECT_THAT(Value(MADI, 0x1018), ElementsAre(2));
}

TEST_F(cOptionSlotTest, AModeThatTheMADICardLacksSnapsBack)
{
    StartWith(0x2A);
    for (const auto &[Parameter, Trace] :
         {std::pair<UWORD, const char *>(0x1018, "Unknown MADIRxMode = 3"), {0x1019, "Invalid Sync Source = 3"}}) {
        ExpectErrorTrace(Trace);
        Link({Parameter, Parameter, MADI, "Client"});
        Send(MADI, Parameter, {1});
        Send(MADI, Parameter, {3});
        // The client hears a single 1 and never the refused 3.
        EXPECT_THAT(mClient.Received(Parameter), ElementsAre(ElementsAre(1)));
    }
    Run(1);
    EXPECT_THAT(mSlot.mMessages, ElementsAre(tBytes{1, 0, 0, 0x10, 0x10, 0xF0, 0x21}));
}

TEST_F(cOptionSlotTest, DantePreampsFollowTheUnitAndTheUnitFollowsThem)
{
    const std::string Fifth = "Port B Analogue Input, Number 05";
    StartWith(0x27);
    Send(Fifth, 0x1001, {0x9E, 0});
    Send(Fifth, 0x1003, {1});
    StartWith(0x27);
    RunSeconds(1);
    // One message for each of 32 inputs, so index 4 is input 05. Its last bytes hold channel 4,
    // value 0x9E and flag 2, which stands for 0x1003.
    ASSERT_THAT(mSlot.mMessages, SizeIs(32));
    EXPECT_EQ(mSlot.mMessages[4], (tBytes{'D', 'N', 'T', 'E', 0, 8, 0, 1, 0, 0, 0, 0, 4, 0, 0x9E, 2}));

    // Channel 4 again, with flags 0xF1: bit 0 sets 0x1004, the clear bit 1 resets 0x1003, and the
    // upper four bits are unknown to the unit.
    mSlot.DanteSays(1, {4, 0x94, 0, 0xF1});
    mSlot.DanteSays(2, {0x81, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
    mSlot.DanteSays(3, {3, 7});
    Run(5);
    EXPECT_THAT(Value(Fifth, 0x1001), ElementsAre(0x94, 0));
    EXPECT_THAT(Value(Fifth, 0x1004), ElementsAre(1));
    EXPECT_THAT(Value(Fifth, 0x1003), ElementsAre(0));
    // Still 32, because a value taken over from the card must not be echoed to it.
    EXPECT_THAT(mSlot.mMessages, SizeIs(32));
    EXPECT_THAT(Value(SOCKETS, 0x1007), ElementsAre(2));
    EXPECT_THAT(Value(SOCKETS, 0x1006), ElementsAre(0));
    EXPECT_THAT(Value(DANTE, 0x1000), testing::ElementsAreArray("UF V3.7"));
    EXPECT_EQ(mSlot.mProgramRegisterWrites.back(), 0x99);

    Send(Fifth, 0x1003, {1});
    Run(2);
    // 3 is bit 0 from the card's report plus bit 1 from this edit; the 0xF0 is left out.
    EXPECT_EQ(mSlot.mMessages.back().back(), 3) << "Flags that the unit does not know are not sent back";
}

TEST_F(cOptionSlotTest, ADanteCardsReportNeverUndoesAnEditThatItCrosses)
{
    const std::string First = "Port B Analogue Input, Number 01";
    const tBytes Edited = {'D', 'N', 'T', 'E', 0, 8, 0, 1, 0, 0, 0, 0, 0, 0, 0xA8, 0};
    // Makes two edits, with time between them for the first to go out. A report of 0x86 with flag
    // 2 afterwards repeats the first edit and is out of date.
    const auto Edit = [&] {
        Send(First, 0x1001, {0x86, 0});
        Send(First, 0x1003, {1});
        Run(2);
        Send(First, 0x1001, {0xA8, 0});
        Send(First, 0x1003, {0});
    };
    const auto ExpectEdited = [&] {
        RunSeconds(2);
        EXPECT_THAT(Value(First, 0x1001), ElementsAre(0xA8, 0));
        EXPECT_THAT(Value(First, 0x1003), ElementsAre(0));
        EXPECT_EQ(mSlot.mMessages.back(), Edited);
    };
    StartWith(0x27);
    RunSeconds(2);

    Edit();
    mSlot.DanteSays(1, {0, 0x86, 0, 2});
    ExpectEdited();

    Edit();
    Run(1);
    // Emptied so that the count below covers only what follows the late report: the edit goes out
    // once more, not over and over.
    mSlot.mMessages.clear();
    mSlot.DanteSays(1, {0, 0x86, 0, 2});
    ExpectEdited();
    EXPECT_THAT(mSlot.mMessages, SizeIs(1));

    // A card that keeps its own value has the last word.
    Send(First, 0x1001, {0xA9, 0});
    for (int Reports = 0; Reports < 2; ++Reports) {
        Run(5);
        mSlot.DanteSays(1, {0, 0xA8, 0, 0});
        Run(25);
    }
    EXPECT_THAT(Value(First, 0x1001), ElementsAre(0xA8, 0));
}

TEST_F(cOptionSlotTest, WhatTheDanteCardGetsWrongIsDropped)
{
    StartWith(0x25);
    mSlot.mDanteNeverEnds = true;
    // Had this or the next report been accepted, the version would read 9.9. The valid one at the
    // end shows that rejected data does not block what follows.
    mSlot.DanteSays(3, tBytes(1000, 9));
    mSlot.DanteSays(3, {9, 9}, 0);
    mSlot.DanteSays(3, {9});
    mSlot.DanteSays(1, {200, 0x94, 0, 3});
    Run(5);
    EXPECT_THAT(Value(DANTE, 0x1000), testing::ElementsAreArray("Version Unknown"));
    mSlot.DanteSays(3, {1, 2});
    Run(1);
    EXPECT_THAT(Value(DANTE, 0x1000), testing::ElementsAreArray("UF V1.2"));
}

TEST_F(cOptionSlotTest, ExpandersBehindATetherCardMakeTheSocketTypes)
{
    StartWith(0x28);
    EXPECT_EQ(mSlot.mLink.mRegisters[0x0308],
              (tBytes{255, 255, 255, 255, 0xA4, 0xA5, 255, 255, 0xA0, 0xA1, 0xA2, 0xA3, 0, 0, 0xEE, 4, 0, 0}));
    auto &Alpha = mSlot.mLink.Add(cScriptedLink::StrandAlpha({7, 2, 3, 1}));
    const auto Types = [] {
        std::vector<int> OfCards;
        // The expected values fit eight channels to a card, counted from zero: 7 ends the first
        // card, 8 and 16 begin the second and third, 31 ends the fourth, and 32 lies beyond. Cards
        // 7, 2, 3, 1 thus give 3, 0, 1, 2.
        for (const UWORD Channel : {7, 8, 16, 31, 32})
            OfCards.push_back(Value(SOCKETS, 0x1000 + Channel).at(0));
        return OfCards;
    };
    Send("Port B Analogue Input, Number 25", 0x1004, {1});
    RunSeconds(4);
    EXPECT_THAT(Types(), ElementsAre(3, 0, 1, 2, 0));
    EXPECT_THAT(Alpha.Got(9), ElementsAre(tBytes{3, 0x48, 0x48, 0, 0x48, 0x48, 0x48, 0x48, 2, 0x48, 0x48}));

    // One behind it counts the same sockets, and has none.
    auto &Beta = mSlot.mLink.Add(cScriptedLink::StrandBeta());
    Beta.mWay = &Alpha;
    RunSeconds(4);
    EXPECT_EQ(Beta.mSlot, 1);
    EXPECT_THAT(Types(), ElementsAre(3, 0, 1, 2, 0));
    Beta.mIsPlugged = false;
    // Losing the expander that has no sockets must leave the types alone even after 15 seconds,
    // whereas pulling the cable clears them within one.
    mSlot.mLink.LoseLink(Beta, false);
    RunSeconds(15);
    EXPECT_THAT(Types(), ElementsAre(3, 0, 1, 2, 0));

    mSlot.mLink.PullCable();
    RunSeconds(1);
    EXPECT_THAT(Types(), testing::Each(0));
}

TEST_F(cOptionSlotTest, ExpandersHaveTheirSocketTypesBackWhenAnotherUnitHasLeftTheLink)
{
    StartWith(0x28);
    mSlot.mLink.mPHY = cScriptedLink::MBIT_1000;
    auto &Hub = mSlot.mLink.Add(cScriptedLink::StrandHub());
    auto &Beta = mSlot.mLink.Add(cScriptedLink::StrandBeta());
    Beta.mWay = &Hub;
    Beta.mPort = 1;
    RunSeconds(8);
    EXPECT_EQ(Beta.mSlot, 2);
    EXPECT_THAT(Value(SOCKETS, 0x1000 + 32), ElementsAre(2));
    // A discovery message from another unit on the link. The types go to 0 within a second and
    // return once no more such messages have come for a while.
    mSlot.mLink.mInbox.push_back({15, 255, 0, 2, 'D', 'i', 's', 'c', 'o', 'v', 'e', 'r', 'y', 'V', '2', 0});
    RunSeconds(1);
    EXPECT_THAT(Value(SOCKETS, 0x1000 + 32), ElementsAre(0));
    RunSeconds(15);
    EXPECT_THAT(Value(SOCKETS, 0x1000 + 32), ElementsAre(2));
}

} // namespace
