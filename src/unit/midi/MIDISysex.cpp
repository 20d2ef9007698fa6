/*
 * Builds and parses the unit's own system-exclusive messages. To send one, the constructor, Add
 * and AddText collect data bytes, and Bytes puts the frame around them. Read checks and strips the
 * frame of a received message, after which Take and TakeSend consume its data from the front.
 */
#include "MIDISysex.h"

#include <algorithm>

namespace {

constexpr UBYTE MAKER[] = {MIDI_SYSEX, 0x00, 0x7F, 0x3C, 0x50, 0x12};
/// The version that the unit sends. Requests may have any.
constexpr UBYTE VERSION[] = {1, 0};

} // namespace

cMIDISysex::cMIDISysex(eStripKind Kind, eCommand Command, std::initializer_list<int> Data)
    : mKind(Kind), mCommand(Command)
{
    for (const int Byte : Data)
        Add(Byte);
}

void cMIDISysex::Add(int Byte)
{
    // Only the upper end is limited, so Byte must not be negative.
    mData.push_back(UBYTE(std::min<int>(Byte, MIDI_HIGHEST_DATA)));
}

void cMIDISysex::AddText(const std::string &Text)
{
    // Works on bytes, not characters: a letter that takes two bytes in UTF-8 becomes two question
    // marks.
    for (const UBYTE Character : Text)
        mData.push_back(Character > MIDI_HIGHEST_DATA ? '?' : Character);
}

std::vector<UBYTE> cMIDISysex::Bytes() const
{
    std::vector<UBYTE> Bytes(std::begin(MAKER), std::end(MAKER));
    Bytes.insert(Bytes.end(), {VERSION[0], VERSION[1], UBYTE(mKind), mCommand});
    Bytes.insert(Bytes.end(), mData.begin(), mData.end());
    Bytes.push_back(MIDI_END_OF_SYSEX);
    return Bytes;
}

std::optional<cMIDISysex> cMIDISysex::Read(tMIDIBytes Bytes)
{
    constexpr std::size_t CHANNEL = std::size(MAKER) + std::size(VERSION), COMMAND = CHANNEL + 1, DATA = COMMAND + 1;
    // The data starts at index 10, so even a message without data has 11 bytes, counting the one
    // that ends it.
    if (Bytes.size() <= DATA || !std::ranges::equal(Bytes.first(std::size(MAKER)), MAKER))
        return {};
    const auto Kind = eStripKind(Bytes[CHANNEL] & MIDI_CHANNEL_BITS);
    if (Kind > eStripKind::eGroup)
        return {};
    cMIDISysex Message(Kind, eCommand(Bytes[COMMAND]));
    // Leaves out the last byte, which must be the end of the message, as it is in one that
    // cMIDIReader completed.
    Message.mData.assign(Bytes.begin() + DATA, Bytes.end() - 1);
    return Message;
}

std::optional<sMIDITarget> cMIDISysex::TakeSend(bool Mute)
{
    UBYTE Sender = 0, Channel = 0, Zone = 0;
    // With too few bytes nothing is taken, but a wrong channel byte is noticed only after all
    // three are gone.
    if (!Take(Sender, Channel, Zone) || Channel != ZONE_CHANNEL_BYTE)
        return {};
    return sMIDITarget{mKind, Sender, Mute ? eMIDIValue::eSendMute : eMIDIValue::eSendLevel, Zone};
}
