#include "SendMatrix.h"

#include "MultiPriorityDucker.h"

#include "base/Trace.h"
#include "unit/dsp/CoeffLookup.h"

namespace {

/// A stereo sender into a mono mix: both sides add up.
constexpr int STEREO_TO_MONO = -6 * 256;
/// Below this the matrix gets silence.
constexpr GAIN LOWEST_MATRIX_GAIN = -26603;

} // namespace

cSendMatrix::cSendMatrix(const std::string &Name, UWORD NumberOfParameters, const sLayout &Layout,
                         UBYTE NumberOfSenders, const cMixerConfigurationBase &Configuration,
                         const cMultiPriorityDucker &Ducker)
    : cUnitObject(Name, NumberOfParameters, true), mConfiguration(Configuration), mLayout(Layout),
      mNumberOfSenders(NumberOfSenders), mDucker(Ducker),
      mWritten(std::size_t(NumberOfSenders * Configuration.GetNumberOfMixes()), GAIN_OFF)
{
}

void cSendMatrix::SetSends(sSend *Sends)
{
    mSends = Sends;
    // What was on its way when the power went has arrived.
    for (int i = 0; i < NumberOfSenders() * NumberOfMixes(); ++i)
        Sends[i].mGain.SetGain(Sends[i].mGain.mTarget, false);
}

bool cSendMatrix::Find(UWORD Parameter, sPlace &Place) const
{
    for (int Family = 0; Family < NUMBER_OF_FAMILIES; ++Family) {
        const int Index = Parameter - mLayout.mBases[std::size_t(Family)];
        if (Index >= 0 && Index < mLayout.mFamilySize) {
            Place = {eFamily(Family), Index / MOST_MIXES, Index % MOST_MIXES};
            return true;
        }
    }
    return false;
}

UWORD cSendMatrix::ParameterOf(eFamily Family, int Sender, int Mix) const
{
    return UWORD(mLayout.mBases[Family] + Sender * MOST_MIXES + Mix);
}

void cSendMatrix::EntrypointMessage(cZuNetMessage &Message)
{
    sPlace Place;
    if (!Find(Message.mMethod, Place)) {
        cUnitObject::EntrypointMessage(Message);
        return;
    }
    const bool IsWord = Place.mFamily == eGain || Place.mFamily == eFadeTime;
    if (Message.mLength < (IsWord ? 2 : 1)) {
        TraceShortMessage(Message);
        return;
    }
    const bool Exists = Place.mSender < NumberOfSenders() && Place.mMix < NumberOfMixes();
    if (Exists && !IsPartner(Place.mSender, Place.mMix)) {
        const UWORD Word = IsWord ? Message.GetDataBufferUWORD(0) : UBYTEToBool(Message.GetDataBufferUBYTE(0));
        ForPartners(Place.mSender, Place.mMix, [&](int Sender, int Mix) {
            sSend &Send = SendAt(Sender, Mix);
            if (Place.mFamily == eGain)
                Send.mGain.SetGain(UWORDToGain(Word), false);
            else if (Place.mFamily == eFadeTime)
                Send.mGain.mFadeTime = Word;
            else
                (Place.mFamily == eMute ? Send.mMute : Send.mOn) = Word != 0;
            CalculateSend(Sender, Mix);
        });
    }
    InformOtherObjects(Message);
}

void cSendMatrix::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    sPlace Place;
    if (!Find(SourceMethod, Place)) {
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        return;
    }
    const bool Exists = Place.mSender < NumberOfSenders() && Place.mMix < NumberOfMixes();
    const sSend Send = Exists ? SendAt(Place.mSender, Place.mMix) : sSend();
    switch (Place.mFamily) {
    case eGain:
        SendValues(ConnectionId, Handle, DestinationMethod, GainToUWORD(Send.mGain.mCurrent));
        break;
    case eFadeTime:
        SendValues(ConnectionId, Handle, DestinationMethod, Send.mGain.mFadeTime);
        break;
    default:
        SendValues(ConnectionId, Handle, DestinationMethod, Place.mFamily == eMute ? Send.mMute : Send.mOn);
    }
}

UBYTE cSendMatrix::DuckerInput(UBYTE) const
{
    return cMultiPriorityDucker::NO_INPUT;
}

GAIN cSendMatrix::SendGain(int Sender, int Mix)
{
    const sSend &Send = SendAt(Sender, Mix);
    return Send.mMute || !Send.mOn ? GAIN_OFF : Send.mGain.mCurrent;
}

void cSendMatrix::CalculateSend(int Sender, int Mix)
{
    GAIN Gain = GAIN_OFF;
    if (Mix >= mConfiguration.GetNumberOfZones()) {
        Gain = GainBehindZones(Sender, Mix);
    } else {
        Gain = SendGain(Sender, Mix);
        const bool StereoSender = IsSenderPairStereo(Sender / 2);
        if (mConfiguration.IsZonePairStereo(Mix / 2)) {
            // Left never feeds right.
            if (StereoSender && Sender % 2 != Mix % 2)
                Gain = GAIN_OFF;
        } else if (StereoSender) {
            Gain = AddGains(Gain, STEREO_TO_MONO);
        }
        Gain = AddGains(Gain, mDucker.GetDuckerDepth(DuckerInput(UBYTE(Sender)), UBYTE(Mix)));
    }
    GAIN &Written = mWritten[std::size_t(Sender * NumberOfMixes() + Mix)];
    if (Written == Gain)
        return;
    Written = Gain;
    WriteCoefficient(UBYTE(Sender), UBYTE(Mix), Gain < LOWEST_MATRIX_GAIN ? 0 : COEFF_LOOKUP.GetCoeffS4d27(Gain) >> 4);
    MatrixGainChanged(Sender, Mix, Gain);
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
    const int Mixes = mConfiguration.IsZoneStereoLeft(Zone) ? 2 : 1;
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        for (int Mix = Zone; Mix < Zone + Mixes; ++Mix)
            CalculateSend(Sender, Mix);
    }
}

void cSendMatrix::CopyStereoSender(int Pair)
{
    for (int Mix = 0; Mix < NumberOfMixes(); ++Mix)
        SendAt(2 * Pair + 1, Mix) = SendAt(2 * Pair, Mix);
}

void cSendMatrix::CopyStereoMix(int Pair)
{
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender)
        SendAt(Sender, 2 * Pair + 1) = SendAt(Sender, 2 * Pair);
}

void cSendMatrix::ZoneStereoChanged(UBYTE Pair)
{
    if (mConfiguration.IsZonePairStereo(Pair))
        CopyStereoMix(Pair);
    CalculateAll();
}

void cSendMatrix::MixerConfigurationChanged()
{
    for (int Pair = 0; Pair < NumberOfMixes() / 2; ++Pair) {
        if (mConfiguration.IsZonePairStereo(Pair))
            CopyStereoMix(Pair);
    }
    CalculateAll();
}

void cSendMatrix::ActionTick()
{
    if (!mFading || --mTicksUntilStep > 0)
        return;
    mTicksUntilStep = sGainXFade::TICKS_PER_STEP;
    mFading = false;
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        for (int Mix = 0; Mix < NumberOfMixes(); ++Mix) {
            sGainXFade &Gain = SendAt(Sender, Mix).mGain;
            if (!Gain.IsFading())
                continue;
            Gain.RampGain();
            mFading = true;
            CalculateSend(Sender, Mix);
            InformEverybody(ParameterOf(eGain, Sender, Mix), GainToUWORD(Gain.mCurrent));
        }
    }
}

void cSendMatrix::SetSend(int Sender, int Mix, const sSend &Wanted, bool Recall)
{
    sSend &Send = SendAt(Sender, Mix);
    const sSafe Safe = Recall ? SafeFlagsOf(Sender, Mix) : sSafe{};
    if (!Safe.mGain) {
        if (std::exchange(Send.mGain.mFadeTime, Wanted.mGain.mFadeTime) != Wanted.mGain.mFadeTime)
            InformEverybody(ParameterOf(eFadeTime, Sender, Mix), Wanted.mGain.mFadeTime);
        if (Send.mGain.mTarget != Wanted.mGain.mTarget) {
            if (Send.mGain.SetGain(Wanted.mGain.mTarget, Recall))
                mFading = true;
            else
                InformEverybody(ParameterOf(eGain, Sender, Mix), GainToUWORD(Send.mGain.mCurrent));
        }
    }
    if (!Safe.mMute && std::exchange(Send.mMute, Wanted.mMute) != Wanted.mMute)
        InformEverybody(ParameterOf(eMute, Sender, Mix), Wanted.mMute);
    if (!Safe.mOn && std::exchange(Send.mOn, Wanted.mOn) != Wanted.mOn)
        InformEverybody(ParameterOf(eOn, Sender, Mix), Wanted.mOn);
    if (!Safe.mGroups)
        Send.mGroups = Wanted.mGroups;
    ForPartners(Sender, Mix, [&](int PartnerSender, int PartnerMix) {
        SendAt(PartnerSender, PartnerMix) = SendAt(Sender, Mix);
        CalculateSend(PartnerSender, PartnerMix);
    });
}
