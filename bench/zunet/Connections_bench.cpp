/*
 * Times messages between two processes: single changes that are answered, long bursts, and links
 * that deliver a first value. The bench starts its peer, waits for its first output, links a fader
 * to the motor there, and then asks for one measurement after another. The main thread asks and
 * sleeps on a semaphore, while the objects work in EntrypointMessage and release it when the last
 * expected message has come. Plain sockets to the same peer give the comparison for single
 * changes.
 */
#include "Connections.h"
#include "Report.h"

#include "zunet/LiveMessagingCore.h"

#include <QCoreApplication>
#include <QHostAddress>
#include <QProcess>
#include <QTcpSocket>

#include <semaphore>

namespace {

constexpr int ROUND_TRIPS = 500;

/// Changes its parameter and takes the answers.
class cFader : public cNetObject {
public:
    cFader() : cNetObject("Fader", 2) { }
    ~cFader() override { Unregister(); }

    /// The times of single changes that are answered, one after another.
    std::vector<double> RoundTrips()
    {
        // Cleared before the message goes out, since EntrypointMessage fills it from then on. The
        // semaphore hands it back when it has ROUND_TRIPS entries.
        mRoundTrips.clear();
        SendToMyself(NON_PARAMETER_BASE, UWORD(0));
        mDone.acquire();
        return mRoundTrips;
    }

    tTime Burst()
    {
        return TimeOf([this] {
            SendToMyself(NON_PARAMETER_BASE, LAST_CHANGE);
            mDone.acquire();
        });
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        // The value tells what is asked for: LAST_CHANGE starts a burst of 1 to 50000, which fits
        // a UWORD, and 0 starts the single changes.
        if (Message.mMethod == NON_PARAMETER_BASE && Message.GetDataBufferUWORD(0) == LAST_CHANGE) {
            for (UWORD i = 1; i <= LAST_CHANGE; ++i)
                InformEverybody(CHANGE, i);
        } else if (Message.mMethod == NON_PARAMETER_BASE) {
            Change();
        } else if (Message.mMethod == ANSWER && Message.GetDataBufferUWORD(0) == LAST_CHANGE) {
            mDone.release();
        } else if (Message.mMethod == ANSWER) {
            mRoundTrips.push_back(tTime(std::chrono::steady_clock::now() - mChanged).count());
            // The next change leaves after the answer to the last, so one is on its way at a time
            // and mChanged belongs to it. The 500th answer wakes RoundTrips.
            if (mRoundTrips.size() < ROUND_TRIPS)
                Change();
            else
                mDone.release();
        } else {
            cNetObject::EntrypointMessage(Message);
        }
    }

private:
    void Change()
    {
        mChanged = std::chrono::steady_clock::now();
        InformEverybody(CHANGE, UWORD(0));
    }

    std::chrono::steady_clock::time_point mChanged;
    std::vector<double> mRoundTrips;
    std::binary_semaphore mDone{0};
};

/// Takes the first values of its links.
class cPage : public cNetObject {
public:
    cPage() : cNetObject("Page", 1) { }
    ~cPage() override { Unregister(); }

    tTime Link(const std::string &Unit)
    {
        const auto Add = [&](bool Remove) {
            // As pages do, which build their objects under it.
            const cPollLock Lock;
            for (int i = 0; i < OBJECTS; ++i) {
                const std::string Path = Unit + "/Channel " + std::to_string(i);
                for (UWORD Parameter = 0; Parameter < PARAMETERS; ++Parameter)
                    gSystemBuilder->AddLinkCommandToList({.mSourceParam = UWORD(PARAMETER_BASE + Parameter),
                                                          .mDestParam = PARAMETER_BASE,
                                                          .mSourcePath = Path,
                                                          .mDestinationPath = "Page",
                                                          .mSync = true,
                                                          .mRemove = Remove});
            }
        };
        const tTime Time = TimeOf([&] {
            Add(false);
            mDone.acquire();
        });
        // The links are removed outside the measured time and their end is waited for, so that the
        // next call starts without them.
        Add(true);
        mDone.acquire();
        return Time;
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        mValues += Message.mMethod == PARAMETER_BASE;
        mUnlinked += Message.mMethod == M_OBJECT_REMOVE_FROM_DELETE_LIST;
        // Adding is done at 100 * 150 = 15000 values, removing at as many notices. A count goes
        // back to 0 before it wakes Link, so the next run counts afresh.
        for (int *Count : {&mValues, &mUnlinked}) {
            if (*Count == OBJECTS * PARAMETERS) {
                *Count = 0;
                mDone.release();
            }
        }
        if (Message.mMethod != PARAMETER_BASE)
            cNetObject::EntrypointMessage(Message);
    }

private:
    int mValues = 0;
    int mUnlinked = 0;
    std::binary_semaphore mDone{0};
};

/// The same between two event loops with plain sockets.
std::vector<double> PlainRoundTrips()
{
    const QByteArray Frame(FRAME_SIZE, 0);
    std::vector<double> Times;
    QTcpSocket Socket;
    QEventLoop Loop;
    std::chrono::steady_clock::time_point Sent;
    const auto Send = [&] {
        Sent = std::chrono::steady_clock::now();
        Socket.write(Frame);
    };
    QObject::connect(&Socket, &QTcpSocket::readyRead, [&] {
        Socket.readAll();
        Times.push_back(tTime(std::chrono::steady_clock::now() - Sent).count());
        if (Times.size() < ROUND_TRIPS)
            Send();
        else
            Loop.quit();
    });
    Socket.connectToHost(QHostAddress(QHostAddress::LocalHost), ECHO_PORT);
    Socket.waitForConnected();
    Socket.setSocketOption(QAbstractSocket::LowDelayOption, 1);
    Send();
    Loop.exec();
    return Times;
}

tTime Percentile(std::vector<double> Times, double Part)
{
    std::ranges::sort(Times);
    return tTime(Times[std::size_t(Part * double(Times.size() - 1))]);
}

} // namespace

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    QProcess Peer;
    // Errors of the peer go straight to those of the bench, which leaves its standard output to
    // the word that it is ready.
    Peer.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    Peer.start(Application.applicationDirPath() + "/ConnectionsPeer", QStringList());
    if (!Peer.waitForReadyRead())
        return 1;

    const std::string Unit = "127.0.0.1";
    cLiveMessagingCore Core;
    const auto Fader = std::make_unique<cFader>();
    const auto Page = std::make_unique<cPage>();
    Core.Start();
    gSystemBuilder->AddLinkCommandToList({CHANGE, CHANGE, "Fader", Unit + "/Motor"});
    gSystemBuilder->AddLinkCommandToList({ANSWER, ANSWER, Unit + "/Motor", "Fader"});
    // Without both links a change would not reach the motor or its answer not the fader, and
    // RoundTrips would wait for ever.
    while (gSystemBuilder->IsBusy())
        QThread::msleep(1);

    for (const auto &[Name, Part] :
         {std::pair("Answered change to another process, median", 0.5), {"The same, 99th percentile", 0.99}}) {
        const auto QuickestOf = [Part = Part](auto RoundTrips) {
            // Captures by copy, as it is called after QuickestOf has returned.
            return [=] { return Quickest([&] { return Percentile(RoundTrips(), Part); }); };
        };
        Compare({Name, QuickestOf([&] { return Fader->RoundTrips(); })},
                {"two QTcpSocket event loops", QuickestOf(PlainRoundTrips)}, 2);
    }
    const auto Burst = [&] { return Quickest([&] { return Fader->Burst(); }); };
    Compare({"50000 changes to another process", Burst}, YARDSTICK, 0.4);
    Compare({"15000 links with first value", [&] { return Quickest([&] { return Page->Link(Unit); }); }},
            {"50000 changes", Burst}, 4);

    // The peer's event loop does not end by itself. The wait makes sure that the process is gone
    // before its QProcess is destroyed.
    Peer.kill();
    Peer.waitForFinished();
    return 0;
}
