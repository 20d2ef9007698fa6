#pragma once

#include "unit/channels/InputChannel.h"
#include "unit/channels/MixChannel.h"
#include "unit/channels/NameColourManager.h"
#include "unit/metering/MeteringDriver.h"
#include "unit/metering/UnitMeteringRepeater.h"
#include "unit/mixer/AmbientNoiseCompensator.h"
#include "unit/mixer/ChannelMapper.h"
#include "unit/mixer/ExpanderReturnMixer.h"
#include "unit/mixer/Mixer.h"
#include "unit/mixer/MixerConfigurationNonVolatile.h"
#include "unit/mixer/MixMixer.h"
#include "unit/mixer/MonitorManager.h"
#include "unit/mixer/MultiPriorityDucker.h"
#include "unit/mixer/OutputPolarity.h"
#include "unit/mixer/SignalGenerator.h"
#include "unit/mixer/SourceSelectorController.h"
#include "unit/mixer/UnitMicPreInputDriver.h"
#include "unit/processing/DelaySettings.h"
#include "unit/processing/XOverLevelControl.h"

#include <map>

class cAutoMicMixer;
struct sMIDITargets;

/// The unit's audio objects. They are kept in step with the mixer configuration.
///
/// The members are the building plan: they are made in this order, each with its place in stored memory, and deleted in
/// reverse.
class cAudioCoreDM {
public:
    cAudioCoreDM(nZemUnitType::eZemUnitType UnitType, cNonVolatileStorageManager &Storage, cFDSPDriver &FDSPDriver,
                 cFPGADelayUnitBase &DelayUnit, cUnitMicPreInputDriver &MicPreamps, cMixerConfigurationFollower &Unit,
                 sUnitFollowers &Followers);
    ~cAudioCoreDM();

    /// Inputs, and as many mixes.
    static UBYTE NumberOfChannels(nZemUnitType::eZemUnitType UnitType);

    cMixerConfigurationNonVolatile &GetMixerConfiguration() { return mMixerConfiguration; }
    cMeteringDriverBase &GetMeteringDriver() { return mMeteringDriver; }
    cChannelMapper &GetChannelMapper() { return mChannelMapper; }
    cMonitorManager &GetMonitor() { return mMonitor.Object(); }
    cMixMixer &GetMixMixer() { return mMixMixer; }
    cSourceSelectorController &GetSourceSelector(int Zone) { return *mSourceSelectors[std::size_t(Zone)]; }
    sMIDITargets GetMIDITargets();

    /// The hardware's tick.
    void TickEvent();

    void InputStereoChanged(UBYTE Pair);
    void ZoneStereoChanged(UBYTE Pair);
    /// Takes down what hangs on the mixes; MixerConfigChanged builds it again.
    void MixerConfigAboutToChange();
    void MixerConfigChanged();
    /// When the rebuilt mixes have their settings back.
    void SettingsAreBack();

    /// Adds to the recall what must be known of the unit before it changes.
    void RecallBegins();

private:
    /// Objects that pages see for a channel or for a stereo pair, by its left channel.
    using tIntermediates = std::map<int, std::vector<std::unique_ptr<cNetObject>>>;

    void CreateInputIntermediates(int Input);
    void CreateMixChannels();
    void CreateZoneIntermediates(int Zone);
    /// What the right halves of pairs take over, and keep. Their blocks follow through the intermediates.
    void InputPairChanged(UBYTE Pair);
    void ZonePairChanged(UBYTE Pair);
    void RefreshSideChainSources();
    void LinkXOverLevels();
    void SourceChanged(cChannelMapper::ePatchType Type, UBYTE Channel);
    /// Tells an insert whether its return is patched.
    void AssignInsert(cChannelMapper::ePatchType Return, UBYTE Channel);

    cNonVolatileStorageManager &mStorage;
    cFPGADelayUnitBase &mDelayUnit;
    cUnitMicPreInputDriver &mMicPreamps;
    sRecall &mRecall;

    cMixerConfigurationNonVolatile mMixerConfiguration;
    cChannelMapper mChannelMapper;
    cFPGAInputProc mInputProc;
    cFPGAMixProc mMixProc;
    cFPGAMonitorProc mMonitorProc;
    cFPGADynProc mDynamicsProc;
    cFPGAMixer mFPGAMixer;
    cMeteringDriverBase mMeteringDriver;
    cMultiPriorityDucker mDucker;
    cMixer mMixer;
    cMixMixer mMixMixer;
    cExpanderReturnMixer mExpanderReturnMixer;
    cNameColourManager mInputNames;
    cNameColourManager mZoneNames;
    cNameColourManager mGroupNames;
    cOutputPolarity mOutputPolarity;
    cDirectOutputGlobal mDirectOutputs;
    cDelaySettings mDelaySettings;
    cMonitorManagerDriver mMonitor;
    cUnitMeteringRepeater mMeteringRepeater;

    std::vector<std::unique_ptr<cInputChannel>> mInputChannels;
    tIntermediates mInputIntermediates;

    /// What zones and ways there were before their last change.
    std::optional<cMixerConfiguration> mConfigurationBefore;
    /// Rebuilt mix channels take their old places in stored memory.
    std::size_t mMixChannelsAddress;
    std::vector<sMixUse> mMixUses;
    std::vector<std::unique_ptr<cMixChannel>> mMixChannels;
    /// Those of a zone's crossover ways are with the zone's own.
    tIntermediates mZoneIntermediates;
    std::vector<std::unique_ptr<cXOverLevelControl>> mXOverLevels;

    std::vector<std::unique_ptr<cSignalGeneratorDriver>> mSignalGenerators;
    std::unique_ptr<cAutoMicMixer> mAutoMicMixer;
    std::vector<std::unique_ptr<cSourceSelectorController>> mSourceSelectors;
    std::vector<std::unique_ptr<cAmbientNoiseCompensator>> mAmbientCompensators;
};
