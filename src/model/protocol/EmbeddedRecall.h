#pragma once

#include "Object.h"

/// A scene's order to recall another scene after a while, here or on another unit.
namespace nEmbeddedRecall {

inline constexpr sObject OBJECT{"Embedded Scene Recall"};

/// An sRecall, for the scene to which this object is added next. Not answered.
inline constexpr UWORD M_SET = 0x100;
/// From the unit's scene manager only, before it recalls a scene: its sCause.
inline constexpr UWORD M_CAUSE = 0x101;
/// From there, too, when that scene's recall is undone: its sCause. What has not followed from it yet never does.
/// Without one nothing follows any more: the unit has been given other settings and scenes.
inline constexpr UWORD M_UNDONE = 0x102;

inline constexpr char LOCAL_UNIT[] = "Local Unit";
inline constexpr std::size_t MAX_TARGET_LENGTH = 16;
inline constexpr int DELAY_STEPS_PER_SECOND = 256;

/// Scenes hold it behind a byte with STATUS_VERSION.
struct sRecall {
    UWORD mScene = 0;
    UWORD mDelay = 0;
    /// LOCAL_UNIT, a unit's name in Latin-1, as in paths, or a dotted address. Older scenes have names in UTF-8.
    std::string mTarget;

    bool operator==(const sRecall &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mScene, Record.mDelay);
        Fields.TerminatedText(Record.mTarget, MAX_TARGET_LENGTH);
    }
};
inline constexpr UBYTE STATUS_VERSION = 1;

/// What has led to the recall of a scene. P_SCENE_EMBEDDED_RECALL brings it along; older units send only the scene.
struct sCause {
    UWORD mScene = 0;
    /// Made up by the unit on which somebody has recalled a scene. All recalls that follow from that have it.
    ULONG mChain = 0;
    /// How many recalls lie between.
    UWORD mDepth = 0;
    /// The scene from which it follows: a value of its own behind the record, which older units don't send.
    UWORD mFrom = 0xFFFF;
    /// Each order has another one, by which a unit knows what it is told once more. The upper half stands for the unit
    /// that gives it.
    ULONG mOrder = 0;

    bool IsFromSameUnit(const sCause &Other) const { return mOrder >> 16 == Other.mOrder >> 16; }

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mScene, Record.mChain, Record.mDepth, Record.mOrder);
    }
};

} // namespace nEmbeddedRecall
