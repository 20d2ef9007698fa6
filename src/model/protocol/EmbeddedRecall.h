#pragma once

#include "Object.h"

/// A scene's order to recall another scene after a while, here or on another unit.
namespace nEmbeddedRecall {

inline constexpr sObject OBJECT{"Embedded Scene Recall"};

/// An sOrder, for the scene to which this object is added next. Not answered.
inline constexpr UWORD M_SET = 0x100;
/// From the unit's scene manager only, before it recalls a scene: the steps that have led to it.
inline constexpr UWORD M_CAUSE = 0x101;
/// From the scene manager, too: the number of a recall. What would still follow from it doesn't. Without a number
/// nothing follows any more: the unit has been given other settings and scenes.
inline constexpr UWORD M_ENDED = 0x102;

inline constexpr char LOCAL_UNIT[] = "Local Unit";
inline constexpr std::size_t MAX_TARGET_LENGTH = 16;
inline constexpr int DELAY_STEPS_PER_SECOND = 256;

/// Scenes hold it behind a byte with STATUS_VERSION.
struct sOrder {
    UWORD mScene = 0;
    UWORD mDelay = 0;
    /// LOCAL_UNIT, a unit's name in Latin-1, as in paths, or a dotted address. Older scenes have names in UTF-8.
    std::string mTarget;

    bool operator==(const sOrder &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mScene, Record.mDelay);
        Fields.TerminatedText(Record.mTarget, MAX_TARGET_LENGTH);
    }
};
inline constexpr UBYTE STATUS_VERSION = 1;

/// One of the recalls that lead to each other. P_SCENE_EMBEDDED_RECALL brings the one that it asks for, the one before
/// it, and so on to the one that somebody has made. Units of the first version send and read only the scene.
struct sStep {
    UWORD mScene = 0;
    /// A random number for what somebody recalls. That of what follows is worked out from the step before, so that
    /// copies of a scene on several units give the same.
    ULONG mNumber = 0;

    bool operator==(const sStep &) const = default;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mScene, Record.mNumber); }
};

} // namespace nEmbeddedRecall
