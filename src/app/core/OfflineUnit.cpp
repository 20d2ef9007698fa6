/*
 * Runs a unit inside this program, with a server for it, at most one for each key.
 */
#include "OfflineUnit.h"

#include "FileLocations.h"
#include "InstanceKey.h"
#include "Trace.h"
#include "UnitTypeNames.h"

using namespace nZemUnitType;

std::unique_ptr<cOfflineUnit> cOfflineUnit::Start(eZemUnitType UnitType)
{
    constexpr const char *KEYS[] = {"", "Zem64OfflineRunning", "Zem32OfflineRunning", "Zem16OfflineRunning"};

    // The key is taken before anything is built, so a refusal returns null with nothing to undo.
    auto Key = std::make_unique<QSharedMemory>();
    if (!TakeInstanceKey(*Key, KEYS[UnitType]))
        return nullptr;
    cFileLocations::ConfigureForUnitType(UnitType);
    DIAGNOSTIC_TRACE("Running Offline... %d", UnitType);

    std::unique_ptr<cOfflineUnit> Offline(new cOfflineUnit(std::move(Key)));
    const cPollLock Lock;
    Offline->mUnit = std::make_unique<cVelBox>(UnitType);
    Offline->mUnit->Initialise(std::string("Offline ") + UNIT_MODEL_NAMES[UnitType]);
    Offline->mServer = std::make_unique<cZuNetTCPServer>();
    return Offline;
}

cOfflineUnit::~cOfflineUnit()
{
    // The server goes before the unit, the reverse of Start, and outside the poll lock.
    mServer.reset();
    cVelBox::DestroyEmailNotificationManagerThread();
    const cPollLock Lock;
    mUnit.reset();
}
