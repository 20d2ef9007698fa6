#include "RegisterUiTypes.h"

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

    qmlRegisterType<cZuCCFormat>("ZuDrivers", 1, 0, "ZuCCFormat");
}
