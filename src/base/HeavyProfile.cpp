/*
 * Times sections of code across threads and turns durations into text. Start stores the calling
 * thread's start time in a map, and End on the same thread takes it out and updates the totals,
 * both under the entry's mutex. The main thread's id is kept apart from the entries, in an atomic.
 */
#include "HeavyProfile.h"

#include "Trace.h"

#include <QDateTime>

#include <algorithm>
#include <initializer_list>

std::atomic<std::thread::id> cHeavyProfile::mMainThread;

bool cHeavyProfile::cHeavyProfileEntry::Start()
{
    std::lock_guard Lock(mMutex);
    const bool First = mOpenStarts.empty();
    ++mTimes.mStarts;
    if (!First)
        ++mTimes.mOverlappingStarts;
    mOpenStarts[std::this_thread::get_id()] = QDateTime::currentMSecsSinceEpoch();
    return First;
}

void cHeavyProfile::cHeavyProfileEntry::End(qint64 EndTime)
{
    std::lock_guard Lock(mMutex);
    // Extracting removes the start, so a second End without a new Start changes no times.
    const auto Start = mOpenStarts.extract(std::this_thread::get_id());
    if (!Start) {
        ERR_TRACE("End called before start");
        return;
    }
    mTimes.mLast = EndTime - Start.mapped();
    mTimes.mShortest = std::min(mTimes.mShortest, mTimes.mLast);
    mTimes.mLongest = std::max(mTimes.mLongest, mTimes.mLast);
    mTimes.mTotal += mTimes.mLast;
}

cHeavyProfile::cHeavyProfileEntry::sTimes cHeavyProfile::cHeavyProfileEntry::Times() const
{
    std::lock_guard Lock(mMutex);
    return mTimes;
}

void cHeavyProfile::SetMainThread()
{
    // A default id stands for no thread, so the exchange succeeds only while no main thread is
    // set.
    std::thread::id None;
    mMainThread.compare_exchange_strong(None, std::this_thread::get_id());
}

bool cHeavyProfile::IsMainThread()
{
    return mMainThread == std::this_thread::get_id();
}

namespace {

struct sTimeUnit {
    qint64 mSize;
    const char *mName;
};

QString TimeText(qint64 Time, std::initializer_list<sTimeUnit> Units)
{
    QString Text;
    for (const auto &[Size, Name] : Units) {
        // The unit of size 1 is written even for 0, so the text is never empty. 3620005 ms gives 1
        // hour, leaving 20005: no minutes, 20 seconds and 5 ms.
        if (Time >= Size || Size == 1)
            Text += QString::number(Time / Size) + Name;
        Time %= Size;
    }
    return Text;
}

} // namespace

QString cHeavyProfile::ConvertLongTimeToString(qint64 Milliseconds)
{
    return TimeText(
        Milliseconds,
        {{604800000, "weeks "}, {86400000, "days "}, {3600000, "hours "}, {60000, "min "}, {1000, "sec "}, {1, "ms"}});
}

QString cHeavyProfile::ConvertNanoSecondTimeToString(qint64 Nanoseconds)
{
    return TimeText(Nanoseconds,
                    {{60000000000, "min "}, {1000000000, "sec "}, {1000000, "ms "}, {1000, "us "}, {1, "ns"}});
}
