/*
 * Tells Qt and QML about the types that the interface uses, in one function that has to run before
 * QML asks for them. Pointer and word types go to the meta-type system; the others become elements
 * and singletons under a module name and version, and QML files that import them depend on these
 * strings. On the way it also sets the house style and creates the rule objects.
 */
#include "RegisterUiTypes.h"

#include "model/protocol/Texts.h"
#include "ui/drivers/AdaptingDrivers.h"
#include "ui/drivers/QtSignalSlotContinuousControllerDriver.h"
#include "ui/drivers/QtSignalSlotMeterDriver.h"
#include "ui/drivers/SwitchDrivers.h"
#include "ui/formats/ZuCCFormat.h"
#include "ui/grids/MatrixCells.h"
#include "ui/items/DoubleClickRule.h"
#include "ui/items/DoubleClickThief.h"
#include "ui/items/DragArea.h"
#include "ui/items/FileChooser.h"
#include "ui/items/HoverRule.h"
#include "ui/items/KeyRules.h"
#include "ui/items/MeterWatch.h"
#include "ui/items/PathPainterPath.h"
#include "ui/items/PinchSurface.h"
#include "ui/items/ScrollRule.h"
#include "ui/items/Spoken.h"
#include "ui/lists/GridSelection.h"
#include "ui/theme/HouseStyle.h"
#include "ui/theme/ThemeColours.h"
#include "ui/theme/UISettings.h"

#include <QQmlEngine>

void RegisterUiTypes()
{
    // The word types by the names that signals and slots give them.
    qRegisterMetaType<UBYTE>("UBYTE");
    qRegisterMetaType<UWORD>("UWORD");
    qRegisterMetaType<GAIN>("GAIN");
    qRegisterMetaType<SLONG>("SLONG");

    // What properties and invokable functions give to QML.
    qRegisterMetaType<sTextLimits>();
    qRegisterMetaType<cGridSelectionTabsBackend *>();
    // This class and the next are abstract: QML cannot create them and only gets pointers to
    // objects that C++ has made.
    qRegisterMetaType<cAdaptingCCDriver *>();
    qRegisterMetaType<cAdaptingBoolDriver *>();

    // QML creates elements without arguments, so the driver constructors need a default for each
    // one. A driver made so has no net object until netObjectName is set.
    qmlRegisterType<cQtSignalSlotSwitchDriver>("ZuDrivers", 1, 0, "QtSignalSlotSwitchDriver");
    qmlRegisterType<cQtSignalSlotContinuousControllerDriver>("ZuDrivers", 1, 0,
                                                             "QtSignalSlotContinuousControllerDriver");
    qmlRegisterType<cQtSignalSlotMeterDriver>("ZuDrivers", 1, 0, "QtSignalSlotMeterDriver");
    qmlRegisterType<cQtIntegerSwitchDriver>("ZuDrivers", 1, 0, "QtIntegerSwitchDriver");
    qmlRegisterType<cQtBooleanSwitchDriver>("ZuDrivers", 1, 0, "QtBooleanSwitchDriver");
    qmlRegisterType<cZuCCFormat>("ZuDrivers", 1, 0, "ZuCCFormat");

    UseHouseStyle();
    // Without an application object the four rules are left out, while the types are still
    // registered.
    if (qApp) {
        new cKeyRules(qApp);
        new cDoubleClickRule(qApp);
        new cHoverRule(qApp);
        new cScrollRule(qApp);
    }
    // The engine calls a provider when QML first uses the singleton, not here.
    qmlRegisterSingletonType<cThemeColours>("ThemeColours", 1, 0, "Theme", cThemeColours::SingletonProvider);
    qmlRegisterSingletonType<cUISettings>("UISettingsSingleton", 1, 0, "UISettings",
                                          cUISettings::UISettingsSingletonProvider);
    qmlRegisterType<cDragArea>("ZuQml", 2, 0, "DragArea");
    qmlRegisterType<cPinchSurface>("ZuQml", 2, 0, "PinchSurface");

    // Each engine that uses the texts gets its own object and owns it.
    qmlRegisterSingletonType<cTexts>("Varrow", 1, 0, "Texts",
                                     [](QQmlEngine *, QJSEngine *) -> QObject * { return new cTexts; });
    qmlRegisterType<cDoubleClickThief>("Varrow", 1, 0, "DoubleClickThief");
    // The name serves the attached use; trying to create one in QML ends in this message.
    qmlRegisterUncreatableType<cSpoken>("Varrow", 1, 0, "Spoken", "Only attached to controls");
    cSpoken::TellReaders();
    qmlRegisterType<cMatrixCells>("Varrow", 1, 0, "MatrixCells");
    qmlRegisterType<cFileChooser>("Varrow", 1, 0, "FileChooser");
    qmlRegisterType<cMeterWatch>("Varrow", 1, 0, "MeterWatch");
    qRegisterMetaType<QPainterPath>("QPainterPath");
    qRegisterMetaType<QPainterPathWrapper *>("QPainterPathWrapper*");
    qmlRegisterType<QQuickPathPainterPath>("Varrow", 1, 0, "PathPainterPath");
}
