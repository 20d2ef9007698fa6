/*
 * Answers a unit's serial bus from scripted state, splitting transfers by chip select and clock
 * between the Tether link and the card in the slot. In the slot, the last value written to the
 * program register decides what a transfer on chip select 7 means, so the unit has to write that
 * register first. Images are the exception: their clock alone marks them.
 */
#include "ScriptedBus.h"

#include <numeric>

std::shared_ptr<cScriptedBus> cScriptedBus::FitTo(sUnitHardware &Hardware)
{
    for (int Image = IMAGE_STRAND_ALPHA; Image <= IMAGE_MADI_CARD; ++Image) {
        std::vector<UBYTE> &Bytes = Hardware.mImages[eDeviceImage(Image)];
        Bytes.resize(100);
        std::iota(Bytes.begin(), Bytes.end(), UBYTE(Image));
    }
    const auto Bus = std::make_shared<cScriptedBus>();
    Hardware.mSPIMaster = Bus;
    return Bus;
}

void cScriptedBus::SPITransaction(sSPIConfig &Config, UBYTE *Data, ULONG Count)
{
    if (Config.mChipSelect == 11 && Config.mClockkHz == 1000)
        mTether.Transfer(Data, Count);
    else
        mSlot.Transfer(Config, Data, Count);
}

void sScriptedSlot::DanteSays(UBYTE Command, tBytes Payload, std::optional<int> Length)
{
    // Counted before the padding: five bytes of payload claim 9, though eight follow the header.
    const int Claimed = Length.value_or(int(Payload.size()) + 4);
    mDanteBytes.insert(mDanteBytes.end(),
                       {'D', 'N', 'T', 'E', UBYTE(Claimed >> 8), UBYTE(Claimed), 0, 0, 0, Command, 0, 0});
    Payload.resize((Payload.size() + 3) / 4 * 4);
    mDanteBytes.insert(mDanteBytes.end(), Payload.begin(), Payload.end());
}

void sScriptedSlot::Transfer(const cSPIMasterBase::sSPIConfig &Config, UBYTE *Data, ULONG Count)
{
    const tBytes Sent(Data, Data + Count);
    // -1 equals none of the registers below, so before the first write only an image gets through.
    const int Register = mProgramRegisterWrites.empty() ? -1 : mProgramRegisterWrites.back();
    if (Config.mChipSelect == 5) {
        if (Config.mWriteOnly)
            mControlWrites.push_back(Sent);
        else
            Data[0] = 0x0D;
    } else if (Config.mChipSelect == 6) {
        // A read of two bytes tells whether Dante bytes wait. Other reads get the card's id, with
        // 0x40 set only once an image has been loaded and mFPGAStarts allows it.
        if (Config.mWriteOnly)
            mProgramRegisterWrites.push_back(Data[0]);
        else if (Count == 2)
            Data[1] = mDanteNeverEnds || !mDanteBytes.empty() ? 0x20 : 0;
        else
            Data[0] = 0x80 | (mFPGAStarts && !mImages.empty() ? 0x40 : 0) | mCardId;
    } else if (Config.mChipSelect != 7) {
        return;
    } else if (Config.mClockkHz == 16000) {
        mImages.push_back(Sent);
    } else if (mCardId == 0x28 && Register == 0x7F) {
        std::iota(Data + 3, Data + Count, UBYTE(0xA0));
    } else if (Register == 0xBF) {
        mLink.Transfer(Data, Count);
    } else if (Register == 0x81) {
        mMessages.push_back(Sent);
        for (const int Link : {0, 1}) {
            Data[2 + 3 * Link] = UBYTE(mMADIStatus[Link] >> 8);
            Data[3 + 3 * Link] = UBYTE(mMADIStatus[Link]);
        }
    } else if (Register == 0x19 && Config.mWriteOnly) {
        mMessages.push_back(Sent);
    } else if (Register == 0x19) {
        // A short read leaves the rest queued for the next one; bytes past the end of the queue
        // keep what was sent.
        for (ULONG Byte = 0; Byte < Count && !mDanteBytes.empty(); ++Byte, mDanteBytes.pop_front())
            Data[Byte] = mDanteBytes.front();
    }
}
