/*
 * Ties a worker's life to a thread that starts after the hand-over and ends with the controller.
 */
#include "ThreadController.h"

cThreadController::cThreadController(QThread::Priority Priority) : mPriority(Priority)
{
}

cThreadController::~cThreadController()
{
    mThread.quit();
    mThread.wait();
}

void cThreadController::SetThreadWorkerAndStartThread(cThreadWorker *Worker)
{
    Worker->moveToThread(&mThread);
    // Connected before the start, so the signal can't be missed.
    connect(&mThread, &QThread::started, Worker, &cThreadWorker::InitOnThread);
    connect(&mThread, &QThread::finished, Worker, &QObject::deleteLater);
    mThread.start(mPriority);
}
