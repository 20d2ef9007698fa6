#include "ThemeColours.h"

#include "GlobalObject.h"

cThemeColours *gThemeColours = nullptr;

cThemeColours::cThemeColours()
{
    // QML reads the fields of a record only when its type is known by name.
    qRegisterMetaType<cLEDColours>("cLEDColours");
    qRegisterMetaType<cRotaryColours>("cRotaryColours");
    qRegisterMetaType<cGRGraphColours>("cGRGraphColours");
    qRegisterMetaType<cPEQGraphColours>("cPEQGraphColours");
    qRegisterMetaType<cGraphLineColours>("cGraphLineColours");
    qRegisterMetaType<cListItemColours>("cListItemColours");
    qRegisterMetaType<cBankViewColours>("cBankViewColours");
    qRegisterMetaType<cAMMColours>("cAMMColours");
}

cThemeColours *cThemeColours::Instance()
{
    return GlobalObject(gThemeColours, "gThemeColours");
}

QObject *cThemeColours::SingletonProvider(QQmlEngine *, QJSEngine *)
{
    return KeptFromQml(Instance());
}
