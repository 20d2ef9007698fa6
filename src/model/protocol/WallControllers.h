#pragma once

#include "SoftControls.h"

/// The unit's managers of the slots of one model of wall controller.
struct sWallControllerManager {
    sBlock mOfSlot;
    sSoftControlParameters mKeys;
    /// By [layer][rotary or fader]: a cIPCtlrContinuousControllerSetting.
    sGrid<sRecordParameter> mContinuousSettings = {};
};

namespace nWallControllers {

inline constexpr sWallControllerManager REMO_6{
    {"Remo6 Manager ", 507},
    {.mKeys = 19, .mLayers = 6, .mKeyStates = 4103, .mLEDStates = 4122, .mSettings = {4189, 4303, 4417}},
    {{4531}, 6, 12}};
inline constexpr sWallControllerManager REMO_8{
    {"Remo8 Manager ", 539},
    {.mKeys = 23, .mLayers = 6, .mKeyStates = 4103, .mLEDStates = 4126, .mSettings = {4173, 4311, 4449}},
    {{4587}, 6, 8}};
inline constexpr sWallControllerManager REMO_1{{"Remo1 Manager ", 17}, {}, {{4111}, 1, 2}};
inline constexpr sWallControllerManager REMO_GPIO{
    {"RemoGPIO Manager ", 42}, {.mKeys = 8, .mKeyStates = 4098, .mLEDStates = 4106, .mSettings = {4114, 4122, 4130}}};

/// Of the controller in the slot.
inline constexpr sTextParameter NAME{0x1000, 16};
/// sNetwork.
inline constexpr sRecordParameter NETWORK{0x1001};
/// Of the models with screens.
inline constexpr sFlagParameter AUTO_DIM{0x1006};

struct sNetwork {
    bool mDHCP = false;
    ULONG mIPAddress = 0;
    ULONG mSubnet = 0;
    ULONG mGateway = 0;
    bool mHTTP = false;

    bool operator==(const sNetwork &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mDHCP, Record.mIPAddress, Record.mSubnet, Record.mGateway, Record.mHTTP);
    }
};

} // namespace nWallControllers
