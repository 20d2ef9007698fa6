#pragma once

#include "base/Trace.h"

#include <utility>

/// Tells the event log when something that has worked fails, and when it works again. A loose contact does not fill the
/// log: its end is told when it has been good for some seconds.
class cHealthLog {
public:
    explicit cHealthLog(const char *What) : mWhat(What) { }

    /// With each tick.
    void Look(bool Works)
    {
        if (!Works) {
            mGoodTicks = 0;
            if (std::exchange(mWorks, false)) {
                NOTIF_TRACE("%s has failed", mWhat);
                mHasFailed = true;
            }
        } else if (!mWorks && ++mGoodTicks == TICKS_UNTIL_GOOD) {
            mWorks = true;
            if (std::exchange(mHasFailed, false))
                NOTIF_TRACE("%s is good again", mWhat);
        }
    }

private:
    static constexpr int TICKS_UNTIL_GOOD = 250;

    const char *const mWhat;
    bool mWorks = false;
    bool mHasFailed = false;
    int mGoodTicks = 0;
};
