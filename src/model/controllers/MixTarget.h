#pragma once

#include "SoftControlSetting.h"

#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/Metering.h"
#include "model/protocol/Names.h"

#include <vector>

/// An input, a zone or a control group.
struct sMixChannel {
    enum eKind : UBYTE { INPUT, ZONE, GROUP };

    eKind mKind = INPUT;
    int mNumber = 0;

    /// The right half of a stereo pair does not exist: the left one speaks for it.
    bool Exists(const cMixerConfigurationBase &Configuration) const;
    /// Where its name and colour are, at mNumber.
    const sNamesAndColours &Names() const;
    /// What it puts out: two meters for a stereo pair, none for a group.
    std::vector<sMeterParameter> Meters(const cMixerConfigurationBase &Configuration) const;
};

/// Something in the mixer that has a level and a mute.
struct sMixTarget {
    enum eKind : UBYTE { INPUT, ZONE, GROUP, INPUT_CROSSPOINT, ZONE_CROSSPOINT };

    eKind mKind = INPUT;
    /// Of a crosspoint A is where the signal comes from, B the zone that it goes to.
    int mChannelA = 0;
    int mChannelB = 0;

    /// What a mute or level function works; none for other functions.
    static std::optional<sMixTarget> Of(const cSoftControlSetting &Setting);

    bool IsCrosspoint() const { return mKind >= INPUT_CROSSPOINT; }
    /// A, and for a crosspoint B.
    std::vector<sMixChannel> Channels() const;
    bool Exists(const cMixerConfigurationBase &Configuration) const;

    /// The object that has the two parameters.
    const char *Object() const;
    sGainParameter Level() const;
    sFlagParameter Mute() const;
};

/// A function of a key that works an sMixTarget.
struct sMixFunction {
    /// LEVEL needs up and down keys.
    enum eAction : UBYTE { MUTE, LEVEL_UP, LEVEL_DOWN, LEVEL };

    sMixTarget::eKind mTarget;
    eAction mAction;

    static std::optional<sMixFunction> Of(cSoftControlSetting::eSoftControlFunction Function);
};
