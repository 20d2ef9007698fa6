#pragma once

#include "Object.h"

/// A scene's order to recall another scene after a while, here or on another unit.
namespace nEmbeddedRecall {

inline constexpr sObject OBJECT{"Embedded Scene Recall"};

/// An sRecall, for the scene to which this object is added next. Not answered.
inline constexpr UWORD M_SET = 0x100;

inline constexpr char LOCAL_UNIT[] = "Local Unit";
inline constexpr std::size_t MAX_TARGET_LENGTH = 16;
inline constexpr int DELAY_STEPS_PER_SECOND = 256;

/// Scenes hold it behind a byte with STATUS_VERSION.
struct sRecall {
    UWORD mScene = 0;
    UWORD mDelay = 0;
    /// LOCAL_UNIT, a unit's name or a dotted address.
    std::string mTarget;

    bool operator==(const sRecall &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mScene, Record.mDelay);
        Fields.TerminatedText(Record.mTarget, MAX_TARGET_LENGTH);
    }
};
inline constexpr UBYTE STATUS_VERSION = 1;

} // namespace nEmbeddedRecall
