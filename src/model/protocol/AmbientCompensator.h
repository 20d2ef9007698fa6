#pragma once

#include "Object.h"

/// Moves a zone's fader with the noise in the room, which it measures in the gaps of the programme. That of a stereo
/// pair is the left zone's.
namespace nAmbientCompensator {

inline constexpr sBlock OF_ZONE{"Ambient Noise Compensator ", 13};
/// On every type of unit.
inline constexpr int COUNT = 64;

/// The meter that hears the room: an eMeterType, and its input or zone.
inline constexpr sByteParameter POINT_TYPE{.mId = 0x1000, .mDefault = 1};
inline constexpr sByteParameter POINT_INDEX{0x1001};
/// How far the zone's gain lies above the ambient level.
inline constexpr sGainParameter GAIN_DIFFERENTIAL{.mId = 0x1002, .mMin = -18, .mMax = 40, .mDefault = 10};
/// Programme at or below it is a gap.
inline constexpr sGainParameter GAP_THRESHOLD{.mId = 0x1003, .mMin = -62, .mMax = -20, .mDefault = -50};
/// How long a gap lasts before it is used, in ticks of 20 ms.
inline constexpr sWordParameter GAP_TIME{.mId = 0x1004, .mMax = 250, .mDefault = 12};
inline constexpr sGainParameter MINIMUM_GAIN{.mId = 0x1005, .mMin = -59, .mMax = 5, .mDefault = -40};
inline constexpr sGainParameter MAXIMUM_GAIN{.mId = 0x1006, .mMin = -59, .mMax = 5, .mDefault = 5};
/// dB a second. The unit keeps it in steps of 50/256.
inline constexpr sGainParameter RATE{.mId = 0x1007, .mMin = 0.2, .mMax = 30, .mDefault = 10};
inline constexpr sFlagParameter ENABLE{0x1008};

// Only told.
/// The gain that it gives the zone, while it is on.
inline constexpr sGainParameter PRESENT_GAIN{0x1009};
inline constexpr sMeterParameter PROGRAMME_METER{.mId = 0x100A, .mBottom = -80, .mSync = false};
inline constexpr sMeterParameter AMBIENT_METER{.mId = 0x100B, .mBottom = -80, .mSync = false};
/// It is measuring in a gap.
inline constexpr sFlagParameter SAMPLING{0x100C};

} // namespace nAmbientCompensator
