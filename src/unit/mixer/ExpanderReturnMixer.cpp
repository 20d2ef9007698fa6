/*
 * Makes the echo canceller's returns the senders of a send matrix. The base class keeps the sends
 * and calculates their gains. It calls back here to write one FPGA coefficient and to learn which
 * parts of a send a recall may change. GetStatus and SetStatus have to agree on the record's
 * layout, since both walk it send by send.
 */
#include "ExpanderReturnMixer.h"

#include "base/Trace.h"

namespace {

constexpr UBYTE STATUS_VERSION = 1;

} // namespace

cExpanderReturnMixer::cExpanderReturnMixer(cNonVolatileStorageManager &Storage, cFPGAMixer &FPGAMixer,
                                           const cMixerConfigurationBase &Configuration,
                                           const cMultiPriorityDucker &Ducker, const sRecall &Recall)
    : cSendMatrix(nExpanderReturnMixer::OBJECT, nExpanderReturnMixer::SENDS, cFPGAMixer::NUMBER_OF_RETURNS,
                  Configuration, Ducker, Recall),
      mFPGAMixer(FPGAMixer), mBlock(Storage, 0x7106, 0x8EF9)
{
    // Not possible before the body: mBlock is a member of this class and is built only after
    // cSendMatrix.
    LoadSends(mBlock);
}

cExpanderReturnMixer::~cExpanderReturnMixer()
{
    Unregister();
}

void cExpanderReturnMixer::WriteCoefficient(UBYTE Sender, UBYTE Mix, ULONG Coefficient)
{
    mFPGAMixer.SetExpanderMixCoefficient(Sender, Mix, Coefficient);
}

cSendMatrix::sRecalled cExpanderReturnMixer::RecalledOf(int Sender, int Mix) const
{
    using tFilter = sMixSceneSafeRecallFilter;
    const tFilter &Flags = mRecall.mFilter.mMixes[Mix];
    return {Flags[tFilter::eEchoCancellerSends + Sender], Flags[tFilter::eEchoCancellerOns + Sender],
            Flags[tFilter::eEchoCancellerMutes + Sender], true};
}

void cExpanderReturnMixer::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION);
    // The number of senders is not in the record; SetStatus takes this unit's own.
    Status.FieldAs<UBYTE>(NumberOfMixes());
    for (int Sender = 0; Sender < NumberOfSenders(); ++Sender) {
        for (int Mix = 0; Mix < NumberOfMixes(); ++Mix)
            sSend::Fields(SendAt(Sender, Mix), Status, false);
    }
}

void cExpanderReturnMixer::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    constexpr std::size_t BYTES_PER_SEND = 5;

    cFieldReader Reader(Status.mData.get(), Status.mLength);
    UBYTE Version = 0, Mixes = 0;
    Reader.Field(Version);
    Reader.Field(Mixes);
    // Checked before any send is read, so a refused record changes nothing.
    if (Version != STATUS_VERSION || Reader.BytesLeft() < BYTES_PER_SEND * std::size_t(NumberOfSenders() * Mixes)) {
        ERR_TRACE("Version number mismatch, Version  = %d", Version);
        return;
    }
    // Each call takes the next send from the reader.
    SetSends(NumberOfSenders(), Mixes, Recall, [&Reader] {
        sSend Send;
        sSend::Fields(Send, Reader, false);
        return Send;
    });
}
