/*
 * Creates the file logger of this program, with a log file name that a lock file keeps apart from
 * those of other running instances.
 */
#include "EventLoggerFactory.h"

#include "FileEventLogger.h"

#include "base/FileLocations.h"
#include "base/FileLock.h"

namespace {
constexpr int MAX_INSTANCES = 10;

std::unique_ptr<cFileLock> sNumberLock;
} // namespace

QString CreateUniqueLoggingSuffixForApp()
{
    const auto Take = [](int Instance) {
        sNumberLock = cFileLock::Take(cFileLocations::EventLogDirectory() + QString(".instance%1").arg(Instance));
        return sNumberLock != nullptr;
    };
    // Gives back a number from an earlier call, which would otherwise count as taken.
    sNumberLock.reset();
    int Instance = 1;
    // The last number is shared by all that come too late for one of their own.
    while (Instance < MAX_INSTANCES && !Take(Instance))
        ++Instance;
    // If 1 and 2 are taken, the result is ".instance3"; number 10 is used without a lock.
    return Instance == 1 ? QString() : QString(".instance%1").arg(Instance);
}

cBaseEventLogger *cBaseEventLogger::CreateEventLogger()
{
    return new cFileEventLogger(cFileLocations::EventLogDirectory(),
                                cFileLocations::SystemManagerEventLogFileName() + CreateUniqueLoggingSuffixForApp(),
                                cFileLocations::EventExportDirectory());
}
