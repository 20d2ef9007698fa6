#include "AvailableUnit.h"

#include "base/UnitTypeNames.h"

#include <algorithm>
#include <array>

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
    const auto Type = std::ranges::find(UNIT_TYPE_NAMES, TypeName);
    return Type == std::end(UNIT_TYPE_NAMES) ? ZEM_64_VARROW : eZemUnitType(Type - UNIT_TYPE_NAMES);
}

} // namespace

cAvailableUnit::cAvailableUnit(const QString &UnitName, const QString &Details)
    : mUnitName(UnitName), mRevision(TextField(Details, "REV")), mUnitType(UnitTypeOf(TextField(Details, "T")))
{
    using tDigits = std::array<uchar, 3>;
    constexpr tDigits MY_VERSION = {'1', '3', '0'};

    // Units write each digit at the same place.
    tDigits Version = {'0', '0', 'X'};
    if (Details.size() >= 16)
        Version = {uchar(Details[7].toLatin1()), uchar(Details[11].toLatin1()), uchar(Details[15].toLatin1())};
    mVersion = QString(QChar(Version[0])) + '.' + QChar(Version[1]) + QChar(Version[2]);
    mRequiresUpdate = Version != MY_VERSION;
    mIsLaterVersionThanMe = Version > MY_VERSION && Version != tDigits{'1', '3', 'X'};
}

QString cAvailableUnit::unitTypeString() const
{
    return UNIT_MODEL_NAMES[mUnitType];
}

QString cAvailableUnit::unitNameAndVersion() const
{
    return QString("%1 (%2  V%3%4)").arg(mUnitName, unitTypeString(), mVersion, mRevision);
}
