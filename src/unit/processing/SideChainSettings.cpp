/*
 * Maps parameter numbers to the values and records of the settings, and moves them into and out of
 * messages.
 */
#include "SideChainSettings.h"

namespace {

template <class tRecord>
void PackForm(cZuNetMessage &Message, const tRecord &Record)
{
    // The length comes first, since WriteFields takes the buffer and its size from the message.
    Message.SetLength(UWORD(FieldsSize(Record, SIDE_CHAIN_RECORD)));
    WriteFields(Record, Message.mData.get(), Message.mLength, 0, SIDE_CHAIN_RECORD);
}

} // namespace

SLONG *sSideChainSettings::Find(UWORD Parameter)
{
    if (Parameter < mFilter.size())
        return &mFilter[Parameter];
    if (Parameter < eBandSettings || Parameter >= NUMBER_OF_PARAMETERS)
        return nullptr;
    // Each row holds one setting for all bands: with two bands, offset 5 is setting 5 / 2 = 2.
    return &mBands[BandOf(Parameter)].mSettings[std::size_t(Parameter - eBandSettings) / NUMBER_OF_BANDS];
}

eSettingForm sSideChainSettings::FormOf(UWORD Parameter)
{
    // Meant for parameters that Find knows; a record would get FORM_FLAG.
    if (Parameter < eBandSettings)
        return Parameter == eBandPassFrequency ? FORM_WORD : FORM_FLAG;
    return BAND_SETTING_FORMS[(Parameter - eBandSettings) / NUMBER_OF_BANDS];
}

bool sSideChainSettings::TakeRecord(const cNetObject &Object, UWORD Parameter, const cZuNetMessage &Message)
{
    // Expects a record's parameter: callers deal with single values first.
    return Parameter == eSettings ? UnpackRecord(Object, Message, *this, SIDE_CHAIN_RECORD)
                                  : UnpackRecord(Object, Message, mBands[BandOf(Parameter)], SIDE_CHAIN_RECORD);
}

void sSideChainSettings::Pack(UWORD Parameter, cZuNetMessage &Message)
{
    if (const SLONG *Value = Find(Parameter))
        PackParameter(Message, FormOf(Parameter), *Value);
    else if (Parameter == eSettings)
        PackForm(Message, *this);
    else
        PackForm(Message, mBands[BandOf(Parameter)]);
}
