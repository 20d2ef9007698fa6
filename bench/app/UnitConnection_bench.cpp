/*
 * Times how long the program takes to reach a Zem-64, offline and over loopback, and to back it up
 * and restore it, each against a simpler piece of work. The measurements are callables that main()
 * and CompareBackups() hand to Compare(). They share one manager, so whatever connects it also
 * disconnects it before the next one starts. Restoring and repacking read the file that the backup
 * leaves behind, so a backup has to come first.
 */
#include "Report.h"
#include "Rig.h"

#include "base/ArchiveManager.h"
#include "unit/assembly/VelBox.h"

namespace {

/// How long it takes until the user can work with the unit.
tTime TimeToConnected(cSystemManager &Manager, const std::function<void()> &Connect)
{
    const tTime Time = TimeOf([&] {
        Connect();
        WaitUntil([&] { return Manager.connectedToUnit(); });
    });
    // Not timed, but needed: with the manager still connected, the wait of the next round would
    // end at once.
    Disconnect(Manager);
    return Time;
}

tTime TimeOfUnitAlone()
{
    const cPollLock Lock;
    // The optional lets the unit be built inside the timed part and outlive it. Declared after the
    // lock, it is also destroyed while the lock is held.
    std::optional<cVelBox> Unit;
    const tTime Time = TimeOf([&] {
        Unit.emplace(nZemUnitType::ZEM_64_VARROW);
        Unit->Initialise("Hall");
    });
    gSystemBuilder->AbortAllLinksAndExitbusy();
    return Time;
}

/// Of an offline unit, against what no backup can do without: packing or unpacking its files.
void CompareBackups(cSystemManager &Manager, const QTemporaryDir &Folder)
{
    Manager.runOfflineVarrow();
    WaitUntil([&] { return Manager.connectedToUnit(); });
    const QString File = Folder.filePath("Hall.cfg");
    const auto TimeOfJob = [&](const std::function<void()> &Start) {
        return TimeOf([&] {
            Start();
            WaitUntil([&] { return !Manager.isBusy(); });
        });
    };
    const sMeasured Write = {"Backup of a Zem-64",
                             [&] { return TimeOfJob([&] { Manager.writeConfig(QUrl::fromLocalFile(File), 0); }); }};
    const sMeasured Restore = {"Restore of a Zem-64",
                               [&] { return TimeOfJob([&] { Manager.restoreConfig(QUrl::fromLocalFile(File)); }); }};
    const sMeasured Repack = {"unpacking and packing its file", [&] {
                                  const QTemporaryDir Work;
                                  // Only the two archive calls count. The temporary folder is made
                                  // before and deleted after.
                                  return TimeOf([&] {
                                      cArchiveManager::Extract(File, Work.path());
                                      cArchiveManager::ArchiveDirectory(Work.filePath("archive"),
                                                                        Work.filePath("archive.tar.gz"),
                                                                        cArchiveManager::eGzip);
                                  });
                              }};
    Compare(Write, Repack, 1.5);
    Compare(Restore, Repack, 1.5);
    Disconnect(Manager);
}

} // namespace

int main(int argc, char *argv[])
{
    cRig Rig(argc, argv);
    cSystemManager &Manager = Rig.GetManager();

    const sMeasured Offline = {"Run Offline to connected, Zem-64",
                               [&] { return TimeToConnected(Manager, [&] { Manager.runOfflineVarrow(); }); }};
    Compare(Offline, {"the unit alone", TimeOfUnitAlone}, 15);
    CompareBackups(Manager, Rig.mFolder);

    // Started only now, so the offline measurements above don't share the processor with it.
    const cUnitProcess Unit("unit_host", {"64", Rig.mFolder.filePath("Unit")});
    Compare({"Connect to connected, Zem-64 over loopback",
             [&] { return TimeToConnected(Manager, [&] { Manager.connectToUnit("127.0.0.1", "Admin", ""); }); }},
            Offline, 3);
}
