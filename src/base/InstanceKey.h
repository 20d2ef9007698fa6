#pragma once

#include <QSharedMemory>

/// Takes a key that only one process on this machine can have. The lock holds it until it is detached or the process
/// ends, however it ends.
bool TakeInstanceKey(QSharedMemory &Lock, const QString &Key);
