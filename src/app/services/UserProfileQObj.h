/*
 * Shows one user profile to the pages as read-only properties, converting its strings on each
 * read. The profile comes in through SetProfile, which announces a change of all the profile's
 * properties together.
 */
#pragma once

#include "model/identity/UserProfile.h"
#include "ui/QObjectCppOwned.h"

/// A user of the connected unit, for pages.
class cUserProfileQObj : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString userName READ userName NOTIFY userNameChanged)
    Q_PROPERTY(QString comment READ comment NOTIFY commentChanged)
    Q_PROPERTY(bool isActive READ isActive NOTIFY isActiveChanged)
    Q_PROPERTY(QList<bool> permissions READ permissions NOTIFY permissionsChanged)
    Q_PROPERTY(bool isAdmin READ isAdmin CONSTANT)

public:
    explicit cUserProfileQObj(bool IsAdmin) : mIsAdmin(IsAdmin) { }

    QString userName() const { return QString::fromStdString(mProfile.mName); }
    QString comment() const { return QString::fromStdString(mProfile.mComment); }
    bool isActive() const { return mProfile.mActive; }
    /// The administrator has them all.
    QList<bool> permissions() const { return {mIsAdmin || mProfile.HasPermission(cUserProfile::CONFIG_PERMISSION)}; }
    bool isAdmin() const { return mIsAdmin; }

    const cUserProfile &GetProfile() const { return mProfile; }
    void SetProfile(const cUserProfile &Profile);

signals:
    void userNameChanged();
    void commentChanged();
    void isActiveChanged();
    void permissionsChanged();

private:
    // Fixed for the object's life, so isAdmin can be CONSTANT and permissions can only change
    // through mProfile.
    const bool mIsAdmin;
    // Stays default-constructed until the first SetProfile, which is silent if it brings an equal
    // profile.
    cUserProfile mProfile;
};
