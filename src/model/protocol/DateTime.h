#pragma once

#include "Object.h"

/// The unit's local date and time.
namespace nDateTime {

inline constexpr sObject OBJECT{"Date Time Manager"};

/// Not answered.
inline constexpr UWORD M_STORE_DATE_TIME = 0x100;
/// Answered with M_REPLY_OK.
inline constexpr UWORD M_GET_DATE_TIME = 0x101;

} // namespace nDateTime
