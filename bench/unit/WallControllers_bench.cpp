// What the 104 slots of wall controllers add to the largest unit: they are measured alone, and the unit with them.

#include "Report.h"

#include "base/FileLocations.h"
#include "unit/assembly/VelBox.h"
#include "unit/surfaces/IPCtlrManagerHolderBase.h"
#include "zunet/MessagingCore.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/transport/NetworkConnection.h"

#include <QGuiApplication>
#include <QTemporaryDir>

#include <malloc.h>

namespace {

struct sCost {
    tTime mStart;
    tTime mTick;
    double mMegabytes;
};

void Tick()
{
    cZuNetMessage Message;
    Message.mConnectionId = LOCAL_CONNECTION;
    Message.mDestination = ROUTER_HANDLE;
    Message.mMethod = M_REG_TICK;
    SyscallSendMessage(Message);
    gRegistryRouter->SyscallPoll();
}

// Adds the bytes in use in the arenas to those in separately mapped blocks; 3145728 bytes give 3.
// Without glibc the result is 0, and the check of memory at the end of main passes as 0 <= 0.
double MegabytesInUse()
{
#ifdef __GLIBC__
    return double(mallinfo2().uordblks + mallinfo2().hblkhd) / (1 << 20);
#else
    return 0;
#endif
}

sCost CostOf(const auto &Make)
{
    constexpr int TICKS = 200;

    const double MemoryBefore = MegabytesInUse();
    const tTime Before = ProcessorTime();
    // Stays alive until the result is built, so the ticks run it and the last look at the heap
    // includes it.
    const auto Made = Make();
    // The ticks until the system builder is done belong to the start; the idle ticks are measured
    // after them.
    do {
        Tick();
    } while (gSystemBuilder->IsBusy());
    const tTime Started = ProcessorTime();
    for (int i = 0; i < TICKS; ++i)
        Tick();
    // The values in braces are evaluated from left to right, so the clock is read before the heap
    // is examined.
    return {Started - Before, (ProcessorTime() - Started) / TICKS, MegabytesInUse() - MemoryBefore};
}

sCost OfUnit()
{
    return CostOf([] {
        auto Unit = std::make_unique<cVelBox>(nZemUnitType::ZEM_64_VARROW);
        Unit->Initialise("Hall");
        return Unit;
    });
}

sCost OfSlots()
{
    // These three are made outside the lambda, so they are not counted in the cost of the slots.
    // They also outlive the slots, which are destroyed when CostOf returns.
    cNonVolatileStorageManager Storage(cFileLocations::NonVolatileFilePath() + "OfSlots", 2 << 20, false, true);
    const cMixerConfiguration Configuration(64, 64);
    sUnitFollowers Followers;
    return CostOf([&] {
        return std::make_unique<cIPCtlrManagerHolderBase>(cSoftControlManager::sUnit{Storage, Configuration, Followers},
                                                          nZemUnitType::ZEM_64_VARROW, true);
    });
}

} // namespace

int main(int argc, char *argv[])
{
    // Must come before the application is constructed, which chooses its platform then; this one
    // needs no display.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication Application(argc, argv);
    const QTemporaryDir Folder;
    cFileLocations::SetRoot(Folder.path());
    InitialiseSyscall();
    gRegistryRouter->SetSyscallPollCanRun(true);

    // Half of the whole is as much as all the rest.
    Compare({"Start of all slots", [] { return OfSlots().mStart; }},
            {"of the Zem-64 with them", [] { return OfUnit().mStart; }}, 0.5);
    Compare({"Idle tick of all slots", [] { return OfSlots().mTick; }},
            {"of the Zem-64 with them", [] { return OfUnit().mTick; }}, 0.5);
    const double Slots = OfSlots().mMegabytes, Unit = OfUnit().mMegabytes;
    printf("%-50s %12.3f MB   %-40s %12.3f MB\n", "Heap of all slots", Slots, "of the Zem-64 with them", Unit);

    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
    // Slots of 40 MB pass beside a unit of 80 MB, slots of 41 MB do not.
    return Slots <= Unit / 2 ? 0 : 1;
}
