#include "RegisterMetaTypes.h"

#include "app/backup/BackupPhase.h"
#include "app/controllers/ControllerTypes.h"
#include "app/controllers/FrontPanelBackend.h"
#include "app/processing/DynamicsCurves.h"
#include "app/processing/GEQGraphBackend.h"
#include "app/processing/HistoryMeterDriver.h"
#include "app/processing/PEQQmlBackEnd.h"
#include "app/scenes/LoopSearcher.h"
#include "app/tools/CopyResetBackend.h"
#include "app/tools/LibraryEntry.h"
#include "app/tools/RTABackend.h"
#include "base/ZemUnitType.h"
#include "model/events/TraceEvent.h"
#include "model/identity/UserProfile.h"
#include "model/protocol/ParametricEQ.h"
#include "ui/RegisterUiTypes.h"

void RegisterMetaTypes()
{
    RegisterUiTypes();

    // What queued signals carry.
    qRegisterMetaType<sTraceEvent>("sTraceEvent");
    qRegisterMetaType<QList<sTraceEvent>>("QList<sTraceEvent>");
    qRegisterMetaType<nZemUnitType::eZemUnitType>("nZemUnitType::eZemUnitType");

    qRegisterMetaType<cPEQDriverInterface *>();
    qmlRegisterType<cPEQQmlBackEnd2>("ZuQml", 2, 0, "PEQQmlBackEnd");
    qmlRegisterUncreatableType<cPEQQmlBandBase2>("ZuQml", 2, 0, "PEQQmlBandBase", "Cannot instantiate base class");
    qmlRegisterUncreatableType<cPEQScaleText>("ZuQml", 2, 0, "PEQScaleText",
                                              "This type should not be used directly in qml");
    qmlRegisterUncreatableMetaObject(nPEQ::staticMetaObject, "VarrowEnums", 1, 0, "PEQTypes",
                                     "PEQ Enum definitions only");
    qmlRegisterType<cPEQQmlBand2>("ZuQml", 2, 0, "PEQQmlBand");
    qmlRegisterType<cBandPassQmlBand>("ZuQml", 2, 0, "BandPassQmlBand");
    qmlRegisterType<cCompQmlBackEnd>("Varrow", 1, 0, "CompQmlBackEnd");
    qmlRegisterType<cLimiterQMLBackEnd>("Varrow", 1, 0, "LimiterQmlBackEnd");
    qmlRegisterType<cGEQGraphBackend>("Varrow", 1, 0, "GEQGraphBackend");
    qmlRegisterType<cMeterWatch>("Varrow", 1, 0, "MeterWatch");
    qRegisterMetaType<cFrontPanelBackend *>();
    qmlRegisterType<cFrontPanelScreen>("Varrow", 1, 0, "FrontPanelScreen");
    qmlRegisterUncreatableMetaObject(nSystemManagerControllers::staticMetaObject, "Varrow", 1, 0,
                                     "SystemManagerControllers", "Controller type enum definitions");
    qmlRegisterUncreatableMetaObject(nZemUnitType::staticMetaObject, "Varrow", 1, 0, "ZemUnitType",
                                     "Unit type enum definitions");
    qmlRegisterUncreatableMetaObject(nConfigOptionsNameSpace::staticMetaObject, "Varrow", 1, 0, "ConfigOptions",
                                     "Config restore/write options definitions only");
    qmlRegisterUncreatableMetaObject(nEmbeddedRecall::staticMetaObject, "Varrow", 1, 0, "EmbeddedRecall",
                                     "Results of the search for loops");
    qmlRegisterUncreatableType<cCopyResetBackend>("VarrowEnums", 1, 0, "ChannelCopyResetMode",
                                                  "Not creatable as it is an enum type");
    qmlRegisterUncreatableType<cRTABand>("Varrow", 1, 0, "RTABand", "Created and owned by the RTABackend");
    qmlRegisterUncreatableMetaObject(nMonitor::staticMetaObject, "Varrow", 1, 0, "MonitorPointEnum",
                                     "Monitor Enum definitions only");
    qmlRegisterUncreatableMetaObject(nLibraryEntryType::staticMetaObject, "Varrow", 1, 0, "LibraryEntryType",
                                     "Library Enum definitions only");
    qmlRegisterUncreatableMetaObject(cUserProfile::staticMetaObject, "VarrowEnums", 1, 0, "UserPermissions",
                                     "Not creatable as it is an enum type");
}
