/*
 * Keeps the socket type of each I/O port input and tells subscribers when one changes. Types come
 * from a caller, from an expander's status or from a message, and end up in the same array, from
 * which newcomers are answered.
 */
#include "PortBSocketType.h"

#include "model/expansion/ExpanderTypes.h"

using nSocketTypes::TYPE;

void cPortBSocketType::SetInputSocketType(int Channel, eInputSocketType Type)
{
    // A type equal to the stored one is not announced again.
    if (Channel >= TYPE.mCount)
        ERR_TRACE("Out-of-range ChannelNumber = %d", Channel);
    else if (std::exchange(mTypes[Channel], Type) != Type)
        InformEverybody(TYPE[Channel].mId, mTypes[Channel]);
}

void cPortBSocketType::UpdatePortBSocketTypes(const sCoilDeviceStatus &Device)
{
    const sSoundbayProduct &Product = ProductOf(Device.mProductType);
    // Inputs are numbered on from card to card. With a first port of 8 and four inputs per card,
    // the second card begins at 12. An unknown card still takes up its inputs, so those after it
    // keep their numbers.
    int Channel = Device.mFirstInputPort;
    for (const UBYTE Code : std::span(Device.mIOCards).first(std::size_t(Product.mCards))) {
        const sExpanderCard &Card = ExpanderCardOf(Code);
        if (Card.mKind == sExpanderCard::UNKNOWN && Code != sExpanderCard::OF_DUAL_MASTER)
            ERR_TRACE("Unknown Card ID = 0x%X", Code);
        for (int Socket = 0; Socket < Product.InputsPerCard(); ++Socket)
            SetInputSocketType(Channel++, Card.InputType());
    }
}

void cPortBSocketType::EntrypointMessage(cZuNetMessage &Message)
{
    const auto Channel = TYPE.IndexOf(Message.mMethod);
    if (!Channel)
        cNetObject::EntrypointMessage(Message);
    else if (Message.GetValues(mTypes[*Channel]))
        InformOtherObjects(Message);
}

void cPortBSocketType::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (const auto Channel = TYPE.IndexOf(SourceMethod))
        SendValues(ConnectionId, Handle, DestinationMethod, mTypes[*Channel]);
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
