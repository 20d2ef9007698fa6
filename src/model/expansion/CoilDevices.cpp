#include "CoilDevices.h"

#include <optional>

namespace {

struct sSocket {
    bool mIsModular;
    sExpanderCard mCard;
};

std::optional<sSocket> Find(const sCoilDevices &Devices, int Number, auto Holds, auto CardOf)
{
    for (const sCoilDeviceStatus &Device : Devices.mSlots) {
        const sSoundbayProduct &Product = ProductOf(Device.mProductType);
        if (Device.mPresent && Product.HasLocalIO() && Holds(Device, Number))
            return sSocket{Product.Is(sSoundbayProduct::MODULAR),
                           ExpanderCardOf(Device.mIOCards[CardOf(Device, Number)])};
    }
    return {};
}

} // namespace

bool sCoilDevices::IsInputConnected(int Input) const
{
    const auto Socket = Find(*this, Input, HoldsInput, CardOfInput);
    return Socket && (!Socket->mIsModular || Socket->mCard.InputType() != SOCKET_PLAIN);
}

bool sCoilDevices::IsOutputConnected(int Output) const
{
    const auto Socket = Find(*this, Output, HoldsOutput, CardOfOutput);
    return Socket && (!Socket->mIsModular || Socket->mCard.mKind == sExpanderCard::LINE_OUT ||
                      Socket->mCard.mKind == sExpanderCard::DIGITAL_OUT);
}

eInputSocketType sCoilDevices::InputType(int Input) const
{
    const auto Socket = Find(*this, Input, HoldsInput, CardOfInput);
    return Socket ? std::min(Socket->mCard.InputType(), SOCKET_PREAMP) : SOCKET_PLAIN;
}

bool sCoilDevices::IsDigitalOutput(int Output) const
{
    const auto Socket = Find(*this, Output, HoldsOutput, CardOfOutput);
    return Socket && Socket->mCard.mKind == sExpanderCard::DIGITAL_OUT;
}
