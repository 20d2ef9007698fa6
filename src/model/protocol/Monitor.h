#pragma once

#include "Mixer.h"

#include <QObject>

/// The unit's one listen bus.
namespace nMonitor {
Q_NAMESPACE

/// Inputs have all but MONITOR_GEQ_PEQ and MONITOR_LIMITER. Zones have these two, insert return A, PEQ, compressor and
/// its filter, delay and fader.
enum eMonitorSourcePoint : UBYTE {
    MONITOR_OFF,
    MONITOR_PREAMP,
    MONITOR_TRIM,
    MONITOR_GATE,
    MONITOR_GATE_SC_FILTER,
    MONITOR_INSERT_RETURN_A,
    MONITOR_PEQ,
    MONITOR_COMP,
    MONITOR_COMP_SC_FILTER,
    MONITOR_INSERT_RETURN_B,
    MONITOR_GEQ_PEQ,
    MONITOR_DELAY,
    MONITOR_AMM,
    MONITOR_FADER,
    MONITOR_LIMITER,
};
Q_ENUM_NS(eMonitorSourcePoint)

/// What is listened to. Off travels as one byte.
struct sSource {
    eMonitorSourcePoint mPoint = MONITOR_OFF;
    /// 0 for inputs, 1 for zones.
    UBYTE mChannelType = 0;
    /// The two channels of a stereo pair, or the same one twice.
    UBYTE mFirstChannel = 0;
    UBYTE mSecondChannel = 0;

    bool IsOn() const { return mPoint != MONITOR_OFF && mPoint <= MONITOR_LIMITER; }
    bool operator==(const sSource &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.template FieldAs<UBYTE>(Record.mPoint);
        if (Record.IsOn())
            Fields.Field(Record.mChannelType, Record.mFirstChannel, Record.mSecondChannel);
    }
};

inline constexpr sObject OBJECT{"Monitor Manager", 3};

/// An sSource; read it with ReadFields, since its length varies. Off after every start of the unit.
inline constexpr sRecordParameter SOURCE{0x1000};
inline constexpr sGainParameter LEVEL{.mId = 0x1001, .mMin = -60, .mMax = 6, .mZeroAtMin = true};
inline constexpr sFlagParameter MUTE{0x1002};

} // namespace nMonitor
