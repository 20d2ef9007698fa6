#pragma once

#include "base/ShellCommand.h"

#include <QStringList>

/// Runs programs of the unit's operating system. The desktop's runs none and says so: the computer is its user's.
class cCommandRunner {
public:
    struct sResult {
        int mExitCode = 0;
        QString mErrorText = {};
    };

    virtual ~cCommandRunner() = default;

    /// The program, then its arguments one by one, so that no path can change the command. Returns when it has ended.
    virtual sResult Run(const QStringList &Command)
    {
        sResult Result;
        RunShellCommand(Command.join(' '), &Result.mExitCode, nullptr, &Result.mErrorText);
        return Result;
    }
};
