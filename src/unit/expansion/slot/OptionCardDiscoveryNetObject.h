/*
 * Answers requests for the card id with the byte given at construction, which is fixed for the
 * object's life; attempts to set it are traced and dropped.
 */
#pragma once

#include "model/protocol/OptionCards.h"
#include "zunet/objects/NetObject.h"

/// Tells pages the id that the slot has read.
class cOptionCardDiscoveryNetObject : public cNetObject {
public:
    explicit cOptionCardDiscoveryNetObject(UBYTE CardId)
        : cNetObject(nOptionCard::OBJECT.mName, nOptionCard::OBJECT.mParameters), mCardId(CardId)
    {
    }
    ~cOptionCardDiscoveryNetObject() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == nOptionCard::ID.mId)
            ERR_TRACE("Option Card ID cannot be set");
        else
            cNetObject::EntrypointMessage(Message);
    }

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD) override
    {
        // The source method is ignored, so a request for any parameter gets the id.
        SendValues(ConnectionId, Handle, DestinationMethod, mCardId);
    }

private:
    const UBYTE mCardId;
};
