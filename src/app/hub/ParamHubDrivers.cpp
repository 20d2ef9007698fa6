/*
 * Holds the value of one parameter, with a class for each kind. Receive decodes the unit's bytes
 * and shows the result; where the layout is fixed, too few bytes make it return false and leave
 * the old value. What the user sets goes to the hub, which calls Pack to get the bytes. Continuous
 * drivers also translate between raw numbers and positions from 0 to 1, and meters ask the hub for
 * a link only while they are watched.
 */
#include "ParamHubDrivers.h"

#include "ParamHub.h"

#include "base/FormatText.h"
#include "model/protocol/Metering.h"

#include <algorithm>
#include <cmath>

namespace {

/// The value at the data's begin, if it is there.
template <class... tValues>
bool Read(cFieldReader &Data, tValues &...Values)
{
    (Data.Field(Values), ...);
    // The fields are read in the order of the arguments, so one check at the end covers them all.
    return Data.Complete();
}

} // namespace

// The hub is the parent and deletes its drivers with itself.
cParamHubDriver::cParamHubDriver(cParamHub &Hub, UWORD Id, const char *Type)
    : QObject(&Hub), mHub(Hub), mId(Id), mType(Type)
{
}

void cParamHubDriver::Send()
{
    mHub.Send(*this);
}

void cParamHubBoolDriver::CheckSettings(bool Inverted) const
{
    if (Inverted != mInverted)
        ERR_TRACE("Bool driver requested with different param");
}

bool cParamHubBoolDriver::Receive(cFieldReader Data)
{
    bool Value = false;
    if (!Read(Data, Value))
        return false;
    Show(mValue, Value != mInverted);
    return true;
}

bool cParamHubUBYTEDriver::Receive(cFieldReader Data)
{
    UBYTE Value = 0;
    if (!Read(Data, Value))
        return false;
    Show(mValue, Value);
    return true;
}

void cParamHubContinuousDriver::CheckSettings(const sParamRange &Range) const
{
    if (Range != mRange)
        ERR_TRACE("Requested %sDriver, one already exists for that param but with different range or zero behaviour",
                  GetType());
}

// In a range from 100 to 300, raw 150 gives 50 / 200 = 0.25. Raw 0 means the top if mZeroInfAtMax
// is set; otherwise it is clamped like any other. An empty range gives 0 rather than a division by
// zero.
float cParamHubContinuousDriver::value() const
{
    if (mRaw == 0 && mRange.mZeroInfAtMax)
        return 1.0F;
    if (range() <= 0)
        return 0.0F;
    return float(std::clamp(mRaw, min(), max()) - min()) / float(range());
}

void cParamHubContinuousDriver::setValue(float Position)
{
    // NaN would pass through the clamp, and rounding it gives no defined number.
    if (!std::isnan(Position))
        setNetworkValue(min() + int(std::lround(float(range()) * std::clamp(Position, 0.0F, 1.0F))));
}

// In a range from 100 to 300, 100 or less becomes 0 with mZeroAtMin and 100 without. 301 becomes 0
// with mZeroInfAtMax and 300 without, while 300 itself stays. Raw 0 is tested first, as it would
// otherwise count as below the minimum.
int cParamHubContinuousDriver::Limited(int Raw) const
{
    if (Raw == 0 && mRange.mZeroInfAtMax)
        return 0;
    if (Raw <= min())
        return mRange.mZeroAtMin ? 0 : min();
    if (Raw > max())
        return mRange.mZeroInfAtMax ? 0 : max();
    return Raw;
}

void cParamHubContinuousDriver::setNetworkValue(int Raw)
{
    const int Value = Limited(Raw);
    // Only faders can be off. The value may look the same while a recall still fades towards it; a hand that moves
    // there means now.
    if (Value == mRaw && mRange.mZeroAtMin)
        Send();
    else
        Edit(mRaw, Value);
}

void cParamHubContinuousDriver::setRange(int Min, int Max, bool ZeroAtMin)
{
    const sParamRange Range = {Min, Max, ZeroAtMin, mRange.mZeroInfAtMax};
    if (Range == mRange)
        return;
    mRange = Range;
    emit rangeChanged();
    // The raw value stays, but its position moves: 150 is at 0.25 in 100 to 300 and at 0.75 in 0
    // to 200.
    emit valueChanged();
}

bool cParamHubCCDriver::Receive(cFieldReader Data)
{
    UWORD Raw = 0;
    if (!Read(Data, Raw))
        return false;
    Show(mRaw, int(Raw));
    return true;
}

bool cParamHubSWORDDriver::Receive(cFieldReader Data)
{
    SWORD Raw = 0;
    if (!Read(Data, Raw))
        return false;
    Show(mRaw, int(Raw));
    return true;
}

cParamHubMeterDriver::cParamHubMeterDriver(cParamHub &Hub, UWORD Id, const sParamRange &Range)
    : cParamHubSWORDDriver(Hub, Id, Range)
{
    ShowNothing();
}

// A reduction meter, recognized by its lower limit, rests at the top of its range, other meters at
// the bottom.
void cParamHubMeterDriver::ShowNothing()
{
    Show(mRaw, min() == GainOf(nMetering::REDUCTION_BOTTOM) ? max() : min());
}

void cParamHubMeterDriver::WatchedChanged()
{
    // Who shows another page shows many of the same meters again: they go on.
    if (IsWatched())
        Listen();
    else
        QMetaObject::invokeMethod(this, &cParamHubMeterDriver::Listen, Qt::QueuedConnection);
}

void cParamHubMeterDriver::Listen()
{
    // If a meter is watched again before the queued call runs, mListens is still true, so both
    // calls return here and the link stays.
    if (std::exchange(mListens, IsWatched()) == IsWatched())
        return;
    if (mListens)
        ShowNothing();
    mHub.ListeningChanged(*this);
}

cParamHubMultiValDriver::cParamHubMultiValDriver(cParamHub &Hub, UWORD Id, bool Signed, int ItemSize, int Count)
    : cParamHubDriver(Hub, Id, TYPE), mSigned(Signed), mItemSize(ItemSize)
{
    std::fill_n(std::back_inserter(mValue), Count, 0);
}

// The count isn't compared: it only sets how many zeros stand there before the first value.
void cParamHubMultiValDriver::CheckSettings(bool Signed, int ItemSize, int) const
{
    if (Signed != mSigned)
        ERR_TRACE("Requested MultiVal driver for param %d but one exists with differing underlying sign", GetId());
    if (ItemSize != mItemSize)
        ERR_TRACE("Requested MultiVal driver for param %d but one exists with differing underlying item size", GetId());
}

bool cParamHubMultiValDriver::Receive(cFieldReader Data)
{
    QList<int> Value;
    // The data decides the length of the list: 5 bytes with items of 2 give two items, and the odd
    // byte is ignored.
    while (Data.BytesLeft() >= std::size_t(mItemSize)) {
        int Item = 0;
        if (mItemSize == 1)
            Data.FieldAs<UBYTE>(Item);
        else if (mSigned)
            Data.FieldAs<SWORD>(Item);
        else
            Data.FieldAs<UWORD>(Item);
        Value.append(Item);
    }
    Show(mValue, Value);
    return true;
}

void cParamHubMultiValDriver::Pack(cZuNetMessage &Message) const
{
    Message.SetLength(UWORD(mValue.size() * mItemSize));
    cFieldWriter Data(Message.mData.get(), Message.mLength);
    for (const int Item : mValue) {
        // Signed items need no case of their own: -1 goes out as 0xFFFF, the same 16 bits that
        // Receive reads back as -1.
        if (mItemSize == 1)
            Data.FieldAs<UBYTE>(Item);
        else
            Data.FieldAs<UWORD>(Item);
    }
}

QString TextOfUnit(const std::string &Bytes)
{
    return QString::fromStdString(AsUTF8(Bytes));
}

bool cParamHubStringDriver::Receive(cFieldReader Data)
{
    std::string Bytes;
    Data.TerminatedText(Bytes, Data.BytesLeft());
    if (!Data.Complete())
        return false;
    Show(mValue, TextOfUnit(Bytes));
    return true;
}

void cParamHubStringDriver::Pack(cZuNetMessage &Message) const
{
    // Going through a C string ends the text at its first null character. The length adds one byte
    // for the terminator, so "Vox" takes 4.
    const std::string Text = mValue.toLatin1().constData();
    Message.SetLength(UWORD(Text.size() + 1));
    Message.SetDataBufferString(Text.c_str(), 0);
}

bool cParamHubRangeDriver::Receive(cFieldReader Data)
{
    UWORD Min = 0;
    UWORD Max = 0;
    bool ZeroAtMin = false;
    if (!Read(Data, Min, Max, ZeroAtMin))
        return false;
    // Set before the signal, so that a slot that reads the members finds the range that the signal
    // carries.
    mMin = Min;
    mMax = Max;
    mZeroAtMin = ZeroAtMin;
    emit rangeChanged(Min, Max, ZeroAtMin);
    return true;
}
