#pragma once

#include "Object.h"

#include <type_traits>
#include <vector>

/// Holds a string of MIDI bytes; recalling a scene sends the scene's.
namespace nSceneMIDI {

inline constexpr sObject OBJECT{"Scene Custom MIDI", 1};

/// Only told: the bytes, for the MIDI manager.
inline constexpr sRecordParameter RECALLED_BYTES{0x1000};
/// An sString, for the scene to which this object is added next. Not answered.
inline constexpr UWORD M_SET_STRING = 0x100;

/// The unit ignores a longer string that it is sent.
inline constexpr std::size_t MAX_LENGTH = 49;
/// A string in a scene may be one byte longer.
inline constexpr std::size_t MAX_STORED_LENGTH = 50;

/// Scenes hold it behind a byte with STATUS_VERSION.
struct sString {
    std::vector<UBYTE> mBytes;

    template <class tRecord>
    static void Fields(tRecord &Record, auto &Fields)
    {
        auto Length = UBYTE(Record.mBytes.size());
        Fields.Field(Length);
        if constexpr (!std::is_const_v<tRecord>)
            Record.mBytes.resize(Length);
        for (auto &Byte : Record.mBytes)
            Fields.Field(Byte);
    }
};
inline constexpr UBYTE STATUS_VERSION = 1;

} // namespace nSceneMIDI
