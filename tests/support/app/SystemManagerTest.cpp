#include "SystemManagerTest.h"

#include "transport/NetworkConnection.h"

cSystemManagerTest::cSystemManagerTest() : mMessagingCore(100), mManager(mFinder, mMessagingCore.GetNetwork())
{
    gMultiUnitFinder = &mFinder;
    mFinder.StartFindingUnits("Varrow Find", false);
    QObject::connect(&mManager, &cSystemManager::showMainDialogSignal,
                     [this](const QString &Message) { mDialogs.push_back(Message.toStdString()); });
    mMessagingCore.Start();
}

cSystemManagerTest::~cSystemManagerTest()
{
    mMessagingCore.GetNetwork().StopOpeningConnections();
    gMultiUnitFinder = nullptr;
}

bool cSystemManagerTest::ConnectionEnds()
{
    return WaitUntil([this] { return !mManager.connectingToUnit(); });
}

bool cSystemManagerTest::Disconnects()
{
    mManager.disconnectFromUnit();
    return WaitUntil([this] { return !mManager.connectedToUnit(); });
}
