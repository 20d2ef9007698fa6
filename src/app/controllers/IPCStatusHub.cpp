/*
 * Keeps a list of slots for each controller type in step with the unit and lets devices be
 * assigned to them. Names and statuses arrive through mHolder, which updates the rows, and
 * assignments go back through it after the row has been changed locally. A choice in the device
 * picker passes through gridItemChosen(), which assigns it at once or, if another slot has the
 * device, waits in mPendingDevice for the user's answer. Changes to the selected slot run through
 * IfSlotIsAsSeen(), so they depend on the slot still having the name that was seen. mType and
 * mSlot always name a selected slot, and the other methods build on that.
 */
#include "IPCStatusHub.h"

#include "app/context/PickerKit.h"
#include "zunet/transport/MultiUnitFinder.h"

using namespace nWallControllers;

namespace {

/// By controller type.
constexpr struct {
    // Compared with the find string of each discovered unit, so it must match what the devices
    // announce, letter for letter.
    const char *mFindName;
    const char *mNoneFound;
} DEVICES[] = {
    {"Remo 6 Find", QT_TRANSLATE_NOOP("cIPCStatusHub", "No Remo6 devices found")},
    {"Remo 8 Find", QT_TRANSLATE_NOOP("cIPCStatusHub", "No Remo8 devices found")},
    {"Remo 1 Find", QT_TRANSLATE_NOOP("cIPCStatusHub", "No Remo1 devices found")},
    {"Pinbox-8 Find", QT_TRANSLATE_NOOP("cIPCStatusHub", "No GPIO devices found")},
};
// A controller type indexes both tables, so they need the same length and the same order. Only the
// length is checked here.
static_assert(std::size(DEVICES) == std::size(MODELS));

// Shown among the device names. setDevice() recognises its translated form and turns it into an
// empty name.
constexpr char UNASSIGNED[] = QT_TRANSLATE_NOOP("cIPCStatusHub", "<unassigned>");
// Stands for the choice of no device. As an index into mDevices it finds nothing, so value()
// returns an empty name, which clears the slot.
constexpr int NO_DEVICE = -1;
constexpr int DEVICES_PER_PAGE = 64;

} // namespace

// Whether a slot is assigned follows from its name, so both signals go out together. An equal name
// is silent, so a name that was already set locally causes no second round when the unit reports
// it.
void cIPCStatusManager::AssignName(const QString &Name)
{
    if (std::exchange(mName, Name) == Name)
        return;
    emit unitNameChanged();
    emit unitAssignedChanged();
}

// The new status is in place before the first signal, so handlers read current values. The
// connected signal accompanies each change of state, even one that leaves the slot unconnected.
void cIPCStatusManager::UpdateStatus(sSlotStatus Status)
{
    const sSlotStatus Before = std::exchange(mStatus, Status);
    if (Before.mState != Status.mState) {
        emit unitStateChanged();
        emit unitConnectedChanged();
    }
    if (Before.mError != Status.mError)
        emit unitErrorChanged();
}

cIPCStatusHub::cIPCStatusHub(cPageContext &Context)
    : cFrontPanelBrightnessBackend(Context), mContext(Context), mLists(this),
      mHolder("SM IPC Status Hub", Context.Path(HOLDER.mName), HOLDER.mParameters)
{
    mHolder.Follow(INHIBIT, [this](bool Inhibited) { ShowInhibited(Inhibited); });
    // The lists are appended in order of type, which is why a type can be used as an index into
    // mLists.
    for (int Type = 0; Type < int(std::size(MODELS)); ++Type) {
        mLists.append(new cIPCStatusManagerList);
        for (int Slot = 0; Slot < MODELS[Type].SlotsOf(Context.mUnit.mType); ++Slot)
            FollowSlot(Type, Slot);
    }
    // Without a finder the slots still work; there are just no discovered devices to offer.
    if (!gMultiUnitFinder)
        return;
    for (const auto Signal : {&cMultiUnitFinder::UnitFound, &cMultiUnitFinder::UnitLost}) {
        connect(gMultiUnitFinder, Signal, this, [this](const sUnit &Device) {
            // mType is read when the signal arrives, so this follows the selection without
            // connecting again.
            if (Device.mFindName != DEVICES[mType].mFindName)
                return;
            emit ipcAvailableDevicesChanged();
            emit updateIPCUnitListSignal();
        });
    }
}

void cIPCStatusHub::FollowSlot(int Type, int Slot)
{
    auto *const Row = new cIPCStatusManager;
    mLists.itemAt(Type)->mManagers.append(Row);
    // The list of available devices begins with the name of the selected slot, so it may change
    // when a slot is renamed.
    connect(Row, &cIPCStatusManager::unitNameChanged, this, &cIPCStatusHub::ipcAvailableDevicesChanged);
    const auto TakeStatus = [this, Row](sSlotStatus Status) {
        Row->UpdateStatus(Status);
        emit unitIsFullChanged();
    };
    mHolder.Follow(MODELS[Type].mStatuses[Slot], TakeStatus, cUnitMirror::eFromUnit);
    mHolder.Follow(MODELS[Type].mTargets[Slot], [Row](const cZuNetMessage &Name) {
        Row->AssignName(QString::fromLatin1(Name.GetDataBufferString(0)));
    });
}

// Loops over slots have no count of their own: they go on until this returns null.
cIPCStatusManager *cIPCStatusHub::SlotAt(int Type, int Slot) const
{
    const cIPCStatusManagerList *List = mLists.itemAt(Type);
    return List ? List->mManagers.itemAt(Slot) : nullptr;
}

cIPCUnitManager *cIPCStatusHub::selectedUnitManager()
{
    // The first slot of this type is also the initial value of mType and mSlot. They change only
    // in ipcManagerSelectionChanged(), which calls this first, so the manager cannot miss a
    // selection.
    if (!mUnitManager)
        mUnitManager.emplace(mContext, "SM IPC Unit Manager", nSystemManagerControllers::REMO_6_TYPE);
    return &*mUnitManager;
}

void cIPCStatusHub::ipcManagerSelectionChanged(int Type, int WhichSelected)
{
    if (!SlotAt(Type, WhichSelected) || (Type == mType && WhichSelected == mSlot))
        return;
    mType = Type;
    mSlot = WhichSelected;
    // A question about the former slot may still be open, and its answer must not change the new
    // one.
    mPendingDevice.clear();
    selectedUnitManager()->selectedSlotChanged(mType, mSlot);
    emit ipcAvailableDevicesChanged();
    emit ipcSelectionChanged();
}

QStringList cIPCStatusHub::FoundDevices() const
{
    QStringList Names;
    if (gMultiUnitFinder) {
        for (const sUnit &Device : gMultiUnitFinder->GetFoundUnitsOfFindString(DEVICES[mType].mFindName))
            Names << Device.mUnitName;
    }
    // A device may be heard on several networks.
    Names.removeDuplicates();
    return Names;
}

QStringList cIPCStatusHub::ipcAvailableDevices() const
{
    // The first of equal names stays. If the slot has A, and A and B are found, the result is A,
    // unassigned, B. The empty name of an unassigned slot is removed.
    QStringList Names = QStringList{SlotAt(mType, mSlot)->unitName(), tr(UNASSIGNED)} + FoundDevices();
    Names.removeDuplicates();
    Names.removeAll("");
    return Names;
}

void cIPCStatusHub::AssignUnitToSlot(int Type, int Slot, const QString &Name)
{
    cIPCStatusManager *Row = SlotAt(Type, Slot);
    if (!Row)
        return;
    const std::string Letters = cTexts::UNIT_NAME.Bytes(Name);
    // The row shows the letters that are sent, which may differ from what was typed. The one extra
    // byte below is the closing zero.
    Row->AssignName(QString::fromLatin1(Letters.c_str()));
    mHolder.Send(MODELS[Type].mTargets[Slot], std::span(Letters.c_str(), Letters.size() + 1));
}

void cIPCStatusHub::setDevice(const QString &Name)
{
    IfSlotIsAsSeen([=, this] { AssignUnitToSlot(mType, mSlot, Name == tr(UNASSIGNED) ? "" : Name); });
}

void cIPCStatusHub::IfSlotIsAsSeen(std::function<void()> Call)
{
    // Two who add controllers may both take the first free one.
    mContext.mCatchUp.IfStill([Slot = SlotAt(mType, mSlot)] { return Slot->unitName(); }, std::move(Call));
}

// The picker identifies devices by their index in mDevices, so that list must not be reordered
// while it is open. With B and D on show and A and B found, it becomes B, D, A: A is added at the
// end, and D keeps its place but can't be selected.
QObject *cIPCStatusHub::createIpcAvailableDevicesGrid(bool IsOpen)
{
    QStringList Found = FoundDevices();
    Found.sort();
    mDevices = IsOpen ? mDevices + Found : Found;
    mDevices.removeDuplicates();
    const int Count = mDevices.size();
    const QString Assigned = SlotAt(mType, mSlot)->unitName();
    // Kept from the first opening and not renewed on a refresh, so that gridItemChosen() notices a
    // change made in the meantime.
    if (!IsOpen)
        mAssignedBefore = Assigned;
    // Is -1 when the slot's device isn't listed. Divided by the page size that still gives 0, the
    // first tab.
    const int Current = mDevices.indexOf(Assigned);
    auto *Picker = NewPicker({.mTitle = tr("Select Device to Assign"),
                              .mResultObject = this,
                              .mInitialTab = Current / DEVICES_PER_PAGE,
                              .mTopLevelChoice = tr("Unassigned"),
                              .mTopLevelChoiceActive = Assigned.isEmpty(),
                              .mTopLevelChoiceParam1 = NO_DEVICE,
                              .mTopLevelChoiceParam2 = NO_DEVICE,
                              .mMinimumWidth = 350,
                              .mMinimumHeight = 150});
    // Runs at least once, so that an empty list still gets a page to carry the text that nothing
    // was found. Seventy devices make two pages, with indexes 0 to 63 and 64 to 69.
    for (int First = 0; First < std::max(Count, 1); First += DEVICES_PER_PAGE) {
        QVector<sGridSelectionItem> Items;
        for (int Device = First; Device < std::min(Count, First + DEVICES_PER_PAGE); ++Device)
            Items.append({.mText = mDevices[Device],
                          .mParam1 = Device,
                          .mSelectable = Found.contains(mDevices[Device]),
                          .mHighlighted = Device == Current});
        Picker->AddPage({.mTitle = QString::number(First / DEVICES_PER_PAGE + 1),
                         .mColumns = Count <= 16   ? 4
                                     : Count <= 36 ? 6
                                                   : 8,
                         .mItemWidth = 100,
                         .mItemHeight = 40,
                         .mEmptyInfo = Count == 0 ? tr(DEVICES[mType].mNoneFound) : "",
                         .mElideLabels = true},
                        Items);
    }
    return Picker;
}

// Returns false only if the slot got another name since the picker opened; the choice is then
// dropped. An index out of range is ignored but counts as handled.
bool cIPCStatusHub::gridItemChosen(int, int Device, int)
{
    if (SlotAt(mType, mSlot)->unitName() != mAssignedBefore)
        return false;
    if (Device < NO_DEVICE || Device >= mDevices.size())
        return true;
    const QString Name = mDevices.value(Device);
    // Clearing the slot needs no question, nor does a name that no other slot of this type has.
    if (Name.isEmpty() || GetIndexOfIPControllerName(mType, Name) < 0) {
        setDevice(Name);
    } else {
        mPendingDevice = Name;
        emit ipcAlreadyConnected();
    }
    return true;
}

void cIPCStatusHub::reassignIPControllerAccepted(bool Accepted)
{
    // Taken out at once, so an answer can be used only one time, and a refusal forgets the device
    // too.
    const QString Name = std::exchange(mPendingDevice, {});
    if (!Accepted || Name.isEmpty())
        return;
    // The other slot is looked up when the call runs, not when the question was asked. It is
    // emptied first, so that the name is not in two slots at the same time.
    IfSlotIsAsSeen([=, this] {
        AssignUnitToSlot(mType, GetIndexOfIPControllerName(mType, Name), "");
        AssignUnitToSlot(mType, mSlot, Name);
    });
}

int cIPCStatusHub::GetIndexOfIPControllerName(int Type, const QString &Name) const
{
    for (int Slot = 0; SlotAt(Type, Slot); ++Slot) {
        // The selected slot is skipped only within its own type; the same number under another
        // type is a different slot.
        if (SlotAt(Type, Slot)->unitName() == Name && (Type != mType || Slot != mSlot))
            return Slot;
    }
    return -1;
}

bool cIPCStatusHub::isIPControllerNameCurrentlyInUse(const QString &Name) const
{
    for (int Type = 0; Type < mLists.count(); ++Type) {
        if (GetIndexOfIPControllerName(Type, Name) >= 0)
            return true;
    }
    // The name that the selected device has itself is no conflict, although that device may be
    // among those found.
    if (!gMultiUnitFinder || (mUnitManager && mUnitManager->assignedUnitName() == Name))
        return false;
    // Another unit may work with the device of that name, and would take either.
    const QList<sUnit> Found = gMultiUnitFinder->GetFoundUnits();
    return std::ranges::any_of(Found, [&](const sUnit &Unit) { return Unit.IsController() && Unit.mUnitName == Name; });
}

// Counts slots that are at least updating or have an error, across all types. It relies on the
// order of the connection states: one placed after IP_UPDATING counts as taking up a connection.
bool cIPCStatusHub::unitIsFull() const
{
    int Connections = 0;
    for (int Type = 0; Type < mLists.count(); ++Type) {
        for (int Slot = 0; const cIPCStatusManager *Row = SlotAt(Type, Slot); ++Slot)
            Connections += Row->unitState() >= IP_UPDATING || Row->unitError();
    }
    return Connections >= MOST_CONNECTED;
}

void cIPCStatusHub::setConnectionsInhibited(bool Inhibited)
{
    mHolder.Send(INHIBIT, Inhibited);
    // Shown without waiting for the unit. If the unit later reports the same value,
    // ShowInhibited() stays silent.
    ShowInhibited(Inhibited);
}

void cIPCStatusHub::ShowInhibited(bool Inhibited)
{
    if (std::exchange(mInhibited, Inhibited) != Inhibited)
        emit connectionsInhibitedChanged();
}
