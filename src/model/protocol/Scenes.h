#pragma once

#include "Object.h"

/// People count them from 1.
inline constexpr UWORD NUMBER_OF_SCENES = 500;
/// What the loopback test leaves.
inline constexpr UWORD LOOPBACK_TEST_SCENE = 501;
/// The unit before a change of its zones; stored only while that lasts.
inline constexpr UWORD KEPT_SETTINGS_SCENE = 0xFFFA;
/// The unit when an update of scenes began.
inline constexpr UWORD UPDATE_BASE_SCENE = 0xFFFB;
/// What was copied last.
inline constexpr UWORD CLIPBOARD_SCENE = 0xFFFC;
/// The unit before the last recall.
inline constexpr UWORD UNDO_SCENE = 0xFFFD;
/// Stands for what the unit plays now: a download gathers it, an upload applies it.
inline constexpr UWORD CURRENT_SETTINGS_SCENE = 0xFFFE;
inline constexpr UWORD NO_SCENE = 0xFFFF;

/// What a unit's scene manager is asked for. Unless it says otherwise, the data begin with a scene's number, texts end
/// with a NUL, and the answer is M_REPLY_OK or M_REPLY_FAIL.
enum eSceneMethod : UWORD {
    /// The name of an object, whose present state the scene takes.
    M_SCENE_ADD_OBJECT = 256,
    /// Any number of scenes, each with the name of an object.
    M_SCENE_REMOVE_OBJECTS = 257,
    /// Takes the present state of the unit.
    M_SCENE_STORE = 258,
    M_SCENE_DELETE = 259,
    /// Answered with the header.
    M_SCENE_GET_HEADER = 260,
    /// Answered with the parts of the scene, an M_REPLY_OK each.
    M_SCENE_DOWNLOAD = 261,
    /// The length of an object's name, and the name without NUL. Answered with the object's status in the scene.
    M_SCENE_GET_OBJECT = 262,
    /// Not answered.
    M_SCENE_UPLOAD_START = 263,
    /// One of the parts that follow the start, without a scene's number.
    M_SCENE_UPLOAD = 264,
    /// Neither copying nor pasting is answered.
    M_SCENE_COPY = 265,
    M_SCENE_PASTE = 266,
    /// The how manieth of the scene's embedded recalls, a word. Not answered.
    M_SCENE_REMOVE_EMBEDDED_RECALL = 267,
    M_SCENE_SET_NAME = 268,
    M_SCENE_SET_DESCRIPTION = 269,
    /// A byte. Not answered.
    M_SCENE_SET_LOCKED = 270,
    /// Answered with the filters.
    M_SCENE_GET_RECALL_FILTERS = 271,
    /// The filters. Not answered.
    M_SCENE_SET_RECALL_FILTERS = 272,
    /// No data, no answer.
    M_SCENE_UNDO_RECALL = 273,
    /// Copies the first scene by way of a download and an upload. No data, no answer.
    M_SCENE_LOOPBACK_TEST = 274,

    // Carrying the changes that are made from now on into scenes that are stored. A byte switches on or off.
    M_SCENE_UPDATE_RELATIVE = 276,
    M_SCENE_UPDATE_ABSOLUTE = 277,
    M_SCENE_UPDATE_MANUAL = 278,
    M_SCENE_UPDATE_AUTOMATIC = 279,
    /// The number of scenes, and their numbers.
    M_SCENE_UPDATE_APPLY = 280,
    /// No data.
    M_SCENE_UPDATE_CANCEL = 281,

    /// The next undo leaves no scene as the current one. No data, no answer.
    M_SCENE_FORGET_PREVIOUS = 282,
};

/// The scene manager's parameters: a scene's number unless it says otherwise.
enum eSceneParameter : UWORD {
    /// Written to recall a scene.
    P_SCENE_RECALL = 0x1000,
    P_SCENE_POWER_UP = 0x1001,
    /// Written by other scenes, here or on another unit.
    P_SCENE_EMBEDDED_RECALL = 0x1002,
    P_SCENE_RECALL_COMPLETE = 0x1003,
    P_SCENE_HEADER_CHANGED = 0x1004,
    P_SCENE_CURRENT = 0x1005,
    P_SCENE_LAST_EMBEDDED_RECALL = 0x1006,
    /// How many objects are still to answer.
    P_SCENE_OBJECTS_LEFT = 0x1007,
    /// Both are an eSceneUpdateScope.
    P_SCENE_UPDATE_SCOPE = 0x1008,
    P_SCENE_UPDATE_SCOPE_TOO = 0x1009,
    /// Always 2.
    P_SCENE_CONSTANT = 0x100A,
    P_SCENE_RECALL_STARTED = 0x100B,
    /// Whether an embedded recall makes its scene the current one.
    P_SCENE_TRACK_EMBEDDED_RECALLS = 0x100C,
    END_OF_SCENE_PARAMETERS
};

namespace nScenes {
inline constexpr sObject OBJECT{"Unit Scene Manager", END_OF_SCENE_PARAMETERS - P_SCENE_RECALL};
}

enum eSceneUpdateScope : UBYTE { SCENE_UPDATE_SCOPE_MANUAL, SCENE_UPDATE_SCOPE_AUTOMATIC, SCENE_UPDATE_SCOPE_NONE };
