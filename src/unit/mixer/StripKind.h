#pragma once

#include "base/Types.h"

/// What has a fader. MIDI has a channel for each, in this order.
namespace nStrip {
enum eStripKind : UBYTE { eInput, eZone, eGroup };
}
using nStrip::eStripKind;
inline constexpr int NUMBER_OF_STRIP_KINDS = 3;
