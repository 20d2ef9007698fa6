#pragma once

#include "unit/board/CommandRunner.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

/// Unpacks archives as a unit's operating system does, and only records all other commands.
class cUnpackingRunner : public cCommandRunner {
public:
    sResult Run(const QStringList &Command) override
    {
        mCommands.push_back(Command);
        if (Command.first() != "tar")
            return {};
        QProcess Tar;
        Tar.start("tar", Command.mid(1));
        Tar.waitForFinished(-1);
        return {Tar.exitCode(), Tar.readAllStandardError()};
    }

    std::vector<QStringList> mCommands;
};

/// Writes a package with these files in its folder "Firmware", and returns its path.
inline QString WriteFirmwarePackage(const QString &Path, const std::map<QString, QByteArray> &Files)
{
    const QTemporaryDir Work;
    QDir(Work.path()).mkdir("Firmware");
    for (const auto &[Name, Content] : Files) {
        QFile File(Work.filePath("Firmware/" + Name));
        File.open(QIODevice::WriteOnly);
        File.write(Content);
    }
    QProcess::execute("tar", {"-I", "xz -0", "-cf", Path, "-C", Work.path(), "Firmware"});
    return Path;
}
