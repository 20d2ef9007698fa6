/*
 * Checks that texts come out as UTF-8, and that numbers, dates and system errors read the same
 * whatever the language of the computer.
 */
#include "base/FormatText.h"

#include <gmock/gmock.h>
#include <QLocale>

#include <cerrno>
#include <cstring>

namespace {

/// ./test.sh runs this where numbers have commas or Arabic digits, and months and errors other names.
TEST(FormatText, LettersOfLatin1AreReadableAmongOthers)
{
    // Bytes that are valid UTF-8 stay as they are, and others count as Latin-1 one by one: in the
    // last text 0xE9 lacks a complete sequence, so it becomes é and 0x80 becomes U+0080.
    const struct {
        std::string mText;
        std::string mReadable;
    } TEXTS[] = {
        {"J\xE9r\xF4me", "Jérôme"},
        {"J\xE9r\xF4me, Jérôme, Зал 漢 🎉 \xFC", "Jérôme, Jérôme, Зал 漢 🎉 ü"},
        {"\xFF\xE9\x80", "ÿé\xC2\x80"},
    };
    for (const auto &[Text, Readable] : TEXTS)
        EXPECT_EQ(AsUTF8(Text), Readable);
}

TEST(FormatText, NumbersAndDatesAreThoseOfEveryComputer)
{
    const QDateTime Moment({2026, 12, 5}, {4, 5, 6});
    EXPECT_EQ(FormatText("%.1f dB", -5.5), "-5.5 dB");
    EXPECT_EQ(std::stod("-5.5"), -5.5);
    EXPECT_EQ(QString(std::strerror(ENOENT)), "No such file or directory");
    EXPECT_EQ(Moment.toString("dd/MM/yyyy hh:mm"), "05/12/2026 04:05");
    EXPECT_EQ(Moment.toString(), "Sat Dec 5 04:05:06 2026");
    EXPECT_EQ(QLocale().toString(Moment, "dddd d MMMM"), "Saturday 5 December");
    EXPECT_EQ(QLocale().textDirection(), Qt::LeftToRight);
}

} // namespace
