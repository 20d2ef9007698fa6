#pragma once

#include "Object.h"

enum eLCDWidgetType : UBYTE { LCD_TEXT, LCD_BUTTON, LCD_GAIN, LCD_PAN };
enum eLCDEastWidgetType : UBYTE { LCD_EAST_NONE, LCD_EAST_METER, LCD_EAST_FADER, LCD_EAST_FADER_AND_METER };
enum eLCDButtonImages : UBYTE { LCD_GREY, LCD_RED, LCD_GREEN, LCD_YELLOW, LCD_BLUE };
enum eTextHAlign : UBYTE { TEXT_HALIGN_CENTRE, TEXT_HALIGN_LEFT, TEXT_HALIGN_RIGHT };

/// A screen of a wall controller. The unit's object tells what it shows; the controller's takes the same parameters.
namespace nLCDScreen {

/// Each is a byte, but for the widgets and the texts.
enum eParameter : UWORD {
    /// Both an eRGBLEDColours.
    CHANNEL_COLOUR = 0x1000,
    MIX_SEND_COLOUR,
    NORTH_WIDGET,
    NORTH_STATE,
    MID_TEXT_1,
    MID_TEXT_2,
    EAST_WIDGET_TYPE,
    EAST_FADER,
    EAST_METER,
    SOUTH_WIDGET,
    SOUTH_STATE,
    SOUTH_GAIN,
    /// Signed.
    SOUTH_PAN,
    END_OF_PARAMETERS,
};
inline constexpr UWORD PARAMETERS = END_OF_PARAMETERS - CHANNEL_COLOUR;

/// The states come with their widgets.
constexpr bool IsSynced(UWORD Parameter)
{
    return Parameter != NORTH_STATE && Parameter != SOUTH_STATE;
}

/// What stands at the top or at the bottom; only there may it be a gain or a pan.
struct sWidget {
    static constexpr std::size_t LONGEST_TEXT = 255;

    eLCDWidgetType mType = LCD_TEXT;
    std::string mText = {};
    /// Of a text at the bottom.
    eTextHAlign mAlignment = TEXT_HALIGN_CENTRE;
    // Of a button:
    eLCDButtonImages mOffImage = LCD_GREY;
    eLCDButtonImages mOnImage = LCD_GREEN;
    bool mIsOn = false;

    static void Fields(auto &Record, auto &Fields, UWORD Parameter)
    {
        Fields.template FieldAs<UBYTE>(Record.mType);
        if (Record.mType == LCD_BUTTON) {
            Fields.template FieldAs<UBYTE>(Record.mOffImage);
            Fields.template FieldAs<UBYTE>(Record.mOnImage);
            Fields.Field(Record.mIsOn);
        } else if (Record.mType != LCD_TEXT) {
            return;
        } else if (Parameter == SOUTH_WIDGET) {
            Fields.template FieldAs<UBYTE>(Record.mAlignment);
        }
        Fields.TerminatedText(Record.mText, LONGEST_TEXT);
    }
};

} // namespace nLCDScreen
