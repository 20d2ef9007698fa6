/*
 * Keeps what one screen shows and sends changes to those who follow it. Setters store the new
 * content and inform the followers, and UpdateNewObject answers a newcomer from what is stored.
 * Widgets are packed into the shared mSendMessage, so packing and sending have to follow each
 * other directly.
 */
#include "IPCtlrLCDScreenManager.h"

#include "TextField.h"

#include "model/protocol/SoftControls.h"

using namespace nLCDScreen;

namespace {

constexpr std::size_t LETTERS = 11;
constexpr std::size_t LETTERS_OF_TEXT_2 = 10;

} // namespace

cIPCtlrLCDScreenManager::cIPCtlrLCDScreenManager(const std::string &Name) : cNetObject(Name, PARAMETERS)
{
    Set(CHANNEL_COLOUR, LED_BLUE);
}

void cIPCtlrLCDScreenManager::Set(eParameter Parameter, UBYTE Value)
{
    // mBytes starts at PARAMETER_BASE, hence the offset. An equal value ends here without a
    // message.
    if (std::exchange(mBytes[Parameter - PARAMETER_BASE], Value) != Value)
        InformEverybody(Parameter, Value);
}

void cIPCtlrLCDScreenManager::SetText(eParameter Line, const std::string &Text)
{
    TextAt(Line) = CutText(Text, Line == MID_TEXT_2 ? LETTERS_OF_TEXT_2 : LETTERS);
    InformEverybody(Line, WithEnd(Text));
}

void cIPCtlrLCDScreenManager::SetWidget(eParameter Side, const sWidget &Widget)
{
    // Stored whole first, since PackWidget packs what is stored. The text is cut after it has been
    // sent.
    WidgetAt(Side) = Widget;
    PackWidget(Side);
    InformEverybodyOf(Side);
    WidgetAt(Side).mText = CutText(Widget.mText, LETTERS);
}

void cIPCtlrLCDScreenManager::SetWidgetState(eParameter Side, bool IsOn)
{
    WidgetAt(Side).mIsOn = IsOn;
    const UWORD State = Side == NORTH_WIDGET ? NORTH_STATE : SOUTH_STATE;
    // The state is kept twice: in the widget for those who ask for it whole, and here for those
    // who ask for the state alone.
    mBytes[State - PARAMETER_BASE] = IsOn;
    InformEverybody(State, IsOn);
}

void cIPCtlrLCDScreenManager::PackWidget(UWORD Side)
{
    // The size has to be set first, as WriteFields writes into the buffer up to mLength.
    mSendMessage.SetSize(FieldsSize(WidgetAt(Side), Side));
    WriteFields(WidgetAt(Side), mSendMessage.mData.get(), mSendMessage.mLength, 0, Side);
}

void cIPCtlrLCDScreenManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                              UWORD SourceMethod)
{
    if (SourceMethod == NORTH_WIDGET || SourceMethod == SOUTH_WIDGET)
        PackWidget(SourceMethod);
    else if (SourceMethod == MID_TEXT_1 || SourceMethod == MID_TEXT_2)
        mSendMessage.SetValues(WithEnd(TextAt(SourceMethod)));
    else
        mSendMessage.SetValues(mBytes[SourceMethod - PARAMETER_BASE]);
    SendTo(ConnectionId, Handle, DestinationMethod);
}
