#include "ChannelMapperBase.h"

sAudioSource cChannelMapperBase::GetInputChannelSource(UBYTE Channel) const
{
    const std::span<sAudioSource> Inputs = mTables[eInputChannel];
    return Channel < Inputs.size() ? Inputs[Channel] : sAudioSource();
}

UWORD cChannelMapperBase::MethodOf(ePatchType Type)
{
    // The two links have their parameters the other way round.
    switch (Type) {
    case eTetherOutput:
        return nPatchBay::TABLE[eIOPortOutput].mId;
    case eIOPortOutput:
        return nPatchBay::TABLE[eTetherOutput].mId;
    default:
        return nPatchBay::TABLE[int(Type)].mId;
    }
}

UWORD cChannelMapperBase::NumberOfPatchPoints(ePatchType Type) const
{
    const UWORD NUMBERS[NUMBER_OF_PATCH_TYPES] = {
        mNumberOfInputs, mNumberOfInputs, mNumberOfInputs, mNumberOfZones, 12, 4, 128, 128, 256};
    return NUMBERS[Type];
}
