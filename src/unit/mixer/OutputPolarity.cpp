/*
 * Keeps one inversion flag for each output in stored memory, answers and passes on messages about
 * them, and saves or restores all of them as a status record. The methods share mInverted, which
 * lies in the block itself, so writing a flag changes what is stored.
 */
#include "OutputPolarity.h"

namespace {

constexpr UBYTE STATUS_VERSION = 1;

} // namespace

cOutputPolarity::cOutputPolarity(cNonVolatileStorageManager &Storage)
    : cUnitObject(nOutputPolarity::OBJECT.mName, NUMBER_OF_OUTPUTS), mBlock(Storage, 0x7210, 0x8DEF),
      mInverted(mBlock.Take<bool>(NUMBER_OF_OUTPUTS))
{
    if (!mBlock.HoldsValues())
        mBlock.Keep();
}

cOutputPolarity::~cOutputPolarity()
{
    Unregister();
}

void cOutputPolarity::EntrypointMessage(cZuNetMessage &Message)
{
    const auto Output = nOutputPolarity::ANY.IndexOf(Message.mMethod);
    if (!Output) {
        cUnitObject::EntrypointMessage(Message);
    } else if (Message.mLength < 1) {
        TraceShortMessage(Message);
    } else {
        mInverted[*Output] = UBYTEToBool(Message.GetDataBufferUBYTE(0));
        InformOtherObjects(Message);
    }
}

void cOutputPolarity::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const auto Output = nOutputPolarity::ANY.IndexOf(SourceMethod);
    if (Output)
        SendValues(ConnectionId, Handle, DestinationMethod, mInverted[*Output]);
    else
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cOutputPolarity::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION);
    // Written one by one because mInverted is a pointer; SetStatus reads them as one array in the
    // same order.
    for (int Output = 0; Output < NUMBER_OF_OUTPUTS; ++Output)
        Status.Field(mInverted[Output]);
}

void cOutputPolarity::SetStatus(const cZuNetMessage &Status, bool)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    UBYTE Version = 0;
    bool Inverted[NUMBER_OF_OUTPUTS];
    Reader.Field(Version);
    Reader.Field(Inverted);
    // The record goes into a local array first, so a wrong version or a short record changes no
    // output.
    if (Version != STATUS_VERSION || !Reader.Complete()) {
        ERR_TRACE("Version number mismatch, Version  = %d", Version);
        return;
    }
    for (int Output = 0; Output < NUMBER_OF_OUTPUTS; ++Output) {
        // Only an output whose flag differs is announced.
        if (std::exchange(mInverted[Output], Inverted[Output]) != Inverted[Output])
            InformEverybody(nOutputPolarity::ANY[Output].mId, Inverted[Output]);
    }
}
