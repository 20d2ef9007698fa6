#include "IPMessageSender.h"

#include "base/ThreadController.h"
#include "base/Trace.h"
#include "model/identity/NetworkSettings.h"

#include <QTcpSocket>
#include <QTimer>
#include <QUdpSocket>

#include <mutex>
#include <vector>

namespace {

/// For the connection, and then for the bytes.
constexpr int TIME_LIMIT_MILLISECONDS = 4000;

using tFinished = std::shared_ptr<std::atomic<bool>>;

class cIPMessageWorker : public cThreadWorker {
public:
    cIPMessageWorker(const sCustomIPMessageForPresets &Message, const tFinished &Finished)
        : mMessage(Message), mFinished(Finished)
    {
    }
    /// Also when the thread is stopped before it has sent anything.
    ~cIPMessageWorker() override { *mFinished = true; }

    void InitOnThread() override
    {
        if (!IsStringADottedIPAddress(mMessage.mAddress)) {
            ERR_TRACE("Invalid IP address - %s", mMessage.mAddress.c_str());
            thread()->quit();
        } else if (mMessage.mSendType == 0) {
            SendTCP();
        } else if (mMessage.mSendType == 1) {
            if (QUdpSocket().writeDatagram(Payload(), Address(), mMessage.mPort) != mMessage.mLength)
                Fail();
            thread()->quit();
        } else {
            ERR_TRACE("Unknown send type = %d", mMessage.mSendType);
            thread()->quit();
        }
    }

private:
    QByteArray Payload() const { return {reinterpret_cast<const char *>(mMessage.mPayload), mMessage.mLength}; }
    QHostAddress Address() const { return QHostAddress(QString::fromStdString(mMessage.mAddress)); }

    void SendTCP()
    {
        auto *Socket = new QTcpSocket(this);
        auto *TimeLimit = new QTimer(this);
        connect(Socket, &QTcpSocket::connected, this, [this, Socket, TimeLimit] {
            TimeLimit->start();
            Socket->write(Payload());
            Socket->disconnectFromHost();
        });
        connect(Socket, &QTcpSocket::disconnected, this, [this] { thread()->quit(); });
        connect(Socket, &QTcpSocket::errorOccurred, this, &cIPMessageWorker::Fail);
        connect(TimeLimit, &QTimer::timeout, this, &cIPMessageWorker::Fail);
        TimeLimit->start(TIME_LIMIT_MILLISECONDS);
        Socket->connectToHost(Address(), mMessage.mPort);
    }

    void Fail()
    {
        DIAGNOSTIC_TRACE("Custom IP message to %s:%d not sent", mMessage.mAddress.c_str(), mMessage.mPort);
        thread()->quit();
    }

    const sCustomIPMessageForPresets mMessage;
    const tFinished mFinished;
};

class cIPMessageThread : public cThreadController {
public:
    cIPMessageThread(const sCustomIPMessageForPresets &Message, const tFinished &Finished)
        : cThreadController(QThread::InheritPriority)
    {
        SetThreadWorkerAndStartThread(new cIPMessageWorker(Message, Finished));
    }

    bool HasEnded() const { return mThread.isFinished(); }
};

using tThreads = std::vector<std::unique_ptr<cIPMessageThread>>;

std::mutex ThreadsMutex;
tThreads Threads;

} // namespace

cIPMessageSender::cIPMessageSender(const sCustomIPMessageForPresets &Message)
{
    const auto Finished = std::make_shared<std::atomic<bool>>(false);
    mFinished = Finished;
    std::lock_guard Lock(ThreadsMutex);
    std::erase_if(Threads, [](const auto &Thread) { return Thread->HasEnded(); });
    Threads.push_back(std::make_unique<cIPMessageThread>(Message, Finished));
}

void cIPMessageSender::StopAll()
{
    tThreads Stopped;
    std::lock_guard Lock(ThreadsMutex);
    Stopped.swap(Threads);
}
