#pragma once

#include "Object.h"
#include "Texts.h"

/// A zone's list of sources, of which one is heard. That of a stereo pair is the left zone's.
namespace nSourceSelector {

inline constexpr sBlock OF_ZONE{"Source Select Controller ", 86};

inline constexpr int MOST_SOURCES = 20;
inline constexpr int NAME_LENGTH = cTexts::SOURCE_NAME.mBytes;

enum eSourceSelectorChannelTypes : UBYTE { INPUT_SOURCE, GROUP_SOURCE, PRESET_SOURCE };
/// In place of a channel: selecting it only turns the other sources off.
inline constexpr UWORD ALL_OFF = 0xFFFF;

/// An entry of the list; those in use come first.
struct sSource {
    UBYTE mInUse = 0;
    eSourceSelectorChannelTypes mType = INPUT_SOURCE;
    /// An input, a group or a preset, from 0.
    UWORD mChannel = 0;

    bool operator==(const sSource &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mInUse);
        Fields.template FieldAs<UBYTE>(Record.mType);
        Fields.Field(Record.mChannel);
    }
};

/// sSource[MOST_SOURCES]. When the current source has moved in it, the unit tells everybody its new place. When it
/// is gone, the one that the unit marks instead is heard in its place.
inline constexpr sRecordParameter SOURCES{0x1000};
/// The gain of the source's crosspoint, or of its group, while it is selected.
inline constexpr sIndexed<sGainParameter> ON_LEVEL{{.mId = 0x1001, .mMin = -20, .mMax = 10}, MOST_SOURCES};
/// UTF-8 in a field of NAME_LENGTH + 1 bytes.
inline constexpr sIndexed<sRecordParameter> NAME{{0x1015}, MOST_SOURCES};
inline constexpr sIndexed<sByteParameter> COLOUR{{0x1029}, MOST_SOURCES};
/// In ticks of 20 ms.
inline constexpr sWordParameter ON_FADE_TIME{.mId = 0x103D, .mMax = 500};
inline constexpr sWordParameter OFF_FADE_TIME{.mId = 0x103E, .mMax = 500};
/// Only told.
inline constexpr sByteParameter NUMBER_OF_SOURCES{0x103F};
/// Sending it selects: a preset is recalled, also when it is the current source already. The unit tells NO_SOURCE when
/// none plays.
inline constexpr sByteParameter CURRENT_SOURCE{0x1040};
inline constexpr UBYTE NO_SOURCE = 0xFF;
/// Between the selector and the scene manager: the preset to recall, or that was recalled.
inline constexpr sWordParameter PRESET{0x1041};
/// The gain in the mixer that the source stands for.
inline constexpr sIndexed<sGainParameter> PRESENT_LEVEL{{.mId = 0x1042, .mDefault = dB_OFF}, MOST_SOURCES};

} // namespace nSourceSelector
