// What a unit in a rack does when nobody looks.

#include "Peer.h"

#include "model/identity/NetworkSettings.h"
#include "model/protocol/Identity.h"
#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>
#include <QProcess>
#include <QTcpSocket>
#include <QTemporaryDir>

#include <gmock/gmock.h>

namespace {

class cRackScenario : public testing::Test {
protected:
    ~cRackScenario() override { CutPower(); }

    void CutPower()
    {
        // A killed process cannot write anything more. Waiting for its end lets StartUnit() use
        // the same QProcess again.
        for (QProcess *Process : {&mUnit, &mReader}) {
            Process->kill();
            Process->waitForFinished();
        }
    }

    /// Its output goes to somebody who never reads.
    void StartUnit()
    {
        // Must come before both processes start. Since sleep never reads, the pipe fills up and
        // stays full.
        mUnit.setStandardOutputProcess(&mReader);
        mReader.start("sleep", {"infinity"});
        mUnit.start(QCoreApplication::applicationDirPath() + "/unit_host", {"16", mFolder.path()});
        // The output goes elsewhere, so an open port is the sign that the unit is ready.
        EXPECT_TRUE(WaitUntil([] {
            QTcpSocket Socket;
            Socket.connectToHost(QHostAddress(QHostAddress::LocalHost), cNetworkConnection::TCP_PORT);
            return Socket.waitForConnected();
        }));
        mPeer = std::make_unique<cPeer>();
        mPeer->Find(nIdentity::OBJECT.mName);
        const std::vector<int> Found = Answer();
        // The first byte is the method, then comes the number with its high byte first: 2 and 5
        // make 517.
        mIdentity = UWORD(Found.at(1) * 256 + Found.at(2));
    }

    std::vector<int> Answer()
    {
        EXPECT_TRUE(WaitUntil([this] { return !mPeer->mMessages.empty(); }));
        // Drops any further messages, and at() throws if none came.
        return std::exchange(mPeer->mMessages, {}).at(0);
    }
    std::string Ask(UWORD Method)
    {
        mPeer->Send(mIdentity, Method);
        const std::vector<int> Bytes = Answer();
        return {Bytes.begin() + 1, Bytes.end()};
    }

    const QTemporaryDir mFolder;
    QProcess mReader, mUnit;
    std::unique_ptr<cPeer> mPeer;
    UWORD mIdentity = 0;
};

TEST_F(cRackScenario, GoesOnAsItWasToldWithoutAReaderOfItsOutputAndAfterAPowerCut)
{
    StartUnit();
    const char NAME[] = "Chapel";
    // sizeof counts the closing zero, which is sent as well.
    mPeer->Send(mIdentity, M_SET_UNIT_NAME, std::span(NAME, sizeof NAME));
    mPeer->Send(mIdentity, M_SET_NETWORK_SETTINGS, sNetworkSettings{.mIPAddress = "10.0.0.5", .mDNS1 = "8.8.8.8"});
    // Each leaves a line.
    for (int Message = 0; Message < 2000; ++Message)
        mPeer->Send(mIdentity, M_SET_UNIT_NAME, 'x');
    // An answer shows that the unit does not hang on its full output and that it has handled the
    // settings before the power goes.
    const std::string Network = Ask(M_GET_NETWORK_SETTINGS);
    EXPECT_THAT(Network, testing::HasSubstr("10.0.0.5"));

    CutPower();
    StartUnit();
    EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS), Network);
    EXPECT_THAT(Ask(M_GET_UNIT_NAME), testing::StartsWith(NAME));
}

} // namespace
