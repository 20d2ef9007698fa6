#include "ConfigManagerVarrow.h"

#include "base/FileLocations.h"
#include "model/protocol/Users.h"
#include "unit/services/UserProfileManager.h"
#include "zunet/objects/SystemBuilder.h"

namespace CustomController {

cConfigManagerParamInterface::cConfigManagerParamInterface(std::function<void(UBYTE)> NumberOfAMMsChanged)
    : cNetObject("Custom Controller Config Manager Param Interface", 0),
      mNumberOfAMMsChanged(std::move(NumberOfAMMsChanged))
{
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = nAutoMicMixer::NUMBER_OF_AMMS.mId,
                                          .mDestParam = PARAMETER_BASE,
                                          .mSourcePath = nAutoMicMixer::OBJECT.mName,
                                          .mDestinationPath = GetName(),
                                          .mSync = true});
}

void cConfigManagerParamInterface::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != PARAMETER_BASE)
        cNetObject::EntrypointMessage(Message);
    else if (UBYTE Count = 0; Message.GetValues(Count))
        mNumberOfAMMsChanged(Count);
}

cConfigManagerVarrow::cConfigManagerVarrow(const cUserProfileManager &Users,
                                           const cMixerConfigurationBase &Configuration, sUnitFollowers &Followers)
    : cConfigManager(cFileLocations::CustomControllerConfigPath()), cUnitFollower(Followers),
      mUserProfileManager(Users), mShape{cMixerConfiguration(Configuration)}
{
    const auto Follow = [this](UWORD OfScenes, const sWordParameter &Own) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = OfScenes,
                                              .mDestParam = Own.mId,
                                              .mSourcePath = nScenes::OBJECT.mName,
                                              .mDestinationPath = GetName(),
                                              .mSync = OfScenes == P_SCENE_CURRENT});
    };
    Follow(P_SCENE_CURRENT, LAST_RECALLED_SCENE);
    Follow(P_SCENE_LAST_EMBEDDED_RECALL, LAST_RECALLED_SCENE);
    Follow(P_SCENE_HEADER_CHANGED, SCENE_HEADER_CHANGED);
}

std::vector<cUserProfile> cConfigManagerVarrow::GetUserProfiles() const
{
    std::vector<cUserProfile> Profiles;
    for (int User = 0; User < nUsers::USERS; ++User)
        Profiles.push_back(mUserProfileManager.GetUserProfile(User));
    return Profiles;
}

sResolution cConfigManagerVarrow::GetNetObjectNameAndParameter(const std::string &Path) const
{
    return ResolveRequestPath(Path, mShape);
}

void cConfigManagerVarrow::NewMixerConfiguration(const cMixerConfigurationBase &Configuration)
{
    Reshape({cMixerConfiguration(Configuration), mShape.mNumberOfAMMs});
}

void cConfigManagerVarrow::Reshape(const sUnitShape &Shape)
{
    const sUnitShape Before = std::exchange(mShape, Shape);
    SendNameParamChanges([&](const std::string &Path) { return ResolveRequestPath(Path, Before); });
}

} // namespace CustomController
