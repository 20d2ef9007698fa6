#pragma once

#include "base/ZemUnitType.h"
#include "ui/QObjectCppOwned.h"

/// A unit that announces itself, as the connect page lists it.
class cAvailableUnit : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString unitName MEMBER mUnitName CONSTANT)
    Q_PROPERTY(QString unitNameAndVersion READ unitNameAndVersion CONSTANT)
    Q_PROPERTY(QString version MEMBER mVersion CONSTANT)
    Q_PROPERTY(QString unitTypeString READ unitTypeString CONSTANT)
    Q_PROPERTY(bool requiresUpdate MEMBER mRequiresUpdate CONSTANT)
    Q_PROPERTY(bool isLaterVersionThanMe MEMBER mIsLaterVersionThanMe CONSTANT)
    Q_PROPERTY(QString address MEMBER mAddress CONSTANT)
    /// What to connect to, to reach this one and no other: its name, or its address when the name may lead to others.
    Q_PROPERTY(QString target READ target CONSTANT)

public:
    /// Details are what units announce about themselves: {"V":["1","3","0"], "N":"Zem-64", "REV":"...", "T":"..."}.
    /// Other units may say less.
    cAvailableUnit(const QString &UnitName, const QString &Details, const QString &Address = {},
                   bool IsNameAmbiguous = false);

    QString target() const { return mIsNameAmbiguous ? mAddress : mUnitName; }
    QString unitNameAndVersion() const;
    QString unitTypeString() const;

private:
    const QString mUnitName;
    const QString mAddress;
    const bool mIsNameAmbiguous;
    const QString mRevision;
    const nZemUnitType::eZemUnitType mUnitType;
    QString mVersion;
    bool mRequiresUpdate = false;
    bool mIsLaterVersionThanMe = false;
};
