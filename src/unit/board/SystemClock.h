#pragma once

#include <QDateTime>

/// The clock that the unit goes by, in local time. A desktop's is read, and never set.
class cSystemClock {
public:
    virtual ~cSystemClock() = default;

    virtual QDateTime Now() const { return QDateTime::currentDateTime(); }
    virtual void Set(const QDateTime &) { }
};
