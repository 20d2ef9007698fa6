#pragma once

#include <QColor>
#include <QObject>

class QJSEngine;
class QQmlEngine;

/// Switches of the controls' look. QML reads them as the singleton "UISettings".
class cUISettings : public QObject {
    Q_OBJECT
    Q_PROPERTY(bool enableDisplayAsConnected MEMBER mEnableDisplayAsConnected CONSTANT)
    Q_PROPERTY(QColor listboxBackGroundColour MEMBER mListboxBackGroundColour CONSTANT)

public:
    /// Null, with a trace, before start-up has made the settings.
    static cUISettings *Instance();
    static QObject *UISettingsSingletonProvider(QQmlEngine *, QJSEngine *);

    /// Whether a control may look as if an external controller had taken it over.
    bool mEnableDisplayAsConnected = true;
    QColor mListboxBackGroundColour = "#000000";
};

/// Null before start-up has made the settings, and after the pages have gone.
extern cUISettings *gUISettings;
