/*
 * Lays out one object for each kind of channel, with all names first and the colours right behind
 * them, so that one channel index finds both.
 */
#pragma once

#include "Mixer.h"
#include "Texts.h"

/// The names and colours of one kind of channel.
struct sNamesAndColours {
    static constexpr int NAME_LENGTH = cTexts::CHANNEL_NAME.mBytes;

    sObject mObject;
    sIndexed<sTextParameter> mName;
    sIndexed<sByteParameter> mColour;

    static constexpr sNamesAndColours Of(const char *Object, int Channels, UBYTE DefaultColour)
    {
        // Each channel takes two numbers: 64 channels span 128, with names from 0x1000 and colours
        // from 0x1040.
        return {{Object, UWORD(2 * Channels)},
                {{0x1000, NAME_LENGTH}, Channels},
                {{UWORD(0x1000 + Channels), DefaultColour}, Channels}};
    }
};

namespace nNames {

inline constexpr auto OF_INPUTS = sNamesAndColours::Of("Input Channel Name Colour Manager", nMixer::MOST_INPUTS, 2);
inline constexpr auto OF_ZONES = sNamesAndColours::Of("Zone Channel Name Colour Manager", nMixer::MOST_MIXES, 4);
inline constexpr auto OF_GROUPS = sNamesAndColours::Of("Group Channel Name Colour Manager", nMixer::GROUPS, 1);

} // namespace nNames
