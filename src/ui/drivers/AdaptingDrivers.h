#pragma once

#include "ui/QObjectCppOwned.h"

/// Let the controls of a page edit a value that another object has. Derived classes read and write it, and emit the
/// change signal when the value changes by itself.

class cAdaptingCCDriver : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int networkValue READ networkValue WRITE WriteValue NOTIFY networkValueChanged)
    Q_PROPERTY(int valueUWORD READ networkValue WRITE WriteValue NOTIFY networkValueChanged)
    Q_PROPERTY(int min MEMBER mMin CONSTANT)
    Q_PROPERTY(int max MEMBER mMax CONSTANT)
    /// 0 is off.
    Q_PROPERTY(bool zeroAtMin MEMBER mZeroAtMin CONSTANT)

public:
    virtual int networkValue() const = 0;
    virtual void setNetworkValue(int Value) = 0;

signals:
    void networkValueChanged();

protected:
    cAdaptingCCDriver(int Min, int Max, bool ZeroAtMin, QObject *Parent)
        : cQObjectCppOwned(Parent), mMin(Min), mMax(Max), mZeroAtMin(ZeroAtMin)
    {
    }

private:
    void WriteValue(int Value)
    {
        setNetworkValue(Value);
        emit networkValueChanged();
    }

    const int mMin;
    const int mMax;
    const bool mZeroAtMin;
};

class cAdaptingBoolDriver : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(bool value READ value WRITE WriteValue NOTIFY valueChanged)

public:
    virtual bool value() const = 0;
    virtual void setValue(bool Value) = 0;

signals:
    void valueChanged();

protected:
    using cQObjectCppOwned::cQObjectCppOwned;

private:
    void WriteValue(bool Value)
    {
        setValue(Value);
        emit valueChanged();
    }
};
