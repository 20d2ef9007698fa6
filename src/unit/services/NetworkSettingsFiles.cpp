#include "NetworkSettingsFiles.h"

#include "base/FileLocations.h"
#include "base/Trace.h"
#include "unit/board/DiskUtilities.h"
#include "zunet/transport/TestDottedIPAddress.h"

#include <QFile>

namespace {

const std::string HEADER_COMMENT = "# This bash file resets your network configuration settings on boot up.\n";
const std::string SHELL_STRING = "#!/bin/bash \n\n";
const std::string DHCP_STRING_PREFIX = "/sbin/udhcpc eth0";
const std::string IFCONFIG_STRING = "ifconfig eth0";
const std::string NETMASK_STRING = "netmask";
const std::string ROUTE_DEFAULT_GW_STRING = "route add default gw";
const std::string DNS_STRING = "nameserver";

/// As one word of a shell command, whatever is in it.
std::string Quoted(QString Path)
{
    return "'" + Path.replace("'", "'\\''").toStdString() + "'";
}

/// When the line has the key: the word behind it.
void ReadValue(const std::string &Line, const std::string &Key, std::string &Value)
{
    const std::size_t KeyPosition = Line.find(Key);
    if (KeyPosition == std::string::npos)
        return;
    const std::size_t Begin = std::min(KeyPosition + Key.size() + 1, Line.size());
    Value = Line.substr(Begin, Line.find_first_of(" \n", Begin) - Begin);
}

/// Files that somebody else has written must not bring in more than addresses, either.
void TakeIfValid(sNetworkSettings &Settings, const sNetworkSettings &Read, const QString &Path)
{
    if (Read.AreAddressesValid())
        Settings = Read;
    else
        ERR_TRACE("Invalid address in file %s", qPrintable(Path));
}

QByteArray ScriptFor(const sNetworkSettings &Settings)
{
    // The lines of the other way are kept as comments: the addresses are read from them.
    const std::string Static = Settings.mDHCP ? "#" : "";
    const std::string Dynamic = Settings.mDHCP ? "" : "#";
    return QByteArray::fromStdString(HEADER_COMMENT + SHELL_STRING + Dynamic + DHCP_STRING_PREFIX + " --background\n" +
                                     Static + IFCONFIG_STRING + " " + Settings.mIPAddress + " " + NETMASK_STRING + " " +
                                     Settings.mNetmask + " up\n" + Static + ROUTE_DEFAULT_GW_STRING + " " +
                                     Settings.mGateway + " eth0\n" + Static + "cp " +
                                     Quoted(cFileLocations::DNSSettingsFilePath()) + " /etc/resolv.conf\n");
}

QByteArray ServersOf(const sNetworkSettings &Settings)
{
    std::string Text;
    for (const std::string &Server : {Settings.mDNS1, Settings.mDNS2}) {
        if (IsStringADottedIPAddress(Server))
            Text += DNS_STRING + " " + Server + "\n";
    }
    return QByteArray::fromStdString(Text);
}

void WriteMissingFile(const QString &Path, const QByteArray &Content)
{
    if (!ReplaceFile(Path, Content))
        ERR_TRACE("Could not write file %s", qPrintable(Path));
}

} // namespace

bool WriteNetworkSettings(const sNetworkSettings &Settings)
{
    const QString Path = cFileLocations::NetworkSettingsFilePath();
    const QByteArray Script = ScriptFor(Settings);
    // The script takes its place last: each is worth nothing without the other.
    const bool Written = ReplaceFile(Path, [&](QIODevice &File) {
        return File.write(Script) == Script.size() &&
               ReplaceFile(cFileLocations::DNSSettingsFilePath(), ServersOf(Settings));
    });
    if (!Written)
        ERR_TRACE("Could not write files %s and %s", qPrintable(Path),
                  qPrintable(cFileLocations::DNSSettingsFilePath()));
    return Written;
}

void ReadNetworkSettingsFromFile(sNetworkSettings &Settings)
{
    QFile File(cFileLocations::NetworkSettingsFilePath());
    // With one that a power cut has emptied the unit would start without an address each time.
    if (File.size() == 0) {
        if (File.exists())
            ERR_TRACE("The unit has lost its network settings, and takes the default ones: %s",
                      qPrintable(File.fileName()));
        else
            DIAGNOSTIC_TRACE(
                "Cannot find Network Settings file. Will now create the file and write default settings to it...");
        Settings = {};
        WriteMissingFile(File.fileName(), ScriptFor(Settings));
        return;
    }
    if (!File.open(QIODevice::ReadOnly | QIODevice::Text)) {
        ERR_TRACE("Could not open Network Settings file %s. Going to use default settings...",
                  qPrintable(File.fileName()));
        Settings = {};
        return;
    }
    sNetworkSettings Read = Settings;
    while (!File.atEnd()) {
        const std::string Line = File.readLine().toStdString();
        if (Line.find(DHCP_STRING_PREFIX) != std::string::npos)
            Read.mDHCP = Line.front() != '#';
        ReadValue(Line, IFCONFIG_STRING, Read.mIPAddress);
        ReadValue(Line, NETMASK_STRING, Read.mNetmask);
        ReadValue(Line, ROUTE_DEFAULT_GW_STRING, Read.mGateway);
    }
    TakeIfValid(Settings, Read, File.fileName());
}

void ReadDNSSettingsFromFile(sNetworkSettings &Settings)
{
    QFile File(cFileLocations::DNSSettingsFilePath());
    if (!File.exists()) {
        WriteMissingFile(File.fileName(), ServersOf(Settings));
        return;
    }
    if (!File.open(QIODevice::ReadOnly | QIODevice::Text)) {
        ERR_TRACE("Could not open DNS Settings file %s. Going to use default settings...", qPrintable(File.fileName()));
        return;
    }
    sNetworkSettings Read = Settings;
    for (std::string *Server : {&Read.mDNS1, &Read.mDNS2}) {
        Server->clear();
        ReadValue(File.readLine().toStdString(), DNS_STRING, *Server);
    }
    TakeIfValid(Settings, Read, File.fileName());
}
