// What a Zem-64 with 64 zones costs the whole program, in its window. Each round starts it anew, and has its own
// baselines: the same process before it had a unit.

#include "Report.h"
#include "Rig.h"
#include "RoundTripCounter.h"

namespace {

constexpr int ROUNDS = 5;

/// By the names that WatchedProgram gives them, round by round.
using tFigures = std::map<QByteArray, std::vector<double>>;

void WatchOnce(const QString &Way, const QTemporaryDir &Folder, tFigures &Figures)
{
    QProcess Program;
    const tTime Now = std::chrono::steady_clock::now().time_since_epoch();
    Program.start(QCoreApplication::applicationDirPath() + "/WatchedProgram",
                  {Way, Folder.path(), QString::number(Now.count(), 'f')});
    if (!Program.waitForFinished(120'000) || Program.exitStatus() != QProcess::NormalExit || Program.exitCode() != 0)
        qFatal("The program has failed:\n%s", Program.readAllStandardError().constData());
    while (Program.canReadLine()) {
        const QByteArrayList Words = Program.readLine().trimmed().split(' ');
        Figures[Words.first()].push_back(Words.last().toDouble());
    }
}

tFigures Watch(const QString &Way)
{
    const QTemporaryDir Folder;
    tFigures Figures;
    // The first time gives the unit its zones.
    WatchOnce(Way, Folder, Figures);
    Figures.clear();
    for (int Round = 0; Round < ROUNDS; ++Round)
        WatchOnce(Way, Folder, Figures);
    return Figures;
}

void ReportCosts(const tFigures &Figures)
{
    const sReadings Yardstick = {YARDSTICK.mWhat, Figures.at("yardstick")};
    Report({"... memory", Figures.at("memory")}, {"unconnected", Figures.at("memoryBefore")}, "MB", 2);
    Report({"... an idle and silent second", Figures.at("idle")}, Yardstick, "ms", 3);
    Report({"... with the strips of zones and inputs", Figures.at("idleWithMeters")}, Yardstick, "ms", 3);
}

/// What a person sees on an old laptop: on a third of one core, without graphics hardware. There the YARDSTICK takes so
/// many milliseconds.
void ReportOldLaptop(const tFigures &Figures)
{
    constexpr double YARDSTICK_MS = 14;
    const auto Row = [&](const char *What, const QByteArray &Figure, double AtMost) {
        // Of several figures the slowest counts.
        std::pair<double, QByteArray> Slowest;
        for (const auto &[Name, Values] : Figures) {
            if (Name.startsWith(Figure))
                Slowest = std::max(Slowest, {YARDSTICK_MS * Median(Values), Name.mid(Figure.size())});
        }
        printf("%-50s %12.0f ms   %-57s", What, Slowest.first, Slowest.second.constData());
        Judge(Slowest.first, AtMost);
    };
    printf("On a third of a core, without graphics hardware:\n");
    Row("Starting, until the window can be used", "start", 1500);
    Row("Coming back to the slowest page", "back:", 100);
    Row("A second at 30 frames, where most moves", "moving:", 1000);
}

} // namespace

int main(int argc, char *argv[])
{
    NeedScreen(argv[0]);
    const QCoreApplication Application(argc, argv);

    const tFigures Offline = Watch("offline");
    Report({"Run Offline to the first page, 64 zones", Offline.at("firstPage")},
           {"the start to the first frame", Offline.at("start")}, "ms", 2);
    ReportCosts(Offline);

    const QTemporaryDir Folder;
    const auto WatchWithUnit = [&](const QString &Way) {
        const cUnitProcess Unit("unit_host", {"64", Folder.path()});
        return Watch(Way);
    };
    const tFigures Network = WatchWithUnit("network");
    qputenv("ZEM_ADDRESS", cRoundTripCounter::UNIT_ADDRESS);
    const tFigures Proxy = WatchWithUnit("proxy");
    printf("%-125s", "Round trips of connecting over the network, 64 zones, the most of all rounds");
    Judge(std::ranges::max(Proxy.at("roundTrips")), 20);
    ReportCosts(Network);

    qunsetenv("ZEM_ADDRESS");
    qputenv("QT_QUICK_BACKEND", "software");
    cUnitProcess LoudUnit("LoudUnit");
    LoudUnit.write("loud\n");
    LoudUnit.waitForBytesWritten();
    ReportOldLaptop(Watch("busy"));
}
