#pragma once

#include "Scene.h"

inline constexpr UWORD NUMBER_OF_SCENES = 500;
/// Stands for what the unit plays now: a download gathers it, an upload applies it.
inline constexpr UWORD CURRENT_SETTINGS_SCENE = 0xFFFE;

/// What a unit's scene manager is asked for. All but M_SCENE_UPLOAD begin with a scene's number.
enum eSceneTransferMethod : UWORD {
    M_SCENE_DELETE = 259,
    /// Answered with the parts of the scene, an M_REPLY_OK each.
    M_SCENE_DOWNLOAD = 261,
    M_SCENE_UPLOAD_START = 263,
    /// One of the parts that follow the start.
    M_SCENE_UPLOAD = 264,
};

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
