#pragma once

#include "model/protocol/Object.h"
#include "unit/objects/UnitObject.h"

#include <memory>
#include <span>
#include <vector>

/// A row in the table of the blocks that a kind of channel has. Scenes hold the states of these objects in the order of
/// the table; pages see them through intermediates, which the table makes.
struct sChannelBlock {
    /// The intermediate's name, and those of the blocks that it stands for; Right is empty without a pair.
    using fMake = std::unique_ptr<cNetObject> (*)(const std::string &Name, const std::string &Left,
                                                  const std::string &Right);

    sBlocks mNames;
    /// Never called for places whose names have no intermediate.
    fMake mMakeIntermediate = nullptr;
};

/// Of a block that is a table of settings, the intermediate is cLinkedIntermediate with that table.
template <class tIntermediate, const auto &...tTable>
std::unique_ptr<cNetObject> Make(const std::string &Name, const std::string &Left, const std::string &Right)
{
    return std::make_unique<tIntermediate>(Name, Left, Right, tTable...);
}

template <class tIntermediate>
std::unique_ptr<cNetObject> MakeInPairs(const std::string &Name, const std::string &Left, const std::string &Right)
{
    return Right.empty() ? nullptr : Make<tIntermediate>(Name, Left, Right);
}

/// What pages see of the blocks in a place, or in both halves of the pair that begins there.
std::vector<std::unique_ptr<cNetObject>> MakeIntermediates(std::span<const sChannelBlock> Blocks, sPlace Place,
                                                           bool Stereo);

/// A block of one channel, and the entry of the channel's recall filter that it follows.
struct sRecalledBlock {
    cUnitObject &mObject;
    int mFilterEntry;
};
