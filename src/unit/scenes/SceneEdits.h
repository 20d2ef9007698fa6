#pragma once

#include "base/Types.h"

class cUnitScene;
class cZuNetMessage;

/// A request that changes one stored scene and asks no object of the unit.
struct sSceneEdit {
    UWORD mMethod;
    /// False when the request can't be met: the scene must not be saved then.
    bool (*mChange)(cUnitScene &Scene, const cZuNetMessage &Request);
    /// Then it is also refused when the scene is locked.
    bool mIsAnswered = false;
};

/// Null when the method is another one.
const sSceneEdit *FindSceneEdit(UWORD Method);
