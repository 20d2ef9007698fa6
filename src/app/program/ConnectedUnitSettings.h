#pragma once

#include "model/identity/DiscoveryObjectBase.h"

#include <QString>

class cUnitConnection;

/// What the connected unit says of itself, and what the user may change of that.
class cConnectedUnitSettings {
public:
    explicit cConnectedUnitSettings(const cUnitConnection &Connection) : mConnection(Connection) { }

    /// Blank while no unit is connected.
    const sUnitInformation &Get() const;
    /// Holds from the next connection on.
    void changeUnitName(const QString &Name) const;
    void changeNetworkConfig(const sNetworkSettings &Settings) const;

    /// A name that can be part of a path.
    static bool isUnitNameValid(const QString &Name);
    /// Not one for broadcasts.
    static bool isIPAddressValid(const QString &Address);

private:
    const cUnitConnection &mConnection;
};
