#pragma once

#include "ZuNetMessage.h"

#include <vector>

class cZuNetMessPoolBase {
public:
    virtual ~cZuNetMessPoolBase() = default;
    virtual void ReturnZuNetMessage(cZuNetMessage *Message) = 0;
};

/// Messages of one size, reused last in, first out. It owns the free ones.
class cStaticZuNetMessPool : public cZuNetMessPoolBase {
public:
    /// A maximum of 0 is none.
    cStaticZuNetMessPool(UWORD MessageSize, ULONG Initial, ULONG Max, ULONG GrowthIncrement);

    void CreateNewMessages(ULONG Count);
    /// Null when the maximum is reached.
    cZuNetMessage *GetZuNetMessage();
    void ReturnZuNetMessage(cZuNetMessage *Message) override;

private:
    const UWORD mMessageSize;
    const ULONG mMax;
    const ULONG mGrowthIncrement;
    ULONG mCreated = 0;
    std::vector<std::unique_ptr<cZuNetMessage>> mFree;
};

/// Messages made to measure and freed on return.
class cDynamicZuNetMessPool : public cZuNetMessPoolBase {
public:
    /// A cap of 0 bytes is none.
    explicit cDynamicZuNetMessPool(ULONG ByteCap);

    /// Null when the cap is reached.
    cZuNetMessage *GetZuNetMessage(UWORD Length);
    void ReturnZuNetMessage(cZuNetMessage *Message) override;

private:
    const ULONG mByteCap;
    ULONG mBytesHandedOut = 0;
};

/// Where the router takes the copies that it queues, so that ordinary traffic
/// allocates nothing. A holder must not move a message's length across
/// SMALL_MESSAGE_SIZE before it returns it.
class cZuNetMessagePool {
public:
    static constexpr UWORD SMALL_MESSAGE_SIZE = 256;

    /// A small message keeps its last user's header and length: the caller sets
    /// both.
    cZuNetMessage *GetZuNetMessage(UWORD Length);
    void ReturnZuNetMessage(cZuNetMessage *Message);

private:
    cStaticZuNetMessPool mSmall{SMALL_MESSAGE_SIZE, 1000, 0, 1000};
    cDynamicZuNetMessPool mLarge{0};
};
