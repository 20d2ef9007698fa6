#pragma once

#include <QString>

/// Nothing that a peer sends runs a command on this computer: this reports failure and its reason. Any pointer may be
/// null.
bool RunShellCommand(const QString &Command, int *ExitCode = nullptr, QString *Output = nullptr,
                     QString *ErrorText = nullptr);
