/*
 * Runs a unit object from its table of settings. A value that arrives as a parameter, in a status
 * record or from stored memory passes Accept, is written in place into the stored block and is
 * then applied to the DSP. An edit goes through Change, one setting at a time, and brings derived
 * values up to date; a record and the start store everything before they apply anything.
 * SetAndInform skips Accept, so its callers must pass a valid value.
 */
#include "UnitSettings.h"

#include "base/Trace.h"

#include <vector>

namespace {

void WriteStatusValue(cFieldWriter &Writer, eSettingForm Form, SLONG Value)
{
    if (Form == FORM_GAIN)
        Writer.FieldAs<SWORD>(Value);
    else
        WriteParameter(Writer, Form, Value);
}

// Has to take the same width for a form as WriteStatusValue writes, or the rows behind it are read
// from the wrong place.
SLONG ReadStatusValue(cFieldReader &Reader, eSettingForm Form)
{
    if (Form != FORM_GAIN)
        return ReadParameter(Reader, Form);
    SWORD Gain = 0;
    Reader.Field(Gain);
    return Gain;
}

} // namespace

// Members are initialised in the order of their declaration, which matters here: the values are
// taken from mBlock before HoldsValues ends it.
cUnitSettings::cUnitSettings(const std::string &Name, const sSettingsTable &Table, cNonVolatileStorageManager &Storage,
                             UWORD ExtraParameters, bool Scan)
    : cUnitObject(Name, UWORD(Table.mInformOrder.size() + ExtraParameters), Scan), mTable(Table),
      mBlock(Table.mSentinelBegin ? cStoredBlock(Storage, Table.mSentinelBegin, Table.mSentinelEnd)
                                  : cStoredBlock(Storage, GetName())),
      mValues(mBlock.Take<SLONG>(Table.mSettings.size())), mHeldValues(mBlock.HoldsValues())
{
}

cUnitSettings::~cUnitSettings()
{
    if (!mStarted)
        ERR_TRACE("%s was never started: its constructor must end with Start()", GetName());
}

void cUnitSettings::Start(bool Defaults)
{
    mStarted = true;
    if (!mHeldValues || Defaults)
        LoadDefaults();
    // Stored values pass Accept as well, and a refused one gives way to its default before Apply
    // can use it, for example as an index.
    for (const UBYTE Setting : mTable.mInformOrder)
        Store(Setting, Accept(Setting, Value(Setting)).value_or(DefaultOf(Setting)));
    for (const UBYTE Setting : mTable.mInformOrder)
        Apply(Setting);
    // The sentinels come last. If power fails while a new block gets its defaults, they are still
    // wrong and the next start loads the defaults again.
    mBlock.Keep();
}

void cUnitSettings::LoadDefaults()
{
    // Goes in the order of the rows, since a default may depend on a row that is already stored:
    // the compressor's attack looks at its type. Derive follows when all rows are in.
    for (int Setting = 0; Setting < int(mTable.mSettings.size()); ++Setting)
        Store(Setting, DefaultOf(Setting));
    for (const UBYTE Setting : mTable.mInformOrder)
        Derive(Setting);
}

void cUnitSettings::LoadDefaultsAndInform()
{
    LoadDefaults();
    for (const UBYTE Setting : mTable.mInformOrder) {
        Apply(Setting);
        InformSetting(Setting);
    }
}

int cUnitSettings::SettingOf(UWORD Parameter) const
{
    for (const UBYTE Setting : mTable.mInformOrder) {
        if (mTable.mSettings[Setting].mParameter == Parameter)
            return Setting;
    }
    return -1;
}

void cUnitSettings::EntrypointMessage(cZuNetMessage &Message)
{
    const int Setting = SettingOf(Message.mMethod);
    if (Setting < 0) {
        cUnitObject::EntrypointMessage(Message);
        return;
    }
    const std::optional<SLONG> Value = UnpackParameter(*this, Message, FormOf(Setting));
    if (!Value)
        return;
    const SLONG Wanted = FromParameter(Setting, *Value);
    // A refused value leaves the old one in place. A compressor ratio outside its list, for
    // example, changes nothing, but everybody is informed of the old index below.
    const SLONG Accepted = Accept(Setting, Wanted).value_or(mValues[Setting]);
    Change(Setting, Accepted);
    // Others are told what it holds: a setting may be coarser than its parameter.
    PackParameter(Message, FormOf(Setting), ToParameter(Setting, mValues[Setting]));
    InformOtherObjects(Message);
    if (Accepted != Wanted)
        InformSetting(Setting);
}

void cUnitSettings::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const int Setting = SettingOf(SourceMethod);
    if (Setting < 0) {
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        return;
    }
    PackParameter(mSendMessage, FormOf(Setting), ToParameter(Setting, mValues[Setting]));
    SendTo(ConnectionId, Handle, DestinationMethod);
}

void cUnitSettings::InformSetting(int Setting)
{
    PackParameter(mSendMessage, FormOf(Setting), ToParameter(Setting, mValues[Setting]));
    InformEverybodyOf(mTable.mSettings[std::size_t(Setting)].mParameter);
}

void cUnitSettings::Change(int Setting, SLONG Value)
{
    if (mTable.mApplyOnlyChanges && Value == mValues[Setting])
        return;
    Store(Setting, Value);
    Derive(Setting);
    Apply(Setting);
}

void cUnitSettings::SetAndInform(int Setting, SLONG Value)
{
    Change(Setting, Value);
    InformSetting(Setting);
}

void cUnitSettings::GetStatus(cFieldWriter &Status) const
{
    Status.Field(mTable.mStatusVersion);
    for (std::size_t Setting = 0; Setting < mTable.mSettings.size(); ++Setting)
        WriteStatusValue(Status, mTable.mSettings[Setting].mForm, mValues[Setting]);
}

void cUnitSettings::SetStatus(const cZuNetMessage &Status, bool)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    const UBYTE Version = UBYTE(ReadParameter(Reader, FORM_BYTE));
    // The record is read into a copy, so one that is cut or of an unknown version changes nothing.
    std::vector<SLONG> Values(mTable.mSettings.size());
    if (Version == mTable.mStatusVersion) {
        for (std::size_t Setting = 0; Setting < Values.size(); ++Setting)
            Values[Setting] = ReadStatusValue(Reader, mTable.mSettings[Setting].mForm);
    } else if (!ReadOldStatus(Version, Reader, Values)) {
        DebugErrTrace(__FILE__, __LINE__, __func__, mTable.mVersionTrace, Version);
        return;
    }
    if (!Reader.Complete()) {
        TraceShortMessage(Status);
        return;
    }
    // All are stored before any is applied: some settings act together.
    std::vector<UBYTE> Changed;
    // Derive is not called here, because the record carries the derived values too. Rows outside
    // the inform order are stored without Accept and are neither applied nor informed.
    for (const UBYTE Setting : mTable.mInformOrder) {
        Values[Setting] = Accept(Setting, Values[Setting]).value_or(DefaultOf(Setting));
        if (Values[Setting] != mValues[Setting])
            Changed.push_back(Setting);
    }
    std::copy(Values.begin(), Values.end(), mValues);
    for (const UBYTE Setting : Changed) {
        Apply(Setting);
        InformSetting(Setting);
    }
}
