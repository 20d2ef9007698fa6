#pragma once

#include "base/Types.h"

#include <vector>

class cMixerConfigurationBase;
class cUnitSceneSafesOrRecallFilter;

/// What follows the unit's stereo pairs, zones and recall flags. To derive from it is all that it takes: the unit tells
/// its followers in the order in which they were made, after the channels and matrices have changed.
class cUnitFollower {
public:
    /// Those of one unit; it outlives them.
    using tList = std::vector<cUnitFollower *>;

    cUnitFollower(const cUnitFollower &) = delete;
    cUnitFollower &operator=(const cUnitFollower &) = delete;

    /// One pair has begun or ended; NewMixerConfiguration comes after the last.
    virtual void InputStereoChanged(UBYTE /*Pair*/) { }
    virtual void ZoneStereoChanged(UBYTE /*Pair*/) { }
    /// Pairs, zones or crossover ways have changed.
    virtual void NewMixerConfiguration(const cMixerConfigurationBase &) { }
    /// Before every recall: what has no flag in the filter is to ignore it. The filter lives as long as the unit.
    virtual void SetRecallFilters(const cUnitSceneSafesOrRecallFilter & /*Filter*/) { }

protected:
    explicit cUnitFollower(tList &Followers) : mFollowers(Followers) { mFollowers.push_back(this); }
    ~cUnitFollower() { std::erase(mFollowers, this); }

private:
    tList &mFollowers;
};
