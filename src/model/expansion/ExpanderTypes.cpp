#include "ExpanderTypes.h"

#include <algorithm>

namespace {

using enum sSoundbayProduct::eFamily;
using enum sSoundbayProduct::eTrait;
using enum sExpanderCard::eKind;
using enum sExpanderCard::eBoard;

/// In the order of eSoundbayProductType.
constexpr sSoundbayProduct PRODUCTS[] = {
    {"StrandAlpha", COIL, 4, 32, 32, MODULAR},
    {"StrandBeta", COIL, 2, 16, 8, PREAMPS | CASCADABLE | THRU_SWITCH},
    {"StrandGamma", COIL, 2, 16, 4, PREAMPS | CASCADABLE | THRU_SWITCH},
    {"Strand Hub", COIL, 0, 128, 128, HUB},
    {"RookAlpha", DRIFT, 3, 24, 12, PREAMPS},
    {"RookBeta", DRIFT, 1, 8, 4, PREAMPS | CASCADABLE},
    {"BastionAlpha", DRIFT, 2, 16, 8, PREAMPS | CASCADABLE},
    {"GableAlpha", COIL, 4, 48, 16, PREAMPS | HUB},
    {"StrandDelta", COIL, 1, 0, 16, CASCADABLE | THRU_SWITCH},
    {"Tether Dual Master", NO_FAMILY, 4, 128, 128, DUAL_MASTER},
    {QT_TRANSLATE_NOOP("QObject", "Unknown"), COIL, 4, 32, 32, DUAL_MASTER},
    {QT_TRANSLATE_NOOP("QObject", "Unknown"), DRIFT, 4, 64, 64, DUAL_MASTER},
    {QT_TRANSLATE_NOOP("QObject", "Unknown"), NO_FAMILY, 0, 0, 0},
};
static_assert(std::size(PRODUCTS) == NO_PRODUCT + 1);

constexpr sSoundbayDevice DEVICES[] = {
    {0, "Strand-Alpha Proto", STRAND_ALPHA},
    {1, "Strand-Alpha", STRAND_ALPHA},
    {2, "Strand-Alpha sch 1.1", STRAND_ALPHA},
    {4, "Strand-Beta", STRAND_BETA},
    {44, "Strand-BetaLE", STRAND_BETA},
    {12, "Strand-Gamma", STRAND_GAMMA},
    {40, "Strand-Delta", STRAND_DELTA},
    {8, "Strand Hub Proto", STRAND_HUB},
    {9, "Strand Hub", STRAND_HUB},
    {0, "Harl-RookAlpha", ROOK_ALPHA},
    {1, "Harl-RookBeta", ROOK_BETA},
    {2, "Harl-BastionAlpha", BASTION_ALPHA},
    {48, "GableAlpha", GABLE_ALPHA},
    {49, "GableAlpha", GABLE_ALPHA},
    {252, "Gable-DualMaster", GABLE_DUAL_MASTER},
    {254, "Strand-DualMaster", STRAND_DUAL_MASTER},
    {253, "Drift-DualMaster", DRIFT_DUAL_MASTER},
};

constexpr sExpanderCard UNKNOWN_CARD = {0xFF, QT_TRANSLATE_NOOP("QObject", "Card not recognised"), UNKNOWN, 0,
                                        BOARD_TYPE_1};

constexpr sExpanderCard CARDS[] = {
    {sExpanderCard::NOT_FITTED, QT_TRANSLATE_NOOP("QObject", "Not Fitted"), NO_SETTINGS, 0, ANY_BOARD},
    {1, "Tile-AI", MIC_IN, 8, ANY_BOARD},
    {2, "Tile-AO", LINE_OUT, 8, ANY_BOARD},
    {3, "Tile-DI", DIGITAL_IN, 8, ANY_BOARD},
    {4, "Tile-DO", DIGITAL_OUT, 8, ANY_BOARD},
    {6, "Crest Line Out", LINE_OUT, 8, ANY_BOARD},
    {7, "Crest Mic Pre", DELUXE_MIC_IN, 8, ANY_BOARD},
    {9, "StrandBeta IO", MIC_IN, 8, BOARD_TYPE_1},
    {10, "StrandGamma IO", MIC_IN, 8, BOARD_TYPE_1},
    {11, "GableAlpha IO", MIC_IN, 12, BOARD_TYPE_1},
    {12, "StrandDelta Out", NO_SETTINGS, 0, BOARD_TYPE_1},
    {13, "StrandBeta IO", MIC_IN, 8, BOARD_TYPE_2},
    {15, "StrandDelta Out", NO_SETTINGS, 0, BOARD_TYPE_2},
    {16, "GableAlpha IO", MIC_IN, 12, BOARD_TYPE_2},
    {17, "StrandGamma IO", MIC_IN, 8, BOARD_TYPE_2},
    {sExpanderCard::OF_DUAL_MASTER, UNKNOWN_CARD.mText, UNKNOWN, 8, BOARD_TYPE_1},
    {sExpanderCard::OF_DRIFT_DEVICE, "Drift IO", MIC_IN, 8, ANY_BOARD},
};

} // namespace

const sSoundbayProduct &ProductOf(eSoundbayProductType Type)
{
    return PRODUCTS[std::min(Type, NO_PRODUCT)];
}

const sSoundbayDevice *FindSoundbayDevice(UBYTE DeviceId, sSoundbayProduct::eFamily Family)
{
    const auto Found = std::ranges::find_if(DEVICES, [&](const sSoundbayDevice &Device) {
        const sSoundbayProduct &Product = ProductOf(Device.mProductType);
        return Device.mDeviceId == DeviceId && Product.mFamily == Family && !Product.Is(DUAL_MASTER);
    });
    return Found == std::end(DEVICES) ? nullptr : Found;
}

const sSoundbayDevice *GetSoundbayDevice(eSoundbayProductType Type)
{
    const auto Found = std::ranges::find(DEVICES, Type, &sSoundbayDevice::mProductType);
    return Found == std::end(DEVICES) ? nullptr : Found;
}

eInputSocketType sExpanderCard::InputType() const
{
    switch (mKind) {
    case MIC_IN:
        return SOCKET_PREAMP;
    case DELUXE_MIC_IN:
        return SOCKET_DELUXE_PREAMP;
    case DIGITAL_IN:
        return SOCKET_DIGITAL;
    default:
        return SOCKET_PLAIN;
    }
}

const sExpanderCard &ExpanderCardOf(UBYTE Code)
{
    const auto Found = std::ranges::find(CARDS, Code, &sExpanderCard::mCode);
    return Found == std::end(CARDS) ? UNKNOWN_CARD : *Found;
}

bool HoldsInput(const sCoilDeviceStatus &Device, int Input)
{
    return Input >= Device.mFirstInputPort && Input < Device.mFirstInputPort + ProductOf(Device.mProductType).mInputs;
}

bool HoldsOutput(const sCoilDeviceStatus &Device, int Output)
{
    return Output >= Device.mFirstOutputPort &&
           Output < Device.mFirstOutputPort + ProductOf(Device.mProductType).mOutputs;
}

int CardOfInput(const sCoilDeviceStatus &Device, int Input)
{
    const int PerCard = ProductOf(Device.mProductType).InputsPerCard();
    return PerCard ? (Input - Device.mFirstInputPort) / PerCard : 0;
}

int CardOfOutput(const sCoilDeviceStatus &Device, int Output)
{
    const int PerCard = ProductOf(Device.mProductType).OutputsPerCard();
    return PerCard ? (Output - Device.mFirstOutputPort) / PerCard : 0;
}
