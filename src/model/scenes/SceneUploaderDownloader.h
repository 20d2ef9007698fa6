#pragma once

#include "Scene.h"

#include "model/protocol/Scenes.h"

/// Takes a scene apart into messages and puts it together again: header, recall filters, length of the data, and the
/// data in pieces.
class cSceneUploaderDownloader {
public:
    enum eProgress {
        eMoreToCome,
        eSceneComplete,
        /// A part was short, or the data are too long: the scene has no data, and the rest is of no use.
        eSceneRefused,
    };

    /// The scene belongs to the caller.
    explicit cSceneUploaderDownloader(cUnitScene &Scene) : mScene(Scene) { }

    /// The next part is a first one.
    void NewScene();
    eProgress SceneGotInfo(const cZuNetMessage &Message);

    /// Each part is a message with that method and source handle. All leave at once.
    void SendParts(UWORD ConnectionId, UWORD Handle, UWORD Method, UWORD Source) const;
    /// Stores the scene on a unit.
    void SendScene(UWORD ConnectionId, UWORD Handle, UWORD SceneNumber) const;

private:
    enum eStep { eHeader, eRecallFilters, eDataLength, eData, eEnded };

    bool TakePart(const cZuNetMessage &Message);

    cUnitScene &mScene;
    eStep mStep = eHeader;
    ULONG mPosition = 0;
};
