#pragma once

#include "base/Types.h"

/// Kinds of audio source. A unit may send others; they are kept as they come.
enum class eAudioSourceType : ULONG {
    eLocalInput = 0,
    /// What an unpatched point holds.
    eNoSource = 1,
    eMixerOutput = 2,
    eInputDirectOutput = 3,
    ePlayback = 4,
    eSignalGenerator = 5,
    eEchoCanceller = 6,
    eIOPortInput = 7,
    eTetherInput = 8,
    eZone = 9,
    /// Number: zone * 256 + way.
    eXOverWay = 10,
    /// Number: 0 left, 1 right.
    eMonitorOutput = 11,
    eInputInsertASend = 12,
    eInputInsertBSend = 13,
    eZoneInsertSend = 14,
};

/// What feeds a patch point.
struct sAudioSource {
    eAudioSourceType mSourceType = eAudioSourceType::eNoSource;
    /// Counts from 0 within its kind.
    UWORD mSourceNumber = 0;

    bool operator==(const sAudioSource &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.template FieldAs<UBYTE>(Record.mSourceType);
        Fields.Field(Record.mSourceNumber);
    }
};
