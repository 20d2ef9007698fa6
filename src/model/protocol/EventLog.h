#pragma once

#include "Object.h"

/// What an event log's server and its clients say to each other: the same parameter on both sides.
enum eEventLogParameter : UWORD {
    /// One event.
    M_EVENT_LOG_NEW_EVENT = 0x1000,
    /// Events that came before, in parts: whether it is the last one, how many, and they.
    M_EVENT_LOG_PRIOR_EVENTS,
    M_EVENT_LOG_HISTORIC_EVENTS,
    M_EVENT_LOG_CLEARED,
    M_EVENT_LOG_SEND_PRIOR_EVENTS,
    M_EVENT_LOG_REMOVE_ALL,
    M_EVENT_LOG_COPY,
    M_EVENT_LOG_COPIED,
    M_EVENT_LOG_SEND_ARCHIVE,
    /// How many bytes follow in later parts, and the bytes.
    M_EVENT_LOG_ARCHIVE_PART,
    M_EVENT_LOG_ARCHIVE_FAILED,
    M_EVENT_LOG_ADD_SUPPRESSION_MARKER,
    END_OF_EVENT_LOG_PARAMETERS
};

/// Units and applications each have one.
namespace nEventLog {
inline constexpr sObject OBJECT{"Event Log Server", END_OF_EVENT_LOG_PARAMETERS - M_EVENT_LOG_NEW_EVENT};
}
