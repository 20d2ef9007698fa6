// The main function of every test program.

#include "ErrorTraces.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>

#ifdef QT_WIDGETS_LIB
#include <QApplication>
using tApplication = QApplication;
#else
#include <QCoreApplication>
using tApplication = QCoreApplication;
#endif

int main(int argc, char *argv[])
{
    // Whatever a test writes lands in a folder that goes away with the program, never in the user's own.
    const QTemporaryDir Home;
    for (const char *Variable :
         {"HOME", "TMPDIR", "XDG_CACHE_HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_RUNTIME_DIR"}) {
        const QString Folder = Home.filePath(Variable);
        QDir().mkpath(Folder);
        qputenv(Variable, Folder.toLocal8Bit());
    }
    QDir::setCurrent(Home.path());

    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");

    testing::InitGoogleTest(&argc, argv);
    tApplication Application(argc, argv);
    WatchErrorTraces();
    return RUN_ALL_TESTS();
}
