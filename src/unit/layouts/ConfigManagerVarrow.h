#pragma once

#include "ConfigManager.h"
#include "RequestPaths.h"
#include "SceneNames.h"

#include "unit/objects/UnitFollower.h"

class cUserProfileManager;

namespace CustomController {

/// Hears how many automatic mic mixers the unit has.
class cConfigManagerParamInterface : public cNetObject {
public:
    explicit cConfigManagerParamInterface(std::function<void(UBYTE)> NumberOfAMMsChanged);
    ~cConfigManagerParamInterface() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;

private:
    const std::function<void(UBYTE)> mNumberOfAMMsChanged;
};

/// The configuration manager of a unit, with that unit's users, scenes and channels.
class cConfigManagerVarrow : public cConfigManager, private cUnitFollower {
public:
    cConfigManagerVarrow(const cUserProfileManager &Users, const cMixerConfigurationBase &Configuration,
                         sUnitFollowers &Followers);
    ~cConfigManagerVarrow() override { Unregister(); }

private:
    std::vector<cUserProfile> GetUserProfiles() const override;
    std::string GetSceneName(UWORD Scene) const override { return cSceneNames::GetSceneName(Scene); }
    sResolution GetNetObjectNameAndParameter(const std::string &Path) const override;

    void NewMixerConfiguration(const cMixerConfigurationBase &Configuration) override;
    void Reshape(const sUnitShape &Shape);

    const cUserProfileManager &mUserProfileManager;
    sUnitShape mShape;
    cSceneNames mSceneNames;
    cConfigManagerParamInterface mParamInterface{[this](UBYTE Count) { Reshape({mShape.mMixer, Count}); }};
};

} // namespace CustomController
