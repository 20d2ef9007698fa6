/*
 * Takes apart the blocks of raw readings that arrive in EntrypointMessage and tells the words in
 * them as single meters. RepeatBlock walks a block with the word tables below and hands levels to
 * RepeatMeter, which ramps them, and reductions to RepeatReduction, which does not. Level, peak
 * and told flag of a meter live in mMeters, indexed by method. Two values gather between messages:
 * input gains, from which post-fader meters are computed, and the highest reading, which input and
 * mix blocks raise and the mix block tells and clears. Ballistics are read at the next
 * measurement, so a new setting needs no recalculation.
 */
#include "MeteringRepeaterBase.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>
#include <limits>
#include <span>
#include <utility>

/// A measurement that a block holds for each channel.
struct sMeterWord {
    // Both kinds of level go through the ballistics; eLevelForHighest also competes for the
    // HIGHEST meter. A reduction is told as it was read, without ramp or peak.
    enum eKind { eLevel, eLevelForHighest, eReduction };

    // The method for channel 0; RepeatBlock adds the channel number to it.
    UWORD mMethod;
    eKind mKind;
};

/// Channel after channel, each with these words.
struct sMeterGroup {
    UWORD mChannels;
    std::span<const sMeterWord> mWords;
};

namespace {

// With more messages than this in the buffer, RepeatBlock drops a whole block instead of adding
// one message or more for each word.
constexpr ULONG MOST_WAITING_MESSAGES = 2000;
constexpr UBYTE STATUS_VERSION = 1;

// These two are marks, not steps: RampMeter compares the setting with them and takes over the
// reading in one measurement instead of adding them.
constexpr GAIN JUMP_UP = std::numeric_limits<GAIN>::max();
constexpr GAIN JUMP_DOWN = GAIN_OFF;
/// Below it a sum of gains is silence.
constexpr int LOWEST_SUM = -96 * 256;

constexpr UBYTE BANDS = nMetering::ANALYSER_BANDS;

constexpr sRecordParameter BLOCKS[] = {nMeteringSources::INPUT_BLOCK_1, nMeteringSources::INPUT_BLOCK_2,
                                       nMeteringSources::MIX_BLOCK, nMeteringSources::MONITOR_BLOCK,
                                       nMeteringSources::ECHO_CANCELLER_BLOCK};

constexpr UWORD SETTINGS[] = {nMetering::ATTACK.mId, nMetering::DECAY.mId, nMetering::PEAK_HOLD.mId};

// The rows stand in the order of the words that a channel has in the block. RepeatBlock reads one
// SWORD for each row, so a row moved, added or removed here shifts the meaning of the words behind
// it.
constexpr sMeterWord INPUT_BLOCK_1[] = {
    {nMetering::INPUT_POST_TRIM[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::INPUT_POST_PEQ[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::INPUT_POST_COMPRESSOR[0].mId, sMeterWord::eLevel},
    {nMetering::INPUT_POST_DELAY[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::INPUT_PRE_FADER[0].mId, sMeterWord::eLevelForHighest},
};
constexpr sMeterWord INPUT_BLOCK_2[] = {
    {nMetering::INPUT_GATE_SIDE_CHAIN[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::INPUT_COMPRESSOR_SIDE_CHAIN[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::INPUT_GATE_REDUCTION[0].mId, sMeterWord::eReduction},
    {nMetering::INPUT_COMPRESSOR_REDUCTION[0].mId, sMeterWord::eReduction},
};
constexpr sMeterWord MIX_BLOCK[] = {
    {nMetering::MIX_POST_EXTERNAL_INPUT[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::MIX_POST_MATRIX[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::MIX_POST_PEQ[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::MIX_POST_GEQ[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::MIX_POST_COMPRESSOR[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::MIX_POST_FADER[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::MIX_POST_LIMITER[0].mId, sMeterWord::eLevelForHighest},
    {nMetering::MIX_COMPRESSOR_SIDE_CHAIN[0].mId, sMeterWord::eLevel},
    {nMetering::MIX_COMPRESSOR_REDUCTION[0].mId, sMeterWord::eReduction},
    {nMetering::MIX_LIMITER_REDUCTION[0].mId, sMeterWord::eReduction},
};
constexpr sMeterWord SIGNAL_GENERATOR[] = {{nMetering::SIGNAL_GENERATOR[0].mId, sMeterWord::eLevel}};
constexpr sMeterWord ANALYSER_LEFT[] = {{nMetering::ANALYSER_LEFT[0].mId, sMeterWord::eLevel}};
constexpr sMeterWord ANALYSER_RIGHT[] = {{nMetering::ANALYSER_RIGHT[0].mId, sMeterWord::eLevel}};
constexpr sMeterWord ECHO_CANCELLER[] = {{nMetering::ECHO_CANCELLER[0].mId, sMeterWord::eLevel}};

/// By eMeterType.
constexpr UWORD METERS_OF_TYPES[] = {
    0,
    nMetering::INPUT_POST_TRIM[0].mId,
    nMetering::INPUT_POST_PEQ[0].mId,
    nMetering::INPUT_POST_COMPRESSOR[0].mId,
    nMetering::INPUT_POST_DELAY[0].mId,
    nMetering::INPUT_GATE_SIDE_CHAIN[0].mId,
    nMetering::INPUT_COMPRESSOR_SIDE_CHAIN[0].mId,
    nMetering::INPUT_GATE_REDUCTION[0].mId,
    nMetering::INPUT_COMPRESSOR_REDUCTION[0].mId,
    nMetering::MIX_POST_EXTERNAL_INPUT[0].mId,
    nMetering::MIX_POST_MATRIX[0].mId,
    nMetering::MIX_POST_PEQ[0].mId,
    nMetering::MIX_POST_GEQ[0].mId,
    nMetering::MIX_POST_COMPRESSOR[0].mId,
    nMetering::MIX_POST_FADER[0].mId,
    nMetering::MIX_POST_INSERT[0].mId,
    nMetering::MIX_COMPRESSOR_REDUCTION[0].mId,
    nMetering::MIX_COMPRESSOR_REDUCTION[0].mId,
    nMetering::MIX_POST_LIMITER[0].mId,
    nMetering::SIGNAL_GENERATOR[0].mId,
};

// Meters lie in two ranges of methods, and what lies between HIGHEST and the echo canceller is
// none. The second range has no upper end here.
bool IsMeter(UWORD Method)
{
    return (Method >= nMetering::INPUT_POST_TRIM[0].mId && Method <= nMetering::HIGHEST.mId) ||
           Method >= nMetering::ECHO_CANCELLER[0].mId;
}

} // namespace

UWORD GetMeteringParameter(eMeterType Type, UBYTE Index)
{
    if (Type == 0 || Type >= std::size(METERS_OF_TYPES)) {
        ERR_TRACE("Unknown MeteringPoint = %d", Type);
        return 0;
    }
    // The table holds the method of index 0 and the indices follow it: type 1 with index 3 gives
    // INPUT_POST_TRIM[0].mId + 3. The index is not checked against the number of channels.
    return UWORD(METERS_OF_TYPES[Type] + Index);
}

cMeteringRepeaterBase::cMeteringRepeaterBase(const std::string &Name, const std::string &UnitPathPrefix,
                                             UBYTE NumberOfInputs, UBYTE NumberOfMixes, bool Scan)
    : cNetObject(Name, NUMBER_OF_PARAMETERS, Scan), mNumberOfInputs(NumberOfInputs), mNumberOfMixes(NumberOfMixes),
      mMeters(NUMBER_OF_PARAMETERS)
{
    // Until the link below has brought an input's gain, its fader counts as closed and its
    // post-fader meter shows silence. mInputGains has 64 places, which is the most inputs a caller
    // may ask for.
    std::ranges::fill(mInputGains, GAIN_OFF);
    for (UWORD Input = 0; Input < NumberOfInputs; ++Input) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = nMixer::INPUT_TOTAL[Input].mId,
                                              .mDestParam = nMetering::INPUT_GAIN[Input].mId,
                                              .mSourcePath = UnitPathPrefix + nMixer::OBJECT.mName,
                                              .mDestinationPath = Name,
                                              .mSync = true});
    }
}

void cMeteringRepeaterBase::CreateAssignments(const std::string &MeteringSourcesPath, bool Remove, bool DataGram)
{
    for (const sRecordParameter &Block : BLOCKS)
        LinkBlock(Block, MeteringSourcesPath, Remove, DataGram);
}

void cMeteringRepeaterBase::LinkBlock(const sRecordParameter &Block, const std::string &MeteringSourcesPath,
                                      bool Remove, bool DataGram)
{
    // The destination method differs from block to block, and EntrypointMessage chooses the word
    // table by it.
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = Block.mId,
                                          .mDestParam = nMetering::MethodOfBlock(Block),
                                          .mSourcePath = MeteringSourcesPath,
                                          .mDestinationPath = GetName(),
                                          .mDataGram = DataGram,
                                          .mRemove = Remove});
}

void cMeteringRepeaterBase::LoadDefaults()
{
    *mBallistics = {};
    ResetPeaks();
}

void cMeteringRepeaterBase::EntrypointMessage(cZuNetMessage &Message)
{
    // Signed on purpose: a method below INPUT_GAIN gives a negative number here and falls through
    // to the switch.
    const int Input = Message.mMethod - nMetering::INPUT_GAIN[0].mId;
    if (Input >= 0 && Input < mNumberOfInputs) {
        UWORD Gain = 0;
        // A message that cannot be read leaves the old gain. A new one shows in the post-fader
        // meter when the next first input block comes.
        if (Message.GetValues(Gain))
            mInputGains[Input] = UWORDToGain(Gain);
        return;
    }

    UWORD Setting = 0;
    switch (Message.mMethod) {
    case nMetering::MethodOfBlock(nMeteringSources::INPUT_BLOCK_1):
        RepeatBlock(Message, {{mNumberOfInputs, INPUT_BLOCK_1}});
        break;
    case nMetering::MethodOfBlock(nMeteringSources::INPUT_BLOCK_2):
        RepeatBlock(Message, {{mNumberOfInputs, INPUT_BLOCK_2}});
        break;
    case nMetering::MethodOfBlock(nMeteringSources::MIX_BLOCK):
        RepeatBlock(Message, {{mNumberOfMixes, MIX_BLOCK}});
        // Two constant meters, told at the pace of the mix blocks like real ones.
        InformEverybody(nMetering::SILENCE.mId, GAIN_OFF, GAIN_OFF);
        InformEverybody(nMetering::ZERO.mId, UBYTE(0));
        // The value covers the input blocks since the last mix block as well as this one: with
        // -2560 from an input and -5120 from a mix, -2560 goes into the ramp. The exchange begins
        // the next collection at silence.
        RepeatMeter(nMetering::HIGHEST.mId, std::exchange(mHighestReading, GAIN_OFF));
        break;
    case nMetering::MethodOfBlock(nMeteringSources::MONITOR_BLOCK):
        // RepeatAnalyser reads the levels that this call has just ramped, so it has nothing new to
        // tell after a dropped block.
        if (RepeatBlock(Message, {{8, SIGNAL_GENERATOR}, {BANDS, ANALYSER_LEFT}, {BANDS, ANALYSER_RIGHT}}))
            RepeatAnalyser();
        break;
    case nMetering::MethodOfBlock(nMeteringSources::ECHO_CANCELLER_BLOCK):
        RepeatBlock(Message, {{48, ECHO_CANCELLER}});
        break;
    case nMetering::ATTACK.mId:
        if (!Message.GetValues(Setting))
            return;
        mBallistics->mAttack = UWORDToGain(Setting);
        break;
    case nMetering::DECAY.mId:
        if (!Message.GetValues(Setting))
            return;
        mBallistics->mDecay = UWORDToGain(Setting);
        break;
    case nMetering::PEAK_HOLD.mId:
        if (!Message.GetValues(Setting))
            return;
        mBallistics->mPeakHold = Setting;
        // Needed above all when the old setting was 0: the hold counters are then 0 and do not
        // run, so without a reset an old peak would stay until a higher reading came.
        ResetPeaks();
        break;
    case nMetering::PEAK_RESET.mId:
        ResetPeaks();
        break;
    case M_ALL_SET_CURRENT_STORE:
        return SetStatus(Message);
    case M_ALL_GET_CURRENT_STORE:
        // SetStatus reads the same four values in the same order, so both must change together.
        return SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK, STATUS_VERSION,
                          GetSetting(nMetering::ATTACK.mId), GetSetting(nMetering::DECAY.mId),
                          GetSetting(nMetering::PEAK_HOLD.mId));
    case M_ALL_COPY_DEFAULT_TO_CURRENT_STORE:
        LoadDefaults();
        return InformSettings();
    default:
        return cNetObject::EntrypointMessage(Message);
    }
    // Cases that break get here, even after a dropped block; those that return, such as a setting
    // that could not be read, do not.
    InformOtherObjects(Message);
}

void cMeteringRepeaterBase::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                            UWORD SourceMethod)
{
    // A new subscriber gets a setting at once. For a meter, only the flag is cleared, so that the
    // next reading goes out through InformEverybody even if nothing has changed.
    if (std::ranges::find(SETTINGS, SourceMethod) != std::end(SETTINGS))
        SendValues(ConnectionId, Handle, DestinationMethod, GetSetting(SourceMethod));
    else if (IsMeter(SourceMethod))
        MeterOf(SourceMethod).mIsTold = false;
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

bool cMeteringRepeaterBase::RepeatBlock(const cZuNetMessage &Message, std::initializer_list<sMeterGroup> Groups)
{
    // The length is checked for all groups before the first word is told, so a short block is not
    // repeated in part. For 40 inputs, the first input block needs 40 * 5 = 200 words.
    std::size_t Length = 0;
    for (const sMeterGroup &Group : Groups)
        Length += Group.mChannels * Group.mWords.size() * sizeof(SWORD);
    // Blocks come 50 times in a second: a short one leaves no trace.
    if (Message.mLength < Length || SyscallGetNumberOfMessagesInBuffer() > MOST_WAITING_MESSAGES)
        return false;

    cFieldReader Block(Message.mData.get(), Message.mLength);
    for (const sMeterGroup &Group : Groups) {
        // Channels are the outer loop: with the four words of the second input block, the fifth
        // word is the first one of channel 1.
        for (UWORD Channel = 0; Channel < Group.mChannels; ++Channel) {
            for (const sMeterWord &Word : Group.mWords) {
                SWORD Reading = 0;
                Block.Field(Reading);
                const UWORD Method = UWORD(Word.mMethod + Channel);
                if (Word.mKind == sMeterWord::eReduction) {
                    RepeatReduction(Method, Reading);
                    continue;
                }
                // The raw reading competes, not the ramped level, because HIGHEST gets a ramp of
                // its own when it is told.
                if (Word.mKind == sMeterWord::eLevelForHighest)
                    mHighestReading = std::max(mHighestReading, Reading);
                RepeatMeter(Method, Reading);
                // No block carries post-fader levels; they are derived from this word and the
                // input's gain.
                if (Word.mMethod == nMetering::INPUT_PRE_FADER[0].mId)
                    RepeatPostFader(UBYTE(Channel), Reading);
            }
        }
    }
    return true;
}

void cMeteringRepeaterBase::RepeatMeter(UWORD Method, SWORD Reading)
{
    sMeteringData &Meter = MeterOf(Method);
    const sMeteringData Before = Meter;
    RampMeter(Meter, Reading);
    // The exchange stands first so that the flag is set whether or not the values differ. The hold
    // counter is left out of the comparison, since subscribers are not told it.
    if (std::exchange(Meter.mIsTold, true) && Meter.mValue == Before.mValue && Meter.mPeak == Before.mPeak)
        InformAgain(Method, Meter.mValue, Meter.mPeak);
    else
        InformEverybody(Method, Meter.mValue, Meter.mPeak);
}

void cMeteringRepeaterBase::RepeatReduction(UWORD Method, SWORD Reading)
{
    sMeteringData &Meter = MeterOf(Method);
    const SWORD Before = std::exchange(Meter.mValue, Reading);
    if (std::exchange(Meter.mIsTold, true) && Reading == Before)
        InformAgain(Method, Reading, UBYTE(0));
    else
        InformEverybody(Method, Reading, UBYTE(0));
}

void cMeteringRepeaterBase::RepeatPostFader(UBYTE Input, SWORD Reading)
{
    const GAIN Gain = mInputGains[Input];
    // The sum is formed as int, before it is narrowed: a gain of -20000 and a reading of -10000
    // give -30000, which is below -24576 and so becomes GAIN_OFF.
    const int Sum = Gain + Reading;
    // GAIN_OFF is tested by itself because it is a mark, not a level: -32767 plus a reading of
    // 9000 would be -23767 and pass the limit.
    const bool IsSilent = Gain == GAIN_OFF || Reading == GAIN_OFF || Sum < LOWEST_SUM;
    RepeatMeter(nMetering::INPUT_POST_FADER[Input].mId, IsSilent ? GAIN_OFF : SWORD(Sum));
}

void cMeteringRepeaterBase::RepeatAnalyser()
{
    SWORD Levels[BANDS];
    for (UBYTE Band = 0; Band < BANDS; ++Band) {
        Levels[Band] = std::max(MeterOf(nMetering::ANALYSER_LEFT[Band].mId).mValue,
                                MeterOf(nMetering::ANALYSER_RIGHT[Band].mId).mValue);
    }
    // Among equally loud bands, max_element finds the first, so the lowest band wins.
    const UBYTE Loudest = UBYTE(std::ranges::max_element(Levels) - Levels);
    InformEverybody(nMetering::LOUDEST_BAND.mId, Loudest);
    InformEverybody(nMetering::ANALYSER.mId, Levels, Loudest);
}

void cMeteringRepeaterBase::RampMeter(sMeteringData &Meter, SWORD Reading) const
{
    // The names are bound by position, so they must follow the order of the fields in
    // sMeteringBallistics.
    const auto &[Attack, Decay, PeakHold] = *mBallistics;
    const bool Rises = Meter.mValue < Reading;
    // With the default decay of -384, a level of 0 goes to -384, -768 and then -1000 when the
    // reading stays at -1000; the clamp stops the last step from reaching -1152.
    const GAIN Step = Rises ? Attack : Decay;
    // Whatever step the network has set, a level never moves away from its reading.
    if (Step == (Rises ? JUMP_UP : JUMP_DOWN))
        Meter.mValue = Reading;
    else
        Meter.mValue = SWORD(
            std::clamp<int>(Meter.mValue + Step, std::min(Meter.mValue, Reading), std::max(Meter.mValue, Reading)));

    // The peak follows raw readings, so it can stand above a level that is still rising. A higher
    // reading starts the hold afresh, an equal one does not. With a hold of 25, the 25th
    // measurement after the peak replaces it by its own reading. With 0 the counter stays 0, and
    // the peak can only rise.
    if (Meter.mPeak < Reading || (Meter.mHoldCounter > 0 && --Meter.mHoldCounter == 0)) {
        Meter.mPeak = Reading;
        Meter.mHoldCounter = PeakHold;
    }
}

void cMeteringRepeaterBase::Restart(UWORD Method)
{
    sMeteringData &Meter = MeterOf(Method);
    // The old peak is read before the assignment overwrites it. Fields not named take their
    // defaults, so the level is silent, the counter 0 and the meter counts as not told.
    Meter = {.mPeak = mBallistics->mPeakHold == 0 ? Meter.mPeak : GAIN_OFF};
    if (Method == nMetering::HIGHEST.mId)
        mHighestReading = GAIN_OFF;
}

void cMeteringRepeaterBase::ResetPeaks()
{
    for (UWORD Method = nMetering::INPUT_POST_TRIM[0].mId; Method < nMetering::ANALYSER_LEFT[0].mId; ++Method) {
        MeterOf(Method).mPeak = GAIN_OFF;
        // On a silent meter the cleared peak stays GAIN_OFF at the next reading, which looks like
        // no change; without this, sync subscribers would keep the old peak.
        MeterOf(Method).mIsTold = false;
    }
}

UWORD cMeteringRepeaterBase::GetSetting(UWORD Method) const
{
    switch (Method) {
    case nMetering::ATTACK.mId:
        return GainToUWORD(mBallistics->mAttack);
    case nMetering::DECAY.mId:
        return GainToUWORD(mBallistics->mDecay);
    // Stands for PEAK_HOLD; callers pass only methods from SETTINGS.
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
    // The values go into locals first, so a short message or another version leaves the ballistics
    // as they were.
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
