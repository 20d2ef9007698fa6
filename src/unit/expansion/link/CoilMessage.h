#pragma once

#include "base/Fields.h"

#include <optional>
#include <vector>

enum eCoilCommand : UBYTE {
    COIL_SOFT_RESET = 1,
    COIL_DISCOVERY = 2,
    COIL_ASSIGN_ID = 3,
    COIL_ENTER_UPDATE_MODE = 5,
    COIL_UPDATE_DATA = 6,
    COIL_SET_DEVICE_CONFIG = 7,
    COIL_GET_DEVICE_STATUS = 8,
    COIL_MIC_PRE_SETTINGS = 9,
    COIL_DISCOVERY_REPLY = 12,
    COIL_CONFIRMATION = 14,
    COIL_DEVICE_STATUS = 17,
    COIL_SET_SRC_BYPASS = 20,
    COIL_SET_DIGITAL_OUTPUT_RATE = 21,
    COIL_CONFIGURE_LINE_OUT = 22,
    COIL_DELUXE_MIC_PRE_SETTINGS = 23,
    COIL_STRAND_HUB_STATUS = 26,
    COIL_LCD_DATA = 27,
    COIL_GABLE_STATUS = 29,
    COIL_SET_IO_CARD_TYPE = 38,
    COIL_ENTER_UPDATE_MODE_48K = 39,
};

/// On the link, what is for all devices. A device is addressed by its slot.
inline constexpr UBYTE ALL_COIL_DEVICES = 0xFF;

/// How a message is brought to its device. Every one wants a reply.
struct sCoilMessageKind {
    enum eTrait {
        /// An older one for the same device and subject, which is the first byte of the payload, is not sent any more.
        REPLACES = 1,
        /// The message says what the device is to hold: when it is lost, it is sent again as soon as the device
        /// answers.
        MUST_ARRIVE = 2,
        /// The message is for one device, but all hear it.
        IS_HEARD_BY_ALL = 4,
        /// The message is for a card, and for no other that takes its place.
        IS_FOR_CARD = 8,
    };

    eCoilCommand mCommand;
    int mTimeOutMs;
    int mRetries;
    int mTraits = 0;

    bool Is(eTrait Trait) const { return mTraits & Trait; }
};

namespace nCoilMessage {

inline constexpr int SETTING = sCoilMessageKind::REPLACES | sCoilMessageKind::MUST_ARRIVE;
inline constexpr int CARD_SETTING = SETTING | sCoilMessageKind::IS_FOR_CARD;

inline constexpr sCoilMessageKind SOFT_RESET{COIL_SOFT_RESET, 400, 0};
inline constexpr sCoilMessageKind DISCOVERY{COIL_DISCOVERY, 400, 0};
inline constexpr sCoilMessageKind ASSIGN_ID{COIL_ASSIGN_ID, 400, 2, sCoilMessageKind::IS_HEARD_BY_ALL};
inline constexpr sCoilMessageKind GET_STATUS{COIL_GET_DEVICE_STATUS, 400, 2, sCoilMessageKind::REPLACES};
inline constexpr sCoilMessageKind IO_CARD_TYPE{COIL_SET_IO_CARD_TYPE, 400, 7, SETTING};
inline constexpr sCoilMessageKind CONFIG{COIL_SET_DEVICE_CONFIG, 400, 7, SETTING};
inline constexpr sCoilMessageKind LINE_OUT{COIL_CONFIGURE_LINE_OUT, 200, 7, CARD_SETTING};
inline constexpr sCoilMessageKind MIC_PRE{COIL_MIC_PRE_SETTINGS, 200, 7, CARD_SETTING};
inline constexpr sCoilMessageKind DRIFT_MIC_PRE{COIL_MIC_PRE_SETTINGS, 100, 7,
                                                CARD_SETTING | sCoilMessageKind::IS_HEARD_BY_ALL};
inline constexpr sCoilMessageKind DELUXE_MIC_PRE{COIL_DELUXE_MIC_PRE_SETTINGS, 200, 7, CARD_SETTING};
inline constexpr sCoilMessageKind SRC_BYPASS{COIL_SET_SRC_BYPASS, 400, 7, CARD_SETTING};
inline constexpr sCoilMessageKind OUTPUT_RATE{COIL_SET_DIGITAL_OUTPUT_RATE, 400, 7, CARD_SETTING};
inline constexpr sCoilMessageKind LCD_DATA{COIL_LCD_DATA, 400, 7};
inline constexpr sCoilMessageKind ENTER_UPDATE{COIL_ENTER_UPDATE_MODE, 30000, 7};
inline constexpr sCoilMessageKind ENTER_UPDATE_48K{COIL_ENTER_UPDATE_MODE_48K, 30000, 7};
inline constexpr sCoilMessageKind UPDATE_DATA{COIL_UPDATE_DATA, 800, 7};

} // namespace nCoilMessage

/// A message on its way to a device.
struct sCoilMessage : sCoilMessageKind {
    /// A slot, or all devices.
    UBYTE mDestination;
    std::vector<UBYTE> mPayload = {};
    /// From its first sending until it is answered or given up.
    std::optional<UBYTE> mId = {};
    int mRetriesDone = 0;
    int mExtraTimeMs = 0;
    int mElapsedMs = 0;

    UBYTE Subject() const { return mPayload.empty() ? 0 : mPayload.front(); }
};

/// What a device has sent. Bytes that it has left out are 0.
struct sReceivedCoilMessage {
    UBYTE mLength;
    UBYTE mDestination;
    UBYTE mId;
    UBYTE mCommand;
    UBYTE mPayload[22];

    /// The slot of a device that has been given one.
    UBYTE Sender() const { return mPayload[0]; }
    bool IsStatus() const
    {
        return mCommand == COIL_DEVICE_STATUS || mCommand == COIL_STRAND_HUB_STATUS || mCommand == COIL_GABLE_STATUS;
    }

    template <class tRecord>
    tRecord Payload() const
    {
        tRecord Record = {};
        ReadFields(Record, mPayload, sizeof mPayload);
        return Record;
    }
};
