#pragma once

#include "SoftControls.h"
#include "Texts.h"

#include "base/ZemUnitType.h"

enum eIPControllerManagerType : UBYTE { MANAGER_REMO_6, MANAGER_REMO_8, MANAGER_REMO_1, MANAGER_REMO_GPIO };

enum eIPConnectionState : UBYTE { IP_NOT_CONNECTED, IP_CONNECTING, IP_UPDATING, IP_CONNECTED };

/// The unit's managers of the slots of one model of wall controller.
struct sWallControllerManager {
    sBlock mOfSlot;
    sSoftControlParameters mKeys;
    /// By [layer][rotary or fader]: a cIPCtlrContinuousControllerSetting.
    sGrid<sRecordParameter> mContinuousSettings = {};

    /// The names of what a manager makes begin with it and the slot's number.
    const char *mLabel = "";
    /// Of the holder, by slot: the name or dotted address of its controller, and an sSlotStatus.
    sIndexed<sTextParameter> mTargets = {};
    sIndexed<sRecordParameter> mStatuses = {};
    /// How many of the slots the smaller units offer.
    int mSlotsOfZem32 = 0;
    int mSlotsOfZem16 = 0;

    /// Control i belongs to screen i, and so does control i + mScreens.
    int mScreens = 0;
    /// By screen: its rotary works the second control.
    sIndexed<sFlagParameter> mShifts = {};
    /// By screen: the second control has a function, so the shift stays when the rotary is let go.
    sIndexed<sFlagParameter> mLatches = {};
    /// One of each for each control.
    sIndexed<sWordParameter> mValues = {};
    sIndexed<sRangeParameter> mRanges = {};

    constexpr int SlotsOf(nZemUnitType::eZemUnitType UnitType) const
    {
        if (UnitType == nZemUnitType::ZEM_32_TINDLE)
            return mSlotsOfZem32;
        return UnitType == nZemUnitType::ZEM_16_MOBBET ? mSlotsOfZem16 : mTargets.mCount;
    }

    std::string Label(int Slot) const { return mLabel + std::to_string(Slot + 1); }
    std::string ScreenName(int Slot, int Screen) const
    {
        return Label(Slot) + sBlock{" LCD Screen Manager "}.Name(Screen);
    }
};

namespace nWallControllers {

inline constexpr int NAME_LENGTH = cTexts::UNIT_NAME.mBytes;
/// Of a unit's twenty connections controllers get no more: whoever sets the unit up must always get in.
inline constexpr int MOST_CONNECTED = 18;

// The values of a rotary or fader are gain words, or positions of the fader law, or so many for each choice.
inline constexpr UBYTE TOP_OF_TAPER = 255;
inline constexpr int STEP_OF_SOURCES = 256;
inline constexpr int STEP_OF_SCENES = 100;

inline constexpr sWallControllerManager REMO_6{
    .mOfSlot = {"Remo6 Manager ", 507},
    .mKeys = {.mKeys = 19, .mLayers = 6, .mKeyStates = 4103, .mLEDStates = 4122, .mSettings = {4189, 4303, 4417}},
    .mContinuousSettings = {{4531}, 6, 12},
    .mLabel = "Remo6 - ",
    .mTargets = {{4096, NAME_LENGTH}, 16},
    .mStatuses = {{4200}, 16},
    .mSlotsOfZem32 = 8,
    .mSlotsOfZem16 = 2,
    .mScreens = 6,
    .mShifts = {{4141}, 6},
    .mLatches = {{4147}, 6},
    .mValues = {{4153}, 12},
    .mRanges = {{4177}, 12}};
inline constexpr sWallControllerManager REMO_8{
    .mOfSlot = {"Remo8 Manager ", 539},
    .mKeys = {.mKeys = 23, .mLayers = 6, .mKeyStates = 4103, .mLEDStates = 4126, .mSettings = {4173, 4311, 4449}},
    .mContinuousSettings = {{4587}, 6, 8},
    .mLabel = "Remo8 - ",
    .mTargets = {{4112, NAME_LENGTH}, 16},
    .mStatuses = {{4216}, 16},
    .mSlotsOfZem32 = 8,
    .mSlotsOfZem16 = 2,
    .mScreens = 8,
    .mValues = {{4149}, 8},
    .mRanges = {{4165}, 8}};
inline constexpr sWallControllerManager REMO_1{.mOfSlot = {"Remo1 Manager ", 17},
                                               .mKeys = {},
                                               .mContinuousSettings = {{4111}, 1, 2},
                                               .mLabel = "Remo1 - ",
                                               .mTargets = {{4128, NAME_LENGTH}, 64},
                                               .mStatuses = {{4232}, 64},
                                               .mSlotsOfZem32 = 32,
                                               .mSlotsOfZem16 = 8,
                                               .mScreens = 1,
                                               .mShifts = {{4103}, 1},
                                               .mLatches = {{4104}, 1},
                                               .mValues = {{4105}, 2},
                                               .mRanges = {{4109}, 2}};
inline constexpr sWallControllerManager REMO_GPIO{
    .mOfSlot = {"RemoGPIO Manager ", 42},
    .mKeys = {.mKeys = 8, .mKeyStates = 4098, .mLEDStates = 4106, .mSettings = {4114, 4122, 4130}},
    .mLabel = "GPIO - ",
    .mTargets = {{4192, NAME_LENGTH}, 8},
    .mStatuses = {{4296}, 8},
    .mSlotsOfZem32 = 8,
    .mSlotsOfZem16 = 8};

/// By eIPControllerManagerType.
inline constexpr sWallControllerManager MODELS[] = {REMO_6, REMO_8, REMO_1, REMO_GPIO};

inline constexpr sObject HOLDER{"IP Controller Holder", 209};
/// Of the holder: it leaves all controllers alone. So it is after every start.
inline constexpr sFlagParameter INHIBIT{4304};

struct sSlotStatus {
    eIPConnectionState mState = IP_NOT_CONNECTED;
    /// The controller is of another model.
    bool mError = false;

    bool operator==(const sSlotStatus &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.template FieldAs<UBYTE>(Record.mState);
        Fields.Field(Record.mError);
    }
};

/// The name of the controller in the slot.
inline constexpr sTextParameter NAME{0x1000, NAME_LENGTH};
/// sNetwork.
inline constexpr sRecordParameter NETWORK{0x1001};
// Of the models with screens:
inline constexpr sFlagParameter BRIGHTNESS_KEY{0x1003};
inline constexpr sListParameter<UWORD> BRIGHTNESS{0x1004, 3};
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
