// The application's clients, against the manager of a unit and against units that misbehave.

#include "ConfigManagerTest.h"
#include "OtherUnits.h"

#include "model/layouts/CustomControllerConfigTransferClient.h"

using namespace CustomController;
using testing::ElementsAre;
using tClient = cCustomControllerConfigClient;
using tTransfer = cCustomControllerConfigTransferClient;

namespace {

const std::string MANAGER_NAME = "Custom Controller Config Manager";
// The password must match the one given to AddUser in the tests that log in as Ann, or the
// transfer is refused.
const cUserProfile ANN("Ann", "", cEncryption::EncryptPassword("secret"), {}, true);

/// Waits for one of two signals: true for the first.
template <class tSender>
bool Succeeds(tSender &Sender, auto Success, auto Failure)
{
    std::optional<bool> Outcome;
    // Declared after the outcome and therefore destroyed first. That ends both connections before
    // the variable their lambdas write to is gone.
    QObject Receiver;
    QObject::connect(&Sender, Success, &Receiver, [&] { Outcome = true; });
    QObject::connect(&Sender, Failure, &Receiver, [&] { Outcome = false; });
    EXPECT_TRUE(DeliverUntil([&] { return Outcome.has_value(); }));
    return Outcome.value_or(false);
}

bool Finds(tClient &Client, const std::string &Path)
{
    Client.SeekManager(Path);
    return Succeeds(Client, &tClient::SeekSuccessful, &tClient::SeekFailed);
}

// Records each answer as object name and parameter, in order of arrival. Only the first entry is
// kept, and an answer without entries throws at the checked access.
struct sListener : cZuNetWidgetClientInterface {
    void NetObjectNameAndParameterReceived(const sResolution &Resolution) override
    {
        mHeard.push_back(Resolution.mEntries.at(0).mObject + " " + std::to_string(Resolution.mEntries[0].mParameter));
    }

    std::vector<std::string> mHeard;
};

class ConfigClients : public cConfigManagerTest {
protected:
    // Both name and password travel as Base64 of their digests. The default is the Admin's empty
    // password, and the manager has to be found first.
    bool LogsIn(const char *Password = "")
    {
        const auto Digests = sLoginDigests::Of("Admin", cEncryption::EncryptPassword(Password));
        mEditor.Authenticate(ToBase64(Digests.mName), ToBase64(Digests.mPassword));
        return Succeeds(mEditor, &tClient::Authenticated, &tClient::AuthenticationFailed);
    }
    bool Downloads() { return Succeeds(mEditor, &tClient::DownloadConfigSuccessful, &tClient::DownloadConfigFailed); }

    cEditorCustomControllerConfigClient mEditor{"Editor", {1, 3, 0}};
};

TEST_F(ConfigClients, EachRefusalHasItsReason)
{
    cEditorCustomControllerConfigClient Old("Old", {1, 2, 9});
    EXPECT_FALSE(Finds(Old, MANAGER_NAME));
    // The codes tell the refusals apart: 7 for a client version that is too old, 2 for a manager
    // that is not there, 5 for a wrong password, 4 for a request without login and 6 for an upload
    // while another is under way.
    EXPECT_EQ(Old.FailureReasonCode(), 7);
    EXPECT_FALSE(Finds(mEditor, "Nobody"));
    EXPECT_EQ(mEditor.FailureReasonCode(), 2);

    ASSERT_TRUE(Finds(mEditor, MANAGER_NAME));
    EXPECT_FALSE(LogsIn("wrong"));
    EXPECT_EQ(mEditor.FailureReasonCode(), 5);
    mEditor.DownloadConfig();
    EXPECT_FALSE(Downloads());
    EXPECT_EQ(mEditor.FailureReasonCode(), 4);

    ASSERT_TRUE(LogsIn());
    cLayoutsPeer Other(Port());
    ASSERT_TRUE(Other.LogIn());
    // Sends part 0 where the last part is 1. The second part never follows, so this client's
    // upload stays open and the editor's has to be refused.
    Other.Ask(258, Word(0) + Word(1) + "<C>");
    mEditor.UploadConfig({});
    EXPECT_FALSE(Succeeds(mEditor, &tClient::UploadConfigSuccessful, &tClient::UploadConfigFailed));
    EXPECT_EQ(mEditor.FailureReasonCode(), 6);
}

TEST_F(ConfigClients, RunnerDownloadsTakeTurns)
{
    PutConfig(ConfigOfSize(200));
    ASSERT_TRUE(Finds(mEditor, MANAGER_NAME) && LogsIn());
    mEditor.DownloadRunnerConfig(DEVICE_DESKTOP, {});
    // Asked for without waiting for the desktop's download, so this one has to queue.
    mEditor.DownloadRunnerConfig(DEVICE_PHONE, {1, 2});
    ASSERT_TRUE(Downloads());
    EXPECT_TRUE(mEditor.DownloadedConfigData().contains("<Layout "));
    // The first result stays readable until this call, which gives the second download its turn.
    // Its data then begins with an empty list of layouts, unlike the first.
    mEditor.SetDownloadHasBeenProcessed();
    ASSERT_TRUE(Downloads());
    EXPECT_TRUE(mEditor.DownloadedConfigData().startsWith("<C>\n<Layouts>\n</Layouts>"));
}

TEST_F(ConfigClients, AListenerFollowsOnePathUntilItIsRemoved)
{
    ASSERT_TRUE(Finds(mEditor, MANAGER_NAME) && LogsIn());
    sListener Staying, Leaving;
    mEditor.RequestNetObjectNameAndParameter("mainlevel/ip/5", &Staying);
    // A second request by the same listener replaces its first, which is why no answer for the
    // main level is expected below.
    mEditor.RequestNetObjectNameAndParameter("mute/ip/5", &Staying);
    mEditor.RequestNetObjectNameAndParameter("mute/ip/5", &Leaving);
    // The answer has to arrive before the listener is removed; otherwise its empty list would
    // prove nothing about the removal.
    ASSERT_TRUE(DeliverUntil([&] { return !Leaving.mHeard.empty(); }));
    mEditor.RemoveNetObjectNameAndParameterListener(&Leaving);

    cMixerConfiguration Paired(mUnit->GetAudioCore().GetMixerConfiguration());
    // Counting from zero, pair 2 holds inputs 4 and 5. Once they are paired, the mute of input 5
    // resolves to that of input 4, so the parameter goes from 28805 to 28804 and the remaining
    // listener is told unasked.
    Paired.SetInputPairStereo(2, true);
    Configure(Paired);
    QCoreApplication::processEvents();
    EXPECT_THAT(Staying.mHeard, ElementsAre("Mixer 28805", "Mixer 28804"));
    EXPECT_THAT(Leaving.mHeard, ElementsAre("Mixer 28805"));
}

TEST_F(ConfigClients, AnyUserCarriesALargeConfigurationIntoAFolderAndBack)
{
    AddUser(3, "Ann", "secret");
    tTransfer Transfer(MANAGER_NAME);
    const auto Uploads = [&] { return Succeeds(Transfer, &tTransfer::uploadComplete, &tTransfer::uploadError); };
    // True means only that the transfer has begun. The missing file is reported later by signal,
    // and until then a second transfer on the same object is turned down at once.
    ASSERT_TRUE(Transfer.UploadConfig(mFolder.path(), ANN));
    EXPECT_FALSE(Transfer.DownloadConfig(mFolder.path(), ANN));
    EXPECT_FALSE(Uploads()) << "There is no file";
    EXPECT_FALSE(Transfer.UnitHasConfig());

    const QByteArray Large = ConfigOfSize(4'300'000);
    PutConfig(Large);
    ASSERT_TRUE(Transfer.DownloadConfig(mFolder.path(), ANN));
    ASSERT_TRUE(Succeeds(Transfer, &tTransfer::downloadComplete, &tTransfer::downloadError));
    QFile Stored(cFileLocations::CustomControllerConfigPath());
    // Removes the unit's own copy, so the bytes compared below can only have come back through the
    // folder.
    Stored.remove();
    ASSERT_TRUE(Transfer.UploadConfig(mFolder.path(), ANN));
    EXPECT_TRUE(Uploads());
    EXPECT_TRUE(Stored.open(QFile::ReadOnly) && Stored.readAll() == Large);
    EXPECT_TRUE(Transfer.UnitHasConfig());
}

TEST_F(ConfigClients, OneThatAPowerCutHasCutShortIsNotCarriedIntoABackup)
{
    AddUser(3, "Ann", "secret");
    tTransfer Transfer(MANAGER_NAME);
    // Cuts off the last 1000 bytes, so the stored configuration lacks its end. The download must
    // report an error and leave no partial file in the folder.
    PutConfig(ConfigOfSize(100'000).chopped(1000));
    ASSERT_TRUE(Transfer.DownloadConfig(mFolder.path(), ANN));
    EXPECT_FALSE(Succeeds(Transfer, &tTransfer::downloadComplete, &tTransfer::downloadError));
    EXPECT_THAT(QDir(mFolder.path()).entryList(QDir::Files), testing::IsEmpty());
}

using ConfigClientOfAnotherUnit = cMessagingCoreTest;

TEST_F(ConfigClientOfAnotherUnit, PassesOnTokensNoticesAndPathsWithTheUnitsName)
{
    cOtherUnits Units;
    const UWORD Connection = Units.Add("Hall", {MANAGER_NAME});
    cEditorCustomControllerConfigClient Runner("Runner", {1, 3, 0});
    ASSERT_TRUE(Finds(Runner, "Hall/" + MANAGER_NAME));
    sListener Listener;
    std::vector<std::string> &Heard = Listener.mHeard;
    QObject::connect(&Runner, &tClient::ConfigUpdated, [&] { Heard.push_back("updated"); });
    QObject::connect(&Runner, &tClient::SceneChanged, [&] { Heard.push_back("scene"); });
    QObject::connect(&Runner, &tClient::LoginTokenReceived,
                     [&](QByteArray Token, std::string Unit) { Heard.push_back(Token.toStdString() + Unit); });
    QObject::connect(&Runner, &tClient::LoginTokenFailure, [&](int Code, std::string Unit, std::string Fallback) {
        Heard.push_back(std::to_string(Code) + Unit + Fallback);
    });
    // Replies to whoever sent the latest message, so a request must have gone out first.
    // Delivering and then processing events brings the resulting signals to the lambdas above
    // before the next step.
    const auto Answer = [&](UWORD Method, const QByteArray &Data = {}) {
        Units.Send(Connection, Units.mMessages.back().mSource, Method, std::span(Data.begin(), Data.end()));
        Deliver();
        QCoreApplication::processEvents();
    };

    Runner.RequestLoginToken("Foyer", "10.0.0.7");
    // The token is the first 64 bytes and the unit's name follows it directly. In the refusal
    // below, the code 4 comes first, then the name and the fallback.
    Answer(M_REPLY_OK, QByteArray(64, 't') + Text("Foyer"));
    Runner.RequestLoginToken("Foyer", "10.0.0.7");
    Answer(M_REPLY_FAIL, Word(4) + Text("Foyer") + Text("digest"));
    Answer(259);
    Answer(260);
    Runner.RequestNetObjectNameAndParameter("custmidi", &Listener);
    // Announces two entries but carries one, so nothing of it may be heard. The complete answer
    // after it has one entry, whose object gains the prefix of the unit it came from.
    Answer(257, Word(0) + Word(0) + Word(0) + Word(2) + Text("Cut") + Word(1));
    Answer(257, Word(0) + Word(0) + Word(0) + Word(1) + Text("MIDI Manager") + Word(4096));
    EXPECT_THAT(Heard, ElementsAre(std::string(64, 't') + "Foyer", "4Foyerdigest", "updated", "scene",
                                   "Hall/MIDI Manager 4096"));
}

/// A unit without a version object, whose manager says only what the test lets it.
class ConfigTransferFromAnOldUnit : public cMessagingCoreTest {
protected:
    // Plays the manager's side up to the middle of a download: it accepts the login, waits for the
    // request for the configuration and sends part 0, with 2 as the last index. One part of three
    // is a progress of about 0.33, hence the wait for more than 0.3. Each test decides what comes
    // next.
    ConfigTransferFromAnOldUnit()
    {
        QObject::connect(&mTransfer, &tTransfer::downloadComplete, [this] { mOutcomes += "complete"; });
        QObject::connect(&mTransfer, &tTransfer::downloadError, [this] { mOutcomes += "error"; });
        mTransfer.DownloadConfig(mFolder.path(), ANN);
        EXPECT_TRUE(DeliverUntil([this] { return WasAsked(260); }, false));
        EXPECT_EQ(mUnits.mMessages.back().GetDataBufferString(0), Keccak("Ann").toBase64());
        mClient = mUnits.mMessages.back().mSource;
        mUnits.Send(mConnection, mClient, M_REPLY_OK);
        EXPECT_TRUE(DeliverUntil([this] { return WasAsked(257); }, false));
        mUnits.Send(mConnection, mClient, M_REPLY_OK, UWORD(0), UWORD(2), 'a');
        EXPECT_TRUE(DeliverUntil([this] { return mTransfer.Progress() > 0.3; }, false));
    }

    // Looks at the latest message only, and first makes sure that there is one.
    bool WasAsked(UWORD Method) { return !mUnits.mMessages.empty() && mUnits.mMessages.back().mMethod == Method; }

    bool FailsOnceAndWritesNothing()
    {
        DeliverUntil([this] { return !mOutcomes.empty(); }, false);
        // Gives a second signal the chance to arrive. Outcomes are appended, so two errors would
        // read "errorerror" and fail the comparison.
        QCoreApplication::processEvents();
        return mOutcomes == "error" && !QFile::exists(mFolder.filePath("CustomControllerConfig.xml"));
    }

    QTemporaryDir mFolder;
    cOtherUnits mUnits;
    // Must stay below the units, as members are initialised in the order of their declaration and
    // this one calls into them.
    const UWORD mConnection = mUnits.Add("Hall", {MANAGER_NAME});
    tTransfer mTransfer{"Hall/" + MANAGER_NAME};
    UWORD mClient = INVALID_HANDLE;
    std::string mOutcomes;
};

TEST_F(ConfigTransferFromAnOldUnit, FailsWhenAPartIsMissing)
{
    // Part 2 comes straight after part 0. The last index has arrived, but without part 1 the
    // download must not count as complete.
    mUnits.Send(mConnection, mClient, M_REPLY_OK, UWORD(2), UWORD(2), 'c');
    EXPECT_TRUE(FailsOnceAndWritesNothing());
}

TEST_F(ConfigTransferFromAnOldUnit, FailsWhenTheConnectionEnds)
{
    mUnits.Lose("Hall");
    EXPECT_TRUE(FailsOnceAndWritesNothing());
}

TEST_F(ConfigTransferFromAnOldUnit, FailsAfterThirtySecondsInWhichOnlyOthersAnswer)
{
    for (const int Part : {1, 2})
        mUnits.Send(UWORD(mConnection + 1), mClient, M_REPLY_OK, UWORD(Part), UWORD(2), 'x');
    // Thirty seconds are 1500 ticks of 20 ms. Nothing may have happened after 1499, and the next
    // one brings the error.
    Tick(1499);
    QCoreApplication::processEvents();
    EXPECT_EQ(mOutcomes, "");
    Tick();
    EXPECT_TRUE(FailsOnceAndWritesNothing());
}

} // namespace
