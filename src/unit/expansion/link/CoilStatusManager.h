/*
 * Mirrors the device status of each slot of the unit's own link, so that other code can read it
 * without asking the link. The constructor asks the system builder to connect each published slot
 * to a parameter here, and the messages that then arrive are unpacked into mDevices. Devices()
 * refers to that live copy, which later messages change.
 */
#pragma once

#include "model/expansion/CoilDevices.h"
#include "unit/objects/SettingForm.h"
#include "zunet/objects/SystemBuilder.h"

/// The unit's own copy of what its Tether port has published.
class cCoilStatusManager : public cNetObject {
public:
    cCoilStatusManager() : cNetObject(nCoilLink::STATUS_MANAGER.mName, nCoilLink::STATUS_MANAGER.mParameters)
    {
        for (int Slot = 0; Slot < nCoilLink::SLOTS; ++Slot) {
            gSystemBuilder->AddLinkCommandToList({.mSourceParam = nCoilLink::DEVICE_STATUS[Slot].mId,
                                                  .mDestParam = STATUS[Slot].mId,
                                                  .mSourcePath = nCoilLink::OF_UNIT.mName,
                                                  .mDestinationPath = GetName(),
                                                  .mSync = true});
        }
    }
    ~cCoilStatusManager() override { Unregister(); }

    const sCoilDevices &Devices() const { return mDevices; }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (const auto Slot = STATUS.IndexOf(Message.mMethod))
            UnpackRecord(*this, Message, mDevices.mSlots[std::size_t(*Slot)]);
        else
            cNetObject::EntrypointMessage(Message);
    }

private:
    // Used both to make the connections and to find the slot of a message, so a slot keeps its
    // index on either side.
    static constexpr sIndexed<sRecordParameter> STATUS{{PARAMETER_BASE}, nCoilLink::SLOTS};

    sCoilDevices mDevices;
};
