#include "RegisterUiTypes.h"

#include "drivers/AdaptingDrivers.h"
#include "drivers/QtSignalSlotContinuousControllerDriver.h"
#include "drivers/QtSignalSlotMeterDriver.h"
#include "drivers/SwitchDrivers.h"
#include "formats/ZuCCFormat.h"
#include "items/DoubleClickThief.h"
#include "items/DragArea.h"
#include "items/PathPainterPath.h"
#include "lists/GridSelection.h"
#include "theme/HouseStyle.h"
#include "theme/ThemeColours.h"
#include "theme/UISettings.h"

#include <QQmlEngine>

void RegisterUiTypes()
{
    // The word types by the names that signals and slots give them.
    qRegisterMetaType<UBYTE>("UBYTE");
    qRegisterMetaType<UWORD>("UWORD");
    qRegisterMetaType<GAIN>("GAIN");
    qRegisterMetaType<SLONG>("SLONG");

    // What invokable functions return to QML.
    qRegisterMetaType<cGridSelectionTabsBackend *>();
    qRegisterMetaType<cAdaptingCCDriver *>();
    qRegisterMetaType<cAdaptingBoolDriver *>();

    qmlRegisterType<cQtSignalSlotSwitchDriver>("ZuDrivers", 1, 0, "QtSignalSlotSwitchDriver");
    qmlRegisterType<cQtSignalSlotContinuousControllerDriver>("ZuDrivers", 1, 0,
                                                             "QtSignalSlotContinuousControllerDriver");
    qmlRegisterType<cQtSignalSlotMeterDriver>("ZuDrivers", 1, 0, "QtSignalSlotMeterDriver");
    qmlRegisterType<cQtIntegerSwitchDriver>("ZuDrivers", 1, 0, "QtIntegerSwitchDriver");
    qmlRegisterType<cQtBooleanSwitchDriver>("ZuDrivers", 1, 0, "QtBooleanSwitchDriver");
    qmlRegisterType<cZuCCFormat>("ZuDrivers", 1, 0, "ZuCCFormat");

    UseHouseStyle();
    qmlRegisterSingletonType<cThemeColours>("ThemeColours", 1, 0, "Theme", cThemeColours::SingletonProvider);
    qmlRegisterSingletonType<cUISettings>("UISettingsSingleton", 1, 0, "UISettings",
                                          cUISettings::UISettingsSingletonProvider);
    qmlRegisterType<cDragArea>("ZuQml", 2, 0, "DragArea");

    qmlRegisterType<cDoubleClickThief>("Varrow", 1, 0, "DoubleClickThief");
    qRegisterMetaType<QPainterPath>("QPainterPath");
    qRegisterMetaType<QPainterPathWrapper *>("QPainterPathWrapper*");
    qmlRegisterType<QQuickPathPainterPath>("Varrow", 1, 0, "PathPainterPath");
}
