#pragma once

#include "ConnectedUnit.h"
#include "GridSelections.h"

#include "app/hub/UnitMirror.h"
#include "ui/lists/QQmlObjectListModel.h"
#include "ui/QObjectCppOwned.h"

namespace nPlayback {
struct sTrackList;
}

/// A row of the list of tracks.
class cAudioPlaybackTrack : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString name MEMBER mName CONSTANT)
    /// The unit's number for it.
    Q_PROPERTY(int uniqueIndex MEMBER mUniqueIndex CONSTANT)

public:
    cAudioPlaybackTrack(const QString &Name, int UniqueIndex) : mName(Name), mUniqueIndex(UniqueIndex) { }

    const QString mName;
    const int mUniqueIndex;
};

/// The unit's audio tracks, for all pages that name or offer one.
class cTrackNameBackend : public cQObjectCppOwned {
    Q_OBJECT

public:
    explicit cTrackNameBackend(const sConnectedUnit &Unit);

    /// "4: Gong". Both also have a text for a track that is not there.
    Q_INVOKABLE QString labelForUniqueIndex(int UniqueIndex) const;
    /// "Gong".
    Q_INVOKABLE QString titleForUniqueIndex(int UniqueIndex) const;
    Q_INVOKABLE bool has(int UniqueIndex) const { return PositionOf(UniqueIndex) >= 0; }
    /// -1 for a track that is not there.
    int PositionOf(int UniqueIndex) const;
    /// All tracks, by their numbers.
    QVector<sTrackChoice> All() const;

    cGridSelectionTabsBackend *CreateGridSelection(QObject *ResultObject, int GridType, int CurrentUniqueIndex) const
    {
        return CreateTrackGridSelection(ResultObject, GridType, CurrentUniqueIndex, All());
    }

    QQmlObjectListModel<cAudioPlaybackTrack> mList{this};

signals:
    void Changed();

private:
    void TrackListReceived(const nPlayback::sTrackList &List);

    cUnitMirror mMirror;
};
