/*
 * Keeps the list of a channel's active crosspoints and offers pickers that switch them. An input
 * looks along its row, at the zones it feeds; a zone looks down its column, at the inputs, zones
 * and returns mixed into it. Both read and switch the crosspoints in the assigns hub, so
 * SetAssigns has to come first. Changes of the channel lists update the active list at once, while
 * those announced through ScheduleUpdate go through the coalescer.
 */
#include "MixRouting.h"

#include "AssignsHub.h"

#include "app/context/PickerKit.h"

void cMixRouting::SetAssigns(cAssignsHub &Assigns)
{
    mAssigns = &Assigns;
    for (const auto Signal : {&cChannelDirectory::InputsChanged, &cChannelDirectory::ZonesChanged})
        connect(&mContext.mChannels, Signal, this, &cMixRouting::Update);
}

cSends &cMixRouting::Sends(int Kind) const
{
    return Kind == eInput ? mAssigns->mFromInputs : Kind == eZone ? mAssigns->mFromZones : mAssigns->mFromReturns;
}

void cMixRouting::Update()
{
    QList<QObject *> Active;
    const auto Add = [&](const cSends &From, int Sender, int Zone) {
        // Sends without a crosspoint object here are skipped; only existing ones that are switched
        // on and in use make the list.
        cCrosspoint *Crosspoint = From.MadeCrosspoint(Sender, Zone);
        if (Crosspoint && Crosspoint->assignSwitchDriver()->value() && From.IsInUse(Sender, Zone))
            Active.append(Crosspoint);
    };
    if (IsOfInput()) {
        for (const cKnownChannel &Zone : mContext.mChannels.mZones)
            Add(Sends(eInput), mPlace.mChannel, Zone.Number());
    } else {
        for (const eSender Kind : {eInput, eZone, eReturn}) {
            for (int Sender = 0; Sender < Sends(Kind).NumberOfSenders(); ++Sender)
                Add(Sends(Kind), Sender, mPlace.mChannel);
        }
    }
    // The new list is stored before the signal, so receivers already read it. An equal list gives
    // no signal.
    if (std::exchange(mActive, Active) != Active)
        emit ActiveChanged();
}

QObject *cMixRouting::CreatePicker()
{
    return IsOfInput() ? CreateZonesPicker() : CreateSendersPicker();
}

QObject *cMixRouting::CreateZonesPicker()
{
    auto *Picker = NewPicker({.mSelectionMode = eChangeSeveral,
                              .mTitle = tr("Zones using %1").arg(mContext.mChannels.Of(mPlace).NumberedName()),
                              .mResultObject = this});
    AddChannelPage(*Picker, mContext.mChannels.mZones, {.mTitle = tr("Zones")},
                   [this](const cKnownChannel &Zone, sGridSelectionItem &Item) {
                       Item.mSelected = Sends(eInput).Switch(mPlace.mChannel, Zone.Number()).value();
                   });
    return Picker;
}

QObject *cMixRouting::CreateSendersPicker()
{
    auto *Picker = NewPicker({.mSelectionMode = eChangeSeveralPairs,
                              .mTitle = tr("Channels routed to %1").arg(mContext.mChannels.Of(mPlace).NumberedName()),
                              .mResultObject = this});
    const auto Mark = [this](eSender Kind, sGridSelectionItem &Item) {
        // Channel numbers repeat among inputs, zones and returns, so each item also carries its
        // kind. gridItemsChanged gets the two back side by side.
        Item.mParam2 = Kind;
        Item.mSelected = Sends(Kind).Switch(Item.mParam1, mPlace.mChannel).value();
    };
    AddChannelPage(*Picker, mContext.mChannels.mInputs, {.mTitle = tr("Inputs")},
                   [&](const cKnownChannel &, sGridSelectionItem &Item) { Mark(eInput, Item); });
    AddChannelPage(*Picker, mContext.mChannels.mZones, {.mTitle = tr("Zones")},
                   [&](const cKnownChannel &, sGridSelectionItem &Item) { Mark(eZone, Item); });
    // Without an AEC backend the picker has no page for returns.
    if (!mContext.mShown.aecBackend)
        return Picker;
    QVector<sGridSelectionItem> Returns;
    for (int Return = 0; Return < Sends(eReturn).NumberOfSenders(); ++Return) {
        Returns.append({.mText = QString::number(Return + 1), .mParam1 = Return});
        Mark(eReturn, Returns.last());
    }
    Picker->AddPage(
        {.mTitle = tr("AEC SR Returns"), .mColumns = 8, .mItemWidth = 100, .mItemHeight = 30, .mElideLabels = true},
        Returns);
    return Picker;
}

void cMixRouting::gridItemsChanged(int, const QList<int> &Params, const QList<bool> &Selected)
{
    const auto Set = [](const cSends &From, int Sender, int Zone, bool On) {
        // Crosspoints that are not in use keep their switch, whatever was selected.
        if (From.IsInUse(Sender, Zone))
            From.Switch(Sender, Zone).setValue(On);
    };
    for (int i = 0; i < Selected.size(); ++i) {
        // An input's picker gives one parameter per item, a zone's picker two. For a zone, the
        // parameters 3, 0, 5, 1 with on and off switch on the send of input 3 and switch off that
        // of zone 5.
        if (IsOfInput())
            Set(Sends(eInput), mPlace.mChannel, Params.value(i, -1), Selected[i]);
        else
            Set(Sends(Params.value(2 * i + 1)), Params.value(2 * i, -1), mPlace.mChannel, Selected[i]);
    }
}
