#pragma once

#include "model/protocol/CustomIPSend.h"
#include "model/protocol/EmbeddedRecall.h"
#include "model/protocol/Playback.h"
#include "model/protocol/SceneMIDI.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

class cMixerConfigurationBase;
class cSceneData;

/// The one object of which a scene can hold several states.
inline constexpr const char *EMBEDDED_RECALL = nEmbeddedRecall::OBJECT.mName;
/// What people add to a scene themselves, for its recall to do. It stays when the scene is stored anew.
inline constexpr std::string_view ADDED_BY_HAND[] = {EMBEDDED_RECALL, nSceneMIDI::OBJECT.mName,
                                                     nCustomIPSend::OBJECT.mName, nPlayback::OBJECT.mName};

/// What an object gets to bring its state in a stored scene up to date: nothing, that state, or also the one from when
/// the changes began.
enum eSceneUpdate { UPDATE_WITHOUT_STATE, UPDATE_ABSOLUTE, UPDATE_RELATIVE };

struct sSceneObjectName {
    std::string mName;
    eSceneUpdate mUpdate = UPDATE_WITHOUT_STATE;
};

/// The objects whose state makes up a scene, in the order in which it is stored and recalled. The current settings hold
/// some more. Not every unit has all of them.
std::vector<sSceneObjectName> ObjectsOfScenes(const cMixerConfigurationBase &Configuration, bool CurrentSettings);

/// Those that scenes can lack when they come from another model, or when there are more zones now or later.
std::vector<std::string> ObjectsThatScenesMayLack(const cMixerConfigurationBase &Configuration);

/// How many crossover ways each zone had when the states were taken. All zones, with nXOver::ANY_WAYS, when they hold
/// nothing of zones.
std::vector<int> WaysOf(const cSceneData &States);

/// The blocks in the right halves of stereo pairs that take all their settings from the left ones.
std::set<std::string, std::less<>> FollowersInPairs(const cMixerConfigurationBase &Configuration);
