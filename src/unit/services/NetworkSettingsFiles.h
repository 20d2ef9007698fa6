#pragma once

#include "model/identity/NetworkSettings.h"

/// A unit's network settings live in a script that its operating system runs at start, and in a list of DNS servers
/// that the script puts in place. Failures leave a trace.

/// False leaves both files as they were.
bool WriteNetworkSettings(const sNetworkSettings &Settings);

/// Everything but the DNS servers. Without a script that can be read these are the defaults.
void ReadNetworkSettingsFromFile(sNetworkSettings &Settings);
void ReadDNSSettingsFromFile(sNetworkSettings &Settings);
