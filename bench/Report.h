#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <random>
#include <unistd.h>
#include <vector>

/// What the benches measure with. `ninja -C build/run bench` runs them all.

using tTime = std::chrono::duration<double, std::nano>;

/// The time that one call takes.
template <class tFunction>
tTime TimeOf(tFunction Function)
{
    const auto Start = std::chrono::steady_clock::now();
    Function();
    return std::chrono::steady_clock::now() - Start;
}

/// What the calling thread has used so far, or with CLOCK_PROCESS_CPUTIME_ID all threads.
inline tTime ProcessorTime(clockid_t Clock = CLOCK_THREAD_CPUTIME_ID)
{
    timespec Time;
    clock_gettime(Clock, &Time);
    return std::chrono::seconds(Time.tv_sec) + std::chrono::nanoseconds(Time.tv_nsec);
}

/// Where there is no screen, starts the program anew on a virtual one.
inline void NeedScreen(const char *Program)
{
    if (const char *Display = getenv("DISPLAY"); Display && *Display)
        return;
    // As real ones say, so that nothing is drawn at 104 %.
    execlp("xvfb-run", "xvfb-run", "-a", "-s", "-screen 0 1920x1080x24 -dpi 96", Program, nullptr);
    perror("xvfb-run");
    std::exit(1);
}

/// Makes the compiler believe that the value is needed.
template <class tValue>
void Keep(const tValue &Value)
{
    asm volatile("" : : "g"(&Value) : "memory");
}

inline double Median(std::vector<double> Values)
{
    const auto Middle = Values.begin() + std::ptrdiff_t(Values.size() / 2);
    std::nth_element(Values.begin(), Middle, Values.end());
    return *Middle;
}

struct sMeasured {
    const char *mWhat;
    /// Does the work once and returns the time that counts, such as that of one message.
    std::function<tTime()> mMeasure;
};

/// Of a short work the quickest of several times: what the scheduler adds is left out.
inline tTime Quickest(const std::function<tTime()> &Measure)
{
    tTime Least = Measure();
    for (int i = 0; i < 9; ++i)
        Least = std::min(Least, Measure());
    return Least;
}

/// A baseline that none of the program's code can slow down: it only tells how fast the machine is just now.
inline const sMeasured YARDSTICK = {"sorting 100,000 numbers", [] {
                                        std::vector<unsigned> Numbers(100000);
                                        std::ranges::generate(Numbers, std::minstd_rand());
                                        const tTime Start = ProcessorTime();
                                        std::ranges::sort(Numbers);
                                        Keep(Numbers);
                                        return ProcessorTime() - Start;
                                    }};

/// What was measured of one thing, round by round.
struct sReadings {
    const char *mWhat;
    std::vector<double> mValues = {};
};

/// Ends a row with the limit of its figure. A program that misses one ends with status 1, whatever its main returns.
inline void Judge(double Figure, double AtMost)
{
    printf("   %6.2f   at most %.2f%s\n", Figure, AtMost, Figure <= AtMost ? "" : "   MISSED");
    fflush(stdout);
    if (!(Figure <= AtMost))
        std::atexit([] { std::_Exit(1); });
}

/// Prints one row: how much something takes, and how much in proportion to a baseline of the same round.
inline void Report(const sReadings &Subject, const sReadings &Baseline, const char *Unit, double AtMost)
{
    std::vector<double> Ratios;
    std::ranges::transform(Subject.mValues, Baseline.mValues, std::back_inserter(Ratios), std::divides());
    printf("%-50s %12.3f %s   %-40s %12.3f %s", Subject.mWhat, Median(Subject.mValues), Unit, Baseline.mWhat,
           Median(Baseline.mValues), Unit);
    Judge(Median(Ratios), AtMost);
}

/// Measures a time and reports it. Subject and baseline take turns, so that a busy machine slows both.
inline void Compare(const sMeasured &Subject, const sMeasured &Baseline, double AtMost)
{
    constexpr int ROUNDS = 9;
    Subject.mMeasure();
    Baseline.mMeasure();
    sReadings SubjectTimes{Subject.mWhat}, BaselineTimes{Baseline.mWhat};
    for (int i = 0; i < ROUNDS; ++i) {
        SubjectTimes.mValues.push_back(Subject.mMeasure().count() / 1000);
        BaselineTimes.mValues.push_back(Baseline.mMeasure().count() / 1000);
    }
    Report(SubjectTimes, BaselineTimes, "us", AtMost);
}
