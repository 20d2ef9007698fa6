// A runner that has logged in at the unit in this process wants to get into the unit "Foyer".

#include "ConfigManagerTest.h"
#include "ScriptedController.h"

#include "zunet/transport/MultiUnitFinder.h"

#include <QCoreApplication>
#include <QProcess>

namespace {

const QByteArray OK = cLayoutsPeer::OK;
const QByteArray FAIL = cLayoutsPeer::FAIL;
// The form in which a password stands in the configuration: the Keccak hash of the number's
// decimal text, in base64. A failure with code 4 brings the same text back.
const QByteArray BLANK_PASSWORD = Keccak(QByteArray::number(cEncryption::GetBlankPassword())).toBase64();

// The unit under test runs in this process, and mRunner is logged in at it before each test
// begins. StartFoyer puts a second unit into a process of its own, which is asked for at
// 127.0.0.2. The base class is built first, so Port() can be used when mRunner is made.
class cLoginTokensScenario : public cConfigManagerTest {
protected:
    cLoginTokensScenario()
    {
        PutConfig("<C><Units><Unit nameOrIpAddress='Foyer' password='" + BLANK_PASSWORD +
                  "'/><Unit nameOrIpAddress='Changed' password='d3Jvbmc='/></Units></C>");
        EXPECT_TRUE(mRunner.LogIn());
    }

    ~cLoginTokensScenario() override
    {
        // A failed ASSERT may end a test early, so the process is ended here. Waiting for it frees
        // its port for the next test.
        mFoyer.kill();
        mFoyer.waitForFinished();
    }

    void StartFoyer()
    {
        mFoyer.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        mFoyer.start(QCoreApplication::applicationDirPath() + "/unit_host", {"16", mFolder.filePath("Foyer")});
        ASSERT_TRUE(WaitUntil([this] { return mFoyer.readAllStandardOutput().contains("ready"); }));
    }

    // Sends the request and doesn't wait. The answer has to be fetched with Next, so several
    // runners can have a request open together.
    static void AskForToken(cLayoutsPeer &Runner, const QByteArray &Unit = "Foyer")
    {
        Runner.Tell(264, Text(Unit) + Text("127.0.0.2"));
    }

    QProcess mFoyer;
    cLayoutsPeer mRunner{Port()};
};

TEST_F(cLoginTokensScenario, TwoRunnersAtOnceGetIntoAnotherUnitAndNoConnectionIsLeft)
{
    StartFoyer();
    cLayoutsPeer Second(Port());
    ASSERT_TRUE(Second.LogIn());
    AskForToken(mRunner);
    AskForToken(Second);
    for (cLayoutsPeer *Runner : {&mRunner, &Second}) {
        const QByteArray Answer = Runner->Next(true);
        // An answer is two bytes of status, 64 bytes of token and the name. The token can't be
        // foretold, so only bytes 0 and 1 and those from 66 on are compared.
        ASSERT_EQ(Answer.left(2) + Answer.mid(2 + 64), OK + Text("Foyer"));
        cLayoutsPeer AtFoyer(cNetworkConnection::TCP_PORT);
        const QByteArray Desktop = QByteArray(1, 0) + Word(0);
        // The same request fails before the token is handed in and succeeds after it, so it is the
        // token that lets the runner in.
        EXPECT_EQ(AtFoyer.Ask(256, Desktop), FAIL);
        EXPECT_EQ(AtFoyer.Ask(266, Answer.mid(2, 64)), OK);
        EXPECT_EQ(AtFoyer.Download(256, Desktop), "");
    }
    // The two are those of the runners. The unit's own connection to Foyer would be a third.
    EXPECT_TRUE(HasConnections(2));
}

TEST_F(cLoginTokensScenario, EachFailureHasItsCodeAndAConnectionThatWasThereStays)
{
    AskForToken(mRunner, "Unknown");
    EXPECT_EQ(mRunner.Next(true), FAIL + Word(1));
    AskForToken(mRunner);
    EXPECT_EQ(mRunner.Next(true), FAIL + Word(2) + Text("Foyer"));

    StartFoyer();
    {
        const cPollLock Lock;
        NetworkOpenConnection("127.0.0.2");
    }
    ASSERT_TRUE(DeliverUntil([] { return DoesNetworkConnectionExist("127.0.0.2"); }));
    const UWORD InUse = NetworkFindConnection("127.0.0.2");
    AskForToken(mRunner, "Changed");
    EXPECT_EQ(mRunner.Next(true), FAIL + Word(6) + Text("Changed"));
    // The exchange is deleted in a tick, so without these a connection that goes with it would
    // still seem to be there.
    Tick(2);
    QCoreApplication::processEvents();
    EXPECT_EQ(NetworkGetHostNameFromConnId(InUse), "127.0.0.2");
}

TEST_F(cLoginTokensScenario, AConnectionThatAnEmbeddedRecallBeginsToUseStays)
{
    StartFoyer();
    AskForToken(mRunner);
    // Only a tick deletes the exchange, and none comes between the opening of the connection and the recall.
    ASSERT_TRUE(DeliverUntil([] { return DoesNetworkConnectionExist("127.0.0.2"); }));
    const UWORD Opened = NetworkFindConnection("127.0.0.2");
    const QByteArray Address = Text("127.0.0.2");
    // The recall names the same address, so it takes up the connection that the exchange has
    // opened.
    Send("Embedded Scene Recall", 14, UBYTE(1), UWORD(6), UWORD(256), std::span(Address.begin(), Address.end()));
    EXPECT_EQ(mRunner.Next(true).left(2), OK);
    Tick(2);
    QCoreApplication::processEvents();
    EXPECT_EQ(NetworkGetHostNameFromConnId(Opened), "127.0.0.2");
}

TEST_F(cLoginTokensScenario, AWallControllerOfThatNameIsNotTheUnit)
{
    // A process gets its environment when it starts. The variable is therefore set just around
    // StartFoyer and doesn't reach processes that are started later.
    qputenv("ZEM_ADDRESS", "127.0.0.2");
    StartFoyer();
    qunsetenv("ZEM_ADDRESS");
    const cApplicationUnitFinder Finder(true);
    const cScriptedController Controller("Foyer", 3);
    ASSERT_TRUE(WaitUntil([&] { return !Finder.GetFoundUnitsOfFindString("Remo 6 Find").empty(); }));
    {
        // There is a connection under the name "Foyer" before the request, so the unit has to tell
        // it from the one that it needs.
        const cPollLock Lock;
        NetworkOpenConnection("Foyer");
    }
    ASSERT_TRUE(DeliverUntil([] { return DoesNetworkConnectionExist("Foyer"); }));
    AskForToken(mRunner);
    EXPECT_EQ(mRunner.Next(true).left(2), OK);
}

TEST_F(cLoginTokensScenario, AUnitThatIsTooOldOrTooNewOrGoesIsReported)
{
    // What the other unit answers after it has found its manager; then it goes.
    const struct {
        // Rows two and three differ in the last byte of their second answer: 01 ends in code 3,
        // while 00 lets the exchange go on until the last FAIL gives code 8. The fourth row runs
        // out of answers, which gives code 5.
        std::vector<QByteArray> mAnswers;
        QByteArray mFailure;
    } CASES[] = {
        {{FAIL}, Word(4) + Text("Foyer") + Text(BLANK_PASSWORD)},
        {{OK + Word(8), OK + QByteArray::fromHex("0001010301")}, Word(3) + Text("Foyer")},
        {{OK + Word(8), OK + QByteArray::fromHex("0001010300"), OK + Text("AAAA"), OK, FAIL}, Word(8) + Text("Foyer")},
        {{OK + Word(8)}, Word(5) + Text("Foyer")},
    };

    /// Answers each request with the next of its answers.
    struct sScriptedUnit : cPeer {
        using cPeer::cPeer;

        void ObjectFramesReceived(std::span<const UBYTE> Frames) override
        {
            for (cZuNetMessage Request; UnpackMessage(Frames, Request);) {
                // A request for which no answer is left only marks the peer. It must not be
                // destroyed within its own callback, so the wait in the loop below removes it.
                mGone = mAnswers.empty();
                if (mGone)
                    return;
                const QByteArray Answer = mAnswers.takeFirst();
                // The second byte of an answer goes out as the message's number, and what follows
                // it as the content.
                Send(Request.mSource, UWORD(Answer[1]), std::span(Answer.begin() + 2, Answer.end()));
            }
        }

        QList<QByteArray> mAnswers;
        bool mGone = false;
    };

    for (const auto &Case : CASES) {
        QTcpServer Server;
        ASSERT_TRUE(Server.listen(QHostAddress::Any, cNetworkConnection::TCP_PORT));
        std::list<sScriptedUnit> Connections;
        QObject::connect(&Server, &QTcpServer::newConnection, [&] {
            sScriptedUnit &Unit = Connections.emplace_back(Server.nextPendingConnection());
            Unit.mAnswers = {Case.mAnswers.begin(), Case.mAnswers.end()};
            Unit.mAnswers.prepend(OK + Word(7));
        });
        AskForToken(mRunner);
        DeliverUntil([&] {
            Connections.remove_if(std::mem_fn(&sScriptedUnit::mGone));
            return !mRunner.mMessages.empty();
        });
        EXPECT_EQ(mRunner.Next(), FAIL + Case.mFailure);
        Connections.clear();
        ASSERT_TRUE(HasConnections(1));
    }
}

} // namespace
