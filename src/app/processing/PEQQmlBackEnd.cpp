/*
 * Keeps a response graph in step with its driver and its bands. Settings flow from the driver into
 * the bands through TakeFromDriver, and edits by hand flow back through the Band...Changed slots.
 * Drawing is separate: changes of the scale and outdated bands only start a timer, and Update then
 * computes the grid, the bands and their sum, in that order.
 */
#include "PEQQmlBackEnd.h"

#include "base/Convert.h"
#include "base/Trace.h"

#include <numbers>

namespace {
constexpr int TICK_MILLISECONDS = 20;
constexpr int SMALLEST_SIZE = 2;
} // namespace

cPEQQmlBackEnd2::cPEQQmlBackEnd2(QObject *Parent) : QObject(Parent)
{
    // Fires once for each start, so an idle graph has no timer running. The first start, below,
    // draws the grid, since mScaleChanged is true from the beginning.
    mTimer.setSingleShot(true);
    mTimer.setInterval(TICK_MILLISECONDS);
    connect(&mTimer, &QTimer::timeout, this, &cPEQQmlBackEnd2::Update);
    Schedule();
}

cPEQQmlBackEnd2::~cPEQQmlBackEnd2()
{
    // The labels have no parent and belong to the graph. The bands belong to the page and are left
    // alone.
    qDeleteAll(mLabels);
}

void cPEQQmlBackEnd2::Schedule()
{
    // A running timer is not started again, or changes that come faster than the interval would
    // put off the drawing for as long as they last.
    if (!mTimer.isActive())
        mTimer.start();
}

void cPEQQmlBackEnd2::SetSize(int &Size, double NewSize)
{
    // Smaller sizes leave the old one in place, which also keeps zero out of the divisions in
    // cGraphScale. Fractions are cut off: 649.8 becomes 649.
    if (NewSize >= SMALLEST_SIZE)
        ChangeScale(Size, int(NewSize));
}

void cPEQQmlBackEnd2::ScaleChanged()
{
    mScaleChanged = true;
    Schedule();
    emit scaleChanged();
}

QQmlListProperty<cPEQQmlBandBase2> cPEQQmlBackEnd2::bandList()
{
    using tList = QQmlListProperty<cPEQQmlBandBase2>;
    const auto Graph = [](tList *List) { return static_cast<cPEQQmlBackEnd2 *>(List->object); };
    // The list property takes plain functions, so the lambdas below can't capture anything. A
    // static variable is within their reach without that.
    static const auto GraphOf = Graph;
    return {this,
            nullptr,
            [](tList *List, cPEQQmlBandBase2 *Band) { GraphOf(List)->Append(Band); },
            [](tList *List) { return GraphOf(List)->mBands.size(); },
            [](tList *List, int Index) { return GraphOf(List)->mBands.value(Index); },
            nullptr};
}

void cPEQQmlBackEnd2::Append(cPEQQmlBandBase2 *Band)
{
    const int Index = mBands.size();
    mBands.append(Band);
    // The page can destroy a band at any time, and Update must not meet its pointer afterwards.
    connect(Band, &QObject::destroyed, this, [=, this] { mBands.removeAll(Band); });
    connect(Band, &cPEQQmlBandBase2::Outdated, this, &cPEQQmlBackEnd2::Schedule);
    connect(Band, &cPEQQmlBandBase2::FreqChanged, this, [=, this] { BandFreqChanged(Index); });
    connect(Band, &cPEQQmlBandBase2::GainChanged, this, [=, this] { BandGainChanged(Index); });
    connect(Band, &cPEQQmlBandBase2::QualityFactorChanged, this, [=, this] { BandQualityFactorChanged(Index); });
    // The band gets pointers to members of this graph, so later changes of the scale need no new
    // pointers.
    Band->SetGraph(Index, &mScale, &mAngularFrequencies);
    TakeFromDriver(Index);
    emit bandListChanged();
}

const cPEQQmlBandBase2 *cPEQQmlBackEnd2::BandForDriver(int Index) const
{
    const cPEQQmlBandBase2 *Band = mBands.value(Index);
    if (!Band)
        ERR_TRACE("Band index out of range");
    // mDriver turns null by itself when the driver is destroyed, and the slots then do nothing.
    return mDriver ? Band : nullptr;
}

void cPEQQmlBackEnd2::BandFreqChanged(int Index)
{
    if (const auto *Band = BandForDriver(Index))
        mDriver->SetBandFreq(Index, Band->GetSettings().mFrequency);
}

void cPEQQmlBackEnd2::BandGainChanged(int Index)
{
    if (const auto *Band = BandForDriver(Index))
        mDriver->SetBandGain(Index, Band->GetSettings().mGain);
}

void cPEQQmlBackEnd2::BandQualityFactorChanged(int Index)
{
    if (const auto *Band = BandForDriver(Index))
        mDriver->SetBandQualityFactor(Index, Band->GetSettings().mQualityFactor);
    // A notch has fewer widths than the fingers reach.
    TakeFromDriver(Index);
}

void cPEQQmlBackEnd2::BandFreqRangeChanged(int Index)
{
    if (const auto *Band = BandForDriver(Index))
        mDriver->SetBandFreqRange(Index, Band->GetLowestFrequency(), Band->GetHighestFrequency());
}

void cPEQQmlBackEnd2::BandTypeChanged(int Index)
{
    if (const auto *Band = BandForDriver(Index))
        mDriver->SetBandType(Index, Band->GetSettings().mType);
}

void cPEQQmlBackEnd2::setDriver(cPEQDriverInterface *Driver)
{
    if (Driver == mDriver)
        return;
    // Cuts every connection from the old driver to this graph, so that its later changes don't
    // reach the bands.
    if (mDriver)
        mDriver->disconnect(this);
    mDriver = Driver;
    if (Driver) {
        connect(Driver, &cPEQDriverInterface::BandChanged, this, &cPEQQmlBackEnd2::TakeFromDriver);
        connect(Driver, &cPEQDriverInterface::FullyBypassedChanged, this, &cPEQQmlBackEnd2::SetFullyBypassed);
        // The guarded pointer is already null when this signal comes, so whoever reads the driver
        // property then gets null.
        connect(Driver, &QObject::destroyed, this, &cPEQQmlBackEnd2::driverChanged);
        // Bands that were added before the driver catch up here; those added later do so in
        // Append.
        for (uint Band = 0; Band < uint(mBands.size()); ++Band)
            TakeFromDriver(Band);
        SetFullyBypassed(Driver->IsFullyBypassed());
    }
    emit driverChanged();
}

void cPEQQmlBackEnd2::TakeFromDriver(uint Band)
{
    // A filter can have more bands than its graph shows.
    if (!mDriver || Band >= uint(mBands.size()))
        return;
    mBands[int(Band)]->SetFrequencyRange(mDriver->GetFreqMin(Band), mDriver->GetFreqMax(Band));
    mBands[int(Band)]->SetSettings({mDriver->GetFreq(Band), mDriver->GetQualityFactor(Band), mDriver->GetGain(Band),
                                    mDriver->GetType(Band), mDriver->IsBypassed(Band)});
}

void cPEQQmlBackEnd2::SetFullyBypassed(bool Bypassed)
{
    if (std::exchange(mFullyBypassed, Bypassed) != Bypassed)
        emit fullyBypassedChanged();
}

void cPEQQmlBackEnd2::setPinchDelta(double Millimetres)
{
    for (cPEQQmlBandBase2 *Band : mBands) {
        if (Band->IsSelected())
            Band->setPinchDelta(Millimetres);
    }
}

void cPEQQmlBackEnd2::Update()
{
    bool Changed = mScaleChanged;
    // The grid comes first because the bands compute their curves from its scale and angular
    // frequencies.
    if (std::exchange(mScaleChanged, false))
        UpdateGrid();
    for (cPEQQmlBandBase2 *Band : mBands)
        Changed |= Band->Update();
    if (Changed)
        UpdateCombined();
}

void cPEQQmlBackEnd2::UpdateGrid()
{
    mAngularFrequencies.clear();
    // Both edges count, so a width of 649 gives 650 entries. UpdateCombined runs over the same
    // range.
    for (int X = 0; X <= mScale.mWidth; ++X)
        mAngularFrequencies.push_back(2 * std::numbers::pi * UWORDToFreq(mScale.FrequencyAt(X)));
    // The pointers are those from Append, but what they point to has changed.
    for (int Band = 0; Band < mBands.size(); ++Band)
        mBands[Band]->SetGraph(Band, &mScale, &mAngularFrequencies);

    const cGraphScale::sGrid Grid = mScale.BuildGrid();
    mMinorLines.setPainterPath(Grid.mMinor);
    mMajorLines.setPainterPath(Grid.mMajor);
    // The old labels are deleted only after the signal, when the page has had the chance to take
    // the new list.
    const QList<QObject *> OldLabels = std::exchange(mLabels, {});
    for (const cGraphScale::sLabel &Label : Grid.mLabels)
        mLabels.append(new cPEQScaleText(Label));
    emit scaleTextListChanged();
    qDeleteAll(OldLabels);
}

void cPEQQmlBackEnd2::UpdateCombined()
{
    QVector<QPointF> Points;
    for (int X = 0; X <= mScale.mWidth; ++X) {
        // Responses are in dB, so filters in a row simply add up: +6 and -2 give +4. Without a
        // band in the sum the curve is a level line at 0 dB.
        double Sum = 0;
        for (const cPEQQmlBandBase2 *Band : mBands) {
            if (Band->IsInCombined())
                Sum += Band->GetResponse()[std::size_t(X)];
        }
        Points.append({double(X), mScale.YOf(Sum)});
    }
    // X grows with each point, as SimplifyCurve needs to judge neighbours along the curve. A level
    // sum shrinks from a point for each pixel to just its two ends.
    Points = SimplifyCurve(Points);
    mCombinedPathLine.setPainterPath(LinePath(Points));
    // The area is closed along the 0 dB line, so boosts fill upwards from it and cuts downwards.
    mCombinedPath.setPainterPath(AreaPath(Points, mScale.YOf(0), mScale.mWidth));
}
