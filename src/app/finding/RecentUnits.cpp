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
    if (File.open(QIODevice::ReadOnly))
        mNames = QString::fromUtf8(File.readAll()).split('\n', Qt::SkipEmptyParts);
}

void cRecentUnits::WriteLastConnectedUnits() const
{
    const QString Lines = mNames.isEmpty() ? QString() : mNames.join('\n') + '\n';
    if (!ReplaceFile(mFilePath, Lines.toUtf8()))
        ERR_TRACE("Could not open file %s", qUtf8Printable(mFilePath));
}

void cRecentUnits::Store(const QStringList &Names)
{
    mNames = Names;
    WriteLastConnectedUnits();
    emit Changed();
}

void cRecentUnits::UpdateLastConnected(const QString &Name)
{
    QStringList Names = mNames;
    Names.removeAll(Name);
    Names.prepend(Name);
    Store(Names.mid(0, MAX_RECENT_UNITS));
}

void cRecentUnits::Remove(const QString &Name)
{
    QStringList Names = mNames;
    Names.removeAll(Name);
    Store(Names);
}

void cRecentUnits::Clear()
{
    Store({});
}
