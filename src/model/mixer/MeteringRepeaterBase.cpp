#include "MeteringRepeaterBase.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>
#include <limits>
#include <span>
#include <utility>

/// A measurement that a block holds for each channel.
struct sMeterWord {
    enum eKind { eLevel, eLevelForHighest, eReduction };

    UWORD mMethod;
    eKind mKind;
};

/// Channel after channel, each with these words.
struct sMeterGroup {
    UWORD mChannels;
    std::span<const sMeterWord> mWords;
};

namespace {

constexpr ULONG MOST_WAITING_MESSAGES = 2000;
constexpr UBYTE STATUS_VERSION = 1;

constexpr GAIN JUMP_UP = std::numeric_limits<GAIN>::max();
constexpr GAIN JUMP_DOWN = GAIN_OFF;
/// Below it a sum of gains is silence.
constexpr int LOWEST_SUM = -96 * 256;

constexpr UBYTE BANDS = 31;

constexpr UWORD M_INPUT_BLOCK_1 = 4096;
constexpr UWORD M_INPUT_BLOCK_2 = 4097;
constexpr UWORD M_MIX_BLOCK = 4098;
constexpr UWORD M_MONITOR_BLOCK = 4102;
constexpr UWORD M_ECHO_CANCELLER_BLOCK = 4103;

/// The unit's metering sources number their blocks one higher.
constexpr UWORD BLOCKS[] = {M_INPUT_BLOCK_1, M_INPUT_BLOCK_2, M_MIX_BLOCK, M_MONITOR_BLOCK, M_ECHO_CANCELLER_BLOCK};

/// The mixer's method for the whole gain of input 0.
constexpr UWORD M_MIXER_INPUT_GAIN = 28864;

constexpr UWORD SETTINGS[] = {M_METERING_ATTACK, M_METERING_DECAY, M_METERING_PEAK_HOLD};

constexpr sMeterWord INPUT_BLOCK_1[] = {
    {M_METERING_INPUT_POST_TRIM, sMeterWord::eLevelForHighest},
    {M_METERING_INPUT_POST_PEQ, sMeterWord::eLevelForHighest},
    {M_METERING_INPUT_POST_COMPRESSOR, sMeterWord::eLevel},
    {M_METERING_INPUT_POST_DELAY, sMeterWord::eLevelForHighest},
    {M_METERING_INPUT_PRE_FADER, sMeterWord::eLevelForHighest},
};
constexpr sMeterWord INPUT_BLOCK_2[] = {
    {M_METERING_INPUT_GATE_SIDE_CHAIN, sMeterWord::eLevelForHighest},
    {M_METERING_INPUT_COMPRESSOR_SIDE_CHAIN, sMeterWord::eLevelForHighest},
    {M_METERING_INPUT_GATE_REDUCTION, sMeterWord::eReduction},
    {M_METERING_INPUT_COMPRESSOR_REDUCTION, sMeterWord::eReduction},
};
constexpr sMeterWord MIX_BLOCK[] = {
    {M_METERING_MIX_POST_EXTERNAL_INPUT, sMeterWord::eLevelForHighest},
    {M_METERING_MIX_POST_MATRIX, sMeterWord::eLevelForHighest},
    {M_METERING_MIX_POST_PEQ, sMeterWord::eLevelForHighest},
    {M_METERING_MIX_POST_GEQ, sMeterWord::eLevelForHighest},
    {M_METERING_MIX_POST_COMPRESSOR, sMeterWord::eLevelForHighest},
    {M_METERING_MIX_POST_FADER, sMeterWord::eLevelForHighest},
    {M_METERING_MIX_POST_LIMITER, sMeterWord::eLevelForHighest},
    {M_METERING_MIX_COMPRESSOR_SIDE_CHAIN, sMeterWord::eLevel},
    {M_METERING_MIX_COMPRESSOR_REDUCTION, sMeterWord::eReduction},
    {M_METERING_MIX_LIMITER_REDUCTION, sMeterWord::eReduction},
};
constexpr sMeterWord SIGNAL_GENERATOR[] = {{M_METERING_SIGNAL_GENERATOR, sMeterWord::eLevel}};
constexpr sMeterWord ANALYSER_LEFT[] = {{M_METERING_ANALYSER_LEFT, sMeterWord::eLevel}};
constexpr sMeterWord ANALYSER_RIGHT[] = {{M_METERING_ANALYSER_RIGHT, sMeterWord::eLevel}};
constexpr sMeterWord ECHO_CANCELLER[] = {{M_METERING_ECHO_CANCELLER, sMeterWord::eLevel}};

/// By eMeterType.
constexpr UWORD METERS_OF_TYPES[] = {
    0,
    M_METERING_INPUT_POST_TRIM,
    M_METERING_INPUT_POST_PEQ,
    M_METERING_INPUT_POST_COMPRESSOR,
    M_METERING_INPUT_POST_DELAY,
    M_METERING_INPUT_GATE_SIDE_CHAIN,
    M_METERING_INPUT_COMPRESSOR_SIDE_CHAIN,
    M_METERING_INPUT_GATE_REDUCTION,
    M_METERING_INPUT_COMPRESSOR_REDUCTION,
    M_METERING_MIX_POST_EXTERNAL_INPUT,
    M_METERING_MIX_POST_MATRIX,
    M_METERING_MIX_POST_PEQ,
    M_METERING_MIX_POST_GEQ,
    M_METERING_MIX_POST_COMPRESSOR,
    M_METERING_MIX_POST_FADER,
    M_METERING_MIX_POST_INSERT,
    M_METERING_MIX_COMPRESSOR_REDUCTION,
    M_METERING_MIX_COMPRESSOR_REDUCTION,
    M_METERING_MIX_POST_LIMITER,
    M_METERING_SIGNAL_GENERATOR,
};

} // namespace

UWORD GetMeteringParameter(eMeterType Type, UBYTE Index)
{
    if (Type == 0 || Type >= std::size(METERS_OF_TYPES)) {
        ERR_TRACE("Unknown MeteringPoint = %d", Type);
        return 0;
    }
    return UWORD(METERS_OF_TYPES[Type] + Index);
}

cMeteringRepeaterBase::cMeteringRepeaterBase(const std::string &Name, const std::string &UnitPathPrefix,
                                             UBYTE NumberOfInputs, UBYTE NumberOfMixes)
    : cNetObject(Name, NUMBER_OF_PARAMETERS), mNumberOfInputs(NumberOfInputs), mNumberOfMixes(NumberOfMixes),
      mMeters(NUMBER_OF_PARAMETERS)
{
    std::ranges::fill(mInputGains, GAIN_OFF);
    for (UWORD Input = 0; Input < NumberOfInputs; ++Input) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = UWORD(M_MIXER_INPUT_GAIN + Input),
                                              .mDestParam = UWORD(M_METERING_INPUT_GAIN + Input),
                                              .mSourcePath = UnitPathPrefix + "Mixer",
                                              .mDestinationPath = Name,
                                              .mSync = true});
    }
}

void cMeteringRepeaterBase::CreateAssignments(const std::string &MeteringSourcesPath, bool Remove, bool DataGram)
{
    for (const UWORD Block : BLOCKS) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = UWORD(Block + 1),
                                              .mDestParam = Block,
                                              .mSourcePath = MeteringSourcesPath,
                                              .mDestinationPath = GetName(),
                                              .mDataGram = DataGram,
                                              .mRemove = Remove});
    }
}

void cMeteringRepeaterBase::LoadDefaults()
{
    *mBallistics = {};
    ResetPeaks();
}

void cMeteringRepeaterBase::EntrypointMessage(cZuNetMessage &Message)
{
    const int Input = Message.mMethod - M_METERING_INPUT_GAIN;
    if (Input >= 0 && Input < mNumberOfInputs) {
        UWORD Gain = 0;
        if (Message.GetValues(Gain))
            mInputGains[Input] = UWORDToGain(Gain);
        return;
    }

    UWORD Setting = 0;
    switch (Message.mMethod) {
    case M_INPUT_BLOCK_1:
        RepeatBlock(Message, {{mNumberOfInputs, INPUT_BLOCK_1}});
        break;
    case M_INPUT_BLOCK_2:
        RepeatBlock(Message, {{mNumberOfInputs, INPUT_BLOCK_2}});
        break;
    case M_MIX_BLOCK:
        RepeatBlock(Message, {{mNumberOfMixes, MIX_BLOCK}});
        InformEverybody(M_METERING_SILENCE, GAIN_OFF, GAIN_OFF);
        InformEverybody(M_METERING_ZERO, UBYTE(0));
        RepeatMeter(M_METERING_HIGHEST, std::exchange(mHighestReading, GAIN_OFF));
        break;
    case M_MONITOR_BLOCK:
        if (RepeatBlock(Message, {{8, SIGNAL_GENERATOR}, {BANDS, ANALYSER_LEFT}, {BANDS, ANALYSER_RIGHT}}))
            RepeatAnalyser();
        break;
    case M_ECHO_CANCELLER_BLOCK:
        RepeatBlock(Message, {{48, ECHO_CANCELLER}});
        break;
    case M_METERING_ATTACK:
        if (!Message.GetValues(Setting))
            return;
        mBallistics->mAttack = UWORDToGain(Setting);
        break;
    case M_METERING_DECAY:
        if (!Message.GetValues(Setting))
            return;
        mBallistics->mDecay = UWORDToGain(Setting);
        break;
    case M_METERING_PEAK_HOLD:
        if (!Message.GetValues(Setting))
            return;
        mBallistics->mPeakHold = Setting;
        ResetPeaks();
        break;
    case M_METERING_PEAK_RESET:
        ResetPeaks();
        break;
    case M_ALL_SET_CURRENT_STORE:
        return SetStatus(Message);
    case M_ALL_GET_CURRENT_STORE:
        return SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK, STATUS_VERSION,
                          GetSetting(M_METERING_ATTACK), GetSetting(M_METERING_DECAY),
                          GetSetting(M_METERING_PEAK_HOLD));
    case M_ALL_COPY_DEFAULT_TO_CURRENT_STORE:
        LoadDefaults();
        return InformSettings();
    default:
        return cNetObject::EntrypointMessage(Message);
    }
    InformOtherObjects(Message);
}

void cMeteringRepeaterBase::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                            UWORD SourceMethod)
{
    if (std::ranges::find(SETTINGS, SourceMethod) != std::end(SETTINGS))
        SendValues(ConnectionId, Handle, DestinationMethod, GetSetting(SourceMethod));
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

bool cMeteringRepeaterBase::RepeatBlock(const cZuNetMessage &Message, std::initializer_list<sMeterGroup> Groups)
{
    std::size_t Length = 0;
    for (const sMeterGroup &Group : Groups)
        Length += Group.mChannels * Group.mWords.size() * sizeof(SWORD);
    // Blocks come 50 times in a second: a short one leaves no trace.
    if (Message.mLength < Length || SyscallGetNumberOfMessagesInBuffer() > MOST_WAITING_MESSAGES)
        return false;

    cFieldReader Block(Message.mData.get(), Message.mLength);
    for (const sMeterGroup &Group : Groups) {
        for (UWORD Channel = 0; Channel < Group.mChannels; ++Channel) {
            for (const sMeterWord &Word : Group.mWords) {
                SWORD Reading = 0;
                Block.Field(Reading);
                const UWORD Method = UWORD(Word.mMethod + Channel);
                if (Word.mKind == sMeterWord::eReduction) {
                    InformEverybody(Method, Reading, UBYTE(0));
                    continue;
                }
                if (Word.mKind == sMeterWord::eLevelForHighest)
                    mHighestReading = std::max(mHighestReading, Reading);
                RepeatMeter(Method, Reading);
                if (Word.mMethod == M_METERING_INPUT_PRE_FADER)
                    RepeatPostFader(UBYTE(Channel), Reading);
            }
        }
    }
    return true;
}

void cMeteringRepeaterBase::RepeatMeter(UWORD Method, SWORD Reading)
{
    sMeteringData &Meter = MeterOf(Method);
    RampMeter(Meter, Reading);
    InformEverybody(Method, Meter.mValue, Meter.mPeak);
}

void cMeteringRepeaterBase::RepeatPostFader(UBYTE Input, SWORD Reading)
{
    const GAIN Gain = mInputGains[Input];
    const int Sum = Gain + Reading;
    const bool IsSilent = Gain == GAIN_OFF || Reading == GAIN_OFF || Sum < LOWEST_SUM;
    RepeatMeter(UWORD(M_METERING_INPUT_POST_FADER + Input), IsSilent ? GAIN_OFF : SWORD(Sum));
}

void cMeteringRepeaterBase::RepeatAnalyser()
{
    SWORD Levels[BANDS];
    for (UBYTE Band = 0; Band < BANDS; ++Band) {
        Levels[Band] = std::max(MeterOf(UWORD(M_METERING_ANALYSER_LEFT + Band)).mValue,
                                MeterOf(UWORD(M_METERING_ANALYSER_RIGHT + Band)).mValue);
    }
    const UBYTE Loudest = UBYTE(std::ranges::max_element(Levels) - Levels);
    InformEverybody(M_METERING_LOUDEST_BAND, Loudest);
    InformEverybody(M_METERING_ANALYSER, Levels, Loudest);
}

void cMeteringRepeaterBase::RampMeter(sMeteringData &Meter, SWORD Reading) const
{
    const auto &[Attack, Decay, PeakHold] = *mBallistics;
    if (Meter.mValue < Reading)
        Meter.mValue = Attack == JUMP_UP ? Reading : SWORD(std::min(Meter.mValue + Attack, int(Reading)));
    else
        Meter.mValue = Decay == JUMP_DOWN ? Reading : SWORD(std::max(Meter.mValue + Decay, int(Reading)));

    if (Meter.mPeak < Reading || (Meter.mHoldCounter > 0 && --Meter.mHoldCounter == 0)) {
        Meter.mPeak = Reading;
        Meter.mHoldCounter = PeakHold;
    }
}

void cMeteringRepeaterBase::ResetPeaks()
{
    for (UWORD Method = M_METERING_INPUT_POST_TRIM; Method < M_METERING_ANALYSER_LEFT; ++Method)
        MeterOf(Method).mPeak = GAIN_OFF;
}

UWORD cMeteringRepeaterBase::GetSetting(UWORD Method) const
{
    switch (Method) {
    case M_METERING_ATTACK:
        return GainToUWORD(mBallistics->mAttack);
    case M_METERING_DECAY:
        return GainToUWORD(mBallistics->mDecay);
    default:
        return mBallistics->mPeakHold;
    }
}

void cMeteringRepeaterBase::SetStatus(const cZuNetMessage &Message)
{
    UBYTE Version = 0;
    UWORD Attack = 0;
    UWORD Decay = 0;
    UWORD PeakHold = 0;
    if (!Message.GetValues(Version, Attack, Decay, PeakHold))
        return;
    if (Version != STATUS_VERSION) {
        ERR_TRACE("Surface Metering Repeater - Mismatch version numbers");
        return;
    }
    *mBallistics = {UWORDToGain(Attack), UWORDToGain(Decay), PeakHold};
    ResetPeaks();
    InformSettings();
}

void cMeteringRepeaterBase::InformSettings()
{
    for (const UWORD Method : SETTINGS)
        InformEverybody(Method, GetSetting(Method));
}
