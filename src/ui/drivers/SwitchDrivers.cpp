/*
 * Holds one byte that QML and the unit both change. Setters go through Store, which keeps the byte
 * and reports an edit; bytes from the unit come by WriteSwitch, which calls ValueCame without
 * reporting one. Each derived class turns a change into its own signals.
 */
#include "SwitchDrivers.h"

// The derived constructors call it, not the base: an incoming message can lead to ValueCame, which
// the base only declares.
void cQtSwitchDriver::Start(const QString &Name, sSwitchScan Scan)
{
    // Set before the net object exists, so that its first read already finds the right count.
    mReadsPerSignal = Scan.mReadsPerSignal;
    CreateAudioObject<cEditedObject<cSwitchObject>>(Name.toStdString(), *this, Scan.mScan);
}

UBYTE cQtSwitchDriver::ReadSwitch()
{
    const UBYTE Value = mValue;
    if (++mReads == mReadsPerSignal) {
        mReads = 0;
        emit SwitchRead(Value);
    }
    return Value;
}

void cQtSwitchDriver::WriteSwitch(UBYTE Value)
{
    if (mValue.exchange(Value) != Value)
        ValueCame(Value);
}

bool cQtSwitchDriver::Store(int Value)
{
    if (mValue.exchange(UBYTE(Value)) == Value)
        return false;
    Edited();
    return true;
}

cQtBooleanSwitchDriver::cQtBooleanSwitchDriver(const QString &Name, QObject *Parent, sSwitchScan Scan)
    : cQtSwitchDriver(Parent)
{
    Start(Name, Scan);
}

void cQtBooleanSwitchDriver::setValue(bool Value)
{
    if (Store(Value))
        ValueCame(Value);
}

void cQtBooleanSwitchDriver::ValueCame(UBYTE Value)
{
    emit valueChanged(Value != 0);
    emit ValuePropertyChanged();
}

cQtIntegerSwitchDriver::cQtIntegerSwitchDriver(const QString &Name, QObject *Parent, sSwitchScan Scan)
    : cQtSwitchDriver(Parent)
{
    Start(Name, Scan);
}

void cQtIntegerSwitchDriver::SetValue(int Value)
{
    if (Store(Value))
        emit ValueChanged(Value);
}

cQtSignalSlotSwitchDriver::cQtSignalSlotSwitchDriver(const QString &Name, QObject *Parent, sSwitchScan Scan)
    : cQtSwitchDriver(Parent)
{
    Start(Name, Scan);
}

void cQtSignalSlotSwitchDriver::SetValue(int Value)
{
    if (Store(Value))
        AnnounceProperties();
}

void cQtSignalSlotSwitchDriver::ValueCame(UBYTE Value)
{
    // A byte of 2 goes out as the number 2 and as true.
    emit ValueChanged(int(Value));
    emit ValueChanged(Value != 0);
    AnnounceProperties();
}

void cQtSignalSlotSwitchDriver::AnnounceProperties()
{
    emit ValuePropertyChanged();
    emit IntegerValuePropertyChanged();
}
