/*
 * Builds the connecting side of the program for tests: the finder is published and searching
 * before messaging starts, and dialogs that the manager signals are gathered in mDialogs. Restart
 * replaces the manager alone, while finder and messaging live on.
 */
#include "SystemManagerTest.h"

#include "zunet/transport/NetworkConnection.h"

#include <QThreadPool>

cSystemManagerTest::cSystemManagerTest() : mManager(mFinder, mMessagingCore.GetNetwork())
{
    gMultiUnitFinder = &mFinder;
    mFinder.StartFindingUnits("Varrow Find", false);
    RecordDialogs();
    mMessagingCore.Start();
}

cSystemManagerTest::~cSystemManagerTest()
{
    gMultiUnitFinder = nullptr;
    // A backup that is being unpacked outlives its connection, and must not meet the next test's full disk.
    QThreadPool::globalInstance()->waitForDone();
}

void cSystemManagerTest::RecordDialogs()
{
    QObject::connect(&mManager, &cSystemManager::showMainDialogSignal,
                     [this](const QString &Message) { mDialogs.push_back(Message.toStdString()); });
}

void cSystemManagerTest::Restart()
{
    // The new manager takes the same storage. The dialog connection died with the old one, so it
    // is made again.
    std::destroy_at(&mManager);
    std::construct_at(&mManager, mFinder, mMessagingCore.GetNetwork());
    RecordDialogs();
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
