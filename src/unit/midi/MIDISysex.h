#pragma once

#include "MIDIReader.h"

#include "unit/mixer/MIDIReports.h"

#include <optional>
#include <string>
#include <vector>

/// One of the unit's own system-exclusive messages: maker, version, channel, command, and the command's data.
class cMIDISysex {
public:
    enum eCommand : UBYTE {
        GET_VALUE = 1,
        SEND_LEVEL = 2,
        SEND_MUTE = 3,
        STEP_SEND_LEVEL = 4,
        PLAY_TRACK = 6,
        PRESS_SOFT_CONTROL = 7,
        SOURCE = 8,
        GET_NAME = 9,
        NAME = 10,
        GET_COLOUR = 11,
        COLOUR = 12,
    };

    /// A message to send; data bytes that are too high become the highest.
    cMIDISysex(eStripKind Kind, eCommand Command, std::initializer_list<int> Data = {});
    void Add(int Byte);
    /// Characters that are no data bytes become question marks.
    void AddText(const std::string &Text);
    std::vector<UBYTE> Bytes() const;

    /// A message that has come; none for one of another maker, that is cut, or that is about no kind of strip.
    static std::optional<cMIDISysex> Read(tMIDIBytes Bytes);
    eStripKind Kind() const { return mKind; }
    UBYTE Command() const { return mCommand; }
    /// Takes bytes off the front of the data; false, with nothing taken, when there are too few.
    bool Take(auto &...Bytes)
    {
        if (mData.size() - mTaken < sizeof...(Bytes))
            return false;
        ((Bytes = mData[mTaken++]), ...);
        return true;
    }
    /// Takes a crosspoint: its mute, or else its level.
    std::optional<sMIDITarget> TakeSend(bool Mute);

private:
    eStripKind mKind;
    UBYTE mCommand;
    std::vector<UBYTE> mData;
    std::size_t mTaken = 0;
};

/// Crosspoints name the zone that they go into as a channel, too.
inline constexpr auto ZONE_CHANNEL_BYTE = UBYTE(eStripKind::eZone);
