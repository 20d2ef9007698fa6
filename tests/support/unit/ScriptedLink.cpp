/*
 * Simulates a link at the level of its serial frames, with registers on one side and expanders
 * that take messages on the other. A block written to the transmit register goes to each expander
 * that is addressed and can be reached; replies wait in mInbox until the unit polls the length and
 * reads exactly that many bytes. Apart from command 2, which those without a slot answer, an
 * expander obeys only once command 3 has given it a slot, and a restart takes that slot away.
 */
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

sScriptedExpander::sPreamp sScriptedExpander::Preamp(int Input, int FirstCard) const
{
    const int Sockets = mModel == 48 ? 12 : 8, Socket = Input % Sockets;
    const auto Card = mPreamps.find(FirstCard + Input / Sockets);
    if (Card == mPreamps.end())
        return {};
    const tBytes &Bytes = Card->second;
    const auto Byte = [&](int Number) { return Bytes.at(std::size_t(Number)); };
    // Two bytes a socket, the last socket first. For socket 0, bytes 16 and 17 holding 10 and 6
    // give 3 * 10 + 3 - 2 = 31 dB, with the pad on and phantom power off.
    if (Bytes.front() == 23)
        return {3 * Byte(16 - 2 * Socket) + 3 - (Byte(17 - 2 * Socket) & 3), bool(Byte(17 - 2 * Socket) & 4),
                bool(Byte(17 - 2 * Socket) & 8)};
    // Gain and switches share a word here, so the low three bits are cut off the gain: 0x1234
    // gives 0x1230 with the pad on.
    if (mVersion[0] < '0') {
        const int Word = Byte(16 - 2 * Socket) << 8 | Byte(17 - 2 * Socket);
        return {Word & ~7, bool(Word & 4), bool(Word & 2)};
    }
    // As the chips stand: codes of the last sockets first, and before each group its switches.
    constexpr int CODES_OF_8[] = {11, 10, 8, 7, 6, 5, 3, 2}, SWITCHES_OF_8[] = {9, 4};
    constexpr int CODES_OF_12[] = {17, 16, 14, 13, 12, 11, 9, 8, 6, 5, 4, 3}, SWITCHES_OF_12[] = {15, 10, 7, 2};
    if (Sockets == 8) {
        // Two bits a socket, the pad above the phantom power: socket 5 takes bits 3 and 2 of byte
        // 4.
        const int Switches = Byte(SWITCHES_OF_8[Socket / 4]) >> 2 * (Socket % 4);
        return {Byte(CODES_OF_8[Socket]), bool(Switches & 2), bool(Switches & 1)};
    }
    // 0 to 3, 4 and 5, 6 to 9, 10 and 11.
    const int Group = Socket < 4 ? 0 : Socket < 6 ? 1 : Socket < 10 ? 2 : 3;
    constexpr int FIRST[] = {0, 4, 6, 10};
    const int Switches = Byte(SWITCHES_OF_12[Group]) >> 2 * (Socket - FIRST[Group]);
    return {Byte(CODES_OF_12[Socket]), bool(Switches & 2), bool(Switches & 1)};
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

void cScriptedLink::LoseLink(sScriptedExpander &Expander, bool AndPower)
{
    if (AndPower)
        Expander.Restart();
    // With mKeepsSlots a mere loss of link leaves the slot alone, but a loss of power has already
    // cleared it in Restart().
    if (!mKeepsSlots)
        Expander.mSlot.reset();
    for (sScriptedExpander &Other : mExpanders) {
        if (Other.mWay == &Expander)
            LoseLink(Other, false);
    }
}

bool cScriptedLink::Reaches(const sScriptedExpander *Expander)
{
    // Climbs towards the unit and stops at the first device that is unplugged or silent; only a
    // walk that runs out at the top counts as reached. The ways must not form a circle, or it may
    // never end.
    while (Expander && Expander->mIsPlugged && Expander->mIsReachable)
        Expander = Expander->mWay;
    return !Expander;
}

bool cScriptedLink::HasLink(const sScriptedExpander &Way, int Port) const
{
    return std::ranges::any_of(mExpanders, [&](const sScriptedExpander &Expander) {
        return Expander.mWay == &Way && Expander.mIsPlugged && Expander.mPort == Port;
    });
}

void cScriptedLink::Transfer(UBYTE *Data, ULONG Count)
{
    ++mTransfers;
    const int Receive = TransmitRegister() + 0x100;
    // Kinds 2 and 3 have one more byte before the register. Its low byte comes first, so 00 18 is
    // 0x1800.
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
        // Bytes[0] counts the bytes after it and must agree with the count in the frame: a message
        // of five bytes needs 4 in both places. Otherwise the register keeps the write but no
        // expander hears of it.
        if (Register != TransmitRegister() || mPHY == NO_CABLE || Bytes[0] != Bytes.size() - 1 || Data[1] != Bytes[0])
            break;
        for (sScriptedExpander &Expander : mExpanders) {
            if (Reaches(&Expander) && (Bytes[1] == 0xFF || Bytes[1] == Expander.mSlot))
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
    // Losses are counted by the command received, not by the kind of reply, and the command still
    // takes effect. A lost message, further down, changes nothing at all.
    const auto Reply = [&](UBYTE Kind, tBytes Bytes) {
        if (auto &Lost = Expander.mLostReplies[Command]; Lost > 0) {
            --Lost;
            ++mRepliesLost;
            return;
        }
        Bytes.insert(Bytes.begin(), {UBYTE(Bytes.size() + 3), 0, Message[2], Kind});
        mInbox.push_back(Bytes);
    };
    if (auto &Lost = Expander.mLostMessages[Command]; Lost > 0) {
        --Lost;
        return;
    }

    if (Command == 2) {
        tBytes Bytes = Address;
        Bytes.insert(Bytes.end(), {Expander.mModel, Expander.mVersion[0], Expander.mVersion[1], Expander.mPort,
                                   Cards[0], Cards[1], Cards[2], Cards[3]});
        if (!Expander.mSlot)
            Reply(12, Bytes);
        return;
    }
    // Command 3 names its target by six address bytes, and only a match takes the slot in the
    // seventh. It then goes on to be recorded and confirmed like other commands.
    if (Command == 3 && std::equal(Address.begin(), Address.end(), Payload.begin()))
        Expander.mSlot = Payload[6];
    else if (Command == 3 || !Expander.mSlot)
        return;

    // Where devices hang on it, it tells of them, and otherwise what it was scripted to tell.
    if (std::ranges::find(mExpanders, &Expander, &sScriptedExpander::mWay) != mExpanders.end()) {
        Expander.mPortsWithoutLink = 0;
        // A set bit means no link: a device on port 2 alone gives 0x0B.
        for (int Port = 0; Port < 4; ++Port)
            Expander.mPortsWithoutLink |= UBYTE(!HasLink(Expander, Port) << Port);
        const int OnwardLink = Expander.mVersion[0] < '0' ? 0x10 : 0x02;
        Expander.mStatusBits =
            UBYTE((Expander.mStatusBits & ~OnwardLink) | (HasLink(Expander, Expander.mPort) ? OnwardLink : 0));
    }
    const UBYTE Slot = *Expander.mSlot;
    Expander.mReceived.emplace_back(Command, Payload);
    if (Command == 9 || Command == 23) {
        // Filed by card number. The command goes in front, so the positions that Preamp() uses are
        // one higher than in the payload.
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
        // mCardsThatAsk is told once and then cleared, even when this reply is lost.
        Reply(17, {Slot, 0, Expander.mStatusBits, Cards[0], Cards[1], Cards[2], Cards[3],
                   std::exchange(Expander.mCardsThatAsk, 0), Expander.mThruMode, 0});
    }

    if (Command == 6 && Payload[0] == 0 && Payload[1] == 2) {
        for (ULONG Byte = 0; Byte < 16; ++Byte)
            Expander.mFlash[ULONG(Payload[2] << 16 | Payload[3] << 8 | Payload[4]) + Byte] = Payload[5 + Byte];
    } else if (IsEndOfImage) {
        // Any confirmation was queued above, while the slot was still known; from here on the
        // expander has to be given a slot again.
        Expander.mVersion = Expander.mVersionOfImage;
        Expander.Restart();
    } else if (Command == 1) {
        Expander.Restart();
    }
}
