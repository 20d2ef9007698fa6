/*
 * Carries MIDI both ways between a transport and net objects. On a tick, received bytes become
 * whole messages, which are gathered in mEcho and sent to the subscribers together. Bytes from an
 * object are parsed, offered to ProcessMessage, gathered in mToTransport for the transport and
 * passed on to the other objects. Both buffers are emptied once they have been sent.
 */
#include "MIDIManager.h"

#include "base/EventLogger.h"
#include "base/FormatText.h"
#include "model/protocol/MIDI.h"

#include <chrono>

namespace {

bool IsUndefined(UBYTE Status)
{
    return Status == 0xF4 || Status == 0xF5 || Status == 0xF9 || Status == 0xFD;
}

/// Once a second at most: a controller that keeps sending one must not fill the event log.
void ReportUndefined(UBYTE Status)
{
    // Shared by all managers, so the limit holds for them together. Without a logger the quiet
    // second does not begin.
    static std::chrono::steady_clock::time_point QuietUntil;
    const auto Now = std::chrono::steady_clock::now();
    cEventLogger *const Logger = cEventLogger::Instance();
    if (!Logger || Now < QuietUntil)
        return;
    QuietUntil = Now + std::chrono::seconds(1);
    Logger->EventLoggerReportExplicitErrorEvent(FormatText("Invalid MIDI status byte: 0x%X", Status).c_str());
}

} // namespace

cMIDIManager::cMIDIManager(const std::string &Name, cAbstractMIDISendReceiver *Transport, UWORD NumberOfParameters)
    : cNetObject(Name, NumberOfParameters, Transport != nullptr, Transport == nullptr), mTransport(Transport)
{
}

cMIDIManager::~cMIDIManager()
{
    Unregister();
}

void cMIDIManager::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != nMIDI::BYTES.mId && Message.mMethod != nMIDI::OTHER_BYTES.mId) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    // Fills mToTransport, which stays empty without a transport; that is why mTransport needs no
    // test of its own below.
    OffNodeMessage(Message);
    // In one piece, so that a report is one packet.
    if (!mToTransport.empty())
        mTransport->SendData(mToTransport);
    mToTransport.clear();
    InformOtherObjects(Message);
}

void cMIDIManager::ActionTick()
{
    // A controller's first bytes wait until the link to the unit is made.
    if (GetNumberOfInformListItems(nMIDI::BYTES.mId) == 0)
        return;
    std::array<UBYTE, BYTES_PER_TICK> Received;
    for (const UBYTE Byte : std::span(Received).first(mTransport->GetData(Received))) {
        const tMIDIBytes Whole = mStream.Read(Byte);
        // Real-time bytes go out at once, ahead of what is gathered in mEcho. They may arrive in
        // the middle of another message without breaking it.
        if (Byte >= MIDI_FIRST_REAL_TIME)
            SendOffNodeMessage(Whole);
        else
            Echo(Whole);
    }
    if (!mEcho.empty())
        SendOffNodeMessage(mEcho);
    mEcho.clear();
    // The next echo is a separate packet, so its first value has to name its strip again.
    for (auto &[Controller, Choice] : mChoices)
        Choice.mIsInEcho = false;
}

void cMIDIManager::Echo(tMIDIBytes Whole)
{
    const bool IsControl = !Whole.empty() && (Whole[0] & ~MIDI_CHANNEL_BITS) == MIDI_CONTROL_CHANGE;
    if (IsControl && (Whole[1] == NRPN_MSB || Whole[1] == NRPN_LSB))
        mChoices[{Whole[0], Whole[1]}] = {Whole[2], true};
    // If B0 63 01 and B0 62 17 came in an earlier tick and B0 06 40 comes alone now, all three go
    // out, in that order. A second value in the same tick goes without them, because mIsInEcho is
    // already set.
    if (IsControl && Whole[1] == DATA_ENTRY) {
        // Others may have heard of another strip since this one was chosen, and would take the value for that one's.
        for (const UBYTE Controller : {NRPN_MSB, NRPN_LSB}) {
            const auto Choice = mChoices.find({Whole[0], Controller});
            if (Choice != mChoices.end() && !std::exchange(Choice->second.mIsInEcho, true))
                mEcho.insert(mEcho.end(), {Whole[0], Controller, Choice->second.mNumber});
        }
    }
    mEcho.insert(mEcho.end(), Whole.begin(), Whole.end());
}

void cMIDIManager::SendOffNodeMessage(tMIDIBytes Bytes)
{
    InformEverybody(nMIDI::BYTES.mId, Bytes);
}

void cMIDIManager::OffNodeMessage(const cZuNetMessage &Message)
{
    const tMIDIBytes Bytes(Message.mData.get(), Message.mLength);
    if (Bytes.empty() || Bytes.front() < MIDI_FIRST_STATUS)
        return;
    // New for each call, so a running status does not carry over from one object's bytes to the
    // next.
    cMIDIReader Reader;
    for (const UBYTE Byte : Bytes) {
        if (IsUndefined(Byte)) {
            ReportUndefined(Byte);
            // The rest of the bytes are dropped, but whole messages before this one still reach
            // the transport.
            return;
        }
        if (const tMIDIBytes Whole = Reader.Read(Byte); !Whole.empty()) {
            ProcessMessage(Whole, Message);
            // The transport gets the bytes as they were written: of 90 3C 40 3C 00, ProcessMessage
            // sees 90 3C 40 and 90 3C 00, while the transport gets the same five bytes.
            TxMIDIData(Whole.subspan(Reader.UsedRunningStatus() ? 1 : 0));
        }
    }
    // A system-exclusive message that does not end within these bytes still goes to the transport,
    // though ProcessMessage never sees it.
    TxMIDIData(Reader.OpenSysex());
}

void cMIDIManager::TxMIDIData(tMIDIBytes Bytes)
{
    if (mTransport)
        mToTransport.insert(mToTransport.end(), Bytes.begin(), Bytes.end());
}
