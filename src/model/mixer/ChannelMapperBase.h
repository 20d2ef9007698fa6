#pragma once

#include "AudioSource.h"

#include "model/protocol/PatchBay.h"
#include "zunet/objects/NetObject.h"

#include <span>

/// What the sizes of a patch bay depend on.
struct sPatchBaySize {
    int mInputs;
    int mMixes;
    int mMicPreamps;
};

/// The tables of a patch bay: for every patch point the source that feeds it. Parameter values are whole tables. It
/// knows which sources and points exist, for the unit and for its pages; those of links and modules that are not fitted
/// do, where the model can have them.
class cChannelMapperBase : public cNetObject {
public:
    /// The kinds of patch point; each has its table.
    enum ePatchType : ULONG {
        eInputChannel = 0,
        eInputInsertReturn1 = 1,
        eInputInsertReturn2 = 2,
        eZoneInsertReturn = 3,
        eLocalOutput = 4,
        eiMX6Input = 5,
        eTetherOutput = 6,
        eIOPortOutput = 7,
        eExpansionModuleInput = 8,
        NUMBER_OF_PATCH_TYPES
    };

    /// One table each, in the order of their parameters.
    static constexpr ePatchType TABLES[] = {eInputChannel,     eInputInsertReturn1, eInputInsertReturn2,
                                            eZoneInsertReturn, eLocalOutput,        eiMX6Input,
                                            eIOPortOutput,     eTetherOutput,       eExpansionModuleInput};

    static constexpr int BYTES_PER_SOURCE = 3;

    /// Whoever derives gives it the tables.
    cChannelMapperBase(const std::string &Name, const sPatchBaySize &Size)
        : cNetObject(Name, nPatchBay::OBJECT.mParameters), mSize(Size)
    {
    }

    /// No source for a channel that there is not.
    sAudioSource GetInputChannelSource(UBYTE Channel) const;

    UWORD NumberOfPatchPoints(ePatchType Type) const { return NumberOfPatchPoints(Type, mSize); }
    static UWORD NumberOfPatchPoints(ePatchType Type, const sPatchBaySize &Size);
    /// Where the numbers of a kind of source end; 0 for an unknown kind. Those of crossover ways have gaps.
    int NumberOfSources(eAudioSourceType Type) const;
    bool HasSource(const sAudioSource &Source) const;
    /// Only the largest model has a port for expanders, and the smallest no echo canceller.
    bool HasTether() const { return mSize.mInputs == 64; }
    bool HasEchoCanceller() const { return mSize.mInputs > 16; }

    /// The method that carries the table of a kind, and the other way round.
    static UWORD MethodOf(ePatchType Type);
    static std::optional<ePatchType> TypeOf(UWORD Method);

protected:
    const sPatchBaySize mSize;
    std::span<sAudioSource> mTables[NUMBER_OF_PATCH_TYPES];
};
