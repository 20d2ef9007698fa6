// Every setting of a unit survives whatever the unit goes through, and the application shows it.

#include "ApplicationWitness.h"
#include "EverySetting.h"
#include "RunningUnitTest.h"
#include "ScriptedBus.h"
#include "ScriptedClock.h"

#include "app/program/PageBackends.h"
#include "model/protocol/AutoMicMixer.h"
#include "model/protocol/DirectOutput.h"
#include "model/protocol/OptionCards.h"
#include "model/protocol/Scenes.h"
#include "zunet/objects/RegistryRouter.h"

using namespace nZemUnitType;

namespace {

/// What no scene holds, not even the current settings that backups are made of.
tParameterList NotInBackups()
{
    // An entry exempts whole objects, with | between their names, or one parameter of an object,
    // or a run of parameters given by the first and their number.
    return {"User Profile Manager",
            "Monitor Manager",
            "MIDI Soft Control Manager",
            "Gable Net Object|Port B Plus Coil Option Card",
            {"Port B Dante", nDante::BRIDGING},
            {"Automatic Mic Mixer", nAutoMicMixer::LISTEN_SOURCE}};
}

// Scene recalls leave these settings alone. Zones is the number in use: with 6 of them the last
// entry starts at the total of index 6 and covers the remaining MOST_MIXES - 6, which belong to no
// zone.
tParameterList NotInPresets(int Zones)
{
    tParameterList List = {
        // Of the whole installation.
        "Audio Clock Source|Metering Repeater|Scheduled Events Manager|Signal Generator|Chromatic Meter",
        "Delay Settings|IP Controller Holder|Playback Manager|Unit Scene Manager|Global Direct Outputs",
        "Email Notification Manager",
        {"Direct Output", nDirectOutput::SOURCE_POINT},
        {"Direct Output", nDirectOutput::FOLLOW_FADER.mId, 3},
        // Always safe from recalls: what a guest has chosen, and what belongs to the loudspeakers.
        "Source Select Controller|XOver Levels",
        {"Mixer$", nMixer::ZONE_POLARITY},
        {"Mixer$", nMixer::ZONE_TOTAL[Zones].mId, nMixer::MOST_MIXES - Zones}};
    // What a backup lacks a preset lacks as well, so this list always contains the other.
    std::ranges::copy(NotInBackups(), std::back_inserter(List));
    return List;
}

// Settle() runs this many ticks before anything is read, because a value in the middle of a fade
// would look like a lost setting.
constexpr int TICKS_OF_FADES = 30;

/// Prints complaints as the lines that they are.
void ExpectNone(const std::string &Complaints)
{
    EXPECT_TRUE(Complaints.empty()) << Complaints;
}

// A unit to run the whole scenario with; mName becomes the end of the test's name, and mCardId
// goes into the slot of the scripted bus.
struct sModel {
    const char *mName;
    eZemUnitType mType;
    UBYTE mCardId;
};

// Runs unit, application and a further client in one process, on a scripted clock and bus. Set
// states travel from ChangeEverything() through restarts, recalls and restores to Look(), which
// reads them back as a new subscriber and holds the application's drivers against them. The
// application is optional: without mPages, Settle() and Look() deal with the unit alone.
class cMirrorScenario : public cRunningUnitTest, public testing::WithParamInterface<sModel> {
protected:
    cMirrorScenario()
    {
        mHardware.mClock = std::make_shared<cScriptedClock>(QDateTime({2026, 6, 1}, {12, 0}));
        cScriptedBus::FitTo(mHardware)->mSlot.mCardId = GetParam().mCardId;
        // No step of the scenario may open a dialog. A backup or restore that fails is noticed
        // through this, as AwaitBackup() only waits for its end.
        QObject::connect(&mMainView, &cMainView::ShowDialog,
                         [](const QString &Text) { ADD_FAILURE() << Text.toStdString(); });
    }
    ~cMirrorScenario() override { Disconnect(); }

    /// Zones, pairs, and crossovers of every size.
    static cMixerConfiguration Hotel()
    {
        const UBYTE Channels = cAudioCoreDM::NumberOfChannels(GetParam().mType);
        cMixerConfiguration Hotel(Channels, Channels);
        // Sixteen channels get 6 zones, so zone pair 2, which is zones 4 and 5, is the last one.
        // Input pair 16 / 2 - 1 = 7 covers inputs 14 and 15, the upper end of the range.
        Hotel.SetNumberOfZones(Channels == 16 ? 6 : 12);
        Hotel.SetInputPairStereo(0, true);
        Hotel.SetInputPairStereo(UBYTE(Channels / 2 - 1), true);
        Hotel.SetZonePairStereo(0, true);
        Hotel.SetZonePairStereo(2, true);
        // Zones 0 and 1 are a pair and get the same number of ways. With the 4 and the single one
        // that makes 2 + 2 + 4 + 1 = 9 ways, so a change in the number of zones has something to
        // move.
        for (const auto &[Zone, Ways] : {std::pair<UBYTE, UBYTE>{0, 2}, {1, 2}, {2, 4}, {3, 1}})
            Hotel.SetXOverWays(Zone, Ways);
        return Hotel;
    }

    void StopUnit()
    {
        Disconnect();
        Stop();
    }

    void StartUnit()
    {
        // Stopping first makes this a restart as well. The unit's folder is kept, so the settings
        // have to come back from there.
        StopUnit();
        Start(GetParam().mType, mHotel.GetNumberOfInputs(), GetParam().mType == ZEM_16_MOBBET ? 8 : 12);
        // Connect() hands this record to the pages, so it must be complete before that. Here it is
        // filled in by hand, to fit the model.
        mConnectedUnit.mNumberOfMicPres = mConnectedUnit.mNumberOfLocalOutputs;
        mConnectedUnit.mNumberOfPlaybackSlots = GetParam().mType == ZEM_64_VARROW ? 3 : 1;
        mConnectedUnit.mNumberOfAECChannels = mConnectedUnit.mNumberOfExpanderReturns =
            GetParam().mType == ZEM_16_MOBBET ? 0 : 12;
        Settle();
    }

    void Configure(const cMixerConfiguration &Configuration)
    {
        cZuNetMessage Message;
        // Captures the message by reference and sends what was packed last, so each Pack call has
        // to come directly before its Send.
        const auto Send = [&](const sRecordParameter &Parameter) {
            mClient.Send(mUnit->GetAudioCore().GetMixerConfiguration(), Parameter.mId,
                         std::span(Message.mData.get(), Message.mLength));
        };
        Configuration.PackZones(Message);
        Send(nMixerConfiguration::ZONES);
        Configuration.PackInputPairs(Message);
        Send(nMixerConfiguration::INPUT_PAIRS);
        Run();
    }

    void Connect()
    {
        Disconnect();
        mApplication.emplace();
        const cPollLock Lock;
        mPages.emplace(mConnectedUnit, mMainView);
    }

    void Disconnect()
    {
        // The pages go first, since they work with the application's objects. Those marked for
        // deferred deletion would otherwise wait for an event loop; they are deleted here while
        // mApplication still exists.
        const cPollLock Lock;
        mPages.reset();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        mApplication.reset();
    }

    /// Until fades have ended, and the application has made and linked all that a page can ask for.
    cApplicationWitness::tProperties Settle()
    {
        Run();
        Run(TICKS_OF_FADES);
        if (!mPages)
            return {};
        // Reading a property can create further objects, which then need links of their own. A
        // round counts only if reading added none and no work is left: with 500 objects before and
        // 503 after, it goes round again, until both counts are 503.
        while (true) {
            Run();
            while (mApplication->HasWorkPutOff())
                QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
            Run();
            // Objects already given up must be gone before the count, or their deletion could hide
            // the arrival of new ones.
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
            const std::size_t Objects = mApplication->NumberOfObjects();
            auto Properties = mApplication->ReadProperties();
            if (mApplication->NumberOfObjects() == Objects && !gSystemBuilder->IsBusy() &&
                !mApplication->HasWorkPutOff())
                return Properties;
        }
    }

    /// What the unit tells a new subscriber; an application must hold the same.
    tToldState Look()
    {
        Settle();
        // The witness subscribes for this one statement, and its state is copied before it goes.
        tToldState State = cWitness().mState;
        if (mPages) {
            int Drivers = 0;
            ExpectNone(mApplication->UntrueDrivers(
                State, {GetParam().mType, mUnit->GetAudioCore().GetMixerConfiguration()}, Drivers));
            // Guards against a comparison of next to nothing: with 16 inputs, more than 1600
            // drivers must have been checked.
            EXPECT_GT(Drivers, 100 * mHotel.GetNumberOfInputs());
        }
        return State;
    }

    /// Backends that keep records have no drivers: they must be as those of an application that connects only now.
    void ExpectAsANewApplication()
    {
        // Read before Connect(), which destroys the application that these properties belong to.
        const auto Old = Settle();
        Connect();
        ExpectNone(cApplicationWitness::Unmatched(Settle(), Old));
    }

    /// Another client changes everything. Returns what the unit held before, and what it holds then.
    std::pair<tToldState, tToldState> ChangeEverything(int Round, const std::function<void()> &Meanwhile)
    {
        // Optional, so that the editor can leave before Look(). After is then what the unit tells
        // a newcomer, not what the editor believes to have set.
        std::optional<cWitness> Editor(std::in_place);
        const tToldState Before = Editor->mState;
        mSettings.Change(*Editor, Round, Meanwhile, [] { Run(TICKS_OF_FADES); });
        Editor.reset();
        tToldState After = Look();
        // A setting that kept its value would make every later comparison of it pass, so each one
        // has to differ from before.
        ExpectNone(mSettings.Unchanged(Before, After));
        return {Before, After};
    }

    // Needs connected pages, since the request goes out through their command queue. Scenes count
    // from zero here.
    void AskSceneManager(UWORD Method, UWORD Scene)
    {
        cZuNetMessage Request;
        Request.mMethod = Method;
        Request.SetValues(Scene);
        mPages->mContext.mCommands.Send(nScenes::OBJECT.mName, Request, mClient.GetHandle());
        Run();
    }

    /// It has time limits of its own, and says in a dialog when it fails.
    void AwaitBackup()
    {
        while (mPages->mBackups.IsWriting() || mPages->mBackups.IsRestoring())
            Run();
    }

    void Restore()
    {
        mPages->mBackups.restoreConfig(mBackup);
        AwaitBackup();
    }

    const QTemporaryDir mBackupFolder;
    const QString mBackup = mBackupFolder.filePath("Hotel.cfg");
    cRecordingObject mClient{"SM Client"};
    // Has to precede mSettings, which is built from it. In the same way mApplication stands above
    // mPages, so that the pages are destroyed first.
    const cMixerConfiguration mHotel = Hotel();
    const cEverySetting mSettings{GetParam().mType, mHotel};
    std::optional<cApplicationWitness> mApplication;
    std::optional<cPageBackends> mPages;
};

// Three states serve as references: Defaults is the unit before any change, Set the first round of
// changes, Changed the second. Set is stored in scene 0 and in the backup, and must return from
// both.
TEST_P(cMirrorScenario, NoSettingIsLostAndTheApplicationShowsEach)
{
    // No page offers a single way, but a backup may bring one. It has no cuts, and keeps its settings all the same.
    ExpectErrorTrace("mNumberOfXOverWays = 1");
    StartUnit();
    Configure(mHotel);
    // Nothing is connected yet, so this round concerns the unit alone.
    const auto [Defaults, Set] = ChangeEverything(1, [] {});
    Connect();
    Settle();
    AskSceneManager(M_SCENE_STORE, 0);
    mPages->mBackups.writeConfig(mBackup, 0);
    AwaitBackup();
    {
        SCOPED_TRACE("After a restart");
        StartUnit();
        ExpectNone(mSettings.Differences(Set, Look()));
    }
    tToldState Changed;
    {
        SCOPED_TRACE(
            "A zone comes and goes, which moves all ways; the application connects while another client edits");
        // The extra zone, the seventh of a small unit, shifts what lies behind the zones, and its
        // removal shifts it back. Kept is read after both moves and must still equal Set.
        cMixerConfiguration Larger(mHotel);
        Larger.SetNumberOfZones(mHotel.GetNumberOfZones() + 1);
        Configure(Larger);
        Configure(mHotel);
        tToldState Kept;
        // The restart above has disconnected the application, so the first call connects it in the
        // middle of the edits. Later calls only let it process what arrives.
        std::tie(Kept, Changed) = ChangeEverything(2, [this] {
            if (!mPages)
                Connect();
            QCoreApplication::processEvents();
        });
        ExpectNone(mSettings.Differences(Set, Kept));
        AskSceneManager(M_SCENE_STORE, 1);
    }
    {
        SCOPED_TRACE("After a recall");
        AskSceneManager(P_SCENE_RECALL, 0);
        // Settings that a recall leaves alone must be as they were just before it, which is why
        // Changed is given as well.
        ExpectNone(mSettings.Differences(Set, Look(), NotInPresets(mHotel.GetNumberOfZones()), Changed));
        // Brings the second round back, so that the restore further down again meets other
        // settings than its own.
        AskSceneManager(P_SCENE_RECALL, 1);
    }
    {
        SCOPED_TRACE("After all pairs have ended: the unit had told nothing of their right halves");
        cMixerConfiguration Mono(mHotel);
        for (UBYTE Pair = 0; Pair < Mono.GetNumberOfInputs() / 2; ++Pair) {
            Mono.SetInputPairStereo(Pair, false);
            Mono.SetZonePairStereo(Pair, false);
        }
        Configure(Mono);
        // Checks the drivers, including those of the right halves that now stand alone; the next
        // call covers backends that have none.
        Look();
        ExpectAsANewApplication();
    }
    {
        SCOPED_TRACE("After a restore over other settings");
        Restore();
        ExpectNone(mSettings.Differences(Set, Look(), NotInBackups(), Changed));
    }
    {
        SCOPED_TRACE("After a restore into a fresh unit");
        // The unit has to stop before its folder is emptied, or it could write its state there
        // again. The backup lies in a folder of its own and survives.
        StopUnit();
        QDir(mFolder.path()).removeRecursively();
        StartUnit();
        Connect();
        Settle();
        Restore();
        // Configure() was not called for this unit, so zones and pairs come from the backup too.
        // What backups leave out must still have the values of a new unit, hence Defaults.
        ExpectNone(mSettings.Differences(Set, Look(), NotInBackups(), Defaults));
    }
}

INSTANTIATE_TEST_SUITE_P(, cMirrorScenario,
                         testing::Values(sModel{"Zem64WithMADI", ZEM_64_VARROW, 0x2A},
                                         sModel{"Zem16WithDante", ZEM_16_MOBBET, 0x25}),
                         [](const auto &Info) { return Info.param.mName; });

} // namespace
