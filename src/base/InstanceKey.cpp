#include "InstanceKey.h"

bool TakeInstanceKey(QSharedMemory &Lock, const QString &Key)
{
    Lock.setKey(Key);
    // What a process left that ended without releasing it goes away with its last user.
    if (Lock.attach())
        Lock.detach();
    return Lock.create(1) || Lock.error() != QSharedMemory::AlreadyExists;
}
