// Expanders that come and go, in every order that random steps make, while somebody edits and recalls, updates run and
// the unit's program starts anew. In the end all of them are found, each in its old slot, and hold what the pages show.

#include "ExpansionTest.h"
#include "Stories.h"

#include "unit/mixer/PreampGains.h"

#include <bitset>

namespace {

// All lengths and pauses below are in ticks, and Live() makes one tick of each Run(1).
constexpr int TICKS_PER_SECOND = 50;

// What mWhich and mLength mean depends on mKind. For EDIT and RECALL mLength is no time but the
// value to set, and for LOSE_REPLIES its remainder by 4 counts. mWhich is cut down with a modulo
// where it picks a device.
struct sStep {
    enum eKind {
        /// The cable to a device, and its power with it or not.
        UNPLUG,
        SWITCH_OFF,
        PULL_TETHER,
        /// Its link stays up.
        FALL_SILENT,
        LOSE_REPLIES,
        EDIT,
        RECALL,
        RESTART_UNIT,
        /// It comes back with old firmware.
        DOWNGRADE,
        /// Or with a microphone card of another kind.
        SWAP_CARD,
        // Never a step: AnyStep() leaves it out, and it only gives the number of texts below.
        KINDS
    };

    eKind mKind;
    /// Which device, or which input.
    int mWhich;
    /// In ticks: how long it lasts, and when the next step comes.
    int mLength;
    int mPause;
};

std::ostream &operator<<(std::ostream &Out, const sStep &Step)
{
    constexpr const char *TEXTS[] = {"unplug", "switch off", "pull Tether cable", "silence",   "lose replies",
                                     "edit",   "recall",     "restart the unit",  "downgrade", "swap a card"};
    // This catches a missing text but not a wrong order: the texts must stand in the order of
    // eKind.
    static_assert(std::size(TEXTS) == sStep::KINDS);
    return Out << TEXTS[Step.mKind] << ' ' << Step.mWhich << " for " << Step.mLength << ", then " << Step.mPause;
}

// EDIT stands twice among the eleven choices, so it comes twice as often as any other kind. The
// pause is drawn either from below a second or from the same range as the interruptions. When it
// is shorter than the length, the next step starts while this one still lasts, and so
// interruptions overlap.
rc::Gen<sStep> AnyStep()
{
    // The upper end is exclusive: 5 to 499 ticks, which is a tenth of a second to just under ten
    // seconds.
    const auto Interruption = rc::gen::inRange(TICKS_PER_SECOND / 10, 10 * TICKS_PER_SECOND);
    // A short story has long interruptions and steps of all kinds, too.
    return rc::gen::resize(rc::kNominalSize,
                           rc::gen::construct<sStep>(
                               rc::gen::element(sStep::UNPLUG, sStep::SWITCH_OFF, sStep::PULL_TETHER,
                                                sStep::FALL_SILENT, sStep::LOSE_REPLIES, sStep::EDIT, sStep::EDIT,
                                                sStep::RECALL, sStep::RESTART_UNIT, sStep::DOWNGRADE, sStep::SWAP_CARD),
                               rc::gen::inRange(0, 128), Interruption,
                               rc::gen::oneOf(rc::gen::inRange(0, TICKS_PER_SECOND), Interruption)));
}

// One unit with its expanders, built anew for each story. The constructor connects the devices and
// remembers how they were found, Do() plays one step, Settle() lets everything come back, and only
// then may ExpectAllAsShown() compare. Each tick passes through Live(), which ends interruptions
// that are over and checks phantom power.
class cSite : public cExpansionTest {
public:
    cSite(int Kind, bool KeepSlots)
    {
        mLink.mKeepsSlots = KeepSlots;
        // Returns the address of the stored device, so that the next one can name it as its way to
        // the unit. In a nested call the inner device is added first. The image starts with the
        // version that the device has, so no device needs an update until a DOWNGRADE.
        const auto Add = [this](sScriptedExpander Expander, const sScriptedExpander *Way = nullptr, UBYTE Port = 0) {
            Expander.mWay = Way;
            Expander.mPort = Port;
            Expander.mVersionOfImage = Expander.mVersion;
            return &mLink.Add(std::move(Expander));
        };
        mSpeed = Kind < 3 ? cScriptedLink::MBIT_100 : cScriptedLink::MBIT_1000;
        if (Kind == 0) {
            Add(cScriptedLink::StrandAlpha({1, 7, 2, 3}));
        } else if (Kind == 1) {
            Add(cScriptedLink::StrandBeta(), Add(cScriptedLink::StrandBeta()));
        } else if (Kind == 2) {
            Add(cScriptedLink::Rook(1), Add(cScriptedLink::Rook(0)));
        } else if (Kind == 3) {
            const auto *const Hub = Add(cScriptedLink::StrandHub());
            Add(cScriptedLink::StrandBeta(), Add(cScriptedLink::StrandBeta(), Hub, 1), 1);
            Add(cScriptedLink::StrandAlpha({0, 1, 1, 7}), Hub, 2);
        } else {
            const auto *const Gable = Add(cScriptedLink::GableAlpha());
            Add(cScriptedLink::StrandBeta(), Add(cScriptedLink::StrandBeta(), Gable, 2), 2);
        }
        // PULL_TETHER overwrites mPHY, and its undo takes the value back from mSpeed.
        mLink.mPHY = mSpeed;
        // So that an update takes seconds.
        for (auto &[Which, Image] : mHardware.mImages)
            Image.resize(10000);
        Start();
        // mFound is still empty here, so the check for phantom power in Live() has nothing to look
        // at yet.
        Live(6 * TICKS_PER_SECOND);
        // One entry for each device, in the order of mExpanders. Do() and both checks rely on this
        // when they pair the two by position.
        for (const sScriptedExpander &Expander : mLink.mExpanders) {
            RC_ASSERT(Expander.mSlot.has_value());
            mFound.push_back(Link().Slots()[*Expander.mSlot]);
        }
    }

    // The base class demands a body, but the stories make the object themselves and call its
    // methods, so it stays empty.
    void TestBody() override { }

    void Do(const sStep &Step)
    {
        // The same remainder picks the device and its entry in mFound: with four devices, 9 means
        // the second in both.
        sScriptedExpander &Expander = *std::next(mLink.mExpanders.begin(), Step.mWhich % int(mLink.mExpanders.size()));
        sCoilDeviceStatus &Found = mFound[std::size_t(Step.mWhich) % mFound.size()];
        const sDiscoveredCoilDevice &Slot = Link().Slots()[Found.mSlot];
        // The undo runs in a later tick, when this call is long over. It may refer to Expander,
        // which is an element of mLink, but not to Step or to other things that end with the call.
        const auto Later = [&](std::function<void()> Undo) { mUndo.emplace(mNow + Step.mLength, std::move(Undo)); };
        switch (Step.mKind) {
        case sStep::UNPLUG:
        case sStep::SWITCH_OFF:
        // Flipping the lowest bit of one byte makes the version differ from the image's, whatever
        // it was: 4 becomes 5 and 5 becomes 4. If the condition below does not hold, this step is
        // no more than a loss of power, and the same goes for SWAP_CARD.
        case sStep::DOWNGRADE:
        case sStep::SWAP_CARD:
            Expander.mIsPlugged = false;
            mLink.LoseLink(Expander, Step.mKind != sStep::UNPLUG);
            // The unit knows what it had before: no update runs or has just ended, and its cards have been seen.
            if (Step.mKind == sStep::DOWNGRADE && Slot.mPresent && !Slot.mNeedsUpdate)
                Expander.mVersion[1] = Expander.mVersionOfImage[1] ^ 1;
            else if (Step.mKind == sStep::SWAP_CARD && Slot.IsInUse() &&
                     std::ranges::equal(Slot.mIOCards, Expander.mCards))
                SwapCard(Expander, Found, Step.mLength % nCoilLink::CARDS);
            // Nobody swaps a card in less than two seconds.
            mAwayUntil[&Expander] =
                std::max(mAwayUntil[&Expander],
                         mNow + Step.mLength + (Step.mKind == sStep::SWAP_CARD ? 2 * TICKS_PER_SECOND : 0));
            // Absences can overlap, so the undo looks at the latest end. If a device is away until
            // tick 200 and a further step makes that 400, the undo at 200 finds 200 < 400 and
            // leaves it unplugged, and the one at 400 plugs it in.
            mUndo.emplace(mAwayUntil[&Expander], [&] { Expander.mIsPlugged = mNow >= mAwayUntil[&Expander]; });
            break;
        case sStep::PULL_TETHER:
            mLink.mPHY = cScriptedLink::NO_CABLE;
            // Each site first adds the one device that has no other on its way to the unit, so
            // this is the one that loses its link. It keeps its power.
            mLink.LoseLink(mLink.mExpanders.front(), false);
            Later([this] { mLink.mPHY = mSpeed; });
            break;
        case sStep::FALL_SILENT:
            Expander.mIsReachable = false;
            Later([&] { Expander.mIsReachable = true; });
            break;
        case sStep::LOSE_REPLIES:
            // Sets 0 to 3 for each of these commands and replaces what an earlier step left there.
            // No undo is needed, because Settle() waits until no more replies get lost.
            for (const UBYTE Command : {2, 3, 6, 8, 9, 23})
                Expander.mLostReplies[Command] = Step.mLength % 4;
            break;
        case sStep::EDIT:
            Edit(Step.mWhich, Step.mLength);
            break;
        case sStep::RECALL:
            // Eight inputs at once, with no tick between them. With mWhich 35 and mLength 100,
            // inputs 3, 19, 35 and so on up to 115 get the values 103, 119, 135 and so on. Steps
            // of 16 change the gain but leave both switches alike.
            for (int Input = Step.mWhich % 16; Input < 128; Input += 16)
                Edit(Input, Step.mLength + Input);
            break;
        case sStep::RESTART_UNIT:
            // mNow, mUndo and mMayHavePhantomPower live on in this object, so interruptions last
            // beyond the restart and old wishes still count.
            Start();
            break;
        case sStep::KINDS:
            break;
        }
        Live(Step.mPause);
    }

    /// Until all is plugged again, no update runs, and for 10 s no reply was lost. An update that has missed its first
    /// message hears the next after 30 s.
    void Settle()
    {
        // Ends for certain, since Live() erases each undo that is due and no undo adds another.
        while (!mUndo.empty())
            Live(1);
        const auto IsUpdated = [](const sScriptedExpander &Expander) {
            return Expander.mVersion == Expander.mVersionOfImage;
        };
        // The limit of 600 s keeps a story from running forever when an update does not come to
        // its end.
        for (int Seconds = 0; Seconds < 600 && !std::ranges::all_of(mLink.mExpanders, IsUpdated); ++Seconds)
            Live(TICKS_PER_SECOND);
        // Replies may still be lost long after the step that asked for it, since they are lost
        // only when there is something to reply to. Each loss starts the count again.
        for (int Quiet = 0; Quiet < 10 * TICKS_PER_SECOND; ++Quiet) {
            const int Lost = mLink.mRepliesLost;
            Live(1);
            if (mLink.mRepliesLost != Lost)
                Quiet = 0;
        }
    }

    void ExpectAllAsShown()
    {
        auto Found = mFound.begin();
        for (const sScriptedExpander &Expander : mLink.mExpanders) {
            const sCoilDeviceStatus &Status = Link().Slots()[Found++->mSlot];
            RC_ASSERT(Expander.mSlot == Status.mSlot);
            RC_ASSERT(Status.mPresent);
            // The lowest byte of the address tells whether it is this very device, as a site can
            // have several of the same type.
            RC_ASSERT(UBYTE(Status.mMACAddress) == Expander.mSerial);
            RC_ASSERT(Status.mUpdateState == nCoilLink::UPDATE_NONE);
            ForPreamps(Expander, Status, [this](int Input, const auto &Held, eInputSocketType Type) {
                const cAnalogueInput &Shown = *mExpansion->Tether()->GetAnalogueInput(UWORD(Input));
                RC_ASSERT(Held.mPhantomPower == bool(Shown.Value(cAnalogueInput::ePhantomPower)));
                RC_ASSERT(Held.mPad == bool(Shown.Value(cAnalogueInput::ePad)));
                // Despite its name this is a step, used below as an index into PREAMP_GAINS.
                const int dB = PreampStepOf(GAIN(Shown.Value(cAnalogueInput::eGain)));
                // A deluxe preamp holds the step itself, another one the code that the table gives
                // for the step. That code is not compared when the first slot IsDrift().
                if (Type == SOCKET_DELUXE_PREAMP)
                    RC_ASSERT(Held.mGainCode == dB);
                else if (!Link().Slots().front().IsDrift())
                    RC_ASSERT(Held.mGainCode == PREAMP_GAINS[dB].mCode);
            });
        }
    }

private:
    // The cast checks nothing at run time: it needs a Tether port that really is a cExpanderPort.
    cCoilDeviceManager &Link() { return static_cast<cExpanderPort *>(mExpansion->Tether())->Link(); }

    void Live(int Ticks)
    {
        for (; Ticks > 0; --Ticks) {
            ++mNow;
            // Undos come before Run(), so the unit sees a device that returns in this very tick.
            // Those due at the same tick run in the order in which they were added.
            while (!mUndo.empty() && mUndo.begin()->first <= mNow) {
                mUndo.begin()->second();
                mUndo.erase(mUndo.begin());
            }
            Run(1);
            ExpectNoPowerUnasked();
        }
    }

    void ExpectNoPowerUnasked()
    {
        // Goes by mFound and not by the unit's slots, so that devices are also checked while the
        // unit has lost them. It only forbids power that nobody wanted; power that is missing for
        // a while is no error here.
        auto Expander = mLink.mExpanders.begin();
        for (const sCoilDeviceStatus &Found : mFound) {
            ForPreamps(*Expander++, Found, [this](int Input, const auto &Held, eInputSocketType) {
                RC_ASSERT(!Held.mPhantomPower || mMayHavePhantomPower[std::size_t(Input)]);
            });
        }
    }

    void SwapCard(sScriptedExpander &Expander, sCoilDeviceStatus &Found, int Card)
    {
        constexpr UBYTE TILE = 1, CREST = 7;
        UBYTE &Code = Expander.mCards[std::size_t(Card)];
        // Only these two kinds are exchanged for each other. With cards 1, 7, 2, 3, the choice of
        // card 2 or 3 changes nothing, and the step is just a loss of power.
        if (Code != TILE && Code != CREST)
            return;
        // mFound has to follow, because ForPreamps() takes the type of the inputs from it.
        Found.mIOCards[Card] = Code = Code == TILE ? CREST : TILE;
        // What was wanted for the old card must not reach the new one. With a first input of 16,
        // card 2 clears inputs 32 to 39.
        for (int Socket = 0; Socket < 8; ++Socket)
            mMayHavePhantomPower.reset(std::size_t(Found.mFirstInputPort + 8 * Card + Socket));
    }

    void Edit(int Input, int Value)
    {
        const std::string Name = FormatText("Unit Tether Analogue Input, Number %02d", Input + 1);
        // Noted before anything is sent, as the device may switch on within the next tick. A later
        // edit that switches off does not take it back, for a device that was away can still hold
        // the older wish.
        mMayHavePhantomPower[std::size_t(Input)] = mMayHavePhantomPower[std::size_t(Input)] || Value % 2;
        // A value of 123 gives gain byte 0x81 (123 % 61 is 1), and both switches on: 123 / 2 is
        // 61, which is odd, and so is 123.
        Send(Name, 0x1001, {UBYTE(0x80 + Value % 61), 0});
        Send(Name, 0x1004, {UBYTE(Value / 2 % 2)});
        Send(Name, 0x1003, {UBYTE(Value % 2)});
    }

    /// With the number of each among the link's inputs, and what the device holds.
    static void ForPreamps(const sScriptedExpander &Expander, const sCoilDeviceStatus &Status, const auto &Do)
    {
        const sSoundbayProduct &Product = ProductOf(Status.mProductType);
        // A device without inputs of its own gets no call. With eight inputs per card, input 17 is
        // on card 2, and if the device starts at input 32, Do gets 49.
        for (int Input = 0; Product.HasLocalIO() && Input < Product.mInputs; ++Input) {
            const auto Type = ExpanderCardOf(Status.mIOCards[Input / Product.InputsPerCard()]).InputType();
            if (Type == SOCKET_PREAMP || Type == SOCKET_DELUXE_PREAMP)
                Do(Status.mFirstInputPort + Input, Expander.Preamp(Input, Status.mProductType == ROOK_BETA ? 3 : 0),
                   Type);
        }
    }

    // The base class has made the bus before this is bound, so the constructor can already use it.
    cScriptedLink &mLink = mBus->mTether;
    UBYTE mSpeed;
    /// Each device, as it was first found.
    std::vector<sCoilDeviceStatus> mFound;
    /// The inputs for which somebody once wanted phantom power on the card that they have.
    std::bitset<nCoilLink::SOCKETS> mMayHavePhantomPower;
    int mNow = 0;
    /// Of a device without power or cable.
    std::map<const sScriptedExpander *, int> mAwayUntil;
    // What ends an interruption, by the tick at which it is due.
    std::multimap<int, std::function<void()>> mUndo;
};

TEST(cPluggingScenario, EveryExpanderIsFoundAgainAndHoldsWhatThePagesShow)
{
    TellStories(60, [] {
        // At full size for short stories too, since inRange() would otherwise favour the first
        // sites. The steps are not resized, so the stories grow in length.
        const int Kind = *rc::gen::resize(rc::kNominalSize, rc::gen::inRange(0, 5)).as("site");
        const bool KeepSlots = *rc::gen::arbitrary<bool>().as("devices keep their slots without link");
        const auto Steps = *rc::gen::container<std::vector<sStep>>(AnyStep()).as("steps");
        cSite Site(Kind, KeepSlots);
        for (const sStep &Step : Steps)
            Site.Do(Step);
        Site.Settle();
        Site.ExpectAllAsShown();
    });
}

/// A card that reports whatever it is told, and what others do to its preamps, after some time.
class cDanteSite : public cExpansionTest {
public:
    explicit cDanteSite(int Delay) : mDelay(Delay)
    {
        // Has to be there before Start(), so that the program finds the card when it begins.
        mBus->mSlot.mCardId = 0x24;
        Start();
        // The extra mDelay lets reports about the first settings arrive before a story edits
        // anything.
        Live(100 + mDelay);
    }

    void TestBody() override { }

    void Edit(int Channel, int Value)
    {
        const std::string Name = FormatText("Port B Analogue Input, Number %02d", Channel + 1);
        Send(Name, 0x1001, {UBYTE(0x80 + Value % 61), 0});
        Send(Name, 0x1003, {UBYTE(Value % 2)});
    }

    // Comes to the unit only as a report, never as a message from a page. Value 10 gives gain byte
    // 0x8A and switches 2, which is phantom power without pad.
    void EditElsewhere(UBYTE Channel, int Value) { Report({Channel, 0, UBYTE(0x80 + Value % 61), UBYTE(Value % 4)}); }

    void Live(int Ticks)
    {
        for (; Ticks > 0; --Ticks) {
            ++mNow;
            // Takes what the unit has written to the card since the last tick; the last four bytes
            // of a message are the preamp.
            for (const tBytes &Message : std::exchange(mBus->mSlot.mMessages, {}))
                Report({Message.end() - 4, Message.end()});
            // The delay is the same for all reports, so the queue is in order of time and looking
            // at its front is enough.
            for (; !mReports.empty() && mReports.front().first <= mNow; mReports.pop_front())
                mBus->mSlot.DanteSays(1, mReports.front().second);
            Run(1);
        }
    }

    void ExpectAllAsShown()
    {
        // Only channels that were ever set are compared. The gain has to match with a low byte of
        // zero, and of the switches bit 0 is the pad and bit 1 phantom power.
        for (const auto &[Channel, Held] : mHeld) {
            const cAnalogueInput &Shown = *mExpansion->IOPort().GetAnalogueInput(Channel);
            RC_ASSERT(GainToUWORD(GAIN(Shown.Value(cAnalogueInput::eGain))) == Held[2] << 8);
            RC_ASSERT(Shown.Value(cAnalogueInput::ePad) == (Held[3] & 1));
            RC_ASSERT(Shown.Value(cAnalogueInput::ePhantomPower) == Held[3] >> 1);
        }
    }

private:
    /// Channel, gain with its low byte first, switches.
    void Report(const tBytes &Preamp)
    {
        // The card holds the new state at once, but the unit hears of it mDelay ticks later.
        // Whoever wrote last wins, be it the unit or somebody else.
        mHeld[Preamp[0]] = Preamp;
        mReports.emplace_back(mNow + mDelay, tBytes{Preamp[0], Preamp[2], Preamp[1], Preamp[3]});
    }

    const int mDelay;
    int mNow = 0;
    std::map<UBYTE, tBytes> mHeld;
    std::deque<std::pair<int, tBytes>> mReports;
};

TEST(cPluggingScenario, ADanteCardHoldsWhatThePagesShow)
{
    TellStories(60, [] {
        cDanteSite Site(*rc::gen::resize(rc::kNominalSize, rc::gen::inRange(0, 2 * TICKS_PER_SECOND))
                             .as("delay of the card's reports"));
        const auto AnyNumber = rc::gen::inRange(0, 61);
        // With only three channels, edits often hit one whose earlier reports are still under way.
        const auto Edits = *rc::gen::container<std::vector<std::tuple<int, int, int, int>>>(
                                rc::gen::resize(rc::kNominalSize, rc::gen::tuple(rc::gen::inRange(0, 3), AnyNumber,
                                                                                 rc::gen::inRange(0, 30), AnyNumber)))
                                .as("channel, value, pause, who");
        for (const auto &[Channel, Value, Pause, Who] : Edits) {
            // True for 7 of the 61 numbers: 7, 15, 23 and so on up to 55.
            if (Who % 8 == 7)
                Site.EditElsewhere(UBYTE(Channel), Value);
            else
                Site.Edit(Channel, Value);
            Site.Live(Pause);
        }
        // Far longer than the longest delay of 99 ticks, so the last reports have arrived.
        Site.Live(10 * TICKS_PER_SECOND);
        Site.ExpectAllAsShown();
    });
}

} // namespace
