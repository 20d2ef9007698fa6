/*
 * Keeps the last state received for one LCD screen and exposes it as Qt properties. The callbacks
 * that the constructor registers with the mirror fill the members; until one of them runs, the
 * defaults below are what a page sees. Properties are grouped by area of the screen and one signal
 * announces a whole group, so a change of the north state also makes the north text and colours be
 * read again.
 */
#pragma once

#include "app/hub/UnitMirror.h"
#include "model/protocol/LCDScreen.h"
#include "ui/QObjectCppOwned.h"

#include <QColor>

/// What one screen of a wall controller shows, with its colours resolved and its texts cut to the lines.
class cQtSignalSlotLCDScreenDriver : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QColor borderColour READ borderColour NOTIFY ColoursChanged)
    Q_PROPERTY(QColor mixSendColour READ mixSendColour NOTIFY ColoursChanged)
    Q_PROPERTY(QColor textColour READ textColour CONSTANT)

    Q_PROPERTY(int northWidgetType READ northWidgetType NOTIFY NorthChanged)
    Q_PROPERTY(QString northText MEMBER mNorthText NOTIFY NorthChanged)
    Q_PROPERTY(QColor northButtonWidgetOffColour READ northButtonWidgetOffColour NOTIFY NorthChanged)
    Q_PROPERTY(QColor northButtonWidgetOnColour READ northButtonWidgetOnColour NOTIFY NorthChanged)
    Q_PROPERTY(bool northButtonWidgetState READ northButtonWidgetState NOTIFY NorthChanged)

    Q_PROPERTY(QString midAreaText1 MEMBER mText1 NOTIFY MidAreaChanged)
    Q_PROPERTY(QString midAreaText2 MEMBER mText2 NOTIFY MidAreaChanged)

    // Levels go from 0 to 1, the pan from -1 to 1.
    Q_PROPERTY(int eastWidgetType MEMBER mEastType NOTIFY EastChanged)
    Q_PROPERTY(double eastFaderWidgetValue MEMBER mFader NOTIFY EastChanged)
    Q_PROPERTY(double eastMeterWidgetValue MEMBER mMeter NOTIFY EastMeterWidgetValueChanged)

    Q_PROPERTY(int southWidgetType READ southWidgetType NOTIFY SouthChanged)
    Q_PROPERTY(QString southText MEMBER mSouthText NOTIFY SouthChanged)
    Q_PROPERTY(int southTextAlignment READ southTextAlignment NOTIFY SouthChanged)
    Q_PROPERTY(QColor southButtonWidgetOffColour READ southButtonWidgetOffColour NOTIFY SouthChanged)
    Q_PROPERTY(QColor southButtonWidgetOnColour READ southButtonWidgetOnColour NOTIFY SouthChanged)
    Q_PROPERTY(bool southButtonWidgetState READ southButtonWidgetState NOTIFY SouthChanged)
    Q_PROPERTY(double southGainWidgetValue MEMBER mGain NOTIFY SouthChanged)
    Q_PROPERTY(double southPanWidgetValue MEMBER mPan NOTIFY SouthChanged)

public:
    cQtSignalSlotLCDScreenDriver(const std::string &Name, const std::string &ScreenPath);

    // The same for every screen and not taken from the unit. The number has no alpha part, which
    // QColor ignores here, so the colour is opaque.
    Q_INVOKABLE QColor getLCDDefaultColour() const { return 0x1F1F1F; }
    QColor borderColour() const { return LCDBacklightColourToQColor(mBorder); }
    QColor mixSendColour() const { return LCDBacklightColourToQColor(mMixSend); }
    QColor textColour() const { return Qt::white; }

    int northWidgetType() const { return mNorth.mType; }
    // Looked up whatever the widget's type is, so it means something only while northWidgetType is
    // a button.
    QColor northButtonWidgetOffColour() const { return ButtonImageTypeToQColor(mNorth.mOffImage); }
    QColor northButtonWidgetOnColour() const { return ButtonImageTypeToQColor(mNorth.mOnImage); }
    bool northButtonWidgetState() const { return mNorth.mIsOn; }

    int southWidgetType() const { return mSouth.mType; }
    int southTextAlignment() const { return mSouth.mAlignment; }
    QColor southButtonWidgetOffColour() const { return ButtonImageTypeToQColor(mSouth.mOffImage); }
    QColor southButtonWidgetOnColour() const { return ButtonImageTypeToQColor(mSouth.mOnImage); }
    bool southButtonWidgetState() const { return mSouth.mIsOn; }

signals:
    // This and the other signals follow every delivered value, even an equal one, because the
    // callbacks compare nothing.
    void ColoursChanged();
    void NorthChanged();
    void MidAreaChanged();
    void EastChanged();
    // Apart from EastChanged, so that a new meter level does not make the type and the fader be
    // read again.
    void EastMeterWidgetValueChanged();
    void SouthChanged();

private:
    static QColor LCDBacklightColourToQColor(UBYTE Colour);
    // An image number past the table gets a colour that no entry has, so it stays distinguishable
    // from the known ones.
    static QColor ButtonImageTypeToQColor(UBYTE Image);

    // Side is the parameter the message came for: NORTH_WIDGET fills the north members, anything
    // else the south ones.
    void TakeWidget(const cZuNetMessage &Message, UWORD Side);

    // The raw number as received; the getter resolves it on each read and copes with one out of
    // range.
    UBYTE mBorder = 0;
    UBYTE mMixSend = 0;
    nLCDScreen::sWidget mNorth;
    nLCDScreen::sWidget mSouth;
    // Kept beside the widget because it is the converted and shortened form of the widget's own
    // text.
    QString mNorthText;
    QString mSouthText;
    QString mText1;
    QString mText2;
    int mEastType = LCD_EAST_NONE;
    double mFader = 0;
    double mMeter = 0;
    double mGain = 0;
    double mPan = 0;
    // Declared last, so it is built after the members that its callbacks write to and destroyed
    // before them. Moving it up would let it outlive those members.
    cUnitMirror mMirror;
};
