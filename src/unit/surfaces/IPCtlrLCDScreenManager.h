#pragma once

#include "model/protocol/LCDScreen.h"
#include "zunet/objects/NetObject.h"

/// What one screen of a wall controller should show. The controller's screen and the simulators follow it. They get
/// texts whole; who comes later gets as much as fits the screen.
class cIPCtlrLCDScreenManager : public cNetObject {
public:
    explicit cIPCtlrLCDScreenManager(const std::string &Name);
    ~cIPCtlrLCDScreenManager() override { Unregister(); }

    /// A colour, the east widget's type or a level. Only what differs is sent: meters bring readings all the time.
    void Set(nLCDScreen::eParameter Parameter, UBYTE Value);
    void SetText(nLCDScreen::eParameter Line, const std::string &Text);
    void SetWidget(nLCDScreen::eParameter Side, const nLCDScreen::sWidget &Widget);
    /// Lights the button of that side.
    void SetWidgetState(nLCDScreen::eParameter Side, bool IsOn);

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    nLCDScreen::sWidget &WidgetAt(UWORD Side) { return mWidgets[Side == nLCDScreen::SOUTH_WIDGET]; }
    std::string &TextAt(UWORD Line) { return mTexts[Line == nLCDScreen::MID_TEXT_2]; }
    void PackWidget(UWORD Side);

    UBYTE mBytes[nLCDScreen::PARAMETERS] = {};
    nLCDScreen::sWidget mWidgets[2];
    std::string mTexts[2];
};
