/*
 * Checks the rules for what a user types into the unit's settings, each with texts that just pass
 * and texts that just fail. The colours of the channels are checked at the end of their table.
 */
#include "ErrorTraces.h"

#include "app/context/ChannelColours.h"
#include "app/program/ConnectedUnitSettings.h"

#include <gtest/gtest.h>

TEST(cConnectedUnitSettingsTest, TypedNamesAndAddressesAreChecked)
{
    // The second name has exactly 16 characters, the most that are allowed. The long one below has
    // 17.
    for (const char *Name : {"A", "Sixteen letters.", "Säle 1 & 2"})
        EXPECT_TRUE(cConnectedUnitSettings::isUnitNameValid(Name)) << Name;
    for (const char *Name : {"", "Seventeen letters", "Hall/Bar", "Hall\\Bar"})
        EXPECT_FALSE(cConnectedUnitSettings::isUnitNameValid(Name)) << Name;
    for (const char *Address : {"192.168.1.254", "10.0.0.0"})
        EXPECT_TRUE(cConnectedUnitSettings::isIPAddressValid(Address)) << Address;
    // Refused are a last number of 255, numbers above 255, too few or too many parts, a space at
    // the end and a leading zero.
    for (const char *Address : {"192.168.1.255", "256.1.1.1", "1.2.3", "1.2.3.4.5", "1.2.3.4 ", "192.168.1.020", ""})
        EXPECT_FALSE(cConnectedUnitSettings::isIPAddressValid(Address)) << Address;
    for (const char *Mask : {"255.255.255.0", "255.0.0.0", "255.255.255.252"})
        EXPECT_TRUE(cConnectedUnitSettings::isSubnetMaskValid(Mask)) << Mask;
    // A mask must be an unbroken row of ones from the left. 225 is 11100001 in binary, so it
    // breaks the row.
    for (const char *Mask : {"255.255.225.0", "192.168.1.1", "0.0.0.0", "24", ""})
        EXPECT_FALSE(cConnectedUnitSettings::isSubnetMaskValid(Mask)) << Mask;
    // Less strict than the check of an address: four numbers will do, even with commas or out of
    // range. So a mistyped address is not taken for a name.
    for (const char *Text : {"10.1.2.3", "10,1,2,3", "192.168.1.020", "300.1.1.1"})
        EXPECT_TRUE(cConnectedUnitSettings::isMeantAsIPAddress(Text)) << Text;
    for (const char *Text : {"Hall 1.2", "1.2.3", "10.1.2.3.4", ""})
        EXPECT_FALSE(cConnectedUnitSettings::isMeantAsIPAddress(Text)) << Text;
    // This mask leaves networks of 64 addresses. 0 and 64 are the first of theirs and 127 is the
    // last, so none of them can be a single device.
    for (const char *Address : {"10.1.2.0", "10.1.2.64", "10.1.2.127", "0.0.0.0"})
        EXPECT_TRUE(cConnectedUnitSettings::isWholeNetwork(Address, "255.255.255.192")) << Address;
    for (const char *Address : {"10.1.2.1", "10.1.2.65", "10.1.2.126"})
        EXPECT_FALSE(cConnectedUnitSettings::isWholeNetwork(Address, "255.255.255.192")) << Address;
    EXPECT_TRUE(cConnectedUnitSettings::isGatewayInNetwork("10.1.2.254", "10.1.2.3", "255.255.255.0"));
    // The mask compares the first three numbers, and here the third differs.
    EXPECT_FALSE(cConnectedUnitSettings::isGatewayInNetwork("10.1.3.254", "10.1.2.3", "255.255.255.0"));
}

TEST(cChannelColoursTest, TheLightestColourHasDarkText)
{
    EXPECT_EQ(ColourForIndex(7), QColor(220, 220, 220));
    EXPECT_EQ(ContrastColourForIndex(7), QColor(0, 0, 0));
    // Index 8 is one past the last colour. It is reported and gives a dark grey instead.
    ExpectErrorTrace("Invalid colour index requested");
    EXPECT_EQ(ColourForIndex(8), QColor(50, 50, 50));
}
