#pragma once

#include "Recall.h"

class cMixerConfigurationBase;
class cUnitFollower;

/// The followers of one unit, with the recall that its objects look up. The list outlives them.
struct sUnitFollowers : std::vector<cUnitFollower *> {
    sRecall mRecall;
};

/// What follows the unit's stereo pairs and zones. To derive from it is all that it takes: the unit tells its followers
/// in the order in which they were made, after the channels and matrices have changed.
class cUnitFollower {
public:
    cUnitFollower(const cUnitFollower &) = delete;
    cUnitFollower &operator=(const cUnitFollower &) = delete;

    /// One pair has begun or ended; NewMixerConfiguration comes after the last.
    virtual void InputStereoChanged(UBYTE /*Pair*/) { }
    virtual void ZoneStereoChanged(UBYTE /*Pair*/) { }
    /// Pairs, zones or crossover ways have changed.
    virtual void NewMixerConfiguration(const cMixerConfigurationBase &) { }

protected:
    explicit cUnitFollower(sUnitFollowers &Followers) : mFollowers(Followers) { mFollowers.push_back(this); }
    ~cUnitFollower() { std::erase(mFollowers, this); }

    sUnitFollowers &mFollowers;
};
