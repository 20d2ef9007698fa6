#include "NetworkSettings.h"

#include <QHostAddress>

bool IsStringADottedIPAddress(const std::string &Text)
{
    return std::count(Text.begin(), Text.end(), '.') == 3 &&
           Text.find_first_not_of(".0123456789") == std::string::npos &&
           QHostAddress().setAddress(QString::fromStdString(Text));
}

bool sNetworkSettings::AreAddressesValid() const
{
    const std::string *const Addresses[] = {&mIPAddress, &mNetmask, &mGateway, &mDNS1, &mDNS2};
    return std::all_of(std::begin(Addresses), std::end(Addresses), [](const std::string *Address) {
        return Address->empty() || IsStringADottedIPAddress(*Address);
    });
}
