#pragma once

#include "ClientConnectionThread.h"

#include "zunet/objects/ConnectionTable.h"

#include <array>
#include <deque>

Q_DECLARE_METATYPE(std::string)

class cLostCommsReceiverController;
class cLostCommsSenderController;

/// The process's connections to others: up to twenty, with ids from 1. It opens
/// and accepts them, finds them by host, sends on them and takes them down. One
/// for each process; it lives on the main thread, whose event loop it needs.
class cNetworkConnection : public QObject, public cConnectionTable {
    Q_OBJECT

public:
    static constexpr UWORD TCP_PORT = 51321;
    static constexpr UBYTE KEEPALIVE = 3;

    /// Creates the table when there is none, which only the main thread may do.
    /// Null, with a trace, on any other thread then, and when access is not
    /// allowed.
    static cNetworkConnection *Instance();
    static void AllowInstanceOf(bool Allow);
    /// Ends all connections and waits for their threads. Main thread, without the
    /// poll lock, after UninitialiseLostComms.
    static void DeleteInstance();

    void OutgoingRemoteConnection(const std::string &HostName) override;
    /// Nobody waits for that host any more. Any thread.
    void StopOpening(const std::string &HostName);
    void LeaveHost(const std::string &HostName) override;
    /// Takes over an accepted socket. When all ids are in use it gets that of the oldest peer that has never said
    /// Hello, or of an attempt to reach somebody; without such a one it is closed. Main thread.
    void IncomingRemoteConnection(qintptr SocketDescriptor);

    UWORD GetConnectionIDFromHostName(const std::string &HostName) override;
    std::string GetHostNameFromConnectionID(UWORD ConnectionId) override;
    /// What the event log calls the other end.
    std::string GetHostStringFromConnectionID(UWORD ConnectionId);
    QHostAddress GetRemoteAddressFromHostName(const std::string &HostName);
    UBYTE GetNumberOfConnections();

    void SendNetworkMessage(const cZuNetMessage &Message) override;
    void SendNetworkDatagramMessage(const cZuNetMessage &Message) override;
    void GatherNetworkMessage(const cZuNetMessage &Message) override;
    void SendGatheredMessages(bool More) override;
    void DeliverMessages(UWORD ConnectionId) override;
    bool IsCongested(UWORD ConnectionId) override;

    /// These ask for the end of a connection; it comes on the main thread.
    void DisconnectConnectionID(UWORD ConnectionId);
    void DisconnectFromHost(const std::string &HostName);
    /// Takes the connection down now, on the calling thread; its goodbye goes on
    /// behind it.
    void ImmediateDisconnectFromHost(const std::string &HostName);

    /// The keepalive pair. Main thread. A peer is lost after thirty silent seconds, or as many of another length.
    void InitialiseLostComms(int SecondMilliseconds = 1000);
    void UninitialiseLostComms();
    void RegisterConnectionWithLostComms(UWORD ConnectionId);
    void UtilityMessageReceived(std::span<const UBYTE> Payload, UWORD ConnectionId);
    /// Sends a datagram, and the same on the stream: so firewalls remember the stream, and one that is dead is found.
    void SendKeepalive(UWORD ConnectionId);
    /// What this side sends does not arrive, though the peer may still be heard.
    bool IsStalled(UWORD ConnectionId);
    /// The peer has been silent for too long.
    void LostCommsForConnectionID(UWORD ConnectionId);

signals:
    void LostComms(UWORD ConnectionId, std::string HostName);
    void ConnectionDisconnected(UWORD ConnectionId, std::string HostName, bool ErrorOccured,
                                QAbstractSocket::SocketError Error);
    void CallDisconnectAtIndex(UWORD Index, bool LostComms);
    void NumberOfConnectionsChanged(UBYTE NumberOfConnections);
    void UnitLowTTLWarning(UWORD ConnectionId, bool Low);

private:
    struct sSlot {
        /// None while a connection is being opened, and while it says goodbye.
        cConnectionThreadControllerBase *mController = nullptr;
        bool mInUse = false;
        /// Higher with every id that is handed out: a request to take the connection down means only the one for which
        /// it was made.
        ULONG mSerial = 0;
        ULONG mTearDownSerial = 0;
        /// Whoever hears of the end may ask for it once more.
        bool mTearingDown = false;
    };

    cNetworkConnection();
    ~cNetworkConnection() override;

    UWORD AcquireNextAvaiableConnectionID();
    /// Ends an attempt, which can be made again, or else a peer that has taken an id and never said what for, or else
    /// one whose address has more than its share. False when there is none.
    bool MakeRoom(const QHostAddress &Newcomer);
    /// Under the table's lock. Null for a connection that is leaving.
    QList<QHostAddress> GetPeers();
    void ReleaseConnectionID(UWORD ConnectionId);
    /// Under the table's lock; null for an id without a connection.
    cConnectionThreadWorkerBase *ConnectionAt(UWORD ConnectionId);
    /// Call it before the controller starts.
    void Follow(cConnectionThreadControllerBase &Controller);
    void StoreController(cConnectionThreadControllerBase &Controller);
    /// On the connection's thread, which ends only while its controller is being deleted.
    void AttemptHasEnded(const cClientConnectionThreadWorker &Client, cClientConnectionThreadController &Controller);
    /// Under the table's lock.
    void GiveUpAttempt(cClientConnectionThreadController &Controller);
    /// Notes which connection is meant; false when there is none.
    bool MarkForTearDown(UWORD ConnectionId);
    void ConnectionThreadHasDisconnected(UWORD ConnectionId);
    void DisconnectAtIndex(UWORD Index, bool HasLostComms);
    void ConnectionThreadHasEnded(cConnectionThreadControllerBase &Controller, UWORD ConnectionId);
    void WatchForSilence(UWORD ConnectionId);
    void TellLostCommsOfClosedConnection(UWORD ConnectionId);

    std::array<sSlot, NUMBER_OF_CONNECTIONS> mSlots;
    ULONG mLastSerial = 0;
    /// Accepted, until the peers in whose place they come have gone.
    std::deque<qintptr> mNewcomers;
    /// Frames for each connection, under the poll lock.
    std::array<cFrameBuffer, NUMBER_OF_CONNECTIONS> mGathered;
    bool mHasGathered = false;
    /// The attempts that are under way.
    QList<cClientConnectionThreadController *> mOpening;
    /// Connections that still say goodbye.
    QList<cConnectionThreadControllerBase *> mEnding;

    std::mutex mLostCommsMutex;
    std::unique_ptr<cLostCommsSenderController> mLostCommsSender;
    std::unique_ptr<cLostCommsReceiverController> mLostCommsReceiver;
};
