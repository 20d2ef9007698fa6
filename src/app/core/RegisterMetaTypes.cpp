/*
 * Makes the program's types known to Qt's meta-type system and to QML, which has to happen before
 * queued signals carry them or pages that import them are loaded.
 */
#include "RegisterMetaTypes.h"

#include "AvailableUnit.h"
#include "RegisterUiTypes.h"
#include "TraceEvent.h"
#include "UserProfile.h"

#include "items/DoubleClickThief.h"

void RegisterMetaTypes()
{
    RegisterUiTypes();

    // What queued signals carry.
    qRegisterMetaType<sTraceEvent>("sTraceEvent");
    qRegisterMetaType<QList<sTraceEvent>>("QList<sTraceEvent>");
    qRegisterMetaType<nZemUnitType::eZemUnitType>("nZemUnitType::eZemUnitType");

    qmlRegisterType<cDoubleClickThief>("Varrow", 1, 0, "DoubleClickThief");
    // Registered for its enum values only; a page that tries to create one gets the text as its
    // error.
    qmlRegisterUncreatableMetaObject(nZemUnitType::staticMetaObject, "Varrow", 1, 0, "ZemUnitType",
                                     "Unit type enum definitions");
    qmlRegisterUncreatableMetaObject(cUserProfile::staticMetaObject, "VarrowEnums", 1, 0, "UserPermissions",
                                     "Not creatable as it is an enum type");
}
