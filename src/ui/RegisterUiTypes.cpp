#include "RegisterUiTypes.h"

#include "drivers/AdaptingDrivers.h"
#include "drivers/QtSignalSlotContinuousControllerDriver.h"
#include "drivers/QtSignalSlotMeterDriver.h"
#include "drivers/SwitchDrivers.h"
#include "formats/ZuCCFormat.h"
#include "lists/GridSelection.h"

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
}
