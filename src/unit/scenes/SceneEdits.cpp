/*
 * Changes one stored scene as a request demands. FindSceneEdit looks up the method in a table and
 * returns the matching function with its rules; the scene may be saved only when that function
 * returns true. The functions change the scene in memory and read the request from behind its
 * leading scene number.
 */
#include "SceneEdits.h"

#include "SceneObjects.h"
#include "UnitSceneStorageManager.h"

#include "base/FormatText.h"
#include "base/Trace.h"
#include "model/scenes/Scene.h"
#include "zunet/objects/ZuNetMessage.h"

#include <algorithm>

namespace {

/// All requests begin with the scene's number.
constexpr int BEHIND_NUMBER = sizeof(UWORD);

bool SetName(cUnitScene &Scene, const cZuNetMessage &Request)
{
    Scene.mHeader.mName = CutText(Request.GetDataBufferString(BEHIND_NUMBER), cSceneHeader::MAX_NAME_LENGTH);
    return true;
}

bool SetDescription(cUnitScene &Scene, const cZuNetMessage &Request)
{
    Scene.mHeader.mComment = CutText(Request.GetDataBufferString(BEHIND_NUMBER), cSceneHeader::MAX_COMMENT_LENGTH);
    return true;
}

bool SetLocked(cUnitScene &Scene, const cZuNetMessage &Request)
{
    // Read only to get past it: the flag stands behind the number.
    UWORD SceneNumber = 0;
    return Request.GetValues(SceneNumber, Scene.mHeader.mIsLocked);
}

bool SetRecallFilters(cUnitScene &Scene, const cZuNetMessage &Request)
{
    int Offset = BEHIND_NUMBER;
    return Scene.mRecallFilters.GetSceneSafesOrRecallFilterFromZuNetMessage(Request, Offset);
}

bool RemoveEmbeddedRecall(cUnitScene &Scene, const cZuNetMessage &Request)
{
    UWORD SceneNumber = 0;
    UWORD Index = 0;
    if (Scene.mHeader.mIsLocked || !Request.GetValues(SceneNumber, Index))
        return false;
    int Recalls = 0;
    // Only embedded recalls raise the count, since && stops at other names first: Index 1 removes
    // the second of them, whatever stands between.
    if (Scene.mData.RemoveObjects(
            [&](const sSceneObject &Object) { return Object.mName == EMBEDDED_RECALL && Recalls++ == Index; }))
        return true;
    ERR_TRACE("Ask to remove embedded recall that doesn't exist - EmbeddedRecallNumber = %d", Index);
    return false;
}

bool Paste(cUnitScene &Scene, const cZuNetMessage &Request)
{
    cUnitScene Copy;
    // A number without a file loads as an empty scene, so without HasScene an empty clipboard
    // would wipe the target.
    if (!cUnitSceneStorageManager::HasScene(CLIPBOARD_SCENE) ||
        !cUnitSceneStorageManager::LoadScene(CLIPBOARD_SCENE, Copy))
        return false;
    // Scene numbers count from 0: number 4 without a name becomes "Scene 5".
    Copy.mHeader.mName =
        Scene.mHeader.mName.empty() ? FormatText("Scene %d", Request.GetDataBufferUWORD(0) + 1) : Scene.mHeader.mName;
    Copy.mHeader.mComment = Scene.mHeader.mComment;
    // After the assignment below the target has no embedded recalls, neither its own nor copied
    // ones.
    Copy.mData.RemoveObjects([](const sSceneObject &Object) { return Object.mName == EMBEDDED_RECALL; });
    Scene = Copy;
    return true;
}

constexpr sSceneEdit EDITS[] = {
    {M_SCENE_PASTE, Paste},
    {M_SCENE_REMOVE_EMBEDDED_RECALL, RemoveEmbeddedRecall},
    {M_SCENE_SET_NAME, SetName, true},
    {M_SCENE_SET_DESCRIPTION, SetDescription, true},
    {M_SCENE_SET_LOCKED, SetLocked},
    {M_SCENE_SET_RECALL_FILTERS, SetRecallFilters},
};

} // namespace

const sSceneEdit *FindSceneEdit(UWORD Method)
{
    const auto Edit = std::ranges::find(EDITS, Method, &sSceneEdit::mMethod);
    return Edit == std::end(EDITS) ? nullptr : Edit;
}
