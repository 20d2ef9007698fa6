#include "ControllerTypes.h"

using namespace nSystemManagerControllers;

namespace {

constexpr int LAYER_KEYS = 6;

constexpr sWallControllerManager OfUnit(const sObject &Object, const sSoftControlParameters &Keys)
{
    return {{Object.mName, Object.mParameters}, Keys};
}

} // namespace

std::optional<sControllerModel> sControllerModel::Of(int Type, nZemUnitType::eZemUnitType UnitType)
{
    const int Share = UnitType == nZemUnitType::ZEM_16_MOBBET ? 8 : UnitType == nZemUnitType::ZEM_32_TINDLE ? 2 : 1;
    const int PanelKeys = nFrontPanel::NumberOfKeys(UnitType);
    const sControllerModel Models[] = {
        {REMO_6_TYPE, nWallControllers::REMO_6, 16 / Share, 6},
        {REMO_8_TYPE, nWallControllers::REMO_8, 16 / Share, 8},
        {REMO_1_TYPE, nWallControllers::REMO_1, 64 / Share, 1},
        {REMO_GPIO_TYPE, nWallControllers::REMO_GPIO, 8, 8},
        {INTERNAL_GPIO_TYPE, OfUnit(nGPIO::OBJECT, nGPIO::KEYS), 1, nGPIO::KEYS.mKeys},
        {LEVEL_SENSING_TYPE, OfUnit(nLevelSensing::OBJECT, nLevelSensing::KEYS), 1, nLevelSensing::KEYS.mKeys},
        {FRONT_PANEL_TYPE, OfUnit(nFrontPanel::OBJECT, nFrontPanel::KEYS), 1, PanelKeys, PanelKeys},
    };
    if (Type < 0 || Type >= CONTROL_TYPE_INVALID)
        return {};
    return Models[Type];
}

std::string sControllerModel::ObjectName(int Slot) const
{
    return IsExternal() ? mManager.mOfSlot.Name(Slot) : mManager.mOfSlot.mPrefix;
}

int sControllerModel::TrueSwitchIndex(int Index, int Position) const
{
    // Upper keys, lower keys, layer keys, the view key.
    const int FirstOfRow[] = {0, mStrips, 2 * mStrips, 2 * mStrips + LAYER_KEYS};
    if (Index < 0 || Position < 0)
        return -1;
    const int Key = Index + (HasScreens() ? FirstOfRow[std::min(Position, 3)] : 0);
    return Key < mKeys ? Key : -1;
}

int sControllerModel::TrueCCIndex(int Index, int Position) const
{
    const int Control = Index + (Position == 0 && mType != REMO_8_TYPE ? mStrips : 0);
    return Index >= 0 && Position >= 0 && Control < mManager.mContinuousSettings.mColumns ? Control : -1;
}
