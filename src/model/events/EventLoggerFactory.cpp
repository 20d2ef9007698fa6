#include "EventLoggerFactory.h"

#include "FileEventLogger.h"

#include "base/FileLocations.h"
#include "base/InstanceKey.h"
#include "base/Version.h"

namespace {
constexpr int MAX_INSTANCES = 10;

QSharedMemory sAppUniqueInstanceLock;
} // namespace

QString CreateUniqueLoggingSuffixForApp()
{
    int Instance = 1;
    // The last number is shared by all that come too late for one of their own.
    while (Instance < MAX_INSTANCES &&
           !TakeInstanceKey(sAppUniqueInstanceLock,
                            QString("ZemSystemManagerLog %1 %2").arg(VERSION_NUMBER).arg(Instance)))
        ++Instance;
    return Instance == 1 ? QString() : QString(".instance%1").arg(Instance);
}

cBaseEventLogger *cBaseEventLogger::CreateEventLogger()
{
    return new cFileEventLogger(cFileLocations::EventLogDirectory(),
                                cFileLocations::SystemManagerEventLogFileName() + CreateUniqueLoggingSuffixForApp(),
                                cFileLocations::EventExportDirectory());
}
