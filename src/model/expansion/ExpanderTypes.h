#pragma once

#include "model/protocol/Expanders.h"
#include "model/protocol/OptionCards.h"

/// What the unit and the pages know of a kind of expander.
struct sSoundbayProduct {
    /// Which messages it speaks. The two families can't share a link.
    enum eFamily { NO_FAMILY, COIL, DRIFT };
    enum eTrait {
        /// Other devices hang on its ports.
        HUB = 1,
        /// The device may stand behind another one.
        CASCADABLE = 2,
        /// No expander, but another unit on the link.
        DUAL_MASTER = 4,
        /// Every input has a preamp.
        PREAMPS = 8,
        /// The device's cards decide what its sockets are.
        MODULAR = 16,
        /// The second port is either a way to the next device or a redundant link.
        THRU_SWITCH = 32,
    };

    const char *mText;
    eFamily mFamily;
    int mCards;
    int mInputs;
    int mOutputs;
    int mTraits = 0;

    bool Is(eTrait Trait) const { return mTraits & Trait; }
    bool HasLocalIO() const { return mCards > 0; }
    int InputsPerCard() const { return HasLocalIO() ? mInputs / mCards : 0; }
    int OutputsPerCard() const { return HasLocalIO() ? mOutputs / mCards : 0; }
};

/// An unknown product has no sockets.
const sSoundbayProduct &ProductOf(eSoundbayProductType Type);

/// A model, as it introduces itself on the link.
struct sSoundbayDevice {
    /// The two families number their models independently.
    UBYTE mDeviceId;
    const char *mName;
    eSoundbayProductType mProductType;
};

/// Null for none.
const sSoundbayDevice *FindSoundbayDevice(UBYTE DeviceId, sSoundbayProduct::eFamily Family);
/// The first model of a product; null for none.
const sSoundbayDevice *GetSoundbayDevice(eSoundbayProductType Type);

/// A card in an expander, by its code.
struct sExpanderCard {
    /// What it is, and so what it must be told.
    enum eKind { UNKNOWN, NO_SETTINGS, MIC_IN, DELUXE_MIC_IN, DIGITAL_IN, LINE_OUT, DIGITAL_OUT };
    /// What a device whose first card it is must be told about its board.
    enum eBoard { ANY_BOARD, BOARD_TYPE_1, BOARD_TYPE_2 };

    static constexpr UBYTE NOT_FITTED = 0;
    static constexpr UBYTE OF_DUAL_MASTER = 0xFD;
    static constexpr UBYTE OF_DRIFT_DEVICE = 0xFE;

    UBYTE mCode;
    const char *mText;
    eKind mKind;
    /// How many of the link's input numbers it takes.
    int mSockets;
    eBoard mBoard;

    eInputSocketType InputType() const;
};

const sExpanderCard &ExpanderCardOf(UBYTE Code);

/// Where a socket of the link is in a device.
bool HoldsInput(const sCoilDeviceStatus &Device, int Input);
bool HoldsOutput(const sCoilDeviceStatus &Device, int Output);
/// Of a socket that the device holds: which of its cards has it. A hub has none, and answers 0.
int CardOfInput(const sCoilDeviceStatus &Device, int Input);
int CardOfOutput(const sCoilDeviceStatus &Device, int Output);
