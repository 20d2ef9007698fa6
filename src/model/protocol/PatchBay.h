#pragma once

#include "Object.h"

/// Which source feeds each patch point.
namespace nPatchBay {

inline constexpr sObject OBJECT{"Channel Mapper", 9};

/// An sAudioSource for each point of one kind; cChannelMapperBase::MethodOf knows which table is which.
inline constexpr sIndexed<sRecordParameter> TABLE{{0x1000}, 9};

} // namespace nPatchBay

/// Whether an output socket is inverted.
namespace nOutputPolarity {

inline constexpr sObject OBJECT{"Output Socket Polarity", 268};

inline constexpr sIndexed<sFlagParameter> LOCAL{{0x1000}, 12};
inline constexpr sIndexed<sFlagParameter> TETHER{{0x100C}, 128};
inline constexpr sIndexed<sFlagParameter> IO_PORT{{0x108C}, 128};
/// The three rows as one.
inline constexpr sIndexed<sFlagParameter> ANY{LOCAL.mFirst, OBJECT.mParameters};

} // namespace nOutputPolarity
