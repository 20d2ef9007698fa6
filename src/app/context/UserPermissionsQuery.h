#pragma once

#include "ui/QObjectCppOwned.h"

/// What the user who is logged in may do, by cUserProfile::eUserPermissions. Whoever changes it tells the pages.
class cUserPermissionsQuery : public cQObjectCppOwned {
    Q_OBJECT

public:
    Q_INVOKABLE bool hasPermission(int Permission) const { return mPermissions.value(Permission); }
    void setPermissions(const QList<bool> &Permissions) { mPermissions = Permissions; }

private:
    QList<bool> mPermissions;
};
