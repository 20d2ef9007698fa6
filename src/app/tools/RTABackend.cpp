/*
 * Turns analyser levels into what the page draws. While the combined meter is watched, a unit
 * mirror hands its messages to Show, which passes the levels to the bands and then announces the
 * loudest; each band scales its level between its two ends.
 */
#include "RTABackend.h"

#include "app/context/PageContext.h"

cRTABand::cRTABand(QObject *Parent) : QObject(Parent)
{
    connect(this, &cRTABand::bottomOfMeterChanged, this, &cRTABand::valueChanged);
    connect(this, &cRTABand::topOfMeterChanged, this, &cRTABand::valueChanged);
}

float cRTABand::value() const
{
    // With bottom -100 and top 0, a level of -25 gives 75 / 100 = 0.75, and one of 10 is held at
    // 1. The test keeps out a division by zero and a reversed range, which std::clamp does not
    // allow.
    return mTop > mBottom ? float(std::clamp(mLevel, mBottom, mTop) - mBottom) / float(mTop - mBottom) : 0;
}

void cRTABand::NewMeterValueLog(GAIN Level)
{
    if (std::exchange(mLevel, Level) != Level)
        emit valueChanged();
}

cRTACombined::cRTACombined(cPageContext &Context) : mContext(Context)
{
    for (int Band = 0; Band < nMetering::ANALYSER_BANDS; ++Band)
        mBands.append(new cRTABand(this));
}

void cRTACombined::WatchedChanged()
{
    using tLevels = std::array<GAIN, nMetering::ANALYSER_BANDS>;
    // The old mirror goes first, so that when unwatched none is left to overwrite the silence.
    mMirror.reset();
    if (!IsWatched()) {
        tLevels Silence;
        Silence.fill(GAIN_OFF);
        return Show(Silence, 0);
    }
    mMirror.emplace("SM RTA Meter Combined", mContext.mMeteringRepeater.GetName(), nMetering::OBJECT.mParameters);
    const auto Take = [this](const cZuNetMessage &Message) {
        GAIN Levels[nMetering::ANALYSER_BANDS] = {};
        UBYTE Loudest = 0;
        // A message without these values leaves the last levels standing.
        if (Message.GetValues(Levels, Loudest))
            Show(Levels, Loudest);
    };
    mMirror->Follow(nMetering::ANALYSER, Take, cUnitMirror::eNotice);
}

void cRTACombined::Show(std::span<const GAIN> Levels, int Loudest)
{
    // Bands come first, so that whoever hears integerValueChanged finds the levels of the same
    // message.
    for (int Band = 0; Band < nMetering::ANALYSER_BANDS; ++Band)
        mBands.itemAt(Band)->NewMeterValueLog(Levels[std::size_t(Band)]);
    if (std::exchange(mLoudest, Loudest) != Loudest)
        emit integerValueChanged();
}

cRTABackend::cRTABackend(cPageContext &Context)
    : cHubBackend("SM Monitor Hub", Context.Path(nMonitor::OBJECT.mName), nMonitor::OBJECT.mParameters),
      mContext(Context)
{
    Context.mShown.rtaBackend = this;
}

QStringList cRTABackend::bandLabels()
{
    // The k stands at the decimal point: 1k25 is 1250 Hz.
    return {"20",   "25",  "31.5", "40",  "50",  "63",  "80",   "100",  "125", "160", "200",
            "250",  "315", "400",  "500", "630", "800", "1k",   "1k25", "1k6", "2k",  "2k5",
            "3k15", "4k",  "5k",   "6k3", "8k",  "10k", "12k5", "16k",  "20k"};
}

cRTACombined *cRTABackend::peakBandDriver()
{
    // Later calls return the same object, as properties declared CONSTANT require.
    if (!mCombined)
        mCombined.emplace(mContext);
    return &*mCombined;
}

QList<QObject *> cRTABackend::Meters(const nMetering::tMeters &Bands) const
{
    QList<QObject *> Drivers;
    for (int Band = 0; Band < Bands.mCount; ++Band)
        Drivers.append(mContext.mMeters.Driver(Bands[Band]));
    return Drivers;
}
