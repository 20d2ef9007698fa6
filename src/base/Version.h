#pragma once

#include <array>

/// The version that the system names to people, peers and files. It stands only here.
inline constexpr char VERSION_TEXT[] = "V1.30 - Rev. 75914";
/// Major, minor and third, as characters.
inline constexpr std::array<unsigned char, 3> VERSION_DIGITS = {VERSION_TEXT[1], VERSION_TEXT[3], VERSION_TEXT[4]};
inline constexpr char VERSION_NUMBER[] = {
    'V', char(VERSION_DIGITS[0]), '.', char(VERSION_DIGITS[1]), char(VERSION_DIGITS[2]), '\0'};
