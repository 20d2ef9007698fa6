/*
 * Works out what each output mix carries, names its blocks accordingly and ties them to the recall
 * filter of their zone. The first mixes carry the zones one to one; a later one is looked up among
 * the crossover ways, and stays unused if no way claims it.
 */
#include "MixChannel.h"

#include "base/FormatText.h"
#include "unit/processing/XOverIntermediate.h"

sMixUse sMixUse::Of(int Mix, const cMixerConfigurationBase &Configuration)
{
    if (Mix < Configuration.GetNumberOfZones())
        return {Mix, -1, 0};
    for (int Zone = 0; Zone < Configuration.GetNumberOfZones(); ++Zone) {
        // A stereo pair has the ways of its left zone.
        const int Ways = Configuration.GetXOverWays(Configuration.IsZoneStereoRight(Zone) ? Zone - 1 : Zone);
        for (int Way = 0; Way < Ways; ++Way) {
            if (Configuration.GetMixNumberForXOver(UBYTE(Zone), UBYTE(Way)) == Mix)
                return {Zone, Way, Ways};
        }
    }
    return {};
}

std::string sMixUse::NameOf(const sBlocks &Blocks, int Mix) const
{
    if (IsZone() || IsXOverWay())
        return Blocks[Place()].Name(Place());
    // Keeps what stands before the last "Zone" of the prefix, so mix 20 ends in "Unused Mix 21".
    // Without that word rfind gives npos, and the whole prefix stays.
    const std::string OfZone = Blocks.mOfZone.mPrefix;
    return OfZone.substr(0, OfZone.rfind("Zone")) + FormatText("Unused Mix %02d", Mix + 1);
}

cMixChannel::cMixChannel(UBYTE Mix, const sMixUse &Use, bool Stereo, const sMixChannelParts &Parts, bool LoadDefaults)
    : mMix(Mix), mUse(Use), mStereoAtFirst(Stereo), mLoadDefaults(LoadDefaults), mParts(Parts)
{
    mProcessor.ForceUpdate();
    // An unused mix has zone -1, which is no index into mMixes, so its blocks get no flag here.
    if (Use.mZone < 0)
        return;
    const tFilter &Filter = Parts.mRecall.mFilter.mMixes[Use.mZone];
    // The blocks of a way, apart from the insert, follow eSpeakerProcessing instead of their own
    // entries.
    for (const auto &[Object, Entry] : mBlocks) {
        // Every recall sets the insert of a crossover way.
        if (!Use.IsXOverWay() || Entry != Filter.eInserts)
            Object.SetRecallFlag(Filter[Use.IsXOverWay() ? Filter.eSpeakerProcessing : Entry]);
    }
}

void cMixChannel::Reset()
{
    for (const sRecalledBlock &Block : mBlocks)
        Block.mObject.Reset();
}

std::unique_ptr<cNetObject> cMixChannel::CreateXOverIntermediate(int Zone, int Ways, bool Stereo)
{
    const auto Equalisers = [&](int OfZone) {
        std::vector<std::string> Names;
        for (int Way = 0; Way < Ways; ++Way)
            Names.push_back(nParametricEQ::OF_WAY.Name(sPlace::Way(OfZone, Way, Ways)));
        return Names;
    };
    return std::make_unique<cXOverIntermediate>(nXOver::OF_ZONE.Intermediate(Zone), Equalisers(Zone),
                                                Stereo ? Equalisers(Zone + 1) : std::vector<std::string>());
}
