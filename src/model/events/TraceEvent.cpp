#include "TraceEvent.h"

#include <QtEndian>
#include <QTextStream>

namespace {

constexpr char DATE_FORMAT[] = "ddd MMM d yyyy hh:mm:ss.zzz";
constexpr char SEPARATOR[] = " :: ";

/// What an event in a message begins with; its text and a NUL follow.
struct sEventHeader {
    qint64_le mJulianDay;
    ULONG mMilliseconds = 0;
    EventLogger::eEventLogLevel mLevel = EventLogger::eHistory;
    SLONG mValue = 0;
    SLONG mSequenceNumber = 0;
    UWORD mTextLength = 0;

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields)
    {
        Fields.Bytes(&Record.mJulianDay, sizeof Record.mJulianDay);
        Fields.Field(Record.mMilliseconds);
        Fields.template FieldAs<UBYTE>(Record.mLevel);
        Fields.Field(Record.mValue);
        Fields.Field(Record.mSequenceNumber);
        Fields.Field(Record.mTextLength);
    }
};

QString EscapeEventlogCharacters(QString Text)
{
    // The line feed first: the blank in its place may make a separator.
    return Text.replace('\n', ' ').replace("&", "&amp;").replace(SEPARATOR, "&delim;");
}

QString UnescapeEventlogCharacters(QString Text)
{
    return Text.replace("&delim;", SEPARATOR).replace("&amp;", "&");
}

} // namespace

UWORD sTraceEvent::PackZuNetMessageLength() const
{
    return UWORD(FieldsSize(sEventHeader()) + mText.size() + 1);
}

UWORD sTraceEvent::PackZuNetMessage(cZuNetMessage &Message, UWORD Offset) const
{
    sEventHeader Header;
    Header.mJulianDay = mDateTime.date().toJulianDay();
    Header.mMilliseconds = ULONG(mDateTime.time().msecsSinceStartOfDay());
    Header.mLevel = mLevel;
    Header.mValue = mValue;
    Header.mSequenceNumber = mSequenceNumber;
    Header.mTextLength = UWORD(mText.size());
    cFieldWriter Writer(Message.mData.get(), Message.mLength, Offset);
    sEventHeader::Fields(Header, Writer);
    Writer.Bytes(mText.c_str(), mText.size() + 1);
    return UWORD(Writer.Offset());
}

UWORD sTraceEvent::UnpackZuNetMessage(const cZuNetMessage &Message, UWORD Offset)
{
    sEventHeader Header;
    std::string Text;
    cFieldReader Reader(Message.mData.get(), Message.mLength, Offset);
    sEventHeader::Fields(Header, Reader);
    Reader.Text(Text, Header.mTextLength);
    Reader.Skip(1);
    if (!Reader.Complete()) {
        mText.clear();
        return Message.mLength;
    }
    mDateTime =
        QDateTime(QDate::fromJulianDay(Header.mJulianDay), QTime::fromMSecsSinceStartOfDay(int(Header.mMilliseconds)));
    mText = CutText(Text, MAX_TEXT_LENGTH);
    mLevel = Header.mLevel;
    mValue = Header.mValue;
    mSequenceNumber = Header.mSequenceNumber;
    return UWORD(Reader.Offset());
}

QTextStream &operator<<(QTextStream &Stream, const sTraceEvent &Event)
{
    return Stream << Event.mDateTime.toString(DATE_FORMAT) << SEPARATOR
                  << EscapeEventlogCharacters(QString::fromStdString(Event.mText)) << SEPARATOR << int(Event.mLevel)
                  << SEPARATOR << Event.mValue << '\n';
}

QTextStream &operator>>(QTextStream &Stream, sTraceEvent &Event)
{
    const QStringList Parts = Stream.readLine().split(SEPARATOR);
    if (Parts.size() < 2 || Parts.size() > 4) {
        Event.mText.clear();
        return Stream;
    }
    Event.mDateTime = QDateTime::fromString(Parts[0], DATE_FORMAT);
    Event.mText = CutText(UnescapeEventlogCharacters(Parts[1]).toStdString(), sTraceEvent::MAX_TEXT_LENGTH);
    Event.mLevel = EventLogger::eEventLogLevel(Parts.value(2).toInt());
    Event.mValue = Parts.size() > 3 ? Parts[3].toInt() : -1;
    return Stream;
}
