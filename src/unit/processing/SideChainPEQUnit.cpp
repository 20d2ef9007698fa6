/*
 * Runs a side-chain filter: it keeps the settings with their designed sections in a stored block
 * and writes sections through the driver. An edit of a single value designs the sections it
 * affects and is answered with a record, whereas a record received brings its own sections and is
 * forwarded. Either way the new settings pass through Take, which starts or ends the transition
 * into a band-pass, and Write sends what differs from the last words written. ActionTick counts
 * the transition down and writes the sections of the settings at its end.
 */
#include "SideChainPEQUnit.h"

#include "base/Trace.h"

using namespace nPEQ;

namespace {

constexpr UWORD SENTINEL_BEGINNING = 17233;
constexpr UWORD SENTINEL_END = 64114;

constexpr double BAND_PASS_Q = 2.9;
/// Where a band-pass begins before it goes to its frequency, and for how many ticks it stays there.
constexpr double TRANSITION_FREQUENCY = 12000;
constexpr int TICKS_OF_TRANSITION = 3;

// With the band-pass on, the band's own settings are ignored and each band gets the same section.
// A bypassed band-pass becomes a flat section.
sBiquadWords DesignSection(const sSideChainSettings &Settings, const sFilterBand &Band, float ExplicitQ)
{
    const bool Bypass = Settings.mFilter[sSideChainSettings::eBypass];
    if (Settings.mFilter[sSideChainSettings::eBandPass]) {
        const double Frequency = DesignFrequency(UWORD(Settings.mFilter[sSideChainSettings::eBandPassFrequency]));
        return CoefficientWords(Bypass ? FlatSection(Frequency) : cBiquadFunctions::BandPass(BAND_PASS_Q, Frequency));
    }
    // An unknown type gives no section; it is traced and a default sBiquad takes its place.
    const std::optional<sBiquad> Section = DesignBand(SIDE_CHAIN_RULES, Band, false, Bypass, ExplicitQ);
    if (!Section)
        ERR_TRACE("Unknown filter type: %d", Band[BAND_TYPE]);
    return CoefficientWords(Section.value_or(sBiquad()));
}

void Design(sSideChainSettings &Settings, std::span<const float> ExplicitQ)
{
    for (std::size_t Band = 0; Band < Settings.mBands.size(); ++Band)
        Settings.mBands[Band].mWords = DesignSection(Settings, Settings.mBands[Band], ExplicitQ[Band]);
}

sSideChainSettings Defaults()
{
    constexpr UWORD WIDTH = 3328;

    sSideChainSettings Settings;
    Settings.mFilter = {true, false, FrequencyWordOf(200)};
    Settings.mBands[0].mSettings = {0, FrequencyWordOf(50), WIDTH, PEQ_HPASS_BUTT_12};
    Settings.mBands[1].mSettings = {0, nParametricEQ::HIGHEST_FREQUENCY, WIDTH, PEQ_LPASS_BUTT_12};
    Design(Settings, std::array<float, sSideChainSettings::NUMBER_OF_BANDS>());
    return Settings;
}

} // namespace

// mSettings and mExplicitQ are taken from mBlock, so it must be declared before them.
cSideChainPEQUnit::cSideChainPEQUnit(cNetObject &Object, UWORD FirstMethod, cSideChainDriverInterface &Driver,
                                     cNonVolatileStorageManager &Storage, bool LoadDefaults)
    : cObjectPart(Object, FirstMethod), mDriver(Driver), mBlock(Storage, SENTINEL_BEGINNING, SENTINEL_END),
      mSettings(mBlock.Take<sSideChainSettings>()),
      mExplicitQ(mBlock.Take<float>(sSideChainSettings::NUMBER_OF_BANDS), sSideChainSettings::NUMBER_OF_BANDS)
{
    if (!mBlock.HoldsValues() || LoadDefaults) {
        *mSettings = Defaults();
        std::ranges::fill(mExplicitQ, 0.0f);
    }
    mBlock.Keep();
    // No transition is running yet, so a stored band-pass is written at once.
    Write();
}

bool cSideChainPEQUnit::EntrypointMessage(cZuNetMessage &Message)
{
    const UWORD Parameter = ParameterOf(Message.mMethod);
    if (Parameter >= sSideChainSettings::NUMBER_OF_PARAMETERS)
        return false;
    if (mSettings->Find(Parameter)) {
        const auto Value = UnpackParameter(mObject, Message, sSideChainSettings::FormOf(Parameter));
        if (Value)
            Edit(Parameter, *Value);
        return true;
    }
    sSideChainSettings Settings = *mSettings;
    if (Settings.TakeRecord(mObject, Parameter, Message)) {
        const bool AllBands = Parameter == sSideChainSettings::eSettings;
        // The record's sections replace those designed with an explicit Q: a band's record clears
        // its own entry, eSettings clears them all.
        std::ranges::fill(AllBands ? mExplicitQ : mExplicitQ.subspan(sSideChainSettings::BandOf(Parameter), 1), 0.0f);
        Take(Settings);
        mObject.InformOtherObjects(Message);
    }
    return true;
}

void cSideChainPEQUnit::Edit(UWORD Parameter, SLONG NewValue)
{
    sSideChainSettings Settings = *mSettings;
    SLONG &Value = *Settings.Find(Parameter);
    if (Value == NewValue)
        return;
    Value = NewValue;
    if (Parameter >= sSideChainSettings::eBandSettings) {
        const UBYTE Band = sSideChainSettings::BandOf(Parameter);
        // Value refers into the copy, so its address tells whether the width was edited. A new
        // width ends the explicit Q; other edits of the band go on using it.
        if (&Value == &Settings.mBands[Band][BAND_WIDTH])
            mExplicitQ[Band] = 0;
        Settings.mBands[Band].mWords = DesignSection(Settings, Settings.mBands[Band], mExplicitQ[Band]);
        Take(Settings);
        Inform(UWORD(sSideChainSettings::eBandRecord + Band));
        return;
    }
    // The frequency of a band-pass that is off is not heard.
    if (Parameter != sSideChainSettings::eBandPassFrequency || Settings.mFilter[sSideChainSettings::eBandPass])
        Design(Settings, mExplicitQ);
    Take(Settings);
    Inform(sSideChainSettings::eSettings);
}

// The comparison needs the old settings, so callers pass a changed copy and *mSettings is
// overwritten afterwards. Switching a band-pass on sets three ticks, leaving it sets none, and a
// change while it stays on lets a running count continue.
void cSideChainPEQUnit::Take(const sSideChainSettings &Settings)
{
    if (!Settings.IsBandPass())
        mTicksOfTransition = 0;
    else if (!mSettings->IsBandPass())
        mTicksOfTransition = TICKS_OF_TRANSITION;
    // ActionTick pauses the ticks when nothing is left to count, so each change restarts them.
    mObject.ResumeTicks();
    *mSettings = Settings;
    Write();
}

void cSideChainPEQUnit::SetSettings(const sSideChainSettings &Settings)
{
    // Cleared even when the settings turn out equal, as an explicit Q is not part of them.
    std::ranges::fill(mExplicitQ, 0.0f);
    if (Settings == *mSettings)
        return;
    Take(Settings);
    Inform(sSideChainSettings::eSettings);
}

void cSideChainPEQUnit::LoadDefaultsAndInform()
{
    std::ranges::fill(mExplicitQ, 0.0f);
    Take(Defaults());
    Inform(sSideChainSettings::eSettings);
}

void cSideChainPEQUnit::SetBandDataWithQ(UBYTE Band, const sFilterBand &Settings, float Q)
{
    mSettings->mBands[Band].mSettings = Settings.mSettings;
    // Must follow the copy, which would overwrite it. The section's words stay as they are.
    mSettings->mBands[Band][BAND_WIDTH] = 0;
    mExplicitQ[Band] = Q;
}

// From a count of 3, the first two ticks leave 2 and 1, the third reaches 0 and writes the
// sections kept in mSettings, and the fourth pauses the ticks.
void cSideChainPEQUnit::ActionTick()
{
    if (mTicksOfTransition == 0)
        mObject.PauseTicks();
    else if (--mTicksOfTransition == 0)
        Write();
}

void cSideChainPEQUnit::Write()
{
    static const sBiquadWords TRANSITION =
        CoefficientWords(cBiquadFunctions::BandPass(BAND_PASS_Q, TRANSITION_FREQUENCY));

    for (UBYTE Band = 0; Band < sSideChainSettings::NUMBER_OF_BANDS; ++Band) {
        const sBiquadWords &Words = mTicksOfTransition ? TRANSITION : mSettings->mBands[Band].mWords;
        // Equal words are skipped, so an edit during the transition sends nothing once the
        // transition's section is written.
        if (mWritten[Band] == Words)
            continue;
        mWritten[Band] = Words;
        mDriver.UpdateCoefficients(Band, Words);
    }
}

void cSideChainPEQUnit::Inform(UWORD Parameter)
{
    mSettings->Pack(Parameter, mSendMessage);
    InformEverybodyOf(Parameter);
}

bool cSideChainPEQUnit::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const UWORD Parameter = ParameterOf(SourceMethod);
    if (Parameter >= sSideChainSettings::NUMBER_OF_PARAMETERS)
        return false;
    mSettings->Pack(Parameter, mSendMessage);
    SendTo(ConnectionId, Handle, DestinationMethod);
    return true;
}
