/*
 * Turns a test signal generator's settings into words for the audio processor: the manager decides
 * when to write, the driver what. A new type silences everything and starts a countdown;
 * ActionTick writes the new signal partway through it and the gain at its end. Settings that
 * change too early wait for these writes, which take the values of that moment.
 */
#include "SignalGenerator.h"

#include "unit/dsp/CoeffLookup.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace nSignalGenerator;

namespace {

constexpr auto SETTINGS = SettingsOf({
    {cSignalGeneratorManager::eType, Setting(TYPE)},
    {cSignalGeneratorManager::eFrequency, Setting(FREQUENCY)},
    {cSignalGeneratorManager::eLevel, Setting(LEVEL)},
    {cSignalGeneratorManager::eMute, Setting(MUTE)},
});
constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = 0xEFEF,
                                  .mSentinelEnd = 0xAAAA,
                                  .mVersionTrace = "Mismatched version numbers"};

/// Pages count the level from the nominal one; it is stored and written from full scale.
constexpr int HEADROOM = 7690;

/// After a change of type: the silence, and its last part in which the new signal runs already.
constexpr int SILENT_TICKS = 19;
constexpr int RUNNING_IN_TICKS = 9;

constexpr double SAMPLE_RATE = 96000;
constexpr ULONG ONE = 0x40000000;
/// The filters ignore a word's low byte: half of what it counts makes them round.
constexpr ULONG ROUNDING = 127;
/// 1 / Q: a third of an octave.
constexpr double BANDWIDTH = 0.22936;

// ONE stands for 1.0, so 2.0 is just out of range and is held at 0x7FFFFFFF. Negative values go
// through SLONG, as a double below zero has no defined conversion to unsigned: -1.0 becomes
// 0xC0000000.
ULONG FixedPoint(double Value)
{
    constexpr double LARGEST = 0x7FFFFFFF;
    return ULONG(SLONG(std::clamp(Value * ONE, -LARGEST, LARGEST)));
}

ULONG FilterWord(double Value)
{
    // The limit comes before the sum, or the largest values would overflow into the sign: 2.0 is
    // first cut to 0x7FFFFF80, then becomes 0x7FFFFFFF.
    return ULONG(std::min<SLONG>(SLONG(FixedPoint(Value)), 0x7FFFFFFF - ROUNDING)) + ROUNDING;
}

} // namespace

cSignalGeneratorManager::cSignalGeneratorManager(const std::string &Name, cSignalGeneratorDriver &Driver,
                                                 cNonVolatileStorageManager &Storage)
    : cUnitSettings(Name, TABLE, Storage, 0, true), mDriver(Driver)
{
    Start();
}

cSignalGeneratorManager::~cSignalGeneratorManager()
{
    Unregister();
}

SLONG cSignalGeneratorManager::FromParameter(int Setting, SLONG Value) const
{
    // A level of 0 on the pages is kept as -7690; ToParameter adds the same amount again.
    return Setting == eLevel ? AddGains(GAIN(Value), -HEADROOM) : Value;
}

SLONG cSignalGeneratorManager::ToParameter(int Setting, SLONG Value) const
{
    return Setting == eLevel ? AddGains(GAIN(Value), HEADROOM) : Value;
}

void cSignalGeneratorManager::Apply(int Setting)
{
    if (Setting == eType) {
        // Another change of type during the silence starts the countdown afresh. Ten ticks take it
        // from 19 to 9, where the signal is written, and nine more to 0 and the gain.
        mDriver.Silence();
        mSilentTicksLeft = SILENT_TICKS;
    } else if (Setting == eFrequency) {
        if (mSilentTicksLeft <= RUNNING_IN_TICKS)
            WriteSignal();
    } else if (mSilentTicksLeft == 0) {
        WriteGain();
    }
}

void cSignalGeneratorManager::ActionTick()
{
    if (mSilentTicksLeft == 0)
        return;
    if (--mSilentTicksLeft == RUNNING_IN_TICKS)
        WriteSignal();
    else if (mSilentTicksLeft == 0)
        WriteGain();
}

void cSignalGeneratorManager::WriteSignal()
{
    mDriver.SetSignal(Type(), UWORDToFreq(std::min(UWORD(Value(eFrequency)), FREQUENCY.mMax)));
}

void cSignalGeneratorManager::WriteGain()
{
    mDriver.SetGain(Type(), Value(eMute) ? GAIN_OFF : GAIN(Value(eLevel)));
}

cSignalGeneratorDriver::cSignalGeneratorDriver(cFPGAMonitorProc &Processor, cNonVolatileStorageManager &Storage,
                                               UBYTE Index)
    : mProcessor(Processor), mAddresses(cFPGAMonitorProc::GetSigGenParameterList(Index))
{
    CreateAudioObject<cSignalGeneratorManager>(GENERATOR.Name(Index), *this, Storage);
}

void cSignalGeneratorDriver::Silence()
{
    SetGain(SINE, GAIN_OFF);
    NewFilterCoeffs({}, {});
}

void cSignalGeneratorDriver::SetGain(eSignalType Type, GAIN Gain)
{
    const ULONG Coefficient = COEFF_LOOKUP.GetCoeffS1d23(Gain);
    mProcessor.WriteCoefficientMemory(mAddresses.mSineGain, Type == SINE ? Coefficient : 0);
    mProcessor.WriteCoefficientMemory(mAddresses.mNoiseGain, Type == SINE ? 0 : Coefficient);
}

void cSignalGeneratorDriver::SetSignal(eSignalType Type, double Frequency)
{
    const double Angle = 2 * std::numbers::pi * Frequency / SAMPLE_RATE;
    switch (Type) {
    case SINE:
        // For the recurrence in which each sample is 2 cos(Angle) times the last one, less the one
        // before. At 1000 Hz Angle is 0.0654, which gives 0.0654 and 1.9957.
        mProcessor.WriteCoefficientMemory(mAddresses.mStartValue, FixedPoint(std::sin(Angle)));
        mProcessor.WriteCoefficientMemory(mAddresses.mOscillatorCoefficient, FixedPoint(2 * std::cos(Angle)));
        break;
    case WHITE_NOISE:
        // The third word is a section's direct gain: the first section passes the noise unchanged,
        // the second takes it to a sixteenth.
        NewFilterCoeffs({0, 0, ONE, 0, 0}, {0, 0, ONE / 16, 0, 0});
        break;
    case PINK_NOISE:
        NewFilterCoeffs({0xFF7FA845, 0x00582386, 0x00D87BBF, 0x0B780227, 0x346F189C},
                        {0x2550E240, 0xB3816B08, 0x272FBB4F, 0xFC9030E4, 0x076DC900});
        break;
    case BAND_PASS_NOISE:
        SetBandPass(Frequency);
        break;
    default:
        ERR_TRACE("Unknown SignalType = %d", Type);
    }
}

/// The bilinear transform of a band pass. The second section keeps the level even: higher bands hold more noise.
void cSignalGeneratorDriver::SetBandPass(double Frequency)
{
    const double Omega = 2 * std::numbers::pi * Frequency;
    const double K = Omega / std::tan(std::numbers::pi * Frequency / SAMPLE_RATE);
    const double C = BANDWIDTH * Omega * K;
    const double D = Omega * Omega + K * K + C;
    // Four times the frequency halves the level: 2.82 / 16 at 1000 Hz, 1.41 / 16 at 4000 Hz.
    const double Level = std::pow(10, 1.95 - 0.5 * std::log10(Frequency)) / 16;
    // The words run from the oldest input sample to the newest, then from the older output to the
    // newer. The feedback words have their signs turned, so that they are added.
    NewFilterCoeffs({FilterWord(-C / D), FilterWord(0), FilterWord(C / D), FilterWord(-(K * K - C + Omega * Omega) / D),
                     FilterWord(2 * (K * K - Omega * Omega) / D)},
                    {0, 0, FilterWord(Level), 0, 0});
}

void cSignalGeneratorDriver::NewFilterCoeffs(const tSection &First, const tSection &Second)
{
    mProcessor.WriteOneBiquad(mAddresses.mFirstFilter, First);
    mProcessor.WriteOneBiquad(mAddresses.mSecondFilter, Second);
}
