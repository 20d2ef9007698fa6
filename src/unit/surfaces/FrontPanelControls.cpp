/*
 * Soft controls that use the front panel's screen: one for a level, one that adds the choice of a
 * zone's source, and one that recalls scenes. News of names, colours, meters, sources and scenes
 * arrives as messages and is kept even without the screen, so that a control can paint itself as
 * soon as it gets it. Full pictures start from a fresh cPanelPainter, while a meter or level
 * change sends only its own part. In the source and scene controls mSelecting decides what Select
 * and the arrows do.
 */
#include "FrontPanelControls.h"

#include "FrontPanel.h"
#include "PanelPainter.h"

#include "model/protocol/Scenes.h"

namespace {

// Where a level control hears of its channels and meters; derived classes have the numbers before these.
constexpr sIndexed<sRecordParameter> NAME{{0x1100}, 2};
constexpr sIndexed<sRecordParameter> COLOUR{{0x1102}, 2};
constexpr sIndexed<sRecordParameter> METER{{0x1104}, 2};

constexpr auto Box = cPanelPainter::Box;

} // namespace

cFrontPanelLevelSoftControl::cFrontPanelLevelSoftControl(const sIdentity &Identity, const sMixTarget &Target,
                                                         sMixFunction::eAction Action, const sLevelRange &Range,
                                                         cFrontPanel &Panel,
                                                         const cMixerConfigurationBase &Configuration,
                                                         UWORD NumberOfParameters)
    : cLevelSoftControl(Identity, Target, Action, Range, NumberOfParameters), mPanel(Panel)
{
    for (const sMixChannel &Channel : Target.Channels()) {
        const sNamesAndColours &Names = Channel.Names();
        const int Index = int(mChannels.size());
        QueueLink({Names.mObject.mName, Names.mName[Channel.mNumber].mId}, Own(NAME[Index].mId), {.mSync = true});
        QueueLink({Names.mObject.mName, Names.mColour[Channel.mNumber].mId}, Own(COLOUR[Index].mId), {.mSync = true});
        mChannels.emplace_back();
    }
    // A crosspoint links no meters, so mMeterHeights stays empty and its picture has only the
    // level bar.
    if (Target.IsCrosspoint())
        return;
    for (const sMeterParameter &Meter : Target.Channels().front().Meters(Configuration)) {
        QueueLink({nMetering::OBJECT.mName, Meter.mId}, Own(METER[int(mMeterHeights.size())].mId));
        mMeterHeights.push_back(0);
    }
}

bool cFrontPanelLevelSoftControl::ScreenControl(bool Offered)
{
    // The flag comes first because DrawScreen() goes by it: an offer paints at once, a withdrawal
    // paints nothing.
    mHasScreen = Offered;
    // The release of an arrow key goes to whoever has the screen then.
    StopRamp();
    DrawScreen();
    return mHasScreen;
}

void cFrontPanelLevelSoftControl::EntrypointMessage(cZuNetMessage &Message)
{
    // An empty optional compares less than any number, so a method outside the list gives nullopt,
    // as does one whose channel or meter does not exist. With one channel, index 1 is refused and
    // the message goes on to the base class.
    const auto IndexIn = [&](const auto &Methods, const auto &Values) {
        const auto Index = Methods.IndexOf(Message.mMethod);
        return Index < int(Values.size()) ? Index : std::nullopt;
    };
    if (const auto Side = IndexIn(METER, mMeterHeights)) {
        MeterChanged(*Side, Message);
    } else if (const auto Named = IndexIn(NAME, mChannels)) {
        mChannels[*Named].mName = QString::fromLatin1(Message.GetDataBufferString(0));
        DrawScreen();
    } else if (const auto Coloured = IndexIn(COLOUR, mChannels)) {
        Message.GetValues(mChannels[*Coloured].mColour);
        DrawScreen();
    } else {
        cLevelSoftControl::EntrypointMessage(Message);
    }
}

void cFrontPanelLevelSoftControl::MeterChanged(int Side, const cZuNetMessage &Message)
{
    GAIN Level = GAIN_OFF;
    Message.GetValues(Level);
    const int Height = cPanelPainter::MeterHeight(Level);
    // The height is stored before the other tests, so that a screen gained later starts with the
    // right meters. Levels that come to the same height send nothing.
    if (std::exchange(mMeterHeights[Side], Height) == Height || !mHasScreen || !ShowsLevels())
        return;
    cPanelPainter Painter;
    Painter.Meter(Side, Height);
    mPanel.UpdateScreen(Painter.Image(), cPanelPainter::METERS[Side]);
}

void cFrontPanelLevelSoftControl::DrawLevel()
{
    if (!mHasScreen)
        return;
    cPanelPainter Painter;
    Painter.LevelBar(Level());
    mPanel.UpdateScreen(Painter.Image(), cPanelPainter::LEVEL_BAR);
}

void cFrontPanelLevelSoftControl::DrawScreen()
{
    if (!mHasScreen)
        return;
    cPanelPainter Painter;
    Paint(Painter);
    if (ShowsLevels()) {
        Painter.LevelBar(Level());
        for (int Side = 0; Side < int(mMeterHeights.size()); ++Side)
            Painter.Meter(Side, mMeterHeights[Side]);
    }
    mPanel.UpdateScreen(Painter.Image(), cPanelPainter::SCREEN);
}

void cFrontPanelLevelSoftControl::Paint(cPanelPainter &Painter) const
{
    // The names stay clear of the inner frame.
    const auto Name = [&](int Top, const sChannel &Channel) {
        Painter.Text(Box(8, Top, 99, Top + 49), Channel.mName, 20);
    };
    // A crosspoint has the first channel's colour in the outer frame and the second's in the inner
    // one, four pixels further in.
    Painter.Frame(cPanelPainter::SCREEN, mChannels.front().mColour);
    if (mChannels.size() == 1) {
        Name(40, mChannels.front());
        return;
    }
    Painter.Frame(Box(4, 4, 155, 123), mChannels.back().mColour);
    Name(20, mChannels.front());
    Painter.Text(Box(8, 40, 99, 89), "To:", 10);
    Name(60, mChannels.back());
}

cFrontPanelSourceSelectSoftControl::cFrontPanelSourceSelectSoftControl(const sIdentity &Identity,
                                                                       const sZoneControlSourceData &Zone,
                                                                       cFrontPanel &Panel,
                                                                       const cMixerConfigurationBase &Configuration)
    : cFrontPanelLevelSoftControl(Identity, {sMixTarget::ZONE, Zone.mZone}, sMixFunction::LEVEL, Zone.mRange, Panel,
                                  Configuration, 2)
{
    // The sources use VALUE + 1, which is why the base class is given two parameters.
    mSources.Link(Zone.mZone);
}

void cFrontPanelSourceSelectSoftControl::SwitchStateChanged(bool Pressed)
{
    if (!Pressed)
        return;
    mSelecting = false;
    Point(mSources.Current());
}

void cFrontPanelSourceSelectSoftControl::UpSwitchStateChanged(bool Pressed)
{
    // Releases go to the level control even during a choice, so one whose press came before Select
    // still arrives there.
    if (Pressed && mSelecting)
        Point(mSelection - 1);
    else
        cLevelSoftControl::UpSwitchStateChanged(Pressed);
}

void cFrontPanelSourceSelectSoftControl::DownSwitchStateChanged(bool Pressed)
{
    if (Pressed && mSelecting)
        Point(mSelection + 1);
    else
        cLevelSoftControl::DownSwitchStateChanged(Pressed);
}

bool cFrontPanelSourceSelectSoftControl::SelSwitchStateChanged(bool Pressed)
{
    if (!Pressed)
        return true;
    // The first Select opens the choice, the second takes the source pointed at. False tells the
    // panel that the control keeps the screen.
    if (mSelecting)
        mSources.Select(mSelection);
    mSelecting = !mSelecting;
    Point(mSources.Current());
    return false;
}

void cFrontPanelSourceSelectSoftControl::EntrypointMessage(cZuNetMessage &Message)
{
    // A new current source moves the pointer to it, even in the middle of a choice. Other changes
    // only bring the pointer back into the list and repaint.
    if (const auto Change = mSources.HandleMessage(Message); Change == cSourceList::eNotMine)
        cFrontPanelLevelSoftControl::EntrypointMessage(Message);
    else
        Point(Change == cSourceList::eCurrentSource ? mSources.Current() : mSelection);
}

void cFrontPanelSourceSelectSoftControl::Point(int Source)
{
    // With 3 sources, 3 becomes 2 and -1 becomes 0. With none the upper bound is -1 and the outer
    // max still gives 0; std::clamp does not allow such bounds.
    mSelection = std::max(std::min(Source, mSources.Count() - 1), 0);
    DrawScreen();
}

void cFrontPanelSourceSelectSoftControl::Paint(cPanelPainter &Painter) const
{
    if (!mSelecting) {
        Painter.Frame(cPanelPainter::SCREEN, mChannels.front().mColour);
        Painter.Text(Box(4, 60, 129, 84), mChannels.front().mName, 20, cPanelPainter::eLeftBold);
        Painter.Text(Box(8, 20, 159, 44), "Source:", 15, cPanelPainter::eLeft);
        Painter.Text(Box(8, 38, 101, 56), mSources.Name(mSources.Current()), 15, cPanelPainter::eLeft);
        Painter.Frame(Box(4, 18, 103, 57), mSources.Colour(mSources.Current()), 2);
    } else if (mSources.Count() == 0) {
        Painter.Text(Box(0, 40, 159, 54), "No Sources", 15);
    } else {
        Painter.Frame(cPanelPainter::SCREEN, mSources.Colour(mSelection));
        Painter.Choice("Source Sel", mSources.Name(mSelection - 1), mSources.Name(mSelection),
                       mSources.Name(mSelection + 1));
    }
}

// A last scene before the first leaves just the first: 10 to 5 becomes 10 to 10. std::clamp needs
// mFirst to be at most NUMBER_OF_SCENES - 1.
cFrontPanelSceneSelectSwitch::cFrontPanelSceneSelectSwitch(const sIdentity &Identity, const sSceneSelectData &Range,
                                                           cFrontPanel &Panel)
    : cSoftSwitchControl(Identity, 1), mPanel(Panel), mFirst(Range.mFirstScene),
      mLast(std::clamp<UWORD>(Range.mLastScene, mFirst, NUMBER_OF_SCENES - 1))
{
    mPanel.FetchSceneNames();
    // VALUE works both ways: the current scene comes in through it, and what InformEverybody()
    // sends from it is a recall.
    QueueLink({nScenes::OBJECT.mName, P_SCENE_CURRENT}, Own(VALUE), {.mSync = true});
    QueueLink(Own(VALUE), {nScenes::OBJECT.mName, P_SCENE_RECALL});
}

void cFrontPanelSceneSelectSwitch::SwitchStateChanged(bool Pressed)
{
    if (!Pressed)
        return;
    mSelecting = true;
    mSelection = mCurrent;
    DrawScreen();
}

void cFrontPanelSceneSelectSwitch::Move(bool Pressed, int Step)
{
    // The sum is an int, so a step up from scene 0 gives -1 and is refused instead of wrapping
    // round.
    if (!Pressed || !mSelecting || !Offers(mSelection + Step))
        return;
    mSelection = UWORD(mSelection + Step);
    DrawScreen();
}

bool cFrontPanelSceneSelectSwitch::SelSwitchStateChanged(bool Pressed)
{
    if (!Pressed)
        return true;
    // The recall does not set mCurrent; that waits until the new scene is reported through VALUE.
    if (mSelecting)
        InformEverybody(VALUE, mSelection);
    mSelecting = !mSelecting;
    mSelection = mCurrent;
    DrawScreen();
    return false;
}

void cFrontPanelSceneSelectSwitch::NewSceneHeader(UWORD Scene)
{
    if (Offers(Scene))
        DrawScreen();
}

void cFrontPanelSceneSelectSwitch::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != VALUE) {
        cNetObject::EntrypointMessage(Message);
    } else if (UWORD Scene = 0; Message.GetValues(Scene) && Offers(Scene)) {
        // A scene outside the range never gets here: with 10 to 20 offered, scene 30 leaves the
        // last one of these as current.
        mCurrent = Scene;
        DrawScreen();
    }
}

void cFrontPanelSceneSelectSwitch::DrawScreen()
{
    if (!mHasScreen)
        return;
    // Scenes outside the range have an empty name, so the first and the last have a blank
    // neighbour.
    const auto Name = [this](int Scene) { return Offers(Scene) ? mPanel.GetSceneName(UWORD(Scene)) : QString(); };
    cPanelPainter Painter;
    if (mSelecting)
        Painter.Choice("Preset Sel", Name(mSelection - 1), Name(mSelection), Name(mSelection + 1));
    else
        Painter.Headline(Name(mCurrent));
    mPanel.UpdateScreen(Painter.Image(), cPanelPainter::SCREEN);
}
