#pragma once

#include "Object.h"

/// Holds a message for a host in the network; recalling a scene sends the scene's.
namespace nCustomIPSend {

inline constexpr sObject OBJECT{"Custom IP Send"};

/// An sCustomIPMessageForPresets. Not answered.
inline constexpr UWORD M_SET_MESSAGE = 0x100;

} // namespace nCustomIPSend
