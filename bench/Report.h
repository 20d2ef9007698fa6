#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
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

/// Prints one row: how long something takes, and how long in proportion to a baseline. The two take turns, so that a
/// busy machine slows both. AtMost is the proportion to stay below.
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
}
