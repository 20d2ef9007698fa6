/*
 * Runs the grids in which fade times are set: three of faders, made anew at each opening, and
 * three that are members and only shown or hidden. Both kinds of Open begin with clearGrids, which
 * keeps it to one grid at a time. Selections of faders live in sFaders, not in the items, and so
 * outlast the grid.
 */
#include "SceneCrossfadeBackend.h"

cSceneCrossfadeBackend::cSceneCrossfadeBackend(cPageContext &Context, cAssignsHub &Assigns)
    : mContext(Context), mFromInputs(Context, Assigns.mFromInputs), mFromZones(Context, Assigns.mFromZones),
      mFromReturns(Context, Assigns.mFromReturns)
{
    // The faders have their values before the page opens.
    for (const sFaders *Faders : {&mInputs, &mZones, &mGroups}) {
        for (const cKnownChannel &Channel : Faders->mChannels)
            Time(*Faders, Channel.Number());
    }
    Context.mShown.sceneCrossfadeBackend = this;
}

cParamHubCCDriver *cSceneCrossfadeBackend::Time(const sFaders &Faders, int Channel) const
{
    return CrossfadeDriver(mContext.mMixer, Faders.mFadeTimes[Channel]);
}

QObject *cSceneCrossfadeBackend::Open(sFaders &Faders)
{
    // Has to come first, as it resets mOpenFaders and mOpenGrid, which are set below.
    clearGrids();
    QVector<sGridSelectionItem> Items;
    for (const cKnownChannel &Channel : Faders.mChannels) {
        // A missing channel gets no item. The right one of a pair gets a hidden item that starts
        // unselected, even if mSelected still has its number.
        if (Channel.Exists())
            Items.append({.mParam1 = Channel.Number(),
                          .mSelected = !Channel.IsRight() && Faders.mSelected.contains(Channel.Number()),
                          .mVisible = !Channel.IsRight(),
                          .mBorderColour = Channel.Colour()});
    }
    mOpenFaders = &Faders;
    mOpenGrid = new cGridSelectionBackend(
        {.mColumns = 6, .mItemWidth = 135, .mItemHeight = 30, .mEmptyInfo = tr("No zones yet")}, Items, this);
    for (auto *Item : mOpenGrid->findChildren<cGridSelectionBackendItem *>())
        Follow(*Item, Faders);
    return mOpenGrid;
}

void cSceneCrossfadeBackend::Follow(cGridSelectionBackendItem &Item, sFaders &Faders)
{
    const int Number = Item.Get().mParam1;
    const cKnownChannel &Channel = Faders.mChannels[Number];
    const cParamHubCCDriver &Driver = *Time(Faders, Number);
    const auto Show = [&] {
        Item.setText(Channel.NumberedName() + ' ' + CrossfadeText(Driver));
        Item.setBorderColour(Channel.Colour());
    };
    Show();
    // With the item as context, these connections end when it is deleted along with its grid.
    connect(&Driver, &cParamHubDriver::valueChanged, &Item, Show);
    connect(&Channel, &cKnownChannel::NameChanged, &Item, Show);
    connect(&Channel, &cKnownChannel::ColourChanged, &Item, Show);
    // Number is a local, so it is copied. Faders and Item refer to objects that outlast this call.
    connect(&Item, &cGridSelectionBackendItem::selectedChanged, this, [&, Number] {
        if (Item.Get().mSelected)
            Faders.mSelected.insert(Number);
        else
            Faders.mSelected.remove(Number);
    });
}

QObject *cSceneCrossfadeBackend::Open(cCrossfadeGridBackend &Grid)
{
    clearGrids();
    return &Grid;
}

void cSceneCrossfadeBackend::setCrossFadeTimeForItem(int TimeInFrames, int Index)
{
    // Index is a channel number, as in the items' first parameter, not a place in the grid.
    if (mOpenFaders && mOpenFaders->mChannels[Index].Exists())
        Time(*mOpenFaders, Index)->setValueUWORD(TimeInFrames);
}

void cSceneCrossfadeBackend::clearGrids()
{
    mOpenFaders = nullptr;
    // The pointer is null at once, but the grid lives until the event loop runs again, so a call
    // that came from it can still finish.
    if (mOpenGrid)
        std::exchange(mOpenGrid, nullptr)->deleteLater();
    for (cCrossfadeGridBackend *Grid : {&mFromInputs, &mFromZones, &mFromReturns})
        Grid->setShowing(false);
}

void cSceneCrossfadeBackend::clearAllGrids()
{
    clearGrids();
    for (sFaders *Faders : {&mInputs, &mZones, &mGroups})
        Faders->mSelected.clear();
    for (cCrossfadeGridBackend *Grid : {&mFromInputs, &mFromZones, &mFromReturns})
        Grid->deselectAll();
}
