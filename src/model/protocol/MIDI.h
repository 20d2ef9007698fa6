#pragma once

#include "Object.h"

/// Where MIDI enters and leaves a unit.
namespace nMIDI {

inline constexpr sObject OBJECT{"MIDI Manager", 1};

/// MIDI bytes, in either direction.
inline constexpr sRecordParameter BYTES{0x1000};

} // namespace nMIDI
