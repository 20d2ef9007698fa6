#include "TrackFolder.h"

#include "base/ReplaceFile.h"
#include "base/Trace.h"
#include "unit/board/DiskUtilities.h"
#include "zunet/transport/ZuNetFileTransfer.h"

#include <cstdio>
#include <optional>

using namespace nPlayback;

namespace {

/// What all tracks together may take, in kilobytes.
constexpr qint64 QUOTA = 0x280000;

std::optional<UWORD> NumberOf(const QString &FileName)
{
    bool IsNumber = false;
    const short Number = FileName.leftRef(NUMBER_DIGITS).toShort(&IsNumber);
    return IsNumber && Number >= 0 ? std::optional(UWORD(Number)) : std::nullopt;
}

} // namespace

cTrackFolder::cTrackFolder(const QString &Path) : mFolder(Path)
{
    Make();
    for (const QString &Name : QDir(Path).entryList({ARRIVING + QString("*")}, QDir::Files | QDir::CaseSensitive))
        QFile::remove(mFolder.filePath(Name));
    RefreshTrackList();
}

qint64 cTrackFolder::BytesUsed() const
{
    qint64 Bytes = 0;
    for (const auto &[Number, File] : mTracks)
        Bytes += File.size();
    return Bytes;
}

sDiskUsage cTrackFolder::DiskUsage() const
{
    const qint64 Used = (BytesUsed() + 1023) / 1024;
    const qint64 Free = RoomForUpload(mFolder.filePath(ARRIVING)) / 1024;
    return {SLONG(Used), SLONG(std::max<qint64>(std::min(Free, QUOTA - Used), 0))};
}

qint64 cTrackFolder::RoomFor(const QString &ArrivingPath) const
{
    const QString Name = QFileInfo(ArrivingPath).fileName().mid(ARRIVING.size());
    const auto Number = NumberOf(Name);
    const bool Replaces = Number && mTracks.contains(*Number);
    const auto SizeInList = [](const std::string &TrackName) { return FieldsSize(sTrack{NO_TRACK, TrackName}); };
    // One more than the list can tell, and nobody would see any track.
    if (FieldsSize(mList) + SizeInList(Name.mid(NAME_POSITION).toStdString()) >
        cZuNetFileTransfer::MAX_PACKET_LENGTH + (Replaces ? SizeInList(NameOf(*Number)) : 0))
        return 0;
    const qint64 Replaced = Replaces ? mTracks.at(*Number).size() : 0;
    return std::min(RoomForUpload(ArrivingPath), QUOTA * 1024 - BytesUsed() + Replaced);
}

QString cTrackFolder::GetFilePath(UWORD Track) const
{
    return mTracks.contains(Track) ? mTracks.at(Track).filePath() : QString();
}

std::string cTrackFolder::NameOf(UWORD Track) const
{
    return mTracks.contains(Track) ? mTracks.at(Track).fileName().mid(NAME_POSITION).toStdString() : std::string();
}

QString cTrackFolder::PrefixOfNewTrack() const
{
    int Number = mTracks.empty() ? 1 : mTracks.rbegin()->first + 1;
    if (Number > HIGHEST_TRACK) {
        for (Number = 1; mTracks.contains(UWORD(Number));)
            ++Number;
    }
    return ARRIVING + QString("%1 - ").arg(Number, NUMBER_DIGITS, 10, QChar('0'));
}

bool cTrackFolder::Keep(const QString &ArrivedPath)
{
    const QString Name = QFileInfo(ArrivedPath).fileName().mid(ARRIVING.size());
    const QString Target = mFolder.absoluteFilePath(Name);
    const auto Number = NumberOf(Name);
    // Unlike Qt's, this rename replaces a file in one step.
    if (!Number || std::rename(QFile::encodeName(ArrivedPath), QFile::encodeName(Target)) != 0) {
        ERR_TRACE("Could not store the track %s", qPrintable(Name));
        QFile::remove(ArrivedPath);
        return false;
    }
    if (const QString Replaced = GetFilePath(*Number); !Replaced.isEmpty() && Replaced != Target)
        QFile::remove(Replaced);
    // After a power cut the next start deletes what still has the name of an arriving track.
    FlushNames(mFolder.path());
    RefreshTrackList();
    return true;
}

bool cTrackFolder::Delete(UWORD Track)
{
    if (!mTracks.contains(Track))
        return false;
    if (!QFile::remove(GetFilePath(Track)))
        ERR_TRACE("Could not delete the track %s", NameOf(Track).c_str());
    RefreshTrackList();
    return !mTracks.contains(Track);
}

void cTrackFolder::DeleteAllTracks()
{
    if (!QDir(Path()).removeRecursively())
        ERR_TRACE("Failed to delete some of the Audio directory");
    Make();
    RefreshTrackList();
}

void cTrackFolder::Make()
{
    if (!QDir().mkpath(Path()))
        ERR_TRACE("%s does not exist and could not be created", qPrintable(Path()));
}

void cTrackFolder::RefreshTrackList()
{
    mTracks.clear();
    // A QDir keeps what it has listed.
    for (const QFileInfo &File : QDir(Path()).entryInfoList(QDir::Files)) {
        if (const auto Number = NumberOf(File.fileName()))
            mTracks[*Number] = File;
    }
    mList.mTracks.clear();
    for (const auto &[Number, File] : mTracks)
        mList.mTracks.push_back({Number, NameOf(Number)});
}
