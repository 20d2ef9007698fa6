// What the full matrix of a Zem-64 costs the window's thread on a large screen, drawing left out.

#include "Report.h"
#include "Rig.h"

#include "app/routing/AssignGridBackend.h"
#include "zunet/objects/SystemBuilder.h"

#include <QQmlComponent>
#include <QQuickItem>

namespace {

constexpr QSize SCREEN(1856, 960);

/// With all that it leaves to the event loop.
tTime CostOf(const std::function<void()> &Action)
{
    // The clock is that of the calling thread, so neither waiting nor work that other threads do
    // for the action counts.
    const tTime Start = ProcessorTime();
    Action();
    QCoreApplication::processEvents();
    // processEvents() leaves objects alone that wait after deleteLater(). Without this line their
    // deletion would not be counted, and they would pile up from round to round.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    return ProcessorTime() - Start;
}

} // namespace

int main(int argc, char *argv[])
{
    cRig Rig(argc, argv);
    cSystemManager &Manager = Rig.GetManager();
    Manager.runOfflineVarrow();
    WaitUntil([&] { return Manager.connectedToUnit(); });

    QQmlComponent Form(&Rig.GetEngine(), QUrl("qrc:/AssignsForm.qml"));
    const std::unique_ptr<QQuickItem> Page(qobject_cast<QQuickItem *>(Form.create()));
    if (!Page)
        qFatal("%s", qPrintable(Form.errorString()));
    Page->setSize(SCREEN);
    auto &Grid = *static_cast<cAssignGridBackend *>(Manager.property("assignGrid").value<QObject *>());
    Grid.shiftBoxClick(0, 0, Grid.rows(), Grid.columns());
    WaitUntil([] { return !gSystemBuilder->IsBusy(); });
    if (Grid.DisplayedCells(Grid.view()).size() < 1000)
        qFatal("The grid is not full.");

    const sMeasured Click = {"A click in the full 64 x 64 grid", [&] {
                                 // Both clicks hit the same cell and their mean counts, so that a
                                 // difference between the first and the second evens out.
                                 return CostOf([&] { Grid.clicked(9, 9); }) / 2 +
                                        CostOf([&] { Grid.clicked(9, 9); }) / 2;
                             }};
    const sMeasured Build = {"Building the full grid", [&] {
                                 // Going over to groups is not counted. It leaves the counted call
                                 // a grid to build each time, instead of one that is shown
                                 // already.
                                 CostOf([&] { Grid.setForInputToGroup(); });
                                 return CostOf([&] { Grid.setForInputToZone(); });
                             }};
    // If building takes 20 ms, a click may take 1 ms.
    Compare(Click, Build, 0.05);
    Compare(Build, YARDSTICK, 25);
}
