/*
 * Lists the library entries on this computer, and stores, recalls, renames, deletes, exports and
 * imports them. The files are what counts: an action changes them first, then updateAll builds the
 * lists anew from the folders. Storing and recalling wait for the unit. Begin creates mCopier,
 * whose existence is the busy state, and the callback calls End before it writes the file or
 * announces the recall. An import takes two steps: setImportArchive reads an archive and offers
 * its entries, and importArchiveLibraries writes the selected ones.
 */
#include "LibraryManager.h"

#include "app/context/PageContext.h"
#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "model/scenes/LibraryFile.h"

#include <QFile>

using namespace nBlockTools;
using namespace nLibraryArchive;
using namespace nLibraryEntryType;

namespace {

constexpr char STILL_BUSY[] =
    QT_TRANSLATE_NOOP("cLibraryManager", "Library action request while one is still ongoing - ignored");
constexpr char UNREADABLE[] = QT_TRANSLATE_NOOP("cLibraryManager", "Error while reading library file");
constexpr char IMPORT_FAILED[] = QT_TRANSLATE_NOOP("cLibraryManager", "Library import failed\n");

/// Whether the name can be a file's: it leads out of no folder, and is valid on every system.
bool IsFileName(const QString &Name)
{
    return std::ranges::none_of(Name,
                                [](QChar Letter) { return Letter < ' ' || QString(R"(/\<>:"|?*)").contains(Letter); });
}

QString UserFile(int Type, const QString &Name)
{
    return cFileLocations::UserLibraryPath() + cLibraryEntry::FileOf(Type, Name);
}

/// An entry whose name differs only in capitals is the same one, on every file system.
QString FileToReplace(int Type, const QString &Name)
{
    // A name with the same capitals wins over one that is merely alike. With only "Bass" stored,
    // "bass" goes to the file of "Bass"; with both stored, it goes to its own.
    const QStringList Names = cLibraryEntry::NamesIn(cFileLocations::UserLibraryPath(), Type);
    const auto Alike =
        std::ranges::find_if(Names, [&](const QString &Old) { return Old.compare(Name, Qt::CaseInsensitive) == 0; });
    return UserFile(Type, Alike == Names.end() || Names.contains(Name) ? Name : *Alike);
}

/// The folder is asked, not the lists: another program on this computer may have stored an entry meanwhile.
bool IsNameInUse(int Type, const QString &Name)
{
    const auto IsAlike = [&](const QString &Other) {
        // Some file systems don't tell capitals from small letters.
        return Other.compare(Name, Qt::CaseInsensitive) == 0;
    };
    // Supplied entries count too, so a new name can't double one of theirs.
    return std::ranges::any_of(cLibraryEntry::NamesIn(cFileLocations::UserLibraryPath(), Type), IsAlike) ||
           std::ranges::any_of(cLibraryEntry::NamesIn(cFileLocations::FactoryLibraryPath(), Type), IsAlike);
}

bool HasAny(const cStoreCopier::tStores &Stores)
{
    // False for a read that failed, for an empty list, and when every answer is empty.
    return Stores && !std::ranges::all_of(*Stores, &QByteArray::isEmpty);
}

/// Each object gets the status that has the same place among those of its type in the file.
std::vector<cStoreCopier::sWrite> WritesFor(const std::vector<sEntryObject> &Objects, sLibraryFile File)
{
    std::vector<cStoreCopier::sWrite> Writes;
    for (const sEntryObject &Object : Objects) {
        // File is a copy because each match is taken out of it. When both ways of a crossover have
        // an object of one type, the first way takes the first status, and the second way then
        // finds the second.
        const auto Stored = std::ranges::find(File.mObjects, UBYTE(Object.mType), &sLibraryFile::sObject::mType);
        // An object that the file doesn't have is left as it is on the unit, and the others are
        // still written.
        if (Stored == File.mObjects.end())
            continue;
        for (const std::string &Path : Object.mPaths) {
            // An empty status comes from an object that gave no answer when the entry was stored.
            // It is not written, but is still erased below, so that later objects of its type keep
            // their places.
            if (!Stored->mStatus.isEmpty())
                Writes.push_back({Path, Stored->mStatus});
        }
        File.mObjects.erase(Stored);
    }
    return Writes;
}

/// Pages may still show them.
void DeleteLater(QList<cLibraryEntry *> &Entries)
{
    // The list is emptied at once, while the objects live on until control is back in the event
    // loop.
    for (cLibraryEntry *Entry : std::exchange(Entries, {}))
        Entry->deleteLater();
}

} // namespace

void cLibraryManager::SetContext(cPageContext *Context)
{
    // The copier was built on the former context, so a store or recall can't outlast it. End drops
    // it and tells the user what Begin was given as the failure.
    mContext = Context;
    if (busy())
        End(false);
}

void cLibraryManager::TellFault(const QString &Text)
{
    emit mMainView.ShowDialog(Text, false, {tr("Libraries")});
}

void cLibraryManager::TellSuccess(const QString &Text)
{
    emit mMainView.ShowDialog(Text, false, {.mTitle = tr("Libraries"), .mIsFault = false});
}

// The lists

void cLibraryManager::updateAll()
{
    // The entries are new objects and start unselected, so a selection made for an export is lost
    // with each update.
    DeleteLater(mEntries);
    for (int Type = 0; IsType(Type); ++Type) {
        for (const QString &Name : cLibraryEntry::NamesIn(cFileLocations::UserLibraryPath(), Type))
            mEntries += new cLibraryEntry(Type, Name, true, this);
        for (const QString &Name : cLibraryEntry::NamesIn(cFileLocations::FactoryLibraryPath(), Type))
            mEntries += new cLibraryEntry(Type, Name, false, this);
    }
    std::sort(mEntries.begin(), mEntries.end(), [](const cLibraryEntry *A, const cLibraryEntry *B) {
        // The user flag is taken from the other side to turn its order round: of two entries named
        // "Bass" in one type, the user's compares as false < true and comes first.
        return std::tie(A->mType, A->mName, B->mIsUserEntry) < std::tie(B->mType, B->mName, A->mIsUserEntry);
    });
    emit libraryEntriesChanged();
    emit userLibraryEntriesChanged();
}

void cLibraryManager::setSelectedType(int Type)
{
    mSelectedType = Type;
    emit libraryEntriesChanged();
}

QList<QObject *> cLibraryManager::libraryEntriesForSelectedType() const
{
    QList<QObject *> Entries;
    std::copy_if(mEntries.begin(), mEntries.end(), std::back_inserter(Entries),
                 [this](const cLibraryEntry *Entry) { return Entry->mType == mSelectedType; });
    return Entries;
}

QList<QObject *> cLibraryManager::userLibraryEntries() const
{
    QList<QObject *> Entries;
    std::copy_if(mEntries.begin(), mEntries.end(), std::back_inserter(Entries),
                 std::mem_fn(&cLibraryEntry::mIsUserEntry));
    return Entries;
}

void cLibraryManager::Select(const QList<QObject *> &Entries, bool Selected)
{
    // Goes through the property, not the member, so that selectedChanged is emitted and pages
    // follow.
    for (QObject *Entry : Entries)
        Entry->setProperty("selected", Selected);
}

// Names

QString cLibraryManager::newNameValid(int WhichType, const QString &Name) const
{
    // An invalid type has no folder to ask, so the check is skipped for it.
    if (IsType(WhichType) && IsNameInUse(WhichType, Name))
        return tr("Name already in use");
    if (!IsFileName(Name))
        return tr("Invalid file name");
    // This holds for an empty name too, with 0 spaces in 0 characters.
    return Name.count(' ') == Name.size() ? " " : "";
}

void cLibraryManager::renameLibraryEntry(int WhichType, const QString &OldName, const QString &NewName)
{
    // The conditions stop at the first that applies, so no file is touched unless the type and
    // both names pass. QFile::rename doesn't overwrite: a new name that already has a file fails,
    // and both entries stay. The old name is checked for a slash alone, so that an entry with an
    // otherwise unusable name can still be given a better one.
    if (!IsType(WhichType) || OldName.contains('/') || !IsFileName(NewName) ||
        !QFile::rename(UserFile(WhichType, OldName), UserFile(WhichType, NewName)))
        TellFault(tr("\"%1\" could not be renamed.").arg(OldName));
    updateAll();
}

void cLibraryManager::deleteLibraryEntry(int WhichType, const QString &Name)
{
    if (!IsType(WhichType) || Name.contains('/') || !QFile::remove(UserFile(WhichType, Name)))
        TellFault(tr("\"%1\" could not be deleted.").arg(Name));
    updateAll();
}

void cLibraryManager::clearUserLibraries()
{
    // The folder may be a link to one that others share, with files of their own.
    bool AreGone = true;
    for (int Type = 0; IsType(Type); ++Type) {
        // Goes on after a failure, so one file that can't be removed doesn't keep the rest. The
        // folders themselves stay.
        for (const QString &Name : cLibraryEntry::NamesIn(cFileLocations::UserLibraryPath(), Type))
            AreGone &= QFile::remove(UserFile(Type, Name));
    }
    if (!AreGone)
        TellFault(tr("Not all entries could be deleted."));
    updateAll();
}

// Storing and recalling

cStoreCopier &cLibraryManager::Begin(const QString &Failure)
{
    mFailure = Failure;
    // Needs a context, and no copier at work, because emplace destroys the one that is there.
    // Callers check both first.
    mCopier.emplace(*mContext, "SM Library Manager", cStoreCopier::mPatience);
    emit busyChanged();
    return *mCopier;
}

void cLibraryManager::End(bool UnitDidItsPart)
{
    // The copier goes before the signal, so that pages that react to it already find busy() false.
    // The dialog comes last.
    mCopier.reset();
    emit busyChanged();
    if (!UnitDidItsPart)
        TellFault(mFailure);
}

void cLibraryManager::storeLibraryEntry(int InputChannel, int ZoneChannel, int XOverWay, bool isPrimaryPEQ,
                                        int WhichType, const QString &Name)
{
    if (busy())
        return TellFault(tr(STILL_BUSY));
    if (Name.contains('/'))
        return TellFault(tr("Invalid file name"));
    if (!mContext)
        return;
    sLibraryFile File{.mType = UBYTE(WhichType)};
    std::vector<std::string> Paths;
    // Objects and paths are added in pairs, so the answer at an index belongs to the object at
    // that index. One path is enough to read an object; a recall writes to all of them.
    for (const sEntryObject &Object :
         ObjectsOf(*mContext, WhichType, PlaceOf(InputChannel, ZoneChannel, XOverWay), isPrimaryPEQ)) {
        File.mObjects.push_back({.mType = Object.mType});
        Paths.push_back(Object.mPaths.front());
    }
    // An invalid type ends here as well, since ObjectsOf gives nothing for it.
    if (Paths.empty())
        return;
    // The objects of a unit that has died are not found either. Every living unit has this one.
    Paths.push_back(mContext->Path(nMetering::OBJECT.mName));

    const auto Save = [this, File, Name](cStoreCopier::tStores Stores) mutable {
        // The last answer is that of the metering object. When it is empty the unit is gone, and
        // empty answers before it would say nothing about the place.
        if (!Stores || Stores->back().isEmpty())
            return End(false);
        // Leaves one answer for each object of the file: 3 objects make 4 paths, and 3 answers
        // remain.
        Stores->pop_back();
        // One answer is enough to store. Objects without one get an empty status, which a recall
        // skips.
        End(HasAny(Stores));
        if (!HasAny(Stores))
            return;
        for (std::size_t i = 0; i < Stores->size(); ++i)
            File.mObjects[i].mStatus = (*Stores)[i];
        if (const QString Error = WriteFile(UserFile(File.mType, Name), File.Bytes()); !Error.isEmpty())
            return TellFault(tr("\"%1\" was not stored.").arg(Name) + '\n' + Error);
        // The list is rebuilt before the signal, so that whoever hears of the new entry can find
        // it.
        updateAll();
        emit stored(Name);
    };
    Begin(tr("\"%1\" was not stored: the unit has not told its settings. The library is as it was.").arg(Name))
        .Read(Paths, Save);
}

QString cLibraryManager::recallLibraryEntry(int InputChannel, int ZoneChannel, int XOverWay, bool isPrimaryPEQ,
                                            int WhichType, const QString &Name, bool IsUserEntry)
{
    if (busy())
        return tr(STILL_BUSY);
    const QString Library = IsUserEntry ? cFileLocations::UserLibraryPath() : cFileLocations::FactoryLibraryPath();
    // The name has to be one that the folder lists, so a name with a path in it is not found. The
    // type is checked first because NamesIn needs a valid one.
    if (!IsType(WhichType) || !cLibraryEntry::NamesIn(Library, WhichType).contains(Name))
        return tr("Unable to locate file");
    const std::optional<QByteArray> Bytes = ReadFile(Library + cLibraryEntry::FileOf(WhichType, Name));
    sLibraryFile File;
    // Other results of Read are let through, and are judged below by whether anything can be
    // written.
    if (!Bytes || File.Read(*Bytes) == sLibraryFile::eOtherVersion)
        return tr("Library file version is not supported");
    if (!mContext)
        return tr("No unit is connected.");
    // The objects follow from the type asked for, not from the one in the file, which merely has
    // to be a valid type.
    const std::vector<cStoreCopier::sWrite> Writes =
        WritesFor(ObjectsOf(*mContext, WhichType, PlaceOf(InputChannel, ZoneChannel, XOverWay), isPrimaryPEQ), File);
    if (Writes.empty() || !IsType(File.mType))
        return tr(UNREADABLE);

    Begin(tr("The unit has not taken all of \"%1\". Check the channel, and recall it again.").arg(Name))
        .Write(Writes, [this, Name](const cStoreCopier::tStores &Stores) {
            // Stricter than storing: a single empty answer means that part of the entry did not
            // arrive, and the user is told to recall it again.
            const bool HasAll = Stores && std::ranges::none_of(*Stores, &QByteArray::isEmpty);
            End(HasAll);
            if (HasAll)
                emit recalled(Name);
        });
    return {};
}

// Archives

void cLibraryManager::exportUserLibraries(const QUrl &Location)
{
    // Paths are relative to the library folder and start with the folder of the type, such as
    // "Input/Vocal.lbf".
    QStringList Files;
    for (const cLibraryEntry *Entry : std::as_const(mEntries)) {
        if (Entry->mIsUserEntry && Entry->IsSelected())
            Files += Entry->File();
    }
    const QString Error = Export(Files, CompleteFileName(Location.toLocalFile(), "lba"));
    if (Error.isEmpty())
        return TellSuccess(tr("Export complete"));
    TellFault(tr("Library export failed\n") + Error);
    // The list may name files that have gone from the folder since it was built, so it is read
    // again. After a success it stays, with its selection.
    updateAll();
}

bool cLibraryManager::setImportArchive(const QUrl &Location)
{
    // The former archive's entries go first, even if the new one turns out to be unreadable.
    DeleteLater(mArchiveEntries);
    mArchive = Read(Location.toLocalFile());
    for (const auto &[TypeAndName, Bytes] : mArchive.mEntries)
        mArchiveEntries += new cLibraryEntry(TypeAndName.first, TypeAndName.second, true, this);
    emit archiveLibraryEntriesChanged();

    // At most one of these is told. An archive with 3 readable entries and 1 unusable one gives
    // the count of 1, and still returns true.
    if (!mArchive.mError.isEmpty())
        TellFault(tr(IMPORT_FAILED) + mArchive.mError);
    else if (mArchiveEntries.isEmpty())
        TellFault(tr(IMPORT_FAILED) + tr("The archive has no entries that this program can read."));
    else if (mArchive.mUnusable > 0)
        TellFault(tr("Entries of the archive that can't be read, and are left out: %1").arg(mArchive.mUnusable));
    return !mArchiveEntries.isEmpty();
}

bool cLibraryManager::importArchiveLibrariesCollide() const
{
    return std::ranges::any_of(mArchiveEntries, [](const cLibraryEntry *Entry) {
        // Asks the folders at the time of the call, so the answer can change between two calls.
        return Entry->IsSelected() && IsNameInUse(Entry->mType, Entry->mName);
    });
}

void cLibraryManager::importArchiveLibraries()
{
    // Chosen before the first is written: entries replace what was there before, not each other.
    std::vector<std::pair<const cLibraryEntry *, QString>> Chosen;
    // With neither in the folder, "Bass" and "bass" of one archive each get their own name.
    // Choosing after the first was written would let the second take its file.
    for (const cLibraryEntry *Entry : std::as_const(mArchiveEntries)) {
        if (Entry->IsSelected())
            Chosen.emplace_back(Entry, FileToReplace(Entry->mType, Entry->mName));
    }
    QStringList Failures;
    QString Reason;
    for (const auto &[Entry, File] : Chosen) {
        // The entries were made from the keys of mArchive.mEntries, so this finds bytes that are
        // there and adds no key. A failure doesn't stop the loop; all failed names are told, with
        // the reason of the last.
        const QString Error = WriteFile(File, mArchive.mEntries[{Entry->mType, Entry->mName}]);
        if (Error.isEmpty())
            continue;
        Failures += Entry->mName;
        Reason = Error;
    }
    // Must follow the loop, which reads the archive's bytes through pointers to its entries.
    clearImportArchive();
    updateAll();
    if (Failures.isEmpty())
        TellSuccess(tr("Library import complete"));
    else
        TellFault(tr(IMPORT_FAILED) + tr("Not imported: %1").arg(NamesText(Failures)) + '\n' + Reason);
}

void cLibraryManager::clearImportArchive()
{
    mArchive = {};
    DeleteLater(mArchiveEntries);
    emit archiveLibraryEntriesChanged();
}
