#include "ScriptedLink.h"

#include <algorithm>
#include <utility>

std::vector<sScriptedExpander::tBytes> sScriptedExpander::Got(UBYTE Command) const
{
    std::vector<tBytes> Payloads;
    for (const auto &[Received, Payload] : mReceived) {
        if (Received == Command)
            Payloads.push_back(Payload);
    }
    return Payloads;
}

bool sScriptedExpander::HasPhantomPower(int Input) const
{
    const int Socket = Input % 8;
    const auto Card = mPreamps.find(Input / 8);
    if (Card == mPreamps.end())
        return false;
    const tBytes &Bytes = Card->second;
    if (Bytes[0] == 23)
        return Bytes[std::size_t(17 - 2 * Socket)] & 8;
    if (mVersion[0] < '0')
        return Bytes[std::size_t(17 - 2 * Socket)] & 2;
    return Bytes[Socket < 4 ? 9 : 4] >> 2 * (Socket % 4) & 1;
}

void sScriptedExpander::Restart()
{
    mSlot.reset();
    mPreamps.clear();
    if (mRestarts)
        mRestarts();
}

sScriptedExpander &cScriptedLink::Add(sScriptedExpander Expander)
{
    Expander.mSerial = UBYTE(0x41 + mExpanders.size());
    return mExpanders.emplace_back(std::move(Expander));
}

void cScriptedLink::PullCable()
{
    mPHY = NO_CABLE;
    for (sScriptedExpander &Expander : mExpanders)
        Expander.Restart();
}

void cScriptedLink::Transfer(UBYTE *Data, ULONG Count)
{
    ++mTransfers;
    const int Receive = TransmitRegister() + 0x100;
    const int Register = Data[0] < 2 ? Data[1] | Data[2] << 8 : Data[2] | Data[3] << 8;
    switch (Data[0]) {
    case 0:
        if (mPollsOutOfStep > 0) {
            --mPollsOutOfStep;
            Data[3] = 0xFF;
        } else if (Register == Receive && !mInbox.empty()) {
            Data[3] = UBYTE(mInbox.front().size() - 1);
        }
        break;
    case 1:
        mRegisters[Register] = {Data[3]};
        break;
    case 2:
        if (Register == 0x0800) {
            Data[4] = mPHYAnswers ? 0x08 : 0;
        } else if (Register == 0x0404 && mRegisters[0x0400] == tBytes{0x40, 0x11}) {
            Data[5] = mPHY;
        } else if (Register == Receive + 1 && !mInbox.empty() && mInbox.front().size() == Count - 4) {
            std::ranges::copy(mInbox.front(), Data + 4);
            mInbox.pop_front();
        }
        break;
    case 3:
        const tBytes Bytes = mRegisters[Register] = {Data + 4, Data + Count};
        if (Register != TransmitRegister() || mPHY == NO_CABLE || Bytes[0] != Bytes.size() - 1 || Data[1] != Bytes[0])
            break;
        for (sScriptedExpander &Expander : mExpanders) {
            if (Expander.mIsReachable && (Bytes[1] == 0xFF || Bytes[1] == Expander.mSlot))
                Deliver(Bytes, Expander);
        }
    }
}

void cScriptedLink::Deliver(const tBytes &Message, sScriptedExpander &Expander)
{
    const UBYTE Command = Message[3];
    const tBytes Payload(Message.begin() + 4, Message.end());
    const tBytes Address = {Expander.mSerial, 0x02, 0x03, 0xC4, 0x04, 0x00};
    const auto &Cards = Expander.mCards;
    const auto Reply = [&](UBYTE Kind, tBytes Bytes) {
        if (Expander.mLostReplies[Command]-- > 0)
            return;
        Bytes.insert(Bytes.begin(), {UBYTE(Bytes.size() + 3), 0, Message[2], Kind});
        mInbox.push_back(Bytes);
    };

    if (Command == 2) {
        tBytes Bytes = Address;
        Bytes.insert(Bytes.end(), {Expander.mModel, Expander.mVersion[0], Expander.mVersion[1], Expander.mPort,
                                   Cards[0], Cards[1], Cards[2], Cards[3]});
        if (!Expander.mSlot)
            Reply(12, Bytes);
        return;
    }
    if (Command == 3 && std::equal(Address.begin(), Address.end(), Payload.begin()))
        Expander.mSlot = Payload[6];
    else if (Command == 3 || !Expander.mSlot)
        return;

    const UBYTE Slot = *Expander.mSlot;
    Expander.mReceived.emplace_back(Command, Payload);
    if (Command == 9 || Command == 23) {
        tBytes &Preamps = Expander.mPreamps[Payload[0]] = Payload;
        Preamps.insert(Preamps.begin(), Command);
    }
    const bool IsEndOfImage = Command == 6 && Payload[0] == 1;
    if (Command != 8) {
        if (!IsEndOfImage || Expander.mConfirmsEnd)
            Reply(14, {Slot});
    } else if (Expander.mModel == 9) {
        Reply(26, {Slot, 0, 1, 0, 0, 0, 0, 0, Expander.mPortsWithoutLink});
    } else if (Expander.mModel == 48) {
        Reply(29, {Slot, 0, Expander.mStatusBits, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, Expander.mPortsWithoutLink});
    } else {
        Reply(17, {Slot, 0, Expander.mStatusBits, Cards[0], Cards[1], Cards[2], Cards[3],
                   std::exchange(Expander.mCardsThatAsk, 0), Expander.mThruMode, 0});
    }

    if (Command == 6 && Payload[0] == 0 && Payload[1] == 2) {
        for (ULONG Byte = 0; Byte < 16; ++Byte)
            Expander.mFlash[ULONG(Payload[2] << 16 | Payload[3] << 8 | Payload[4]) + Byte] = Payload[5 + Byte];
    } else if (IsEndOfImage) {
        Expander.mVersion = Expander.mVersionOfImage;
        Expander.Restart();
    } else if (Command == 1) {
        Expander.Restart();
    }
}
