/*
 * Converts setting values between SLONG and their form in messages and records. WriteParameter and
 * ReadParameter are the two directions and have to agree on the type of each form; PackParameter
 * and UnpackParameter apply them to a whole message.
 */
#include "SettingForm.h"

#include "base/Trace.h"

namespace {

// Widens from the unsigned wire type, so a byte of 0xFF reads as 255 and not as -1.
template <class tWire>
SLONG ReadAs(cFieldReader &Reader)
{
    tWire Value = 0;
    Reader.Field(Value);
    return SLONG(Value);
}

} // namespace

void WriteParameter(cFieldWriter &Writer, eSettingForm Form, SLONG Value)
{
    switch (Form) {
    case FORM_FLAG:
        Writer.FieldAs<bool>(Value != 0);
        break;
    case FORM_BYTE:
        Writer.FieldAs<UBYTE>(Value);
        break;
    case FORM_WORD:
        Writer.FieldAs<UWORD>(Value);
        break;
    case FORM_GAIN:
        Writer.Field(GainToUWORD(GAIN(Value)));
        break;
    case FORM_LONG:
        Writer.FieldAs<ULONG>(Value);
        break;
    }
}

SLONG ReadParameter(cFieldReader &Reader, eSettingForm Form)
{
    switch (Form) {
    case FORM_FLAG:
        return ReadAs<bool>(Reader);
    case FORM_BYTE:
        return ReadAs<UBYTE>(Reader);
    case FORM_WORD:
        return ReadAs<UWORD>(Reader);
    case FORM_GAIN:
        return UWORDToGain(UWORD(ReadAs<UWORD>(Reader)));
    case FORM_LONG:
        // The cast back to SLONG restores negative values that were written as ULONG.
        return ReadAs<ULONG>(Reader);
    }
    return 0;
}

void PackParameter(cZuNetMessage &Message, eSettingForm Form, SLONG Value)
{
    // Counting first leaves the sizes of the forms to WriteParameter alone. The length must be set
    // before the second writer takes the buffer.
    cFieldWriter Counter;
    WriteParameter(Counter, Form, Value);
    Message.SetLength(UWORD(Counter.Offset()));
    cFieldWriter Writer(Message.mData.get(), Message.mLength);
    WriteParameter(Writer, Form, Value);
}

std::optional<SLONG> UnpackParameter(const cNetObject &Object, const cZuNetMessage &Message, eSettingForm Form)
{
    cFieldReader Reader(Message.mData.get(), Message.mLength);
    const SLONG Value = ReadParameter(Reader, Form);
    // Only now is it known whether the message held the whole value, so nothing read before this
    // may be used.
    if (Reader.Complete())
        return Value;
    TraceTooShort(Object, Message);
    return std::nullopt;
}

void TraceTooShort(const cNetObject &Object, const cZuNetMessage &Message)
{
    ERR_TRACE("Message too short: %s, Method: 0x%X, Length: %d", Object.GetName(), Message.mMethod, Message.mLength);
}
