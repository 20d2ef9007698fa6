#pragma once

#include "Types.h"
#include "ZemUnitType.h"

/// What a model has.
struct sUnitModel {
    /// Inputs, and as many mixes.
    UBYTE mChannels;
    UBYTE mLocalOutputs;
    UBYTE mMicPres;
    UBYTE mPlaybackSlots;
};

constexpr sUnitModel UnitModelOf(nZemUnitType::eZemUnitType Type)
{
    switch (Type) {
    case nZemUnitType::ZEM_32_TINDLE:
        return {32, 12, 12, 1};
    case nZemUnitType::ZEM_16_MOBBET:
        return {16, 8, 8, 1};
    default:
        return {64, 12, 12, 3};
    }
}
