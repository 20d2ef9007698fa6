/*
 * Keeps the process-wide logger pointer in an atomic, so that threads can fetch it while another
 * sets or clears it.
 */
#include "EventLogger.h"

#include <QDebug>

std::atomic<cEventLogger *> cEventLogger::mInstance = nullptr;

cEventLogger *cEventLogger::Instance()
{
    cEventLogger *Logger = mInstance;
    if (!Logger)
        qDebug("Event Logger has not been created yet!");
    return Logger;
}

void cEventLogger::SetInstance(cEventLogger *Logger)
{
    mInstance = Logger;
}
