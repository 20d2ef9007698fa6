#pragma once

/// The version that the system names to people, peers and files.
inline constexpr char VERSION_NUMBER[] = "V1.30";
inline constexpr char VERSION_TEXT[] = "V1.30 - Rev. 75914";
