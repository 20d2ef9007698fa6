#pragma once

#include <string>

/// A text as printf would write it.
std::string FormatText(const char *Format, ...) __attribute__((format(printf, 1, 2)));
