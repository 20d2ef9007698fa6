#pragma once

#include <QString>

/// Tells the log files of this running program from those of its other instances on the machine: empty for the first
/// one, then ".instance2" and so on. The number is taken until the program ends.
QString CreateUniqueLoggingSuffixForApp();
