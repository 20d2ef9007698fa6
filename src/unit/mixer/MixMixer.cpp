/*
 * Runs a square send matrix in which the mixes are senders as well as destinations. Only zones
 * send: a mix behind the zones carries a crossover way and is off as a sender. Besides its
 * adjustable sends, a zone reaches its own ways through GainBehindZones. Network listeners can
 * follow the resulting gain of a crosspoint, which is worked out and not stored.
 */
#include "MixMixer.h"

#include "base/Trace.h"
#include "model/protocol/MixMixer.h"

using namespace nMixMixer;

namespace {

/// The first one does not tell its size: it is that of the largest unit.
constexpr UBYTE VERSION1 = 1;
// Has the number of mixes behind the version byte.
constexpr UBYTE VERSION2 = 2;

/// A crosspoint in the status record.
struct sSendRecord {
    GAIN mGain = GAIN_OFF;
    UWORD mFadeTime = 0;
    bool mMute = false;
    bool mOn = false;

    // Writing and reading both go through this list, so its order is the record's format.
    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mGain, Record.mFadeTime, Record.mMute, Record.mOn);
    }
};

} // namespace

cMixMixer::cMixMixer(cNonVolatileStorageManager &Storage, cFPGAMixer &FPGAMixer,
                     const cMixerConfigurationBase &Configuration, const cMultiPriorityDucker &Ducker,
                     const sRecall &Recall)
    : cSendMatrix(OBJECT, SENDS, Configuration.GetNumberOfMixes(), Configuration, Ducker, Recall),
      mFPGAMixer(FPGAMixer), mBlock(Storage, 0xBAB1, 0xD1B1)
{
    LoadSends(mBlock);
}

cMixMixer::~cMixMixer()
{
    Unregister();
}

void cMixMixer::ZoneStereoChanged(UBYTE Pair)
{
    // A zone pair is a pair of senders here as well as a pair of mixes, so both sides need
    // renewal.
    SenderPairChanged(Pair);
    cSendMatrix::ZoneStereoChanged(Pair);
}

GAIN cMixMixer::SendGain(int Sender, int Mix, bool Settled) const
{
    return IsZone(Sender) ? cSendMatrix::SendGain(Sender, Mix, Settled) : GAIN_OFF;
}

GAIN cMixMixer::GainBehindZones(int Sender, int Mix) const
{
    if (!IsZone(Sender))
        return GAIN_OFF;
    // The right half of a stereo zone takes the number of ways from the left one. If a zone has 2
    // ways and the first is mix 10, mixes 10 and 11 give Way 0 and 1 and get 0 dB; mixes 9 and 12
    // give -1 and 2 and stay off.
    const int Ways = mConfiguration.GetXOverWays(mConfiguration.IsZoneStereoRight(Sender) ? Sender - 1 : Sender);
    const int Way = Mix - mConfiguration.GetMixNumberForXOver(UBYTE(Sender), 0);
    return Way >= 0 && Way < Ways ? 0 : GAIN_OFF;
}

void cMixMixer::WriteCoefficient(UBYTE Sender, UBYTE Mix, ULONG Coefficient)
{
    mFPGAMixer.SetMixMixCoefficient(Sender, Mix, Coefficient, MIX_MIX_SEND_SOURCE);
}

void cMixMixer::MatrixGainChanged(int Sender, int Mix, GAIN Gain)
{
    InformEverybody(EFFECTIVE_GAIN[Sender][Mix].mId, GainToUWORD(Gain));
}

void cMixMixer::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (const auto Cell = EFFECTIVE_GAIN.CellOf(SourceMethod))
        SendValues(ConnectionId, Handle, DestinationMethod, GainToUWORD(MatrixGain(Cell->mRow, Cell->mColumn)));
    else
        cSendMatrix::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

cSendMatrix::sRecalled cMixMixer::RecalledOf(int Sender, int Mix) const
{
    // The filter is that of the sending zone; the receiving mix only selects the flag in it.
    const sMixSceneSafeRecallFilter &Flags = mRecall.mFilter.mMixes[Sender];
    return {.mGain = Flags[Flags.eZoneCrosspoints + Mix],
            .mOn = Flags[Flags.eZoneOns + Mix],
            .mMute = Flags[Flags.eZoneMutes + Mix],
            .mGroups = true};
}

void cMixMixer::GetStatus(cFieldWriter &Status) const
{
    Status.Field(VERSION2, UBYTE(NumberOfMixes()));
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        for (int Mix = 0; Mix < NumberOfMixes(); ++Mix) {
            const sSend &Send = SendAt(Sender, Mix);
            // Takes the target, so a status packed during a fade holds the gain at which the fade
            // ends.
            Status.Field(sSendRecord{Send.mGain.mTarget, Send.mGain.mFadeTime, Send.mMute, Send.mOn});
        }
    }
}

void cMixMixer::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    // MOST_MIXES stands for a version 1 record; version 2 overwrites it with its own number.
    UBYTE Version = 0, Mixes = MOST_MIXES;
    Reader.Field(Version);
    if (Version != VERSION1 && Version != VERSION2) {
        ERR_TRACE("Mismatch version numbers");
        return;
    }
    if (Version == VERSION2)
        Reader.Field(Mixes);
    // The matrix is square: 12 mixes need 144 crosspoints. A shorter record is refused before
    // anything is set.
    if (Reader.BytesLeft() < FieldsSize(sSendRecord()) * Mixes * Mixes) {
        TraceShortMessage(Status);
        return;
    }
    SetSends(Mixes, Mixes, Recall, [&Reader] {
        sSendRecord Send;
        Reader.Field(Send);
        return sSend{{.mTarget = Send.mGain, .mFadeTime = Send.mFadeTime}, Send.mMute, Send.mOn};
    });
}
