#pragma once

#include "PageContext.h"
#include "PickerKit.h"

/// Pickers over the patch bay. They follow the patches and the hardware while they are open, if their result object
/// passes updateGridItem on.

/// Who else has the point, in a sentence; empty when nobody has. A zone or a way that is gone has nothing.
QString AssignedElsewhere(cPageContext &Context, const sAudioSource &Source, sPatchPoint Point);

struct sSourcePicker {
    sAudioSource mCurrent;
    /// Offers sockets two by two.
    bool mPair = false;
    /// Leaves out playback and generators.
    bool mOnlySockets = false;
};

/// For one source, or "Unassigned". It answers with the type and the number of the source.
cGridSelectionTabsBackend *NewSourcePicker(cPageContext &Context, sGridSelectionTabs Settings,
                                           const sSourcePicker &Offer);
/// Dims what is not fitted, and says so.
void UpdateSourceItem(const cPageContext &Context, QObject *Item);

/// For the outputs that a source feeds: one or "Unassigned", or several, by the selection mode. It answers with the
/// type and the index of points, -1 for none, after it has asked for a confirmation.
cGridSelectionTabsBackend *NewOutputPicker(cPageContext &Context, sGridSelectionTabs Settings,
                                           const sAudioSource &Source);
/// Marks what another source has, dims what is not fitted, and says so.
void UpdateOutputItem(cPageContext &Context, QObject *Item, const sAudioSource &Source);
/// What to ask before the source takes these points; empty when all are free and fitted.
QString PatchWarning(cPageContext &Context, const sAudioSource &Source, const std::vector<sPatchPoint> &Points,
                     eGridSelectionMode Mode);
