#pragma once

#include "objects/ZuNetMessage.h"

#include <vector>

/// Frames: how messages travel as bytes. An object frame carries one message, a
/// util frame a payload of the link itself. The reader takes bytes in pieces of
/// any size and finds the next frame after damage.
class cConnectionBase {
public:
    explicit cConnectionBase(UWORD ConnectionId) : mConnectionId(ConnectionId) { }
    virtual ~cConnectionBase() = default;

    /// Arriving bytes.
    void MessageReceived(const UBYTE *Data, std::size_t Count);

    static void PackageMessage(const cZuNetMessage &Message, std::vector<UBYTE> &Frames);
    static void PackageMessage(const UBYTE *Payload, UWORD Length, std::vector<UBYTE> &Frames);
    /// The size of the frame that begins there; 0 while too little of it is there
    /// to tell.
    static std::size_t FrameSize(const UBYTE *Data, std::size_t Count);

    ULONG GetMessagesReceived() const { return mMessagesReceived; }
    /// Bytes outside frames.
    ULONG GetBytesDiscarded() const { return mBytesDiscarded; }

protected:
    /// The message and the payload are the connection's own and gone after the
    /// call.
    virtual void ZuNetMessageReceived(cZuNetMessage &Message) = 0;
    virtual void UtilMessageReceived(const UBYTE *Payload, UWORD Length) = 0;

    const UWORD mConnectionId;

private:
    std::size_t TakeFrame(const UBYTE *Frame, std::size_t Size);

    /// The beginning of a frame whose rest is still to come.
    std::vector<UBYTE> mPartialFrame;
    cZuNetMessage mReceivedMessage;
    ULONG mMessagesReceived = 0;
    ULONG mBytesDiscarded = 0;
};
