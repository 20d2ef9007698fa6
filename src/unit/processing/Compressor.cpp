/*
 * Runs a compressor as a table of settings with a side chain filter behind it. Messages go to the
 * makeup range, then to the side chain, then to cUnitSettings, which stores an accepted value and
 * calls Apply; Apply turns it into calls of the driver, and the driver writes the words to the
 * DSP. Only the two manual types are accepted, and the rows of the emulations hold their defaults.
 * cCompressorIntermediate offers the same parameters for a linked left and right compressor.
 */
#include "Compressor.h"

#include "DynamicsTimes.h"

#include "unit/dsp/CoeffLookup.h"
#include "zunet/objects/SystemBuilder.h"

#include <cmath>

namespace {

// Makes a row whose index and parameter lie equally far behind the first of the emulations. The
// default is put in afterwards as a raw value, so it does not pass GainOf even in a gain row.
template <class tParameter>
constexpr sSettingRow Emulation(int Number, SLONG Default = 0)
{
    sUnitSetting Row = Setting(tParameter{UWORD(nCompressor::FIRST_OF_EMULATIONS + Number)});
    Row.mDefault = Default;
    return {cCompressor::eFirstOfEmulations + Number, Row};
}

/// The type is informed first: pages show the others by it.
constexpr auto SETTINGS = SettingsOf({
    {cCompressor::eType, Setting(nCompressor::TYPE)},
    {cCompressor::eEnable, Setting(nCompressor::ENABLE)},
    {cCompressor::eWetGain, Setting(nCompressor::WET_GAIN)},
    {cCompressor::eDryGain, Setting(nCompressor::DRY_GAIN)},
    {cCompressor::eParallel, Setting(nCompressor::PARALLEL)},
    {cCompressor::eThreshold, Setting(nCompressor::THRESHOLD)},
    {cCompressor::eAttack, Setting(nCompressor::ATTACK)},
    {cCompressor::eRelease, Setting(nCompressor::RELEASE)},
    {cCompressor::eRatio, Setting(nCompressor::RATIO)},
    {cCompressor::eMakeupGain, Setting(nCompressor::MAKEUP_GAIN)},
    {cCompressor::eSoftKnee, Setting(nCompressor::SOFT_KNEE)},
    Emulation<sByteParameter>(0),
    Emulation<sByteParameter>(1),
    Emulation<sByteParameter>(2),
    Emulation<sByteParameter>(3),
    Emulation<sGainParameter>(4),
    Emulation<sWordParameter>(5, 31374),
    Emulation<sByteParameter>(6),
    Emulation<sWordParameter>(7, 47661),
    Emulation<sWordParameter>(8, 33951),
    Emulation<sByteParameter>(9),
    Emulation<sGainParameter>(10),
    Emulation<sGainParameter>(11),
    Emulation<sFlagParameter>(12),
    Emulation<sGainParameter>(13),
    Emulation<sWordParameter>(14, 27996),
    Emulation<sWordParameter>(15),
    Emulation<sFlagParameter>(16),
    Emulation<sWordParameter>(17),
    Emulation<sWordParameter>(18),
    Emulation<sWordParameter>(19),
    Emulation<sByteParameter>(20),
    Emulation<sByteParameter>(21),
    Emulation<sByteParameter>(22),
});

/// A factor as a coefficient.
ULONG Word(double Factor)
{
    // Goes through SLONG because factors can be negative, as in ChangeRatio, and a negative double
    // has no defined conversion to an unsigned type.
    return ULONG(SLONG(Factor * cFPGAAudioProc::UNITY));
}

} // namespace

// The sentinels choose a block that is found by its order. The inform order and the version stay
// at the table's own defaults, so settings are informed row by row and the status version is 1.
const sSettingsTable cCompressor::TABLE = {.mSettings = SETTINGS, .mSentinelBegin = 9016, .mSentinelEnd = 13446};

cCompressor::cCompressor(const std::string &Name, cCompressorDriver &Driver, cNonVolatileStorageManager &Storage,
                         bool LoadDefaults)
    : cUnitSettings(Name, TABLE, Storage, EXTRA_PARAMETERS, true), mDriver(Driver),
      mSideChain(*this, nCompressor::FILTER.mFirst, Driver, Storage, LoadDefaults)
{
    // A stored type that is not enabled brings the defaults of all settings. Accept alone would
    // replace only the type and keep the others beside it.
    Start(LoadDefaults || !IsCompressorTypeEnabled(Value(eType)));
}

cCompressor::~cCompressor()
{
    // Done here because mSideChain and the overrides of this class are gone by the time the base
    // destructor runs.
    Unregister();
}

bool cCompressor::IsCompressorTypeEnabled(SLONG Type)
{
    // An unknown number leaves a trace and is then answered with false, like a known type that is
    // not enabled.
    if (Type >= nCompressor::NUMBER_OF_TYPES)
        ERR_TRACE("Unhandled Comp Type! %d", Type);
    return Type == nCompressor::MANUAL_PEAK || Type == nCompressor::MANUAL_RMS;
}

void cCompressor::LoadDefaultsOf(SLONG Type)
{
    // Set first, since DefaultOf reads it while the defaults are loaded. It stays in force for
    // later loads and for a refused type.
    mDefaultType = Type;
    cUnitSettings::LoadDefaultsAndInform();
    InformEverybody(nCompressor::MAKEUP_RANGE.mId, sMakeupRange());
    mSideChain.LoadDefaultsAndInform();
}

SLONG cCompressor::DefaultOf(int Setting) const
{
    if (Setting == eType)
        return mDefaultType;
    // Reads the type that is stored now. While defaults are loaded that is already the new one,
    // because eType is row 0 and rows are stored in order.
    if (Setting == eAttack && Value(eType) == nCompressor::MANUAL_PEAK)
        return TimeWordOf(0.8557);
    return cUnitSettings::DefaultOf(Setting);
}

std::optional<SLONG> cCompressor::Accept(int Setting, SLONG Value) const
{
    switch (Setting) {
    case eType:
        if (IsCompressorTypeEnabled(Value))
            return Value;
        ERR_TRACE("Cant SetCompressType: %d", Value);
        return {};
    // Apply uses the value as an index into RATIOS, so anything outside must be stopped here.
    case eRatio:
        if (Value >= 0 && Value < SLONG(std::size(nCompressor::RATIOS)))
            return Value;
        return {};
    case eMakeupGain:
        // Limited rather than refused: an edit above the range gets the highest gain, and
        // everybody is then informed of it.
        return std::clamp<SLONG>(Value, sMakeupRange().mLowest, sMakeupRange().mHighest);
    }
    // An edit leaves an emulation's value as it is, and a record or stored memory brings its
    // default.
    if (Setting >= eFirstOfEmulations)
        return {};
    return Value;
}

void cCompressor::EntrypointMessage(cZuNetMessage &Message)
{
    // The range is fixed, so a message with it is passed on to the others and nothing is stored.
    if (Message.mMethod == nCompressor::MAKEUP_RANGE.mId)
        InformOtherObjects(Message);
    else if (!mSideChain.EntrypointMessage(Message))
        cUnitSettings::EntrypointMessage(Message);
}

void cCompressor::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    // A new subscriber gets the same fixed range that LoadDefaultsOf and SetStatus inform.
    if (SourceMethod == nCompressor::MAKEUP_RANGE.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, sMakeupRange());
    else if (!mSideChain.UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod))
        cUnitSettings::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cCompressor::Apply(int Setting)
{
    switch (Setting) {
    case eType:
        mDriver.ChangeDetector(Value(eType) == nCompressor::MANUAL_RMS);
        // The type also decides which kind of release is used, so the release has to be written
        // again with it.
        [[fallthrough]];
    case eRelease:
        if (Value(eType) == nCompressor::MANUAL_RMS)
            mDriver.UseExponentialRelease(UWORDToTime(UWORD(Value(eRelease))));
        else
            mDriver.UseLinearRelease(UWORDToTime(UWORD(Value(eRelease))));
        break;
    case eEnable:
    case eParallel:
    case eWetGain:
    case eDryGain:
        // These four settings make up one pair of gains. Disabled, only the dry path is open, at 0
        // dB; enabled without parallel, only the wet path; the two gain settings count only when
        // both flags are set.
        if (!Value(eEnable))
            mDriver.ChangeWetDry(0, GAIN_OFF);
        else if (!Value(eParallel))
            mDriver.ChangeWetDry(GAIN_OFF, 0);
        else
            mDriver.ChangeWetDry(GAIN(Value(eDryGain)), GAIN(Value(eWetGain)));
        break;
    case eThreshold:
        mDriver.ChangeThreshold(GAIN(Value(eThreshold)));
        break;
    case eAttack:
        mDriver.ChangeAttack(UWORDToTime(UWORD(Value(eAttack))));
        break;
    case eRatio:
        // The index is within the list because Accept has checked it for edits, records and stored
        // values.
        mDriver.ChangeRatio(nCompressor::RATIOS[Value(eRatio)]);
        break;
    case eMakeupGain:
        mDriver.ChangeMakeupGain(GAIN(Value(eMakeupGain)));
        break;
    case eSoftKnee:
        mDriver.ChangeKnee(Value(eSoftKnee));
        break;
    }
}

void cCompressor::GetStatus(cFieldWriter &Status) const
{
    cUnitSettings::GetStatus(Status);
    // The side chain lies behind all rows of the table, where SetStatus looks for it.
    Status.Field(mSideChain.GetSettings());
}

void cCompressor::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cFieldWriter BeforeSideChain;
    // Measures the version byte and the rows to find where the side chain begins. The call names
    // cUnitSettings because the override would count the side chain too.
    cUnitSettings::GetStatus(BeforeSideChain);
    sSideChainSettings SideChain;
    // A record of another version is refused as a whole.
    if (Status.mLength > 1 && Status.mData[0] == TABLE.mStatusVersion) {
        // Read into a local first, so a cut record changes nothing. As the side chain comes last,
        // the rows before it are there too once this succeeds.
        if (!ReadFields(SideChain, Status.mData.get(), Status.mLength, BeforeSideChain.Offset())) {
            TraceShortMessage(Status);
            return;
        }
        // The type is row 0 and follows the version byte. Without this check cUnitSettings would
        // put the default in place of a refused type and still take the rest of the record.
        if (!IsCompressorTypeEnabled(Status.mData[1])) {
            ERR_TRACE("Cant change to CompressType: %d", Status.mData[1]);
            return;
        }
        mSideChain.SetSettings(SideChain);
        InformEverybody(nCompressor::MAKEUP_RANGE.mId, sMakeupRange());
    }
    // A record of another version comes here with the side chain untouched, and cUnitSettings
    // deals with the version.
    cUnitSettings::SetStatus(Status, Recall);
}

cCompressorDriver::cCompressorDriver(const std::string &Name, cNonVolatileStorageManager &Storage,
                                     cFPGAAudioProc &Processor, const sCompressorParamAddressList &Addresses,
                                     UWORD SideChainBase, bool LoadDefaults)
    : mProcessor(Processor), mAddresses(Addresses), mSideChainBase(SideChainBase)
{
    // The object gets this driver while it is still being constructed and writes through it at
    // once, so the processor and the addresses must be set by now.
    CreateAudioObject<cCompressor>(Name, *this, Storage, LoadDefaults);
}

void cCompressorDriver::ChangeDetector(bool RMS)
{
    constexpr GAIN INPUT_GAIN = 0;

    // Only the two detector words depend on the type; the other three are the same for peak and
    // RMS and are written along with them.
    mProcessor.WriteCoefficientMemory(mAddresses.mDetector1, RMS ? 0xA0000 : 0);
    mProcessor.WriteCoefficientMemory(mAddresses.mDetector2, RMS ? 0x90000 : 0);
    mProcessor.WriteCoefficientMemory(mAddresses.mPeakHoldDecay, 0x0FF779C0);
    mProcessor.WriteCoefficientMemory(mAddresses.mHold, 0x900);
    mProcessor.WriteCoefficientMemory(mAddresses.mInputGain, COEFF_LOOKUP.GetCoeffS3d24(INPUT_GAIN));
}

/// The detector works with a sixteenth of the natural logarithm of the level.
void cCompressorDriver::ChangeThreshold(GAIN Threshold)
{
    constexpr int DETECTOR_HEADROOM = 7690;
    constexpr double GAINS_PER_DECADE = 20 * 256;

    // A threshold of 7690 gives 0. One decade lower, at 2570, it is ln(0.1) / 16, about -0.144,
    // and a threshold of 0 dB gives about -0.216.
    const double Level = std::log(std::pow(10.0, (Threshold - DETECTOR_HEADROOM) / GAINS_PER_DECADE)) / 16;
    mProcessor.WriteCoefficientMemory(mAddresses.mThreshold, Word(Level));
}

void cCompressorDriver::ChangeKnee(bool Soft)
{
    // The three words belong together and are all written on each change, so that none is left
    // over from the other knee.
    mProcessor.WriteCoefficientMemory(mAddresses.mKnee3, Soft ? 0x00D783A0 : 0);
    mProcessor.WriteCoefficientMemory(mAddresses.mKnee1, Soft ? 0x0942CAE0 : cFPGAAudioProc::UNITY);
    mProcessor.WriteCoefficientMemory(mAddresses.mKnee2, Soft ? 0x086C8200 : 0);
}

void cCompressorDriver::ChangeRatio(double Ratio)
{
    /// -90 dB as the detector has it.
    constexpr ULONG GAIN_REDUCTION_LIMIT = 0xF5A36C00;

    // The share of the level above the threshold that is taken away, as a negative factor: a ratio
    // of 4 gives -0.75, a ratio of 1 gives 0 and so no compression.
    mProcessor.WriteCoefficientMemory(mAddresses.mRatio, Word(1 / Ratio - 1));
    mProcessor.WriteCoefficientMemory(mAddresses.mGainReductionLimit, GAIN_REDUCTION_LIMIT);
}

void cCompressorDriver::ChangeAttack(double Seconds)
{
    mProcessor.WriteCoefficientMemory(mAddresses.mAttack, SmoothingCoefficient(Seconds));
}

void cCompressorDriver::UseExponentialRelease(double Seconds)
{
    // The 0 switches off the linear release, which may still be set from the peak type.
    SetReleaseCoeffs(0, SmoothingCoefficient(Seconds));
}

void cCompressorDriver::UseLinearRelease(double Seconds)
{
    /// 10 dB in one sample.
    constexpr double TEN_dB_STEP_IN_FS = 7.4953942e-07f;

    // The time is that of a fall by 10 dB: 0.1 s gives steps of 7.5e-6, and 9600 of them make
    // 0.072, which is 10 dB on the detector's scale. Times of one step or less, 0 among them, take
    // UNITY, which avoids a division by 0 and a factor above 1.
    SetReleaseCoeffs(Seconds > TEN_dB_STEP_IN_FS ? Word(TEN_dB_STEP_IN_FS / Seconds) : cFPGAAudioProc::UNITY, 0);
}

// Both callers pass 0 for the kind they don't use, so one release at most is in force. Both words
// are written each time, or the former kind would go on working after a change of type.
void cCompressorDriver::SetReleaseCoeffs(ULONG Linear, ULONG Exponential)
{
    mProcessor.WriteCoefficientMemory(mAddresses.mExponentialRelease, Exponential);
    mProcessor.WriteCoefficientMemory(mAddresses.mLinearRelease, Linear);
}

void cCompressorDriver::ChangeMakeupGain(GAIN Gain)
{
    mProcessor.WriteCoefficientMemory(mAddresses.mMakeupGain, COEFF_LOOKUP.GetCoeffS3d24(Gain));
}

void cCompressorDriver::ChangeWetDry(GAIN Dry, GAIN Wet)
{
    mProcessor.WriteCoefficientMemory(mAddresses.mDryGain, COEFF_LOOKUP.GetCoeffS3d24(Dry));
    mProcessor.WriteCoefficientMemory(mAddresses.mWetGain, COEFF_LOOKUP.GetCoeffS3d24(Wet));
}

void cCompressorDriver::UpdateCoefficients(UBYTE Band, const sBiquadWords &Words)
{
    WriteSection(mProcessor, mSideChainBase, Band, Words);
}

// Uses the compressor's own table, so its rows match those of the two sides. The makeup range is
// no row and needs a link of its own, which is taken from the left side only. gSystemBuilder must
// exist by now.
cCompressorIntermediate::cCompressorIntermediate(const std::string &Name, const std::string &Left,
                                                 const std::string &Right)
    : cLinkedIntermediate(Name, Left, Right, cCompressor::TABLE, {}, cCompressor::EXTRA_PARAMETERS),
      mSideChain(*this, nCompressor::FILTER.mFirst, Left, Right)
{
    const UWORD Range = nCompressor::MAKEUP_RANGE.mId;
    gSystemBuilder->AddLinkCommandToList(
        {.mSourceParam = Range, .mDestParam = Range, .mSourcePath = Left, .mDestinationPath = Name});
}

cCompressorIntermediate::~cCompressorIntermediate()
{
    // As in cCompressor, this comes before mSideChain is destroyed.
    Unregister();
}

void cCompressorIntermediate::EntrypointMessage(cZuNetMessage &Message)
{
    // The range that arrives over the link from the left side is handed on to this object's own
    // subscribers.
    if (Message.mMethod == nCompressor::MAKEUP_RANGE.mId)
        InformOtherObjects(Message);
    else if (!mSideChain.EntrypointMessage(Message))
        cLinkedIntermediate::EntrypointMessage(Message);
}

void cCompressorIntermediate::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                              UWORD SourceMethod)
{
    // Answered from the fixed range, without asking either side.
    if (SourceMethod == nCompressor::MAKEUP_RANGE.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, cCompressor::sMakeupRange());
    else if (!mSideChain.UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod))
        cLinkedIntermediate::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
