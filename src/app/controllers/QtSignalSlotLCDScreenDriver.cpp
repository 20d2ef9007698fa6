/*
 * Turns the parameters of one LCD screen into values that property bindings can read. The
 * constructor ties each parameter it follows to a setter and a change signal. When the mirror
 * delivers a value, the setter stores it and the signal then makes the bindings read again. The
 * north and south widgets come as whole messages and pass through TakeWidget, and colour numbers
 * stay raw until a getter looks them up in the tables here.
 */
#include "QtSignalSlotLCDScreenDriver.h"

#include "app/hub/ParamHubDrivers.h"

using namespace nLCDScreen;

namespace {

constexpr QRgb BACKLIGHTS[] = {0x1E1E1E, 0xFF454A, 0x2ECC71, 0xF5D76E, 0x446CB3, 0xC850C8, 0x4ECDC4, 0xE1E1E1};
constexpr QRgb BUTTONS[] = {0x828282, 0xED1C24, 0x8CC540, 0xFFF200, 0x00AEEF};
constexpr QRgb UNKNOWN_BUTTON = 0xE1E1E1;

constexpr int LETTERS = 10;
constexpr int LETTERS_OF_TEXT_2 = 9;

} // namespace

cQtSignalSlotLCDScreenDriver::cQtSignalSlotLCDScreenDriver(const std::string &Name, const std::string &ScreenPath)
    : mMirror(Name, ScreenPath, PARAMETERS)
{
    using tDriver = cQtSignalSlotLCDScreenDriver;
    using tMessage = const cZuNetMessage &;
    // The value type is deduced from Take, which is why the setters are wrapped in std::function:
    // a bare lambda would not match.
    const auto Follow = [this]<class tValue>(eParameter Parameter, void (tDriver::*Changed)(),
                                             std::function<void(tValue)> Take) {
        // Holds copies of Take and Changed, as it can run after the constructor has returned. It
        // stores before it emits, so a slot that reads at once gets the new value.
        const auto Receive = [=, this](tValue Value) {
            Take(Value);
            emit(this->*Changed)();
        };
        mMirror.Follow(Parameter, Receive, IsSynced(Parameter) ? cUnitMirror::eFromUnit : cUnitMirror::eNotice);
    };
    const auto Into = [](auto &Member) { return std::function([&Member](UBYTE Value) { Member = Value; }); };
    const auto Level = [](double &Member) { return std::function([&Member](UBYTE Value) { Member = Value / 255.0; }); };
    const auto Line = [](QString &Member, int Letters) {
        return std::function(
            [=, &Member](tMessage Text) { Member = TextOfUnit(Text.GetDataBufferString(0)).left(Letters); });
    };
    const auto Widget = [this](UWORD Side) {
        return std::function([=, this](tMessage Message) { TakeWidget(Message, Side); });
    };

    Follow(CHANNEL_COLOUR, &tDriver::ColoursChanged, Into(mBorder));
    Follow(MIX_SEND_COLOUR, &tDriver::ColoursChanged, Into(mMixSend));
    Follow(NORTH_WIDGET, &tDriver::NorthChanged, Widget(NORTH_WIDGET));
    Follow(NORTH_STATE, &tDriver::NorthChanged, Into(mNorth.mIsOn));
    Follow(MID_TEXT_1, &tDriver::MidAreaChanged, Line(mText1, LETTERS));
    Follow(MID_TEXT_2, &tDriver::MidAreaChanged, Line(mText2, LETTERS_OF_TEXT_2));
    Follow(EAST_WIDGET_TYPE, &tDriver::EastChanged, Into(mEastType));
    Follow(EAST_FADER, &tDriver::EastChanged, Level(mFader));
    Follow(EAST_METER, &tDriver::EastMeterWidgetValueChanged, Level(mMeter));
    Follow(SOUTH_WIDGET, &tDriver::SouthChanged, Widget(SOUTH_WIDGET));
    Follow(SOUTH_STATE, &tDriver::SouthChanged, Into(mSouth.mIsOn));
    Follow(SOUTH_GAIN, &tDriver::SouthChanged, Level(mGain));
    // Each side has its own divisor because an SBYTE goes down to -128 but up to only 127: both
    // ends land exactly on -1 and 1, and -64 gives -0.5.
    Follow(SOUTH_PAN, &tDriver::SouthChanged,
           std::function([this](SBYTE Pan) { mPan = Pan / (Pan < 0 ? 128.0 : 127.0); }));
}

void cQtSignalSlotLCDScreenDriver::TakeWidget(const cZuNetMessage &Message, UWORD Side)
{
    const bool IsNorth = Side == NORTH_WIDGET;
    sWidget &Widget = IsNorth ? mNorth : mSouth;
    // Failures are only traced, and the text is taken in any case. The highest type allowed
    // depends on the side, and the larger image number stands for both in the range check.
    if (!ReadFields(Widget, Message.mData.get(), Message.mLength, 0, Side) ||
        Widget.mType > (IsNorth ? LCD_BUTTON : LCD_PAN))
        ERR_TRACE("Unknown %s widget type", IsNorth ? "North" : "South");
    else if (Widget.mType == LCD_BUTTON && std::max(Widget.mOffImage, Widget.mOnImage) >= std::size(BUTTONS))
        ERR_TRACE("Unknown eLCDButtonImages type");
    (IsNorth ? mNorthText : mSouthText) = TextOfUnit(Widget.mText).left(LETTERS);
}

QColor cQtSignalSlotLCDScreenDriver::LCDBacklightColourToQColor(UBYTE Colour)
{
    // A number past the table, such as 8, gets the first entry.
    return BACKLIGHTS[Colour < std::size(BACKLIGHTS) ? Colour : 0];
}

QColor cQtSignalSlotLCDScreenDriver::ButtonImageTypeToQColor(UBYTE Image)
{
    return Image < std::size(BUTTONS) ? BUTTONS[Image] : UNKNOWN_BUTTON;
}
