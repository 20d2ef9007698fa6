/*
 * Holds one raw word that both QML and the unit change. SetValue and SetNetworkValue go through
 * Edit, which also reports an edit to the net object; values from the unit take
 * WriteControllerValue, which does not. Either way the value signals follow only when the stored
 * word has changed.
 */
#include "QtSignalSlotContinuousControllerDriver.h"

#include <cmath>
#include <optional>

cQtSignalSlotContinuousControllerDriver::cQtSignalSlotContinuousControllerDriver(const QString &Name,
                                                                                 const sControllerRange &Range,
                                                                                 QObject *Parent)
    : cNetObjectHolder(Parent, std::string(), Range), mRawValue(Range.mMinimum)
{
    setNetObjectName(Name);
}

void cQtSignalSlotContinuousControllerDriver::SetValue(float Position)
{
    // NaN has no place in the range, so it leaves the value as it was.
    if (!std::isnan(Position))
        Edit(Range().GetUWORDForFloat(Position));
}

void cQtSignalSlotContinuousControllerDriver::SetNetworkValue(int Value)
{
    Edit(Range().EncodeLevelTypeValue(Range().ClampValue(Value)));
}

void cQtSignalSlotContinuousControllerDriver::Edit(UWORD Value)
{
    {
        // The net object reads the value back after writing one: what the user sets in between would never be sent.
        std::optional<cPollLock> Lock;
        if (HasAudioObject())
            Lock.emplace();
        if (mRawValue.exchange(Value) == Value)
            return;
        Edited();
    }
    // Outside the block, so that slots called directly run without the poll lock.
    AnnounceValue();
}

void cQtSignalSlotContinuousControllerDriver::WriteControllerValue(UWORD Value)
{
    // A range message writes the value "off" as the minimum.
    const UWORD Raw = Range().EncodeLevelTypeValue(Value);
    if (mRawValue.exchange(Raw) != Raw)
        AnnounceValue();
}

void cQtSignalSlotContinuousControllerDriver::WriteControllerRange(UWORD Minimum, UWORD Maximum, bool LevelType)
{
    cContinuousControllerWithDeltaDriver::WriteControllerRange(Minimum, Maximum, LevelType);
    emit rangeChanged();
    // The stored word may stay the same while its position from 0 to 1 moves with the range.
    emit ValuePropertyChanged();
}

void cQtSignalSlotContinuousControllerDriver::AnnounceValue()
{
    // The argument type picks the signal: int carries the raw word, float the position.
    emit ValueChanged(GetNetworkValue());
    emit ValueChanged(GetValue());
    emit ValuePropertyChanged();
}
