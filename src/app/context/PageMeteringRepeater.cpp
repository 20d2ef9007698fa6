/*
 * Links blocks of the unit's meters only on demand. Switch and the listeners' messages do no more
 * than resume the ticks; ActionTick then compares, block by block, who listens with what is
 * linked, and links the block or lets it go. The flag mIsOn and the counts in mTicksLeft carry the
 * state from one tick to the next.
 */
#include "PageMeteringRepeater.h"

#include <algorithm>

using namespace nMetering;

namespace {

/// The meters that a block brings.
struct sMeterBlock {
    sRecordParameter mBlock;
    std::vector<tMeters> mMeters;
};

// Wraps a single method as a range of one, so that ForEachMeter can treat it like the others.
constexpr tMeters Only(UWORD Method)
{
    return {{Method}, 1};
}

// A block's place here is its index in mTicksLeft, so both need the same size. HIGHEST is in three
// blocks: a single listener to it keeps all three linked.
const std::array<sMeterBlock, 5> BLOCKS = {{
    {nMeteringSources::INPUT_BLOCK_1,
     {INPUT_POST_TRIM, INPUT_POST_PEQ, INPUT_POST_COMPRESSOR, INPUT_POST_DELAY, INPUT_PRE_FADER, INPUT_POST_FADER,
      Only(HIGHEST.mId)}},
    {nMeteringSources::INPUT_BLOCK_2,
     {INPUT_GATE_SIDE_CHAIN, INPUT_COMPRESSOR_SIDE_CHAIN, INPUT_GATE_REDUCTION, INPUT_COMPRESSOR_REDUCTION,
      Only(HIGHEST.mId)}},
    {nMeteringSources::MIX_BLOCK,
     {MIX_POST_EXTERNAL_INPUT, MIX_POST_MATRIX, MIX_POST_PEQ, MIX_POST_GEQ, MIX_POST_COMPRESSOR, MIX_POST_FADER,
      MIX_POST_LIMITER, MIX_COMPRESSOR_SIDE_CHAIN, MIX_COMPRESSOR_REDUCTION, MIX_LIMITER_REDUCTION, Only(HIGHEST.mId)}},
    {nMeteringSources::MONITOR_BLOCK,
     {SIGNAL_GENERATOR, ANALYSER_LEFT, ANALYSER_RIGHT, Only(ANALYSER.mId), Only(LOUDEST_BAND.mId)}},
    {nMeteringSources::ECHO_CANCELLER_BLOCK, {ECHO_CANCELLER}},
}};

void ForEachMeter(const sMeterBlock &Block, auto Operation)
{
    for (const tMeters &Meters : Block.mMeters) {
        for (int Meter = 0; Meter < Meters.mCount; ++Meter)
            Operation(Meters[Meter].mId);
    }
}

} // namespace

cPageMeteringRepeater::cPageMeteringRepeater(const sConnectedUnit &Unit)
    : cMeteringRepeaterBase("SM Meter Repeater", Unit.mPathPrefix, UBYTE(Unit.mNumberOfInputs),
                            UBYTE(Unit.mNumberOfMixes), true),
      mSourcesPath(Unit.ConnectedUnitPath(nMeteringSources::OBJECT.mName))
{
}

void cPageMeteringRepeater::Switch(bool On)
{
    // Set before the ticks resume, so that the next tick sees it; the linking itself is left to
    // ActionTick.
    mIsOn = On;
    ResumeTicks();
}

void cPageMeteringRepeater::EntrypointMessage(cZuNetMessage &Message)
{
    cMeteringRepeaterBase::EntrypointMessage(Message);
    // Has the listeners counted anew, after the base class has handled the message.
    if (Message.mMethod < PARAMETER_BASE)
        ResumeTicks();
}

void cPageMeteringRepeater::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cMeteringRepeaterBase::ConnectionTerminated(ConnectionId, LostComms);
    // To let a block go would open the connection again.
    if (NetworkGetHostNameFromConnId(ConnectionId) == UnitPartOfPath(mSourcesPath)) {
        // With the flag off and the counts at 0, a later tick finds nothing to let go and nothing
        // to link until Switch turns it on again.
        mIsOn = false;
        mTicksLeft = {};
    }
}

void cPageMeteringRepeater::ActionTick()
{
    // First, so that it can't undo the resuming by Switch.
    PauseTicks();
    for (std::size_t i = 0; i < BLOCKS.size(); ++i) {
        bool HasListener = false;
        ForEachMeter(BLOCKS[i], [&](UWORD Method) { HasListener |= GetNumberOfInformListItems(Method) > 0; });
        int &TicksLeft = mTicksLeft[i];
        const bool WasLinked = TicksLeft > 0;
        // A listener sets the count back to 50. Without one it falls by one a tick, so the block
        // goes at the 50th tick after the last that saw a listener. Switched off, it goes at once.
        TicksLeft = !mIsOn ? 0 : HasListener ? LINGERING_TICKS : std::max(TicksLeft - 1, 0);
        const bool IsLinked = TicksLeft > 0;
        if (IsLinked != WasLinked)
            LinkBlock(BLOCKS[i].mBlock, mSourcesPath, WasLinked, true);
        if (IsLinked && !WasLinked)
            ForEachMeter(BLOCKS[i], [&](UWORD Method) { Restart(Method); });
        // Only a countdown needs further ticks. While somebody listens they may pause, since
        // EntrypointMessage resumes them.
        if (IsLinked && !HasListener)
            ResumeTicks();
    }
}
