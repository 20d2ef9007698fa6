#include "ConnectedUnitSettings.h"

#include "UnitConnection.h"

#include <QRegularExpression>

const sUnitInformation &cConnectedUnitSettings::Get() const
{
    static const sUnitInformation NO_UNIT{
        .mNetworkSettings = {.mIPAddress = "", .mNetmask = "", .mGateway = "", .mDNS1 = "", .mDNS2 = ""}};
    return mConnection.IsConnected() ? mConnection.GetIdentity()->GetUnit() : NO_UNIT;
}

void cConnectedUnitSettings::changeUnitName(const QString &Name) const
{
    const std::string Latin1Name = cTexts::UNIT_NAME.Bytes(Name);
    if (mConnection.IsConnected() && Latin1Name != Get().mUnitName)
        mConnection.GetIdentity()->SetUnitName(Latin1Name);
}

void cConnectedUnitSettings::changeNetworkConfig(const sNetworkSettings &Settings) const
{
    if (mConnection.IsConnected() && Settings != Get().mNetworkSettings)
        mConnection.GetIdentity()->SetNetworkSettings(Settings);
}

bool cConnectedUnitSettings::isUnitNameValid(const QString &Name)
{
    return !Name.isEmpty() && cTexts::UNIT_NAME.fault(Name).isEmpty();
}

bool cConnectedUnitSettings::isIPAddressValid(const QString &Address)
{
    static const QRegularExpression ADDRESS(QRegularExpression::anchoredPattern(
        R"(((25[0-5]|2[0-4][0-9]|[01]?[0-9][0-9]?)\.){3}(25[0-4]|2[0-4][0-9]|[01]?[0-9][0-9]?))"));
    return ADDRESS.match(Address).hasMatch();
}
