#include "OfflineUnit.h"

#include "base/FileLocations.h"
#include "base/FileLock.h"
#include "base/Trace.h"
#include "base/UnitTypeNames.h"
#include "unit/assembly/VelBox.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QDateTime>
#include <QFileInfo>

#include <cerrno>
#include <condition_variable>
#include <unistd.h>

using namespace nZemUnitType;

namespace {

constexpr std::chrono::seconds BETWEEN_WRITES{2};

/// A unit's memory has a battery of its own. Here it is a mapped file, whose changes the system may keep from the disk
/// for minutes: they would go with the computer's battery.
void WriteToDisk(const std::stop_token &Stop, const QString &Path)
{
    QFile Memory(Path);
    if (!Memory.open(QIODevice::ReadOnly))
        return;
    QDateTime Written;
    std::mutex Mutex;
    std::unique_lock Lock(Mutex);
    std::condition_variable_any Pause;
    bool IsFailing = false;
    for (bool Ends = false; !Ends;) {
        Pause.wait_for(Lock, Stop, BETWEEN_WRITES, [] { return false; });
        Ends = Stop.stop_requested();
        // A disk at rest is left alone.
        if (const QDateTime Changed = QFileInfo(Path).lastModified(); Changed != Written) {
            // Some disks can't be asked. One that breaks may only be read from then on.
            const bool Failed = fsync(Memory.handle()) != 0 && errno != EINVAL && errno != ENOTSUP;
            if (Failed && !IsFailing)
                ERR_TRACE("This offline unit can't save settings: %s. A backup in another folder keeps your work",
                          qUtf8Printable(qt_error_string()));
            IsFailing = Failed;
            Written = Changed;
        }
    }
}

} // namespace

std::unique_ptr<cOfflineUnit> cOfflineUnit::Start(eZemUnitType UnitType)
{
    auto Files = cFileLock::Take(cFileLocations::UnitLockPath(UnitType));
    if (!Files)
        return nullptr;
    cFileLocations::ConfigureForUnitType(UnitType);
    DIAGNOSTIC_TRACE("Running Offline... %d", UnitType);

    std::unique_ptr<cOfflineUnit> Offline(new cOfflineUnit(std::move(Files)));
    const cPollLock Lock;
    Offline->mUnit = std::make_unique<cVelBox>(UnitType);
    Offline->mUnit->Initialise(std::string("Offline ") + UNIT_MODEL_NAMES[UnitType]);
    Offline->mDiskWriter = std::jthread(WriteToDisk, cFileLocations::NonVolatileFilePath());
    // Another unit on the same computer is no fault.
    if (const QString Refusal = Offline->mUnit->StartTCPMIDIServer(QHostAddress::AnyIPv4); !Refusal.isEmpty())
        NOTIF_TRACE("This offline unit takes no MIDI. Does another unit run on this computer? (%s)",
                    qUtf8Printable(Refusal));
    Offline->mServer = std::make_unique<cZuNetTCPServer>();
    return Offline;
}

cOfflineUnit::cOfflineUnit(std::unique_ptr<cFileLock> Files) : mFiles(std::move(Files))
{
}

bool cOfflineUnit::KeepsSettings() const
{
    return mUnit->KeepsSettings();
}

cOfflineUnit::~cOfflineUnit()
{
    mServer.reset();
    mUnit->DestroyEmailNotificationManagerThread();
    const cPollLock Lock;
    mUnit.reset();
}
