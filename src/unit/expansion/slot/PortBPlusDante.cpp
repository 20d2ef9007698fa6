/*
 * Carries framed messages between the unit and the card. Each tick first drains the waiting words
 * through a small state machine, which passes whole messages to mNetObject, and then sends at most
 * one changed preamp. CreateNetObjects has to run before the first tick, as TickEvent relies on
 * mNetObject.
 */
#include "PortBPlusDante.h"

namespace {

constexpr UBYTE IDLE = 0x99;
constexpr UBYTE SELECTED = 0x19;
constexpr UBYTE HAS_DATA = 0x20;
constexpr int FIRST_BRISA_CARD = 0x26;

constexpr std::string_view FRAME_START = "DNTE";
constexpr UWORD SHORTEST_MESSAGE = 5;
constexpr UWORD LONGEST_MESSAGE = 129;
constexpr int MOST_READS_PER_TICK = 100;
/// After the message of that number the card stays selected until the next tick.
constexpr UBYTE END_OF_FIRST_BURST = 8;

} // namespace

cPortBPlusDante::cPortBPlusDante(const sUnitHardware &Hardware, const sOptionCardType &Type,
                                 cPortBSocketType &SocketTypes)
    : cOptionCardDriverBase(Hardware, {IDLE, Type.mId < FIRST_BRISA_CARD ? IMAGE_DANTE_CARD : IMAGE_BRISA_DANTE_CARD}),
      mPreamps(Type.mPreamps), mSocketTypes(SocketTypes)
{
}

void cPortBPlusDante::CreateNetObjects(cNonVolatileStorageManager &Storage)
{
    mNetObject.emplace(Storage, *mHardware.mEthernetSwitch, mSocketTypes, mPreamps);
}

void cPortBPlusDante::Select(bool Selected)
{
    // Only a change is written; mIsSelected starts as false, which matches the idle value that the
    // base constructor wrote.
    if (std::exchange(mIsSelected, Selected) != Selected)
        SetupProgReg(Selected ? SELECTED : IDLE);
}

bool cPortBPlusDante::HasData() const
{
    return mProgramRegister.Exchange({0, mIsSelected ? SELECTED : IDLE}).back() & HAS_DATA;
}

void cPortBPlusDante::TickEvent()
{
    // At most 400 bytes are read in a tick, so a card that keeps reporting data cannot hold up the
    // unit.
    for (int Reads = 0; Reads < MOST_READS_PER_TICK && HasData(); ++Reads) {
        Select(true);
        AddRxData(mData.Exchange({0, 0, 0, 0}));
    }
    if (const auto Preamp = mNetObject->TakeChangedPreamp()) {
        Select(true);
        SendMicPre(*Preamp);
        if (++mSentCount == END_OF_FIRST_BURST)
            return;
    }
    Select(false);
}

void cPortBPlusDante::AddRxData(const sSPIDevice::tBytes &Word)
{
    switch (mReception) {
    case eHunting:
        if (std::ranges::equal(Word, FRAME_START))
            mReception = eExpectingLength;
        break;
    case eExpectingLength:
        cFieldReader(Word.data(), Word.size()).Field(mLength);
        mMessage.clear();
        mReception = mLength >= SHORTEST_MESSAGE && mLength <= LONGEST_MESSAGE ? eReceiving : eHunting;
        break;
    case eReceiving:
        mMessage.insert(mMessage.end(), Word.begin(), Word.end());
        // Data comes in whole words: a length of 5 takes two, and the three bytes beyond it are
        // cut off before Received.
        if (mMessage.size() >= mLength) {
            mNetObject->Received(std::span(mMessage).first(mLength));
            mReception = eHunting;
        }
        break;
    }
}

/// Unlike in the card's own report, the gain's low byte comes first.
void cPortBPlusDante::SendMicPre(const cPortBPlusDanteNetObject::sPreamp &Preamp)
{
    // The 8 counts the bytes after the second word, and the second of those is the command,
    // SET_MIC_PRE. A gain of 0x0123 goes out as 0x23, 0x01.
    mData.Write({'D', 'N', 'T', 'E', 0, 8, 0, 1, 0, 0, 0, 0, Preamp.mChannel, UBYTE(Preamp.mGain),
                 UBYTE(Preamp.mGain >> 8), Preamp.mFlags});
}
