/*
 * Turns a limiter's stored threshold, attack, release and bypass into one coefficient word each.
 * Apply picks the driver's method for the setting it is given and converts the stored number to a
 * gain or a time; that method works out the word and writes it to an address of its own. No
 * setting depends on another, so they can be applied in any order.
 */
#include "Limiter.h"

#include "DynamicsTimes.h"

#include "unit/dsp/CoeffLookup.h"

namespace {

constexpr auto SETTINGS = SettingsOf({
    {cLimiter::eThreshold, Setting(nLimiter::THRESHOLD)},
    {cLimiter::eAttack, Setting(nLimiter::ATTACK)},
    {cLimiter::eRelease, Setting(nLimiter::RELEASE)},
    {cLimiter::eBypassed, Setting(nLimiter::BYPASS)},
});

/// How many time constants of its smoother the limiter's attack and release last.
constexpr double ATTACK_TIME_CONSTANTS = 24.69099998474121;
// An attack of 24.69 ms thus gives a time constant of about 1 ms, as does a release of 15.76 ms.
constexpr double RELEASE_TIME_CONSTANTS = 15.758000373840332;

constexpr int DETECTOR_HEADROOM = 7690;

} // namespace

const sSettingsTable cLimiter::TABLE = {
    .mSettings = SETTINGS, .mSentinelBegin = 0xAB4C, .mSentinelEnd = 0x163F, .mVersionTrace = "Invalid version number"};

cLimiter::cLimiter(const std::string &Name, cLimiterDriver &Driver, cNonVolatileStorageManager &Storage,
                   bool LoadDefaults)
    : cUnitSettings(Name, TABLE, Storage), mDriver(Driver)
{
    // Has to wait until mDriver is set, since Apply writes through it.
    Start(LoadDefaults);
}

cLimiter::~cLimiter()
{
    Unregister();
}

void cLimiter::Apply(int Setting)
{
    switch (Setting) {
    case eThreshold:
        mDriver.ChangeThreshold(GAIN(Value(eThreshold)));
        break;
    case eAttack:
        mDriver.ChangeAttack(UWORDToTime(UWORD(Value(eAttack))));
        break;
    case eRelease:
        mDriver.ChangeRelease(UWORDToTime(UWORD(Value(eRelease))));
        break;
    case eBypassed:
        mDriver.ChangeBypass(Value(eBypassed));
        break;
    }
}

cLimiterDriver::cLimiterDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                               const sAddresses &Addresses, bool LoadDefaults)
    : mProcessor(Processor), mAddresses(Addresses)
{
    CreateAudioObject<cLimiter>(Name, *this, Storage, LoadDefaults);
}

void cLimiterDriver::ChangeThreshold(GAIN Threshold)
{
    // The headroom comes off before the conversion, so the word stands for a gain that much below
    // the threshold set.
    mProcessor.WriteCoefficientMemory(mAddresses.mThreshold,
                                      COEFF_LOOKUP.GetCoeffS3d24(AddGains(Threshold, -DETECTOR_HEADROOM)));
}

void cLimiterDriver::ChangeAttack(double Time)
{
    mProcessor.WriteCoefficientMemory(mAddresses.mAttack, SmoothingCoefficient(Time / ATTACK_TIME_CONSTANTS));
}

void cLimiterDriver::ChangeRelease(double Time)
{
    mProcessor.WriteCoefficientMemory(mAddresses.mRelease, SmoothingCoefficient(Time / RELEASE_TIME_CONSTANTS));
}

void cLimiterDriver::ChangeBypass(bool Bypassed)
{
    // The word is UNITY while the limiter works and 0 while it is bypassed, the reverse of an
    // insert's mBypass.
    mProcessor.WriteCoefficientMemory(mAddresses.mBypass, Bypassed ? 0 : cFPGAAudioProc::UNITY);
}
