#pragma once

#include "zunet/objects/NetObject.h"

inline constexpr UWORD VALUE = PARAMETER_BASE;

/// Has one parameter: tells its value to new subscribers and passes changes on.
class cValueObject : public cNetObject {
public:
    explicit cValueObject(const std::string &Name, UBYTE Value = 0) : cNetObject(Name, 1), mValues{Value} { }
    ~cValueObject() override { Unregister(); }

    /// As when a hand moves it.
    void Change(UBYTE Value) { SendToMyself(VALUE, Value); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod != VALUE) {
            cNetObject::EntrypointMessage(Message);
            return;
        }
        mValues.push_back(Message.GetDataBufferUBYTE(0));
        InformOtherObjects(Message);
    }

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD) override
    {
        SendValues(ConnectionId, Handle, DestinationMethod, mValues.back());
    }

    /// All that it has had.
    std::vector<UBYTE> mValues;
};
