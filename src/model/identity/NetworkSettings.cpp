/*
 * Checks the five address texts in one pass that stops at the first bad one; DHCP plays no part.
 */
#include "NetworkSettings.h"

#include "zunet/transport/TestDottedIPAddress.h"

bool sNetworkSettings::AreAddressesValid() const
{
    const std::string *const Addresses[] = {&mIPAddress, &mNetmask, &mGateway, &mDNS1, &mDNS2};
    return std::all_of(std::begin(Addresses), std::end(Addresses), [](const std::string *Address) {
        return Address->empty() || IsStringADottedIPAddress(*Address);
    });
}
