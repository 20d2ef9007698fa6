#pragma once

#include "SoftControls.h"

/// Where MIDI enters and leaves a unit.
namespace nMIDI {

inline constexpr sObject OBJECT{"MIDI Manager", 4};
/// One for each controller that is connected over TCP.
inline constexpr sBlock OF_CONNECTION{"TCP MIDI Manager ", 2};

/// Whole MIDI messages, in either direction.
inline constexpr sRecordParameter BYTES{0x1000};
/// The same for the controllers alone: the unit does not act on them.
inline constexpr sRecordParameter OTHER_BYTES{0x1001};
/// Only told: the scene that a program change asks for.
inline constexpr sWordParameter SCENE_RECALL{0x1002};
/// Written by the scene manager.
inline constexpr sWordParameter CURRENT_SCENE{0x1003};

inline constexpr UWORD PLAIN_PORT = 51325;
inline constexpr UWORD TLS_PORT = 51327;

} // namespace nMIDI

/// Keys that a MIDI controller presses.
namespace nMIDISoftControls {

inline constexpr sObject OBJECT{"MIDI Soft Control Manager", 20};
inline constexpr sSoftControlParameters KEYS{.mKeys = 20, .mSettings = {0x1000}};

} // namespace nMIDISoftControls
