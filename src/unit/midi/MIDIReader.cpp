/*
 * Assembles MIDI messages from single bytes. A status byte starts a message in mMessage, and data
 * bytes follow until the length for that status, or the end of a system-exclusive message, is
 * reached. mCount carries the state between calls: at 0, data bytes are ignored.
 */
#include "MIDIReader.h"

#include <utility>

namespace {

/// With the status byte.
std::size_t LengthOf(UBYTE Status)
{
    switch (Status < MIDI_SYSEX ? Status & ~MIDI_CHANNEL_BITS : Status) {
    case MIDI_PROGRAM_CHANGE:
    case MIDI_CHANNEL_PRESSURE:
    case MIDI_QUARTER_FRAME:
    case MIDI_SONG_SELECT:
        return 2;
    case MIDI_SONG_POSITION:
        return 3;
    default:
        return Status < MIDI_SYSEX ? 3 : 1;
    }
}

} // namespace

tMIDIBytes cMIDIReader::Read(UBYTE Byte)
{
    mUsedRunningStatus = false;
    if (Byte >= MIDI_FIRST_REAL_TIME) {
        // Kept apart from mMessage, so that a message in progress goes on undisturbed.
        mRealTime = Byte;
        return {&mRealTime, 1};
    }
    if (Byte >= MIDI_FIRST_STATUS && Byte != MIDI_END_OF_SYSEX) {
        mCount = 0;
        mStatusIsNew = true;
    } else if (mCount == 0 || (Byte == MIDI_END_OF_SYSEX && OpenSysex().empty())) {
        return {};
    } else if (mCount == LONGEST_MESSAGE) {
        // The rest of an overlong message is ignored too, until a new status byte comes.
        mCount = 0;
        return {};
    }

    mMessage[mCount++] = Byte;
    const UBYTE Status = mMessage[0];
    if (Status == MIDI_SYSEX ? Byte != MIDI_END_OF_SYSEX : mCount < LengthOf(Status))
        return {};
    mUsedRunningStatus = !std::exchange(mStatusIsNew, false);
    // Only channel messages leave a running status.
    return {mMessage.data(), std::exchange(mCount, Status < MIDI_SYSEX ? 1 : 0)};
}
