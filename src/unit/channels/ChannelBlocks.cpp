/*
 * Builds the intermediates of one place in the order of the table; the two halves of a pair share
 * a single object.
 */
#include "ChannelBlocks.h"

std::vector<std::unique_ptr<cNetObject>> MakeIntermediates(std::span<const sChannelBlock> Blocks, sPlace Place,
                                                           bool Stereo)
{
    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    for (const sChannelBlock &Block : Blocks) {
        const sBlock &Names = Block.mNames[Place];
        if (!Names.mIntermediatePrefix)
            continue;
        auto Intermediate = Block.mMakeIntermediate(Names.Intermediate(Place), Names.Name(Place),
                                                    Stereo ? Names.Name(Place.Right()) : std::string());
        // MakeInPairs returns null when Right is empty, so a mono channel gets no entry for such a
        // block.
        if (Intermediate)
            Intermediates.push_back(std::move(Intermediate));
    }
    return Intermediates;
}
