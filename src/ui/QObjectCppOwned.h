#pragma once

#include <QQmlEngine>

/// The base of objects that QML sees but never deletes. Without it QML takes over every parentless object that a
/// function hands to it.
class cQObjectCppOwned : public QObject {
public:
    explicit cQObjectCppOwned(QObject *Parent = nullptr) : QObject(Parent)
    {
        QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
    }
};
