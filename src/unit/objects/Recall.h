#pragma once

#include "model/protocol/Mixer.h"
#include "model/protocol/XOver.h"
#include "model/scenes/UnitSceneSafesOrRecallFilter.h"

#include <bitset>
#include <numeric>
#include <vector>

/// What the unit's objects look up while they get their states back. At all other times it is as new, and a state that
/// they are sent applies whole.
struct sRecall {
    using tChannels = std::bitset<nMixer::MOST_MIXES>;

    /// Behind the scene's zones come the mixes that were crossover ways when it was stored.
    int EndOfWays() const { return std::accumulate(mWays.begin(), mWays.end(), Zones()); }
    int Zones() const { return int(mWays.size()); }

    bool mIsUnderWay = false;
    /// Levels take their fade times. Those of an undo jump.
    bool mGlides = false;
    cUnitSceneSafesOrRecallFilter mFilter;
    /// The crossover ways of each zone that the scene has. All that belongs to other zones is left alone.
    std::vector<int> mWays = std::vector<int>(nMixer::MOST_MIXES, nXOver::ANY_WAYS);
    /// The zones that were heard when the recall began.
    tChannels mHeardZones = ~tChannels();
    /// Inputs that play something else since then.
    tChannels mNewSources;
    /// Zones whose levels stay: their noise compensators have found them.
    tChannels mKeptLevels;
};
