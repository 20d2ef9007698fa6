#pragma once

#include <QString>

#include <functional>

class QIODevice;

/// In bytes, of the volume that holds the path; -1 when there is none.
qint64 DetermineFreeDiskSpace(const QString &Path);

/// With everything in it, and with the parent folders that are empty then. What can't be removed leaves a trace. Links
/// are removed, never followed.
void RecursivelyRemoveDirectory(const QString &Folder);

/// Makes that the content of the file, and its folder when it is missing. False when that fails: the file is as it was.
bool ReplaceFile(const QString &Path, const QByteArray &Content);
/// The same with what Write gives to the file; false from it leaves the file as it was, too.
bool ReplaceFile(const QString &Path, const std::function<bool(QIODevice &File)> &Write);
