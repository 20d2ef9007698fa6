#pragma once

#include "base/ZemUnitType.h"

#include <QSharedMemory>

#include <memory>

class cVelBox;
class cZuNetTCPServer;

/// A unit in this process, which others on the network can reach, too. Of each type one runs on a machine.
class cOfflineUnit {
public:
    /// Null when another process runs a unit of this type.
    static std::unique_ptr<cOfflineUnit> Start(nZemUnitType::eZemUnitType UnitType);
    ~cOfflineUnit();

private:
    explicit cOfflineUnit(std::unique_ptr<QSharedMemory> Key);

    /// Held until the unit has gone: it writes to files of its type.
    const std::unique_ptr<QSharedMemory> mKey;
    std::unique_ptr<cVelBox> mUnit;
    std::unique_ptr<cZuNetTCPServer> mServer;
};
