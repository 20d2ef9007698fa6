#include "MixChannel.h"

#include "base/FormatText.h"
#include "unit/processing/XOverIntermediate.h"

namespace {

constexpr const char *PARAMETRIC_EQ = "Parametric EQ, ";
constexpr const char *SECOND_PARAMETRIC_EQ = "GEQ-PEQ, ";
constexpr const char *GRAPHIC_EQ = "GEQ, ";
constexpr const char *COMPRESSOR = "Compressor, ";
constexpr const char *COMPRESSOR_SOURCE = "Compressor side chain, ";
constexpr const char *DELAY = "Mix Delay, ";
constexpr const char *LIMITER = "Limiter, ";

/// What pages see of one block, for a mix or for a stereo pair.
template <class tIntermediate, class... tArguments>
std::unique_ptr<cNetObject> Intermediate(const std::string &Name, const std::string &Block, const sMixUse &Left,
                                         const sMixUse *Right, const tArguments &...Arguments)
{
    return std::make_unique<tIntermediate>(Name + " - Intermediate", Block + Left.Name(),
                                           Right ? Block + Right->Name() : std::string(), Arguments...);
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

std::string sMixUse::Name(int Mix) const
{
    if (IsZone())
        return FormatText("Zone %02d", mZone + 1);
    if (IsXOverWay())
        return FormatText("XOver Zone %02d Way %02d - %02d", mZone + 1, mWay + 1, mWays);
    return FormatText("Unused Mix %02d", Mix + 1);
}

cMixChannel::cMixChannel(UBYTE Mix, const sMixUse &Use, bool Stereo, const sMixChannelParts &Parts, bool LoadDefaults)
    : mParametricEQ(
          PARAMETRIC_EQ + Use.Name(Mix), Parts.mStorage, Parts.mProcessor,
          cFPGAMixProc::GetAddress(Mix, MIX_PARAMETRIC_EQ),
          {.mLoadDefaults = LoadDefaults, .mXOverWays = UBYTE(Use.mWays), .mXOverWay = UBYTE(std::max(Use.mWay, 0))}),
      mSecondParametricEQ(SECOND_PARAMETRIC_EQ + Use.Name(Mix), Parts.mStorage, Parts.mProcessor,
                          cFPGAMixProc::GetAddress(Mix, MIX_GRAPHIC_EQ),
                          {.mLoadDefaults = LoadDefaults, .mEnabled = false}),
      mGraphicEQ(GRAPHIC_EQ + Use.Name(Mix), Parts.mStorage, Parts.mProcessor,
                 {cFPGAMixProc::GetAddress(Mix, MIX_GRAPHIC_EQ), cFPGAMixProc::GetAddress(Mix, MIX_GRAPHIC_EQ_DRY),
                  cFPGAMixProc::GetAddress(Mix, MIX_GRAPHIC_EQ_WET)},
                 mSecondParametricEQ.Object(), LoadDefaults),
      mCompressor(COMPRESSOR + Use.Name(Mix), Parts.mStorage, Parts.mProcessor,
                  *Parts.mProcessor.GetCompressorParamAddressList(Mix),
                  cFPGAMixProc::GetAddress(Mix, MIX_COMPRESSOR_SIDE_CHAIN), LoadDefaults),
      mCompressorSource(COMPRESSOR_SOURCE + Use.Name(Mix), Parts.mChannelMapper,
                        {ZONE_CHANNEL, Mix, true, cFPGAMixProc::COMPRESSOR_SIDE_CHAIN_STEREO_FLAG,
                         cFPGAMixProc::COMPRESSOR_SIDE_CHAIN_SELF_KEYED_FLAG},
                        Stereo, Parts.mStorage, Parts.mProcessor, LoadDefaults),
      mDelay(DELAY + Use.Name(Mix), Parts.mDelayUnit, UWORD(cFPGADelayUnitBase::FIRST_MIX_CHANNEL + Mix),
             Parts.mStorage, LoadDefaults),
      mLimiter(LIMITER + Use.Name(Mix), Parts.mStorage, Parts.mProcessor,
               {cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_THRESHOLD), cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_BYPASS),
                cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_ATTACK), cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_RELEASE)},
               LoadDefaults)
{
}

void cMixChannel::Reset()
{
    mParametricEQ.Reset();
    mSecondParametricEQ.Reset();
    mGraphicEQ.Reset();
    mCompressor.Reset();
    mCompressorSource.Reset();
    mDelay.Reset();
    mLimiter.Reset();
}

void cMixChannel::SetRecallFilter(const sMixSceneSafeRecallFilter &SafeFlags)
{
    mParametricEQ.SetRecallFilter(SafeFlags[SafeFlags.ePEQ]);
    mSecondParametricEQ.SetRecallFilter(SafeFlags[SafeFlags.eGEQ]);
    mGraphicEQ.SetRecallFilter(SafeFlags[SafeFlags.eGEQ]);
    mCompressor.SetRecallFilter(SafeFlags[SafeFlags.eCompressor]);
    mCompressorSource.SetRecallFilter(SafeFlags[SafeFlags.eCompressor]);
    mDelay.SetRecallFilter(SafeFlags[SafeFlags.eDelay]);
    mLimiter.SetRecallFilter(SafeFlags[SafeFlags.eLimiter]);
}

void cMixChannel::SetRecallFilter(bool Safe)
{
    mParametricEQ.SetRecallFilter(Safe);
    mSecondParametricEQ.SetRecallFilter(Safe);
    mGraphicEQ.SetRecallFilter(Safe);
    mCompressor.SetRecallFilter(Safe);
    mCompressorSource.SetRecallFilter(Safe);
    mDelay.SetRecallFilter(Safe);
    mLimiter.SetRecallFilter(Safe);
}

std::vector<std::unique_ptr<cNetObject>> cMixChannel::CreateIntermediates(const sMixUse &Use, const sMixUse *Right)
{
    const bool Zone = Use.IsZone();
    const std::string Way = FormatText("XOver %02d Way %02d", Use.mZone + 1, Use.mWay + 1);
    const std::string Channel = Zone ? FormatText("Zone Channel %02d", Use.mZone + 1) : Way;
    const std::string ChannelWithoutBlank = Zone ? FormatText("ZoneChannel %02d", Use.mZone + 1) : Way;

    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    const auto Add = [&](std::unique_ptr<cNetObject> Object) { Intermediates.push_back(std::move(Object)); };
    Add(Intermediate<cLinkedIntermediate>("Delay, " + ChannelWithoutBlank, DELAY, Use, Right, cDelay::TABLE, true));
    Add(Intermediate<cLinkedIntermediate>("Limiter, " + ChannelWithoutBlank, LIMITER, Use, Right, cLimiter::TABLE,
                                          true));
    Add(Intermediate<cParametricEqIntermediate>((Zone ? "Second Parametric EQ, " : "Second Parametric EQ,, ") + Channel,
                                                SECOND_PARAMETRIC_EQ, Use, Right));
    Add(Intermediate<cGraphicEqIntermediate>("GEQ, " + Channel, GRAPHIC_EQ, Use, Right));
    // Of a crossover way the equaliser belongs to the crossover, and the compressor is not used.
    if (Zone) {
        Add(Intermediate<cParametricEqIntermediate>("Parametric EQ, " + Channel, PARAMETRIC_EQ, Use, Right));
        Add(Intermediate<cCompressorIntermediate>("Compressor, " + Channel, COMPRESSOR, Use, Right));
        Add(Intermediate<cLinkedIntermediate>("SC Select Compressor, " + Channel, COMPRESSOR_SOURCE, Use, Right,
                                              cSideChainSelect::TABLE, false));
    }
    return Intermediates;
}

std::unique_ptr<cNetObject> cMixChannel::CreateXOverIntermediate(int Zone, int Ways, bool Stereo)
{
    const auto Equalisers = [&](int OfZone) {
        std::vector<std::string> Names;
        for (int Way = 0; Way < Ways; ++Way)
            Names.push_back(PARAMETRIC_EQ + sMixUse{OfZone, Way, Ways}.Name());
        return Names;
    };
    return std::make_unique<cXOverIntermediate>(FormatText("XOver %02d - Intermediate", Zone + 1), Equalisers(Zone),
                                                Stereo ? Equalisers(Zone + 1) : std::vector<std::string>());
}
