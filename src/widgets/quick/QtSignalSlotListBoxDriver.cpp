/*
 * Holds a value that can change from two sides. The user's changes pass through Edit, which
 * reports them with Edited, while WriteSwitch and WriteSwitchDelta store what comes in and only
 * announce it. Edits and writes also bring mPosition to the current entry, so that relative steps
 * start from there.
 */
#include "QtSignalSlotListBoxDriver.h"

cQtSignalSlotListBoxDriver::cQtSignalSlotListBoxDriver(const QString &Name, const QList<UBYTE> &Values, QObject *Parent)
    : cNetObjectHolder(Parent), mValues(Values), mValue(Values.value(0))
{
    setNetObjectName(Name);
}

void cQtSignalSlotListBoxDriver::AddValue(UBYTE Value)
{
    const cPollLock Lock;
    mValues.append(Value);
    // The current value may be listed only now, which turns its index from -1 into a row.
    mPosition.SetIndex(GetCurrentIndex());
}

void cQtSignalSlotListBoxDriver::ClearValues()
{
    const cPollLock Lock;
    mValues.clear();
}

void cQtSignalSlotListBoxDriver::SetValue(UBYTE Value)
{
    if (mValues.contains(Value) && Edit(Value))
        emit ValueChanged(Value);
}

void cQtSignalSlotListBoxDriver::SetCurrentIndex(int Index)
{
    if (Edit(mValues.value(Index)))
        emit CurrentIndexChanged();
}

bool cQtSignalSlotListBoxDriver::Edit(UBYTE Value)
{
    // The lock ends with this method, so the callers emit their signals without holding it.
    const cPollLock Lock;
    if (mValue.exchange(Value) == Value)
        return false;
    mPosition.SetIndex(GetCurrentIndex());
    Edited();
    return true;
}

UBYTE cQtSignalSlotListBoxDriver::ReadSwitch()
{
    constexpr int READS_PER_SECOND = 50;
    // Counts from 0 to 49 and emits on the return to 0, so on one call in 50.
    mReads = (mReads + 1) % READS_PER_SECOND;
    if (mReads == 0)
        emit SwitchRead(mValue);
    return mValue;
}

void cQtSignalSlotListBoxDriver::WriteSwitch(UBYTE Value)
{
    mValue = Value;
    // A value that is not listed is taken all the same, and the index is then -1.
    mPosition.SetIndex(GetCurrentIndex());
    Announce();
}

void cQtSignalSlotListBoxDriver::WriteSwitchDelta(SWORD Delta)
{
    if (mValues.isEmpty())
        return;
    const UBYTE Value = mValues.at(mPosition.Move(mValues.size(), Delta));
    // Nothing is announced when the move ends on the same value.
    if (mValue.exchange(Value) != Value)
        Announce();
}

void cQtSignalSlotListBoxDriver::Announce()
{
    emit ValueChanged(mValue);
    emit CurrentIndexChanged();
}
