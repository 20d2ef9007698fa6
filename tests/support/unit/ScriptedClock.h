#pragma once

#include "unit/board/SystemClock.h"

#include <atomic>

/// A unit's clock that stands still until somebody sets it. Any thread.
class cScriptedClock : public cSystemClock {
public:
    explicit cScriptedClock(const QDateTime &Time) { cScriptedClock::Set(Time); }

    QDateTime Now() const override { return QDateTime::fromMSecsSinceEpoch(mMilliseconds); }
    void Set(const QDateTime &Time) override { mMilliseconds = Time.toMSecsSinceEpoch(); }

private:
    std::atomic<qint64> mMilliseconds;
};
