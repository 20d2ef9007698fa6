#pragma once

#include "ZuNetMessage.h"

#include <vector>

class cZuNetMessPoolBase {
public:
    virtual ~cZuNetMessPoolBase() = default;
    virtual void ReturnZuNetMessage(std::unique_ptr<cZuNetMessage> Message) = 0;
};

/// Messages of one size, reused last in, first out.
class cStaticZuNetMessPool : public cZuNetMessPoolBase {
public:
    /// A maximum of 0 is none.
    cStaticZuNetMessPool(UWORD MessageSize, ULONG Initial, ULONG Max, ULONG GrowthIncrement);

    void CreateNewMessages(ULONG Count);
    /// Null when the maximum is reached.
    std::unique_ptr<cZuNetMessage> GetZuNetMessage();
    void ReturnZuNetMessage(std::unique_ptr<cZuNetMessage> Message) override;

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
    std::unique_ptr<cZuNetMessage> GetZuNetMessage(UWORD Length);
    void ReturnZuNetMessage(std::unique_ptr<cZuNetMessage> Message) override;

private:
    const ULONG mByteCap;
    ULONG mBytesHandedOut = 0;
};

/// Where the router takes the copies that it queues, so that ordinary traffic allocates nothing. A holder must not move
/// a message's length across SMALL_MESSAGE_SIZE before it returns it.
class cZuNetMessagePool {
public:
    static constexpr UWORD SMALL_MESSAGE_SIZE = 256;
    /// At the start, and whenever none is free.
    static constexpr ULONG NEW_SMALL_MESSAGES = 1000;

    /// A maximum of 0 is none.
    explicit cZuNetMessagePool(ULONG MaxSmallMessages);

    /// A small message keeps its last user's header and length: the caller sets both.
    std::unique_ptr<cZuNetMessage> GetZuNetMessage(UWORD Length);
    void ReturnZuNetMessage(std::unique_ptr<cZuNetMessage> Message);

private:
    cStaticZuNetMessPool mSmall;
    cDynamicZuNetMessPool mLarge;
};
