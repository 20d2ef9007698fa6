#pragma once

#include "app/hub/UnitMirror.h"
#include "model/identity/DiscoveryObjectBase.h"

class cMainView;
class cRecentUnits;
class cUnitConnection;

/// What the connected unit says of itself, and what the user may change of that.
class cConnectedUnitSettings : public QObject {
    Q_OBJECT

public:
    cConnectedUnitSettings(cUnitConnection &Connection, cMainView &MainView, cRecentUnits &RecentUnits);

    /// Blank while no unit is connected.
    const sUnitInformation &Get() const;
    /// The new name is shown when the unit tells it. The user is told when the unit could not save it.
    void changeUnitName(const QString &Name);
    void changeNetworkConfig(const sNetworkSettings &Settings);
    /// Somebody may have renamed the unit.
    void AskForName();
    /// Somebody may have changed the unit's network settings, too, which it tells nobody.
    void AskForNetworkSettings();

    /// A name that can be part of a path.
    static bool isUnitNameValid(const QString &Name);
    /// Whether a device can have the address: not one for broadcasts.
    static bool isIPAddressValid(const QString &Address);
    /// Four numbers, right or wrong.
    static bool isMeantAsIPAddress(const QString &Text);
    /// Whether it is a mask: with anything else a device ends in a network that nobody meant.
    static bool isSubnetMaskValid(const QString &Mask);
    /// Whether the address is the first or the last of its network, by which the whole network is meant: no device
    /// answers there.
    static bool isWholeNetwork(const QString &Address, const QString &Mask);
    /// A device reaches other networks only through a gateway in its own.
    static bool isGatewayInNetwork(const QString &Gateway, const QString &Address, const QString &Mask);

signals:
    void Changed();

private:
    void TellRecentUnits(const std::string &FormerName);
    /// The unit answers no change, but tells what it has then.
    void Ask(UWORD Question);
    /// The one that is answered; none when the unit speaks unasked.
    std::optional<UWORD> TakeQuestion();
    void TakeAnswer(const cZuNetMessage &Answer);

    cUnitConnection &mConnection;
    cMainView &mMainView;
    cRecentUnits &mRecentUnits;
    /// Made with a connection's first change.
    std::optional<cUnitMirror> mIdentity;
    std::deque<UWORD> mQuestions;
    /// The unit's answer tells whether it has taken them.
    bool mIsNetworkChangedHere = false;
};
