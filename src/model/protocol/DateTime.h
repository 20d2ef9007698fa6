/*
 * Carries a wall clock reading as plain numbers without a zone, so whoever turns it back into a
 * QDateTime has to supply one.
 */
#pragma once

#include "Object.h"

#include <QDateTime>

/// The unit's clock.
namespace nDateTime {

inline constexpr sObject OBJECT{"Date Time Manager"};

/// An sDateTime. Not answered.
inline constexpr UWORD M_STORE_DATE_TIME = 0x100;
/// Answered with an sDateTime.
inline constexpr UWORD M_GET_DATE_TIME = 0x101;

/// What a clock on the unit's wall would show.
struct sDateTime {
    UWORD mYear = 0;
    UBYTE mMonth = 0;
    UBYTE mDay = 0;
    UBYTE mHour = 0;
    UBYTE mMinute = 0;
    UBYTE mSecond = 0;

    // Milliseconds and the zone of DateTime are dropped: 23:59:59.900 UTC becomes 23:59:59.
    static sDateTime Of(const QDateTime &DateTime)
    {
        const QDate Date = DateTime.date();
        const QTime Time = DateTime.time();
        return {UWORD(Date.year()), UBYTE(Date.month()),  UBYTE(Date.day()),
                UBYTE(Time.hour()), UBYTE(Time.minute()), UBYTE(Time.second())};
    }

    // False for a default record, as month 0 and day 0 are no date. Ask before In(), which doesn't
    // check.
    bool IsValid() const { return QDate::isValid(mYear, mMonth, mDay) && QTime::isValid(mHour, mMinute, mSecond); }
    QDateTime In(Qt::TimeSpec Zone) const { return {{mYear, mMonth, mDay}, {mHour, mMinute, mSecond}, Zone}; }

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mYear, Record.mMonth, Record.mDay, Record.mHour, Record.mMinute, Record.mSecond);
    }
};

} // namespace nDateTime
