#include "BlockObjects.h"

#include "app/context/PageContext.h"
#include "base/Trace.h"
#include "model/protocol/AmbientCompensator.h"
#include "model/protocol/Compressor.h"
#include "model/protocol/Delay.h"
#include "model/protocol/Gate.h"
#include "model/protocol/GraphicEQ.h"
#include "model/protocol/Limiter.h"
#include "model/protocol/ParametricEQ.h"
#include "model/protocol/SideChain.h"
#include "model/protocol/SourceSelector.h"
#include "model/protocol/XOver.h"

namespace {

struct sNames {
    eLibraryEntryObjectType mObject;
    sBlocks mBlocks;
};

constexpr sNames NAMES[] = {
    {LIBRARY_OBJECT_DELAY, nDelay::BLOCKS},
    {LIBRARY_OBJECT_GATE, {.mOfInput = nGate::OF_INPUT}},
    {LIBRARY_OBJECT_SCF_GATE, {.mOfInput = nSideChain::FILTER_OF_GATE}},
    {LIBRARY_OBJECT_COMPRESSOR, {.mOfInput = nCompressor::OF_INPUT, .mOfZone = nCompressor::OF_ZONE}},
    {LIBRARY_OBJECT_GEQ, nGraphicEQ::BLOCKS},
    {LIBRARY_OBJECT_PEQ, nParametricEQ::BLOCKS},
    {LIBRARY_OBJECT_GEQ_PEQ, nParametricEQ::SECOND_BLOCKS},
    {LIBRARY_OBJECT_LIMITER, nLimiter::BLOCKS},
    {LIBRARY_OBJECT_SOURCE_SELECT, {.mOfZone = nSourceSelector::OF_ZONE}},
    {LIBRARY_OBJECT_ANC, {.mOfZone = nAmbientCompensator::OF_ZONE}},
    {LIBRARY_OBJECT_XOVER_LEVELS, {.mOfZone = nXOverLevels::OF_ZONE}},
};

} // namespace

std::vector<std::string> PathsOf(cPageContext &Context, eLibraryEntryObjectType Object, sPlace Place)
{
    const sBlocks &Blocks = std::ranges::find(NAMES, Object, &sNames::mObject)->mBlocks;
    if (Place.mKind == sPlace::WAY && !Blocks.mOfWay.mPrefix)
        Place = sPlace::Zone(Place.mChannel);
    const cKnownChannel &Channel = Context.mChannels.Of(Place);
    Place.mWays = Channel.Ways();
    if (!Blocks[Place].mPrefix || !Channel.Exists() ||
        (Place.mKind == sPlace::WAY && unsigned(Place.mWay) >= unsigned(Place.mWays))) {
        ERR_TRACE("Channel %d has no block of type %d", Place.mChannel + 1, Object);
        return {};
    }
    std::vector<std::string> Paths{Context.Path(Blocks[Place].Name(Place))};
    if (Channel.IsLeft())
        Paths.push_back(Context.Path(Blocks[Place].Name(Place.Right())));
    return Paths;
}
