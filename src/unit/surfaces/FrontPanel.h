#pragma once

#include "SoftControlManager.h"

#include "model/protocol/FrontPanel.h"
#include "unit/services/RGBLED.h"
#include "zunet/controls/LEDBaseDriver.h"

#include <QImage>

#include <deque>

class cEnginebaySceneHeaderGetter;
class cVelIdentification;

/// "Unit Front Panel": keys with soft controls, and a screen with Up, Down and Select. The screen shows the unit's name
/// or its addresses, unless the soft control of a key has taken it.
class cFrontPanel : public cSoftControlManager {
public:
    cFrontPanel(const sUnit &Unit, cVelIdentification &Identification, int Keys);
    ~cFrontPanel() override;

    /// That part of the image becomes that part of the screen.
    void UpdateScreen(const QImage &Image, QRect Part);
    static QColor GetQtColourFromColour(UBYTE Colour);

    void SetRGBLED(UBYTE Red, UBYTE Green, UBYTE Blue) { mRGBLED.setRgb(Red, Green, Blue); }
    QColor GetRGBLED() const { return mRGBLED; }

    /// Only a panel that offers scenes needs them.
    void FetchSceneNames();
    /// Its number while it has no name.
    QString GetSceneName(UWORD Scene) const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void LoadDefaultsAndInform() override { mBank.Clear(); }

private:
    /// Up, Down or Select: stays as it is written, but is released when the connection ends that holds it down.
    class cScreenKey : public cNetObject {
    public:
        explicit cScreenKey(const char *Name) : cNetObject(Name, 1) { }
        ~cScreenKey() override { Unregister(); }

        bool IsDown() const { return mHeldOver.has_value(); }

        void EntrypointMessage(cZuNetMessage &Message) override;
        void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
        void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

    private:
        std::optional<UWORD> mHeldOver;
    };

    class cLED : public cLEDBaseDriver {
    public:
        using cLEDBaseDriver::cLEDBaseDriver;
        void WriteLed(UBYTE) override { }
    };

    void KeyPressed(int Key);
    void ScreenKeyChanged(int Key, bool Pressed);
    void TakeScreenBack();
    void DrawOwnScreen();
    void SendPart(const sRecordParameter &Parameter, const QRect &Part);

    cVelIdentification &mIdentification;
    std::deque<cScreenKey> mScreenKeys;
    std::deque<cLED> mLEDs;
    std::unique_ptr<cEnginebaySceneHeaderGetter> mSceneHeaders;
    QImage mScreen{nFrontPanel::WIDTH, nFrontPanel::HEIGHT, QImage::Format_RGB32};
    /// The press object that has the screen.
    cSoftSwitchControl *mOwner = nullptr;
    bool mShowsAddresses = false;
    QColor mRGBLED = Qt::black;
};

/// The coloured light of a unit that has it on its front panel.
class cTindleRGBLEDDriver : public cRGBLEDDriver {
public:
    /// Null while there is none.
    void SetFrontPanel(cFrontPanel *Panel) { mPanel = Panel; }
    void SetRGBLED(UBYTE Red, UBYTE Green, UBYTE Blue) override;

private:
    cFrontPanel *mPanel = nullptr;
};
