/*
 * Checks several small helpers that don't depend on each other: the tables that turn gain words
 * into fader positions, shell commands, the measuring of times and the handling of Unix signals.
 * Most tests compare results with fixed values; those for threads and signals depend on the order
 * of their steps.
 */
#include "ErrorTraces.h"

#include "base/FaderLookup.h"
#include "base/HeavyProfile.h"
#include "base/ShellCommand.h"
#include "base/UnixSignalManager.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <QDateTime>
#include <QTimer>

#include <csignal>
#include <thread>

TEST(FaderLaw, TurnsGainWordsIntoPositions)
{
    const cFaderLookup Whole(255);
    const cFaderLookup UpTo0dB(196);
    Whole.Diagnose();
    // From word(124) = 30208 to word(157) = 31488.
    EXPECT_EQ(Whole.GetValue(125), 30246);

    // Position 0 is for word 0 alone, and a word between two positions gets the upper one: 0x8001
    // is just above 0 dB and gives 197, unless the table ends at 196.
    struct {
        UWORD mWord;
        UBYTE mWhole;
        UBYTE mUpTo0dB;
    } const Cases[] = {{0, 0, 0},          {1, 1, 1},          {7425, 2, 2},      {0x7F00, 189, 189},
                       {0x8000, 196, 196}, {0x8001, 197, 196}, {35328, 255, 196}, {0xFFFF, 255, 196}};
    for (const auto &Case : Cases) {
        EXPECT_EQ(Whole.GetIndex(Case.mWord), Case.mWhole) << Case.mWord;
        EXPECT_EQ(UpTo0dB.GetIndex(Case.mWord), Case.mUpTo0dB) << Case.mWord;
    }
    EXPECT_EQ(cFaderLookup(0).GetIndex(0x8000), 0);
}

TEST(NonLinearLookup, TellsWhereATableDoesNotAscend)
{
    const UWORD Table[] = {1, 5, 5, 7};
    // Values must rise strictly, so the equal neighbours at 1 and 2 are reported.
    ExpectErrorTrace("Index: 1 >= 2  --  Value: 5 >= 5");
    cNonLinearLookup(Table, 3).Diagnose();
}

TEST(ShellCommand, NeverRuns)
{
    int ExitCode = 0;
    // Not empty at first, to show that the call clears it.
    QString Output = "x";
    QString ErrorText;
    EXPECT_FALSE(RunShellCommand("true", &ExitCode, &Output, &ErrorText));
    EXPECT_EQ(ExitCode, 1);
    EXPECT_EQ(Output, "");
    EXPECT_EQ(ErrorText, "RunShellCommand only supported on Linux");
    EXPECT_FALSE(RunShellCommand("true"));
}

TEST(Profile, TimesAsTexts)
{
    // Parts that are 0 are left out, except the milliseconds. 90061001 is 86400000 + 3600000 +
    // 60000 + 1000 + 1.
    const std::pair<qint64, const char *> Milliseconds[] = {
        {0, "0ms"}, {999, "999ms"}, {604800000, "1weeks 0ms"}, {90061001, "1days 1hours 1min 1sec 1ms"}};
    for (const auto &[Time, Text] : Milliseconds)
        EXPECT_EQ(cHeavyProfile::ConvertLongTimeToString(Time), Text);
    EXPECT_EQ(cHeavyProfile::ConvertNanoSecondTimeToString(61001001001), "1min 1sec 1ms 1us 1ns");
}

TEST(Profile, TimesEachThread)
{
    cHeavyProfile::cHeavyProfileEntry Entry;
    EXPECT_TRUE(Entry.Start());
    // Start is false here because the main thread is still being timed. End gets a time in the
    // future, which gives long durations without waiting; join makes this thread the first to end,
    // so mLast is the longer time of the main thread.
    std::thread([&] {
        EXPECT_FALSE(Entry.Start());
        Entry.End(QDateTime::currentMSecsSinceEpoch() + 5000);
    }).join();
    Entry.End(QDateTime::currentMSecsSinceEpoch() + 1000000);
    ExpectErrorTrace("End called before start");
    // The start of this thread is used up by the End before, so this one is reported and changes
    // none of the times below.
    Entry.End(0);

    const auto Times = Entry.Times();
    EXPECT_EQ(Times.mStarts, 2);
    EXPECT_EQ(Times.mOverlappingStarts, 1);
    EXPECT_LT(Times.mShortest, 1000000);
    EXPECT_GE(Times.mLongest, 1000000);
    EXPECT_EQ(Times.mTotal, Times.mShortest + Times.mLongest);
    EXPECT_EQ(Times.mLast, Times.mLongest);
}

TEST(Profile, KnowsTheMainThread)
{
    cHeavyProfile::SetMainThread();
    EXPECT_TRUE(cHeavyProfile::IsMainThread());
    std::thread([] {
        // A call from a second thread must not make that thread the main one.
        cHeavyProfile::SetMainThread();
        EXPECT_FALSE(cHeavyProfile::IsMainThread());
    }).join();
}

TEST(UnixSignals, EndTheEventLoop)
{
    cUnixSignalManager Manager;
    ASSERT_EQ(cUnixSignalManager::SetUpUnixHandler(), 0);
    for (const int Signal : {SIGHUP, SIGINT, SIGQUIT, SIGTERM}) {
        // The signal comes before the loop runs and has to be remembered until then; if it were
        // lost, exec would never return.
        std::raise(Signal);
        QCoreApplication::exec();
    }

    // By default this signal would end the process. Here it must not even end the loop, so the 7
    // has to come from the timer.
    std::raise(SIGUSR1);
    QTimer::singleShot(0, [] { QCoreApplication::exit(7); });
    EXPECT_EQ(QCoreApplication::exec(), 7) << "ended by the wrong signal";
    for (const int Signal : {SIGHUP, SIGINT, SIGQUIT, SIGTERM, SIGUSR1})
        std::signal(Signal, SIG_DFL);
}
