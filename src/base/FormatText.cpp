/*
 * Sets neutral formats for numbers, dates and messages in the C library and Qt as the
 * QCoreApplication starts, and builds strings from printf formats and from bytes of mixed
 * encoding.
 */
#include "FormatText.h"

#include "Types.h"

#include <private/qlocale_p.h>
#include <QCoreApplication>

#include <clocale>
#include <cstdio>

namespace {

/// What Qt takes for the language of the computer: English, in which the program is written.
class cProgramLocale : public QSystemLocale {
    // An invalid QVariant means that the system has no answer, so Qt goes by the fallback locale.
    QVariant query(QueryType, QVariant) const override { return {}; }
    QLocale fallbackUiLocale() const override { return QLocale::c(); }
};

/// Qt's start has just made the computer's language that of the C library, too. Its letters stay: files and keyboards
/// have them.
void SpeakTheProgramsLanguage()
{
    for (const int Category : {LC_NUMERIC, LC_TIME, LC_MESSAGES})
        std::setlocale(Category, "C");
    // Constructing a QSystemLocale is what installs it in Qt; being static, it stays installed
    // after this function returns.
    static const cProgramLocale Locale;
}

} // namespace

Q_COREAPP_STARTUP_FUNCTION(SpeakTheProgramsLanguage)

std::string FormatText(const char *Format, ...)
{
    va_list Arguments;
    va_start(Arguments, Format);
    std::string Text = FormatArguments(Format, Arguments);
    va_end(Arguments);
    return Text;
}

std::string FormatArguments(const char *Format, va_list Arguments)
{
    // The measuring pass uses up Arguments, so the writing pass needs a copy made before it.
    va_list Again;
    va_copy(Again, Arguments);
    std::string Text(std::size_t(std::vsnprintf(nullptr, 0, Format, Arguments)), '\0');
    std::vsnprintf(Text.data(), Text.size() + 1, Format, Again);
    va_end(Again);
    return Text;
}

std::string AsUTF8(const std::string &Text)
{
    // Reading past the end gives 0, which is no continuation byte, so a sequence cut off by the
    // end of the text counts as incomplete.
    const auto Byte = [&](std::size_t Place) { return Place < Text.size() ? UBYTE(Text[Place]) : UBYTE(0); };
    std::string Result;
    for (std::size_t Place = 0; Place < Text.size();) {
        const UBYTE First = Byte(Place);
        // Bytes that cannot start a UTF-8 character get length 0, which Found, starting at 1,
        // never equals.
        const std::size_t Length = First < 0x80   ? 1
                                   : First < 0xC2 ? 0
                                   : First < 0xE0 ? 2
                                   : First < 0xF0 ? 3
                                   : First < 0xF5 ? 4
                                                  : 0;
        std::size_t Found = 1;
        while (Found < Length && (Byte(Place + Found) & 0xC0) == 0x80)
            ++Found;
        if (Found == Length) {
            Result.append(Text, Place, Length);
            Place += Length;
        } else {
            // The byte is taken as Latin-1: 0xE9 becomes 0xC3 0xA9. Only this one is consumed, so
            // the bytes after it are examined afresh.
            Result += {char(0xC0 | First >> 6), char(0x80 | (First & 0x3F))};
            ++Place;
        }
    }
    return Result;
}
