/*
 * Packs, reads and compares settings through the field list that their function selects. Messages
 * get room for the function's longest data, while offsets move by the bytes really used.
 */
#include "SoftControlSetting.h"

#include "zunet/objects/ZuNetMessage.h"

#include <cstring>

void cSoftControlSetting::SetLengthAndPackMessage(cZuNetMessage &Message) const
{
    Message.SetLength(UWORD(GetMessageLength()));
    if (Message.mLength == 0)
        return;
    // Packing a short string leaves the rest of the message unwritten.
    std::memset(Message.mData.get(), 0, Message.mLength);
    int Offset = 0;
    PackMessage(Message, Offset);
}

int cSoftControlSetting::GetMessageLength() const
{
    if (mFunction > eSceneSelect) {
        ERR_TRACE("Unknown soft control number");
        return 0;
    }
    // Counted data are measured at their full capacity. A custom IP message takes 1 + 1 + 1 + 16 +
    // 2 + 1 + 50 = 72 bytes, which is MAX_MESSAGE_LENGTH.
    cSoftControlSetting Longest = *this;
    VisitData(Longest, [](auto &Data) {
        if constexpr (requires { Data.mLength; })
            Data.mLength = 0xFF;
    });
    return int(FieldsSize(Longest));
}

void cSoftControlSetting::PackMessage(cZuNetMessage &Message, int &Offset) const
{
    if (mFunction > eSceneSelect)
        ERR_TRACE("Unknown soft control function");
    Offset = int(WriteFields(*this, Message.mData.get(), Message.mLength, std::size_t(Offset)));
}

bool cSoftControlSetting::FromMessage(const cZuNetMessage &Message, int &Offset)
{
    if (!UnpackRecord(Message, *this, Offset))
        return false;
    if (mFunction > eSceneSelect)
        ERR_TRACE("Unknown soft control number");
    Offset += int(FieldsSize(*this));
    return true;
}

bool cSoftControlSetting::operator==(const cSoftControlSetting &Other) const
{
    if (mFunction > eSceneSelect)
        return false;
    // Comparing packed bytes leaves out the parts of the union that the function does not use.
    UBYTE Own[MAX_MESSAGE_LENGTH];
    UBYTE Others[MAX_MESSAGE_LENGTH];
    const std::size_t Length = WriteFields(*this, Own, sizeof(Own));
    return WriteFields(Other, Others, sizeof(Others)) == Length && std::memcmp(Own, Others, Length) == 0;
}

bool cSoftControlSetting::ValidForLED() const
{
    // The range takes in 0 to 10, eUnused among them.
    return mFunction == ePaging || mFunction == eStaticLED ||
           (mFunction <= eZoneCrosspointMute && mFunction != eCustomMIDIString);
}

bool cSoftControlSetting::MatchesLED(const cSoftControlSetting &LED) const
{
    return ValidForLED() ? *this == LED : LED.mFunction == eUnused;
}
