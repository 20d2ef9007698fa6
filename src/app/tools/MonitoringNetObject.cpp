/*
 * Chooses the point in the signal path that is monitored, and describes it in words and numbers.
 * mSource holds what is shown, and Show sets it: from the unit through the mirror, or at once from
 * Choose, which also passes the edit on. Inputs go by their own number, while zones and crossover
 * ways share the mix numbers, which SetMonitoringPoint works out and Place turns back. Changes of
 * the channels clear the choice, fit it to new pairs or renew its text.
 */
#include "MonitoringNetObject.h"

#include "app/context/PageContext.h"

using namespace nMonitor;

namespace {

// Each name falls back on the one before it: "Off" alone serves all three, and "Post Insert A"
// with "Post Insert" gives ways the second.
struct sPointName {
    const char *mOfInput;
    const char *mOfZone = mOfInput;
    const char *mOfWay = mOfZone;
};

/// By eMonitorSourcePoint.
constexpr sPointName POINTS[] = {
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Off")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Preamp")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Trim")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Gate")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Gate SC")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Insert A"),
     QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Insert")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post PEQ"), QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post PEQ"),
     QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Filter")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Comp")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Comp SC")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Insert B")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post GEQ/PEQ")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Delay")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post AMM")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Pre Fader"), QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Fader")},
    {QT_TRANSLATE_NOOP("cMonitoringNetObject", "Post Limiter")},
};
// This checks the count, not the order. monitoringPointInfo indexes the table by point, so a new
// point needs its row at its own number.
static_assert(std::size(POINTS) == MONITOR_LIMITER + 1);

} // namespace

cMonitoringNetObject::cMonitoringNetObject(cPageContext &Context)
    : mContext(Context), mMirror("SM Monitoring", Context.Path(OBJECT.mName), OBJECT.mParameters)
{
    // A source that is off may still hold channel numbers. The default one takes its place, so
    // that all sources that are off look the same here.
    mMirror.Follow(SOURCE, [this](const sSource &Source) { Show(Source.IsOn() ? Source : sSource()); });
    // Mix numbers depend on how zones are split into ways, so a choice made before may mean
    // something else now.
    connect(&Context.mConfiguration, &cSystemManagerMixerConfigurationDiscovery::ZonesTold, this, [this] {
        // The zones that are told while connecting are not new.
        if (mContext.mChannels.mInputs[0].IsCompleted())
            ClearMonitoringPoint();
    });
    connect(&Context.mChannels, &cChannelDirectory::InputsChanged, this, [this] {
        const int Input = Place().mChannel;
        // Sets the same point again to work out the pair anew. If inputs 4 and 5 become a pair
        // while 4 is monitored, 5 joins it; if 5 was monitored, the choice moves to 4. Choose
        // ignores it when nothing differs.
        if (mSource.IsOn() && mContext.mChannels.mInputs[0].IsCompleted() && Place().mKind == sPlace::INPUT)
            SetMonitoringPoint(sPlace::Input(Input - mContext.mChannels.mInputs[Input].IsRight()), mSource.mPoint);
    });
    connect(&Context.mChannels, &cChannelDirectory::NameOrColourChanged, this, [this](const cKnownChannel &Channel) {
        // The text holds the channel's name, so it has to be read again.
        if (mSource.IsOn() && &Channel == &mContext.mChannels.Of(Place()))
            emit monitorPointChangedSignal();
    });
}

void cMonitoringNetObject::SetMonitoringPoint(sPlace Place, int Point)
{
    if (Point == MONITOR_OFF)
        return ClearMonitoringPoint();
    const cKnownChannel &Channel = mContext.mChannels.Of(Place);
    const bool IsWay = Place.mKind == sPlace::WAY;
    // A point or place that doesn't exist is ignored, and the former choice stays.
    if (Point < 0 || Point > MONITOR_LIMITER || !Channel.Exists() ||
        (IsWay && (Place.mWay < 0 || Place.mWay >= Channel.Ways())))
        return;
    // The right half's ways follow all those of the left. In a paired 2-way zone whose first way
    // is mix 4, the second channel is 4 + 2 = 6. For inputs and whole zones the right half is the
    // next number, and without a pair both channels are the same.
    const int First = IsWay ? mContext.mConfiguration.GetMixNumberForXOver(Place.mChannel, Place.mWay) : Place.mChannel;
    const int ToRightHalf = IsWay ? Channel.Ways() : 1;
    Choose({.mPoint = eMonitorSourcePoint(Point),
            .mChannelType = Place.mKind != sPlace::INPUT,
            .mFirstChannel = UBYTE(First),
            .mSecondChannel = UBYTE(Channel.IsLeft() ? First + ToRightHalf : First)});
}

void cMonitoringNetObject::ClearAtOnce()
{
    // Doesn't go through Choose, which would send nothing if the source shown were already off.
    mMirror.Send(SOURCE, sSource());
    Show({});
}

void cMonitoringNetObject::Choose(const sSource &Source)
{
    // Without this, each change of the inputs would send the same source again.
    if (Source == mSource)
        return;
    mMirror.Edit(SOURCE, Source);
    // Pages show the choice without waiting for the unit to tell it back.
    Show(Source);
}

void cMonitoringNetObject::Show(const sSource &Source)
{
    mSource = Source;
    emit monitorPointChangedSignal();
}

sPlace cMonitoringNetObject::Place() const
{
    if (mSource.mChannelType == 0)
        return sPlace::Input(mSource.mFirstChannel);
    // The mix number is that of a way if the configuration knows it as one, which also fills in
    // its zone and way. Otherwise it is the zone's own number.
    sPlace Way = sPlace::Way(0, 0);
    return mContext.mConfiguration.isZoneXOverWay(mSource.mFirstChannel, &Way.mChannel, &Way.mWay)
               ? Way
               : sPlace::Zone(mSource.mFirstChannel);
}

QString cMonitoringNetObject::monitoringPointInfo() const
{
    // The table holds marked texts, which tr translates at the time of the call.
    const sPointName &Point = POINTS[mSource.mPoint];
    if (!mSource.IsOn())
        return tr(Point.mOfInput);
    const sPlace Where = Place();
    const QString Name = mContext.mChannels.Of(Where).Name();
    // Two different channels mean a pair, and the number is written as one. A channel without a
    // name gets no brackets.
    const QString Channel = NumberText(Where.mChannel, mSource.mFirstChannel != mSource.mSecondChannel) +
                            (Name.isEmpty() ? "" : "(" + Name + ")");
    if (Where.mKind == sPlace::INPUT)
        return tr("I/P%1 %2").arg(Channel, tr(Point.mOfInput));
    if (Where.mKind == sPlace::ZONE)
        return tr("Zn%1 %2").arg(Channel, tr(Point.mOfZone));
    // Ways count from 0 here and from 1 in the text, so way 1 reads "X2".
    return tr("Zn%1X%2 %3").arg(Channel, QString::number(Where.mWay + 1), tr(Point.mOfWay));
}

QVariantMap cMonitoringNetObject::Describe() const
{
    // Input -1 makes all three numbers -1 when monitoring is off. For way 1 of zone 3 they are
    // input -1, zone 3 and way 1.
    const sPlace Where = mSource.IsOn() ? Place() : sPlace::Input(-1);
    return {{"point", int(mSource.mPoint)},
            {"input", Where.mKind == sPlace::INPUT ? Where.mChannel : -1},
            {"zone", Where.mKind == sPlace::INPUT ? -1 : Where.mChannel},
            {"way", Where.mKind == sPlace::WAY ? Where.mWay : -1}};
}
