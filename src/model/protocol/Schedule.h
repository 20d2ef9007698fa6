#pragma once

#include "Object.h"

#include "base/Trace.h"

/// What a unit does at a time of day. Lies in stored memory as it is.
struct cScheduledEvent {
    /// Other values do nothing.
    enum eType : SLONG { eNothing, eSceneRecall, eAudioPlayback, eEmailLogs };
    static constexpr UBYTE VERSION = 2;

    bool mActive = false;
    /// The event makes itself inactive when it has fired.
    bool mRunOnce = false;
    SLONG mType = eNothing;
    /// Of the scene or the track.
    UWORD mNumber = 0;
    SLONG mChannel = 0;
    /// From Monday.
    bool mDays[7] = {};
    UBYTE mHour = 0;
    UBYTE mMinute = 0;
    UBYTE mSecond = 0;

    bool operator==(const cScheduledEvent &) const = default;

    /// The first version knew no channel: it stays as it is.
    static void Fields(auto &Record, auto &Fields)
    {
        UBYTE Version = VERSION;
        Fields.Field(Version);
        if constexpr (requires { Fields.Refuse(); }) {
            if (Version != 1 && Version != VERSION) {
                ERR_TRACE("Version Mismatch");
                Fields.Refuse();
            }
        }
        Fields.Field(Record.mActive, Record.mRunOnce);
        Fields.template FieldAs<UBYTE>(Record.mType);
        Fields.Field(Record.mNumber);
        if (Version == VERSION)
            Fields.template FieldAs<UBYTE>(Record.mChannel);
        Fields.Field(Record.mDays, Record.mHour, Record.mMinute, Record.mSecond);
    }

    static void Parts(auto Part)
    {
        Part([](auto &Event) { return std::tie(Event.mActive); });
        Part([](auto &Event) { return std::tie(Event.mRunOnce); });
        Part([](auto &Event) { return std::tie(Event.mType, Event.mNumber, Event.mChannel); });
        Part([](auto &Event) -> auto & { return Event.mDays; });
        Part([](auto &Event) { return std::tie(Event.mHour, Event.mMinute, Event.mSecond); });
    }
};
static_assert(sizeof(cScheduledEvent) == 28);

/// The unit's scheduled events.
namespace nSchedule {

inline constexpr sObject OBJECT{"Scheduled Events Manager", 52};
inline constexpr int NUMBER_OF_EVENTS = 50;

/// cScheduledEvent.
inline constexpr sIndexed<sRecordParameter> EVENT{{0x1000}, NUMBER_OF_EVENTS};
/// Told when an event fires: a scene's number; an nPlayback::sStartPlaying.
inline constexpr sWordParameter RECALL_SCENE{0x1032};
inline constexpr sRecordParameter START_PLAYING{0x1033};

/// The line in the event log upon which the logs are mailed.
inline constexpr char EMAIL_REQUEST_LOGS_STRING[] = "EMAIL SYSTEM: SCHEDULED EMAIL OF LOGS REQUESTED";

} // namespace nSchedule
