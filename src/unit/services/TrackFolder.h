#pragma once

#include "model/protocol/Playback.h"

#include <QDir>

#include <map>

/// The unit's audio tracks on its disk. A track is a file named like "00012 - Welcome.mp3"; one that is still arriving
/// has ARRIVING before that.
class cTrackFolder {
public:
    static constexpr QLatin1String ARRIVING{"TMP", 3};

    /// Makes the folder, and removes what an upload has left when the power went.
    explicit cTrackFolder(const QString &Path);

    QString Path() const { return mFolder.absolutePath(); }
    nPlayback::sTrackList List() const;
    /// False for a list that no message holds.
    static bool CanBeTold(const nPlayback::sTrackList &List);
    nPlayback::sDiskUsage DiskUsage() const;
    /// How many bytes a track may have that arrives there. It may take the place of an older one.
    qint64 RoomFor(const QString &ArrivingPath) const;
    /// Both empty when there is no such track.
    QString GetFilePath(UWORD Track) const;
    std::string NameOf(UWORD Track) const;

    /// What goes before the name of the next new track while it arrives.
    QString PrefixOfNewTrack() const;
    /// Makes a file that has arrived a track, in the place of one of that number. A file that can't be one is removed.
    bool Keep(const QString &ArrivedPath);
    bool Delete(UWORD Track);
    void DeleteAllTracks();

private:
    qint64 BytesUsed() const;
    void Make();
    void RefreshTrackList();

    const QDir mFolder;
    std::map<UWORD, QFileInfo> mTracks;
};
