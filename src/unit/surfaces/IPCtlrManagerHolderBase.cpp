/*
 * Owns the slots for wall controllers and stands between them and the rest of the unit. A
 * message's parameter id is looked up in the models' tables to find the slot that it concerns, and
 * a new target goes to that slot before other objects hear of it. In the other direction the slots
 * call back through cIPCtlrSlotHolder, to publish their state and name and to ask whether they may
 * connect. The targets are also saved and recalled as one record, whose layout follows
 * SlotsOfStatus.
 */
#include "IPCtlrManagerHolderBase.h"

#include "GPIOUnitManager.h"
#include "IPCtlrManager.h"
#include "TextField.h"

#include "zunet/transport/NetworkConnection.h"

using namespace nWallControllers;

namespace {

constexpr UBYTE STATUS_VERSION = 1;

} // namespace

cIPCtlrManagerHolderBase::cIPCtlrManagerHolderBase(const cSoftControlManager::sUnit &Unit,
                                                   nZemUnitType::eZemUnitType UnitType, bool Inhibited)
    : cUnitObject(HOLDER.mName, HOLDER.mParameters), mUnitType(UnitType), mInhibited(Inhibited),
      mSceneHeaders("IP Controller Scene Header Getter",
                    [this](UWORD Scene) {
                        for (cIPCtlrManager *Manager : mShowingScenes)
                            Manager->NewSceneHeader(Scene);
                    },
                    {})
{
    // This order decides only which slots are created first, since mSlots is indexed by type. The
    // saved record has an order of its own in SlotsOfStatus.
    for (const auto Type : {MANAGER_REMO_6, MANAGER_REMO_8, MANAGER_REMO_1, MANAGER_REMO_GPIO}) {
        for (int Index = 0; Index < MODELS[Type].mTargets.mCount; ++Index) {
            const cIPCtlrManagerBase::sSlot Slot = {*this, Type, Index};
            if (Type == MANAGER_REMO_GPIO) {
                mSlots[Type].push_back(std::make_unique<cGPIOUnitManager>(Slot, Unit));
                continue;
            }
            auto Manager = std::make_unique<cIPCtlrManager>(Slot, Unit, mSceneHeaders);
            // The plain pointer has to be taken before the move below empties Manager. It stays
            // valid because mSlots owns the slot and gives none up while the holder lives.
            if (Type != MANAGER_REMO_1)
                mShowingScenes.push_back(Manager.get());
            mSlots[Type].push_back(std::move(Manager));
        }
    }
}

cIPCtlrManagerBase *cIPCtlrManagerHolderBase::SlotOf(UWORD Parameter, auto sWallControllerManager::*Parameters) const
{
    // The place in MODELS is also the index into mSlots. The slots were counted by mTargets, so a
    // model's mStatuses must not have more entries than its mTargets.
    for (std::size_t Type = 0; Type < std::size(MODELS); ++Type) {
        if (const auto Index = (MODELS[Type].*Parameters).IndexOf(Parameter))
            return mSlots[Type][*Index].get();
    }
    return nullptr;
}

void cIPCtlrManagerHolderBase::EntrypointMessage(cZuNetMessage &Message)
{
    if (cIPCtlrManagerBase *Slot = SlotOf(Message.mMethod, &sWallControllerManager::mTargets)) {
        std::string Target;
        cFieldReader Reader(Message.mData.get(), Message.mLength);
        Reader.TerminatedText(Target, Message.mLength);
        // An incomplete text is dropped here, before the slot or any listener has seen it.
        if (!Reader.Complete())
            return TraceShortMessage(Message);
        Slot->SetTargetHostName(Target);
        InformOtherObjects(Message);
    } else if (Message.mMethod != INHIBIT.mId) {
        cUnitObject::EntrypointMessage(Message);
    } else if (Message.GetValues(mInhibited)) {
        // GetValues has already stored the new mInhibited, so a slot that asks IsInhibited from
        // here gets the new answer.
        for (cIPCtlrManagerBase *Each : SlotsOfStatus())
            Each->InhibitChanged();
        InformOtherObjects(Message);
    }
}

void cIPCtlrManagerHolderBase::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                               UWORD SourceMethod)
{
    // Whatever is neither a target nor a status is answered with the inhibit state, so a further
    // parameter needs its own branch before the last one.
    if (const auto *OfTarget = SlotOf(SourceMethod, &sWallControllerManager::mTargets))
        SendValues(ConnectionId, Handle, DestinationMethod, WithEnd(OfTarget->Target()));
    else if (const auto *OfStatus = SlotOf(SourceMethod, &sWallControllerManager::mStatuses))
        SendValues(ConnectionId, Handle, DestinationMethod, OfStatus->Status());
    else
        SendValues(ConnectionId, Handle, DestinationMethod, mInhibited);
}

void cIPCtlrManagerHolderBase::SendStatusUpdateForManager(const cIPCtlrManagerBase &Manager)
{
    InformEverybody(Manager.Model().mStatuses[Manager.SlotIndex()].mId, Manager.Status());
}

void cIPCtlrManagerHolderBase::UnitNameChanged(const cIPCtlrManagerBase &Manager)
{
    InformEverybody(Manager.Model().mTargets[Manager.SlotIndex()].mId, WithEnd(Manager.Target()));
}

bool cIPCtlrManagerHolderBase::IsTargetShared(const cIPCtlrManagerBase &Manager) const
{
    // Targets are compared as text, and another slot counts only from IP_UPDATING upwards, so one
    // that is still looking for the same controller does not.
    return std::ranges::any_of(SlotsOfStatus(), [&](const cIPCtlrManagerBase *Other) {
        return Other != &Manager && Other->Target() == Manager.Target() && Other->Status().mState >= IP_UPDATING;
    });
}

/// Controllers leave a few to programs and other units, which may have taken more.
bool cIPCtlrManagerHolderBase::HasConnectionLeft() const
{
    // Both limits must hold: the slots' own, which also counts those about to connect, and that of
    // the network as a whole.
    return std::ranges::count_if(SlotsOfStatus(), &cIPCtlrManagerBase::HoldsConnection) < MOST_CONNECTED &&
           cNetworkConnection::Instance()->GetNumberOfConnections() < NUMBER_OF_CONNECTIONS;
}

/// All of them, in the order of the status record.
std::vector<cIPCtlrManagerBase *> cIPCtlrManagerHolderBase::SlotsOfStatus() const
{
    std::vector<cIPCtlrManagerBase *> Slots;
    // Changing this order would hand the saved targets of one model to the slots of another.
    for (const auto Type : {MANAGER_REMO_1, MANAGER_REMO_6, MANAGER_REMO_8, MANAGER_REMO_GPIO}) {
        for (const auto &Slot : mSlots[Type])
            Slots.push_back(Slot.get());
    }
    return Slots;
}

void cIPCtlrManagerHolderBase::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION);
    // An empty target takes the full width too, so the length of the record depends only on the
    // number of slots.
    for (const cIPCtlrManagerBase *Slot : SlotsOfStatus())
        Status.Text(Slot->Target(), NAME_LENGTH + 1);
}

void cIPCtlrManagerHolderBase::SetStatus(const cZuNetMessage &Status, bool)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    Reader.Version(STATUS_VERSION, "Mismatch version numbers");
    if (!Reader.Complete())
        return;
    const auto Slots = SlotsOfStatus();
    // The length is checked for all slots at once, so that a short record changes none of them
    // instead of the first few.
    if (Reader.BytesLeft() < Slots.size() * (NAME_LENGTH + 1))
        return TraceShortMessage(Status);
    for (cIPCtlrManagerBase *Slot : Slots) {
        std::string Target;
        Reader.Text(Target, NAME_LENGTH + 1);
        // The text is read before this test, because the reader must move past the field even when
        // the unit type does not have the slot.
        if (Slot->SlotIndex() >= Slot->Model().SlotsOf(mUnitType))
            continue;
        Slot->SetTargetHostName(Target);
        // A recall does not pass through EntrypointMessage, so listeners are told of the target
        // here.
        UnitNameChanged(*Slot);
    }
}
