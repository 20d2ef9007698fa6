/*
 * Builds the parts of a zone's crossover when they are first needed: a hub for the frequencies and
 * filter types of its points, one hub of levels for all ways, and a delay, equaliser and limiter
 * for each way. MakeWays does so for the ways that the zone has, at the start and with each
 * BlocksChanged; parts that exist are reused.
 */
#include "Crossover.h"

#include "app/context/PatchLabels.h"

namespace {
/// By side.
constexpr int FIRST_TYPES[] = {nPEQ::PEQ_LPASS_BUTT_12, nPEQ::PEQ_HPASS_BUTT_12};
// A slope is an offset from the first type of its side. This needs the low-pass types to lie
// directly before the high-pass ones, with the same slopes in the same order.
constexpr int SLOPES = nPEQ::PEQ_HPASS_BUTT_12 - nPEQ::PEQ_LPASS_BUTT_12;
} // namespace

cCrossover::sWay::sWay(cPageContext &Context, sPlace Place, cParamHub &Levels)
    : mDelay(Context, Place), mEqualiser(Context, Place),
      mLimiter(Context, Place, Levels.Driver(nXOverLevels::LEVEL[Place.mWay]),
               Levels.Driver(nXOverLevels::POLARITY[Place.mWay]))
{
}

cCrossover::cCrossover(cPageContext &Context, sPlace Place)
    : mContext(Context), mPlace(Place), mZone(Context.mChannels.Of(Place))
{
    // What is made during this signal does not hear it, and links once.
    connect(&mZone, &cKnownChannel::BlocksChanged, this, &cCrossover::MakeWays);
    connect(&mZone, &cKnownChannel::UseChanged, this, &cCrossover::DetailsChanged);
    MakeWays();
}

void cCrossover::MakeWays()
{
    if (!mZone.HasBlocks() || Ways() == 0)
        return;
    Cuts();
    for (int Number = 0; Number < std::min(Ways(), nXOver::MOST_WAYS); ++Number)
        Way(Number);
}

QStringList cCrossover::wayNames() const
{
    return ZoneOutputNames(Ways()).mid(1);
}

int cCrossover::missingMixes(int Ways) const
{
    // A pair needs each new way twice. From 2 to 4 ways that is (4 - 2) * 2 = 4 mixes, and with 3
    // spare ones 1 is missing. Fewer ways give a negative number, which becomes 0.
    const int Needed = (Ways - mZone.Ways()) * (mZone.IsLeft() ? 2 : 1);
    return std::max(0, Needed - mContext.mConfiguration.NumberOfSpareChannels());
}

cCrossover::sWay &cCrossover::Way(int Way)
{
    // The levels come before the first way, whose limiter takes its drivers from them.
    if (!mLevels) {
        const std::string Object = nXOverLevels::OF_ZONE.Name(mPlace.mChannel);
        mLevels.emplace("SM " + Object, mContext.Path(Object), nXOverLevels::OF_ZONE.mParameters);
    }
    if (!mWays[Way])
        mWays[Way] = std::make_unique<sWay>(mContext, sPlace::Way(mPlace.mChannel, Way), *mLevels);
    return *mWays[Way];
}

cBlockHub &cCrossover::Cuts()
{
    // Later calls end here, so the connections below are made only once.
    if (mCuts)
        return *mCuts;
    mCuts.emplace(mContext, nXOver::OF_ZONE, mPlace, cBlockHub::eOnlyWithWays);
    Bypass();
    for (int Point = 0; Point < nXOver::MOST_POINTS; ++Point) {
        for (const cParamHubDriver *Driver :
             std::initializer_list<cParamHubDriver *>{Frequency(Point), Type(Point, eLower), Type(Point, eHigher)})
            connect(Driver, &cParamHubDriver::valueChanged, this, &cCrossover::DetailsChanged);
    }
    return *mCuts;
}

int cCrossover::Slope(int Point, eSide Side)
{
    return Type(Point, Side)->value() - FIRST_TYPES[Side];
}

void cCrossover::SetSlope(int Point, eSide Side, int Slope)
{
    // A slope outside the range would reach types of another kind: on the low-pass side, SLOPES
    // itself would give PEQ_HPASS_BUTT_12.
    if (Slope >= 0 && Slope < SLOPES)
        Type(Point, Side)->setValue(FIRST_TYPES[Side] + Slope);
}
