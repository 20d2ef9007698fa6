#include "Program.h"

#include "base/Trace.h"
#include "base/Version.h"
#include "ui/images/IconProvider.h"
#include "ui/images/QMLFactoryImageProvider.h"
#include "ui/theme/FontManager.h"
#include "zunet/transport/NetworkConnection.h"

#include <QApplication>
#include <QDebug>
#include <QQmlContext>

cLook::cLook()
{
    cFontManager::Init(1.0f);
    gProjectSwitchImageFactory = &mSwitchImages;
    gUISettings = &mUISettings;
    gDrawingUtility = &mDrawingUtility;
    gThemeColours = &mThemeColours;
}

cLook::~cLook()
{
    gThemeColours = nullptr;
    gDrawingUtility = nullptr;
    gUISettings = nullptr;
    gProjectSwitchImageFactory = nullptr;
    cFontManager::Cleanup();
}

cProgram::cProgram()
{
    cUnixSignalManager::SetUpUnixHandler();
    DIAGNOSTIC_TRACE("Zem SystemManager launched - %s", VERSION_TEXT);
    mMessagingCore.Start();
    PrepareEngine(mEngine);
}

cProgram::~cProgram()
{
    // What follows takes the poll lock, which is held while a connection is being opened.
    mMessagingCore.GetNetwork().StopOpeningConnections();
}

void cProgram::PrepareEngine(QQmlEngine &Engine)
{
    for (const char *Path : {"qrc:/", "qrc:/VarrowComponents", "qrc:/qml/ZuQml"})
        Engine.addImportPath(Path);
    Engine.rootContext()->setContextProperty("systemManager", &mSystemManager);
    Engine.addImageProvider("graphicsfactory", new cQMLFactoryImageProvider);
    Engine.addImageProvider("icons", new cIconProvider);
}

int cProgram::Run(const QElapsedTimer &SinceStart)
{
    mEngine.load(QUrl("qrc:/main.qml"));
    if (mEngine.rootObjects().isEmpty())
        return -1;
    qDebug().noquote() << "Booted in:" << SinceStart.elapsed() << "ms";
    return QApplication::exec();
}
