/*
 * Keeps unit names in a text file, one to a line. Updating, renaming and removing read the file
 * again, alter that fresh list and write it back whole, so that names stored by other windows
 * meanwhile are kept. Changed tells listeners in this process.
 */
#include "RecentUnits.h"

#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "base/Trace.h"

#include <QFile>

namespace {
constexpr int MAX_RECENT_UNITS = 10;
}

cRecentUnits::cRecentUnits() : mFilePath(cFileLocations::RecentUnitsFilePath())
{
    ReadLastConnectedUnits();
}

void cRecentUnits::ReadLastConnectedUnits()
{
    QFile File(mFilePath);
    // If the file can't be opened, the names in memory stay.
    if (File.open(QIODevice::ReadOnly))
        mNames = QString::fromUtf8(File.readAll()).split('\n', Qt::SkipEmptyParts);
}

QStringList cRecentUnits::NamesWithout(const QString &Name)
{
    ReadLastConnectedUnits();
    QStringList Names = mNames;
    Names.removeAll(Name);
    return Names;
}

void cRecentUnits::UpdateLastConnected(const QString &Name)
{
    // With A to J stored, connecting to K leaves K and A to I; connecting to C moves it to the
    // front.
    Store((QStringList(Name) + NamesWithout(Name)).mid(0, MAX_RECENT_UNITS));
}

void cRecentUnits::Rename(const QString &Name, const QString &NewName)
{
    QStringList Names = NamesWithout(NewName);
    if (Names.removeOne(Name)) {
        Store(QStringList(NewName) + Names);
    } else {
        // Another window may have renamed the unit already.
        emit Changed();
    }
}

void cRecentUnits::Remove(const QString &Name)
{
    Store(NamesWithout(Name));
}

void cRecentUnits::Clear()
{
    Store({});
}

void cRecentUnits::Store(const QStringList &Names)
{
    mNames = Names;
    const QString Lines = mNames.isEmpty() ? QString() : mNames.join('\n') + '\n';
    if (!ReplaceFile(mFilePath, Lines.toUtf8()))
        ERR_TRACE("Could not open file %s", qUtf8Printable(mFilePath));
    emit Changed();
}
