#pragma once

#include "LibraryArchive.h"
#include "LibraryEntry.h"

#include "app/context/SettingsCopier.h"

#include <QUrl>

class cMainView;

/// The libraries on this computer: settings of blocks and channels that can be recalled on any unit. It lives without a
/// unit, too. What goes wrong is said in a dialog, and costs no entry.
class cLibraryManager : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int selectedType MEMBER mSelectedType WRITE setSelectedType NOTIFY libraryEntriesChanged)
    Q_PROPERTY(
        QList<QObject *> libraryEntriesForSelectedType READ libraryEntriesForSelectedType NOTIFY libraryEntriesChanged)
    Q_PROPERTY(QList<QObject *> userLibraryEntries READ userLibraryEntries NOTIFY userLibraryEntriesChanged)
    Q_PROPERTY(QList<QObject *> archiveLibraryEntries READ archiveLibraryEntries NOTIFY archiveLibraryEntriesChanged)
    /// A store or a recall is under way.
    Q_PROPERTY(bool busy READ busy NOTIFY busyChanged)

public:
    /// The lists are empty until updateAll.
    explicit cLibraryManager(cMainView &MainView) : mMainView(MainView) { }

    /// Null when the unit goes, which ends what is under way.
    void SetContext(cPageContext *Context);

    Q_INVOKABLE void updateAll();
    void setSelectedType(int Type);
    QList<QObject *> libraryEntriesForSelectedType() const;
    QList<QObject *> userLibraryEntries() const;
    QList<QObject *> archiveLibraryEntries() const { return {mArchiveEntries.begin(), mArchiveEntries.end()}; }
    bool busy() const { return mCopier.has_value(); }
    Q_INVOKABLE QString titleOf(int WhichType) const { return cLibraryEntry::TitleOf(WhichType); }

    /// Why the name can't be a new entry's; a blank for one that is missing, and empty when it can.
    Q_INVOKABLE QString newNameValid(int WhichType, const QString &Name) const;
    /// Replaces the user's entry of that name.
    Q_INVOKABLE void storeLibraryEntry(int InputChannel, int ZoneChannel, int XOverWay, bool isPrimaryPEQ,
                                       int WhichType, const QString &Name);
    /// Empty when it has begun, else why not.
    Q_INVOKABLE QString recallLibraryEntry(int InputChannel, int ZoneChannel, int XOverWay, bool isPrimaryPEQ,
                                           int WhichType, const QString &Name, bool IsUserEntry);
    Q_INVOKABLE void renameLibraryEntry(int WhichType, const QString &OldName, const QString &NewName);
    Q_INVOKABLE void deleteLibraryEntry(int WhichType, const QString &Name);
    Q_INVOKABLE void clearUserLibraries();

    Q_INVOKABLE void selectAllUserLibraries() { Select(userLibraryEntries(), true); }
    Q_INVOKABLE void deselectAllUserLibraries() { Select(userLibraryEntries(), false); }
    /// Those that are selected.
    Q_INVOKABLE void exportUserLibraries(const QUrl &Location);

    /// False when it offers nothing.
    Q_INVOKABLE bool setImportArchive(const QUrl &Location);
    Q_INVOKABLE void selectAllArchiveLibraries() { Select(archiveLibraryEntries(), true); }
    Q_INVOKABLE void deselectAllArchiveLibraries() { Select(archiveLibraryEntries(), false); }
    /// Whether the name of a selected entry is in use.
    Q_INVOKABLE bool importArchiveLibrariesCollide() const;
    Q_INVOKABLE void importArchiveLibraries();
    Q_INVOKABLE void clearImportArchive();

signals:
    void libraryEntriesChanged();
    void userLibraryEntriesChanged();
    void archiveLibraryEntriesChanged();
    void busyChanged();
    /// The file is written.
    void stored(const QString &name);
    /// The unit has the settings.
    void recalled(const QString &name);

private:
    static void Select(const QList<QObject *> &Entries, bool Selected);
    /// Makes the manager busy. Failure is what the user is told when the unit does not do its part.
    cStoreCopier &Begin(const QString &Failure);
    void End(bool UnitDidItsPart);
    void TellFault(const QString &Text);
    void TellSuccess(const QString &Text);

    cMainView &mMainView;
    cPageContext *mContext = nullptr;
    /// By type and name; of two with one name the user's first.
    QList<cLibraryEntry *> mEntries;
    int mSelectedType = 0;

    std::optional<cSettingsCopier> mCopier;
    QString mFailure;

    nLibraryArchive::sContent mArchive;
    QList<cLibraryEntry *> mArchiveEntries;
};
