// What somebody waits for at the end of 1 Mbit/s, while the meters of a page move.

#include "Report.h"
#include "Rig.h"

#include "app/channels/InputChannelBackend.h"
#include "app/scenes/SceneManagerBackend.h"

#include <QQmlComponent>
#include <QQuickItem>
#include <QQuickWindow>

using namespace std::chrono_literals;

namespace {

/// Until the unit has the preset.
tTime Store(cSceneManagerBackend &Presets)
{
    // The signal is connected before store() is called. The nested loop keeps the page and its
    // meters running, so their traffic counts towards the time. sceneStored has to come while
    // exec() runs, since a quit() before that is lost.
    return TimeOf([&] {
        QEventLoop Loop;
        QObject::connect(&Presets, &cSceneManagerBackend::sceneStored, &Loop, &QEventLoop::quit);
        Presets.Scene(0)->store();
        Loop.exec();
    });
}

tTime BackUp(cSystemManager &Manager, const QString &File)
{
    const tTime Time = TimeOf([&] {
        Manager.writeConfig(QUrl::fromLocalFile(File), 0);
        WaitUntil([&] { return !Manager.isBusy(); });
    });
    // Not timed. This also proves that a file was written, and the next call begins without one.
    if (!QFile::remove(File))
        qFatal("There is no backup.");
    return Time;
}

} // namespace

int main(int argc, char *argv[])
{
    cRig Rig(argc, argv);
    cSystemManager &Manager = Rig.GetManager();
    // Set before the two processes are made, as a child gets its environment when it starts.
    qputenv("ZEM_ADDRESS", "127.0.0.2");
    cUnitProcess Unit("LoudUnit");
    Unit.write("loud\n");
    const cUnitProcess Link("SlowLink", {"1"});
    Connect(Manager, "127.0.0.1");

    // Nothing draws the page, but it listens.
    QQmlComponent Component(&Rig.GetEngine(), QUrl("qrc:/InputsForm.qml"));
    const std::unique_ptr<QQuickItem> Page(qobject_cast<QQuickItem *>(Component.create()));
    if (!Page)
        qFatal("%s", qPrintable(Component.errorString()));
    const QQuickWindow Window;
    const auto &Input = *static_cast<cInputChannelBackend *>(Manager.inputChannelBackend(0));
    Input.faderDriver->setNetworkValue(0x8000);
    Page->setParentItem(Window.contentItem());
    // Without this wait the first rounds could run over a link that carries no meters yet.
    QEventLoop UntilMetersMove;
    QObject::connect(Input.meterPostFaderDriver(), &cParamHubDriver::valueChanged, &UntilMetersMove, &QEventLoop::quit);
    UntilMetersMove.exec();

    auto &Presets = *qobject_cast<cSceneManagerBackend *>(Manager.sceneManager());
    // This first store is left out of the rounds below.
    Store(Presets);
    std::vector<double> Stores;
    for (int Round = 0; Round < 9; ++Round)
        Stores.push_back(Store(Presets) / 1s);
    printf("%-125s", "Seconds until a preset is stored over 1 Mbit/s while meters move, the most of all rounds");
    // One slow round out of nine is enough to miss the half second, where a mean could hide it.
    Judge(std::ranges::max(Stores), 0.5);

    const QString File = Rig.mFolder.filePath("Hall.cfg");
    // Measured before the page leaves the window. The second backup runs among the arguments of
    // Report(), when the page has gone.
    const double WhileMetersMove = BackUp(Manager, File) / 1s;
    Page->setParentItem(nullptr);
    Report({"A backup over 1 Mbit/s while meters move", {WhileMetersMove}},
           {"while no page shows any", {BackUp(Manager, File) / 1s}}, "s", 3);
}
