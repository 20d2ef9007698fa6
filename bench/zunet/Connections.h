#pragma once

#include "zunet/objects/NetObject.h"

/// What the bench of connections and the process at their other end agree on.

constexpr UWORD CHANGE = PARAMETER_BASE;
constexpr UWORD ANSWER = PARAMETER_BASE + 1;
constexpr UWORD LAST_CHANGE = 50000;

/// Objects whose parameters are linked: OBJECTS times PARAMETERS links.
constexpr int OBJECTS = 100;
constexpr UWORD PARAMETERS = 150;

/// A plain socket sends back what it gets there, for comparison.
constexpr quint16 ECHO_PORT = 40001;
/// A change of two bytes as a frame.
constexpr int FRAME_SIZE = 14;
