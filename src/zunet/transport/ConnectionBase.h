#pragma once

#include "FrameBuffer.h"

#include "zunet/objects/ZuNetMessage.h"

/// Frames: how messages travel as bytes. An object frame carries one message, a util frame a payload of the link
/// itself. The reader takes bytes in pieces of any size and finds the next frame after damage.
class cConnectionBase {
public:
    explicit cConnectionBase(UWORD ConnectionId) : mConnectionId(ConnectionId) { }
    virtual ~cConnectionBase() = default;

    /// Arriving bytes.
    void MessageReceived(std::span<const UBYTE> Bytes);

    static void PackageMessage(const cZuNetMessage &Message, cFrameBuffer &Frames);
    static void PackageMessage(std::span<const UBYTE> Payload, cFrameBuffer &Frames);
    /// Takes the first message out of whole object frames, one behind the other; false when none is left.
    static bool UnpackMessage(std::span<const UBYTE> &Frames, cZuNetMessage &Message);

    ULONG GetMessagesReceived() const { return mMessagesReceived; }
    /// Bytes outside frames.
    ULONG GetBytesDiscarded() const { return mBytesDiscarded; }

protected:
    /// One or more whole frames, for UnpackMessage. The bytes are gone after the call.
    virtual void ObjectFramesReceived(std::span<const UBYTE> Frames) = 0;
    virtual void UtilMessageReceived(std::span<const UBYTE> Payload) = 0;

    const UWORD mConnectionId;

private:
    std::size_t TakeFrame(std::span<const UBYTE> Frame);

    /// The beginning of a frame whose rest is still to come.
    std::vector<UBYTE> mPartialFrame;
    ULONG mMessagesReceived = 0;
    ULONG mBytesDiscarded = 0;
};
