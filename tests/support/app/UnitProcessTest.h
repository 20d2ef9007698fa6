#pragma once

#include "RoundTripCounter.h"
#include "SystemManagerTest.h"

#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>
#include <QProcess>

/// The program here, a unit in another process.
class cUnitProcessTest : public cSystemManagerTest {
protected:
    ~cUnitProcessTest() override { StopUnit(); }

    void StartUnit(const QString &Program, const QStringList &Arguments)
    {
        mUnit.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        mUnit.start(QCoreApplication::applicationDirPath() + "/" + Program, Arguments);
        EXPECT_TRUE(WaitUntil([this] { return mUnit.readAllStandardOutput().contains("ready"); }));
    }
    void StartUnit() { StartUnit("unit_host", {"32"}); }
    /// Connect to cRoundTripCounter::ADDRESS then. The program doesn't watch for silence: the unit's signs of life are
    /// datagrams, and come from another address than the proxy's.
    void StartUnitBehindProxy(const QStringList &Arguments = {"32"})
    {
        QProcessEnvironment Environment = QProcessEnvironment::systemEnvironment();
        Environment.insert("ZEM_ADDRESS", cRoundTripCounter::UNIT_ADDRESS);
        mUnit.setProcessEnvironment(Environment);
        StartUnit("unit_host", Arguments);
        mProxy.emplace();
        cNetworkConnection::Instance()->UninitialiseLostComms();
    }
    /// After nine seconds instead of thirty. Signs of life that come late on a busy computer then look like silence, so
    /// this is only for who tries the loss.
    void LoseSilentUnitsSoon()
    {
        cNetworkConnection::Instance()->UninitialiseLostComms();
        cNetworkConnection::Instance()->InitialiseLostComms(300);
    }
    void StopUnit()
    {
        mUnit.kill();
        mUnit.waitForFinished();
    }

    void Connect(const QString &UnitNameOrAddress, const QString &Password = "", const QString &User = "Admin")
    {
        mManager.connectToUnit(UnitNameOrAddress, User, Password);
        EXPECT_TRUE(ConnectionEnds());
    }

    QProcess mUnit;
    std::optional<cRoundTripCounter> mProxy;
};
