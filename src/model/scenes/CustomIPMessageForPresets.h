#pragma once

#include "base/Fields.h"

#include <algorithm>

class cZuNetMessage;
struct sCustomIPMessage;

/// Bytes that a scene sends to a host in the network: as those of a button, but more of them.
struct sCustomIPMessageForPresets {
    static constexpr UWORD MAX_LENGTH = 1000;
    /// Version 1 has short messages, with one byte for their length.
    static constexpr UBYTE VERSION = 2;

    sCustomIPMessageForPresets() = default;
    /// From the message of a button.
    sCustomIPMessageForPresets(const sCustomIPMessage &Message);

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields, UBYTE Version = VERSION)
    {
        Fields.Field(Record.mSendType);
        Fields.Text(Record.mAddress, ADDRESS_FIELD_SIZE);
        Fields.Field(Record.mPort);
        if (Version == VERSION)
            Fields.Field(Record.mLength);
        else
            Fields.template FieldAs<UBYTE>(Record.mLength);
        Fields.Bytes(Record.mPayload, std::min(Record.mLength, MAX_LENGTH));
    }

    /// False, with a trace and nothing changed, when the message holds no such record at the offset.
    bool FromMessage(const cZuNetMessage &Message, int Offset, UBYTE Version);

    /// 0 TCP, 1 UDP.
    UBYTE mSendType = 0;
    /// Dotted IPv4.
    std::string mAddress;
    UWORD mPort = 0;
    UWORD mLength = 0;
    UBYTE mPayload[MAX_LENGTH] = {};

private:
    static constexpr std::size_t ADDRESS_FIELD_SIZE = 16;
};
