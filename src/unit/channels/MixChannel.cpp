#include "MixChannel.h"

#include "FormatText.h"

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
    : mDelay("Mix Delay, " + Use.Name(Mix), Parts.mDelayUnit, UWORD(cFPGADelayUnitBase::FIRST_MIX_CHANNEL + Mix),
             Parts.mStorage, LoadDefaults),
      mLimiter("Limiter, " + Use.Name(Mix), Parts.mStorage, Parts.mProcessor,
               {cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_THRESHOLD), cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_BYPASS),
                cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_ATTACK), cFPGAMixProc::GetAddress(Mix, MIX_LIMITER_RELEASE)},
               LoadDefaults)
{
}

void cMixChannel::Reset()
{
    mDelay.Reset();
    mLimiter.Reset();
}

void cMixChannel::SetRecallFilter(const sMixSceneSafeRecallFilter &SafeFlags)
{
    mDelay.SetRecallFilter(SafeFlags[SafeFlags.eDelay]);
    mLimiter.SetRecallFilter(SafeFlags[SafeFlags.eLimiter]);
}

void cMixChannel::SetRecallFilter(bool Safe)
{
    mDelay.SetRecallFilter(Safe);
    mLimiter.SetRecallFilter(Safe);
}

std::vector<std::unique_ptr<cNetObject>> cMixChannel::CreateIntermediates(const sMixUse &Use, const sMixUse *Right)
{
    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    const std::string Mix = Use.IsZone() ? FormatText("ZoneChannel %02d", Use.mZone + 1)
                                         : FormatText("XOver %02d Way %02d", Use.mZone + 1, Use.mWay + 1);
    const auto Mirror = [&](const std::string &Page, const std::string &Block, const sSettingsTable &Table) {
        Intermediates.push_back(std::make_unique<cLinkedIntermediate>(
            Page + Mix + " - Intermediate", Table, Block + Use.Name(), Right ? Block + Right->Name() : std::string(),
            true));
    };
    Mirror("Delay, ", "Mix Delay, ", cDelay::TABLE);
    Mirror("Limiter, ", "Limiter, ", cLimiter::TABLE);
    return Intermediates;
}
