/*
 * Tries a TCP connection to an address against a time limit. Failure is reported by the timer
 * alone, so a refused connection also takes the full four seconds.
 */
#include "DottedIPAddressConnectionCheck.h"

#include "zunet/transport/NetworkConnection.h"

#include <QTimer>

namespace {
constexpr int TIME_LIMIT_MILLISECONDS = 4000;
}

void cDottedIPAddressConnectionCheck::RunTest()
{
    auto *TimeLimit = new QTimer(this);
    TimeLimit->setSingleShot(true);
    connect(TimeLimit, &QTimer::timeout, this, &cDottedIPAddressConnectionCheck::ConnectionFailureSignal);
    connect(&mSocket, &QTcpSocket::connected, this, [this, TimeLimit] {
        // Stopped first, so that the failure signal can't follow a success.
        TimeLimit->stop();
        mSocket.write(cTCPConnection::GetByeMessage());
        mSocket.flush();
        mSocket.disconnectFromHost();
        emit ConnectedSuccessSignal();
    });
    TimeLimit->start(TIME_LIMIT_MILLISECONDS);
    mSocket.connectToHost(mAddress, cNetworkConnection::TCP_PORT);
}
