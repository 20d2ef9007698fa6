#pragma once

#include "ErrorTraces.h"

#include "zunet/MessagingCore.h"
#include "zunet/objects/NetObject.h"

#include <gmock/gmock.h>

#include <vector>

/// A messaging core without threads: tests deliver messages and ticks by hand.
class cMessagingCoreTest : public testing::Test {
protected:
    cMessagingCoreTest();
    ~cMessagingCoreTest() override;

    /// Delivers all messages, and those that they cause.
    static void Deliver();
    /// Delivers all messages, then that many ticks, each with what it causes.
    static void Tick(int Count = 1);
    /// Asks the system builder for a link and makes it.
    static void Link(sParameterLinkingCommand Command, bool Bidirectional = false);
};

/// A net object that keeps every message that it gets. Subscribers hear nothing
/// from it but what a test sends.
class cRecordingObject : public cNetObject {
public:
    explicit cRecordingObject(const std::string &Name, UWORD NumberOfParameters = 16);
    ~cRecordingObject() override;

    /// Sends a message of these values from this object to another one of this
    /// process.
    template <class... tValues>
    void Send(const cNetObject &Object, UWORD Method, const tValues &...Values)
    {
        SendValues(LOCAL_CONNECTION, Object.GetHandle(), Method, Values...);
    }

    /// The handle of an object of this process; INVALID_HANDLE when there is none of that name.
    UWORD Find(const std::string &Name);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD, UWORD, UWORD, UWORD) override { }

    /// The data of the messages with this method, in the order in which they
    /// came.
    std::vector<std::vector<int>> Received(UWORD Method) const;

    std::vector<cZuNetMessage> mMessages;
};
