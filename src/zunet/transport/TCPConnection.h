#pragma once

#include "ConnectionBaseQt.h"

#include <QDeadlineTimer>

#include <atomic>
#include <mutex>

/// The stream of a connection: messages in order, the exchange of datagram ports (Hello and HelloAck), and the goodbye.
class cTCPConnection : public cConnectionBaseQt {
    Q_OBJECT

public:
    /// Takes over a connected socket.
    cTCPConnection(int Descriptor, UWORD ConnectionId, cConnectionEntrance &Entrance);

    /// Any thread. Frames leave at once when nothing waits before them, unless more will follow soon: then it is
    /// cheaper to let the connection's thread send them together. After the goodbye they are dropped.
    void SendFrames(std::span<const UBYTE> Frames, bool MoreFollow);
    /// Any thread. So much waits for the peer that a long transfer had better pause.
    bool IsCongested();
    /// Any thread. The network loses what is sent, though it may still bring what the peer sends.
    bool IsStalled() const;
    void SendHello(UWORD UDPPort);
    void SendHelloAck(UWORD UDPPort);

    /// Orderly, what waits still goes out, then the goodbye; a peer that doesn't read, or a link that stands still, is
    /// waited for up to 30 s.
    void TCPDisconnect(bool Immediate);

    /// The whole goodbye frame.
    static QByteArray GetByeMessage();

signals:
    void TCPConnectionDisconnected();
    /// Comes before it when there was no goodbye.
    void TCPConnectionBroken(const char *Reason);
    void HelloReceived(ushort RemoteUDPPort);
    void HelloAckReceived(ushort RemoteUDPPort);
    /// Frames wait for the connection's thread.
    void Send();

protected:
    void Receive() override;
    void UtilMessageReceived(std::span<const UBYTE> Payload) override;

private:
    void SendPort(UBYTE Kind, UWORD UDPPort);
    void Add(std::span<const UBYTE> Frames, bool MoreFollow);
    std::size_t Write(std::span<const UBYTE> Frames);
    bool Transmit();
    void SayGoodbye();
    bool IsDelivered() const;
    void WaitAndReceive(const QDeadlineTimer &Deadline, bool ForRoomToSend);

    std::atomic<bool> mDisconnecting = false;

    std::mutex mQueueMutex;
    cFrameBuffer mQueue;
    /// Frames wait: all others must go behind them.
    bool mThreadSends = false;
    bool mPeerReads = true;

    /// The connection's thread has taken these out of the queue.
    cFrameBuffer mSending;
    std::size_t mSent = 0;
    QSocketNotifier mRoomToSend{mDescriptor, QSocketNotifier::Write};
};
