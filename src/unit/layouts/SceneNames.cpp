#include "SceneNames.h"

#include "model/layouts/ConfigRecords.h"
#include "model/scenes/SceneHeader.h"
#include "unit/scenes/UnitSceneStorageManager.h"
#include "zunet/objects/SystemBuilder.h"

namespace CustomController {

cSceneNames::cSceneNames() : cNetObject(SCENE_NAMES.mName, SCENE_NAMES.mParameters)
{
    gSystemBuilder->AddLinkCommandToList({P_SCENE_HEADER_CHANGED, RENAMED_SCENE.mId, nScenes::OBJECT.mName, GetName()});
}

std::string cSceneNames::GetSceneName(UWORD Scene)
{
    cSceneHeader Header;
    if (Scene >= NUMBER_OF_SCENES || !cUnitSceneStorageManager::LoadSceneHeader(Scene, Header))
        return {};
    return Header.mName;
}

void cSceneNames::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != RENAMED_SCENE.mId)
        return cNetObject::EntrypointMessage(Message);
    UWORD Scene = NO_SCENE;
    if (Message.mLength != sizeof Scene || !Message.GetValues(Scene) || !mNames.contains(Scene))
        return;
    const std::string Name = GetSceneName(Scene);
    if (std::exchange(mNames[Scene], Name) != Name)
        InformEverybody(SCENE_NAME[Scene].mId, sText{Name});
}

void cSceneNames::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const std::optional<int> Scene = SCENE_NAME.IndexOf(SourceMethod);
    if (!Scene)
        return cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    if (!mNames.contains(*Scene))
        mNames[*Scene] = GetSceneName(UWORD(*Scene));
    SendValues(ConnectionId, Handle, DestinationMethod, sText{mNames[*Scene]});
}

} // namespace CustomController
