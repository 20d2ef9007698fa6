/*
 * Holds the sends of a group of senders into the mixes and turns them into crosspoint
 * coefficients. Messages, direct setters, fades and recalled records change the sends;
 * CalculateSend then works out the gain, with mute, ducking and stereo taken in, and writes it
 * only if it is new. The left member of a stereo pair speaks for both, and ForPartners keeps its
 * partners alike. SetSends(sSend *) or LoadSends must provide the storage before another method
 * touches a send.
 */
#include "SendMatrix.h"

#include "MultiPriorityDucker.h"

#include "base/Trace.h"
#include "unit/dsp/CoeffLookup.h"
#include "unit/objects/StoredBlock.h"

namespace {

/// A stereo sender into a mono mix: both sides add up.
constexpr int STEREO_TO_MONO = -6 * 256;
/// Below this the matrix gets silence.
constexpr GAIN LOWEST_MATRIX_GAIN = -26603;

} // namespace

cSendMatrix::cSendMatrix(const sObject &Object, const sSendParameters &Parameters, UBYTE NumberOfSenders,
                         const cMixerConfigurationBase &Configuration, const cMultiPriorityDucker &Ducker,
                         const sRecall &Recall)
    : cUnitObject(Object.mName, Object.mParameters, true), mConfiguration(Configuration), mRecall(Recall),
      mParameters(Parameters), mNumberOfSenders(NumberOfSenders), mDucker(Ducker),
      mGains(std::size_t(NumberOfSenders * Configuration.GetNumberOfMixes()))
{
}

void cSendMatrix::SetSends(sSend *Sends)
{
    mSends = Sends;
    for (int i = 0; i < NumberOfSenders() * NumberOfMixes(); ++i) {
        // The flags are mended before the next statement reads them. A send that was still open
        // for a page when the power went starts muted again.
        MendFlags(Sends[i].mMute, Sends[i].mOn, Sends[i].mPaged);
        Sends[i].mMute |= std::exchange(Sends[i].mPaged, false);
        // A fade that was under way when the power went ends at its target.
        Sends[i].mGain.SetGain(Sends[i].mGain.mTarget, false);
    }
}

void cSendMatrix::LoadSends(cStoredBlock &Block)
{
    const std::size_t Count = std::size_t(NumberOfSenders() * NumberOfMixes());
    sSend *const Sends = Block.Take<sSend>(Count);
    if (!Block.HoldsValues()) {
        std::fill_n(Sends, Count, sSend());
        Block.Keep();
    }
    SetSends(Sends);
    CalculateAll();
}

std::optional<cSendMatrix::sAddress> cSendMatrix::Find(UWORD Parameter) const
{
    // Indexed with eFamily below, so the entries must stay in the order gain, fade time, mute, on.
    const std::optional<sGridCell> Cells[] = {mParameters.mLevel.CellOf(Parameter),
                                              mParameters.mFadeTime.CellOf(Parameter),
                                              mParameters.mMute.CellOf(Parameter), mParameters.mOn.CellOf(Parameter)};
    for (const eFamily Family : {eGain, eFadeTime, eMute, eOn}) {
        if (Cells[Family])
            return sAddress{Family, Cells[Family]->mRow, Cells[Family]->mColumn};
    }
    return {};
}

void cSendMatrix::EntrypointMessage(cZuNetMessage &Message)
{
    const auto Address = Find(Message.mMethod);
    if (!Address) {
        cUnitObject::EntrypointMessage(Message);
        return;
    }
    const bool IsWord = Address->mFamily == eGain || Address->mFamily == eFadeTime;
    if (Message.mLength < (IsWord ? 2 : 1)) {
        TraceShortMessage(Message);
        return;
    }
    // A message to a right partner changes nothing here but is still passed on, as is one to a
    // send that this unit lacks.
    if (Exists(Address->mSender, Address->mMix) && !IsPartner(Address->mSender, Address->mMix)) {
        Edit(*Address, IsWord ? Message.GetDataBufferUWORD(0) : UBYTEToBool(Message.GetDataBufferUBYTE(0)));
    }
    InformOtherObjects(Message);
}

void cSendMatrix::ReportTo(cMIDIReports &Reports, eStripKind Senders)
{
    mMIDI = &Reports;
    mKindOfSenders = Senders;
}

void cSendMatrix::ReportChanges(int Sender, int Mix, const sSend &Before)
{
    const sSend &Now = SendAt(Sender, Mix);
    if (mMIDI && Now.mGain.mTarget != Before.mGain.mTarget)
        mMIDI->Report({mKindOfSenders, Sender, eMIDIValue::eSendLevel, Mix});
    if (mMIDI && Now.mMute != Before.mMute)
        mMIDI->Report({mKindOfSenders, Sender, eMIDIValue::eSendMute, Mix});
}

// The caller has made sure that the send exists and is the left one. Nothing is announced here
// except to the MIDI reports, so callers tell the others themselves.
void cSendMatrix::Edit(const sAddress &Address, UWORD Word)
{
    const sSend Before = SendAt(Address.mSender, Address.mMix);
    ForPartners(Address.mSender, Address.mMix, [&](int Sender, int Mix) {
        sSend &Send = SendAt(Sender, Mix);
        if (Address.mFamily == eGain)
            Send.mGain.SetGain(UWORDToGain(Word), false);
        else if (Address.mFamily == eFadeTime)
            Send.mGain.mFadeTime = Word;
        else
            (Address.mFamily == eMute ? Send.mMute : Send.mOn) = Word != 0;
        // A send muted by hand no longer belongs to the page that opened it.
        if (Address.mFamily == eMute && Send.mMute)
            Send.mPaged = false;
        CalculateSend(Sender, Mix);
    });
    ReportChanges(Address.mSender, Address.mMix, Before);
}

// With sender pair 2 and zone pair 3 both stereo, sender 5 into mix 7 becomes sender 4 into mix 6.
sGridCell cSendMatrix::LeftOf(int Sender, int Mix) const
{
    return {IsSenderPairStereo(Sender / 2) ? Sender - Sender % 2 : Sender,
            mConfiguration.IsZoneStereoRight(Mix) ? Mix - 1 : Mix};
}

void cSendMatrix::SetSendGain(int Sender, int Mix, GAIN Gain)
{
    if (!Exists(Sender, Mix))
        return;
    const auto [Row, Column] = LeftOf(Sender, Mix);
    Edit({eGain, Row, Column}, GainToUWORD(Gain));
    InformEverybody(mParameters.mLevel[Row][Column].mId, GainToUWORD(Gain));
}

void cSendMatrix::SetSendMute(int Sender, int Mix, bool Mute)
{
    if (!Exists(Sender, Mix))
        return;
    const auto [Row, Column] = LeftOf(Sender, Mix);
    Edit({eMute, Row, Column}, Mute);
    InformEverybody(mParameters.mMute[Row][Column].mId, Mute);
}

void cSendMatrix::FadeSend(int Sender, int Mix, GAIN Gain, UWORD Ticks)
{
    const auto [Row, Column] = LeftOf(Sender, Mix);
    if (!Exists(Row, Column))
        return;
    // Taken before FadeTo, because the announcement and the report below compare with the old
    // target.
    const sSend Before = SendAt(Row, Column);
    ForPartners(Row, Column, [&](int PartnerSender, int PartnerMix) {
        // Or-ed in, so that a send that needs no fade does not stop others that are under way.
        mFading |= SendAt(PartnerSender, PartnerMix).mGain.FadeTo(Gain, Ticks);
        CalculateSend(PartnerSender, PartnerMix);
    });
    if (Gain != Before.mGain.mTarget)
        InformEverybody(mParameters.mLevel[Row][Column].mId, GainToUWORD(Gain));
    ReportChanges(Row, Column, Before);
}

GAIN cSendMatrix::MatrixGain(int Sender, int Mix) const
{
    return Exists(Sender, Mix) ? mGains[std::size_t(Sender * NumberOfMixes() + Mix)].Get() : GAIN_OFF;
}

void cSendMatrix::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const auto Address = Find(SourceMethod);
    if (!Address) {
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        return;
    }
    const sSend Send = GetSend(Address->mSender, Address->mMix);
    switch (Address->mFamily) {
    case eGain:
        SendValues(ConnectionId, Handle, DestinationMethod, GainToUWORD(Send.mGain.mTarget));
        break;
    case eFadeTime:
        SendValues(ConnectionId, Handle, DestinationMethod, Send.mGain.mFadeTime);
        break;
    default:
        SendValues(ConnectionId, Handle, DestinationMethod, Address->mFamily == eMute ? Send.mMute : Send.mOn);
    }
}

UBYTE cSendMatrix::DuckerInput(UBYTE) const
{
    // Serves senders that are not inputs: no priority slot spares them, and they get the deeper
    // reduction.
    return nPriorityDucker::NO_INPUT;
}

GAIN cSendMatrix::SendGain(int Sender, int Mix, bool Settled) const
{
    const sSend &Send = SendAt(Sender, Mix);
    return Send.mMute || !Send.mOn ? GAIN_OFF : Send.mGain.Get(Settled);
}

GAIN cSendMatrix::GainInto(int Sender, int Mix, bool Settled) const
{
    if (Mix >= mConfiguration.GetNumberOfZones())
        return GainBehindZones(Sender, Mix);
    const bool StereoSender = IsSenderPairStereo(Sender / 2), StereoZone = mConfiguration.IsZonePairStereo(Mix / 2);
    // Left never feeds right.
    if (StereoSender && StereoZone && Sender % 2 != Mix % 2)
        return GAIN_OFF;
    // A stereo sender at 0 dB into a mono zone that ducks it by 20 dB gets 0 - 5120 - 1536 =
    // -6656, or -26 dB.
    return AddGains(SendGain(Sender, Mix, Settled), mDucker.GetDuckerDepth(DuckerInput(UBYTE(Sender)), UBYTE(Mix)) +
                                                        (StereoSender && !StereoZone ? STEREO_TO_MONO : 0));
}

void cSendMatrix::CalculateSend(int Sender, int Mix)
{
    cGainInForce &Gain = mGains[std::size_t(Sender * NumberOfMixes() + Mix)];
    // Set tells whether there is a new gain in force, so the broad recalculations write only what
    // has changed. The send counts as heard only if both its sender and its zone are.
    if (!Gain.Set(GainInto(Sender, Mix, false), GainInto(Sender, Mix, true),
                  IsSenderHeard(Sender) && mRecall.mHeardZones[Mix]))
        return;
    SetMatrixGain(UBYTE(Sender), UBYTE(Mix), Gain.Get());
    MatrixGainChanged(Sender, Mix, Gain.Get());
}

bool cSendMatrix::Feeds(int Mix, const sRecall::tChannels &Senders) const
{
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        if (Senders[Sender] && MatrixGain(Sender, Mix) != GAIN_OFF)
            return true;
    }
    return false;
}

void cSendMatrix::SetMatrixGain(UBYTE Sender, UBYTE Mix, GAIN Gain)
{
    // -26603 is about -103.9 dB; below it the coefficient is a plain 0. The shift drops the lowest
    // four bits of the table's value.
    WriteCoefficient(Sender, Mix, Gain < LOWEST_MATRIX_GAIN ? 0 : COEFF_LOOKUP.GetCoeffS4d27(Gain) >> 4);
}

void cSendMatrix::CalculateSender(int Sender)
{
    for (int Mix = 0; Mix < NumberOfMixes(); ++Mix)
        CalculateSend(Sender, Mix);
}

void cSendMatrix::CalculateAll()
{
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender)
        CalculateSender(Sender);
}

void cSendMatrix::CalculateZoneXpointGains(UBYTE Zone)
{
    // Called with the left zone of a stereo pair, 4 for example, this covers 4 and 5; with another
    // zone, just that one.
    const int Mixes = mConfiguration.IsZoneStereoLeft(Zone) ? 2 : 1;
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        for (int Mix = Zone; Mix < Zone + Mixes; ++Mix)
            CalculateSend(Sender, Mix);
    }
}

void cSendMatrix::SenderPairChanged(int Pair)
{
    // Pair 2 is senders 4 and 5. Copied sends are not recalculated here; that is left to the
    // caller, as in ZoneStereoChanged.
    for (int Mix = 0; Mix < NumberOfMixes(); ++Mix)
        SendPairChanged(IsSenderPairStereo(Pair), {2 * Pair, Mix}, {2 * Pair + 1, Mix});
}

void cSendMatrix::MixPairChanged(int Pair)
{
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender)
        SendPairChanged(mConfiguration.IsZonePairStereo(Pair), {Sender, 2 * Pair}, {Sender, 2 * Pair + 1});
}

void cSendMatrix::SendPairChanged(bool Stereo, sGridCell Left, sGridCell Right)
{
    const auto [Sender, Mix] = Right;
    // The right send takes the left one's whole record, its page mark, groups and fade included.
    if (Stereo)
        SendAt(Sender, Mix) = SendAt(Left.mRow, Left.mColumn);
    // The key that pages may know only the left member.
    else if (SendAt(Sender, Mix).mPaged)
        SetSendMute(Sender, Mix, true);
    InformSend(Sender, Mix);
}

void cSendMatrix::InformSend(int Sender, int Mix)
{
    for (const UWORD Parameter : {mParameters.mLevel[Sender][Mix].mId, mParameters.mFadeTime[Sender][Mix].mId,
                                  mParameters.mMute[Sender][Mix].mId, mParameters.mOn[Sender][Mix].mId})
        InformEverybodyAnew(Parameter);
}

void cSendMatrix::MarkAsPaged(int Sender, int Mix)
{
    // Only sets the mark and leaves mute and gain alone. Muting the send, recalling its mute or
    // loading the storage clears it.
    if (Exists(Sender, Mix) && !IsPartner(Sender, Mix))
        ForPartners(Sender, Mix,
                    [this](int PartnerSender, int PartnerMix) { SendAt(PartnerSender, PartnerMix).mPaged = true; });
}

void cSendMatrix::ZoneStereoChanged(UBYTE Pair)
{
    // Copies first, then gains: these depend on the pairing too, through the crossed sides and the
    // 6 dB for a mono zone.
    MixPairChanged(Pair);
    CalculateAll();
}

void cSendMatrix::ActionTick()
{
    if (!mFading || --mTicksUntilStep > 0)
        return;
    mTicksUntilStep = sGainXFade::TICKS_PER_STEP;
    // A pass in which nothing moves ends the fading; the last movement was already written by the
    // pass before it.
    mFading = StepFades();
    if (mFading)
        CalculateAll();
}

bool cSendMatrix::StepFades()
{
    bool HaveMoved = false;
    // The |= evaluates Step for each send; a short-circuiting || would hold up those after the
    // first that moves.
    for (int i = 0; i < NumberOfSenders() * NumberOfMixes(); ++i)
        HaveMoved |= mSends[i].mGain.Step();
    return HaveMoved;
}

void cSendMatrix::SetSends(int Senders, int Mixes, bool Recall, const std::function<sSend()> &Read)
{
    const int MixesInUnit =
        std::min<int>(Recall ? mConfiguration.GetNumberOfZones() : NumberOfMixes(), mRecall.Zones());
    const int SendersInUnit = SendersToSet(MixesInUnit);
    // The loops cover the record as well as the unit, so Read is called for each recorded send in
    // its order: a record of 40 by 16 in a unit of 32 by 8 is read 640 times and sets at most 256
    // sends.
    for (int Sender = 0; Sender < std::max(Senders, SendersInUnit); ++Sender) {
        for (int Mix = 0; Mix < std::max(Mixes, MixesInUnit); ++Mix) {
            const bool IsInRecord = Sender < Senders && Mix < Mixes;
            const sSend Send = IsInRecord ? Read() : sSend();
            // Beyond the record a recall changes nothing, while a backup sets defaults. Partners
            // are left out because SetSend copies to them.
            if ((IsInRecord || !Recall) && Sender < SendersInUnit && Mix < MixesInUnit && !IsPartner(Sender, Mix))
                SetSend(Sender, Mix, Send);
        }
    }
    // SetSend writes no coefficients, so one pass at the end does it for all.
    CalculateAll();
}

void cSendMatrix::SetSend(int Sender, int Mix, const sSend &Wanted)
{
    sSend &Send = SendAt(Sender, Mix);
    const sSend Before = Send;
    const sRecalled Recalled = RecalledOf(Sender, Mix);
    // The fade time is taken over before the gain, so a glide begun below finds it in place.
    if (Recalled.mGain && std::exchange(Send.mGain.mFadeTime, Wanted.mGain.mFadeTime) != Wanted.mGain.mFadeTime)
        InformEverybody(mParameters.mFadeTime[Sender][Mix].mId, Wanted.mGain.mFadeTime);
    if (Recalled.mGain)
        mFading |= Send.mGain.SetGain(Wanted.mGain.mTarget, mRecall.mGlides);
    if (Send.mGain.mTarget != Before.mGain.mTarget)
        InformEverybody(mParameters.mLevel[Sender][Mix].mId, GainToUWORD(Send.mGain.mTarget));
    // What is recalled as open stays so when the announcement's key is gone.
    if (Recalled.mMute)
        Send.mPaged = false;
    if (Recalled.mMute && std::exchange(Send.mMute, Wanted.mMute) != Wanted.mMute)
        InformEverybody(mParameters.mMute[Sender][Mix].mId, Wanted.mMute);
    if (Recalled.mOn && std::exchange(Send.mOn, Wanted.mOn) != Wanted.mOn)
        InformEverybody(mParameters.mOn[Sender][Mix].mId, Wanted.mOn);
    if (Recalled.mGroups && std::exchange(Send.mGroups, Wanted.mGroups) != Wanted.mGroups)
        InformGroups(Sender, Mix);
    // Partners get a copy of the finished send, including the parts that the recall has left
    // alone.
    ForPartners(Sender, Mix,
                [&](int PartnerSender, int PartnerMix) { SendAt(PartnerSender, PartnerMix) = SendAt(Sender, Mix); });
    ReportChanges(Sender, Mix, Before);
}
