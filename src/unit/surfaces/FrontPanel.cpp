/*
 * Runs the unit's front panel: keys that work soft controls, three screen keys, LEDs and a screen.
 * A key press offers the screen to its soft control, and one that accepts becomes mOwner: from
 * then on the screen keys go to it and it paints through UpdateScreen(). Without an owner the
 * panel paints the unit's name or addresses itself. UpdateScreen() puts a change into mScreen
 * first and then sends that part to the listeners, so mScreen can serve those who come later.
 */
#include "FrontPanel.h"

#include "PanelPainter.h"

#include "model/scenes/EnginebaySceneHeaderGetter.h"
#include "unit/services/VelIdentification.h"

using namespace nFrontPanel;

namespace {

/// More pixels than these travel in two messages.
constexpr int MOST_PIXELS_AT_ONCE = 13332;

} // namespace

cFrontPanel::cFrontPanel(const sUnit &Unit, cVelIdentification &Identification, int Keys)
    : cSoftControlManager(OBJECT, Unit, {0x3F10, 0x0F13},
                          {.mParameters = KEYS,
                           .mLabel = OBJECT.mName,
                           .mWorkingKeys = Keys,
                           .mRecalledKeys = &Unit.Recalled(sOtherSceneSafeRecallFilter::eFrontPanelSwitches),
                           .mRecalledLEDs = &Unit.Recalled(sOtherSceneSafeRecallFilter::eFrontPanelLEDs),
                           .mPanel = this,
                           .mSwitchGoes =
                               [this](const cSoftSwitchControl &Switch) {
                                   // mOwner is a plain pointer, so a control that goes must give
                                   // the screen back first. It must still exist at this point,
                                   // because TakeScreenBack() calls it.
                                   if (&Switch == mOwner)
                                       TakeScreenBack();
                               },
                           .mKeyPressed = [this](int Key) { KeyPressed(Key); }}),
      mIdentification(Identification)
{
    mScreen.fill(Qt::black);
    mIdentification.WhenRenamed([this] {
        if (!mOwner)
            DrawOwnScreen();
    });
    for (int Key = 0; Key < SCREEN_KEY.mCount; ++Key)
        QueueLink({mScreenKeys.emplace_back(SCREEN_KEY_OBJECTS[Key]).GetName(), STATE.mId},
                  {GetName(), SCREEN_KEY[Key].mId});
    for (int Key = 0; Key < Keys; ++Key)
        QueueLink({GetName(), KEYS.LEDStates()[Key].mId},
                  {mLEDs.emplace_back(LED.Name(Key)).GetObjectName(), STATE.mId}, {.mSync = true});
    Start();
}

cFrontPanel::~cFrontPanel() = default;

void cFrontPanel::FetchSceneNames()
{
    // Asking again keeps the getter and the headers it has.
    if (mSceneHeaders)
        return;
    const auto NewSceneHeader = [this](UWORD Scene) {
        if (mOwner)
            mOwner->NewSceneHeader(Scene);
    };
    mSceneHeaders = std::make_unique<cEnginebaySceneHeaderGetter>("Front Panel Scene Header Getter", NewSceneHeader,
                                                                  cEnginebaySceneHeaderGetter::sOptions());
}

QString cFrontPanel::GetSceneName(UWORD Scene) const
{
    const cSceneHeader *const Header = mSceneHeaders ? mSceneHeaders->GetSceneHeader(Scene) : nullptr;
    // Scenes count from 0 but are shown from 1: scene 0 without a name reads "(1)".
    if (!Header || Header->mName.empty())
        return QString("(%1)").arg(Scene + 1);
    return QString::fromStdString(Header->mName);
}

void cFrontPanel::EntrypointMessage(cZuNetMessage &Message)
{
    const auto Key = SCREEN_KEY.IndexOf(Message.mMethod);
    if (!Key) {
        cSoftControlManager::EntrypointMessage(Message);
    } else if (bool Pressed = false; Message.GetValues(Pressed)) {
        ScreenKeyChanged(*Key, Pressed);
        InformOtherObjects(Message);
    }
}

// A new listener for LAST_PART sets off a full picture, sent to everybody and not just to the
// newcomer. FIRST_PART gets nothing of its own, since a large picture sends both parts.
void cFrontPanel::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (const auto Key = SCREEN_KEY.IndexOf(SourceMethod))
        SendValues(ConnectionId, Handle, DestinationMethod, mScreenKeys[*Key].IsDown());
    else if (SourceMethod == LAST_PART.mId)
        mOwner ? UpdateScreen(QImage(mScreen), mScreen.rect()) : DrawOwnScreen();
    else if (SourceMethod != FIRST_PART.mId)
        cSoftControlManager::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cFrontPanel::KeyPressed(int Key)
{
    cSoftSwitchControl *const Switch = mBank.GetPressSwitch(Key);
    if (!Switch)
        return;
    if (Switch == mOwner) {
        TakeScreenBack();
    } else if (Switch->ScreenControl(true)) {
        // The former owner is told only after the new one has accepted, so a refusal leaves the
        // screen where it was.
        if (mOwner)
            mOwner->ScreenControl(false);
        mOwner = Switch;
    }
}

void cFrontPanel::ScreenKeyChanged(int Key, bool Pressed)
{
    // Of Select only the press counts, and an owner that answers true is done with the screen. The
    // arrows pass on their releases too.
    if (Key == SELECT) {
        if (Pressed && mOwner && mOwner->SelSwitchStateChanged(true))
            TakeScreenBack();
    } else if (mOwner) {
        Key == UP ? mOwner->UpSwitchStateChanged(Pressed) : mOwner->DownSwitchStateChanged(Pressed);
    } else if (Pressed) {
        mShowsAddresses = !mShowsAddresses;
        DrawOwnScreen();
    }
}

void cFrontPanel::TakeScreenBack()
{
    // mOwner must not be null here. It is cleared before the call, so whatever
    // ScreenControl(false) sets off finds no owner.
    std::exchange(mOwner, nullptr)->ScreenControl(false);
    DrawOwnScreen();
}

void cFrontPanel::DrawOwnScreen()
{
    // Whoever comes to watch has it drawn anew.
    if (GetNumberOfInformListItems(LAST_PART.mId) == 0)
        return;
    cPanelPainter Painter;
    const auto Line = [&](int Top, const std::string &Text, int PixelSize) {
        Painter.Text({4, Top, WIDTH - 8, 24}, QString::fromStdString(Text), PixelSize);
    };
    if (mShowsAddresses) {
        Line(22, "IP Settings", 20);
        Line(56, cVelIdentification::GetDHCPIPAddress(), 15);
        Line(80, cVelIdentification::GetMACAddress(), 15);
    } else {
        Line(52, mIdentification.GetUnitName(), 20);
    }
    UpdateScreen(Painter.Image(), cPanelPainter::SCREEN);
}

void cFrontPanel::UpdateScreen(const QImage &Image, QRect Part)
{
    Part &= mScreen.rect() & Image.rect();
    if (Part.isEmpty())
        return;
    QPainter(&mScreen).drawImage(Part, Image, Part);
    // A part of 160 by 128 has 20480 pixels and goes as two of 64 rows. Of 127 rows the first
    // message takes 63 and the last 64.
    if (Part.width() * Part.height() > MOST_PIXELS_AT_ONCE) {
        const int UpperRows = Part.height() / 2;
        SendPart(FIRST_PART, {Part.topLeft(), QSize(Part.width(), UpperRows)});
        Part.adjust(0, UpperRows, 0, 0);
    }
    SendPart(LAST_PART, Part);
}

void cFrontPanel::SendPart(const sRecordParameter &Parameter, const QRect &Part)
{
    std::vector<UBYTE> Pixels;
    // Pixels go column by column, each from top to bottom. right() and bottom() of a QRect are the
    // last pixels inside it, hence the <=.
    for (int X = Part.left(); X <= Part.right(); ++X) {
        for (int Y = Part.top(); Y <= Part.bottom(); ++Y) {
            const QRgb Pixel = mScreen.pixel(X, Y);
            Pixels.insert(Pixels.end(), {UBYTE(qRed(Pixel)), UBYTE(qGreen(Pixel)), UBYTE(qBlue(Pixel))});
        }
    }
    InformEverybody(Parameter.mId, sPart{UBYTE(Part.x()), UBYTE(Part.y()), UBYTE(Part.width()), UBYTE(Part.height())},
                    std::span(Pixels));
}

QColor cFrontPanel::GetQtColourFromColour(UBYTE Colour)
{
    // Each primary is tested as a bit: LED_RED | LED_GREEN gives 255, 255, 0. A value above
    // LED_WHITE gives black.
    const auto Share = [&](eRGBLEDColours Primary) { return Colour <= LED_WHITE && (Colour & Primary) ? 255 : 0; };
    return {Share(LED_RED), Share(LED_GREEN), Share(LED_BLUE)};
}

void cFrontPanel::cScreenKey::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != STATE.mId) {
        cNetObject::EntrypointMessage(Message);
    } else if (bool Down = false; Message.GetValues(Down)) {
        mHeldOver = Down ? std::optional(Message.mConnectionId) : std::nullopt;
        InformOtherObjects(Message);
        // Its connection has ended while it waited.
        if (mHeldOver == INVALID_CONNECTION)
            SendToMyself(STATE.mId, false);
    }
}

void cFrontPanel::cScreenKey::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD)
{
    SendValues(ConnectionId, Handle, DestinationMethod, IsDown());
}

void cFrontPanel::cScreenKey::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
    // The release goes through EntrypointMessage(), which clears mHeldOver and also tells the
    // listeners. Clearing it here alone would leave them with a key that is still down.
    if (mHeldOver == ConnectionId)
        SendToMyself(STATE.mId, false);
}

void cTindleRGBLEDDriver::SetRGBLED(UBYTE Red, UBYTE Green, UBYTE Blue)
{
    if (mPanel)
        mPanel->SetRGBLED(Red, Green, Blue);
}
