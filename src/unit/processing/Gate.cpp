/*
 * Keeps the settings of a gate or ducker and turns them into words in the DSP's memory. cGate
 * derives a sample count and smoothing coefficients from the stored times, and its Apply hands the
 * results to cGateDriver, which converts gains to coefficients and writes everything at fixed
 * distances from its base. The type governs the rest: it decides which depth word carries the
 * depth and which defaults are loaded, so it has to be valid before defaults are asked for.
 */
#include "Gate.h"

#include "DynamicsTimes.h"

#include "base/Trace.h"
#include "unit/dsp/CoeffLookup.h"

#include <algorithm>
#include <limits>

namespace {

constexpr auto SETTINGS = SettingsOf({
    {cGate::eType, Setting(nGate::TYPE)},
    {cGate::eThreshold, Setting(nGate::THRESHOLD)},
    {cGate::eDepth, Setting(nGate::DEPTH)},
    {cGate::eHold, Setting(nGate::HOLD)},
    {cGate::eHoldSamples, DERIVED_SETTING},
    {cGate::eRelease, Setting(nGate::RELEASE)},
    {cGate::eReleaseCoefficient, DERIVED_SETTING},
    {cGate::eAttack, Setting(nGate::ATTACK)},
    {cGate::eAttackCoefficient, DERIVED_SETTING},
    {cGate::eEnable, Setting(nGate::ENABLE)},
});

constexpr UBYTE INFORM_ORDER[] = {cGate::eType,   cGate::eEnable,  cGate::eThreshold, cGate::eDepth,
                                  cGate::eAttack, cGate::eRelease, cGate::eHold};

/// Where the gate's words lie behind its base.
enum eGateWord { UPPER_THRESHOLD = 14, HOLD, LOWER_THRESHOLD, ATTACK, RELEASE, FIRST_DEPTH, SECOND_DEPTH, ENABLE };

/// The detector's full scale, and the distance between the levels at which the gate opens and closes.
constexpr int DETECTOR_HEADROOM = 7690;
// Gains count in 1/256 dB, so this is 3 dB.
constexpr int HYSTERESIS = 3 * 256;

// ChangeHold multiplies by 16, and this is the largest count whose product still fits 32 bits:
// 0x0FFFFFFF becomes 0xFFFFFFF0.
constexpr ULONG MAX_HOLD_SAMPLES = 0x0FFFFFFF;

} // namespace

const sSettingsTable cGate::TABLE = {
    .mSettings = SETTINGS, .mInformOrder = INFORM_ORDER, .mSentinelBegin = 17188, .mSentinelEnd = 16758};

cGate::cGate(const std::string &Name, cGateDriver &Driver, cNonVolatileStorageManager &Storage)
    : cUnitSettings(Name, TABLE, Storage), mDriver(Driver)
{
    Start();
}

cGate::~cGate()
{
    Unregister();
}

void cGate::LoadDefaultsAndInform()
{
    // DefaultOf returns the present type as its own default, so an unknown type would survive the
    // loading. It is replaced by a plain gate first.
    if (Value(eType) != nGate::GATE && Value(eType) != nGate::DUCKER) {
        ERR_TRACE("Unhandled Gate Type: %d", Value(eType));
        Store(eType, nGate::GATE);
    }
    cUnitSettings::LoadDefaultsAndInform();
}

void cGate::Reset()
{
    // The type has to change before the defaults are loaded, because DefaultOf would otherwise
    // still hand out a ducker's values.
    Store(eType, nGate::GATE);
    LoadDefaultsAndInform();
}

void cGate::Derive(int Setting)
{
    // Only the three times use this; for other settings the result is ignored.
    const double Time = UWORDToTime(UWORD(Value(Setting)));
    // The limit is applied while the count is still a double, since converting one that is too
    // large to SLONG would be undefined.
    if (Setting == eHold)
        Store(eHoldSamples, SLONG(std::min<double>(Time / SAMPLE_INTERVAL, MAX_HOLD_SAMPLES)));
    else if (Setting == eRelease)
        Store(eReleaseCoefficient, SLONG(SmoothingCoefficient(Time)));
    else if (Setting == eAttack)
        Store(eAttackCoefficient, SLONG(SmoothingCoefficient(Time)));
}

void cGate::Apply(int Setting)
{
    switch (Setting) {
    // Type and depth share one driver call, because the type decides which of the two depth words
    // gets the depth.
    case eType:
    case eDepth:
        mDriver.ChangeDepth(Value(eType), GAIN(Value(eDepth)));
        break;
    case eThreshold:
        mDriver.ChangeThreshold(GAIN(Value(eThreshold)));
        break;
    case eHold:
        // The derived value goes out, not the time itself, so Derive must have run for the present
        // time before this. Release and attack work the same way.
        mDriver.ChangeHold(ULONG(Value(eHoldSamples)));
        break;
    case eRelease:
        mDriver.ChangeRelease(ULONG(Value(eReleaseCoefficient)));
        break;
    case eAttack:
        mDriver.ChangeAttack(ULONG(Value(eAttackCoefficient)));
        break;
    case eEnable:
        mDriver.ChangeBypass(Value(eEnable));
        break;
    }
}

/// A ducker starts from other values than a gate.
SLONG cGate::DefaultOf(int Setting) const
{
    if (Setting == eType)
        return Value(eType);
    if (Value(eType) == nGate::DUCKER) {
        switch (Setting) {
        case eThreshold:
            return -7 * 256;
        case eHold:
            return TimeWordOf(128);
        case eAttack:
            return TimeWordOf(20);
        case eRelease:
            return TimeWordOf(66);
        }
    }
    return cUnitSettings::DefaultOf(Setting);
}

cGateDriver::cGateDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                         UWORD Base)
    : mProcessor(Processor), mBase(Base)
{
    // The new gate gets a reference to this driver and writes through it, so the processor and the
    // base have to be set before it is created.
    CreateAudioObject<cGate>(Name, *this, Storage);
}

void cGateDriver::ChangeThreshold(GAIN Threshold)
{
    // A threshold of -7 dB is -1792; the upper level becomes -1792 - 7690 = -9482 and the lower
    // one -9482 - 768 = -10250.
    const GAIN Upper = AddGains(Threshold, -DETECTOR_HEADROOM);
    mProcessor.WriteCoefficientMemory(UWORD(mBase + UPPER_THRESHOLD), COEFF_LOOKUP.GetCoeffS3d24(Upper));
    mProcessor.WriteCoefficientMemory(UWORD(mBase + LOWER_THRESHOLD),
                                      COEFF_LOOKUP.GetCoeffS3d24(AddGains(Upper, -HYSTERESIS)));
}

void cGateDriver::ChangeDepth(int Type, GAIN Depth)
{
    // The depth is an attenuation, hence the sign. The largest gain value stands for complete
    // silence and gives 0 instead of a very small coefficient.
    const ULONG Reduced = Depth == std::numeric_limits<GAIN>::max() ? 0 : COEFF_LOOKUP.GetCoeffS3d24(GAIN(-Depth));
    if (Type != nGate::GATE && Type != nGate::DUCKER) {
        ERR_TRACE("Unhandled Tpye: %d", Type);
        return;
    }
    // One depth word gets the reduced level and the other unity; a ducker has them the other way
    // round.
    const bool Gate = Type == nGate::GATE;
    mProcessor.WriteCoefficientMemory(UWORD(mBase + FIRST_DEPTH), Gate ? cFPGAAudioProc::UNITY : Reduced);
    mProcessor.WriteCoefficientMemory(UWORD(mBase + SECOND_DEPTH), Gate ? Reduced : cFPGAAudioProc::UNITY);
}

void cGateDriver::ChangeAttack(ULONG Coefficient)
{
    mProcessor.WriteCoefficientMemory(UWORD(mBase + ATTACK), Coefficient);
}

void cGateDriver::ChangeRelease(ULONG Coefficient)
{
    mProcessor.WriteCoefficientMemory(UWORD(mBase + RELEASE), Coefficient);
}

void cGateDriver::ChangeHold(ULONG Samples)
{
    mProcessor.WriteWord(UWORD(mBase + HOLD), std::min(Samples, MAX_HOLD_SAMPLES) * 16);
}

void cGateDriver::ChangeBypass(bool Enabled)
{
    // The argument is the enable flag, so true writes unity and false writes 0.
    mProcessor.WriteCoefficientMemory(UWORD(mBase + ENABLE), Enabled ? cFPGAAudioProc::UNITY : 0);
}
