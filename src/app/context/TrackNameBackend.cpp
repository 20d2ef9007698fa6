/*
 * Keeps the unit's tracks as rows in the order of their numbers, and finds names and rows by
 * number. The mirror hands each list from the unit to TrackListReceived, which changes only the
 * rows that differ and then emits Changed. The lookups search these rows, whose positions shift as
 * tracks come and go.
 */
#include "TrackNameBackend.h"

#include "model/protocol/Playback.h"

using namespace nPlayback;

cTrackNameBackend::cTrackNameBackend(const sConnectedUnit &Unit)
    : mMirror("SM Track Names", Unit.ConnectedUnitPath(OBJECT.mName), OBJECT.mParameters)
{
    mMirror.Follow(
        TRACK_LIST, [this](const sTrackList &List) { TrackListReceived(List); }, cUnitMirror::eFromUnit);
}

QString cTrackNameBackend::labelForUniqueIndex(int UniqueIndex) const
{
    // Tested before the lookup, which would call it a deleted track.
    if (UniqueIndex == NO_TRACK)
        return tr("No track chosen");
    return QString("%1: %2").arg(UniqueIndex).arg(titleForUniqueIndex(UniqueIndex));
}

QString cTrackNameBackend::titleForUniqueIndex(int UniqueIndex) const
{
    // Relies on itemAt giving null for row -1.
    const cAudioPlaybackTrack *Track = mList.itemAt(PositionOf(UniqueIndex));
    return Track ? Track->mName : tr("<Track deleted>");
}

int cTrackNameBackend::PositionOf(int UniqueIndex) const
{
    for (int Row = 0; Row < mList.rowCount(); ++Row) {
        if (mList.itemAt(Row)->mUniqueIndex == UniqueIndex)
            return Row;
    }
    return -1;
}

QVector<sTrackChoice> cTrackNameBackend::All() const
{
    QVector<sTrackChoice> Tracks;
    for (int Row = 0; Row < mList.rowCount(); ++Row)
        Tracks.append({mList.itemAt(Row)->mName, mList.itemAt(Row)->mUniqueIndex});
    return Tracks;
}

void cTrackNameBackend::TrackListReceived(const sTrackList &List)
{
    // Sorts by number; if a number comes twice, the later name wins.
    std::map<int, QString> Names;
    for (const sTrack &Track : List.mTracks)
        Names[Track.mNumber] = QString::fromStdString(Track.mName);

    // Rows that stay are not touched: a view keeps its place while tracks come and go.
    for (int Row = mList.rowCount() - 1; Row >= 0; --Row) {
        // A renamed track loses its row too, since the name of a row is constant, and gets a new
        // one below. Going from the end, a removal does not shift rows still to be checked.
        const auto Found = Names.find(mList.itemAt(Row)->mUniqueIndex);
        if (Found == Names.end() || Found->second != mList.itemAt(Row)->mName)
            mList.remove(Row);
    }
    // Both sides are sorted, so one pass is enough. With rows 1 and 4 and the tracks 1, 3 and 4,
    // track 3 meets row 4 and is inserted before it; track 4 then matches.
    int Row = 0;
    for (const auto &[Number, Name] : Names) {
        if (!mList.itemAt(Row) || mList.itemAt(Row)->mUniqueIndex != Number)
            mList.insert(Row, new cAudioPlaybackTrack(Name, Number));
        ++Row;
    }
    emit Changed();
}
