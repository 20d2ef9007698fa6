#pragma once

#include "ExpanderTypes.h"

#include <array>

/// The slots of a link as it has told them, and what follows for its sockets. A socket belongs to the first device
/// that is present and holds its number; a hub has none.
struct sCoilDevices {
    bool IsInputConnected(int Input) const;
    bool IsOutputConnected(int Output) const;
    /// Plain, digital or with a preamp, of whichever kind.
    eInputSocketType InputType(int Input) const;
    bool IsDigitalOutput(int Output) const;

    std::array<sCoilDeviceStatus, nCoilLink::SLOTS> mSlots;
};
