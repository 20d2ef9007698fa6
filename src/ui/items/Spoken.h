#pragma once

#include <QObject>
#include <qqml.h>

/// What a screen reader hears of a control or a text field where Qt holds back or overwrites what `Accessible` says: it
/// tells every control's own role and state, and of a password not even the name.
class cSpoken : public QObject {
    Q_OBJECT
    /// One of Accessible's.
    Q_PROPERTY(int role MEMBER mRole)
    Q_PROPERTY(QString name MEMBER mName)
    /// Makes it something that can be on or off.
    Q_PROPERTY(bool checked READ checked WRITE SetChecked)

public:
    using QObject::QObject;

    static cSpoken *qmlAttachedProperties(QObject *Control) { return new cSpoken(Control); }
    /// For all controls and lists that are made from now on.
    static void TellReaders();

    bool checked() const { return mIsChecked; }

private:
    friend class cSpokenControl;

    void SetChecked(bool IsChecked);

    int mRole = 0;
    QString mName;
    bool mIsCheckable = false;
    bool mIsChecked = false;
};

QML_DECLARE_TYPEINFO(cSpoken, QML_HAS_ATTACHED_PROPERTIES)
