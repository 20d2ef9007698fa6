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

inline constexpr UBYTE ALL_COIL_DEVICES = 0xFF;

/// How a message is brought to its device. Every one wants a reply.
struct sCoilMessageKind {
    /// What it does to an older one for the same device and subject, which is the first byte of the payload.
    enum eOlderOne { KEEPS, ENDS_RETRIES, REPLACES };

    eCoilCommand mCommand;
    int mTimeOutMs;
    int mRetries;
    eOlderOne mOlderOne = KEEPS;
};

namespace nCoilMessage {

inline constexpr sCoilMessageKind SOFT_RESET{COIL_SOFT_RESET, 400, 0};
inline constexpr sCoilMessageKind DISCOVERY{COIL_DISCOVERY, 400, 0};
inline constexpr sCoilMessageKind ASSIGN_ID{COIL_ASSIGN_ID, 400, 2};
inline constexpr sCoilMessageKind GET_STATUS{COIL_GET_DEVICE_STATUS, 400, 2, sCoilMessageKind::REPLACES};
inline constexpr sCoilMessageKind IO_CARD_TYPE{COIL_SET_IO_CARD_TYPE, 400, 7};
inline constexpr sCoilMessageKind CONFIG{COIL_SET_DEVICE_CONFIG, 400, 7, sCoilMessageKind::ENDS_RETRIES};
inline constexpr sCoilMessageKind LINE_OUT{COIL_CONFIGURE_LINE_OUT, 200, 7};
inline constexpr sCoilMessageKind MIC_PRE{COIL_MIC_PRE_SETTINGS, 200, 7, sCoilMessageKind::REPLACES};
inline constexpr sCoilMessageKind DRIFT_MIC_PRE{COIL_MIC_PRE_SETTINGS, 100, 7, sCoilMessageKind::REPLACES};
inline constexpr sCoilMessageKind DELUXE_MIC_PRE{COIL_DELUXE_MIC_PRE_SETTINGS, 200, 7, sCoilMessageKind::REPLACES};
inline constexpr sCoilMessageKind SRC_BYPASS{COIL_SET_SRC_BYPASS, 400, 7, sCoilMessageKind::REPLACES};
inline constexpr sCoilMessageKind OUTPUT_RATE{COIL_SET_DIGITAL_OUTPUT_RATE, 400, 7, sCoilMessageKind::REPLACES};
inline constexpr sCoilMessageKind LCD_DATA{COIL_LCD_DATA, 400, 7};
inline constexpr sCoilMessageKind ENTER_UPDATE{COIL_ENTER_UPDATE_MODE, 30000, 7};
inline constexpr sCoilMessageKind ENTER_UPDATE_48K{COIL_ENTER_UPDATE_MODE_48K, 30000, 7};
inline constexpr sCoilMessageKind UPDATE_DATA{COIL_UPDATE_DATA, 800, 7};

} // namespace nCoilMessage

/// A message on its way to a device. Its time-out and retries begin as those of its kind.
struct sCoilMessage : sCoilMessageKind {
    UBYTE mDestination;
    std::vector<UBYTE> mPayload = {};
    /// From its first sending until it is answered or given up.
    std::optional<UBYTE> mId = {};
    int mRetriesDone = 0;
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

    template <class tRecord>
    tRecord Payload() const
    {
        tRecord Record = {};
        ReadFields(Record, mPayload, sizeof mPayload);
        return Record;
    }
};
