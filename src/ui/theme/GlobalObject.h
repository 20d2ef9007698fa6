#pragma once

#include "base/Trace.h"

#include <QQmlEngine>

/// What a process-wide pointer holds; a missing object is traced under the pointer's name.
template <class tObject>
tObject *GlobalObject(tObject *Object, const char *PointerName)
{
    if (!Object)
        ERR_TRACE("%s is NULL", PointerName);
    return Object;
}

/// Hands a process-wide object to QML, which would delete a singleton that it owns.
inline QObject *KeptFromQml(QObject *Object)
{
    if (Object)
        QQmlEngine::setObjectOwnership(Object, QQmlEngine::CppOwnership);
    return Object;
}
