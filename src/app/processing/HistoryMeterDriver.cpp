/*
 * Records what a meter says while somebody watches it. Listen starts afresh whenever the watching
 * changes, or the block is relinked while watched; the mirror then hands each reading to Take,
 * which stores it, redraws the area and reports a new bar value. Readings lie between mBottom and
 * 0, so mBottom has to be negative for the divisions in value and Draw.
 */
#include "HistoryMeterDriver.h"

#include "base/FormatText.h"

#include <algorithm>

cHistoryMeterDriver::cHistoryMeterDriver(cPageContext &Context, const cBlockHub &Block,
                                         const nMetering::tMeters &Meters, bool OfRightHalf)
    : mContext(Context), mBlock(Block), mMeters(Meters), mOfRightHalf(OfRightHalf), mBottom(GainOf(Meters[0].mBottom))
{
    connect(&Block, &cBlockHub::Relinked, this, [this] {
        if (IsWatched())
            Listen();
    });
}

void cHistoryMeterDriver::Listen()
{
    // The old meter's mirror and readings go first, so that the history never mixes two meters.
    mMirror.reset();
    mReadings = {};
    if (const auto Meter = mBlock.FindMeter(mMeters, mOfRightHalf); Meter && IsWatched()) {
        // While ways move, two of them can have the same meter for a moment.
        static unsigned Serial = 0;
        // The counter is shared by all history meters and gives each mirror a name of its own.
        mMirror = std::make_unique<cUnitMirror>(FormatText("SM History Meter %u", ++Serial),
                                                mContext.mMeteringRepeater.GetName(), nMetering::OBJECT.mParameters);
        // The callback uses this object. mMirror is its last member and so is destroyed first,
        // while the readings and the path still exist.
        mMirror->Follow(
            *Meter, [this](GAIN Reading) { Take(Reading); }, cUnitMirror::eNotice);
    }
    Draw();
    emit valueChanged();
}

double cHistoryMeterDriver::value() const
{
    // Without a reading a meter shows nothing. For a gain reduction that is 0 dB.
    if (mReadings.empty())
        return mMeters[0].mBottom == nMetering::REDUCTION_BOTTOM ? 1 : 0;
    // The bar is full at 0 and empty at mBottom: with a bottom of -40, a reading of -10 gives
    // 0.75.
    return 1 - double(mReadings.back()) / mBottom;
}

void cHistoryMeterDriver::Take(GAIN Reading)
{
    const double Before = value();
    if (mReadings.size() == READINGS)
        mReadings.erase(mReadings.begin());
    mReadings.push_back(GAIN(std::clamp<int>(Reading, mBottom, 0)));
    // Even a repeated reading moves the area to the left, so this doesn't wait for a new value.
    if (!mSize.isEmpty())
        Draw();
    if (value() != Before)
        emit valueChanged();
}

void cHistoryMeterDriver::Resize(QSizeF Size)
{
    if (std::exchange(mSize, Size) == Size)
        return;
    Draw();
    emit sizeChanged();
}

void cHistoryMeterDriver::Draw()
{
    // While nothing is reduced the path stays the same, and nothing is drawn again.
    if (mSize.isEmpty() || std::ranges::all_of(mReadings, [](GAIN Reading) { return Reading == 0; })) {
        mPath.setPainterPath({});
        return;
    }
    const int Count = int(mReadings.size());
    // The history is flush with the right edge and grows to the left. At a width of 500, 100
    // readings start at 400 and the newest stands at 499.
    const auto XOf = [&](int Reading) { return width() - (Count - Reading) * width() / READINGS; };
    const auto YOf = [&](int Reading) { return mReadings[Reading] * height() / mBottom; };

    QPainterPath Path({XOf(0), 0});
    for (int Reading = 0; Reading < Count; ++Reading) {
        // The middle one of three equal readings lies on a level line and adds nothing to the
        // shape.
        const bool IsBetweenEquals =
            Reading > 0 && Reading + 1 < Count && YOf(Reading - 1) == YOf(Reading) && YOf(Reading + 1) == YOf(Reading);
        if (!IsBetweenEquals)
            Path.lineTo(XOf(Reading), YOf(Reading));
    }
    // The newest reading stands one step short of the right edge, so its level is drawn on up to
    // there.
    Path.lineTo(width(), YOf(Count - 1));
    Path.lineTo(width(), 0);
    Path.closeSubpath();
    mPath.setPainterPath(Path);
}
