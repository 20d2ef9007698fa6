/*
 * Runs the address test against the loopback address twice, first with a listening server and then
 * with none, and checks the state each run ends in. In the connected case the server's side must
 * also receive a BYE payload and then see the connection closed.
 */
#include "Peer.h"

#include "zunet/transport/NetworkConnection.h"
#include "zunet/transport/TestDottedIPAddress.h"

#include <QTcpServer>

#include <gmock/gmock.h>

namespace {

TEST(cTestDottedIPAddressTest, TellsWhetherSomebodyTakesConnections)
{
    const cPortsLock Ports;
    QTcpServer Unit;
    ASSERT_TRUE(Unit.listen(QHostAddress::LocalHost, cNetworkConnection::TCP_PORT));
    cTestDottedIPAddress Good(nullptr, "127.0.0.1");
    Good.Start();
    Good.WaitUntilFinished();
    EXPECT_EQ(Good.GetState(), cTestDottedIPAddress::eConnected);
    EXPECT_TRUE(WaitUntil([&] { return Unit.hasPendingConnections(); }));
    cPeer Peer(Unit.nextPendingConnection());
    EXPECT_TRUE(WaitUntil([&] { return !Peer.IsConnected(); }));
    EXPECT_THAT(Peer.mPayloads, testing::ElementsAre(testing::ElementsAre('B', 'Y', 'E')));

    Unit.close();
    cTestDottedIPAddress Bad(nullptr, "127.0.0.1");
    // The lambda is connected without a context object, so Qt calls it in whichever thread emits
    // the signal; hence the atomic counter.
    std::atomic<int> Finished = 0;
    QObject::connect(&Bad, &cTestDottedIPAddress::FinishedSignal, [&] { ++Finished; });
    Bad.Start();
    EXPECT_TRUE(WaitUntil([&] { return Finished == 1; }));
    EXPECT_EQ(Bad.GetState(), cTestDottedIPAddress::eFailed);
    Bad.WaitUntilFinished();
}

} // namespace
