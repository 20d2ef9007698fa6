#include "MixChannel.h"

#include "base/FormatText.h"
#include "unit/processing/XOverIntermediate.h"

namespace {

/// What pages see of one block, for a mix or for a stereo pair.
template <class tIntermediate, class... tArguments>
std::unique_ptr<cNetObject> Intermediate(const sBlocks &Blocks, const sMixUse &Left, const sMixUse *Right,
                                         const tArguments &...Arguments)
{
    return std::make_unique<tIntermediate>(Blocks[Left.Place()].Intermediate(Left.Place()), Left.NameOf(Blocks),
                                           Right ? Right->NameOf(Blocks) : std::string(), Arguments...);
}

} // namespace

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
    const std::string OfZone = Blocks.mOfZone.mPrefix;
    return OfZone.substr(0, OfZone.rfind("Zone")) + FormatText("Unused Mix %02d", Mix + 1);
}

cMixChannel::cMixChannel(UBYTE Mix, const sMixUse &Use, bool Stereo, const sMixChannelParts &Parts, bool LoadDefaults)
    : mInsert(Use.NameOf(nInsert::OF_MIXES, Mix), Parts.mStorage, Parts.mProcessor,
              {cFPGAMixProc::GetAddress(Mix, MIX_INSERT_SEND), cFPGAMixProc::GetAddress(Mix, MIX_INSERT_RETURN),
               cFPGAMixProc::GetAddress(Mix, MIX_INSERT_BYPASS)},
              LoadDefaults),
      mParametricEQ(
          Use.NameOf(nParametricEQ::BLOCKS, Mix), Parts.mStorage, Parts.mProcessor,
          cFPGAMixProc::GetAddress(Mix, MIX_PARAMETRIC_EQ),
          {.mLoadDefaults = LoadDefaults, .mXOverWays = UBYTE(Use.mWays), .mXOverWay = UBYTE(std::max(Use.mWay, 0))}),
      mSecondParametricEQ(Use.NameOf(nParametricEQ::SECOND_BLOCKS, Mix), Parts.mStorage, Parts.mProcessor,
                          cFPGAMixProc::GetAddress(Mix, MIX_GRAPHIC_EQ),
                          {.mLoadDefaults = LoadDefaults, .mEnabled = false}),
      mGraphicEQ(Use.NameOf(nGraphicEQ::BLOCKS, Mix), Parts.mStorage, Parts.mProcessor,
                 {cFPGAMixProc::GetAddress(Mix, MIX_GRAPHIC_EQ), cFPGAMixProc::GetAddress(Mix, MIX_GRAPHIC_EQ_DRY),
                  cFPGAMixProc::GetAddress(Mix, MIX_GRAPHIC_EQ_WET)},
                 mSecondParametricEQ.Object(), LoadDefaults),
      mCompressor(Use.NameOf(nCompressor::BLOCKS, Mix), Parts.mStorage, Parts.mProcessor,
                  *Parts.mProcessor.GetCompressorParamAddressList(Mix),
                  cFPGAMixProc::GetAddress(Mix, MIX_COMPRESSOR_SIDE_CHAIN), LoadDefaults),
      mCompressorSource(Use.NameOf(nSideChain::SOURCE_OF_COMPRESSOR, Mix), Parts.mChannelMapper,
                        {ZONE_CHANNEL, Mix, true, cFPGAMixProc::COMPRESSOR_SIDE_CHAIN_STEREO_FLAG,
                         cFPGAMixProc::COMPRESSOR_SIDE_CHAIN_SELF_KEYED_FLAG},
                        Stereo, Parts.mStorage, Parts.mProcessor, LoadDefaults),
      mDelay(Use.NameOf(nDelay::BLOCKS, Mix), Parts.mDelayUnit, UWORD(cFPGADelayUnitBase::FIRST_MIX_CHANNEL + Mix),
             Parts.mStorage, LoadDefaults),
      mLimiter(Use.NameOf(nLimiter::BLOCKS, Mix), Parts.mStorage, Parts.mProcessor,
               {cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_THRESHOLD), cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_BYPASS),
                cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_ATTACK), cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_RELEASE)},
               LoadDefaults)
{
    Parts.mProcessor.ForceUpdate();
}

void cMixChannel::Reset()
{
    mParametricEQ.Reset();
    mSecondParametricEQ.Reset();
    mGraphicEQ.Reset();
    mCompressor.Reset();
    mCompressorSource.Reset();
    mInsert.Reset();
    mDelay.Reset();
    mLimiter.Reset();
}

void cMixChannel::SetRecallFilter(const sMixSceneSafeRecallFilter &Filter)
{
    mInsert.SetRecallFilter(Filter[Filter.eInserts]);
    mParametricEQ.SetRecallFilter(Filter[Filter.ePEQ]);
    mSecondParametricEQ.SetRecallFilter(Filter[Filter.eGEQ]);
    mGraphicEQ.SetRecallFilter(Filter[Filter.eGEQ]);
    mCompressor.SetRecallFilter(Filter[Filter.eCompressor]);
    mCompressorSource.SetRecallFilter(Filter[Filter.eCompressor]);
    mDelay.SetRecallFilter(Filter[Filter.eDelay]);
    mLimiter.SetRecallFilter(Filter[Filter.eLimiter]);
}

void cMixChannel::SetRecallFilter(bool Recalled)
{
    mParametricEQ.SetRecallFilter(Recalled);
    mSecondParametricEQ.SetRecallFilter(Recalled);
    mGraphicEQ.SetRecallFilter(Recalled);
    mCompressor.SetRecallFilter(Recalled);
    mCompressorSource.SetRecallFilter(Recalled);
    mDelay.SetRecallFilter(Recalled);
    mLimiter.SetRecallFilter(Recalled);
}

std::vector<std::unique_ptr<cNetObject>> cMixChannel::CreateIntermediates(const sMixUse &Use, const sMixUse *Right)
{
    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    const auto Add = [&](std::unique_ptr<cNetObject> Object) { Intermediates.push_back(std::move(Object)); };
    Add(Intermediate<cLinkedIntermediate>(nDelay::BLOCKS, Use, Right, cDelay::TABLE));
    Add(Intermediate<cLinkedIntermediate>(nLimiter::BLOCKS, Use, Right, cLimiter::TABLE));
    Add(Intermediate<cParametricEqIntermediate>(nParametricEQ::SECOND_BLOCKS, Use, Right));
    Add(Intermediate<cGraphicEqIntermediate>(nGraphicEQ::BLOCKS, Use, Right));
    // Of a crossover way the equaliser belongs to the crossover, and the compressor is not used.
    if (Use.IsZone()) {
        Add(Intermediate<cParametricEqIntermediate>(nParametricEQ::BLOCKS, Use, Right));
        Add(Intermediate<cInsertIntermediate>(nInsert::OF_MIXES, Use, Right));
        Add(Intermediate<cCompressorIntermediate>(nCompressor::BLOCKS, Use, Right));
        Add(Intermediate<cLinkedIntermediate>(nSideChain::SOURCE_OF_COMPRESSOR, Use, Right, cSideChainSelect::TABLE));
    }
    return Intermediates;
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
