#include "MixChannel.h"

#include "processing/XOverIntermediate.h"

#include "FormatText.h"

namespace {

constexpr const char *PARAMETRIC_EQ = "Parametric EQ, ";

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

cMixChannel::cMixChannel(UBYTE Mix, const sMixUse &Use, const sMixChannelParts &Parts, bool LoadDefaults)
    : mParametricEQ(
          PARAMETRIC_EQ + Use.Name(Mix), Parts.mStorage, Parts.mProcessor,
          cFPGAMixProc::GetAddress(Mix, MIX_PARAMETRIC_EQ),
          {.mLoadDefaults = LoadDefaults, .mXOverWays = UBYTE(Use.mWays), .mXOverWay = UBYTE(std::max(Use.mWay, 0))}),
      mDelay("Mix Delay, " + Use.Name(Mix), Parts.mDelayUnit, UWORD(cFPGADelayUnitBase::FIRST_MIX_CHANNEL + Mix),
             Parts.mStorage, LoadDefaults),
      mLimiter("Limiter, " + Use.Name(Mix), Parts.mStorage, Parts.mProcessor,
               {cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_THRESHOLD), cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_BYPASS),
                cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_ATTACK), cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_RELEASE)},
               LoadDefaults)
{
}

void cMixChannel::Reset()
{
    mParametricEQ.Reset();
    mDelay.Reset();
    mLimiter.Reset();
}

void cMixChannel::SetRecallFilter(const sMixSceneSafeRecallFilter &SafeFlags)
{
    mParametricEQ.SetRecallFilter(SafeFlags[SafeFlags.ePEQ]);
    mDelay.SetRecallFilter(SafeFlags[SafeFlags.eDelay]);
    mLimiter.SetRecallFilter(SafeFlags[SafeFlags.eLimiter]);
}

void cMixChannel::SetRecallFilter(bool Safe)
{
    mParametricEQ.SetRecallFilter(Safe);
    mDelay.SetRecallFilter(Safe);
    mLimiter.SetRecallFilter(Safe);
}

std::vector<std::unique_ptr<cNetObject>> cMixChannel::CreateIntermediates(const sMixUse &Use, const sMixUse *Right)
{
    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    const std::string Mix = Use.IsZone() ? FormatText("ZoneChannel %02d", Use.mZone + 1)
                                         : FormatText("XOver %02d Way %02d", Use.mZone + 1, Use.mWay + 1);
    Intermediates.push_back(
        Intermediate<cLinkedIntermediate>("Delay, " + Mix, "Mix Delay, ", Use, Right, cDelay::TABLE, true));
    Intermediates.push_back(
        Intermediate<cLinkedIntermediate>("Limiter, " + Mix, "Limiter, ", Use, Right, cLimiter::TABLE, true));
    // That of a crossover way belongs to the crossover.
    if (Use.IsZone()) {
        Intermediates.push_back(Intermediate<cParametricEqIntermediate>(
            FormatText("Parametric EQ, Zone Channel %02d", Use.mZone + 1), PARAMETRIC_EQ, Use, Right));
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
