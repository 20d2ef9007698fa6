/*
 * Turns typed messages into lists of bytes and back, either as numbers of a base or as Latin-1
 * characters. Checking a text runs the same parser as reading it, so both agree on what a number
 * is.
 */
#include "MessageTexts.h"

#include <QStringList>

#include <algorithm>

QList<int> nMessageTexts::FromNumbers(const QString &Text, int Base, int *ErrorPosition)
{
    const auto IsSeparator = [](QChar Character) { return Character.isSpace() || Character == ','; };

    QList<int> Bytes;
    for (int Start = 0; Start < Text.size(); ++Start) {
        int End = Start;
        while (End < Text.size() && !IsSeparator(Text[End]))
            ++End;
        if (End > Start) {
            bool IsNumber = false;
            const int Byte = Text.midRef(Start, End - Start).toInt(&IsNumber, Base);
            // The place is just behind the bad number, but at most the text's last character: "12
            // 300 5" in base 10 gives 6. A later bad number overwrites an earlier one. Bad values
            // still enter the list, a text that is no number as 0.
            if (ErrorPosition && (!IsNumber || Byte < 0 || Byte > 255))
                *ErrorPosition = std::min(End, Text.size() - 1);
            Bytes.append(Byte);
        }
        // End is at a separator or the text's end, and the loop's increment steps over it.
        Start = End;
    }
    return Bytes;
}

QString nMessageTexts::ToNumbers(const QList<int> &Bytes, int Base)
{
    QStringList Numbers;
    for (const int Byte : Bytes)
        Numbers.append(QString("%1").arg(Byte, 2, Base, QChar('0')).toUpper());
    return Numbers.join(',');
}

int nMessageTexts::VerifyNumbers(const QString &Text, int Base, int MostBytes)
{
    int ErrorPosition = -1;
    const int Size = FromNumbers(Text, Base, &ErrorPosition).size();
    // A bad number takes precedence over too many bytes.
    return ErrorPosition < 0 && Size > MostBytes ? -MostBytes : ErrorPosition;
}

QList<int> nMessageTexts::FromCharacters(const QString &Text)
{
    QList<int> Bytes;
    for (const char Byte : Text.toLatin1())
        Bytes.append(uchar(Byte));
    // A char may be signed: without the cast, 233 could come out as -23.
    return Bytes;
}

QString nMessageTexts::ToCharacters(const QList<int> &Bytes)
{
    QString Text;
    for (const int Byte : Bytes)
        Text.append(QChar(uchar(Byte)));
    return Text;
}
