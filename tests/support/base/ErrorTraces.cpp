/*
 * Fails a test for error traces that it didn't expect and for expected ones that didn't come. The
 * observer sorts each trace as it is written, and the listener reports and empties both lists when
 * a test ends, so nothing carries over to the next. One mutex guards the lists.
 */
#include "ErrorTraces.h"

#include "base/Trace.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <mutex>
#include <vector>

namespace {

struct sExpectation {
    std::string mText;
    bool mMet = false;
};

std::mutex TracesMutex;
std::vector<sExpectation> Expectations;
std::vector<std::string> UnexpectedTraces;

void ObserveTrace(const char *Line)
{
    const std::string Trace = Line;
    if (!Trace.starts_with("ERROR: "))
        return;
    // The place in the source is for people: a text that is expected may stand in it.
    const std::string Text = Trace.substr(0, Trace.find('\t'));
    std::lock_guard Lock(TracesMutex);
    // The first match alone is met: with "disk" and then "disk full" expected, the trace "ERROR:
    // disk full" meets "disk".
    const auto Expected = std::ranges::find_if(
        Expectations, [&](const sExpectation &Expectation) { return Text.find(Expectation.mText) != Text.npos; });
    if (Expected == Expectations.end())
        UnexpectedTraces.push_back(Trace);
    else
        Expected->mMet = true;
}

void Expect(const sExpectation &Expectation)
{
    std::lock_guard Lock(TracesMutex);
    // The first entry for a text stays: allowing a text that is already expected leaves it
    // required.
    if (std::ranges::count(Expectations, Expectation.mText, &sExpectation::mText) == 0)
        Expectations.push_back(Expectation);
}

class cErrorTraceListener : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo &) override
    {
        std::lock_guard Lock(TracesMutex);
        for (const std::string &Trace : UnexpectedTraces)
            ADD_FAILURE() << "Unexpected error trace: " << Trace;
        for (const sExpectation &Expectation : Expectations) {
            if (!Expectation.mMet)
                ADD_FAILURE() << "Missing error trace: " << Expectation.mText;
        }
        UnexpectedTraces.clear();
        Expectations.clear();
    }
};

} // namespace

void ExpectErrorTrace(const std::string &Text)
{
    Expect({.mText = Text});
}

void AllowErrorTrace(const std::string &Text)
{
    Expect({.mText = Text, .mMet = true});
}

void WatchErrorTraces()
{
    gTraceObserver = ObserveTrace;
    // Googletest owns the listener, and calls appended ones first at a test's end, so these
    // failures still count for that test.
    testing::UnitTest::GetInstance()->listeners().Append(new cErrorTraceListener);
}
