#pragma once

#include "zunet/controls/AudioDriver.h"

#include <QObject>

/// What QML sees of the net object of a driver.
class cQtDriver : public QObject {
    Q_OBJECT
    /// Empty without a net object. The first name makes it, a second one is refused.
    Q_PROPERTY(QString netObjectName READ netObjectName WRITE setNetObjectName NOTIFY netObjectNameChanged)

public:
    using QObject::QObject;
    virtual QString netObjectName() const = 0;
    virtual void setNetObjectName(const QString &Name) = 0;

signals:
    void netObjectNameChanged();
};

/// The base of the drivers that tie QML to a parameter of the unit: tDriver with its net object, a tObject, as one
/// QObject. Signals that a message causes come from the syscall thread; QML and automatic connections take them on the
/// GUI thread, where everything else belongs.
///
/// Constructors end with setNetObjectName, and destructors begin with DestroyDriver: a message must not meet half a
/// driver.
template <class tDriver, class tObject>
class cNetObjectHolder : public cQtDriver, public tDriver {
public:
    QString netObjectName() const final { return QString::fromStdString(this->GetObjectName()); }

    void setNetObjectName(const QString &Name) final
    {
        if (this->template CreateAudioObject<tObject>(Name.toStdString(), *this))
            emit netObjectNameChanged();
    }

    /// The unit's side of the driver ends, while QML may still hold this side and its value. A new name may follow.
    void DestroyDriver() { this->DestroyAudioObject(); }

protected:
    template <class... tArguments>
    explicit cNetObjectHolder(QObject *Parent, const tArguments &...Arguments)
        : cQtDriver(Parent), tDriver(Arguments...)
    {
    }

    /// The user has changed the value. For net objects that two people can change.
    void Edited()
    {
        if (auto *Object = this->template AudioObject<tObject>())
            Object->Edited();
    }
};
