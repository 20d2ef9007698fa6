/*
 * Keeps two sets of e-mail settings, the one being edited and the one that stands for the unit,
 * and offers the edited one to pages as properties. A write changes only the working copy and
 * signals when the value really differs. Whether there is something to apply follows from
 * comparing the two sets, and reverting shows the unit's set again.
 */
#pragma once

#include "app/context/PageContext.h"
#include "app/hub/UnitMirror.h"
#include "model/identity/EmailConnectionProfile.h"
#include "ui/QObjectCppOwned.h"

// Ties a property to the field of the same name in the working copy. The setter stores first and
// compares the former value afterwards, so a listener already reads the new value, and writing the
// same value again signals nothing.
#define EMAIL_SETTING(Type, Name)                                        \
    Q_PROPERTY(Type Name READ Name WRITE Set##Name NOTIFY Name##Changed) \
    Type Name() const                                                    \
    {                                                                    \
        return mWorking.Name;                                            \
    }                                                                    \
    void Set##Name(const Type &Value)                                    \
    {                                                                    \
        if (std::exchange(mWorking.Name, Value) != Value)                \
            emit Name##Changed();                                        \
    }                                                                    \
    Q_SIGNAL void Name##Changed();

/// A working copy of the unit's e-mail settings. Settings that the unit tells replace it.
class cEmailNotificationBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int maxEmailAddressStringLength MEMBER MAX_LENGTH CONSTANT)
    Q_PROPERTY(int maxEmailPasswordStringLength MEMBER MAX_LENGTH CONSTANT)
    Q_PROPERTY(QString testEmailStatus MEMBER mTestEmailStatus NOTIFY testEmailStatusChanged)

public:
    explicit cEmailNotificationBackend(cPageContext &Context);

    // A further setting needs a line here and a field of the same name in sValues, or the macro's
    // code doesn't compile.
    EMAIL_SETTING(QString, smtpAddressString)
    EMAIL_SETTING(int, smtpPort)
    EMAIL_SETTING(int, connectionType)
    EMAIL_SETTING(QString, loginName)
    EMAIL_SETTING(QString, password)
    EMAIL_SETTING(QString, senderEmail)
    EMAIL_SETTING(QString, senderName)
    EMAIL_SETTING(int, authType)
    EMAIL_SETTING(int, loggingLevel)
    EMAIL_SETTING(QString, receiverEmail)
    EMAIL_SETTING(QString, receiverName)

    Q_INVOKABLE bool settingsChanged() const { return mWorking != mOfUnit; }
    Q_INVOKABLE void revertSettings() { Show(mOfUnit); }
    Q_INVOKABLE void applyUnitSettings();
    /// With the working copy, applied or not.
    Q_INVOKABLE void sendTestEmail();

signals:
    void testEmailStatusChanged();

private:
    static constexpr int MAX_LENGTH = 127;

    /// Named as the properties.
    struct sValues {
        QString smtpAddressString;
        int smtpPort = 465;
        int connectionType = cEmailConnectionProfile::eSSL;
        QString loginName;
        QString password;
        QString senderEmail;
        QString senderName;
        int authType = cEmailConnectionProfile::eAuthPlain;
        int loggingLevel = sEmailSettings::eNone;
        QString receiverEmail;
        QString receiverName;

        // Compares field by field, so settingsChanged() takes a new field into account without
        // further code.
        bool operator==(const sValues &) const = default;
    };

    void Take(const sEmailSettings &Settings);
    void Show(const sValues &Values);
    void AccountChanged();
    void PasswordChanged();
    sEmailSettings WorkingSettings() const;
    void SetTestEmailStatus(const QString &Status);

    sValues mWorking;
    // What settingsChanged() compares with and revertSettings() goes back to. It starts with the
    // same defaults as the working copy, so the two are equal at first.
    sValues mOfUnit;
    QString mTestEmailStatus;
    cUnitMirror mMirror;
};

#undef EMAIL_SETTING
