#pragma once

#include <QString>

#include <atomic>
#include <limits>
#include <map>
#include <mutex>
#include <thread>

/// Helpers for measuring where time goes.
class cHeavyProfile {
public:
    /// One section of code, timed over all threads that run it.
    class cHeavyProfileEntry {
    public:
        struct sTimes {
            qint64 mStarts = 0;
            /// Starts while another one was still open.
            qint64 mOverlappingStarts = 0;
            qint64 mShortest = std::numeric_limits<qint64>::max();
            qint64 mLongest = 0;
            qint64 mTotal = 0;
            qint64 mLast = 0;
        };

        /// False when another start is still open.
        bool Start();
        /// Ends the calling thread's start. The time counts milliseconds since the epoch.
        void End(qint64 EndTime);
        sTimes Times() const;

    private:
        mutable std::mutex mMutex;
        std::map<std::thread::id, qint64> mOpenStarts;
        sTimes mTimes;
    };

    /// The first call makes the calling thread the main thread.
    static void SetMainThread();
    static bool IsMainThread();

    /// "1hours 20sec 5ms": units that are 0 are left out, except for the last one.
    static QString ConvertLongTimeToString(qint64 Milliseconds);
    static QString ConvertNanoSecondTimeToString(qint64 Nanoseconds);

private:
    static std::atomic<std::thread::id> mMainThread;
};
