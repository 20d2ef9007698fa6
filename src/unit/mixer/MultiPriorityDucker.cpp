/*
 * Lowers the other senders of a zone while one of its two priority inputs is loud enough; the
 * first also lowers the second. Meter links bring the levels of the named inputs to NewLevel,
 * which turns them into a reduction for each zone and priority. SetReduction stores it and has the
 * mixers recalculate, and they ask back through GetDuckerDepth. Settings and named inputs live in
 * the stored block, the reductions only in memory. SetMixers must have supplied at least one mixer
 * before levels arrive, as NewLevel consults the first.
 */
#include "MultiPriorityDucker.h"

#include "SendMatrix.h"

#include "base/Trace.h"
#include "model/protocol/Metering.h"
#include "unit/dsp/CoeffLookup.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>
#include <cstring>

using namespace nPriorityDucker;

namespace {

/// In the order of eInputWord.
constexpr sIndexed<sGainParameter> INPUT_WORDS[] = {THRESHOLD, DEPTH, RELEASE};

/// Method FIRST_METER + i brings the level of input i.
constexpr UWORD FIRST_METER = NON_PARAMETER_BASE;

/// Pages count levels from the nominal level, meters from full scale.
constexpr GAIN HEADROOM = GainOf(18);

/// Depths and releases are dB above this word.
constexpr UWORD NOTHING = 0x8000;
// Turns a release per second into a step per level message. The release has no clock of its own,
// so it moves only as levels arrive.
constexpr int METERS_A_SECOND = 50;

constexpr UBYTE STATUS_VERSION = 1;

/// The row is the word, the column the input.
std::optional<sGridCell> FindInputWord(UWORD Parameter)
{
    for (int Word = 0; Word < int(std::size(INPUT_WORDS)); ++Word) {
        if (const auto Input = INPUT_WORDS[Word].IndexOf(Parameter))
            return sGridCell{Word, *Input};
    }
    return {};
}

void LoadDefaults(std::span<UWORD> OfInput)
{
    for (std::size_t Word = 0; Word < OfInput.size(); ++Word)
        OfInput[Word] = INPUT_WORDS[Word].mFirst.AsWord().mDefault;
}

} // namespace

// The order of the two Take calls fixes where inputs and zones lie in the block, and it follows
// the order in which the members are declared. Keep comes after both parts are filled.
cMultiPriorityDucker::cMultiPriorityDucker(cNonVolatileStorageManager &Storage,
                                           const cMixerConfigurationBase &Configuration, const sRecall &Recall)
    : cUnitObject(OBJECT.mName, OBJECT.mParameters), mConfiguration(Configuration), mRecall(Recall),
      mBlock(Storage, 0x7107, 0x8EF8), mInputs(mBlock.Take<tInputWords>(Configuration.GetNumberOfInputs())),
      mZones(mBlock.Take<tPriorityInputs>(Configuration.GetNumberOfMixes()))
{
    if (!mBlock.HoldsValues()) {
        for (int Input = 0; Input < Configuration.GetNumberOfInputs(); ++Input)
            LoadDefaults(mInputs[Input]);
        std::memset(mZones, NO_INPUT, sizeof(tPriorityInputs) * Configuration.GetNumberOfMixes());
        mBlock.Keep();
    }
    // Going through the inputs, not the zones, links an input once however many zones name it.
    for (int Input = 0; Input < Configuration.GetNumberOfInputs(); ++Input) {
        if (IsPriorityInput(UBYTE(Input)))
            LinkMeter(UBYTE(Input), false);
    }
}

cMultiPriorityDucker::~cMultiPriorityDucker()
{
    Unregister();
}

GAIN cMultiPriorityDucker::GetDuckerDepth(UBYTE Input, UBYTE Zone) const
{
    const int Speaking = mConfiguration.IsZoneStereoRight(Zone) ? Zone - 1 : Zone;
    // One half of a stereo input does not duck the other.
    const auto IsPriority = [&](int Priority) {
        // Flipping the lowest bit gives the other half: for a named input 4 that is 5. Without the
        // NO_INPUT test, a sender that is no input would match an empty slot and escape the
        // ducking.
        const UBYTE Named = mZones[Speaking][Priority];
        return Input != NO_INPUT &&
               (Input == Named || (Input == (Named ^ 1) && mConfiguration.IsInputPairStereo(Input / 2)));
    };
    const SWORD *Reductions = mReductions[Speaking];
    if (IsPriority(0))
        return 0;
    // The second priority input yields to the first alone. Others take the deeper of the two, not
    // the sum: with -2560 and -5120 they go down by 5120, which is 20 dB.
    return IsPriority(1) ? Reductions[0] : std::min(Reductions[0], Reductions[1]);
}

void cMultiPriorityDucker::InputStereoChanged(UBYTE Pair)
{
    const int Right = 2 * Pair + 1;
    for (int Word = 0; Word < NUMBER_OF_INPUT_WORDS; ++Word) {
        if (mConfiguration.IsInputPairStereo(Pair))
            mInputs[Right][Word] = mInputs[Right - 1][Word];
        InformEverybody(INPUT_WORDS[Word][Right].mId, mInputs[Right][Word]);
    }
    // Zones that have named the right half name the pair now.
    for (int Zone = 0; Zone < mConfiguration.GetNumberOfMixes(); ++Zone) {
        // SetPriorityInput sends the present value through SpeakerOf again: with pair 3 now
        // stereo, a zone that names 7 gets 6, and the call returns true.
        for (int Priority = 0; Priority < PRIORITIES; ++Priority) {
            if (SetPriorityInput(Zone, Priority, mZones[Zone][Priority]))
                InformEverybody(PRIORITY_INPUT[Priority][Zone].mId, mZones[Zone][Priority]);
        }
    }
}

void cMultiPriorityDucker::ZoneStereoChanged(UBYTE Pair)
{
    const int Right = 2 * Pair + 1;
    for (int Priority = 0; Priority < PRIORITIES; ++Priority) {
        if (mConfiguration.IsZonePairStereo(Pair))
            SetPriorityInput(Right, Priority, mZones[Right - 1][Priority]);
        InformEverybody(PRIORITY_INPUT[Priority][Right].mId, mZones[Right][Priority]);
    }
}

UBYTE cMultiPriorityDucker::SpeakerOf(UBYTE Input) const
{
    // Another model may have had more.
    if (Input >= mConfiguration.GetNumberOfInputs())
        return NO_INPUT;
    return UBYTE(Input - mConfiguration.IsInputStereoRight(Input));
}

bool cMultiPriorityDucker::SetInputWord(int Input, int Word, UWORD Value)
{
    if (Input >= mConfiguration.GetNumberOfInputs() || mConfiguration.IsInputStereoRight(Input))
        return false;
    if (mConfiguration.IsInputStereoLeft(Input))
        mInputs[Input + 1][Word] = Value;
    return std::exchange(mInputs[Input][Word], Value) != Value;
}

bool cMultiPriorityDucker::SetPriorityInputOfPair(int Zone, int Priority, UBYTE Input)
{
    // The order of the tests matters: SetPriorityInput already changes the zone, so it runs only
    // for a left or mono zone that exists.
    if (Zone >= mConfiguration.GetNumberOfMixes() || mConfiguration.IsZoneStereoRight(Zone) ||
        !SetPriorityInput(Zone, Priority, Input))
        return false;
    if (mConfiguration.IsZoneStereoLeft(Zone))
        SetPriorityInput(Zone + 1, Priority, Input);
    // The other priority input may be speaking: it lowers the former one now, and the new one no longer.
    for (cSendMatrix *Mixer : mMixers)
        Mixer->CalculateZoneXpointGains(UBYTE(Zone));
    return true;
}

bool cMultiPriorityDucker::IsPriorityInput(UBYTE Input) const
{
    return std::any_of(mZones, mZones + mConfiguration.GetNumberOfMixes(),
                       [&](const tPriorityInputs &Zone) { return Zone[0] == Input || Zone[1] == Input; });
}

/// Levels come only from inputs that some zone names.
void cMultiPriorityDucker::LinkMeter(UBYTE Input, bool Remove)
{
    // The level after the fader of input 5 arrives as method FIRST_METER + 5, from which
    // EntrypointMessage gets the input back. Removing names the same two ends.
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = nMetering::INPUT_POST_FADER[Input].mId,
                                          .mDestParam = UWORD(FIRST_METER + Input),
                                          .mSourcePath = nMetering::OBJECT.mName,
                                          .mDestinationPath = GetName(),
                                          .mRemove = Remove});
}

bool cMultiPriorityDucker::SetPriorityInput(int Zone, int Priority, UBYTE Input)
{
    const UBYTE Old = mZones[Zone][Priority];
    Input = SpeakerOf(Input);
    if (Old == Input)
        return false;
    // Asked before the entry is written, while the test on Old comes after it: so a link is made
    // for the first zone that names an input and removed with the last. If zones 0 and 3 name
    // input 5 and zone 0 lets go, the link stays.
    const bool IsNew = Input < mConfiguration.GetNumberOfInputs() && !IsPriorityInput(Input);
    mZones[Zone][Priority] = Input;
    if (IsNew)
        LinkMeter(Input, false);
    if (Old < mConfiguration.GetNumberOfInputs() && !IsPriorityInput(Old))
        LinkMeter(Old, true);
    // Ducking caused by the former input must not linger under the new one. If the reduction is 0
    // already, this does not recalculate the mixers, so SetPriorityInputOfPair does it as well.
    SetReduction(Zone, Priority, 0);
    return true;
}

void cMultiPriorityDucker::NewLevel(UBYTE Input, GAIN Level)
{
    const tInputWords &Words = mInputs[Input];
    for (int Zone = 0; Zone < mConfiguration.GetNumberOfMixes(); ++Zone) {
        for (int Priority = 0; Priority < PRIORITIES; ++Priority) {
            if (mZones[Zone][Priority] != Input)
                continue;
            // A word at or below NOTHING means no ducking; 0x9400 gives 5120, or 20 dB.
            const int Depth = std::max(0, Words[eDepth] - NOTHING);
            // A release of 10 dB a second is 2560 / 50 = 51 for each message, so 20 dB take 101
            // messages. The step is at least 1, or a small release would never end.
            const int Step = std::max(1, (Words[eRelease] - NOTHING) / METERS_A_SECOND);
            // Paging mutes the crosspoints into zones that are not called. One that is off is no matter: an input may
            // duck a zone that does not play it.
            const cSendMatrix &Inputs = *mMixers.front();
            const bool IsCalled = !Inputs.GetSend(Input, Zone).mOn || !Inputs.IsSendMuted(Input, Zone);
            // The reduction sets in at full depth with one message and goes back in steps, never
            // above 0. A threshold of -10 dB is compared with a meter level of -28 dB.
            const int Reduction = IsCalled && Level >= AddGains(UWORDToGain(Words[eThreshold]), -HEADROOM)
                                      ? -Depth
                                      : std::min(0, mReductions[Zone][Priority] + Step);
            SetReduction(Zone, Priority, SWORD(std::max<int>(Reduction, REDUCTION.mFirst.mMin)));
        }
    }
}

void cMultiPriorityDucker::SetReduction(int Zone, int Priority, SWORD Reduction)
{
    // Levels come many times a second, so an unchanged reduction causes no traffic. A new value is
    // stored before the mixers recalculate, because they read it through GetDuckerDepth.
    if (mReductions[Zone][Priority] == Reduction)
        return;
    mReductions[Zone][Priority] = Reduction;
    InformEverybody(REDUCTION[Priority][Zone].mId, Reduction);
    for (cSendMatrix *Mixer : mMixers)
        Mixer->CalculateZoneXpointGains(UBYTE(Zone));
}

void cMultiPriorityDucker::EntrypointMessage(cZuNetMessage &Message)
{
    const UWORD Method = Message.mMethod;
    if (Method >= FIRST_METER && Method < FIRST_METER + mConfiguration.GetNumberOfInputs()) {
        if (Message.mLength >= 2)
            NewLevel(UBYTE(Method - FIRST_METER), Message.GetDataBufferSWORD(0));
        return;
    }
    if (const auto Cell = FindInputWord(Method)) {
        const auto Word = UnpackParameter(*this, Message, FORM_WORD);
        if (!Word)
            return;
        SetInputWord(Cell->mColumn, Cell->mRow, UWORD(*Word));
        InformOtherObjects(Message);
    } else if (const auto Priority = PRIORITY_INPUT.CellOf(Method)) {
        const auto Input = UnpackParameter(*this, Message, FORM_BYTE);
        if (!Input)
            return;
        // A right half is replaced by the left one. Then everybody must hear the corrected value;
        // otherwise the message is passed on as it came.
        const UBYTE Speaker = SpeakerOf(UBYTE(*Input));
        SetPriorityInputOfPair(Priority->mColumn, Priority->mRow, Speaker);
        if (Speaker == *Input)
            InformOtherObjects(Message);
        else
            InformEverybody(Method, Speaker);
    } else if (!REDUCTION.CellOf(Method)) {
        // Messages to a reduction are dropped, since it is worked out here and can only be read.
        cUnitObject::EntrypointMessage(Message);
    }
}

void cMultiPriorityDucker::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                           UWORD SourceMethod)
{
    const auto Send = [&](auto Value) { SendValues(ConnectionId, Handle, DestinationMethod, Value); };
    if (const auto Word = FindInputWord(SourceMethod))
        Send(Word->mColumn < mConfiguration.GetNumberOfInputs() ? mInputs[Word->mColumn][Word->mRow] : UWORD(0));
    else if (const auto Input = PRIORITY_INPUT.CellOf(SourceMethod))
        Send(Input->mColumn < mConfiguration.GetNumberOfMixes() ? mZones[Input->mColumn][Input->mRow] : NO_INPUT);
    else if (const auto Reduction = REDUCTION.CellOf(SourceMethod))
        Send(mReductions[Reduction->mColumn][Reduction->mRow]);
    else
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cMultiPriorityDucker::GetStatus(cFieldWriter &Status) const
{
    // The two counts let SetStatus read a record from a unit of another size. A change of this
    // layout needs a new STATUS_VERSION.
    Status.Field(STATUS_VERSION);
    Status.Field(mConfiguration.GetNumberOfInputs());
    Status.Field(mConfiguration.GetNumberOfMixes());
    for (int Input = 0; Input < mConfiguration.GetNumberOfInputs(); ++Input)
        Status.Field(mInputs[Input]);
    for (int Zone = 0; Zone < mConfiguration.GetNumberOfMixes(); ++Zone)
        Status.Field(mZones[Zone]);
}

void cMultiPriorityDucker::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    UBYTE Version = 0, NumberOfInputs = 0, NumberOfMixes = 0;
    Reader.Field(Version);
    Reader.Field(NumberOfInputs);
    Reader.Field(NumberOfMixes);
    // 32 inputs and 16 zones need 32 * 6 + 16 * 2 = 224 bytes, checked before anything is changed.
    const std::size_t Needed = sizeof(tInputWords) * NumberOfInputs + sizeof(tPriorityInputs) * NumberOfMixes;
    if (Version != STATUS_VERSION || Reader.BytesLeft() < Needed) {
        ERR_TRACE("Version number mismatch, Version  = %d", Version);
        return;
    }
    // What a smaller model does not have is as new after its backup.
    const int Inputs = Recall ? NumberOfInputs : std::max(NumberOfInputs, mConfiguration.GetNumberOfInputs());
    // With 16 zones in the record and 32 in the unit, a recall leaves zones 16 to 31 alone, and a
    // restored backup clears their priority inputs. Inputs follow the same rule.
    const int Mixes = Recall ? NumberOfMixes : std::max(NumberOfMixes, mConfiguration.GetNumberOfMixes());
    for (int Input = 0; Input < Inputs; ++Input) {
        tInputWords Words;
        LoadDefaults(Words);
        // Read even when the filter skips the input, or the fields after it would be taken from
        // the wrong place.
        if (Input < NumberOfInputs)
            Reader.Field(Words);
        if (!mRecall.mFilter.mOther[sOtherSceneSafeRecallFilter::ePriorityInputs])
            continue;
        for (int Word = 0; Word < NUMBER_OF_INPUT_WORDS; ++Word) {
            if (SetInputWord(Input, Word, Words[Word]))
                InformEverybody(INPUT_WORDS[Word][Input].mId, Words[Word]);
        }
    }
    for (int Zone = 0; Zone < Mixes; ++Zone) {
        tPriorityInputs Named = {NO_INPUT, NO_INPUT};
        if (Zone < NumberOfMixes)
            Reader.Field(Named);
        if (Zone >= mConfiguration.GetNumberOfMixes() ||
            !mRecall.mFilter.mMixes[Zone][sMixSceneSafeRecallFilter::ePriorityInputs])
            continue;
        // The zone's own entry is announced, since SpeakerOf may have replaced the recorded input.
        for (int Priority = 0; Priority < PRIORITIES; ++Priority) {
            if (SetPriorityInputOfPair(Zone, Priority, Named[Priority]))
                InformEverybody(PRIORITY_INPUT[Priority][Zone].mId, mZones[Zone][Priority]);
        }
    }
}
