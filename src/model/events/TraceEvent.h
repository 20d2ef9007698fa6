#pragma once

#include "zunet/objects/ZuNetMessage.h"

#include <QDateTime>
#include <QList>
#include <QMetaType>

#include <string>

class QTextStream;

namespace EventLogger {
enum eEventLogLevel : int { eHistory = 0, eNotification = 1, eError = 2, eEvent = 3, eExplicitError = 4 };
}

/// An event with this text hides those before it from the views of the log.
inline constexpr char EVENT_LOG_SUPPRESSION_MARKER[] = "EVENT_LOG_SUPPRESSION_MARKER";

/// One entry of an event log.
struct sTraceEvent {
    static constexpr std::size_t MAX_TEXT_LENGTH = 511;

    /// Local time.
    QDateTime mDateTime;
    std::string mText;
    EventLogger::eEventLogLevel mLevel = EventLogger::eHistory;
    SLONG mValue = -1;
    /// From 0 since the logger's start; events of earlier runs have negative numbers.
    SLONG mSequenceNumber = 0;

    bool operator==(const sTraceEvent &) const = default;

    /// These two write and read the event at that offset and return the offset behind it. An event that is not there
    /// whole has no text, and nothing follows it.
    UWORD PackZuNetMessage(cZuNetMessage &Message, UWORD Offset) const;
    UWORD UnpackZuNetMessage(const cZuNetMessage &Message, UWORD Offset);
    UWORD PackZuNetMessageLength() const;
};
Q_DECLARE_METATYPE(sTraceEvent)

/// One line of a log file. The sequence number is not in it.
QTextStream &operator<<(QTextStream &Stream, const sTraceEvent &Event);
QTextStream &operator>>(QTextStream &Stream, sTraceEvent &Event);
