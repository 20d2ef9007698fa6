#pragma once

#include <QObject>
#include <QStringList>

/// The names of the units that were connected last, newest first. They outlast the program in a file, which all its
/// windows share.
class cRecentUnits : public QObject {
    Q_OBJECT

public:
    cRecentUnits();

    const QStringList &GetNames() const { return mNames; }

    /// A connection has succeeded.
    void UpdateLastConnected(const QString &Name);
    /// The connected unit has another name now. It comes first, whatever other windows have connected to meanwhile.
    void Rename(const QString &Name, const QString &NewName);
    void Remove(const QString &Name);
    void Clear();

signals:
    void Changed();

private:
    void ReadLastConnectedUnits();
    /// The list as other windows have left it, without that name.
    QStringList NamesWithout(const QString &Name);
    void Store(const QStringList &Names);

    /// An offline unit moves the program's data folders to its own; this file stays where the next start looks for it.
    const QString mFilePath;
    QStringList mNames;
};
