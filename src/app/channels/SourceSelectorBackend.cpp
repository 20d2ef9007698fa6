/*
 * Keeps a zone's sources twice over: mSlots holds their values, and mSources has an item for each
 * slot in use, at the same place. Values from the unit arrive through the mirror and are shown
 * without being sent back; the user's changes are shown first and then handed to the mirror. The
 * links for names, colours and levels are made on the first need, and mSlotsAre tells whether the
 * unit's list or the user's wins when they are complete. Orders that name a place, and additions
 * from a picker, go through mCatchUp with a look at what they rely on.
 */
#include "SourceSelectorBackend.h"

#include "app/context/PickerKit.h"
#include "base/FormatText.h"

using namespace nSourceSelector;
using tItem = cSourceSelectorSourceBackend;

namespace {

// Going out, a name is a text field of NAME_LENGTH + 1; coming in, it is read with the length of
// its message.
struct sName {
    std::string mBytes;

    static void Fields(auto &Name, auto &Fields) { Fields.Text(Name.mBytes, NAME_LENGTH + 1); }
};

} // namespace

cSourceSelectorBackend::cSourceSelectorBackend(cPageContext &Context, sPlace Place)
    : mZone(Place.mChannel), mContext(Context),
      mOnFade(
          ON_FADE_TIME, [this] { return mOnFadeTime; }, [this](int Time) { setOnFadeTime(Time); }),
      mOffFade(
          OFF_FADE_TIME, [this] { return mOffFadeTime; }, [this](int Time) { setOffFadeTime(Time); }),
      mMirror(FormatText("SM Source Select Ctlr %02d", mZone + 1), Context.Path(OF_ZONE.Name(mZone)),
              OF_ZONE.mParameters)
{
    connect(this, &cSourceSelectorBackend::onFadeTimeChanged, &mOnFade, &cAdaptingCCDriver::networkValueChanged);
    connect(this, &cSourceSelectorBackend::offFadeTimeChanged, &mOffFade, &cAdaptingCCDriver::networkValueChanged);
    // The selector's links wait until the mix is a zone.
    const cKnownChannel &Zone = Context.mChannels.Of(Place);
    const auto LinkIfZone = [this, &Zone] {
        if (Zone.HasBlocks()) {
            // Link() must run once only. This drops all connections from the channel to this
            // object, so one added for another purpose would go too.
            Zone.disconnect(this);
            Link();
        }
    };
    connect(&Zone, &cKnownChannel::BlocksChanged, this, LinkIfZone);
    // The channel may have its blocks already, and then no signal need come.
    LinkIfZone();
}

void cSourceSelectorBackend::Link()
{
    mMirror.Follow(SOURCES, [this](const cZuNetMessage &List) { TakeList(List); });
    // The member is set directly, not through setOnFadeTime(), which would send the unit its own
    // value back.
    mMirror.Follow(ON_FADE_TIME, [this](UWORD Time) {
        mOnFadeTime = Time;
        emit onFadeTimeChanged();
    });
    mMirror.Follow(OFF_FADE_TIME, [this](UWORD Time) {
        mOffFadeTime = Time;
        emit offFadeTimeChanged();
    });
    mMirror.Follow(CURRENT_SOURCE, [this](UBYTE Which) {
        mCurrent = Which;
        emit currentSourceChanged();
    });
}

void cSourceSelectorBackend::LinkSlots(eSlots Next)
{
    // The new state is taken in any case, but the links are made only the first time. So when the
    // user changes the list while the unit's is still awaited, the state turns from
    // AWAITED_FOR_SHOWING to AWAITED_FOR_SENDING and the links under way serve for that.
    if (std::exchange(mSlotsAre, Next) != UNLINKED)
        return;
    for (int Which = 0; Which < MOST_SOURCES; ++Which) {
        const auto Take = [this, Which](auto Field, const auto &Value, auto Signal) {
            // While the user's list waits to be sent, a value from the unit would overwrite what
            // the user has put in the slot.
            if (mSlotsAre != AWAITED_FOR_SENDING)
                Show(Which, Field, Value, Signal);
        };
        mMirror.Follow(ON_LEVEL[Which],
                       [Take](UWORD Level) { Take(&sSourceSlot::mOnLevel, Level, &tItem::onLevelChanged); });
        mMirror.Follow(NAME[Which], [Take](const cZuNetMessage &Name) {
            std::string Bytes;
            cFieldReader(Name.mData.get(), Name.mLength).Text(Bytes, Name.mLength);
            Take(&sSourceSlot::mName, TextOfUnit(Bytes), &tItem::nameChanged);
        });
        mMirror.Follow(COLOUR[Which], [this, Take, Which](UBYTE Colour) {
            Take(&sSourceSlot::mColour, Colour, &tItem::colourIndexChanged);
            // This is the last link made, so its first value is taken as the sign that the others
            // have theirs. It must stay last in the loop. Later changes of this colour find LINKED
            // and are only shown.
            if (Which == MOST_SOURCES - 1 && mSlotsAre != LINKED)
                SlotsLinked();
        });
    }
}

void cSourceSelectorBackend::SlotsLinked()
{
    // The state before decides: a list of the user's is sent as it stands, otherwise the unit's
    // slots, filled by now, get their items.
    if (std::exchange(mSlotsAre, LINKED) == AWAITED_FOR_SENDING)
        UpdateAllToNW();
    else
        ReplaceItems(0, SlotsInUse());
}

int cSourceSelectorBackend::SlotsInUse() const
{
    // Counts up to the first free slot: used, used, free, used gives 2.
    return int(std::ranges::find_if(mSlots, [](const sSourceSlot &Slot) { return !Slot.mSource.mInUse; }) -
               mSlots.begin());
}

void cSourceSelectorBackend::TakeList(const cZuNetMessage &List)
{
    sSource Told[MOST_SOURCES];
    // A list from the unit is ignored while the user's own waits to replace it.
    if (mSlotsAre == AWAITED_FOR_SENDING || !List.GetValues(Told))
        return;
    // An item never turns into another source: its picker may be open.
    int Same = 0;
    // Counts the leading items whose source is unchanged. With A, B, C shown and A, C told, Same
    // is 1: A keeps its item, those of B and C go, and C gets a new one at place 1.
    while (Same < Count() && Told[Same] == mSlots[Same].mSource)
        ++Same;
    for (int Which = 0; Which < MOST_SOURCES; ++Which)
        mSlots[Which].mSource = Told[Which];
    // Before the links are complete only the sources are stored, and SlotsLinked() makes the
    // items. An empty list makes no links at all.
    if (mSlotsAre == LINKED)
        ReplaceItems(Same, SlotsInUse());
    else if (SlotsInUse() > 0)
        LinkSlots(AWAITED_FOR_SHOWING);
}

template <class tValue>
bool cSourceSelectorBackend::Show(int Which, tValue sSourceSlot::*Field, const tValue &Value, void (tItem::*Signal)())
{
    // The slot is written even when it has no item yet, which is how values are gathered before
    // the list is shown. The setters send only on true, so an unchanged value causes no edit.
    if (std::exchange(mSlots[Which].*Field, Value) == Value)
        return false;
    if (tItem *Item = mSources.itemAt(Which))
        (Item->*Signal)();
    return true;
}

void cSourceSelectorBackend::ReplaceItems(int First, int NewCount)
{
    // Goes from the end, so the places of the remaining items stay right. The slots are not
    // touched: callers fill them first, so that a new item finds its values there.
    while (Count() > First)
        mSources.remove(Count() - 1);
    QList<tItem *> Items;
    for (int Which = First; Which < NewCount; ++Which)
        Items.append(new tItem(mContext, *this, Which));
    mSources.append(Items);
}

void cSourceSelectorBackend::Renumber()
{
    // Items keep their identity when they are moved or when one before them goes, so their index
    // has to be brought back in line with their row.
    for (int Which = 0; Which < Count(); ++Which)
        mSources.itemAt(Which)->mIndex = Which;
}

void cSourceSelectorBackend::SendList()
{
    sSource List[MOST_SOURCES];
    for (int Which = 0; Which < MOST_SOURCES; ++Which) {
        // Whether a slot is in use follows from the number of items. A slot that has become free
        // keeps its type, channel and name; just this flag tells it apart.
        mSlots[Which].mSource.mInUse = Has(Which);
        List[Which] = mSlots[Which].mSource;
    }
    mMirror.Edit(SOURCES, List);
}

void cSourceSelectorBackend::SendName(int Which)
{
    mMirror.Edit(NAME[Which], sName{cTexts::SOURCE_NAME.Bytes(mSlots[Which].mName)});
}

void cSourceSelectorBackend::UpdateAllToNW()
{
    // SlotsLinked() calls this again when the links are complete, with LINKED set by then, and
    // sends the slots as they are at that time. Changes made in between are thus included.
    if (mSlotsAre != LINKED) {
        LinkSlots(AWAITED_FOR_SENDING);
        return;
    }
    // With the list the unit tells controllers what plays, by its name and colour.
    for (int Which = 0; Which < MOST_SOURCES; ++Which)
        SendName(Which);
    for (int Which = 0; Which < MOST_SOURCES; ++Which)
        mMirror.Edit(COLOUR[Which], mSlots[Which].mColour);
    // The levels behind it: by the list it knows which one is that of the current source.
    SendList();
    for (int Which = 0; Which < MOST_SOURCES; ++Which)
        mMirror.Edit(ON_LEVEL[Which], mSlots[Which].mOnLevel);
}

bool cSourceSelectorBackend::IsPresent(eSourceSelectorChannelTypes Type, int Channel) const
{
    // Looks no further than the items reach, since free slots can still hold the type and channel
    // of a removed source.
    return std::any_of(mSlots.begin(), mSlots.begin() + Count(), [&](const sSourceSlot &Slot) {
        return Slot.mSource.mType == Type && Slot.mSource.mChannel == Channel;
    });
}

void cSourceSelectorBackend::setCurrentSource(int Which)
{
    // Until the links are complete, the places here may not be those of the unit's list.
    if (!Has(Which) || mSlotsAre != LINKED)
        return;
    mContext.mCatchUp.IfStill(LookAt(Which), [=, this] {
        mCurrent = Which;
        emit currentSourceChanged();
        // At once, not with the next tick: the number is a place in the list as that is by now.
        mMirror.Send(CURRENT_SOURCE, UBYTE(Which));
    });
}

void cSourceSelectorBackend::setOnFadeTime(int Time)
{
    // Shown at once, without waiting for the unit. The member keeps the whole int while the edit
    // is cast, so Time must fit a UWORD.
    mOnFadeTime = Time;
    emit onFadeTimeChanged();
    mMirror.Edit(ON_FADE_TIME, UWORD(Time));
}

void cSourceSelectorBackend::setOffFadeTime(int Time)
{
    mOffFadeTime = Time;
    emit offFadeTimeChanged();
    mMirror.Edit(OFF_FADE_TIME, UWORD(Time));
}

void cSourceSelectorBackend::setSourceName(int Which, const QString &Name)
{
    // The name is cut before it is compared, so typing beyond the limit changes and sends nothing.
    if (Has(Which) && Show(Which, &sSourceSlot::mName, cTexts::SOURCE_NAME.kept(Name), &tItem::nameChanged))
        SendName(Which);
}

void cSourceSelectorBackend::setSourceColourIndex(int Which, int Colour)
{
    if (Has(Which) && Show(Which, &sSourceSlot::mColour, UBYTE(Colour), &tItem::colourIndexChanged))
        mMirror.Edit(COLOUR[Which], UBYTE(Colour));
}

void cSourceSelectorBackend::setSourceOnLevel(int Which, int Level)
{
    if (Has(Which) && Show(Which, &sSourceSlot::mOnLevel, UWORD(Level), &tItem::onLevelChanged))
        mMirror.Edit(ON_LEVEL[Which], UWORD(Level));
}

void cSourceSelectorBackend::setSourceChannel(int Which, int Type, int Channel)
{
    const sSource Source{true, eSourceSelectorChannelTypes(Type), UWORD(Channel)};
    // Checked before LookAt(), whose function uses Which as an index into the slots.
    if (!Has(Which))
        return;
    mContext.mCatchUp.IfStill(LookAt(Which), [=, this] {
        // The sources are one parameter, so the whole list is sent for one change. The slot keeps
        // its name, colour and level.
        if (Show(Which, &sSourceSlot::mSource, Source, &tItem::channelChanged))
            SendList();
    });
}

void cSourceSelectorBackend::addSource(eSourceSelectorChannelTypes Type, int Channel, const QString &Name, int Colour)
{
    if (Count() == MOST_SOURCES || mSlotsAre == AWAITED_FOR_SHOWING)
        return;
    // The first free slot is the one behind the last item. The on level is not named here, so it
    // gets its default and nothing remains of an earlier source.
    mSlots[Count()] = {
        .mSource = {true, Type, UWORD(Channel)}, .mName = cTexts::SOURCE_NAME.kept(Name), .mColour = UBYTE(Colour)};
    // Both arguments are worked out before the call: with 3 items it is ReplaceItems(3, 4), which
    // removes none and appends one.
    ReplaceItems(Count(), Count() + 1);
    UpdateAllToNW();
}

void cSourceSelectorBackend::removeSource(int Which)
{
    if (!Has(Which))
        return;
    mContext.mCatchUp.IfStill(LookAt(Which), [=, this] {
        mSources.remove(Which);
        // The item is gone already, so Count() + 1 is the old number. Removing place 1 of 4 turns
        // the slots 0, 1, 2, 3 into 0, 2, 3, 1, and SendList() then marks the last of them as
        // free.
        std::rotate(mSlots.begin() + Which, mSlots.begin() + Which + 1, mSlots.begin() + Count() + 1);
        Renumber();
        UpdateAllToNW();
    });
}

void cSourceSelectorBackend::moveSourceDown(int Which)
{
    // This also covers moveSourceUp(0), which arrives here as -1.
    if (!Has(Which) || !Has(Which + 1))
        return;
    // The lower one is still there only with the upper one.
    mContext.mCatchUp.IfStill(LookAt(Which + 1), [=, this] {
        mSources.move(Which + 1, Which);
        std::swap(mSlots[Which], mSlots[Which + 1]);
        Renumber();
        UpdateAllToNW();
    });
}

void cSourceSelectorBackend::resetAll()
{
    setOnFadeTime(0);
    setOffFadeTime(0);
    // The items must go before the update, because SendList() marks as free what has no item.
    ReplaceItems(0, 0);
    UpdateAllToNW();
}

void cSourceSelectorBackend::SetFromOther(const cSourceSelectorBackend &Other)
{
    if (&Other == this)
        return;
    setOnFadeTime(Other.mOnFadeTime);
    setOffFadeTime(Other.mOffFadeTime);
    // The slots come first and the items after them, as many as the other list shows.
    mSlots = Other.mSlots;
    ReplaceItems(0, Other.Count());
    UpdateAllToNW();
}

QObject *cSourceSelectorBackend::createAddSourcesGridSelection()
{
    auto *Picker =
        NewPicker({.mGridType = CHANNELS,
                   .mSelectionMode = eChooseSeveralPairs,
                   .mTitle = tr("Select Inputs/Control Groups to add as sources (copies current names/colours)"),
                   .mResultObject = this,
                   .mTopLevelChoice = tr("All off"),
                   .mTopLevelChoiceParam1 = ALL_OFF,
                   .mMayNeedConfirm = true});
    const auto AddPage = [&](const QString &Title, cKnownChannels &Channels, eSourceSelectorChannelTypes Type) {
        AddChannelPage(*Picker, Channels, {.mTitle = Title},
                       [&](const cKnownChannel &Channel, sGridSelectionItem &Item) {
                           Item.mParam1 = Type;
                           Item.mParam2 = Channel.Number();
                           Item.mSelectable = !IsPresent(Type, Channel.Number());
                       });
    };
    AddPage(tr("Inputs"), mContext.mChannels.mInputs, INPUT_SOURCE);
    AddPage(tr("Control Groups"), mContext.mChannels.mGroups, GROUP_SOURCE);
    return Picker;
}

QObject *cSourceSelectorBackend::createAddPresetsGridSelection()
{
    return mContext.mPresets.CreateGridSelection({.mTitle = tr("Select Presets"),
                                                  .mResultObject = this,
                                                  .mGridType = PRESETS,
                                                  .mAllScenes = true,
                                                  .mChooseSeveral = true,
                                                  .mMayNeedConfirm = true});
}

QString cSourceSelectorBackend::shouldConfirmGridItemsChosen(int GridType, const QList<int> &Chosen) const
{
    const int Free = MOST_SOURCES - Count();
    // A channel takes two numbers, type and channel, and a preset one. With 2 slots free, six
    // numbers from the channel picker are 3 choices, so the question is asked.
    if (Chosen.size() / (GridType == CHANNELS ? 2 : 1) <= Free)
        return {};
    return tr("\nUnable to add all selected %1, some %1 will not be added\n\n"
              "(Available source slots: %2)\n\nAdd anyway?")
        .arg(GridType == CHANNELS ? tr("sources") : tr("presets"))
        .arg(Free);
}

void cSourceSelectorBackend::gridItemsChosen(int GridType, const QList<int> &Chosen)
{
    // New sources come behind those that others have added, and the right half of a new pair is no source.
    mContext.mCatchUp.IfStill([this] { return std::pair(mSlotsAre, mContext.mConfiguration.GetInputsStereoConfig()); },
                              [=, this] { AddChosen(GridType, Chosen); });
}

void cSourceSelectorBackend::AddChosen(int GridType, const QList<int> &Chosen)
{
    if (GridType != CHANNELS) {
        // When the list is full, addSource() does nothing, so the scenes left over are skipped, as
        // the question before has said.
        for (const int Scene : Chosen)
            addSource(PRESET_SOURCE, Scene, mContext.mPresets.sceneNameForIndex(Scene), 0);
        return;
    }
    // Reads pairs; the condition keeps a lone number at the end from being taken for one.
    for (int Item = 0; Item + 1 < Chosen.size(); Item += 2) {
        if (Chosen[Item] == ALL_OFF) {
            addSource(INPUT_SOURCE, ALL_OFF, "Off", 0);
            continue;
        }
        const auto Type = eSourceSelectorChannelTypes(Chosen[Item]);
        const cKnownChannel &Channel =
            (Type == INPUT_SOURCE ? mContext.mChannels.mInputs : mContext.mChannels.mGroups)[Chosen[Item + 1]];
        // Somebody else may have added it while the picker was open.
        if (!IsPresent(Type, Chosen[Item + 1]))
            addSource(Type, Chosen[Item + 1], Channel.Name(), Channel.ColourIndex());
    }
}
