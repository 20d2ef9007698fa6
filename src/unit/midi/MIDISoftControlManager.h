#pragma once

#include "model/protocol/MIDI.h"
#include "unit/surfaces/SoftControlManager.h"

/// "MIDI Soft Control Manager": twenty keys that a controller presses.
class cMIDISoftControlManager : public cSoftControlManager {
public:
    explicit cMIDISoftControlManager(const sUnit &Unit)
        : cSoftControlManager(nMIDISoftControls::OBJECT, Unit, {5034, 5195},
                              {.mParameters = nMIDISoftControls::KEYS, .mLabel = "MIDI Soft Control"})
    {
        Start();
    }

    /// MIDI has no message for the release, so that follows at once.
    void MIDISoftControlRxed(UBYTE Number)
    {
        mBank.SetKey(Number, true);
        mBank.SetKey(Number, false);
    }
};
