// Two people on one unit, each behind a link that stalls in the middle of everything. When it goes on, both programs
// show what the unit holds, and that holds the work of both.

#include "RunningUnitTest.h"
#include "StallingLink.h"
#include "Stories.h"

#include "app/hub/ParamHub.h"
#include "app/hub/UnitMirror.h"
#include "model/identity/UserProfile.h"
#include "model/mixer/ChannelMapperDiscovery.h"
#include "model/protocol/Mixer.h"
#include "model/protocol/Users.h"

namespace {

// The order matters: everything before STALL is an edit, which Play() tests with a comparison, and
// KINDS at the end is the count. The texts for printing follow the same order.
enum eKind {
    FADER,
    MUTE,
    PATCH,
    USER,
    /// After the last stall, his link stalls, or both.
    STALL,
    STALL_BOTH,
    GO_ON,
    /// Some of what waits.
    LET_THROUGH,
    KINDS
};

struct sStep {
    eKind mKind;
    /// Of the two.
    int mWho;
    int mWhich;
    // From 0 to 5, and read differently by each kind: an offset for a fader, odd or even for a
    // switch, a source number for a patch, a length for the comment, an amount for letting
    // through.
    int mValue;
};
using tStory = std::vector<sStep>;

std::ostream &operator<<(std::ostream &Out, const sStep &Step)
{
    constexpr const char *TEXTS[KINDS] = {"fader", "mute",       "patch", "user",
                                          "stall", "stall both", "go on", "let through"};
    // Prints a step as "A fader 2 5", for complaints and for stories that fail.
    return Out << "AB"[Step.mWho] << ' ' << TEXTS[Step.mKind] << ' ' << Step.mWhich << ' ' << Step.mValue;
}

rc::Gen<sStep> AnyStep()
{
    // RapidCheck narrows inRange at small sizes. The fixed nominal size gives even the first
    // stories all kinds and values.
    return rc::gen::resize(rc::kNominalSize,
                           rc::gen::construct<sStep>(rc::gen::cast<eKind>(rc::gen::inRange(0, int(KINDS))),
                                                     rc::gen::inRange(0, 2), rc::gen::inRange(0, 3),
                                                     rc::gen::inRange(0, 6)));
}

/// What one of them sees and does.
class cPerson {
public:
    static constexpr int USER_ID = 3;
    static constexpr auto POINTS = cChannelMapperBase::eLocalOutput;

    /// Without a link of its own: next to the unit.
    explicit cPerson(const std::string &Name, const std::string &Prefix = "")
        : mHub(Name + " Hub", Prefix + nMixer::OBJECT.mName, nMixer::OBJECT.mParameters),
          mUsers(Name + " Users", Prefix + nUsers::OBJECT.mName, nUsers::OBJECT.mParameters),
          mPatchBay(Name + " Patch Bay", Prefix + nPatchBay::OBJECT.mName, sPatchBaySize{16, 16, 8})
    {
        mUsers.FollowRecord<cUserProfile>(nUsers::PROFILE[USER_ID],
                                          [this](const cUserProfile &Profile) { mUser = Profile; });
        // The result is dropped. The call asks for each driver and patch source once before any
        // step does.
        Seen();
    }

    void Do(const sStep &Step)
    {
        const auto [Kind, Who, Which, Value] = Step;
        if (Kind == FADER)
            mHub.Driver(nMixer::INPUT_LEVEL[Which])->setNetworkValue(0x8000 + Value);
        else if (Kind == MUTE)
            mHub.Driver(nMixer::INPUT_MUTE[Which])->setValue(Value % 2);
        else if (Kind == PATCH)
            mPatchBay->Patch(POINTS, UWORD(Which),
                             {{Value ? eAudioSourceType::eLocalInput : eAudioSourceType::eNoSource, UWORD(Value)}});
        else if (Kind == USER)
            EditUser(Which, Value);
    }

    /// By kind and which.
    std::map<std::pair<eKind, int>, int> Seen()
    {
        std::map<std::pair<eKind, int>, int> Seen;
        for (int Which = 0; Which < 3; ++Which) {
            // Takes off the offset that Do() adds, so a fader set with 5 reads as 5 again.
            Seen[{FADER, Which}] = mHub.Driver(nMixer::INPUT_LEVEL[Which])->networkValue() - 0x8000;
            Seen[{MUTE, Which}] = mHub.Driver(nMixer::INPUT_MUTE[Which])->value();
            Seen[{PATCH, Which}] = mPatchBay->GetSourceForPatch(POINTS, UWORD(Which)).mSourceNumber;
        }
        // The three parts of the one profile stand under USER by the same numbers that EditUser()
        // uses.
        Seen[{USER, 0}] = mUser.mActive;
        Seen[{USER, 1}] = mUser.HasPermission(cUserProfile::CONFIG_PERMISSION);
        Seen[{USER, 2}] = int(mUser.mComment.size());
        return Seen;
    }

private:
    void EditUser(int Which, int Value)
    {
        // The profile changes here at once, so Seen() shows the edit even while the link stalls.
        // The copy from before goes along with the new one, as both people may edit different
        // parts of the same record.
        const cUserProfile Before = mUser;
        if (Which == 0)
            mUser.mActive = Value % 2;
        else if (Which == 1)
            mUser.SetPermission(Value % 2, cUserProfile::CONFIG_PERMISSION);
        else
            mUser.mComment = std::string(std::size_t(Value), '!');
        mUsers.EditRecord(nUsers::PROFILE[USER_ID], Before, mUser);
    }

    // Declared before mUsers and so destroyed after it, because the callback given to mUsers
    // writes here.
    cUserProfile mUser;
    cParamHub mHub;
    cUnitMirror mUsers;
    cPollLocked<cChannelMapperDiscovery> mPatchBay;
};

class cBadLinkScenario : public cRunningUnitTest {
protected:
    cBadLinkScenario() { Start(); }

    /// What is wrong in the end; empty for nothing.
    std::string Play(const tStory &Story)
    {
        const auto Objects = {nMixer::OBJECT.mName, nUsers::OBJECT.mName, nPatchBay::OBJECT.mName};
        cStallingLink Links[] = {{"A", Objects}, {"B", Objects}};
        // The prefix leads each person's objects over the link of that name. The witness has none
        // and so shows the unit itself.
        cPerson People[] = {cPerson("Ann", "A "), cPerson("Bob", "B ")};
        cPerson Witness("Witness");
        Run();
        // All stories of a test use the same unit, so everything is set to 0 first and nothing is
        // left from the story before.
        for (const eKind Kind : {FADER, MUTE, PATCH, USER}) {
            for (int Which = 0; Which < 3; ++Which)
                Witness.Do({Kind, 0, Which, 0});
        }
        Run();
        // What only one of them has touched: who, and what he has made of it.
        std::map<std::pair<eKind, int>, std::pair<int, int>> Touched;
        eKind Stalled = GO_ON;
        const auto GoOn = [&] {
            for (cStallingLink &Link : Links)
                Link.Stall(false);
            Run();
        };
        for (const sStep &Step : Story) {
            const auto [Kind, Who, Which, Value] = Step;
            if (Kind < STALL) {
                People[Who].Do(Step);
                // What his own side shows after the edit, not the raw value: a mute with 5 counts
                // as 1.
                const int Made = People[Who].Seen()[{Kind, Which}];
                const auto [Before, IsFirst] = Touched.try_emplace({Kind, Which}, Who, Made);
                // Once both have touched a thing it stays BOTH, as that equals neither person. If
                // A sets fader 1 to 3 and B then sets it to 5, the entry becomes BOTH with 5.
                Before->second = {IsFirst || Before->second.first == Who ? Who : BOTH, Made};
            } else if (Kind == LET_THROUGH) {
                // Does nothing unless the latest of these steps stalled a single link.
                if (Stalled == STALL)
                    Links[Who].LetThrough(cStallingLink::eWay(Which % 2), Value);
            } else {
                // Any change of stall first frees both links and lets the unit catch up, so stalls
                // do not pile up. For GO_ON the loop below then leaves both links free.
                GoOn();
                Stalled = Kind;
                for (int Link : {0, 1})
                    Links[Link].Stall(Kind == STALL_BOTH || (Kind == STALL && Link == Who));
            }
            Tick();
            QCoreApplication::processEvents();
        }
        GoOn();

        std::ostringstream Complaints;
        const auto Held = Witness.Seen();
        for (int Who : {0, 1}) {
            const auto Seen = People[Who].Seen();
            for (const auto &[What, Value] : Held) {
                if (Seen.at(What) != Value)
                    Complaints << sStep{What.first, Who, What.second, Seen.at(What)} << " is shown, but the unit has "
                               << Value << '\n';
            }
        }
        for (const auto &[What, Last] : Touched) {
            // Where both have made edits either may win, so only the check above applies. What one
            // person alone touched must hold his last value.
            if (Last.first != BOTH && Held.at(What) != Last.second)
                Complaints << sStep{What.first, Last.first, What.second, Last.second} << " is lost\n";
        }
        return Complaints.str();
    }

private:
    // The first number after the two people, so it never equals a mWho.
    static constexpr int BOTH = 2;
};

TEST_F(cBadLinkScenario, HoweverLinksStallBothShowWhatTheUnitHoldsAndNothingIsLost)
{
    TellStories(100, [this] {
        const auto Story = *rc::gen::container<tStory>(AnyStep());
        // Failing through RapidCheck lets it look for a shorter story that still goes wrong.
        if (const std::string Complaints = Play(Story); !Complaints.empty())
            RC_FAIL(Complaints);
    });
}

} // namespace
