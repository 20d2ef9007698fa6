/*
 * Ignores the command: fills in whichever results the caller asked for, then returns false.
 */
#include "ShellCommand.h"

bool RunShellCommand(const QString &, int *ExitCode, QString *Output, QString *ErrorText)
{
    if (ExitCode)
        *ExitCode = 1;
    if (Output)
        Output->clear();
    if (ErrorText)
        *ErrorText = "RunShellCommand only supported on Linux";
    return false;
}
