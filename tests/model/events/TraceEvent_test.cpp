/*
 * Checks the two forms in which a trace event leaves the program: the bytes of a network message
 * and a line of a log file. Each form is compared with an exact expected result, then read back
 * into an event that should equal the first. The other cases give the readers input that is too
 * long, cut off or of another shape, and check what the event holds afterwards.
 */
#include "model/events/TraceEvent.h"

#include <gmock/gmock.h>
#include <QTextStream>

using namespace EventLogger;
using testing::ElementsAreArray;

namespace {

sTraceEvent MakeEvent(const std::string &Text)
{
    return {QDateTime(QDate(2000, 1, 1), QTime(12, 34, 56, 789)), Text, eExplicitError, -2, 258};
}

// The old text shows whether reading really replaces it, even when the line is empty.
sTraceEvent FromLine(QString Line)
{
    sTraceEvent Event;
    Event.mText = "before";
    QTextStream Stream(&Line);
    Stream >> Event;
    return Event;
}

} // namespace

TEST(TraceEvent, TravelsInAMessage)
{
    const sTraceEvent Event = MakeEvent("Hi");
    // The fixed fields take 8 + 4 + 1 + 4 + 4 + 2 + 1 = 24 bytes, and the text adds 2.
    EXPECT_EQ(Event.PackZuNetMessageLength(), 26);
    cZuNetMessage Message(30);
    // The filler shows that packing at offset 2 touches neither the 2 bytes before the event nor
    // the 2 after it.
    std::fill_n(Message.mData.get(), 30, 0xEE);
    EXPECT_EQ(Event.PackZuNetMessage(Message, 2), 28);

    // The day is the only field with its least significant byte first.
    const UBYTE Expected[] = {0xEE, 0xEE,                                     //
                              0x59, 0x68, 0x25, 0x00, 0x00, 0x00, 0x00, 0x00, // 1 January 2000
                              0x02, 0xB3, 0x2C, 0x95,                         // 45,296,789 ms
                              0x04,                                           //
                              0xFF, 0xFF, 0xFF, 0xFE,                         //
                              0x00, 0x00, 0x01, 0x02,                         //
                              0x00, 0x02, 'H',  'i',  0x00,                   //
                              0xEE, 0xEE};
    EXPECT_THAT(std::vector(Message.mData.get(), Message.mData.get() + 30), ElementsAreArray(Expected));

    sTraceEvent Read;
    EXPECT_EQ(Read.UnpackZuNetMessage(Message, 2), 28);
    EXPECT_EQ(Read, Event);
}

TEST(TraceEvent, TooLongATextIsCut)
{
    const sTraceEvent Event = MakeEvent(std::string(600, 'x'));
    cZuNetMessage Message(Event.PackZuNetMessageLength());
    Event.PackZuNetMessage(Message, 0);
    sTraceEvent Read;
    // The position returned counts the whole text, 24 + 600, though only 511 characters are kept.
    // Otherwise whatever follows the event would be read from the middle of its text.
    EXPECT_EQ(Read.UnpackZuNetMessage(Message, 0), 624);
    EXPECT_EQ(Read.mText, std::string(511, 'x'));
}

TEST(TraceEvent, NothingFollowsAnEventThatIsNotWhole)
{
    const sTraceEvent Event = MakeEvent("Hi");
    cZuNetMessage Message(Event.PackZuNetMessageLength());
    Event.PackZuNetMessage(Message, 0);
    for (UWORD Length = 0; Length < Event.PackZuNetMessageLength(); ++Length) {
        Message.SetLength(Length);
        sTraceEvent Read = MakeEvent("before");
        // For each length from 0 to 25 the position returned is the end of the message, so a
        // caller finds nothing more to read, and the old text is gone.
        EXPECT_EQ(Read.UnpackZuNetMessage(Message, 0), Length);
        EXPECT_EQ(Read.mText, "");
    }
}

TEST(TraceEvent, IsALineOfText)
{
    QString Line;
    QTextStream Stream(&Line);
    Stream << MakeEvent("a :: b & c\nd");
    EXPECT_EQ(Line, "Sat Jan 1 2000 12:34:56.789 :: a&delim;b &amp; c d :: 4 :: -2\n");

    // The text must not contain the delimiter, so " :: " is replaced, and "&" too, so that a text
    // which already has "&delim;" comes back unchanged. A line feed turns into a blank, which can
    // itself complete a delimiter, as in the last case.
    const std::pair<std::string, std::string> Texts[] = {{"a :: b & c &amp; &delim;", "a :: b & c &amp; &delim;"},
                                                         {"\xC3\xA9", "\xC3\xA9"},
                                                         {"line\nfeed", "line feed"},
                                                         {"a\n:: b", "a :: b"}};
    for (const auto &[Written, Expected] : Texts) {
        Line.clear();
        Stream << MakeEvent(Written);
        sTraceEvent Event = MakeEvent(Expected);
        // The sequence number is not part of the line, so it reads as 0 instead of 258.
        Event.mSequenceNumber = 0;
        EXPECT_EQ(FromLine(Line), Event) << Line.toStdString();
    }
}

TEST(TraceEvent, ComesFromLinesOfOtherShapes)
{
    // Missing or unreadable fields fall back to eHistory and -1, and a bad date doesn't cost the
    // text. A line with five fields is not taken apart at all.
    struct {
        const char *mLine;
        const char *mText;
        eEventLogLevel mLevel;
        int mValue;
    } const Cases[] = {
        {"", "", eHistory, -1},
        {"Sat Jan 1 2000 00:00:00.000 :: a", "a", eHistory, -1},
        {"no date :: a :: 2", "a", eError, -1},
        {"no date :: a :: no level :: 7", "a", eHistory, 7},
        {"no date :: a :: 2 :: 7 :: 8", "", eHistory, -1},
    };
    for (const auto &[Line, Text, Level, Value] : Cases) {
        const sTraceEvent Event = FromLine(Line);
        EXPECT_EQ(Event.mText, Text) << Line;
        EXPECT_EQ(Event.mLevel, Level) << Line;
        EXPECT_EQ(Event.mValue, Value) << Line;
    }
}
