#pragma once

#include "unit/mixer/MIDIReports.h"

#include <map>
#include <memory>
#include <span>

class cAnalogueInput;
class cChannelMapper;
class cInputChannel;
class cInputDriverBase;
class cMixer;
class cMixerConfigurationBase;
class cNameColourManager;
class cSendMatrix;

/// The audio objects as MIDI sees them: which values there are, and how each is read and set.
struct sMIDITargets {
    /// Lets them all report.
    void ReportTo(cMIDIReports &Reports) const;

    bool Has(eStripKind Kind, int Strip) const;
    bool Has(const sMIDITarget &Target) const;
    /// What speaks for the target: levels and mutes of a stereo pair are those of its left member.
    sMIDITarget LeftOf(sMIDITarget Target) const;
    /// Call both only for a target that there is. An input without a preamp reads as the lowest gain, and takes
    /// nothing.
    int Get(const sMIDITarget &Target) const;
    void Set(const sMIDITarget &Target, int Value) const;

    cSendMatrix &SendsOf(eStripKind Kind) const;
    cAnalogueInput *PreampOf(int Input) const;
    /// The selector of the zone's pair; null for a zone that no unit has.
    cSourceSelectorController *SelectorOf(int Zone) const;

    const cMixerConfigurationBase &mConfiguration;
    cChannelMapper &mPatchBay;
    cMixer &mMixer;
    cSendMatrix &mZoneSends;
    std::span<const std::unique_ptr<cInputChannel>> mInputs;
    std::span<const std::unique_ptr<cSourceSelectorController>> mSelectors;
    /// By eStripKind.
    const cNameColourManager *mNames[NUMBER_OF_STRIP_KINDS];
    std::map<eAudioSourceType, cInputDriverBase *> mPreamps = {};
};
