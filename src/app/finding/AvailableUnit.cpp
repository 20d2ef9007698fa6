/*
 * Describes a unit found on the network: its type, revision and version are read out of the
 * details text that it sends, and the version is compared with the program's own.
 */
#include "AvailableUnit.h"

#include "base/UnitTypeNames.h"
#include "base/Version.h"

#include <algorithm>

using namespace nZemUnitType;

namespace {

/// The value of a text field; empty when there is none.
QString TextField(const QString &Details, const char *Name)
{
    const QString Start = QString("\"%1\":\"").arg(Name);
    const int Position = Details.indexOf(Start);
    if (Position <= 0)
        return {};
    const int Value = Position + Start.size();
    const int End = Details.indexOf('"', Value);
    return End < 0 ? QString() : Details.mid(Value, End - Value);
}

/// Units that don't say are of the first type.
eZemUnitType UnitTypeOf(const QString &TypeName)
{
    // The position in UNIT_TYPE_NAMES becomes the enum value, so both must keep the same order.
    const auto Type = std::ranges::find(UNIT_TYPE_NAMES, TypeName);
    return Type == std::end(UNIT_TYPE_NAMES) ? ZEM_64_VARROW : eZemUnitType(Type - UNIT_TYPE_NAMES);
}

} // namespace

cAvailableUnit::cAvailableUnit(const QString &UnitName, const QString &Details, const QString &Address,
                               bool IsNameAmbiguous)
    : mUnitName(UnitName), mAddress(Address), mIsNameAmbiguous(IsNameAmbiguous), mRevision(TextField(Details, "REV")),
      mUnitType(UnitTypeOf(TextField(Details, "T")))
{
    // Units write each digit at the same place.
    std::array<uchar, 3> Version = {'0', '0', 'X'};
    // The last digit is at index 15, hence the 16 characters. Digits 2, 1 and 5 give "2.15"; a
    // shorter text leaves "0.0X".
    if (Details.size() >= 16)
        Version = {uchar(Details[7].toLatin1()), uchar(Details[11].toLatin1()), uchar(Details[15].toLatin1())};
    mVersion = QString(QChar(Version[0])) + '.' + QChar(Version[1]) + QChar(Version[2]);
    mRequiresUpdate = Version != VERSION_DIGITS;
    // X sorts above the digits, so with 2.15 here a unit with 2.1X would count as later; the
    // second test rules that out. 2.16 does count as later.
    mIsLaterVersionThanMe =
        Version > VERSION_DIGITS && Version != std::array<uchar, 3>{VERSION_DIGITS[0], VERSION_DIGITS[1], 'X'};
}

QString cAvailableUnit::unitTypeString() const
{
    return UNIT_MODEL_NAMES[mUnitType];
}

QString cAvailableUnit::unitNameAndVersion() const
{
    // One arg() call with all the texts fills the places in a single pass, so a "%2" within a
    // unit's name stays as it is.
    return QString("%1 (%2  V%3%4)").arg(mUnitName, unitTypeString(), mVersion, mRevision);
}
