#include "OfflineUnit.h"

#include "base/FileLocations.h"
#include "base/FileLock.h"
#include "base/Trace.h"
#include "base/UnitTypeNames.h"
#include "unit/assembly/VelBox.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/ServerConnectionThread.h"

using namespace nZemUnitType;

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
