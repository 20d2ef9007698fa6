// A unit for the scenarios: it announces itself, takes connections, tells when one has ended, and has a few objects. It
// leaves in order when its standard input closes.

#include "ValueObject.h"

#include "zunet/LiveMessagingCore.h"
#include "zunet/transport/FindMe.h"
#include "zunet/transport/NetworkConnection.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QCoreApplication>
#include <QSocketNotifier>

namespace {

/// Follows the "Panel" of whoever looks at it.
class cFollower : public cValueObject {
public:
    cFollower() : cValueObject("Follower") { }

    void UpdateNewObject(UWORD ConnectionId, UWORD, UWORD, UWORD) override
    {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = VALUE,
                                              .mDestParam = VALUE,
                                              .mSourcePath = NetworkGetHostNameFromConnId(ConnectionId) + "/Panel",
                                              .mDestinationPath = "Follower",
                                              .mSync = true});
    }
};

} // namespace

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    cLiveMessagingCore Core;
    cValueObject Gain("Gain", 7);
    cFollower Follower;
    Core.Start();

    const cZuNetTCPServer Server;
    std::unique_ptr<cFindMe> FindMe;
    if (!qEnvironmentVariableIsSet("ZEM_NO_BROADCAST"))
        FindMe = std::make_unique<cFindMe>("Varrow Find", "Café", "V1", nullptr, true);
    const auto Say = [](const char *Line) {
        puts(Line);
        fflush(stdout);
    };
    QObject::connect(&Core.GetNetwork(), &cNetworkConnection::ConnectionDisconnected, &Application,
                     [&] { Say("connection ended"); });
    QSocketNotifier Leave(0, QSocketNotifier::Read);
    QObject::connect(&Leave, &QSocketNotifier::activated, &Application, &QCoreApplication::quit);
    Say("ready");
    return QCoreApplication::exec();
}
