#pragma once

#include "Object.h"

/// The layouts of custom controllers: a unit keeps them as one XML file, which an editor uploads and of which runners
/// get what is meant for them. The records that the methods carry are in model/layouts/ConfigRecords.h.
namespace CustomController {

inline constexpr sObject MANAGER{"Custom Controller Config Manager", 3};

/// What the manager is asked for. A login belongs to the asker's connection and handle, until the connection ends.
enum eRequest : UWORD {
    /// sRunnerRequest. Answered with an sEnvelope after the other; the asker becomes a runner.
    M_GET_RUNNER_CONFIG = 256,
    /// No data. Answered with an sEnvelope after the other.
    M_GET_FULL_CONFIG = 257,
    /// sEnvelope. Answered with M_UPLOAD_PROGRESS, and at the end or when refused with M_MANAGER_STATUS.
    M_UPLOAD_CONFIG_DATA = 258,
    /// sPathRequest. Answered with M_NAME_PARAM_REPLY, and later with M_NAME_PARAM_UPDATE.
    M_REQUEST_NAME_PARAM = 259,
    /// No data. Answered with a challenge, as base64 text.
    M_AUTHENTICATE = 260,
    /// A request path. No answer.
    M_FORGET_NAME_PARAM = 261,
    /// No data, no answer. The asker hears of new configurations.
    M_ADD_SYNC_CLIENT = 262,
    /// sTwoTexts: the proofs of name and password.
    M_AUTHENTICATE_PART2 = 263,
    /// sTwoTexts: another unit as the configuration names it, and its address. Answered with sToken or sTokenFailure.
    M_GET_RUNNER_LOGIN_TOKEN = 264,
    /// sToken, with the address of the runner that may use it.
    M_SET_RUNNER_LOGIN_TOKEN = 265,
    /// The bytes of a token.
    M_AUTHENTICATE_BY_TOKEN = 266,
    /// An eDeviceType. No answer. The asker becomes a runner.
    M_ADD_RUNNER_TO_INFORM_LIST = 267,
};

/// What the manager sends to its clients.
enum eNotice : UWORD {
    /// An eStatusCodes.
    M_MANAGER_STATUS = 256,
    /// sPathReply.
    M_NAME_PARAM_REPLY = 257,
    /// sPathUpdate.
    M_NAME_PARAM_UPDATE = 258,
    /// No data. For runners and sync clients.
    M_CONFIG_UPDATED = 259,
    /// No data. For a runner to whom the present scene gives other layouts.
    M_SCENE_CHANGED = 260,
    /// The part that was written and the last part, a word each.
    M_UPLOAD_PROGRESS = 261,
};

/// Both come from the scene manager.
inline constexpr sWordParameter LAST_RECALLED_SCENE{0x1000};
inline constexpr sWordParameter SCENE_HEADER_CHANGED{0x1001};
/// Only told.
inline constexpr sFlagParameter CONFIGURATION_PRESENT{0x1002};

enum eDeviceType : UBYTE { DEVICE_DESKTOP, DEVICE_PHONE, DEVICE_TABLET };

enum eStatusCodes : UWORD {
    STATUS_OK,
    STATUS_FILE_ERROR,
    STATUS_SEQUENCE_ERROR,
    STATUS_NOT_AUTHENTICATED,
    STATUS_BUSY,
    STATUS_INVALID_CONFIG,
};

/// Why a runner gets no login token for another unit.
enum eReplyFailureCodes : UWORD {
    FAIL_NOT_AUTHENTICATED,
    FAIL_NO_UNIT_PASSWORD,
    FAIL_UNIT_UNREACHABLE,
    FAIL_CLIENT_TOO_OLD,
    FAIL_UNIT_TOO_OLD,
    FAIL_UNIT_CONNECTION_LOST,
    FAIL_UNIT_LOGIN_FAILED,
    FAIL_NO_CLIENT_ADDRESS,
    FAIL_TOKEN_REJECTED,
};

inline constexpr sObject MANAGER_VERSION{"Custom Controller Manager Version"};
/// No data. Answered with sManagerVersion.
inline constexpr UWORD M_GET_MANAGER_VERSION = 256;

inline constexpr sObject USER_LIST_SERVER{"Custom Controller User List Server", 1};
/// sUserList, told once to each new subscriber.
inline constexpr sRecordParameter USER_LIST{0x1000};

inline constexpr sObject SCENE_NAMES{"Custom Controller Scene Names", 501};
/// Comes from the scene manager.
inline constexpr sWordParameter RENAMED_SCENE{0x1000};
/// Only told.
inline constexpr sIndexed<sTextParameter> SCENE_NAME{{0x1001, 20}, 500};

} // namespace CustomController
