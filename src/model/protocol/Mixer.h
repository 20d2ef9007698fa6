#pragma once

#include "Object.h"

/// The fader of an input, a zone, a group, a send or a crossover way.
constexpr sGainParameter Fader(UWORD Id)
{
    return {.mId = Id, .mMin = -60, .mMax = 10, .mZeroAtMin = true};
}

/// The parameters of a matrix of sends, each by [sender][mix]. Of a stereo pair the left member speaks for both.
struct sSendParameters {
    sGrid<sGainParameter> mLevel;
    /// For recalls, in action ticks.
    sGrid<sWordParameter> mFadeTime;
    sGrid<sFlagParameter> mMute;
    sGrid<sFlagParameter> mOn;

    /// The four follow each other without a gap.
    static constexpr sSendParameters From(UWORD First, int Senders)
    {
        constexpr int MIXES = 64;
        const auto Id = [&](int Family) { return UWORD(First + Family * Senders * MIXES); };
        return {{Fader(Id(0)), Senders, MIXES},
                {{Id(1)}, Senders, MIXES},
                {{Id(2)}, Senders, MIXES},
                {{Id(3)}, Senders, MIXES}};
    }
};

/// Levels, mutes and control groups of inputs and zones, and the sends of the inputs into the zones. Of a stereo pair
/// the left member speaks for both. Totals are only told: a level with those of its groups, off when any is muted.
namespace nMixer {

/// Parameters are numbered for these in smaller units, too.
inline constexpr int MOST_INPUTS = 64;
inline constexpr int MOST_MIXES = 64;
inline constexpr int GROUPS = 32;

inline constexpr sObject OBJECT{"Mixer", 33504};

/// Level 0x2000, fade time 0x3000, mute 0x4000, on 0x5000.
inline constexpr sSendParameters SENDS = sSendParameters::From(0x2000, MOST_INPUTS);
inline constexpr sGrid<sGainParameter> SEND_TOTAL{{0x6000}, MOST_INPUTS, MOST_MIXES};

/// Within the unit, an sPagingData: these sends are about to be unmuted only for an announcement.
inline constexpr sRecordParameter PAGING_BEGINS{0x100};
/// The same, when the key is gone: what only its announcement had unmuted is muted.
inline constexpr sRecordParameter PAGING_GONE{0x101};

/// Within the unit: the level in force, which a fade still takes to INPUT_LEVEL.
inline constexpr sIndexed<sGainParameter> INPUT_FADER{{0x1000}, MOST_INPUTS};

inline constexpr sIndexed<sGainParameter> INPUT_LEVEL{Fader(0x7000), MOST_INPUTS};
inline constexpr sIndexed<sWordParameter> INPUT_FADE_TIME{{0x7040}, MOST_INPUTS};
inline constexpr sIndexed<sFlagParameter> INPUT_MUTE{{0x7080}, MOST_INPUTS};
inline constexpr sIndexed<sGainParameter> INPUT_TOTAL{{0x70C0}, MOST_INPUTS};

inline constexpr sIndexed<sGainParameter> ZONE_LEVEL{Fader(0x7100), MOST_MIXES};
/// For mixes that carry crossover ways; it is not stored.
inline constexpr sIndexed<sFlagParameter> ZONE_POLARITY{{0x7140}, MOST_MIXES};
inline constexpr sIndexed<sWordParameter> ZONE_FADE_TIME{{0x7180}, MOST_MIXES};
inline constexpr sIndexed<sFlagParameter> ZONE_MUTE{{0x71C0}, MOST_MIXES};
inline constexpr sIndexed<sGainParameter> ZONE_TOTAL{{0x7200}, MOST_MIXES};
inline constexpr sIndexed<sWordParameter> ZONE_BALANCE{{.mId = 0x7240, .mMax = 74, .mDefault = 37}, MOST_MIXES};

inline constexpr sIndexed<sGainParameter> GROUP_LEVEL{Fader(0x7280), GROUPS};
inline constexpr sIndexed<sWordParameter> GROUP_FADE_TIME{{0x72A0}, GROUPS};
inline constexpr sIndexed<sFlagParameter> GROUP_MUTE{{0x72C0}, GROUPS};

/// By [input][group] and [zone][group].
inline constexpr sGrid<sFlagParameter> INPUT_IN_GROUP{{0x72E0}, MOST_INPUTS, GROUPS};
inline constexpr sGrid<sFlagParameter> ZONE_IN_GROUP{{0x7AE0}, MOST_MIXES, GROUPS};
/// By [input][zone]: 0 or 1 for each group.
inline constexpr sGrid<sListParameter<UBYTE>> SEND_GROUPS{{0x82E0, GROUPS}, MOST_INPUTS, MOST_MIXES};

} // namespace nMixer

/// The sends of the echo canceller's returns into the zones.
namespace nExpanderReturnMixer {

inline constexpr int RETURNS = 32;

inline constexpr sObject OBJECT{"Expander Return Mixer", 10240};

/// Level 0x1800, fade time 0x2000, mute 0x2800, on 0x3000.
inline constexpr sSendParameters SENDS = sSendParameters::From(0x1800, RETURNS);

} // namespace nExpanderReturnMixer
