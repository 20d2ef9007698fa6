#pragma once

#include "widgets/drivers/SwitchWidgetDriver.h"
#include "widgets/external/DeltaLaw.h"

/// A one-byte parameter that is chosen among listed values. What the user sets goes out with the next tick.
class cQtSignalSlotListBoxDriver : public tSwitchObjectHolder {
    Q_OBJECT

public:
    /// Starts with the first value.
    cQtSignalSlotListBoxDriver(const QString &Name, const QList<UBYTE> &Values, QObject *Parent = nullptr);
    ~cQtSignalSlotListBoxDriver() override { DestroyDriver(); }

    void AddValue(UBYTE Value);
    void ClearValues();

    UBYTE GetValue() const { return mValue; }
    /// Ignores a value that is not listed.
    void SetValue(UBYTE Value);
    /// The first one that has the value, or -1.
    int GetCurrentIndex() const { return mValues.indexOf(GetValue()); }
    /// An index outside the list stands for the value 0.
    void SetCurrentIndex(int Index);

    UBYTE ReadSwitch() override;
    void WriteSwitch(UBYTE Value) override;
    void WriteSwitchDelta(SWORD Delta) override;

signals:
    /// Once a second.
    void SwitchRead(int Value);
    void ValueChanged(int Value);
    void CurrentIndexChanged();

private:
    bool Edit(UBYTE Value);
    void Announce();

    /// Changed on the GUI thread, under the poll lock.
    QList<UBYTE> mValues;
    std::atomic<UBYTE> mValue;
    /// Under the poll lock.
    cListPosition mPosition;
    int mReads = 0;
};
