#pragma once

#include "zunet/transport/ConnectionBase.h"

#include <QTcpSocket>

#include <functional>

/// Runs the event loop until the condition holds; false after two minutes. For what another thread or process does.
bool WaitUntil(const std::function<bool()> &Condition);

/// The ports are always the same: a test program gets a network of its own, with nothing but the loopback interface.
/// Where that is not allowed the tests of this machine take turns.
class cPortsLock {
public:
    cPortsLock();
    ~cPortsLock();
    cPortsLock(const cPortsLock &) = delete;
    cPortsLock &operator=(const cPortsLock &) = delete;

private:
    int mFile = -1;
};

/// The other end of a connection, in the test itself: a socket that sends frames and keeps what it gets.
class cPeer : public cConnectionBase {
public:
    static constexpr UWORD HANDLE = 77;
    /// The object that speaks.
    UWORD mSender = HANDLE;

    /// Connects to this process, or takes over a socket that a server has accepted.
    explicit cPeer(QTcpSocket *Accepted = nullptr);

    template <class... tValues>
    void Send(UWORD Handle, UWORD Method, const tValues &...Values)
    {
        cZuNetMessage Message;
        Message.SetValues(Values...);
        Message.mDestination = Handle;
        Message.mSource = mSender;
        Message.mMethod = Method;
        SendFrame(Message);
    }
    void SendUtil(const std::vector<UBYTE> &Payload);
    void SendBytes(std::span<const UBYTE> Bytes);
    /// Asks for an object by its name.
    void Find(const std::string &Name);

    bool IsConnected() const { return mSocket->state() == QAbstractSocket::ConnectedState; }

    /// Method and data bytes of each message.
    std::vector<std::vector<int>> mMessages;
    std::vector<std::vector<int>> mPayloads;

protected:
    void ObjectFramesReceived(std::span<const UBYTE> Frames) override;
    void UtilMessageReceived(std::span<const UBYTE> Payload) override;

private:
    void SendFrame(const cZuNetMessage &Message);

    const std::unique_ptr<QTcpSocket> mSocket;
};
