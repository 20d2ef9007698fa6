#pragma once

#include "base/Fields.h"

#include <algorithm>

/// How a unit takes part in the network. The addresses stay while DHCP is on.
struct sNetworkSettings {
    static constexpr std::size_t ADDRESS_FIELD_SIZE = 16;

    bool mDHCP = false;
    std::string mIPAddress = "192.168.1.90";
    std::string mNetmask = "255.255.255.0";
    std::string mGateway = "192.168.1.254";
    std::string mDNS1;
    std::string mDNS2;

    bool operator==(const sNetworkSettings &) const = default;

    /// Each address is empty or a dotted one.
    bool AreAddressesValid() const;

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields)
    {
        Fields.Field(Record.mDHCP);
        for (auto *Address : {&Record.mIPAddress, &Record.mNetmask, &Record.mGateway, &Record.mDNS1, &Record.mDNS2})
            AddressField(*Address, Fields);
    }

private:
    /// Spaces fill the field; its last byte is never an address's.
    template <class tText, class tFields>
    static void AddressField(tText &Address, tFields &Fields)
    {
        std::string Field = Address.substr(0, ADDRESS_FIELD_SIZE - 1);
        Field.resize(ADDRESS_FIELD_SIZE, ' ');
        Fields.Text(Field, ADDRESS_FIELD_SIZE);
        if constexpr (!std::is_const_v<tText>) {
            Field.resize(std::min(Field.size(), ADDRESS_FIELD_SIZE - 1));
            Address = Field.substr(0, Field.find_last_not_of(' ') + 1);
        }
    }
};
