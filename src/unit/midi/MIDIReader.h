#pragma once

#include "base/Types.h"

#include <array>
#include <span>

using tMIDIBytes = std::span<const UBYTE>;

/// Status bytes. Those below SYSEX have their channel in the low four bits.
enum eMIDIStatus : UBYTE {
    MIDI_FIRST_STATUS = 0x80,
    MIDI_NOTE_ON = 0x90,
    MIDI_CONTROL_CHANGE = 0xB0,
    MIDI_PROGRAM_CHANGE = 0xC0,
    MIDI_CHANNEL_PRESSURE = 0xD0,
    MIDI_SYSEX = 0xF0,
    MIDI_QUARTER_FRAME = 0xF1,
    MIDI_SONG_POSITION = 0xF2,
    MIDI_SONG_SELECT = 0xF3,
    MIDI_END_OF_SYSEX = 0xF7,
    MIDI_FIRST_REAL_TIME = 0xF8,
};
enum eMIDIController : UBYTE { BANK_SELECT = 0, DATA_ENTRY = 6, NRPN_LSB = 98, NRPN_MSB = 99 };
inline constexpr UBYTE MIDI_CHANNEL_BITS = 0x0F;
inline constexpr UBYTE MIDI_HIGHEST_DATA = 0x7F;

/// Makes whole MIDI messages of bytes. What is cut short by a status byte, is too long or has no status is dropped.
class cMIDIReader {
public:
    static constexpr std::size_t LONGEST_MESSAGE = 1024;

    /// The message that the byte completes, always with its status byte, or nothing. Valid until the next call.
    tMIDIBytes Read(UBYTE Byte);
    /// Whether the last message came without its status byte.
    bool UsedRunningStatus() const { return mUsedRunningStatus; }
    /// What there is of a system-exclusive message that has not ended.
    tMIDIBytes OpenSysex() const { return {mMessage.data(), mMessage[0] == MIDI_SYSEX ? mCount : 0}; }

private:
    std::array<UBYTE, LONGEST_MESSAGE> mMessage = {};
    /// 0 while there is no status.
    std::size_t mCount = 0;
    bool mStatusIsNew = false;
    bool mUsedRunningStatus = false;
    UBYTE mRealTime = 0;
};
