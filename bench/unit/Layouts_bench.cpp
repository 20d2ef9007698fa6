// Whether a unit in another process stays quick for faders while it cuts large documents for runners.

#include "Report.h"

#include "base/FileLocations.h"
#include "model/identity/Encryption.h"
#include "model/layouts/ConfigProof.h"
#include "model/protocol/Mixer.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/objects/SeekObject.h"
#include "zunet/objects/SystemBuilder.h"

#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryDir>

#include <semaphore>

using namespace CustomController;

namespace {

const std::string UNIT = "127.0.0.1/";

/// Moves a fader of the unit, and moves it again when the unit has told the input's new total.
class cFader : public cNetObject {
public:
    // The two links close a circle: a move of this object sets the level of the mixer's first
    // input, and the input's new total comes back as TOLD.
    cFader() : cNetObject("Fader", 1)
    {
        const std::string Mixer = UNIT + nMixer::OBJECT.mName;
        gSystemBuilder->AddLinkCommandToList({MOVED, nMixer::INPUT_LEVEL[0].mId, GetName(), Mixer});
        gSystemBuilder->AddLinkCommandToList({nMixer::INPUT_TOTAL[0].mId, TOLD, Mixer, GetName()});
    }
    // Done here, while the members that EntrypointMessage() uses still exist.
    ~cFader() override { Unregister(); }

    /// The mean, so that every stall counts.
    tTime RoundTrip()
    {
        constexpr int ROUND_TRIPS = 2000;
        return TimeOf([this] {
                   {
                       // The lock covers only the start and is given up before the wait below.
                       // This first move sets off the chain; EntrypointMessage() makes the other
                       // 1999, and the 2000th answer releases mDone.
                       const cPollLock Lock;
                       mLeft = ROUND_TRIPS;
                       Move();
                   }
                   mDone.acquire();
               }) /
               ROUND_TRIPS;
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod != TOLD)
            cNetObject::EntrypointMessage(Message);
        else if (--mLeft > 0)
            Move();
        else
            mDone.release();
    }

private:
    static constexpr UWORD MOVED = PARAMETER_BASE;
    static constexpr UWORD TOLD = PARAMETER_BASE + 1;

    // The level alternates between -1 and -2, so that each move is a real change. It holds from
    // one measurement to the next too: the last move has mLeft at 1 and sends -2, the first has
    // 2000 and sends -1.
    void Move() { InformEverybody(MOVED, GainWordOf(-1 - mLeft % 2)); }

    int mLeft = 0;
    std::binary_semaphore mDone{0};
};

/// 5 MB, of which a runner gets the last layout and the last resource.
QByteArray LargeConfig()
{
    // Each layout has 100 widgets of about 100 bytes, which makes 2.5 MB for 250 layouts, and the
    // resources of 10000 bytes add as much again. The widgets of a layout all name the resource of
    // the same number, so layout 250, the only one for Admin, needs only resource 250.
    constexpr int LAYOUTS = 250;
    QByteArray Layouts, Resources;
    for (int i = 1; i <= LAYOUTS; ++i) {
        const QByteArray Id = '"' + QByteArray::number(i) + '"';
        Layouts +=
            "<Layout desktop='1' allScenes='1' users='" + QByteArray(i == LAYOUTS ? "Admin" : "Ann") + "'>\n" +
            ("<Widget type='fader' path='mainlevel/ip/1' x='10' y='20' w='80' h='400' backgroundResourceId=" + Id +
             "/>\n")
                .repeated(100) +
            "</Layout>\n";
        Resources += "<Resource id=" + Id + " data='" + QByteArray(10000, 'A') + "'/>\n";
    }
    return "<C>\n<Layouts>\n" + Layouts + "</Layouts>\n<Resources>\n" + Resources + "</Resources>\n</C>";
}

/// Keeps the unit's worker busy: asks again for each document that has come.
class cRunner : public cSeekObject {
public:
    cRunner() : cSeekObject("Runner", 0, false, 0) { SeekObject(UNIT + MANAGER.mName); }
    ~cRunner() override { Unregister(); }

    // Call it only after the login or after Stop(), when no answer is due. The loop leaves mAsked
    // at 2, the number of requests under way. While mRunning is set each answer sends a new
    // request, so the number stays the same.
    void Start()
    {
        const cPollLock Lock;
        mRunning = true;
        // One waits while the other is served.
        for (mAsked = 0; mAsked < 2; ++mAsked)
            Send(M_GET_RUNNER_CONFIG, sRunnerRequest());
    }

    void Stop()
    {
        // Answers no longer lead to new requests, but two are still due. They take mAsked from 2
        // to 1 and then to 0, which releases mIdle. The next measurement thus starts with no
        // request of this runner open.
        mRunning = false;
        mIdle.acquire();
    }

    /// Released after the login and after Stop.
    std::binary_semaphore mIdle{0};
    // Atomic, as main() reads it while the messages are counted elsewhere.
    std::atomic<int> mDocuments = 0;

private:
    void Send(UWORD Method, const auto &...Values)
    {
        SendValues(mManager.mConnectionId, mManager.mHandle, Method, Values...);
    }

    void FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle) override
    {
        // The address has to be kept first, since Send() uses it. This request begins the login,
        // and the challenge comes as a message.
        mManager = {ConnectionId, Handle};
        Send(M_AUTHENTICATE);
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        sText Challenge;
        // The order of the cases matters. While seeking, messages belong to the base class. Before
        // the first Start() mAsked is 0, so a challenge is answered with the proofs, and the reply
        // to those, which is no challenge, falls through to the last case and releases mIdle.
        if (IsSeeking()) {
            cSeekObject::EntrypointMessage(Message);
        } else if (mAsked == 0 && UnpackRecord(Message, Challenge)) {
            const auto Login = sLoginDigests::Of("Admin", cEncryption::GetBlankPassword());
            Send(M_AUTHENTICATE_PART2, Login.ProofsFor(FromBase64(Challenge.mText)));
        } else if (mRunning) {
            // Adds 1 for a document and 0 for any other reply, but asks again in both cases.
            mDocuments += Message.mMethod == M_REPLY_OK;
            Send(M_GET_RUNNER_CONFIG, sRunnerRequest());
        } else if (mAsked == 0 || --mAsked == 0) {
            mIdle.release();
        }
    }

    sObjectAddress mManager;
    int mAsked = 0;
    std::atomic<bool> mRunning = false;
};

} // namespace

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    const QTemporaryDir Folder;
    QProcess Unit;
    Unit.start(QCoreApplication::applicationDirPath() + "/unit_host", {"16", Folder.path()});
    // Gives up when the process ends or stays silent for Qt's default of 30 seconds.
    while (!Unit.readAllStandardOutput().contains("ready")) {
        if (!Unit.waitForReadyRead())
            return 1;
    }
    // The same folder that the unit was given, so that the path below leads to the unit's own
    // file.
    cFileLocations::SetRoot(Folder.path());
    cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_16_MOBBET);
    QFile Config(cFileLocations::CustomControllerConfigPath());
    // Unbuffered, because the file stays open until the end of main() and the unit must see all of
    // it before that.
    if (!Config.open(QFile::WriteOnly | QFile::Unbuffered) || Config.write(LargeConfig()) < 5'000'000)
        return 1;

    int Documents = 0;
    {
        // Declared first, so it outlives the fader and the runner. The block ends before the unit
        // is terminated, so they are gone while it still runs.
        cLiveMessagingCore MessagingCore;
        MessagingCore.Start();
        cPollLocked<cFader> Fader;
        cPollLocked<cRunner> Runner;
        // Waits for the login, and the loop after it for the fader's links. Without them no move
        // would come back.
        Runner->mIdle.acquire();
        while (gSystemBuilder->IsBusy())
            QThread::msleep(1);
        // The requests are under way before the first move and are stopped after the last, outside
        // the time that RoundTrip() takes.
        const auto WhileFiltering = [&] {
            Runner->Start();
            const tTime Time = Fader->RoundTrip();
            Runner->Stop();
            return Time;
        };
        Compare({"Fader there and back while 5 MB are filtered", WhileFiltering},
                {"the same with an idle unit", [&] { return Fader->RoundTrip(); }}, 2);
        Documents = Runner->mDocuments;
    }
    Unit.terminate();
    Unit.waitForFinished();
    // Without a single document the unit had nothing to filter, and the comparison would mean
    // nothing.
    return Documents > 0 ? 0 : 1;
}
