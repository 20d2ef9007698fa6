#pragma once

#include "NetObjectHolder.h"

#include "zunet/controls/SwitchObject.h"
#include "zunet/objects/CrossingEdits.h"

#include <atomic>

/// How the net object that a switch driver is built with looks at the value.
struct sSwitchScan {
    /// So many reads make one SwitchRead; 0 stands for 256.
    UBYTE mReadsPerSignal = 50;
    /// On every tick. Without that, what the user sets is not sent.
    bool mScan = true;
};

/// A one-byte parameter of the unit, for QML. What the user sets goes out with the next tick. The three classes below
/// differ in the properties and signals that they give it.
class cQtSwitchDriver : public cNetObjectHolder<cSwitchBaseDriver, cEditedObject<cSwitchObject>> {
    Q_OBJECT

public:
    bool GetValue() const { return UBYTEToBool(mValue); }
    int GetIntegerValue() const { return mValue; }

    UBYTE ReadSwitch() override;
    void WriteSwitch(UBYTE Value) override;

signals:
    /// Usually once a second.
    void SwitchRead(int Value);

protected:
    explicit cQtSwitchDriver(QObject *Parent) : cNetObjectHolder(Parent) { }
    /// Constructors end with it.
    void Start(const QString &Name, sSwitchScan Scan);

    /// Keeps the low byte. False when nothing has changed.
    bool Store(int Value);

    /// A value has come that is not the present one.
    virtual void ValueCame(UBYTE Value) = 0;

private:
    std::atomic<UBYTE> mValue = 0;
    UBYTE mReadsPerSignal = 0;
    UBYTE mReads = 0;
};

class cQtBooleanSwitchDriver : public cQtSwitchDriver {
    Q_OBJECT
    Q_PROPERTY(bool value READ GetValue WRITE setValue NOTIFY valueChanged)

public:
    explicit cQtBooleanSwitchDriver(const QString &Name = {}, QObject *Parent = nullptr, sSwitchScan Scan = {});
    ~cQtBooleanSwitchDriver() override { DestroyDriver(); }

public slots:
    void setValue(bool Value);

signals:
    void valueChanged(bool Value);
    void ValuePropertyChanged();

private:
    void ValueCame(UBYTE Value) override;
};

class cQtIntegerSwitchDriver : public cQtSwitchDriver {
    Q_OBJECT
    Q_PROPERTY(int integerValue READ GetIntegerValue WRITE SetValue NOTIFY ValueChanged)
    Q_PROPERTY(int value READ GetIntegerValue WRITE SetValue NOTIFY ValueChanged)

public:
    explicit cQtIntegerSwitchDriver(const QString &Name = {}, QObject *Parent = nullptr, sSwitchScan Scan = {});
    ~cQtIntegerSwitchDriver() override { DestroyDriver(); }

public slots:
    void SetValue(int Value);
    void setValue(int Value) { SetValue(Value); }

signals:
    void ValueChanged(int Value);

private:
    void ValueCame(UBYTE Value) override { emit ValueChanged(Value); }
};

/// The value as bool and as number.
class cQtSignalSlotSwitchDriver : public cQtSwitchDriver {
    Q_OBJECT
    Q_PROPERTY(bool value READ GetValue WRITE setValue NOTIFY ValuePropertyChanged)
    Q_PROPERTY(int integerValue READ GetIntegerValue WRITE SetValue NOTIFY IntegerValuePropertyChanged)

public:
    explicit cQtSignalSlotSwitchDriver(const QString &Name = {}, QObject *Parent = nullptr, sSwitchScan Scan = {});
    ~cQtSignalSlotSwitchDriver() override { DestroyDriver(); }

public slots:
    void SetValue(int Value);
    void setValue(bool Value) { SetValue(Value); }

signals:
    /// Comes only for values from the unit.
    void ValueChanged(int Value);
    void ValueChanged(bool Value);
    void ValuePropertyChanged();
    void IntegerValuePropertyChanged();

private:
    void ValueCame(UBYTE Value) override;
    void AnnounceProperties();
};
