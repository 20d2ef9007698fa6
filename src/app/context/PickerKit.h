#pragma once

#include "ChannelDirectory.h"

#include "ui/lists/GridSelection.h"

/// What the pickers of many pages are made of; GridSelection.h tells how they answer.
///
///     auto *Picker = NewPicker({.mTitle = "Select Priority Input", .mResultObject = this});
///     AddChannelPage(*Picker, mContext.mChannels.mInputs, {.mTitle = "Inputs"},
///                    [&](const cKnownChannel &Input, sGridSelectionItem &Item) {
///                        Item.mHighlighted = Input.Number() == Current;
///                    });
///     return Picker;

/// Of the usual least size, unless the settings name one.
cGridSelectionTabsBackend *NewPicker(sGridSelectionTabs Settings);

/// For sockets and other patch points: the more there are, the smaller their buttons.
sGridSelectionPage PageOfPoints(const QString &Title, int Points);

struct sChannelPage {
    QString mTitle = {};
    /// Each item is framed in its channel's colour.
    bool mBorders = true;
    /// Both halves of a pair can be chosen, as "... Left" and "... Right". Else the right one is a gap.
    bool mBothHalves = false;
    /// Items have no names.
    bool mOnlyNumbers = false;
    int mColumns = 8;
    int mItemWidth = 100;
    int mItemHeight = 30;
};

/// An item for each of the channels that exists, with its numbered name, which it follows, and its number as first
/// parameter. Adjust may change the rest of each item that is not a gap.
void AddChannelPage(cGridSelectionTabsBackend &Picker, cKnownChannels &Channels, const sChannelPage &Page,
                    const std::function<void(const cKnownChannel &, sGridSelectionItem &)> &Adjust = {});
