// A unit that says of itself what it is told to say: its type with its version, its boot status and, if it is given
// one, its hardware address. It says "ready" when clients can connect.

#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "model/protocol/Identity.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/NetObject.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QCoreApplication>

namespace {

class cIdentity : public cNetObject {
public:
    cIdentity(const std::string &Type, UBYTE BootStatus, const std::string &MACAddress)
        : cNetObject("Box Identification", 0), mType(Type), mBootStatus(BootStatus), mMACAddress(MACAddress)
    {
    }
    ~cIdentity() override { Unregister(); }

    // The branches are tried in order. Without a hardware address the second one does not apply,
    // so that question goes on to the tests below it. Any other method from NON_PARAMETER_BASE up
    // is answered with one byte: the boot status if that was asked for, otherwise 0. A method
    // below that goes to the base class.
    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == M_GET_BOX_TYPE) {
            // The length counts the terminating zero: "Zem-8-Unit V1.30 - Rev. 1" has 25
            // characters and makes a message of 26 bytes.
            mSendMessage.SetLength(UWORD(mType.size() + 1));
            mSendMessage.SetDataBufferString(mType.c_str(), 0);
            SendTo(Message.mConnectionId, Message.mSource, M_REPLY_OK);
        } else if (Message.mMethod == M_GET_IP_AND_MAC_ADDRESSES && !mMACAddress.empty()) {
            // Two texts at fixed places: 16 bytes for the IP address, then 18 from offset 16 on,
            // enough for 17 characters and a zero.
            mSendMessage.SetLength(34);
            mSendMessage.SetDataBufferString("192.168.1.90", 0);
            mSendMessage.SetDataBufferString(mMACAddress.c_str(), 16);
            SendTo(Message.mConnectionId, Message.mSource, M_REPLY_OK);
        } else if (Message.mMethod >= NON_PARAMETER_BASE) {
            SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK,
                       Message.mMethod == M_GET_BOOT_STATUS ? mBootStatus : UBYTE(0));
        } else {
            cNetObject::EntrypointMessage(Message);
        }
    }

private:
    const std::string mType;
    const UBYTE mBootStatus;
    const std::string mMACAddress;
};

} // namespace

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    const auto EventLogger = cEventLoggerController::InitEventLogger();
    cLiveMessagingCore MessagingCore;
    const cPollLocked<cEventLogServer> EventLogServer("Event Log Server");
    const cPollLocked<cIdentity> Identity(argv[1], UBYTE(atoi(argv[2])), argc > 3 ? argv[3] : "");
    MessagingCore.Start();
    const cZuNetTCPServer Server;
    puts("ready");
    // To a pipe, stdout is buffered in blocks: without this, whoever waits for "ready" would not
    // see it.
    fflush(stdout);
    return QCoreApplication::exec();
}
