/*
 * Prepares the meter memory. It starts as zeros, and the words for gain reductions are set to
 * their highest value before the object that publishes them is created.
 */
#include "MeteringDriver.h"

#include "MeteringSources.h"

#include "model/protocol/Metering.h"

#include <algorithm>

namespace {

constexpr int SET_SIZE = 64;
/// The sets of inputs and zones that tell gain reductions.
constexpr int FIRST_INPUT_REDUCTION = 7, NUMBER_OF_INPUT_REDUCTIONS = 2;
constexpr int FIRST_ZONE_REDUCTION = 8, NUMBER_OF_ZONE_REDUCTIONS = 2;
// The publisher divides this by 512, which gives 16383, the last entry of the level table.
constexpr ULONG NO_REDUCTION = 0x7FFFFF;

} // namespace

cMeteringDriverBase::cMeteringDriverBase(UBYTE NumberOfInputs, UBYTE NumberOfZones)
{
    std::fill_n(mMeterData.begin() + INPUT_METERS + SET_SIZE * FIRST_INPUT_REDUCTION,
                SET_SIZE * NUMBER_OF_INPUT_REDUCTIONS, NO_REDUCTION);
    std::fill_n(mMeterData.begin() + ZONE_METERS + SET_SIZE * FIRST_ZONE_REDUCTION,
                SET_SIZE * NUMBER_OF_ZONE_REDUCTIONS, NO_REDUCTION);
    mSources = std::make_unique<cMeteringSources>(nMeteringSources::OBJECT.mName, *this, NumberOfInputs, NumberOfZones);
}

// Defined here because the unique_ptr needs cMeteringSources as a complete type.
cMeteringDriverBase::~cMeteringDriverBase() = default;
