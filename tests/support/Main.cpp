// The main function of every test program.

#include "ErrorTraces.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QLoggingCategory>
#include <QTemporaryDir>

#ifdef QT_WIDGETS_LIB
#include <QApplication>
using tApplication = QApplication;
#elif defined(QT_GUI_LIB)
#include <QGuiApplication>
using tApplication = QGuiApplication;
#else
#include <QCoreApplication>
using tApplication = QCoreApplication;
#endif

/// Qt's platform for tests forgets its screen, its controls some of what they have drawn, its scroller a recognizer
/// that no finger has used.
extern "C" const char *__lsan_default_suppressions()
{
    return "leak:libqoffscreen.so\nleak:libQt5Quick\nleak:QScroller::grabGesture";
}

extern "C" const char *__lsan_default_options()
{
    return "print_suppressions=0";
}

/// The trace of calls names the test in which a program ended.
extern "C" const char *__asan_default_options()
{
    return "handle_abort=1";
}

extern "C" const char *__ubsan_default_options()
{
    return "print_stacktrace=1";
}

int main(int argc, char *argv[])
{
    // Whatever a test writes lands in a folder that goes away with the program, never in the user's own.
    const QTemporaryDir Home;
    for (const char *Variable :
         {"HOME", "TMPDIR", "XDG_CACHE_HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_RUNTIME_DIR"}) {
        const QString Folder = Home.filePath(Variable);
        QDir().mkpath(Folder);
        QFile::setPermissions(Folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        qputenv(Variable, Folder.toLocal8Bit());
    }
    QDir::setCurrent(Home.path());

    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");

    testing::InitGoogleTest(&argc, argv);
    tApplication Application(argc, argv);
    WatchErrorTraces();
    QLoggingCategory::setFilterRules("*.debug=false");
    return RUN_ALL_TESTS();
}
