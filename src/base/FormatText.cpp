#include "FormatText.h"

#include <private/qlocale_p.h>
#include <QCoreApplication>

#include <clocale>
#include <cstdio>

namespace {

/// What Qt takes for the language of the computer: English, in which the program is written.
class cProgramLocale : public QSystemLocale {
    QVariant query(QueryType, QVariant) const override { return {}; }
    QLocale fallbackUiLocale() const override { return QLocale::c(); }
};

/// Qt's start has just made the computer's language that of the C library, too. Its letters stay: files and keyboards
/// have them.
void SpeakTheProgramsLanguage()
{
    for (const int Category : {LC_NUMERIC, LC_TIME, LC_MESSAGES})
        std::setlocale(Category, "C");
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
    va_list Again;
    va_copy(Again, Arguments);
    std::string Text(std::size_t(std::vsnprintf(nullptr, 0, Format, Arguments)), '\0');
    std::vsnprintf(Text.data(), Text.size() + 1, Format, Again);
    va_end(Again);
    return Text;
}
