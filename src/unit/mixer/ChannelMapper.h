#pragma once

#include "MIDIReports.h"

#include "model/mixer/ChannelMapperBase.h"
#include "model/mixer/MixerConfiguration.h"
#include "unit/objects/Recall.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

#include <functional>
#include <map>
#include <mutex>
#include <optional>

/// A channel as other channels listen to it.
enum eAudioChannelType : UBYTE { INPUT_CHANNEL = 0, ZONE_CHANNEL = 1 };

/// "Channel Mapper", the unit's patch bay: which source feeds every patch point, and what other objects have chosen in
/// the FPGA's channel map.
class cChannelMapper : public cStoringObject<cChannelMapperBase> {
public:
    /// Called when the source of an input or of an insert return changes; may be null.
    using fSourceChanged = std::function<void(ePatchType Type, UBYTE Index)>;

    cChannelMapper(cNonVolatileStorageManager &Storage, const cMixerConfigurationBase &Configuration,
                   UBYTE NumberOfMicPreamps, const sRecall &Recall, fSourceChanged SourceChanged);
    ~cChannelMapper() override;

    /// From now on MIDI hears when an input has other preamp settings because it has another source.
    void ReportTo(cMIDIReports &Reports) { mMIDI = &Reports; }

    bool IsZone(int Mix) const { return Mix < mConfiguration.GetNumberOfZones(); }
    /// Whether something feeds the return; with only a send patched the channel keeps passing its own signal.
    bool IsInsertAssigned(ePatchType Type, UBYTE Index) const;

    /// The channel itself, or the left half of its pair.
    UBYTE SpeakerOf(eAudioChannelType Type, UBYTE Channel) const;
    /// Lets a dynamics processor listen to another channel. False, with a trace, when the unit can't patch that.
    bool SetSideChainSelect(bool Second, eAudioChannelType DestinationType, UBYTE Destination,
                            eAudioChannelType SourceType, UBYTE Source);
    /// The channel that was last patched to a side chain.
    using tKey = std::pair<eAudioChannelType, UBYTE>;
    std::optional<tKey> GetSideChainKey(bool Second, eAudioChannelType Type, UBYTE Channel) const;

    /// Inputs whose digital gain the channel map holds.
    enum eInputTable { UNIT_INPUTS, TETHER_INPUTS, IO_PORT_INPUTS, NUMBER_OF_INPUT_TABLES };
    void SetUnitInputGain(UWORD Input, GAIN Gain);
    void SetInputCoefficient(eInputTable Table, UWORD Input, ULONG Coefficient);
    /// True once after a coefficient of the input has changed.
    bool TakeChangedCoefficient(eInputTable Table, UWORD Input, ULONG &Coefficient);

    /// What the monitor bus carries.
    enum eMonitorSource { SILENCE, INPUT_LISTENS, FIRST_MIX_LISTENS, SECOND_MIX_LISTENS };
    void SetMonitorSource(eMonitorSource Source) { mMonitorSource = Source; }
    eMonitorSource GetMonitorSource() const { return mMonitorSource; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    struct sInputGain {
        ULONG mCoefficient = 0;
        bool mChanged = false;
    };

    /// Takes the sources that there are; false when one was not. In place of one that the unit doesn't have, a scene,
    /// which then comes from another model, leaves nothing.
    bool SetTable(ePatchType Type, cFieldReader &Reader, int Entries, bool &Changed, bool IsOfScene = false);
    bool SetSource(ePatchType Type, int Index, sAudioSource Source, bool &Changed, bool IsOfScene);
    int WaysOf(int Zone) const;
    /// A recall leaves alone the outputs and inserts of zones that the scene has not, and the outputs of a zone that
    /// has got another crossover since: a tweeter would play what was meant for another loudspeaker.
    bool IsLeftAlone(ePatchType Type, int Index, const sAudioSource &OfScene) const;
    void PackTable(ePatchType Type);

    const cMixerConfigurationBase &mConfiguration;
    const sRecall &mRecall;
    const fSourceChanged mSourceChanged;
    cMIDIReports *mMIDI = nullptr;
    cStoredBlock mBlock;
    std::map<std::tuple<bool, eAudioChannelType, UBYTE>, tKey> mSideChainKeys;
    eMonitorSource mMonitorSource = SILENCE;

    std::mutex mInputGainsMutex;
    std::vector<sInputGain> mInputGains[NUMBER_OF_INPUT_TABLES];
};
