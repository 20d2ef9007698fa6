#pragma once

#include "base/ZemUnitType.h"

#include <memory>
#include <thread>

class cFileLock;
class cVelBox;
class cZuNetTCPServer;

/// A unit in this process, which others on the network can reach, too. Of each type one works with a user's files.
class cOfflineUnit {
public:
    /// Null when another process has the files of this type.
    static std::unique_ptr<cOfflineUnit> Start(nZemUnitType::eZemUnitType UnitType);
    ~cOfflineUnit();

    /// False where its files can't be written.
    bool KeepsSettings() const;

private:
    explicit cOfflineUnit(std::unique_ptr<cFileLock> Files);

    /// Held until the unit has gone: it writes to files of its type.
    const std::unique_ptr<cFileLock> mFiles;
    /// Ends after the unit, with the last of its settings.
    std::jthread mDiskWriter;
    std::unique_ptr<cVelBox> mUnit;
    std::unique_ptr<cZuNetTCPServer> mServer;
};
