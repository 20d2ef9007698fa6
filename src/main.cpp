#include "app/program/Program.h"
#include "app/program/RegisterMetaTypes.h"
#include "app/program/Renderer.h"
#include "base/FileLocations.h"
#include "base/Trace.h"

#include <QApplication>
#include <QFont>
#include <QIcon>
#include <QLoggingCategory>
#include <QQuickWindow>
#include <QSettings>

int main(int argc, char *argv[])
{
    QElapsedTimer SinceStart;
    SinceStart.start();
    LetNoOutputWait();
    // A full disk may cut a cached page or shader short, which could end the program at this start and all later ones.
    qputenv("QML_DISABLE_DISK_CACHE", "1");
    QApplication::setAttribute(Qt::AA_DisableShaderDiskCache);

    QApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    // Text at 150 % is neither 100 nor 200.
    QApplication::setHighDpiScaleFactorRoundingPolicy(Qt::HighDpiScaleFactorRoundingPolicy::PassThrough);
    QApplication::setFont(QFont("Arial", 17));
    QApplication::setOrganizationName("Corvane");
    QApplication::setApplicationName(QString("Zem ") + VERSION_TEXT);
    QLoggingCategory::setFilterRules("qt.qml.connections=false");
    QSettings::setDefaultFormat(QSettings::IniFormat);

    const QApplication Application(argc, argv);
    QApplication::setDesktopFileName("zem");
    QApplication::setWindowIcon(QIcon(cFileLocations::GIFsAndImagesPath() + "/zem.svg"));
    RegisterMetaTypes();
    if (NeedsSoftwareRenderer())
        QQuickWindow::setSceneGraphBackend(QSGRendererInterface::Software);
    cEdgeSweeper EdgeSweeper;
    qApp->installEventFilter(&EdgeSweeper);
    return cProgram().Run(SinceStart);
}
