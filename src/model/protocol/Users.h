#pragma once

#include "Object.h"

/// Who may log in, and what each may do.
namespace nUsers {

inline constexpr int USERS = 32;

inline constexpr sObject OBJECT{"User Profile Manager", USERS};

/// A cUserProfile; the first is the administrator's.
inline constexpr sIndexed<sRecordParameter> PROFILE{{0x1000}, USERS};

} // namespace nUsers
