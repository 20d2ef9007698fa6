#pragma once

#include "MIDIManager.h"

#include "zunet/objects/PollLocked.h"

#include <QHostAddress>
#include <QTcpSocket>

#include <mutex>

/// One controller's connection: its socket, on the server's thread, and its MIDI manager, on the syscall thread.
class cSocketMIDISendReceiver : public QObject, private cAbstractMIDISendReceiver {
    Q_OBJECT

public:
    /// So much waits for the parser, and as much again in the socket; then the controller has to wait.
    static constexpr int MOST_RECEIVED = 64 * 1024;
    /// A controller that leaves more unread is disconnected.
    static constexpr int MOST_UNSENT = 1024 * 1024;

    /// Takes over the socket.
    cSocketMIDISendReceiver(int Slot, QTcpSocket *Socket);
    ~cSocketMIDISendReceiver() override;

    const QHostAddress &Peer() const { return mPeer; }
    /// The connection has ended, and all that came before has been handed on.
    bool GetFinished();

signals:
    /// The connection may have finished.
    void Drained();

private:
    std::size_t GetData(std::span<UBYTE> Buffer) override;
    void SendData(tMIDIBytes Bytes) override;

    void TCPReadReady();
    void TCPSendReady();
    void Disconnect();

    QTcpSocket *const mSocket;
    const QHostAddress mPeer;
    bool mHasBegun = false;
    bool mDisconnected = false;
    /// Guards the two buffers.
    std::mutex mMutex;
    QByteArray mReceived;
    QByteArray mToSend;
    cPollLocked<cMIDIManager> mManager;
};
