#pragma once

#include <QList>
#include <QString>

/// Messages that users type for MIDI and for hosts in the network: bytes as numbers of a base, 16 or 10, between spaces
/// and commas, or as plain characters.
namespace nMessageTexts {

/// Most bytes of a message.
inline constexpr int SOFT_CONTROL_LENGTH = 50;
inline constexpr int PRESET_LENGTH = 1000;

/// ErrorPosition gets the place of the last number that is no byte, if there is one.
QList<int> FromNumbers(const QString &Text, int Base, int *ErrorPosition = nullptr);
QString ToNumbers(const QList<int> &Bytes, int Base);
/// -1 for a good text, -MostBytes for one with too many, else the error position.
int VerifyNumbers(const QString &Text, int Base, int MostBytes);

/// A character that has no byte becomes "?".
QList<int> FromCharacters(const QString &Text);
QString ToCharacters(const QList<int> &Bytes);

} // namespace nMessageTexts
