#pragma once

#include "Types.h"

class cUnitScene;
class cZuNetMessage;

/// A request that changes one stored scene and asks no object of the unit.
struct sSceneEdit {
    UWORD mMethod;
    /// False when the request can't be met: the scene must not be saved then.
    bool (*mChange)(cUnitScene &Scene, const cZuNetMessage &Request);
    bool mIsForLockedScenes;
    bool mIsAnswered;
};

/// Null when the method is another one.
const sSceneEdit *FindSceneEdit(UWORD Method);
