/*
 * Makes C++ types known to Qt's type system under the names that queued signals and QML pages use.
 * The first registrations are for values that travel in signals; most of the others give a type a
 * module, a version and a QML name. Pages can create some of these types themselves, while
 * uncreatable ones are only named there and their objects come from C++. Namespaces and some
 * classes are registered for their enums alone. The strings are a contract with the QML files: a
 * changed module or name breaks pages when they load, not when the program is compiled.
 */
#include "RegisterMetaTypes.h"

#include "app/backup/BackupPhase.h"
#include "app/controllers/ControllerTypes.h"
#include "app/controllers/FrontPanelBackend.h"
#include "app/controllers/IPCSimulatorBackend.h"
#include "app/processing/DirectOutFormBackend.h"
#include "app/processing/DynamicsCurves.h"
#include "app/processing/GEQFormBackend.h"
#include "app/processing/GEQGraphBackend.h"
#include "app/processing/HistoryMeterDriver.h"
#include "app/processing/PEQQmlBackEnd.h"
#include "app/scenes/EmbeddedRecallFormBackend.h"
#include "app/scenes/LoopSearcher.h"
#include "app/scenes/SceneBackend.h"
#include "app/tools/CopyResetBackend.h"
#include "app/tools/LibraryEntry.h"
#include "app/tools/RTABackend.h"
#include "base/ZemUnitType.h"
#include "model/events/TraceEvent.h"
#include "model/identity/UserProfile.h"
#include "model/protocol/ParametricEQ.h"
#include "model/protocol/Playback.h"
#include "ui/RegisterUiTypes.h"

void RegisterMetaTypes()
{
    RegisterUiTypes();

    // What queued signals carry.
    qRegisterMetaType<sTraceEvent>("sTraceEvent");
    // A list is a type of its own to Qt's queued connections, registered besides its element. The
    // text must match the spelling in signals, because types can be looked up by name.
    qRegisterMetaType<QList<sTraceEvent>>("QList<sTraceEvent>");
    qRegisterMetaType<nEmbeddedRecall::eLoopSearcherStatus>("nEmbeddedRecall::eLoopSearcherStatus");
    qRegisterMetaType<nSystemManagerControllers::eControllerType>("nSystemManagerControllers::eControllerType");
    qRegisterMetaType<nZemUnitType::eZemUnitType>("nZemUnitType::eZemUnitType");

    // Only the pointer is registered, without a QML name: properties and variants can carry it,
    // but a page can't declare such an object.
    qRegisterMetaType<cPEQDriverInterface *>();
    // Pages see the name in the string, without the 2 of the C++ class. Renaming the class doesn't
    // affect them as long as the string stays.
    qmlRegisterType<cPEQQmlBackEnd2>("ZuQml", 2, 0, "PEQQmlBackEnd");
    // Pages may use this name as a type, but an attempt to create an object fails with the last
    // argument as its error message.
    qmlRegisterUncreatableType<cPEQQmlBandBase2>("ZuQml", 2, 0, "PEQQmlBandBase", "Cannot instantiate base class");
    qmlRegisterUncreatableType<cPEQScaleText>("ZuQml", 2, 0, "PEQScaleText",
                                              "This type should not be used directly in qml");
    // A namespace has no objects, so its meta-object is registered instead. Pages that import
    // VarrowEnums 1.0 read the enum values through the name PEQTypes.
    qmlRegisterUncreatableMetaObject(nPEQ::staticMetaObject, "VarrowEnums", 1, 0, "PEQTypes",
                                     "PEQ Enum definitions only");
    qmlRegisterType<cPEQQmlBand2>("ZuQml", 2, 0, "PEQQmlBand");
    qmlRegisterType<cBandPassQmlBand>("ZuQml", 2, 0, "BandPassQmlBand");
    qmlRegisterType<cCompQmlBackEnd>("Varrow", 1, 0, "CompQmlBackEnd");
    qmlRegisterType<cLimiterQMLBackEnd>("Varrow", 1, 0, "LimiterQmlBackEnd");
    qmlRegisterType<cGEQGraphBackend>("Varrow", 1, 0, "GEQGraphBackend");
    // The same C++ class gets a second QML name below, GEQDriver. Pages may use either, so both
    // must stay while pages refer to them.
    qmlRegisterUncreatableType<cGEQDriver>("Varrow", 1, 0, "GEQDriverInterface",
                                           "Cannot instantiate this abstract interface");
    qmlRegisterUncreatableType<cGEQDriver>("Varrow", 1, 0, "GEQDriver", "Cannot instantiate this driver");
    qmlRegisterUncreatableType<cGEQFormBackend>("Varrow", 1, 0, "GEQFormBackend", "GEQ Form Backend");
    qmlRegisterUncreatableType<cGEQBackend>("Varrow", 1, 0, "GEQBackend", "GEQ Backend");
    qmlRegisterUncreatableType<cDirectOutFormBackend>("Varrow", 1, 0, "DirectOutFormBackend",
                                                      "Created and owned by System Manager");
    qRegisterMetaType<cFrontPanelBackend *>();
    qmlRegisterType<cFrontPanelScreen>("Varrow", 1, 0, "FrontPanelScreen");
    // Not a repetition of the enum's registration above: that one lets signals carry the value,
    // this one lets pages read the values by name. The same holds for nZemUnitType and
    // nEmbeddedRecall below.
    qmlRegisterUncreatableMetaObject(nSystemManagerControllers::staticMetaObject, "Varrow", 1, 0,
                                     "SystemManagerControllers", "IP GPIO controller enum definitions");
    qmlRegisterUncreatableType<cIPCPopoutManager>("Varrow", 1, 0, "IPCPopoutManager",
                                                  "Created and owned by system manager");
    qmlRegisterUncreatableMetaObject(nZemUnitType::staticMetaObject, "Varrow", 1, 0, "ZemUnitType",
                                     "Unit type enum definitions");
    qmlRegisterUncreatableMetaObject(nConfigOptionsNameSpace::staticMetaObject, "Varrow", 1, 0, "ConfigOptions",
                                     "Config restore/write options definitions only");
    qmlRegisterUncreatableMetaObject(nEmbeddedRecall::staticMetaObject, "Varrow", 1, 0, "EmbeddedRecall",
                                     "Enum definitions only");
    qmlRegisterUncreatableType<cEmbeddedRecallFormBackend>(
        "Varrow", 1, 0, "EmbeddedRecallFormBackend", "Embedded Recall Form Backend Created by SceneManagerBackend");
    qmlRegisterUncreatableType<cSceneBackend>("Varrow", 1, 0, "SceneBackend",
                                              "Scene backend object created by c++ backend");
    // Although cPlayback is a class, only its meta-object is registered, so pages get its enums
    // and no objects.
    qmlRegisterUncreatableMetaObject(cPlayback::staticMetaObject, "VarrowEnums", 1, 0, "Playback",
                                     "Not creatable as it is an enum type");
    qmlRegisterUncreatableMetaObject(nChannelCopyReset::staticMetaObject, "VarrowEnums", 1, 0, "ChannelCopyResetMode",
                                     "Not creatable as it is an enum type");
    qmlRegisterUncreatableType<cRTABand>("Varrow", 1, 0, "RTABand", "Created and owned by the RTABackend");
    // Enums are spread over two modules: this one is in Varrow, the one for copy and reset in
    // VarrowEnums. A page must import the module given here.
    qmlRegisterUncreatableMetaObject(nMonitor::staticMetaObject, "Varrow", 1, 0, "MonitorPointEnum",
                                     "Monitor Enum definitions only");
    qmlRegisterUncreatableMetaObject(nLibraryEntryType::staticMetaObject, "Varrow", 1, 0, "LibraryEntryType",
                                     "Library Enum definitions only");
    // Pages reach the enums of cUserProfile as UserPermissions; the name of the class is unknown
    // to them.
    qmlRegisterUncreatableMetaObject(cUserProfile::staticMetaObject, "VarrowEnums", 1, 0, "UserPermissions",
                                     "Not creatable as it is an enum type");
}
