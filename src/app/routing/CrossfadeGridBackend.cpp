/*
 * Shows crossfade times as text and keeps a selection of cells whose times are set together. The
 * selection is held by channel numbers, so it outlasts a rebuild of the grid. A new time goes to
 * its driver, whose signal, connected in Time, leads back to Changed and the new text.
 */
#include "CrossfadeGridBackend.h"

#include "app/context/GridHeaders.h"

namespace {

constexpr int TICKS_PER_SECOND = 50;
constexpr int LONGEST_SECONDS = 20;

} // namespace

cParamHubCCDriver *CrossfadeDriver(cParamHub &Hub, sWordParameter FadeTime)
{
    // The longest time is 20 * 50 = 1000 ticks.
    FadeTime.mMax = LONGEST_SECONDS * TICKS_PER_SECOND;
    return Hub.Driver(FadeTime);
}

QString CrossfadeText(const cParamHubCCDriver &Time)
{
    return Time.valueUWORD() == 0 ? "" : QString::number(double(Time.valueUWORD()) / TICKS_PER_SECOND, 'f', 1) + 's';
}

QVector<sGridHeader> cCrossfadeGridBackend::Columns()
{
    return ChannelColumns(mContext.mChannels.mZones);
}

cParamHubCCDriver &cCrossfadeGridBackend::Time(int From, int To)
{
    cParamHubCCDriver *Driver = CrossfadeDriver(mSends.mHub, mSends.mParameters.mFadeTime[From][To]);
    // Look comes here at each rebuild, which without this set would add another connection every
    // time.
    if (!mFollowed.contains(Driver)) {
        mFollowed.insert(Driver);
        connect(Driver, &cParamHubDriver::valueChanged, this, [=, this] { Changed(From, To); });
    }
    return *Driver;
}

sMatrixCell cCrossfadeGridBackend::Look(int From, int To)
{
    return {.mActive = mSelected.contains({From, To}), .mText = CrossfadeText(Time(From, To))};
}

void cCrossfadeGridBackend::Set(int From, int To, bool On)
{
    if (On)
        mSelected.insert({From, To});
    else
        mSelected.remove({From, To});
    Changed(From, To);
    emit selectionChanged();
}

void cCrossfadeGridBackend::setCrossfades(int NewValue)
{
    for (const auto &[From, To] : std::as_const(mSelected)) {
        // A selected crosspoint may have gone out of use since.
        if (mSends.IsInUse(From, To))
            Time(From, To).setValueUWORD(NewValue);
    }
}

void cCrossfadeGridBackend::selectAll()
{
    for (int From = 0; From < mSends.NumberOfSenders(); ++From) {
        for (const cKnownChannel &Zone : mContext.mChannels.mZones) {
            if (mSends.IsInUse(From, Zone.Number()))
                Set(From, Zone.Number(), true);
        }
    }
}

void cCrossfadeGridBackend::deselectAll()
{
    // values() makes a copy, needed because Set removes from mSelected during the loop.
    for (const auto &[From, To] : mSelected.values())
        Set(From, To, false);
}
