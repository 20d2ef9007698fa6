#pragma once

#include <QString>

/// Tells the log files of this running program from those of others with the same folder: empty for the first
/// one, then ".instance2" and so on. The number is taken until the program ends.
QString CreateUniqueLoggingSuffixForApp();
