#pragma once

#include <span>
#include <string>

/// A text and its NUL, as a value of a message.
inline std::span<const char> WithEnd(const std::string &Text)
{
    return {Text.c_str(), Text.size() + 1};
}
