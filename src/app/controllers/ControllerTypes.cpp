/*
 * Describes every kind of surface as a given unit type has it, and turns a page's index and row
 * position into the unit's own control number. Of() builds the table and hands out a copy of one
 * row; the other methods work on that copy alone, without asking the unit.
 */
#include "ControllerTypes.h"

using namespace nSystemManagerControllers;
using namespace nWallControllers;

namespace {

constexpr int LAYER_KEYS = 6;

constexpr sWallControllerManager OfUnit(const sObject &Object, const sSoftControlParameters &Keys)
{
    return {{Object.mName, Object.mParameters}, Keys};
}

} // namespace

std::optional<sControllerModel> sControllerModel::Of(int Type, nZemUnitType::eZemUnitType UnitType)
{
    // Where this is 0, the front panel model has no keys and TrueSwitchIndex answers -1 for all of
    // them.
    const int PanelKeys = nFrontPanel::NumberOfKeys(UnitType);
    const sControllerModel Models[] = {
        {REMO_6_TYPE, REMO_6, REMO_6.SlotsOf(UnitType), 6},
        {REMO_8_TYPE, REMO_8, REMO_8.SlotsOf(UnitType), 8},
        {REMO_1_TYPE, REMO_1, REMO_1.SlotsOf(UnitType), 1},
        {REMO_GPIO_TYPE, REMO_GPIO, REMO_GPIO.SlotsOf(UnitType), 8},
        {INTERNAL_GPIO_TYPE, OfUnit(nGPIO::OBJECT, nGPIO::KEYS), 1, nGPIO::KEYS.mKeys},
        {LEVEL_SENSING_TYPE, OfUnit(nLevelSensing::OBJECT, nLevelSensing::KEYS), 1, nLevelSensing::KEYS.mKeys},
        {FRONT_PANEL_TYPE, OfUnit(nFrontPanel::OBJECT, nFrontPanel::KEYS), 1, PanelKeys, PanelKeys},
    };
    // The type is the index into Models, so the rows must keep the order of eControllerType. This
    // checks only their number.
    static_assert(std::size(Models) == CONTROL_TYPE_INVALID);
    if (Type < 0 || Type >= CONTROL_TYPE_INVALID)
        return {};
    return Models[Type];
}

std::string sControllerModel::ObjectName(int Slot) const
{
    // The unit's own controls have a single slot, so their name takes no number.
    return IsExternal() ? mManager.mOfSlot.Name(Slot) : mManager.mOfSlot.mPrefix;
}

int sControllerModel::TrueSwitchIndex(int Index, int Position) const
{
    // Upper keys, lower keys, layer keys, the view key.
    const int FirstOfRow[] = {0, mStrips, 2 * mStrips, 2 * mStrips + LAYER_KEYS};
    if (Index < 0 || Position < 0)
        return -1;
    // With 6 strips the rows start at 0, 6, 12 and 18, so index 2 in position 1 is key 8. Models
    // without screens ignore the position.
    const int Key = Index + (HasScreens() ? FirstOfRow[std::min(Position, 3)] : 0);
    return Key < mKeys ? Key : -1;
}

int sControllerModel::TrueCCIndex(int Index, int Position) const
{
    // With 6 strips, index 2 is control 8 in position 0 and control 2 in the others.
    const int Control = Index + (Position == 0 && mType != REMO_8_TYPE ? mStrips : 0);
    return Index >= 0 && Position >= 0 && Control < mManager.mContinuousSettings.mColumns ? Control : -1;
}
