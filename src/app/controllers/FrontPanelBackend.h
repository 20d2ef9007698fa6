#pragma once

#include "KeyPanel.h"

#include "app/context/PageContext.h"
#include "app/hub/HubBackend.h"
#include "model/protocol/FrontPanel.h"

#include <QImage>
#include <QPointer>
#include <QQuickPaintedItem>

/// The unit's front panel in a window: its keys, its LEDs and the picture on its screen.
class cFrontPanelBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *upSwitchDriver MEMBER mUp CONSTANT)
    Q_PROPERTY(QObject *downSwitchDriver MEMBER mDown CONSTANT)
    Q_PROPERTY(QObject *selectSwitchDriver MEMBER mSelect CONSTANT)
    Q_PROPERTY(QList<QObject *> switches MEMBER mSwitches CONSTANT)
    Q_PROPERTY(QList<QObject *> leds MEMBER mLEDs CONSTANT)

public:
    explicit cFrontPanelBackend(cPageContext &Context);

    /// Black until the unit has sent it.
    const QImage &screen() const { return mScreen; }

signals:
    void screenChanged();

private:
    cKeyPanel &AddPanel(const std::string &Object, UWORD NumberOfParameters = 1);
    void PaintPart(const cZuNetMessage &Message);

    cPageContext &mContext;
    std::deque<cKeyPanel> mPanels;
    QImage mWork{nFrontPanel::WIDTH, nFrontPanel::HEIGHT, QImage::Format_RGB32};
    QImage mScreen;

public:
    cPanelKey *const mUp = AddPanel(nFrontPanel::SCREEN_KEY_OBJECTS[nFrontPanel::UP]).AddKey(nFrontPanel::STATE);
    cPanelKey *const mDown = AddPanel(nFrontPanel::SCREEN_KEY_OBJECTS[nFrontPanel::DOWN]).AddKey(nFrontPanel::STATE);
    cPanelKey *const mSelect =
        AddPanel(nFrontPanel::SCREEN_KEY_OBJECTS[nFrontPanel::SELECT]).AddKey(nFrontPanel::STATE);
    QList<QObject *> mSwitches;
    QList<QObject *> mLEDs;
};

/// Shows the screen of a cFrontPanelBackend, in its own size.
class cFrontPanelScreen : public QQuickPaintedItem {
    Q_OBJECT
    Q_PROPERTY(cFrontPanelBackend *backend READ backend WRITE setBackend NOTIFY backendChanged)

public:
    cFrontPanelBackend *backend() const { return mBackend; }
    void setBackend(cFrontPanelBackend *Backend);

    void paint(QPainter *Painter) override;

signals:
    void backendChanged();

private:
    QPointer<cFrontPanelBackend> mBackend;
};

/// How bright the front panel is. On a unit without one the drivers are linked with nothing.
class cFrontPanelBrightnessBackend : public cHubBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, frontPanelScreenBrightness, nFrontPanelBrightness::SCREEN)
    HUB_PARAMETER(mHub, frontPanelLEDBrightness, nFrontPanelBrightness::LEDS)
    HUB_PARAMETER(mHub, frontPanelKeyBrightness, nFrontPanelBrightness::KEYS)

public:
    explicit cFrontPanelBrightnessBackend(cPageContext &Context);
};
