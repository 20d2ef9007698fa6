#pragma once

#include "base/ReplaceFile.h"

#include <QString>

/// In bytes, of the volume that holds the path; -1 when there is none.
qint64 DetermineFreeDiskSpace(const QString &Path);

/// How many bytes a file may have that somebody sends to a path: beside it the unit keeps room for its own files.
qint64 RoomForUpload(const QString &Path);

/// With everything in it, and with the parent folders that are empty then. What can't be removed leaves a trace. Links
/// are removed, never followed.
void RecursivelyRemoveDirectory(const QString &Folder);
