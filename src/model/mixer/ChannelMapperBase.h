#pragma once

#include "AudioSource.h"

#include "model/protocol/PatchBay.h"
#include "zunet/objects/NetObject.h"

#include <span>

/// The tables of a patch bay: for every patch point the source that feeds it. Parameter values are whole tables.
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

    /// Whoever derives gives it the tables.
    cChannelMapperBase(const std::string &Name, UWORD NumberOfParameters, UBYTE NumberOfInputs, UBYTE NumberOfZones)
        : cNetObject(Name, NumberOfParameters), mNumberOfInputs(NumberOfInputs), mNumberOfZones(NumberOfZones)
    {
    }

    /// No source for a channel that there is not.
    sAudioSource GetInputChannelSource(UBYTE Channel) const;

    /// The method that carries the table of a kind.
    static UWORD MethodOf(ePatchType Type);

protected:
    UWORD NumberOfPatchPoints(ePatchType Type) const;

    const UBYTE mNumberOfInputs;
    const UBYTE mNumberOfZones;
    std::span<sAudioSource> mTables[NUMBER_OF_PATCH_TYPES];
};
