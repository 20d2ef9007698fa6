/*
 * Mixes the inputs into the zones and controls the level of each mix's output. Strips of inputs,
 * zones and groups stand beside the send matrix of the base class. A message, a direct call or a
 * status record changes their targets; CalculateStrip and CalculateSend then work out the totals,
 * tell network listeners and pass the gains on to the coefficients. An input's strip acts through
 * its crosspoints, a zone's through its output coefficient, and a group's only through its
 * members. Fades advance in StepFades, and the tick tells once of all levels that have changed
 * since the last one.
 */
#include "Mixer.h"

#include "base/Trace.h"
#include "model/controllers/SoftControlSetting.h"
#include "unit/dsp/CoeffLookup.h"
#include "unit/dsp/PanLookup.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>
#include <bit>

namespace {

constexpr UBYTE STATUS_VERSION = 1;

} // namespace

cMixer::cMixer(cNonVolatileStorageManager &Storage, cFPGAMixer &FPGAMixer, cFPGAMixProc &MixProc,
               const cMixerConfigurationBase &Configuration, const cMultiPriorityDucker &Ducker, const sRecall &Recall)
    : cSendMatrix(nMixer::OBJECT, nMixer::SENDS, Configuration.GetNumberOfInputs(), Configuration, Ducker, Recall),
      mFPGAMixer(FPGAMixer), mMixProc(MixProc), mBlock(Storage, 0x7105, 0x8EFA),
      mSendTotals(std::size_t(NumberOfSenders() * NumberOfMixes()), GAIN_OFF),
      mNumberOfZones(Configuration.GetNumberOfZones())
{
    const std::size_t Crosspoints = mSendTotals.size();
    for (const eStripKind Kind : {eInput, eZone, eGroup})
        mStrips[Kind] = mBlock.Take<sStrip>(std::size_t(NumberOf(Kind)));
    sSend *const Sends = mBlock.Take<sSend>(Crosspoints);
    if (!mBlock.HoldsValues()) {
        for (const eStripKind Kind : {eInput, eZone, eGroup})
            std::fill_n(mStrips[Kind], NumberOf(Kind), sStrip());
        // A group at 0 dB adds nothing to its members, whereas one that is off would silence them
        // all.
        for (int Group = 0; Group < NUMBER_OF_GROUPS; ++Group)
            mStrips[eGroup][Group].mGain.SetGain(0, false);
        std::fill_n(Sends, Crosspoints, sSend());
        mBlock.Keep();
    }
    SetSends(Sends);
    for (const eStripKind Kind : {eInput, eZone, eGroup}) {
        for (int Strip = 0; Strip < NumberOf(Kind); ++Strip) {
            sStrip &Stored = mStrips[Kind][Strip];
            MendFlags(Stored.mMute);
            Stored.mBalance = std::min(Stored.mBalance, cPanLookup::RIGHTMOST);
            // A fade that was under way when the values were stored does not go on: the gain
            // starts at its target.
            Stored.mGain.SetGain(Stored.mGain.mTarget, false);
        }
    }
    // Comes last, because the totals need both the sends and the mended strips.
    CalculateAll();
}

cMixer::~cMixer()
{
    Unregister();
}

// As a strip kind, eZone covers every mix, also those behind the zones that carry crossover ways.
// Code that means real zones only has to compare with GetNumberOfZones.
int cMixer::NumberOf(eStripKind Kind) const
{
    return Kind == eInput ? NumberOfSenders() : Kind == eZone ? NumberOfMixes() : NUMBER_OF_GROUPS;
}

// A mono strip is neither left nor right, and so is every group.
bool cMixer::IsLeft(eStripKind Kind, int Strip) const
{
    return (Kind == eInput && mConfiguration.IsInputStereoLeft(Strip)) ||
           (Kind == eZone && mConfiguration.IsZoneStereoLeft(Strip));
}

bool cMixer::IsRight(eStripKind Kind, int Strip) const
{
    return (Kind == eInput && mConfiguration.IsInputStereoRight(Strip)) ||
           (Kind == eZone && mConfiguration.IsZoneStereoRight(Strip));
}

// Links the protocol's parameter numbers with strip values in both directions: FindStrip looks up
// an incoming number, ParameterOf an outgoing one, and InformStrip walks through all values of a
// strip. For a pair of kind and value that is not listed, such as the total of a group,
// ParameterOf gives 0.
const cMixer::sStripParameters cMixer::STRIP_PARAMETERS[] = {
    {eInput, eFader, nMixer::INPUT_FADER},
    {eInput, eLevel, nMixer::INPUT_LEVEL},
    {eInput, eFadeTime, nMixer::INPUT_FADE_TIME},
    {eInput, eMute, nMixer::INPUT_MUTE},
    {eInput, eTotal, nMixer::INPUT_TOTAL},
    {eZone, eLevel, nMixer::ZONE_LEVEL},
    {eZone, ePolarity, nMixer::ZONE_POLARITY},
    {eZone, eFadeTime, nMixer::ZONE_FADE_TIME},
    {eZone, eMute, nMixer::ZONE_MUTE},
    {eZone, eTotal, nMixer::ZONE_TOTAL},
    {eZone, eBalance, nMixer::ZONE_BALANCE},
    {eGroup, eLevel, nMixer::GROUP_LEVEL},
    {eGroup, eFadeTime, nMixer::GROUP_FADE_TIME},
    {eGroup, eMute, nMixer::GROUP_MUTE},
    {eInput, eGroupAssign, nMixer::INPUT_IN_GROUP},
    {eZone, eGroupAssign, nMixer::ZONE_IN_GROUP},
};

// The strip found may be one that this unit lacks, so it has to be compared with NumberOf before
// it indexes mStrips.
std::optional<cMixer::sAddress> cMixer::FindStrip(UWORD Parameter)
{
    for (const auto &[Kind, Value, Numbers] : STRIP_PARAMETERS) {
        if (const auto Cell = Numbers.CellOf(Parameter))
            return sAddress{Kind, Value, Cell->mRow, Cell->mColumn};
    }
    return {};
}

UWORD cMixer::ParameterOf(eStripKind Kind, eStripValue Value, int Strip, int Group)
{
    for (const sStripParameters &Parameters : STRIP_PARAMETERS) {
        if (Parameters.mKind == Kind && Parameters.mValue == Value)
            return Parameters.mNumbers[Strip][Group].mId;
    }
    return 0;
}

void cMixer::EntrypointMessage(cZuNetMessage &Message)
{
    if (const auto Address = FindStrip(Message.mMethod)) {
        // These values take two bytes; the others are flags of one byte.
        const bool IsWord = Address->mValue == eLevel || Address->mValue == eFadeTime || Address->mValue == eBalance;
        // Totals and fader positions are results of the calculation, so a message can't set them.
        if (Address->mValue == eTotal || Address->mValue == eFader) {
            // A zone's total is passed on without effect.
            if (Address->mKind == eZone)
                InformOtherObjects(Message);
        } else if (Message.mLength < (IsWord ? 2 : 1)) {
            TraceShortMessage(Message);
        } else if (Address->mStrip < NumberOf(Address->mKind) && IsRight(Address->mKind, Address->mStrip)) {
            // Whoever listens to the right half, as the mic mixer does, goes on hearing what the left one has.
            InformEverybodyAnew(Message.mMethod);
        } else {
            // For a strip that this unit lacks nothing is set, but the message is still passed on.
            if (Address->mStrip < NumberOf(Address->mKind))
                SetStripValue(*Address,
                              IsWord ? Message.GetDataBufferUWORD(0) : UBYTEToBool(Message.GetDataBufferUBYTE(0)));
            InformOtherObjects(Message);
        }
    } else if (const auto Cell = nMixer::SEND_GROUPS.CellOf(Message.mMethod)) {
        if (Message.mLength < NUMBER_OF_GROUPS) {
            TraceShortMessage(Message);
            return;
        }
        const int Sender = Cell->mRow;
        const int Mix = Cell->mColumn;
        // A partner isn't set on its own: ForPartners gives it the groups together with the send
        // that leads.
        if (Sender < NumberOfSenders() && Mix < NumberOfMixes() && !IsPartner(Sender, Mix)) {
            // One byte for each group becomes one bit: the bytes 1, 0, 1 followed by zeros give
            // the mask 0b101.
            ULONG Groups = 0;
            for (int Group = 0; Group < NUMBER_OF_GROUPS; ++Group)
                Groups |= ULONG(UBYTEToBool(Message.GetDataBufferUBYTE(Group))) << Group;
            ForPartners(Sender, Mix, [&](int PartnerSender, int PartnerMix) {
                SendAt(PartnerSender, PartnerMix).mGroups = Groups;
                CalculateSend(PartnerSender, PartnerMix);
            });
        }
        InformOtherObjects(Message);
    } else if (Message.mMethod == nMixer::PAGING_BEGINS.mId || Message.mMethod == nMixer::PAGING_GONE.mId) {
        // The end of a page mutes only sends that are still marked as paged. One that has lost the
        // mark in the meantime stays as it is.
        if (sPagingData Paging = {}; UnpackRecord(Message, Paging)) {
            for (int Zone = 0; Zone < MOST_MIXES; ++Zone) {
                if (!Paging.mZones[Zone])
                    continue;
                if (Message.mMethod == nMixer::PAGING_BEGINS.mId)
                    MarkAsPaged(Paging.mInput, Zone);
                else if (GetSend(Paging.mInput, Zone).mPaged)
                    SetSendMute(Paging.mInput, Zone, true);
            }
        }
    } else if (!nMixer::SEND_TOTAL.CellOf(Message.mMethod)) {
        // The total of a send is a result too, so a message that carries one is dropped. Whatever
        // else is not handled above belongs to the base class.
        cSendMatrix::EntrypointMessage(Message);
    }
}

// Reverses the unpacking in EntrypointMessage: mask 0b101 gives the bytes 1, 0, 1 and then zeros.
// The result lies in the shared mSendMessage, so it has to be sent before anything else is packed
// there.
void cMixer::PackGroups(ULONG Groups)
{
    mSendMessage.SetLength(NUMBER_OF_GROUPS);
    for (int Group = 0; Group < NUMBER_OF_GROUPS; ++Group)
        mSendMessage.SetDataBufferUBYTE(UBYTE((Groups >> Group) & 1), Group);
}

void cMixer::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const auto Total = nMixer::SEND_TOTAL.CellOf(SourceMethod);
    // Tries the totals first; below, Total also tells which of the two tables had the number.
    if (const auto Cell = Total ? Total : nMixer::SEND_GROUPS.CellOf(SourceMethod)) {
        const auto [Sender, Mix] = *Cell;
        // Who asks for a crosspoint that this unit lacks still gets an answer: off, or no groups.
        const bool Exists = Sender < NumberOfSenders() && Mix < NumberOfMixes();
        if (Total) {
            SendValues(ConnectionId, Handle, DestinationMethod,
                       GainToUWORD(Exists ? SendTotal(Sender, Mix) : GAIN_OFF));
        } else {
            PackGroups(Exists ? SendAt(Sender, Mix).mGroups : 0);
            SendTo(ConnectionId, Handle, DestinationMethod);
        }
        return;
    }
    const auto Address = FindStrip(SourceMethod);
    if (!Address) {
        cSendMatrix::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        return;
    }
    const bool Exists = Address->mStrip < NumberOf(Address->mKind);
    // Likewise, a default strip answers for one that doesn't exist.
    const sStrip Strip = Exists ? mStrips[Address->mKind][Address->mStrip] : sStrip();
    const auto Send = [&](auto Value) { SendValues(ConnectionId, Handle, DestinationMethod, Value); };
    switch (Address->mValue) {
    case eFader:
        return Send(GainToUWORD(mFaders[Address->mStrip].Get()));
    case eLevel:
        return Send(GainToUWORD(Strip.mGain.mTarget));
    case eFadeTime:
        return Send(Strip.mGain.mFadeTime);
    case eMute:
        return Send(Strip.mMute);
    case eBalance:
        return Send(UWORD(Strip.mBalance));
    case ePolarity:
        return Send(mPolarity[Address->mStrip]);
    case eTotal:
        return Send(GainToUWORD(TotalOf(Address->mKind, Address->mStrip)));
    case eGroupAssign:
        return Send(UBYTE((Strip.mGroups >> Address->mGroup) & 1));
    }
}

// Sets one value of a strip and, if it is the left half of a pair, of the right half as well. The
// strip has to exist, for that isn't checked here. Telling the network the new value is left to
// the caller; MIDI hears of it once, for the addressed strip, when both halves are done.
void cMixer::SetStripValue(const sAddress &Address, UWORD Value)
{
    const sStrip Before = mStrips[Address.mKind][Address.mStrip];
    // Strip 4 as the left half of a pair gives 5, so both are set; a mono strip 4 gives 4.
    const int Last = Address.mStrip + (IsLeft(Address.mKind, Address.mStrip) ? 1 : 0);
    for (int Strip = Address.mStrip; Strip <= Last; ++Strip) {
        sStrip &Changed = mStrips[Address.mKind][Strip];
        switch (Address.mValue) {
        case eLevel:
            Changed.mGain.SetGain(UWORDToGain(Value), false);
            break;
        case eFadeTime:
            Changed.mGain.mFadeTime = Value;
            break;
        case eMute:
            Changed.mMute = Value != 0;
            break;
        case eBalance:
            // Limited before it is narrowed to a byte: 256 would otherwise become 0, the opposite
            // end.
            Changed.mBalance = UBYTE(std::min<UWORD>(Value, cPanLookup::RIGHTMOST));
            break;
        case ePolarity:
            // Polarity is kept apart from sStrip, so it is not among the values taken from the
            // stored block.
            mPolarity[Strip] = Value != 0;
            break;
        case eGroupAssign:
            // Clears the bit of the group and then puts the new one in: 0b0110 with group 0
            // switched on gives 0b0111, with group 1 switched off 0b0100.
            Changed.mGroups = (Changed.mGroups & ~(1u << Address.mGroup)) | (ULONG(Value != 0) << Address.mGroup);
            break;
        case eFader:
        case eTotal:
            break;
        }
        // The mic mixer listens to each half of a pair.
        if (Strip != Address.mStrip && Address.mValue == eMute)
            InformEverybodyAnew(ParameterOf(Address.mKind, Address.mValue, Strip, Address.mGroup));
        // A new fade time alone changes no total.
        if (Address.mValue != eFadeTime)
            CalculateStrip(Address.mKind, Strip);
    }
    ReportChanges(Address.mKind, Address.mStrip, Before);
}

// Compares targets and not current gains, so a fade is reported once, when it starts, and not with
// each step.
void cMixer::ReportChanges(eStripKind Kind, int Strip, const sStrip &Before)
{
    const sStrip &Now = mStrips[Kind][Strip];
    if (mMIDI && Now.mGain.mTarget != Before.mGain.mTarget)
        mMIDI->Report({Kind, Strip, eMIDIValue::eLevel});
    if (mMIDI && Now.mMute != Before.mMute)
        mMIDI->Report({Kind, Strip, eMIDIValue::eMute});
}

void cMixer::FadeGroup(int Group, GAIN Level, UWORD Ticks)
{
    const sStrip Before = mStrips[eGroup][Group];
    // The result is or'ed in, because fades of other strips may be running already.
    mFading |= mStrips[eGroup][Group].mGain.FadeTo(Level, Ticks);
    CalculateStrip(eGroup, Group);
    // Listeners get the target at once; the members' totals follow as the fade goes on.
    if (Level != Before.mGain.mTarget)
        InformEverybody(nMixer::GROUP_LEVEL[Group].mId, GainToUWORD(Level));
    ReportChanges(eGroup, Group, Before);
}

// With no incoming message to pass on, the new level has to be sent from here. SetMute does the
// same for mutes.
void cMixer::SetLevel(eStripKind Kind, int Strip, GAIN Level)
{
    SetStripValue({Kind, eLevel, Strip, 0}, GainToUWORD(Level));
    InformEverybody(ParameterOf(Kind, eLevel, Strip), GainToUWORD(Level));
}

void cMixer::SetMute(eStripKind Kind, int Strip, bool Mute)
{
    SetStripValue({Kind, eMute, Strip, 0}, Mute);
    InformEverybody(ParameterOf(Kind, eMute, Strip), Mute);
}

/// Off when one of the groups is muted; may lie beyond what a single gain can say.
int cMixer::GroupsGain(ULONG Groups, bool Settled) const
{
    int Sum = 0;
    // Each round removes the lowest set bit: 0b1010 visits group 1, leaves 0b1000 and then visits
    // group 3. An empty mask gives 0, which leaves a gain as it is.
    for (; Groups != 0; Groups &= Groups - 1) {
        const sStrip &Strip = mStrips[eGroup][std::countr_zero(Groups)];
        if (Strip.mMute || Strip.mGain.Get(Settled) == GAIN_OFF)
            return GAIN_OFF;
        Sum += Strip.mGain.Get(Settled);
    }
    return Sum;
}

// Settled asks for the gain at which running fades will end, otherwise it is that of the moment. A
// strip at -10 dB in groups at -5 dB and +3 dB has a total of -12 dB.
GAIN cMixer::StripTotal(eStripKind Kind, int Strip, bool Settled) const
{
    const sStrip &Of = mStrips[Kind][Strip];
    // A crossover way has no mute and no groups: those are of the zone that the mix has been.
    if (Kind == eZone && Strip >= mConfiguration.GetNumberOfZones())
        return Of.mGain.Get(Settled);
    return Of.mMute ? GAIN_OFF : AddGains(Of.mGain.Get(Settled), GroupsGain(Of.mGroups, Settled));
}

// A send is also muted when one of its groups is muted or off, although its own mute flag is not
// set.
bool cMixer::IsSendMuted(int Sender, int Mix) const
{
    return cSendMatrix::IsSendMuted(Sender, Mix) || GroupsGain(GetSend(Sender, Mix).mGroups) == GAIN_OFF;
}

// Leaves out the input's strip, which SendGain adds.
GAIN cMixer::SendTotal(int Sender, int Mix, bool Settled) const
{
    const sSend &Send = SendAt(Sender, Mix);
    return Send.mMute || !Send.mOn ? GAIN_OFF : AddGains(Send.mGain.Get(Settled), GroupsGain(Send.mGroups, Settled));
}

GAIN cMixer::SendGain(int Sender, int Mix, bool Settled) const
{
    // An input has no coefficient of its own here, so its strip total goes into each of its
    // crosspoints.
    const GAIN Gain = AddGains(SendTotal(Sender, Mix, Settled), StripTotal(eInput, Sender, Settled));
    // What opens in a zone that glides down for others makes up for that.
    return Settled ? AddGains(Gain, std::min(StripTotal(eZone, Mix, true) - TotalOf(eZone, Mix), 0)) : Gain;
}

void cMixer::CalculateSend(int Sender, int Mix)
{
    // Only noted here: a group can change many sends, and ActionTick tells of them all with one
    // call.
    mLevelsChanged = true;
    const GAIN Total = SendTotal(Sender, Mix);
    // Totals lie sender by sender: with 16 mixes, sender 2 and mix 3 have index 2 * 16 + 3 = 35.
    GAIN &Last = mSendTotals[std::size_t(Sender * NumberOfMixes() + Mix)];
    // Keeps the last total that was told, so that listeners hear only of changes.
    if (std::exchange(Last, Total) != Total)
        InformEverybody(nMixer::SEND_TOTAL[Sender][Mix].mId, GainToUWORD(Total));
    cSendMatrix::CalculateSend(Sender, Mix);
}

void cMixer::CalculateStrip(eStripKind Kind, int Strip)
{
    // A group has no total or coefficient itself; its members are calculated instead.
    if (Kind == eGroup) {
        CalculateGroupMembers(Strip);
        return;
    }
    const bool WasHeard = Kind == eInput ? IsSenderHeard(Strip) : mRecall.mHeardZones[Strip];
    // Has to be read before Set replaces the total, since the fader below still needs it.
    const bool WasOn = mTotals[Kind][Strip].Get() != GAIN_OFF;
    if (mTotals[Kind][Strip].Set(StripTotal(Kind, Strip), StripTotal(Kind, Strip, true), WasHeard))
        InformEverybody(ParameterOf(Kind, eTotal, Strip), GainToUWORD(TotalOf(Kind, Strip)));
    if (Kind == eInput) {
        // INPUT_LEVEL tells where a fade ends, INPUT_FADER where the fader stands on its way
        // there.
        const sGainXFade &Fader = mStrips[eInput][Strip].mGain;
        if (mFaders[Strip].Set(Fader.mCurrent, Fader.Get(true), WasHeard && WasOn))
            InformEverybody(nMixer::INPUT_FADER[Strip].mId, GainToUWORD(mFaders[Strip].Get()));
        CalculateSender(Strip);
    } else {
        WriteOutput(Strip);
        // The settled gain of a send depends on how far its zone still has to go, so during fades
        // the crosspoints into the zone are calculated again as well.
        if (mFading)
            CalculateZoneXpointGains(UBYTE(Strip));
    }
}

void cMixer::CalculateGroupMembers(int Group)
{
    mLevelsChanged = true;
    const ULONG Mask = 1u << Group;
    for (const eStripKind Kind : {eInput, eZone}) {
        for (int Strip = 0; Strip < NumberOf(Kind); ++Strip) {
            if (mStrips[Kind][Strip].mGroups & Mask)
                CalculateStrip(Kind, Strip);
        }
    }
    // Sends have groups of their own, apart from those of their input, so they are searched even
    // if the input is no member.
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        for (int Mix = 0; Mix < NumberOfMixes(); ++Mix) {
            if (SendAt(Sender, Mix).mGroups & Mask)
                CalculateSend(Sender, Mix);
        }
    }
}

void cMixer::CalculateAll()
{
    // A zone that closes does so before anything opens into it.
    for (int Zone = 0; Zone < NumberOfMixes(); ++Zone) {
        // Compares the new total with the one in effect, which picks out just the zones that get
        // quieter.
        if (StripTotal(eZone, Zone) < TotalOf(eZone, Zone))
            CalculateStrip(eZone, Zone);
    }
    // Groups need no round of their own: StripTotal and SendTotal add them up afresh.
    for (const eStripKind Kind : {eInput, eZone}) {
        for (int Strip = 0; Strip < NumberOf(Kind); ++Strip)
            CalculateStrip(Kind, Strip);
    }
}

void cMixer::WriteOutput(int Mix)
{
    GAIN Left = 0, Right = 0;
    // Without a stereo pair both gains stay at 0 dB and the stored balance has no effect. Mixes 6
    // and 7 are pair 3, where 6 takes the left gain and 7 the right one.
    if (mConfiguration.IsZonePairStereo(Mix / 2))
        cPanLookup::GetBalanceGains(Left, Right, mStrips[eZone][Mix].mBalance);
    const GAIN Gain = AddGains(TotalOf(eZone, Mix), Mix % 2 == 0 ? Left : Right);
    // Closing overrides the coefficient only. The total is still kept up to date, so an output
    // that opens gets the level that holds by then.
    const ULONG Coefficient = mIsOutputClosed[Mix] ? 0 : COEFF_LOOKUP.GetCoeffS3d24(Gain, mPolarity[Mix]);
    if (std::exchange(mOutputs[Mix], Coefficient) != Coefficient)
        mMixProc.SetMixDirectOutCoefficient(UBYTE(Mix), Coefficient);
}

void cMixer::WriteCoefficient(UBYTE Sender, UBYTE Mix, ULONG Coefficient)
{
    mFPGAMixer.SetInputMixCoefficient(Sender, Mix, Coefficient);
}

void cMixer::StripPairChanged(eStripKind Kind, int Pair)
{
    const int Right = 2 * Pair + 1;
    // The configuration must have changed already. If the pair has just been joined, the right
    // half takes over the whole strip of the left one; if it has been split, the right half keeps
    // what it had.
    if (IsRight(Kind, Right))
        mStrips[Kind][Right] = mStrips[Kind][Right - 1];
    // Done in both cases, as messages for a right half are treated differently from those for a
    // mono strip.
    InformStrip(Kind, Right);
}

void cMixer::InformStrip(eStripKind Kind, int Strip)
{
    for (const sStripParameters &Parameters : STRIP_PARAMETERS) {
        // With the kind tested in the loop condition, rows of other kinds run no round. Group
        // assignments have a column for each group.
        for (int Group = 0; Parameters.mKind == Kind && Group < Parameters.mNumbers.mColumns; ++Group)
            InformEverybodyAnew(Parameters.mNumbers[Strip][Group].mId);
    }
}

void cMixer::InputStereoChanged(UBYTE Pair)
{
    // Comes first, so that the sends and totals below are calculated with the values that the
    // right half has taken over.
    StripPairChanged(eInput, Pair);
    SenderPairChanged(Pair);
    CalculateStrip(eInput, 2 * Pair);
    CalculateStrip(eInput, 2 * Pair + 1);
}

void cMixer::ZoneStereoChanged(UBYTE Pair)
{
    StripPairChanged(eZone, Pair);
    CalculateStrip(eZone, 2 * Pair);
    CalculateStrip(eZone, 2 * Pair + 1);
    cSendMatrix::ZoneStereoChanged(Pair);
}

void cMixer::MixerConfigurationChanged()
{
    // Zones have no control that would undo the polarity of the way that their mix has carried.
    const int Zones = mConfiguration.GetNumberOfZones();
    // When the number of zones grows from 10 to 12, mixes 10 and 11 lose their polarity. When it
    // shrinks, the loop runs no round, but the new number is still remembered.
    for (int Mix = std::exchange(mNumberOfZones, Zones); Mix < Zones; ++Mix) {
        if (std::exchange(mPolarity[Mix], false))
            InformEverybody(nMixer::ZONE_POLARITY[Mix].mId, false);
    }
    cSendMatrix::MixerConfigurationChanged();
}

void cMixer::SilenceMix(int Mix)
{
    // The call for the left half silences both.
    if (IsRight(eZone, Mix))
        return;
    SetStripValue({eZone, eLevel, Mix, 0}, GainToUWORD(GAIN_OFF));
    InformEverybody(nMixer::ZONE_LEVEL[Mix].mId, GainToUWORD(GAIN_OFF));
}

// Shuts the output whatever its level is, until OpenOutputs; later changes of level or balance
// don't open it.
void cMixer::CloseOutput(int Mix)
{
    mIsOutputClosed[Mix] = true;
    WriteOutput(Mix);
}

void cMixer::OpenOutputs()
{
    // The opening is left to a callback, so callers can't count on open outputs when this returns.
    gSystemBuilder->AfterWaitingLinks(GetName(), [this] {
        for (int Mix = 0; Mix < NumberOfMixes(); ++Mix) {
            // The exchange leaves outputs alone that were not closed.
            if (std::exchange(mIsOutputClosed[Mix], false))
                WriteOutput(Mix);
        }
    });
}

void cMixer::ActionTick()
{
    cSendMatrix::ActionTick();
    // Looked at after the base class has done its tick, so that changes made there are told in the
    // same one.
    if (std::exchange(mLevelsChanged, false) && mTellOfLevels)
        mTellOfLevels();
}

bool cMixer::StepFades()
{
    bool HaveMoved = cSendMatrix::StepFades();
    for (const eStripKind Kind : {eInput, eZone, eGroup}) {
        // With |= every gain takes its step; a short-circuiting || would stop after the first one
        // that moves.
        for (int Strip = 0; Strip < NumberOf(Kind); ++Strip)
            HaveMoved |= mStrips[Kind][Strip].mGain.Step();
    }
    return HaveMoved;
}

void cMixer::InformSend(int Sender, int Mix)
{
    cSendMatrix::InformSend(Sender, Mix);
    InformEverybodyAnew(nMixer::SEND_GROUPS[Sender][Mix].mId);
}

bool cMixer::IsSenderHeard(int Sender) const
{
    // A new source on either half of a stereo pair counts for both: Sender ^ 1 turns 4 into 5 and
    // 5 into 4.
    return !mRecall.mNewSources[Sender] && !(IsSenderPairStereo(Sender / 2) && mRecall.mNewSources[Sender ^ 1]);
}

cSendMatrix::sRecalled cMixer::RecalledOf(int Sender, int Mix) const
{
    using tFilter = sInputSceneSafeRecallFilter;
    const tFilter &Flags = mRecall.mFilter.mInputs[Sender];
    // One flag for control groups covers all sends of the input, and its strip too.
    return {Flags[tFilter::eZoneCrosspoints + Mix], Flags[tFilter::eZoneOns + Mix], Flags[tFilter::eZoneMutes + Mix],
            Flags[tFilter::eControlGroups]};
}

// The order is gain, mute, balance, groups. Where a kind has no balance or no groups the entry is
// true, which does no harm because SetStrip tests the kind as well.
cMixer::sRecalledOfStrip cMixer::RecalledOfStrip(eStripKind Kind, int Strip) const
{
    if (Kind == eGroup) {
        const sGroupSceneSafeRecallFilter &Flags = mRecall.mFilter.mGroups[Strip];
        return {Flags[Flags.eLevel], Flags[Flags.eMute], true, true};
    }
    if (Kind == eInput) {
        const sInputSceneSafeRecallFilter &Flags = mRecall.mFilter.mInputs[Strip];
        return {Flags[Flags.eLevel], Flags[Flags.eMute], true, Flags[Flags.eControlGroups]};
    }
    const sMixSceneSafeRecallFilter &Flags = mRecall.mFilter.mMixes[Strip];
    return {Flags[Flags.eLevel], Flags[Flags.eMute], Flags[Flags.eBalance], Flags[Flags.eControlGroups]};
}

// Brings a strip to what a record wants, as far as the recall filter lets it, and tells the
// network only of what differs. It calculates no totals and writes no coefficients.
void cMixer::SetStrip(eStripKind Kind, int Strip, const sStrip &Wanted, bool Recall)
{
    sStrip &Changed = mStrips[Kind][Strip];
    const sStrip Before = Changed;
    const sRecalledOfStrip Recalled = RecalledOfStrip(Kind, Strip);
    if (Recalled.mGain) {
        // The fade time has no flag of its own and follows that of the level.
        if (std::exchange(Changed.mGain.mFadeTime, Wanted.mGain.mFadeTime) != Wanted.mGain.mFadeTime)
            InformEverybody(ParameterOf(Kind, eFadeTime, Strip), Wanted.mGain.mFadeTime);
        if (!(Recall && Kind == eZone && mRecall.mKeptLevels[Strip]))
            mFading |= Changed.mGain.SetGain(Wanted.mGain.mTarget, mRecall.mGlides);
        // Compared with the strip as it was, since a recall may have kept the level of the zone.
        if (Changed.mGain.mTarget != Before.mGain.mTarget)
            InformEverybody(ParameterOf(Kind, eLevel, Strip), GainToUWORD(Changed.mGain.mTarget));
    }
    if (Recalled.mMute && std::exchange(Changed.mMute, Wanted.mMute) != Wanted.mMute)
        InformEverybody(ParameterOf(Kind, eMute, Strip), Wanted.mMute);
    if (Kind == eZone && Recalled.mBalance && std::exchange(Changed.mBalance, Wanted.mBalance) != Wanted.mBalance)
        InformEverybody(ParameterOf(Kind, eBalance, Strip), UWORD(Wanted.mBalance));
    if (Kind != eGroup && Recalled.mGroups) {
        // The differing bits select what to tell: 0b011 before and 0b110 wanted give 0b101, so
        // group 0 is told as off and group 2 as on.
        const ULONG Differences = std::exchange(Changed.mGroups, Wanted.mGroups) ^ Wanted.mGroups;
        for (int Group = 0; Group < NUMBER_OF_GROUPS; ++Group) {
            if (Differences >> Group & 1)
                InformEverybody(ParameterOf(Kind, eGroupAssign, Strip, Group), UBYTE(Wanted.mGroups >> Group & 1));
        }
    }
    // The right half copies the left one as it is after filtering, so the two can't drift apart
    // when only some values are recalled.
    if (IsLeft(Kind, Strip) && mStrips[Kind][Strip + 1] != Changed) {
        mStrips[Kind][Strip + 1] = Changed;
        InformStrip(Kind, Strip + 1);
    }
    ReportChanges(Kind, Strip, Before);
}

void cMixer::GetStatus(cFieldWriter &Status) const
{
    // The order is part of the format: counts, then strips of inputs, mixes and groups, then the
    // sends by sender. The number of groups is not in the record, as it is a constant.
    Status.Field(STATUS_VERSION);
    Status.FieldAs<UBYTE>(NumberOfSenders());
    Status.FieldAs<UBYTE>(NumberOfMixes());
    for (const eStripKind Kind : {eInput, eZone, eGroup}) {
        for (int Strip = 0; Strip < NumberOf(Kind); ++Strip)
            StripFields(mStrips[Kind][Strip], Kind, Status);
    }
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        for (int Mix = 0; Mix < NumberOfMixes(); ++Mix)
            sSend::Fields(SendAt(Sender, Mix), Status, true);
    }
}

void cMixer::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    // These have to match what StripFields and sSend::Fields read, for the length check relies on
    // them.
    constexpr std::size_t BYTES_PER_INPUT = 9, BYTES_PER_MIX = 10, BYTES_PER_GROUP = 5, BYTES_PER_SEND = 9;

    cFieldReader Reader(Status.mData.get(), Status.mLength);
    UBYTE Version = 0, Inputs = 0, Mixes = 0;
    Reader.Field(Version);
    Reader.Field(Inputs);
    Reader.Field(Mixes);
    // For 2 inputs and 3 mixes this is 18 + 30 + 54 bytes, and 5 more for each group.
    const std::size_t Needed = BYTES_PER_INPUT * Inputs + BYTES_PER_MIX * Mixes + BYTES_PER_GROUP * NUMBER_OF_GROUPS +
                               BYTES_PER_SEND * Inputs * Mixes;
    if (Version != STATUS_VERSION || Reader.BytesLeft() < Needed) {
        ERR_TRACE("Version number mismatch, Version  = %d", Version);
        return;
    }
    // Asking for the ways of the zone behind the last one gives the first mix behind all ways, so
    // the ways in use are those from Zones up to MixesInUse - 1.
    const int Zones = mConfiguration.GetNumberOfZones(),
              MixesInUse = mConfiguration.GetMixNumberForXOver(UBYTE(Zones), 0);
    const auto SetStrips = [&](eStripKind Kind, int InRecord, int InUse) {
        // Runs over all strips in the record, even those that this unit lacks, so that the reader
        // arrives at the next section. Beyond the record only a backup goes on, with default
        // strips: with 4 inputs in the record and 8 in the unit, a recall stops after input 3 and
        // a backup resets inputs 4 to 7.
        for (int Index = 0; Index < std::max(InRecord, Recall ? 0 : InUse); ++Index) {
            sStrip Strip;
            if (Index < InRecord)
                StripFields(Strip, Kind, Reader);
            Strip.mBalance = std::min(Strip.mBalance, cPanLookup::RIGHTMOST);
            // A way has its level from its crossover. What was one, at 0 dB, would come back loud as a zone. Of
            // another model's mixes any may have been one.
            if (Kind == eZone && Index >= Zones && Index < MixesInUse)
                Strip.mGain.mTarget = GetLevel(Kind, Index);
            else if (Kind == eZone && ((Index >= mRecall.Zones() && Index < mRecall.EndOfWays()) ||
                                       (Index >= Zones && InRecord != InUse)))
                Strip.mGain.mTarget = GAIN_OFF;
            // Right halves are left out because SetStrip fills them from the left ones.
            if (Index < InUse && !IsRight(Kind, Index))
                SetStrip(Kind, Index, Strip, Recall);
        }
    };
    // As with sends, a smaller model's backup makes the inputs new that it does not have.
    SetStrips(eInput, Inputs, NumberOfSenders());
    // A recall stops at the zones and leaves the strips of the ways alone, while a backup sets
    // every mix.
    SetStrips(eZone, Mixes, Recall ? Zones : NumberOfMixes());
    SetStrips(eGroup, NUMBER_OF_GROUPS, NUMBER_OF_GROUPS);
    // Follows the strips because the sends come behind them in the record, and because the gain of
    // a crosspoint includes the totals of its strips.
    SetSends(Inputs, Mixes, Recall, [&Reader] {
        sSend Send;
        sSend::Fields(Send, Reader, true);
        return Send;
    });
}

void cMixer::InformGroups(int Sender, int Mix)
{
    PackGroups(SendAt(Sender, Mix).mGroups);
    InformEverybodyOf(nMixer::SEND_GROUPS[Sender][Mix].mId);
}
