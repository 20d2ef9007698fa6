#pragma once

#include "Object.h"

/// What takes a firmware package from the unit's administrator.
namespace nUpdate {

inline constexpr sObject OBJECT{"Update Uploader", 7};

/// Both without data.
inline constexpr sRecordParameter BEGIN{0x1000};
inline constexpr sRecordParameter CANCEL{0x1001};
inline constexpr sRecordParameter PACKET{0x1002};
/// sVersions: the package is unpacked.
inline constexpr sRecordParameter ACCEPTED{0x1003};
/// sReason.
inline constexpr sRecordParameter REFUSED{0x1004};
/// The digest of the administrator's password.
inline constexpr sRecordParameter AUTHORISE{0x1005};
/// sStatus, only to a new subscriber.
inline constexpr sRecordParameter STATUS{0x1006};

inline constexpr std::size_t MAX_TEXT_LENGTH = 1024;

/// Texts are Latin-1. The controller is the one of the Zem-64's interface board; other units have no version for it.
struct sFirmware {
    std::string mUnit;
    std::string mController;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.TerminatedText(Record.mUnit, MAX_TEXT_LENGTH);
        Fields.TerminatedText(Record.mController, MAX_TEXT_LENGTH);
    }
};

struct sVersions {
    sFirmware mRunning;
    sFirmware mUploaded;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mRunning, Record.mUploaded); }
};

struct sReason {
    std::string mText;

    static void Fields(auto &Record, auto &Fields) { Fields.TerminatedText(Record.mText, MAX_TEXT_LENGTH); }
};

struct sStatus {
    UBYTE mCode = 0;
    bool mRestartRequired = false;
    sFirmware mRunning;
    /// Empty when all is well.
    sReason mProblem = {};

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mCode, Record.mRestartRequired, Record.mRunning, Record.mProblem);
    }
};

} // namespace nUpdate
