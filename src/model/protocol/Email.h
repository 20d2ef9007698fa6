#pragma once

#include "Object.h"

/// What mails the unit's event log.
namespace nEmail {

inline constexpr sObject OBJECT{"Email Notification Manager", 3};

/// sEmailSettings.
inline constexpr sRecordParameter SETTINGS{0x1000};
/// sTestEmail.
inline constexpr sRecordParameter SEND_TEST{0x1001};
/// sResult.
inline constexpr sRecordParameter RESULT{0x1002};

struct sResult {
    std::string mText;

    static void Fields(auto &Record, auto &Fields) { Fields.TerminatedText(Record.mText, 2048); }
};

} // namespace nEmail
