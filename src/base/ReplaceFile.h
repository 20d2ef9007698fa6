#pragma once

#include <QString>

#include <functional>

class QIODevice;

/// Makes that the content of the file, and its folder when it is missing. False when that fails: the file is as it was.
bool ReplaceFile(const QString &Path, const QByteArray &Content);
/// The same with what Write gives to the file; false from it leaves the file as it was, too.
bool ReplaceFile(const QString &Path, const std::function<bool(QIODevice &File)> &Write);
