#pragma once

#include "zunet/objects/NetObject.h"

#include <optional>

/// How a setting travels: as the value of its parameter, and in the status record.
enum eSettingForm : UBYTE {
    FORM_FLAG, ///< 0 or 1
    FORM_BYTE,
    FORM_WORD,
    FORM_GAIN, ///< 1/256 dB; as parameter offset binary with 0 for off
    FORM_LONG,
};

/// The value of a parameter as it travels.
void WriteParameter(cFieldWriter &Writer, eSettingForm Form, SLONG Value);
SLONG ReadParameter(cFieldReader &Reader, eSettingForm Form);

void TraceTooShort(const cNetObject &Object, const cZuNetMessage &Message);

/// Makes the value the message's data.
void PackParameter(cZuNetMessage &Message, eSettingForm Form, SLONG Value);
/// The value that came to an object; none, with a trace, when the message is too short for it.
std::optional<SLONG> UnpackParameter(const cNetObject &Object, const cZuNetMessage &Message, eSettingForm Form);
/// The same for a record: false leaves it as it was.
template <class tRecord, class... tForm>
bool UnpackRecord(const cNetObject &Object, const cZuNetMessage &Message, tRecord &Record, const tForm &...Form)
{
    if (ReadFields(Record, Message.mData.get(), Message.mLength, 0, Form...))
        return true;
    TraceTooShort(Object, Message);
    return false;
}
