#include "MultiPriorityDucker.h"

#include "SendMatrix.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr UWORD INPUT_WORDS = 0x1000;
constexpr UWORD PRIORITY_INPUTS = 0x10C0;
constexpr UWORD REDUCTIONS = 0x1140;
constexpr UWORD END_OF_PARAMETERS = 0x11C0;

/// Method FIRST_METER + i brings the level of input i.
constexpr UWORD FIRST_METER = NON_PARAMETER_BASE;
/// "Metering Repeater" informs the level behind the fader of input i here.
constexpr UWORD POST_FADER_METER = 4680;

constexpr UWORD DEFAULT_INPUT_WORDS[] = {0x6800, 0x9400, 0x8A00}; // -24 dB, 20 dB, 10 dB a second

/// Depths and releases are dB above this word.
constexpr UWORD NOTHING = 0x8000;
constexpr int METERS_A_SECOND = 50;
constexpr SWORD DEEPEST_REDUCTION = -12800;

constexpr UBYTE STATUS_VERSION = 1;

} // namespace

cMultiPriorityDucker::cMultiPriorityDucker(cNonVolatileStorageManager &Storage,
                                           const cMixerConfigurationBase &Configuration)
    : cUnitObject("Multi Priority Ducker", END_OF_PARAMETERS - PARAMETER_BASE), mConfiguration(Configuration),
      mBlock(Storage, 0x7107, 0x8EF8), mInputs(mBlock.Take<tInputWords>(Configuration.GetNumberOfInputs())),
      mZones(mBlock.Take<tPriorityInputs>(Configuration.GetNumberOfMixes()))
{
    if (!mBlock.HoldsValues()) {
        for (int Input = 0; Input < Configuration.GetNumberOfInputs(); ++Input)
            std::copy(std::begin(DEFAULT_INPUT_WORDS), std::end(DEFAULT_INPUT_WORDS), mInputs[Input]);
        std::memset(mZones, NO_INPUT, sizeof(tPriorityInputs) * Configuration.GetNumberOfMixes());
        mBlock.Keep();
    }
    for (int Input = 0; Input < Configuration.GetNumberOfInputs(); ++Input) {
        if (IsPriorityInput(UBYTE(Input)))
            LinkMeter(UBYTE(Input), false);
    }
}

cMultiPriorityDucker::~cMultiPriorityDucker()
{
    Unregister();
}

void cMultiPriorityDucker::SetRecallFilters(const cUnitSceneSafesOrRecallFilter &SafeFlags)
{
    mInputsSafe = SafeFlags.mOther[sOtherSceneSafeRecallFilter::ePriorityInputs];
    for (int Zone = 0; Zone < MOST_CHANNELS; ++Zone)
        mZonesSafe[Zone] = SafeFlags.mMixes[Zone][sMixSceneSafeRecallFilter::ePriorityInputs];
}

GAIN cMultiPriorityDucker::GetDuckerDepth(UBYTE Input, UBYTE Zone) const
{
    const int Speaking = mConfiguration.IsZoneStereoRight(Zone) ? Zone - 1 : Zone;
    const SWORD *Reductions = mReductions[Speaking];
    if (Input != NO_INPUT && Input == mZones[Speaking][0])
        return 0;
    if (Input != NO_INPUT && Input == mZones[Speaking][1])
        return Reductions[0];
    return std::min(Reductions[0], Reductions[1]);
}

bool cMultiPriorityDucker::IsPriorityInput(UBYTE Input) const
{
    return std::any_of(mZones, mZones + mConfiguration.GetNumberOfMixes(),
                       [&](const tPriorityInputs &Zone) { return Zone[0] == Input || Zone[1] == Input; });
}

/// Levels come only from inputs that some zone names.
void cMultiPriorityDucker::LinkMeter(UBYTE Input, bool Remove)
{
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = UWORD(POST_FADER_METER + Input),
                                          .mDestParam = UWORD(FIRST_METER + Input),
                                          .mSourcePath = "Metering Repeater",
                                          .mDestinationPath = GetName(),
                                          .mRemove = Remove});
}

void cMultiPriorityDucker::SetPriorityInput(int Zone, int Priority, UBYTE Input)
{
    const UBYTE Old = mZones[Zone][Priority];
    if (Old == Input)
        return;
    const bool IsNew = Input < mConfiguration.GetNumberOfInputs() && !IsPriorityInput(Input);
    mZones[Zone][Priority] = Input;
    if (IsNew)
        LinkMeter(Input, false);
    if (Old < mConfiguration.GetNumberOfInputs() && !IsPriorityInput(Old))
        LinkMeter(Old, true);
    SetReduction(Zone, Priority, 0);
}

void cMultiPriorityDucker::NewLevel(UBYTE Input, GAIN Level)
{
    const tInputWords &Words = mInputs[Input];
    for (int Zone = 0; Zone < mConfiguration.GetNumberOfMixes(); ++Zone) {
        for (int Priority = 0; Priority < PRIORITIES; ++Priority) {
            if (mZones[Zone][Priority] != Input)
                continue;
            const int Depth = std::max(0, Words[eDepth] - NOTHING);
            const int Step = std::max(1, (Words[eRelease] - NOTHING) / METERS_A_SECOND);
            const int Reduction =
                Level >= UWORDToGain(Words[eThreshold]) ? -Depth : std::min(0, mReductions[Zone][Priority] + Step);
            SetReduction(Zone, Priority, SWORD(std::max<int>(Reduction, DEEPEST_REDUCTION)));
        }
    }
}

void cMultiPriorityDucker::SetReduction(int Zone, int Priority, SWORD Reduction)
{
    if (mReductions[Zone][Priority] == Reduction)
        return;
    mReductions[Zone][Priority] = Reduction;
    InformEverybody(UWORD(REDUCTIONS + Priority * MOST_CHANNELS + Zone), Reduction);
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
    if (Method < PARAMETER_BASE || Method >= END_OF_PARAMETERS) {
        cUnitObject::EntrypointMessage(Message);
        return;
    }
    if (Method >= REDUCTIONS)
        return;
    const bool IsInputWord = Method < PRIORITY_INPUTS;
    if (Message.mLength < (IsInputWord ? 2 : 1)) {
        TraceShortMessage(Message);
        return;
    }
    const int Family = (Method - (IsInputWord ? INPUT_WORDS : PRIORITY_INPUTS)) / MOST_CHANNELS;
    const int Channel = Method % MOST_CHANNELS;
    if (IsInputWord && Channel < mConfiguration.GetNumberOfInputs())
        mInputs[Channel][Family] = Message.GetDataBufferUWORD(0);
    else if (!IsInputWord && Channel < mConfiguration.GetNumberOfMixes())
        SetPriorityInput(Channel, Family, Message.GetDataBufferUBYTE(0));
    InformOtherObjects(Message);
}

void cMultiPriorityDucker::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                           UWORD SourceMethod)
{
    const int Channel = SourceMethod % MOST_CHANNELS;
    if (SourceMethod < PARAMETER_BASE || SourceMethod >= END_OF_PARAMETERS) {
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    } else if (SourceMethod >= REDUCTIONS) {
        SendValues(ConnectionId, Handle, DestinationMethod,
                   mReductions[Channel][(SourceMethod - REDUCTIONS) / MOST_CHANNELS]);
    } else if (SourceMethod >= PRIORITY_INPUTS) {
        const bool Exists = Channel < mConfiguration.GetNumberOfMixes();
        SendValues(ConnectionId, Handle, DestinationMethod,
                   Exists ? mZones[Channel][(SourceMethod - PRIORITY_INPUTS) / MOST_CHANNELS] : NO_INPUT);
    } else {
        const bool Exists = Channel < mConfiguration.GetNumberOfInputs();
        SendValues(ConnectionId, Handle, DestinationMethod,
                   Exists ? mInputs[Channel][(SourceMethod - INPUT_WORDS) / MOST_CHANNELS] : UWORD(0));
    }
}

void cMultiPriorityDucker::GetStatus(cFieldWriter &Status) const
{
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
    const std::size_t Needed = sizeof(tInputWords) * NumberOfInputs + sizeof(tPriorityInputs) * NumberOfMixes;
    if (Version != STATUS_VERSION || Reader.BytesLeft() < Needed) {
        ERR_TRACE("Version number mismatch, Version  = %d", Version);
        return;
    }
    for (int Input = 0; Input < NumberOfInputs; ++Input) {
        tInputWords Words;
        Reader.Field(Words);
        if (Input >= mConfiguration.GetNumberOfInputs() || (Recall && mInputsSafe))
            continue;
        for (int Word = 0; Word < NUMBER_OF_INPUT_WORDS; ++Word) {
            if (std::exchange(mInputs[Input][Word], Words[Word]) != Words[Word])
                InformEverybody(UWORD(INPUT_WORDS + Word * MOST_CHANNELS + Input), Words[Word]);
        }
    }
    for (int Zone = 0; Zone < NumberOfMixes; ++Zone) {
        tPriorityInputs Inputs;
        Reader.Field(Inputs);
        if (Zone >= mConfiguration.GetNumberOfMixes() || (Recall && mZonesSafe[Zone]))
            continue;
        for (int Priority = 0; Priority < PRIORITIES; ++Priority) {
            if (mZones[Zone][Priority] == Inputs[Priority])
                continue;
            SetPriorityInput(Zone, Priority, Inputs[Priority]);
            InformEverybody(UWORD(PRIORITY_INPUTS + Priority * MOST_CHANNELS + Zone), Inputs[Priority]);
        }
    }
}
