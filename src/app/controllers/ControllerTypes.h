#pragma once

#include "model/protocol/FrontPanel.h"
#include "model/protocol/WallControllers.h"

#include <QObject>

namespace nSystemManagerControllers {
Q_NAMESPACE

enum eControllerType {
    REMO_6_TYPE,
    REMO_8_TYPE,
    REMO_1_TYPE,
    REMO_GPIO_TYPE,
    INTERNAL_GPIO_TYPE,
    LEVEL_SENSING_TYPE,
    FRONT_PANEL_TYPE,
    CONTROL_TYPE_INVALID
};
Q_ENUM_NS(eControllerType)

} // namespace nSystemManagerControllers

/// A kind of surface, as a unit of some type has it. Pages name a control by its index along a row and the row's
/// position; the unit numbers those of a layer through.
struct sControllerModel {
    using eType = nSystemManagerControllers::eControllerType;

    /// No model for a number that is no type.
    static std::optional<sControllerModel> Of(int Type, nZemUnitType::eZemUnitType UnitType);

    /// A device in the network, as opposed to the unit's own controls.
    bool IsExternal() const { return mType <= eType::REMO_GPIO_TYPE; }
    bool HasScreens() const { return mType <= eType::REMO_1_TYPE; }
    /// A GPIO box: its keys are contacts, and its LEDs outputs in a row of their own.
    bool IsGPIO() const { return mType == eType::REMO_GPIO_TYPE || mType == eType::INTERNAL_GPIO_TYPE; }
    /// The unit's object for a slot.
    std::string ObjectName(int Slot) const;

    /// The unit's number of a key and of a rotary; -1 for a control that the model lacks.
    int TrueSwitchIndex(int Index, int Position) const;
    int TrueCCIndex(int Index, int Position) const;

    eType mType = eType::CONTROL_TYPE_INVALID;
    sWallControllerManager mManager = {};
    int mSlots = 0;
    int mStrips = 0;
    /// How many keys one layer has.
    int mKeys = mManager.mKeys.mKeys;
};
