#pragma once

#include <cstdarg>
#include <string>

/// Numbers, dates and the system's reasons are the same on every computer, whatever its language: on the wire, in files
/// and on screens. Each program that has a QCoreApplication gets that with it, for Qt's ways to turn them into text and
/// back and for the C library's.

/// A text as printf would write it.
std::string FormatText(const char *Format, ...) __attribute__((format(printf, 1, 2)));
std::string FormatArguments(const char *Format, va_list Arguments) __attribute__((format(printf, 1, 0)));

/// The text in UTF-8, whole or in part Latin-1 before, as the names of units and channels are.
std::string AsUTF8(const std::string &Text);
