#include "ReplaceFile.h"

#include <QDir>
#include <QSaveFile>

bool ReplaceFile(const QString &Path, const QByteArray &Content)
{
    return ReplaceFile(Path, [&](QIODevice &File) { return File.write(Content) == Content.size(); });
}

bool ReplaceFile(const QString &Path, const std::function<bool(QIODevice &)> &Write)
{
    QDir().mkpath(QFileInfo(Path).path());
    QSaveFile File(Path);
    // Unbuffered: a full disk is noticed only by what is really written.
    return File.open(QIODevice::WriteOnly | QIODevice::Unbuffered) && Write(File) && File.commit();
}
