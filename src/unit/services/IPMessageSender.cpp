#include "IPMessageSender.h"

#include "base/ThreadController.h"
#include "base/Trace.h"
#include "zunet/transport/TestDottedIPAddress.h"

#include <QTcpSocket>
#include <QTimer>
#include <QUdpSocket>

#include <sys/socket.h>

#include <mutex>

namespace {

/// For the connection, and then for the bytes.
constexpr int TIME_LIMIT_MILLISECONDS = 4000;
/// Anybody can ask for messages to hosts that are silent: each holds a socket until its time is over.
constexpr int MOST_ON_THEIR_WAY = 100;

std::atomic<int> OnTheirWay = 0;

/// On its way until nobody holds it any more. It is finished as soon as it has been sent, at the latest then.
class cIPMessage {
public:
    cIPMessage(const sCustomIPMessageForPresets &Message, const std::shared_ptr<std::atomic<bool>> &Finished)
        : mMessage(Message), mFinished(Finished)
    {
    }
    ~cIPMessage()
    {
        --OnTheirWay;
        *mFinished = true;
    }
    cIPMessage(const cIPMessage &) = delete;
    cIPMessage &operator=(const cIPMessage &) = delete;

    QByteArray Payload() const { return {reinterpret_cast<const char *>(mMessage.mPayload), mMessage.mLength}; }
    QHostAddress Address() const { return QHostAddress(QString::fromStdString(mMessage.mAddress)); }
    void SetSent() const { *mFinished = true; }
    bool GetSent() const { return *mFinished; }
    void TraceFailure() const
    {
        DIAGNOSTIC_TRACE("Custom IP message to %s:%d not sent", mMessage.mAddress.c_str(), mMessage.mPort);
    }

    const sCustomIPMessageForPresets mMessage;
    const bool mHasRoom = ++OnTheirWay <= MOST_ON_THEIR_WAY;

private:
    const std::shared_ptr<std::atomic<bool>> mFinished;
};

using tMessage = std::shared_ptr<const cIPMessage>;

/// Has all messages on one thread: none waits for the host of another.
class cIPMessageWorker : public cThreadWorker {
public:
    void Send(const tMessage &Message)
    {
        if (!IsStringADottedIPAddress(Message->mMessage.mAddress))
            ERR_TRACE("Invalid IP address - %s", Message->mMessage.mAddress.c_str());
        else if (Message->mMessage.mSendType == 0)
            SendTCP(Message);
        else if (Message->mMessage.mSendType != 1)
            ERR_TRACE("Unknown send type = %d", Message->mMessage.mSendType);
        else if (QUdpSocket().writeDatagram(Message->Payload(), Message->Address(), Message->mMessage.mPort) !=
                 Message->mMessage.mLength)
            Message->TraceFailure();
    }

private:
    /// The socket's connections hold the message, and go with it.
    void SendTCP(const tMessage &Message)
    {
        auto *Socket = new QTcpSocket(this);
        auto *TimeLimit = new QTimer(Socket);
        const auto End = [Message, Socket] {
            if (!Message->GetSent())
                Message->TraceFailure();
            Socket->deleteLater();
        };
        // A device that greets or answers gets a reset from a closed socket, and may drop the message for that: only
        // this side is closed, until the device closes its own.
        connect(Socket, &QTcpSocket::bytesWritten, Socket, [Message, Socket] {
            if (Socket->bytesToWrite() > 0)
                return;
            Message->SetSent();
            ::shutdown(int(Socket->socketDescriptor()), SHUT_WR);
        });
        connect(Socket, &QTcpSocket::connected, Socket, [Message, Socket, TimeLimit] {
            TimeLimit->start();
            Socket->write(Message->Payload());
        });
        connect(Socket, &QTcpSocket::readyRead, Socket, [Socket] { Socket->readAll(); });
        connect(Socket, &QTcpSocket::errorOccurred, Socket, End);
        connect(TimeLimit, &QTimer::timeout, Socket, End);
        TimeLimit->start(TIME_LIMIT_MILLISECONDS);
        Socket->connectToHost(Message->Address(), Message->mMessage.mPort);
    }
};

class cIPMessageThread : public cThreadController {
public:
    cIPMessageThread() : cThreadController(QThread::InheritPriority) { SetThreadWorkerAndStartThread(mWorker); }

    void Send(const tMessage &Message)
    {
        QMetaObject::invokeMethod(mWorker, [Message, Worker = mWorker] { Worker->Send(Message); });
    }

private:
    /// Goes with the thread.
    cIPMessageWorker *const mWorker = new cIPMessageWorker;
};

std::mutex ThreadMutex;
std::unique_ptr<cIPMessageThread> Thread;

} // namespace

cIPMessageSender::cIPMessageSender(const sCustomIPMessageForPresets &Message)
{
    const auto Finished = std::make_shared<std::atomic<bool>>(false);
    mFinished = Finished;
    const auto OnItsWay = std::make_shared<const cIPMessage>(Message, Finished);
    if (!OnItsWay->mHasRoom) {
        OnItsWay->TraceFailure();
        return;
    }
    std::lock_guard Lock(ThreadMutex);
    if (!Thread)
        Thread = std::make_unique<cIPMessageThread>();
    Thread->Send(OnItsWay);
}

void cIPMessageSender::StopAll()
{
    std::lock_guard Lock(ThreadMutex);
    Thread.reset();
}
