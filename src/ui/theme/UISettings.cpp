/*
 * Gives C++ and the QML engine the same settings object, through one global pointer.
 */
#include "UISettings.h"

#include "GlobalObject.h"

cUISettings *gUISettings = nullptr;

cUISettings *cUISettings::Instance()
{
    return GlobalObject(gUISettings, "gUISettings");
}

QObject *cUISettings::UISettingsSingletonProvider(QQmlEngine *, QJSEngine *)
{
    return KeptFromQml(Instance());
}
