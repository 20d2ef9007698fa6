// Runs the tests that are written in QML, each on the program's own pages and controls.

#include "Doubles.h"

#include "ui/images/IconProvider.h"
#include "ui/images/QMLFactoryImageProvider.h"
#include "ui/RegisterUiTypes.h"
#include "ui/theme/ThemeColours.h"
#include "ui/theme/UISettings.h"

#include <QApplication>
#include <QQmlContext>
#include <QQmlEngine>
#include <QStyleHints>
#include <QtQuickTest>

/// What start-up does before the first page.
class cSetup : public QObject {
    Q_OBJECT

public slots:
    void applicationAvailable()
    {
        QGuiApplication::setFont(QFont("Arial", 17));
        RegisterUiTypes();
        gUISettings = &mSettings;
        gThemeColours = &mTheme;
    }

    void qmlEngineAvailable(QQmlEngine *Engine)
    {
        Engine->addImportPath("qrc:/");
        Engine->addImageProvider("graphicsfactory", new cQMLFactoryImageProvider);
        Engine->addImageProvider("icons", new cIconProvider);
        Engine->rootContext()->setContextProperty("doubles", &mDoubles);
        connect(Engine, &QQmlEngine::warnings, this, [this] { mWarned = true; });
    }

public:
    /// A page that warns is broken, whatever its tests say.
    bool mWarned = false;

private:
    cUISettings mSettings;
    cThemeColours mTheme;
    cDoubles mDoubles;
};

int main(int argc, char *argv[])
{
    QApplication Application(argc, argv);
    // As on a desktop.
    QApplication::styleHints()->setUseHoverEffects(true);
    cSetup Setup;
    const int Failures = quick_test_main_with_setup(argc, argv, "Pages", nullptr, &Setup);
    return Failures + Setup.mWarned;
}

#include "Main.moc"
