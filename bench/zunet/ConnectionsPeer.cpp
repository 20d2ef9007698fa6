// The process at the other end of the connections that are measured.

#include "Connections.h"

#include "zunet/LiveMessagingCore.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QCoreApplication>
#include <QTcpServer>
#include <QTcpSocket>

namespace {

/// Answers the last change of a burst, or a single one.
class cMotor : public cNetObject {
public:
    cMotor() : cNetObject("Motor", 2) { }
    ~cMotor() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod != CHANGE) {
            cNetObject::EntrypointMessage(Message);
            return;
        }
        const UWORD Value = Message.GetDataBufferUWORD(0);
        // The changes of a burst must come as 1, 2, 3 and so on; a lost, doubled or swapped one
        // ends the process. A 0 is a single change and may come at any time.
        if (Value != 0 && Value != mLast + 1)
            abort();
        // After the last change the count goes back to 0, so that the next burst can start with 1
        // again.
        mLast = Value == LAST_CHANGE ? 0 : Value;
        if (Value == 0 || Value == LAST_CHANGE)
            InformEverybody(ANSWER, Value);
    }

private:
    UWORD mLast = 0;
};

/// Has parameters with values.
class cChannel : public cNetObject {
public:
    explicit cChannel(int Number) : cNetObject("Channel " + std::to_string(Number), PARAMETERS) { }
    ~cChannel() override { Unregister(); }

    // Sends the number of the parameter as its value, so a new link gets a first value without
    // anything being stored.
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override
    {
        SendValues(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
};

} // namespace

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    cLiveMessagingCore Core;
    std::vector<std::unique_ptr<cNetObject>> Objects;
    Objects.push_back(std::make_unique<cMotor>());
    for (int i = 0; i < OBJECTS; ++i)
        Objects.push_back(std::make_unique<cChannel>(i));
    Core.Start();

    QTcpServer Echo;
    QObject::connect(&Echo, &QTcpServer::newConnection, [&] {
        QTcpSocket *Socket = Echo.nextPendingConnection();
        Socket->setSocketOption(QAbstractSocket::LowDelayOption, 1);
        QObject::connect(Socket, &QTcpSocket::readyRead, [Socket] { Socket->write(Socket->readAll()); });
    });
    const cZuNetTCPServer Server;
    // Both servers must be listening before the word below lets the bench connect.
    if (!Echo.listen(QHostAddress::LocalHost, ECHO_PORT) || !Server.isListening())
        return 1;
    puts("ready");
    // The output goes into a pipe and is buffered; without the flush the bench would wait for the
    // word in vain.
    fflush(stdout);
    return Application.exec();
}
