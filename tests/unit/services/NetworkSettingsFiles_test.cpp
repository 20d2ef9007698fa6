/*
 * Writes network settings as a start-up script plus a DNS file and reads them back. The script
 * doubles as the store: lines for the mode not in use stay behind a "#", so their addresses
 * survive. The tests share the same two paths, so the fixture removes both files after each one.
 */
#include "ErrorTraces.h"

#include "base/FileLocations.h"
#include "unit/services/NetworkSettingsFiles.h"

#include <gtest/gtest.h>

#include <QDir>

namespace {

class cNetworkSettingsFilesTest : public testing::Test {
protected:
    ~cNetworkSettingsFilesTest() override
    {
        QFile::remove(cFileLocations::NetworkSettingsFilePath());
        QFile::remove(cFileLocations::DNSSettingsFilePath());
    }

    static QString Script()
    {
        QFile File(cFileLocations::NetworkSettingsFilePath());
        File.open(QIODevice::ReadOnly);
        return File.readAll();
    }
};

TEST_F(cNetworkSettingsFilesTest, TheScriptSetsTheNetworkUpEitherWay)
{
    // %1 and %2 become "#" or nothing: with fixed addresses %1 is "#", which turns off just the
    // udhcpc line. A quote in the folder name becomes '\'' because the shell reads the path in
    // single quotes.
    const QString Expected = "# This bash file resets your network configuration settings on boot up.\n"
                             "#!/bin/bash \n"
                             "\n"
                             "%1/sbin/udhcpc eth0 --background\n"
                             "%2ifconfig eth0 192.168.1.90 netmask 255.255.255.0 up\n"
                             "%2route add default gw 192.168.1.254 eth0\n"
                             "%2cp '" +
                             cFileLocations::NetworkSettingsDirectory().replace("'", R"('\'')") +
                             "DNSSettings' /etc/resolv.conf\n";
    EXPECT_TRUE(WriteNetworkSettings({}));
    EXPECT_EQ(Script(), Expected.arg("#", ""));
    EXPECT_TRUE(WriteNetworkSettings({.mDHCP = true}));
    EXPECT_EQ(Script(), Expected.arg("", "#"));
    // Two writes must leave one file, with no leftover beside it.
    EXPECT_EQ(QDir(cFileLocations::NetworkSettingsDirectory()).entryList({"*networking*"}, QDir::Files),
              QStringList("networking.sh"));
}

TEST_F(cNetworkSettingsFilesTest, WhatIsWrittenIsReadAgain)
{
    const sNetworkSettings Written = {true, "10.0.0.5", "255.0.0.0", "10.0.0.1", "8.8.8.8", ""};
    EXPECT_TRUE(WriteNetworkSettings(Written));
    // Starts with a second DNS server, which reading must clear because none was written.
    sNetworkSettings Read = {.mDNS2 = "9.9.9.9"};
    ReadNetworkSettingsFromFile(Read);
    ReadDNSSettingsFromFile(Read);
    EXPECT_EQ(Read, Written);
}

TEST_F(cNetworkSettingsFilesTest, FilesThatAreMissingOrSpoiltGiveNothingNew)
{
    sNetworkSettings Settings;
    QFile File(cFileLocations::NetworkSettingsFilePath());
    for (const bool IsEmpty : {false, true}) {
        // The first round finds no file, and reading then writes the defaults. The second empties
        // that file, and only this is reported as a loss.
        ASSERT_TRUE(!IsEmpty || File.resize(0));
        if (IsEmpty)
            ExpectErrorTrace("The unit has lost its network settings");
        Settings.mIPAddress = "10.0.0.5";
        ReadNetworkSettingsFromFile(Settings);
        EXPECT_EQ(Settings, sNetworkSettings());
        EXPECT_TRUE(Script().contains("192.168.1.90"));
    }

    ASSERT_TRUE(File.open(QIODevice::WriteOnly));
    File.write("ifconfig eth0 1.2.3.4;reboot netmask 255.0.0.0 up\nroute add default gw");
    File.close();
    ExpectErrorTrace("Invalid address in file");
    ReadNetworkSettingsFromFile(Settings);
    EXPECT_EQ(Settings, sNetworkSettings());
}

} // namespace
