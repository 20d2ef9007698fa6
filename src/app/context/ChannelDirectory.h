#pragma once

#include "KnownChannel.h"

#include "app/hub/Coalescer.h"
#include "app/hub/ParamHub.h"
#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/Names.h"

#include <deque>

class cSystemManagerMixerConfigurationDiscovery;

/// All channels of one kind. Zones has one for each mix.
class cKnownChannels {
public:
    cKnownChannels(cKnownChannel::eKind Kind, int Count, const std::string &HubName, const sNamesAndColours &Names,
                   const sConnectedUnit &Unit);

    /// Any number will do: a channel that the unit does not have is one without name that does not exist.
    cKnownChannel &operator[](int Number) { return Number >= 0 && Number < Size() ? mChannels[Number] : mNobody; }
    int Size() const { return int(mChannels.size()); }
    auto begin() { return mChannels.begin(); }
    auto end() { return mChannels.end(); }

private:
    cParamHub mHub;
    std::deque<cKnownChannel> mChannels;
    cKnownChannel mNobody;
};

/// The channels of the connected unit. It turns each mixer configuration that the unit tells into news for the channels
/// that it concerns, and lets their blocks link as soon as it is known which there are.
class cChannelDirectory : public QObject {
    Q_OBJECT

public:
    cChannelDirectory(const sConnectedUnit &Unit, const cSystemManagerMixerConfigurationDiscovery &Configuration);

    /// The channel that the place is in.
    cKnownChannel &Of(sPlace Place) { return (Place.mKind == sPlace::INPUT ? mInputs : mZones)[Place.mChannel]; }

    cKnownChannels mInputs;
    cKnownChannels mZones;
    cKnownChannels mGroups;

signals:
    /// There are other channels, pairs or crossovers. The channels themselves have signalled before.
    void InputsChanged();
    void ZonesChanged();
    /// Comes at once, for each channel.
    void NameOrColourChanged(const cKnownChannel &Channel);
    /// The same for inputs and zones, once for a burst of changes.
    void AnyChannelChangedNameOrStereoStatus();
    /// Inputs that have blocks do so in their order.
    void InputCompleted(int Input);
    /// Comes once, when the last input and the last zone are completed.
    void Completed();

private:
    void InputsTold();
    void ZonesTold();
    /// False when that changes nothing.
    bool Apply(cKnownChannels &Channels, const std::vector<cKnownChannel::sUse> &Uses);
    void MakeLinks();
    void ChannelCompleted(const cKnownChannel &Channel);

    const sConnectedUnit &mUnit;
    const cSystemManagerMixerConfigurationDiscovery &mConfiguration;
    /// What the channels were last told. Where the unit tells something else, it has made their blocks anew.
    cMixerConfiguration mApplied;
    int mIncomplete = mInputs.Size() + mZones.Size();
    cCoalescer mNamesOrPairs{100, [this] { emit AnyChannelChangedNameOrStereoStatus(); }};
};
