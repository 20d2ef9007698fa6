/*
 * Makes the theme readable for QML and derives a palette for widget windows from it. The
 * constructor registers the record types, and Instance and SingletonProvider both hand out what
 * gThemeColours points to, which may be null.
 */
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

QPalette cThemeColours::WidgetColours() const
{
    // Qt works out the remaining colours from these two, button and window; a window this dark
    // gets white text. The button is #3C3C3C with its 60 divided by 1.25, so 48 or #303030.
    QPalette Colours(mListItem.mInactiveColour.darker(125), mGraphLine.mScaleMinor);
    Colours.setColor(QPalette::Highlight, mListItem.mSelectedColour);
    Colours.setColor(QPalette::HighlightedText, mListItem.mUnselectedColour);
    // Disabled text is half as bright as the theme colour.
    for (const auto Role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        Colours.setColor(QPalette::Disabled, Role, mMainThemeColour.darker());
    // Menus draw what can't be chosen twice, first in this colour.
    Colours.setColor(QPalette::Disabled, QPalette::Light, Colours.color(QPalette::Base));
    return Colours;
}

cThemeColours *cThemeColours::Instance()
{
    return GlobalObject(gThemeColours, "gThemeColours");
}

QObject *cThemeColours::SingletonProvider(QQmlEngine *, QJSEngine *)
{
    return KeptFromQml(Instance());
}
