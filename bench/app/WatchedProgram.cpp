// The program itself, from its own main(), with somebody at the window who uses it and notes what that costs:
//
//     WatchedProgram offline|network|proxy FOLDER STARTED
//
// STARTED is the steady clock's time when it was started, in nanoseconds. Each line that it prints is the name of a
// figure and its value. For "network" a unit must listen at 127.0.0.1, for "proxy" at
// cRoundTripCounter::UNIT_ADDRESS. Its meters come only to the first.

#include "Report.h"
#include "Rig.h"
#include "RoundTripCounter.h"

#include <QQuickItem>
#include <QQuickWindow>

#include <fstream>

namespace {

using namespace std::chrono_literals;

constexpr int ZONES = 64;

void Note(const char *Figure, double Value)
{
    printf("%s %f\n", Figure, Value);
}

void LeaveAlone(std::chrono::milliseconds Time)
{
    QEventLoop Loop;
    QTimer::singleShot(Time, Qt::PreciseTimer, &Loop, &QEventLoop::quit);
    Loop.exec();
}

/// Milliseconds of processor time in a second, of all threads, once everything has come to rest.
double IdleLoad()
{
    constexpr auto WATCHED = 2s;
    LeaveAlone(1s);
    const tTime Start = ProcessorTime(CLOCK_PROCESS_CPUTIME_ID);
    LeaveAlone(WATCHED);
    return 1000 * ((ProcessorTime(CLOCK_PROCESS_CPUTIME_ID) - Start) / WATCHED);
}

double ResidentMegabytes()
{
    double Pages = 0, Resident = 0;
    std::ifstream("/proc/self/statm") >> Pages >> Resident;
    return Resident * getpagesize() / (1 << 20);
}

class cWatcher {
public:
    explicit cWatcher(QQuickWindow &Window) : mWindow(Window), mManager(ManagerOf(*qmlEngine(&Window))) { }

    void Watch(bool Offline, tTime Started)
    {
        WaitForFrame();
        Note("start", (std::chrono::steady_clock::now().time_since_epoch() - Started) / 1ms);
        WaitUntil([this] { return Root() != nullptr; });
        Note("idleBefore", IdleLoad());
        Note("memoryBefore", ResidentMegabytes());

        Note("firstPage", TimeOf([&] { OpenUnit(Offline); }) / 1ms);
        // The unit keeps them for the next time.
        if (mManager.numberOfZones() != ZONES) {
            mManager.setZonesConfig(ZONES, {}, {});
            WaitUntil([this] { return mManager.numberOfZones() == ZONES && !mManager.isBusy(); });
        }
        Note("idle", IdleLoad());
        Note("memory", ResidentMegabytes());

        for (const char *Area : {"zones", "inputs"}) {
            QMetaObject::invokeMethod(Root(), "go", Q_ARG(QVariant, Area), Q_ARG(QVariant, ""), Q_ARG(QVariant, {}));
            WaitForFrame();
        }
        Note("idleWithMeters", IdleLoad());
        if (mManager.unitIsSilent())
            qFatal("The unit's datagrams don't come.");
    }

    void CountRoundTrips()
    {
        WaitUntil([this] { return Root() != nullptr; });
        cRoundTripCounter Proxy;
        Connect(mManager, cRoundTripCounter::ADDRESS);
        if (mManager.numberOfZones() != ZONES)
            qFatal("The unit has not kept its zones.");
        Note("roundTrips", Proxy.TakeRoundTrips());
    }

private:
    QQuickItem *Root() const { return mWindow.property("root").value<QQuickItem *>(); }

    /// Until its first page is on the screen, with nothing that covers it.
    void OpenUnit(bool Offline)
    {
        if (Offline)
            mManager.runOfflineVarrow();
        else
            Connect(mManager, "127.0.0.1");
        WaitUntil([this] { return mManager.connectedToUnit() && !mManager.isBusy(); });
        if (Root()->property("area") == "unit" || !Root()->property("page").value<QQuickItem *>())
            qFatal("No page has opened.");
        WaitForFrame();
    }

    /// Until the screen shows what the pages hold now. A frame that is being drawn already does not count.
    void WaitForFrame()
    {
        QEventLoop Loop;
        std::atomic<bool> IsFresh = false;
        QObject::connect(
            &mWindow, &QQuickWindow::afterSynchronizing, &Loop, [&] { IsFresh = true; }, Qt::DirectConnection);
        QObject::connect(
            &mWindow, &QQuickWindow::frameSwapped, &Loop,
            [&] {
                if (IsFresh)
                    QMetaObject::invokeMethod(&Loop, &QEventLoop::quit, Qt::QueuedConnection);
            },
            Qt::DirectConnection);
        mWindow.update();
        Loop.exec();
    }

    QQuickWindow &mWindow;
    cSystemManager &mManager;
};

void SitDown()
{
    const QStringList Arguments = QCoreApplication::arguments();
    cFileLocations::SetRoot(Arguments.value(2));
    const auto Watch = [Arguments] {
        cWatcher Watcher(*qobject_cast<QQuickWindow *>(QGuiApplication::topLevelWindows().first()));
        if (Arguments.value(1) == "proxy")
            Watcher.CountRoundTrips();
        else
            Watcher.Watch(Arguments.value(1) == "offline", tTime(Arguments.value(3).toDouble()));
        QCoreApplication::exit();
    };
    QMetaObject::invokeMethod(qApp, Watch, Qt::QueuedConnection);
}

} // namespace

Q_COREAPP_STARTUP_FUNCTION(SitDown)
