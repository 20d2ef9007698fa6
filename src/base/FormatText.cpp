#include "FormatText.h"

#include <cstdarg>
#include <cstdio>

std::string FormatText(const char *Format, ...)
{
    va_list Arguments;
    va_start(Arguments, Format);
    va_list Again;
    va_copy(Again, Arguments);
    std::string Text(std::size_t(std::vsnprintf(nullptr, 0, Format, Arguments)), '\0');
    va_end(Arguments);
    std::vsnprintf(Text.data(), Text.size() + 1, Format, Again);
    va_end(Again);
    return Text;
}
