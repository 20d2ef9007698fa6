/*
 * Lets the user choose the inputs of one mixer and passes the result on. The picker opens with the
 * present members selected, validateGridItemsChanged checks the outcome against the slots, and
 * gridItemsChanged hands it to the manager, which keeps the membership. The new list comes back
 * through SetInputBackends.
 */
#include "AMMBackend.h"

#include "AMMManagerBackend.h"

#include "app/context/PickerKit.h"

void cAMMBackend::SetInputBackends(const QList<QObject *> &Backends)
{
    if (std::exchange(mInputBackends, Backends) != Backends)
        emit inputBackendsChanged();
}

QObject *cAMMBackend::createAssignedInputsGridSelection()
{
    QString Title = tr("Select Inputs for AMM %1").arg(mIndex + 1);
    if (mManager.SlotsPerAMM() < mInputs.Size())
        Title += tr(" (Maximum %1)").arg(mManager.SlotsPerAMM());
    auto *Picker =
        NewPicker({.mSelectionMode = eChangeSeveral, .mTitle = Title, .mResultObject = this, .mHasValidation = true});
    AddChannelPage(*Picker, mInputs, {}, [this](const cKnownChannel &Input, sGridSelectionItem &Item) {
        Item.mVisible = !Input.IsLeft();
        Item.mSelectable = mManager.CanJoin(Input.Number(), mIndex);
        // Membership counts only for an input that can be selected.
        Item.mSelected = Item.mSelectable && mManager.ammPresence(Input.Number()) == mIndex;
        if (!Item.mSelectable)
            Item.mHoveredInfo = tr("In AMM %1").arg(mManager.ammPresence(Input.Number()) + 1);
    });
    return Picker;
}

QString cAMMBackend::validateGridItemsChanged(int, const QList<int> &Inputs, const QList<bool> &Members) const
{
    // Counts the members after the change, not the entries in Inputs: with 6 members, 3 joining
    // and 1 leaving, 8 are checked against the slots.
    const int Selected = mManager.MembersWith(mIndex, Inputs, Members).size();
    if (Selected <= mManager.SlotsPerAMM())
        return {};
    return tr("Invalid selection: %1 Inputs selected, maximum for current AMM configuration is %2")
        .arg(Selected)
        .arg(mManager.SlotsPerAMM());
}

bool cAMMBackend::gridItemsChanged(int, const QList<int> &Inputs, const QList<bool> &Members)
{
    return mManager.ChangeMembers(mIndex, Inputs, Members);
}
