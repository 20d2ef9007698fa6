#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <random>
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

/// What the calling thread has used so far.
inline tTime ProcessorTime()
{
    timespec Time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &Time);
    return std::chrono::seconds(Time.tv_sec) + std::chrono::nanoseconds(Time.tv_nsec);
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

/// A baseline that none of the program's code can slow down: it only tells how fast the machine is just now.
inline const sMeasured YARDSTICK = {"sorting 100,000 numbers", [] {
                                        std::vector<unsigned> Numbers(100000);
                                        std::ranges::generate(Numbers, std::minstd_rand());
                                        const tTime Start = ProcessorTime();
                                        std::ranges::sort(Numbers);
                                        Keep(Numbers);
                                        return ProcessorTime() - Start;
                                    }};

/// Prints one row: how long something takes, and how long in proportion to a baseline. The two take turns, so that a
/// busy machine slows both. AtMost is the proportion to stay below: a program that misses one ends with
/// status 1, whatever its main returns.
inline void Compare(const sMeasured &Subject, const sMeasured &Baseline, double AtMost)
{
    constexpr int ROUNDS = 9;
    Subject.mMeasure();
    Baseline.mMeasure();
    std::vector<double> SubjectTimes, BaselineTimes, Ratios;
    for (int i = 0; i < ROUNDS; ++i) {
        SubjectTimes.push_back(Subject.mMeasure().count());
        BaselineTimes.push_back(Baseline.mMeasure().count());
        Ratios.push_back(SubjectTimes.back() / BaselineTimes.back());
    }
    const double Ratio = Median(Ratios);
    printf("%-50s %12.3f us   %-40s %12.3f us   %6.2f   at most %.2f%s\n", Subject.mWhat, Median(SubjectTimes) / 1000,
           Baseline.mWhat, Median(BaselineTimes) / 1000, Ratio, AtMost, Ratio <= AtMost ? "" : "   MISSED");
    fflush(stdout);
    if (!(Ratio <= AtMost))
        std::atexit([] { std::_Exit(1); });
}
