/*
 * Turns raw meter words into levels of two bytes and sends them in blocks to the subscribers.
 * While publishing is on, each tick builds the blocks one after another in the shared
 * mSendMessage, so a block must be handed to InformEverybodyOf before the next is begun. The words
 * stay in the driver, which must therefore outlive this object.
 */
#include "MeteringSources.h"

#include "MeterLevelTodBConvertLookup.h"

#include "model/protocol/Metering.h"

using namespace nMeteringSources;

namespace {

constexpr int SET_SIZE = 64;
constexpr int BYTES_PER_LEVEL = 2;
constexpr GAIN FULL_SCALE = 0;

GAIN LevelOf21Bits(ULONG Word)
{
    // Dividing by 128 leaves the upper 14 of 21 bits, an index from 0 to 16383. A higher word
    // would run off the table.
    return Word > 0x1FFFFF ? FULL_SCALE : gMeterTodBLookup[Word / 128];
}

GAIN LevelOf23Bits(ULONG Word)
{
    return Word > 0x7FFFFF ? FULL_SCALE : gMeterTodBLookup[Word / 512];
}

} // namespace

cMeteringSources::cMeteringSources(const std::string &Name, cMeteringDriverBase &Driver, UBYTE NumberOfInputs,
                                   UBYTE NumberOfZones)
    : cNetObject(Name, OBJECT.mParameters, true), mDriver(Driver), mNumberOfInputs(NumberOfInputs),
      mNumberOfZones(NumberOfZones)
{
}

cMeteringSources::~cMeteringSources()
{
    Unregister();
}

// Handles the switch for publishing and leaves other methods to the base class. A switch message
// without data changes nothing.
void cMeteringSources::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != PUBLISHING.mId)
        cNetObject::EntrypointMessage(Message);
    else if (Message.mLength > 0)
        mPublishing = Message.GetDataBufferUBYTE(0) != 0;
}

void cMeteringSources::ActionTick()
{
    if (!mPublishing)
        return;
    // The inputs' sets 0 to 8 are split over two blocks: sets 0 to 4 here, then 5 and 6 with the
    // reductions in 7 and 8.
    InformChannels(INPUT_BLOCK_1.mId, INPUT_METERS, 0, 5, 0, mNumberOfInputs);
    InformChannels(INPUT_BLOCK_2.mId, INPUT_METERS, 5, 2, 2, mNumberOfInputs);
    InformChannels(MIX_BLOCK.mId, ZONE_METERS, 0, 8, 2, mNumberOfZones);
    InformSingles();
    if (mDriver.GetMeterAECDataPointer())
        InformAEC();
}

void cMeteringSources::InformChannels(UWORD Parameter, eMeterWord First, int FirstSet, int Sets, int Reductions,
                                      int Channels)
{
    if (GetNumberOfInformListItems(Parameter) == 0)
        return;
    mSendMessage.SetLength(UWORD((Sets + Reductions) * Channels * BYTES_PER_LEVEL));
    cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
    const ULONG *const Words = mDriver.GetMeterData().data() + First + FirstSet * SET_SIZE;
    for (int Channel = 0; Channel < Channels; ++Channel) {
        for (int Set = 0; Set < Sets + Reductions; ++Set) {
            // The memory runs set by set, the block channel by channel. In the mix block, channel
            // 3 begins with words 771, 835 and 899. There may be no more than 64 channels, or they
            // would read into the next set.
            const ULONG Word = Words[Set * SET_SIZE + Channel];
            Writer.Field(Set < Sets ? LevelOf21Bits(Word) : LevelOf23Bits(Word));
        }
    }
    InformEverybodyOf(Parameter);
}

void cMeteringSources::InformSingles()
{
    if (GetNumberOfInformListItems(MONITOR_BLOCK.mId) == 0)
        return;
    const auto &Words = mDriver.GetMeterData();
    mSendMessage.SetLength((NUMBER_OF_METER_WORDS - SINGLE_METERS) * BYTES_PER_LEVEL);
    cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
    // Words 1408 to 1415 have 23 bits and the 62 after them 21, which makes 70 levels in 140
    // bytes.
    for (std::size_t Word = SINGLE_METERS; Word < NUMBER_OF_METER_WORDS; ++Word)
        Writer.Field(Word < FIRST_BAND_METERS ? LevelOf23Bits(Words[Word]) : LevelOf21Bits(Words[Word]));
    InformEverybodyOf(MONITOR_BLOCK.mId);
}

// The caller must have checked that the driver has a pointer to these words.
void cMeteringSources::InformAEC()
{
    mSendMessage.SetLength(cMeteringDriverBase::NUMBER_OF_AEC_METERS * BYTES_PER_LEVEL);
    cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
    for (int Meter = 0; Meter < cMeteringDriverBase::NUMBER_OF_AEC_METERS; ++Meter)
        Writer.Field(LevelOf23Bits(mDriver.GetMeterAECDataPointer()[Meter]));
    InformEverybodyOf(ECHO_CANCELLER_BLOCK.mId);
}
