/*
 * Installs the logger as the global instance, runs it on its own thread and lets it finish its
 * queue at the end.
 */
#include "EventLoggerController.h"

#include "BaseEventLogger.h"

cEventLoggerController::cEventLoggerController(cBaseEventLogger *Logger)
    : cThreadController(QThread::NormalPriority), mLogger(Logger)
{
    cEventLogger::SetInstance(Logger);
    SetThreadWorkerAndStartThread(Logger);
}

cEventLoggerController::~cEventLoggerController()
{
    // Comes first, so that nothing new is queued behind the empty call that waits below.
    cEventLogger::SetInstance(nullptr);
    // A thread that is told to quit leaves what is queued.
    QMetaObject::invokeMethod(
        mLogger, [] {}, Qt::BlockingQueuedConnection);
}

std::unique_ptr<cEventLoggerController> cEventLoggerController::InitEventLogger()
{
    return std::make_unique<cEventLoggerController>(cBaseEventLogger::CreateEventLogger());
}
