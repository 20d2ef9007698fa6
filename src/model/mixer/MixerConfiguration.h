#pragma once

#include "model/protocol/MixerConfiguration.h"
#include "model/protocol/XOver.h"

#include <cstddef>
#include <span>

class cZuNetMessage;

/// How a unit's mixer is divided: its first mixes are zones, the next ones carry the crossover ways of the zones.
/// Inputs 2p and 2p + 1 are pair p, and so are zones; each pair is stereo or two mono channels. Whoever derives
/// supplies the memory for the values, which may lie in stored memory.
class cMixerConfigurationBase {
public:
    /// The ways that the crossover of one zone can have.
    static constexpr int MOST_XOVER_WAYS = nXOver::MOST_WAYS;

    virtual ~cMixerConfigurationBase() = default;
    cMixerConfigurationBase(const cMixerConfigurationBase &) = delete;
    /// Takes the values, not the sizes.
    cMixerConfigurationBase &operator=(const cMixerConfigurationBase &Other);
    bool operator==(const cMixerConfigurationBase &Other) const;

    UBYTE GetNumberOfInputs() const { return mNumberOfInputs; }
    UBYTE GetNumberOfMixes() const { return mNumberOfMixes; }
    UBYTE GetNumberOfZones() const { return *mNumberOfZones; }
    /// What the unit does not have is mono and has no crossover ways.
    bool IsInputPairStereo(int Pair) const { return ValueOf(mInputStereoPairs, Pair); }
    /// Only two zones make a pair: not the last zone with the mix behind it, and no mixes that carry ways.
    bool IsZonePairStereo(int Pair) const { return GetZonePairFlag(Pair) && 2 * Pair + 1 < *mNumberOfZones; }
    /// The pair's flag as it was set, travels and is stored, whether there are such zones or not.
    bool GetZonePairFlag(int Pair) const { return ValueOf(mZoneStereoPairs, Pair); }
    bool IsInputStereoLeft(int Input) const { return Input % 2 == 0 && IsInputPairStereo(Input / 2); }
    bool IsInputStereoRight(int Input) const { return Input % 2 == 1 && IsInputPairStereo(Input / 2); }
    bool IsZoneStereoLeft(int Zone) const { return Zone % 2 == 0 && IsZonePairStereo(Zone / 2); }
    bool IsZoneStereoRight(int Zone) const { return Zone % 2 == 1 && IsZonePairStereo(Zone / 2); }
    /// The ways of a stereo pair are those of its left zone.
    UBYTE GetXOverWays(int Zone) const { return ValueOf(mXOverWays, Zone); }

    void SetNumberOfZones(UBYTE NumberOfZones) { *mNumberOfZones = NumberOfZones; }
    void SetInputPairStereo(UBYTE Pair, bool Stereo) { mInputStereoPairs[Pair] = Stereo; }
    void SetZonePairStereo(UBYTE Pair, bool Stereo) { mZoneStereoPairs[Pair] = Stereo; }
    void SetXOverWays(UBYTE Zone, UBYTE Ways) { mXOverWays[Zone] = Ways; }

    /// Whether no zone has too many crossover ways, and the mixes behind the zones suffice for all of them.
    bool IsConfigValid() const;
    /// The mix that carries a crossover way of a zone.
    UBYTE GetMixNumberForXOver(UBYTE Zone, UBYTE Way) const;

    /// The values of the two parameters of nMixerConfiguration: zones, their pairs and their
    /// ways, and the pairs of inputs. AtOnce tells the unit to apply new zones without keeping its settings.
    void PackZones(cZuNetMessage &Message, bool AtOnce = false) const;
    void PackInputPairs(cZuNetMessage &Message) const;
    /// False, with an error trace and nothing changed, for a short message or more zones than mixes.
    bool UnpackZones(const cZuNetMessage &Message, bool *AtOnce = nullptr);
    bool UnpackInputPairs(const cZuNetMessage &Message);

protected:
    cMixerConfigurationBase(UBYTE NumberOfInputs, UBYTE NumberOfMixes)
        : mNumberOfInputs(NumberOfInputs), mNumberOfMixes(NumberOfMixes)
    {
    }

    /// One value, a flag for each pair of inputs, one for each pair of mixes, and a value for each mix. Call it before
    /// anything else.
    void SetMemory(UBYTE *NumberOfZones, bool *InputStereoPairs, bool *ZoneStereoPairs, UBYTE *XOverWays);

private:
    template <class tValue>
    static tValue ValueOf(std::span<tValue> Values, int Index)
    {
        return Index >= 0 && std::size_t(Index) < Values.size() ? Values[std::size_t(Index)] : tValue();
    }

    int NumberOfXOverMixes(int NumberOfZones) const;

    const UBYTE mNumberOfInputs;
    const UBYTE mNumberOfMixes;
    UBYTE *mNumberOfZones = nullptr;
    std::span<bool> mInputStereoPairs;
    std::span<bool> mZoneStereoPairs;
    std::span<UBYTE> mXOverWays;
};

/// A configuration with memory of its own. A new one has no zones.
class cMixerConfiguration : public cMixerConfigurationBase {
public:
    cMixerConfiguration(UBYTE NumberOfInputs, UBYTE NumberOfMixes);
    explicit cMixerConfiguration(const cMixerConfigurationBase &Other);
    cMixerConfiguration(const cMixerConfiguration &Other);
    cMixerConfiguration &operator=(const cMixerConfigurationBase &Other);
    cMixerConfiguration &operator=(const cMixerConfiguration &Other);

private:
    static constexpr std::size_t MOST_CHANNELS = 256;

    UBYTE mZones = 0;
    bool mInputPairs[MOST_CHANNELS / 2] = {};
    bool mZonePairs[MOST_CHANNELS / 2] = {};
    UBYTE mWays[MOST_CHANNELS] = {};
};
