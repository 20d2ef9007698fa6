/*
 * Sets up the globals for drawing, the messaging core and the QML engine, then runs the event
 * loop. cLook fills the globals and clears them in reverse. The constructor of cProgram starts
 * messaging before it prepares the engine; Run() loads the root page only after that.
 */
#include "Program.h"

#include "base/Trace.h"
#include "base/Version.h"
#include "ui/images/IconProvider.h"
#include "ui/images/QMLFactoryImageProvider.h"
#include "ui/theme/FontManager.h"
#include "zunet/transport/NetworkConnection.h"

#include <QApplication>
#include <QDebug>
#include <QNetworkAccessManager>
#include <QQmlContext>
#include <QQmlNetworkAccessManagerFactory>

namespace {

/// All that pages need is in the program. An address in a page can only have come from somebody else.
class cNoNetworkForPages : public QQmlNetworkAccessManagerFactory {
public:
    // QML may call this from several threads, so it must stay reentrant: it keeps no state.
    QNetworkAccessManager *create(QObject *Parent) override { return new cRefusing(Parent); }

private:
    class cRefusing : public QNetworkAccessManager {
    public:
        using QNetworkAccessManager::QNetworkAccessManager;

    protected:
        /// A request for nowhere fails by itself.
        QNetworkReply *createRequest(Operation, const QNetworkRequest &, QIODevice *) override
        {
            // The caller still expects a reply object, so the base class makes one, which ends in
            // an error.
            return QNetworkAccessManager::createRequest(GetOperation, QNetworkRequest());
        }
    };
};

} // namespace

cLook::cLook()
{
    cFontManager::Init(1.0f);
    gProjectSwitchImageFactory = &mSwitchImages;
    gUISettings = &mUISettings;
    gDrawingUtility = &mDrawingUtility;
    gThemeColours = &mThemeColours;
    QApplication::setPalette(mThemeColours.WidgetColours());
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

void cProgram::PrepareEngine(QQmlEngine &Engine)
{
    // The engine does not take ownership of the factory, so it has to outlive the engine.
    static cNoNetworkForPages NoNetwork;
    Engine.setNetworkAccessManagerFactory(&NoNetwork);
    for (const char *Path : {"qrc:/", "qrc:/VarrowComponents", "qrc:/qml/ZuQml"})
        Engine.addImportPath(Path);
    // Pages look this name up when their bindings run, so it must be set before a page is loaded.
    Engine.rootContext()->setContextProperty("systemManager", &mSystemManager);
    // Unlike the factory, image providers belong to the engine from here on, which deletes them.
    Engine.addImageProvider("graphicsfactory", new cQMLFactoryImageProvider);
    Engine.addImageProvider("icons", new cIconProvider);
}

int cProgram::Run(const QElapsedTimer &SinceStart)
{
    mEngine.load(QUrl("qrc:/main.qml"));
    // load() returns nothing: a page that could not be made shows only in the empty list of root
    // objects.
    if (mEngine.rootObjects().isEmpty())
        return -1;
    qDebug().noquote() << "Booted in:" << SinceStart.elapsed() << "ms";
    return QApplication::exec();
}
