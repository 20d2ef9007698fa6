/*
 * Keeps the last status of each slot on one link and turns it into texts and flags for the page.
 * The constructor follows every slot; a status that matters is stored in mDevices and announced
 * with statusChanged, after which the getters work everything out anew. Devices lists the
 * expanders through Describe, while MissingSockets compares the patch with what the link has
 * connected. Nothing derived is stored, so a change of the patch only needs the same signal.
 */
#include "CoilStatusBackend.h"

#include "app/context/PatchLabels.h"

using namespace nCoilLink;

namespace {

/// A GableAlpha's own sockets take the first two pairs of slots, so the strands behind it count from the third.
constexpr int FIRST_SLOT_BEHIND_GABLE = 4;

// Even slots are primary, odd ones secondary, and two make a strand: slot 5 is "Strand 3
// Secondary", or "Strand 1 Secondary" behind a GableAlpha, as 5 % 4 = 1. Hubs are sorted out
// first, since the remainder would turn them into strands.
QString PlaceText(int Slot, bool IsBehindGable)
{
    const QString Rank = Slot % 2 ? QObject::tr("Secondary") : QObject::tr("Primary");
    if (Slot >= PRIMARY_HUB)
        return Rank + QObject::tr(" Hub");
    if (IsBehindGable)
        Slot %= FIRST_SLOT_BEHIND_GABLE;
    return QObject::tr("Strand %1 %2").arg(Slot / 2 + 1).arg(Rank);
}

// Empty when there is nothing to tell. IsGood depends on that: a device with any text here does
// not count as good.
QString UpdateText(eUpdateState State)
{
    switch (State) {
    case UPDATE_WANTED:
    case UPDATE_FAILED:
        return QObject::tr("Update Waiting to Start");
    case UPDATE_RUNS:
        return QObject::tr("Update Started");
    case UPDATE_COMPLETE:
        return QObject::tr("Update Complete");
    default:
        return {};
    }
}

cCoilDeviceStatusBackend Describe(int Slot, const sCoilDeviceStatus &Status, bool IsBehindGable)
{
    const sSoundbayProduct &Product = ProductOf(Status.mProductType);
    cCoilDeviceStatusBackend Device;
    Device.mSlot = Slot;
    Device.mProductType = QObject::tr(Product.mText);
    if (Product.mFamily == sSoundbayProduct::COIL && Status.mProductType != GABLE_ALPHA)
        Device.mDeviceType = PlaceText(Slot, IsBehindGable);
    Device.mUpdateState = UpdateText(Status.mUpdateState);
    if (Product.Is(sSoundbayProduct::THRU_SWITCH))
        Device.mThruMode = Status.mThruMode ? QObject::tr("Mode: Cascade") : QObject::tr("Mode: Redundant");
    // A DRIFT product shows no lock, and IsGood then leaves its lock out of account.
    Device.mShowAudioSyncLocked = Product.mFamily != sSoundbayProduct::DRIFT;
    Device.mAudioSyncLocked = Status.mLocked;
    // While it takes its firmware, it isn't asked.
    Device.mShowPSUStatus = Product.Is(sSoundbayProduct::MODULAR) && Status.mUpdateState != UPDATE_RUNS;
    Device.mPSU1Good = Status.mPSU1Good;
    Device.mPSU2Good = Status.mPSU2Good;
    if (Product.Is(sSoundbayProduct::MODULAR)) {
        for (const UBYTE Card : Status.mIOCards)
            Device.mIOCardDescriptions += QObject::tr(ExpanderCardOf(Card).mText);
    }
    return Device;
}

} // namespace

cCoilStatusBackend::cCoilStatusBackend(const std::string &Name, const cPageContext &Context, const sPort &Port)
    : mPatchBay(Context.mChannelMapper), mPort(Port), mMirror(Name, Context.Path(Port.mLink), OF_UNIT.mParameters)
{
    // Missing sockets depend on the patch as well as on the devices.
    connect(&mPatchBay, &cChannelMapperManager::combinedChanged, this, &cCoilStatusBackend::statusChanged);
    for (int Slot = 0; Slot < SLOTS; ++Slot) {
        const auto Receive = [this, Slot](const sCoilDeviceStatus &Status) {
            // An unknown product only leaves a trace; its status is stored like any other.
            if (Status.mPresent && Status.mProductType > NO_PRODUCT)
                ERR_TRACE("Unhandled eSoundbayProductType %d", Status.mProductType);
            const sCoilDeviceStatus Before = std::exchange(mDevices.mSlots[std::size_t(Slot)], Status);
            // Silent while a slot stays empty, even if its other fields change.
            if (Before != Status && (Before.mPresent || Status.mPresent))
                emit statusChanged();
        };
        mMirror.Follow(DEVICE_STATUS[Slot], Receive, cUnitMirror::eFromUnit);
    }
}

std::vector<cCoilDeviceStatusBackend> cCoilStatusBackend::Devices() const
{
    const sCoilDeviceStatus &Hub = mDevices.mSlots[PRIMARY_HUB];
    std::vector<cCoilDeviceStatusBackend> Devices;
    for (int Place = 0; Place < SLOTS; ++Place) {
        // Starts at the hubs and wraps round to the strands. If PRIMARY_HUB were 8 and SLOTS 10,
        // the order would be 8, 9, 0 to 7.
        const int Slot = (PRIMARY_HUB + Place) % SLOTS;
        const sCoilDeviceStatus &Status = mDevices.mSlots[std::size_t(Slot)];
        if (Status.mPresent && !ProductOf(Status.mProductType).Is(sSoundbayProduct::DUAL_MASTER))
            Devices.push_back(Describe(Slot, Status, Hub.mPresent && Hub.mProductType == GABLE_ALPHA));
    }
    return Devices;
}

QVariantList cCoilStatusBackend::deviceBackends() const
{
    QVariantList List;
    for (const cCoilDeviceStatusBackend &Device : Devices())
        List += QVariant::fromValue(Device);
    return List;
}

// Looks at the slots themselves, not at Devices, which leaves out a DUAL_MASTER.
bool cCoilStatusBackend::hasConnections() const
{
    return std::ranges::any_of(mDevices.mSlots, &sCoilDeviceStatus::mPresent);
}

// With no devices and no patched sockets this is true: there is nothing that could be wrong.
bool cCoilStatusBackend::connectionsStatusGood() const
{
    return missingSockets().isEmpty() && std::ranges::all_of(Devices(), &cCoilDeviceStatusBackend::IsGood);
}

QString cCoilStatusBackend::MissingSockets(const cChannelMapperManager &PatchBay, const sPort &Port,
                                           const cChannelLink &Link)
{
    constexpr int FEW = 3;
    QStringList Missing;
    for (const auto Type : cChannelMapperBase::TABLES) {
        for (int Point = 0; Point < PatchBay.ShownPoints(Type); ++Point) {
            const sAudioSource Source = PatchBay.SourceOf({Type, Point});
            // An input is looked up by the number of its source, an output by the point it is
            // patched at. One point can add both, when a socket of this port feeds another one of
            // it. An output whose source is not there isn't missed.
            if (Source.mSourceType == Port.mInputs && !Link.IsInputConnected(Source.mSourceNumber))
                Missing.append(SourceString(Source, false));
            if (Type == Port.mOutputs && PatchBay.IsThere(Source) && !Link.IsOutputConnected(Point))
                Missing.append(LabelForPatch(Type, Point));
        }
    }
    // One source may feed several inputs.
    Missing.removeDuplicates();
    // Counted after the duplicates have gone. Five missing sockets give three names "and 2 more";
    // with three or fewer, More is not above 0 and the names stand alone.
    const int More = Missing.size() - FEW;
    const QString Texts = Missing.mid(0, FEW).join(", ");
    return More > 0 ? tr("%1 and %2 more").arg(Texts).arg(More) : Texts;
}
