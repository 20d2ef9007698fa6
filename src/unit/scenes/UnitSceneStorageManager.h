#pragma once

#include "model/protocol/Scenes.h"

class cSceneHeader;
class cUnitScene;

/// Keeps the unit's scenes, a file for each. A number without a file is an empty scene.
class cUnitSceneStorageManager {
public:
    /// All of them trace why they fail. Then the file is as it was.
    static bool SaveScene(UWORD SceneNumber, const cUnitScene &Scene);
    static bool DeleteScene(UWORD SceneNumber);

    static bool HasScene(UWORD SceneNumber);
    /// False when there is a file that can't be read: the scene has no data then, and the header is empty.
    static bool LoadScene(UWORD SceneNumber, cUnitScene &Scene);
    static bool LoadSceneHeader(UWORD SceneNumber, cSceneHeader &Header);
};
