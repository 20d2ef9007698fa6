// A unit that says of itself what it is told to say: its type with its version, and its boot status. It says "ready"
// when clients can connect.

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
    cIdentity(const std::string &Type, UBYTE BootStatus)
        : cNetObject("Box Identification", 0), mType(Type), mBootStatus(BootStatus)
    {
    }
    ~cIdentity() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == M_GET_BOX_TYPE) {
            mSendMessage.SetLength(UWORD(mType.size() + 1));
            mSendMessage.SetDataBufferString(mType.c_str(), 0);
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
};

} // namespace

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    const auto EventLogger = cEventLoggerController::InitEventLogger();
    cLiveMessagingCore MessagingCore;
    const cPollLocked<cEventLogServer> EventLogServer("Event Log Server");
    const cPollLocked<cIdentity> Identity(argv[1], UBYTE(atoi(argv[2])));
    MessagingCore.Start();
    const cZuNetTCPServer Server;
    puts("ready");
    fflush(stdout);
    return QCoreApplication::exec();
}
