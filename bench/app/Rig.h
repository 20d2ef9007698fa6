/*
 * Sets up the application and its units for the benches. A cRig makes the application object, the
 * program and the QML engine in the order in which they need each other, and a cUnitProcess starts
 * a helper program from the same folder and waits for its "ready". The functions work on the
 * system manager, which they find in the engine's root context. They turn its connecting and
 * disconnecting into calls that return when it is done, by running the event loop meanwhile.
 */
#pragma once

#include "app/program/Program.h"
#include "app/program/RegisterMetaTypes.h"
#include "base/FileLocations.h"

#include <QApplication>
#include <QFont>
#include <QProcess>
#include <QQmlContext>
#include <QTemporaryDir>

/// What the benches of the application stand on.

inline void WaitUntil(const std::function<bool()> &Condition)
{
    // Sleeps until there are events and then looks again. A condition that changes without an
    // event in this thread is noticed only with the next one, and there is no time limit.
    while (!Condition())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

inline cSystemManager &ManagerOf(const QQmlEngine &Engine)
{
    return *Engine.rootContext()->contextProperty("systemManager").value<cSystemManager *>();
}

inline void Connect(cSystemManager &Manager, const QString &Address)
{
    Manager.connectToUnit(Address, "Admin", "");
    // This also ends when connecting has failed, hence the question after it.
    WaitUntil([&] { return !Manager.connectingToUnit(); });
    if (!Manager.connectedToUnit())
        qFatal("No connection to %s.", qPrintable(Address));
}

inline void Disconnect(cSystemManager &Manager)
{
    Manager.disconnectFromUnit();
    WaitUntil([&] { return !Manager.connectedToUnit(); });
}

/// A unit in another process, which is ready for clients once this is made.
class cUnitProcess : public QProcess {
public:
    explicit cUnitProcess(const QString &Program, const QStringList &Arguments = {})
    {
        // Errors show up in the bench's own error output, while the standard output stays readable
        // here for "ready".
        setProcessChannelMode(ForwardedErrorChannel);
        start(QCoreApplication::applicationDirPath() + "/" + Program, Arguments);
        while (!readAllStandardOutput().contains("ready")) {
            // False when the process has ended or has said nothing for 30 seconds, which is Qt's
            // default.
            if (!waitForReadyRead())
                qFatal("%s does not start.", qPrintable(Program));
        }
    }
    ~cUnitProcess() override
    {
        terminate();
        // Gives the process time to end by itself. The destructor of QProcess would kill it.
        waitForFinished();
    }
};

/// The program without its window, with its files in a folder of their own.
class cRig {
public:
    // argc is a reference because QApplication keeps one: the caller's variable has to live as
    // long as the rig.
    cRig(int &argc, char *argv[])
    {
        cFileLocations::SetRoot(mFolder.path());
        // Qt reads this when the application object is made, so it can't come later.
        if (qEnvironmentVariableIsEmpty("DISPLAY"))
            qputenv("QT_QPA_PLATFORM", "offscreen");
        mApplication.emplace(argc, argv);
        QApplication::setFont(QFont("Arial", 17));
        RegisterMetaTypes();
        mProgram.emplace().PrepareEngine(mEngine.emplace());
    }

    QQmlEngine &GetEngine() { return *mEngine; }
    cSystemManager &GetManager() { return ManagerOf(*mEngine); }

    const QTemporaryDir mFolder;

private:
    // Destroyed from the last to the first: the engine before the program whose objects it uses,
    // then the application, and the folder of the files at the very end.
    std::optional<QApplication> mApplication;
    std::optional<cProgram> mProgram;
    std::optional<QQmlEngine> mEngine;
};
