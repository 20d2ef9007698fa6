// The program itself, from its own main(), with somebody at the window who uses it and notes what that costs:
//
//     WatchedProgram offline|network|proxy|busy FOLDER STARTED
//
// STARTED is the steady clock's time when it was started, in nanoseconds. Each line that it prints is the name of a
// figure and its value. For "network" and "busy" a unit must listen at 127.0.0.1, for "proxy" at
// cRoundTripCounter::UNIT_ADDRESS. Its meters don't come to that.

#include "Report.h"
#include "Rig.h"
#include "RoundTripCounter.h"

#include "app/routing/AssignGridBackend.h"
#include "zunet/objects/SystemBuilder.h"

#include <QQmlExpression>
#include <QQuickItem>
#include <QQuickWindow>

#include <fstream>

namespace {

using namespace std::chrono_literals;

constexpr int ZONES = 64;
constexpr int FRAMES_A_SECOND = 30;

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
        Note("yardstick", Yardstick() / 1ms);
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
            WaitForStrips();
        }
        Note("idleWithMeters", IdleLoad());
        if (mManager.unitIsSilent())
            qFatal("The unit's datagrams don't come.");
    }

    /// What somebody waits for with a unit whose meters all move. Each figure is the processor time of all threads, in
    /// units of the YARDSTICK's; where something moves it is that of a second.
    void WorkWithBusyUnit()
    {
        WaitUntil([this] { return Root() != nullptr; });
        WaitForFrame();
        Note("start", ProcessorTime(CLOCK_PROCESS_CPUTIME_ID) / Yardstick());
        Connect(mManager, "127.0.0.1");
        if (mManager.numberOfZones() != ZONES) {
            mManager.setZonesConfig(ZONES, {}, {});
            WaitUntil([this] { return mManager.numberOfZones() == ZONES && !mManager.isBusy(); });
        }
        Go("routing", "assign");
        auto &Grid = *static_cast<cAssignGridBackend *>(mManager.property("assignGrid").value<QObject *>());
        if (!Grid.valueAt(0, 0))
            Grid.shiftBoxClick(0, 0, Grid.rows(), Grid.columns());
        for (int Channel = 0; Channel < ZONES; ++Channel) {
            for (const QObject *Backend : {mManager.inputChannelBackend(Channel), mManager.zoneChannelBackend(Channel)})
                Backend->property("faderDriver").value<QObject *>()->setProperty("networkValue", 0x8000);
        }
        WaitUntil([] { return !gSystemBuilder->IsBusy(); });

        const QStringList Pages = Ask("[].concat(...areas.map(area => area.tabs.filter(isAvailable).map("
                                      "tab => area.id + ' ' + tab.id)))")
                                      .toStringList();
        for (const char *Visit : {"opening", "back"}) {
            for (const QString &Page : Pages) {
                const QStringList Place = Page.split(' ');
                const double Cost = CostOf([&] { Go(Place[0], Place[1]); });
                Note(qPrintable(QString("%1:%2/%3").arg(Visit, Place[0], Place[1])), Cost);
                WaitForStrips();
            }
        }

        for (const auto &[Area, Tab] : {std::pair("inputs", "channels"), std::pair("zones", "zones")}) {
            Go(Area, Tab);
            for (const char *View : {"Channel", "Narrow", "Wide"}) {
                Ask(QString("page.view = ['Wide', 'Narrow', 'Channel'].indexOf('%1')").arg(View));
                Note(qPrintable(QString("moving:%1/%2").arg(Area, View)), CostOfSecond());
            }
        }
        Go("tools", "analyser");
        Note("moving:analyser", CostOfSecond());
        Go("routing", "assign");
        Note("moving:matrix", CostOfSecond([this] { ScrollMatrix(); }));
        Note("opening:levels", CostOf([this] { Find("QQuickCheckBox")->setProperty("checked", true); }));
        Note("moving:levels", CostOfSecond([this] { ScrollMatrix(); }));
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
    /// Of an expression, as the window's root understands it.
    QVariant Ask(const QString &Expression)
    {
        QQmlExpression Question(qmlContext(Root()), Root(), Expression);
        const QVariant Answer = Question.evaluate();
        if (Question.hasError())
            qFatal("%s", qPrintable(Question.error().toString()));
        return Answer;
    }
    void Go(const QString &Area, const QString &Tab) { Ask(QString("go('%1', '%2')").arg(Area, Tab)); }

    static tTime Yardstick() { return Quickest(YARDSTICK.mMeasure); }
    double CostOf(const std::function<void()> &Action)
    {
        const tTime Start = ProcessorTime(CLOCK_PROCESS_CPUTIME_ID);
        Action();
        WaitForFrame();
        return (ProcessorTime(CLOCK_PROCESS_CPUTIME_ID) - Start) / Yardstick();
    }
    double CostOfSecond(const std::function<void()> &Move = [] {})
    {
        LeaveAlone(500ms);
        int Frames = 0;
        const auto Counting = QObject::connect(&mWindow, &QQuickWindow::frameSwapped, [&] { ++Frames; });
        QTimer Hand;
        QObject::connect(&Hand, &QTimer::timeout, Move);
        Hand.start(20ms);
        const tTime Start = ProcessorTime(CLOCK_PROCESS_CPUTIME_ID);
        LeaveAlone(1s);
        const tTime Used = ProcessorTime(CLOCK_PROCESS_CPUTIME_ID) - Start;
        QObject::disconnect(Counting);
        if (Frames < 10)
            qFatal("Nothing moves.");
        // On a busy machine some are left out.
        return Used / Yardstick() * FRAMES_A_SECOND / Frames;
    }
    /// They come one after another.
    void WaitForStrips()
    {
        WaitUntil([this] {
            return !Find("QQuickFlickable", [](const QQuickItem &Item) { return Item.property("isMaking").toBool(); });
        });
    }
    /// One of that class that is to be seen, if there is any.
    QQuickItem *Find(const char *Class, const std::function<bool(const QQuickItem &)> &IsWanted = {}) const
    {
        std::vector<QQuickItem *> Items = {Root()};
        while (!Items.empty()) {
            QQuickItem *const Item = Items.back();
            Items.pop_back();
            if (Item->inherits(Class) && (!IsWanted || IsWanted(*Item)))
                return Item;
            std::ranges::copy_if(Item->childItems(), std::back_inserter(Items), &QQuickItem::isVisible);
        }
        return nullptr;
    }
    void ScrollMatrix()
    {
        QQuickItem *const Matrix = Find("QQuickFlickable", [](const QQuickItem &Item) {
            return Item.property("contentHeight").toDouble() > Item.height() + 500;
        });
        Matrix->setProperty("contentY", std::fmod(Matrix->property("contentY").toDouble() + 40, 500));
    }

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
        if (Arguments.value(1) == "busy")
            Watcher.WorkWithBusyUnit();
        else if (Arguments.value(1) == "proxy")
            Watcher.CountRoundTrips();
        else
            Watcher.Watch(Arguments.value(1) == "offline", tTime(Arguments.value(3).toDouble()));
        QCoreApplication::exit();
    };
    QMetaObject::invokeMethod(qApp, Watch, Qt::QueuedConnection);
}

} // namespace

Q_COREAPP_STARTUP_FUNCTION(SitDown)
