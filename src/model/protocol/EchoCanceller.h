#pragma once

#include "Object.h"

/// The echo canceller (AEC) of a unit's expansion module. Each channel takes the sound of a far end out of a
/// microphone, its near end. The patch bay says which inputs those are.
namespace nEchoCanceller {

inline constexpr int CHANNELS = 12;
inline constexpr int PARAMETERS = 26;

inline std::string ChannelName(int Channel)
{
    return "AEC Channel " + std::to_string(Channel + 1);
}

/// A channel has four of the module's patch points, of its sources and of its meters.
inline constexpr int PLACES_PER_CHANNEL = 4;
constexpr int FarEndPoint(int Channel)
{
    return PLACES_PER_CHANNEL * Channel;
}
constexpr int NearEndPoint(int Channel)
{
    return PLACES_PER_CHANNEL * Channel + 1;
}
constexpr int NearEndSource(int Channel)
{
    return PLACES_PER_CHANNEL * Channel;
}
constexpr int FarEndSource(int Channel)
{
    return PLACES_PER_CHANNEL * Channel + 2;
}
constexpr int SendMeter(int Channel)
{
    return PLACES_PER_CHANNEL * Channel;
}
constexpr int ReturnMeter(int Channel)
{
    return PLACES_PER_CHANNEL * Channel + 1;
}

// Of the far end. An edit acts on all channels that have the same one, but only this channel keeps it.
inline constexpr sFlagParameter AGC_ON{0x1000};
inline constexpr sGainParameter FAR_END_TRIM{.mId = 0x1001, .mMin = -18, .mMax = 18};

// Of the near end.
inline constexpr sWordParameter ADAPTIVE_FILTER_LEVEL{.mId = 0x1004, .mMin = 1, .mMax = 10, .mDefault = 6};
inline constexpr sGainParameter COMFORT_NOISE_LEVEL{.mId = 0x1007, .mMin = -90, .mMax = -30, .mDefault = -70};
inline constexpr sFlagParameter ADAPTIVE_FILTER_ON{.mId = 0x1008, .mDefault = true};
/// Ducks the near end while only the far end speaks.
inline constexpr sFlagParameter GATE_ON{.mId = 0x1009, .mDefault = true};
/// Reduces the echo that the filter leaves.
inline constexpr sFlagParameter NLP_ON{.mId = 0x1011, .mDefault = true};
inline constexpr sWordParameter NLP_LEVEL{.mId = 0x1012, .mMin = 1, .mMax = 10, .mDefault = 4};
inline constexpr sFlagParameter NOISE_REDUCTION_ON{0x1013};
inline constexpr sWordParameter NOISE_REDUCTION_LEVEL{.mId = 0x1014, .mMin = 1, .mMax = 10, .mDefault = 4};

} // namespace nEchoCanceller
