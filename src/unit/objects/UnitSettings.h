#pragma once

#include "SettingForm.h"
#include "StoredBlock.h"
#include "UnitObject.h"

#include "model/protocol/Parameter.h"

#include <array>
#include <numeric>
#include <span>

/// A row in the table of a unit object's settings, made of its parameter: Setting(nGate::THRESHOLD).
struct sUnitSetting {
    /// None for values that are derived from others and only kept with them.
    UWORD mParameter;
    eSettingForm mForm;
    SLONG mDefault;
};
inline constexpr UWORD NO_PARAMETER = 0;

constexpr sUnitSetting Setting(const sFlagParameter &Parameter)
{
    return {Parameter.mId, FORM_FLAG, Parameter.mDefault};
}
constexpr sUnitSetting Setting(const sByteParameter &Parameter)
{
    return {Parameter.mId, FORM_BYTE, Parameter.mDefault};
}
constexpr sUnitSetting Setting(const sWordParameter &Parameter)
{
    return {Parameter.mId, FORM_WORD, Parameter.mDefault};
}
constexpr sUnitSetting Setting(const sGainParameter &Parameter)
{
    return {Parameter.mId, FORM_GAIN, GainOf(Parameter.mDefault)};
}
constexpr sUnitSetting Setting(const sLongParameter &Parameter)
{
    return {Parameter.mId, FORM_LONG, Parameter.mDefault};
}
/// The row of a value that is no parameter: it is derived from others, and stored and recalled with them.
inline constexpr sUnitSetting DERIVED_SETTING = Setting(sLongParameter{NO_PARAMETER});

/// The rows of a table, each with the index by which its object asks for the setting: SettingsOf({{eType,
/// Setting(nGate::TYPE)}, ...}). One that is out of place does not compile.
struct sSettingRow {
    int mIndex;
    sUnitSetting mSetting;
};
template <std::size_t tCount>
consteval std::array<sUnitSetting, tCount> SettingsOf(const sSettingRow (&Rows)[tCount])
{
    std::array<sUnitSetting, tCount> Settings{};
    for (std::size_t i = 0; i < tCount; ++i) {
        if (std::size_t(Rows[i].mIndex) != i)
            throw "a row is out of place";
        Settings[i] = Rows[i].mSetting;
    }
    return Settings;
}

/// The inform order of a table whose settings are informed as they stand.
inline constexpr auto AS_THEY_STAND = [] {
    std::array<UBYTE, 0xFF> Order{};
    std::iota(Order.begin(), Order.end(), UBYTE(0));
    return Order;
}();

/// What makes one kind of unit object, but for its effects.
struct sSettingsTable {
    /// The settings, in the order of the status record.
    std::span<const sUnitSetting> mSettings;
    /// Indexes of the settings in the order in which they are informed and applied together.
    std::span<const UBYTE> mInformOrder = std::span(AS_THEY_STAND).first(mSettings.size());
    /// Only for the tables of the first version, which are found by their order. New ones leave them 0: the settings
    /// are kept under the object's name. Neither gains or loses a row later; what is new goes into a table of its own.
    UWORD mSentinelBegin = 0;
    UWORD mSentinelEnd = 0;
    UBYTE mStatusVersion = 1;
    /// Printf format for a record of another version.
    const char *mVersionTrace = "Mismatched version numbers: %d";
    /// Edits that change nothing are passed on, but not applied.
    bool mApplyOnlyChanges = false;
};

/// A unit object that is a table of settings. From the table come its parameters, their answers to new subscribers,
/// the status record, the defaults and the stored values. A derived class says what a setting does to the DSP, and ends
/// its constructor with Start().
class cUnitSettings : public cUnitObject {
public:
    /// ExtraParameters: those behind the table's, which the derived class handles itself.
    cUnitSettings(const std::string &Name, const sSettingsTable &Table, cNonVolatileStorageManager &Storage,
                  UWORD ExtraParameters = 0, bool Scan = false);
    /// Traces an error when Start() was forgotten, which fails every test that builds the object.
    ~cUnitSettings() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

    SLONG Value(int Setting) const { return mValues[Setting]; }
    /// Stores, applies and informs everybody; for the unit's own code.
    void SetAndInform(int Setting, SLONG Value);
    void LoadDefaultsAndInform() override;

protected:
    /// Applies the stored values, or loads the defaults when there are none or they are asked for.
    void Start(bool LoadDefaults = false);

    /// Writes to the DSP what depends on the setting.
    virtual void Apply(int Setting) = 0;
    /// An edit, not a recall, has changed the setting: brings the values up to date that are derived from it.
    virtual void Derive(int /*Setting*/) { }
    /// The value that the setting takes instead of one that was sent. None refuses it: an edit then changes nothing,
    /// and a record brings the default.
    virtual std::optional<SLONG> Accept(int /*Setting*/, SLONG Value) const { return Value; }
    virtual SLONG DefaultOf(int Setting) const
    {
        return FromParameter(Setting, mTable.mSettings[std::size_t(Setting)].mDefault);
    }
    /// For a setting that stored memory and the status record hold in another scale than its parameter tells it.
    virtual SLONG FromParameter(int /*Setting*/, SLONG Value) const { return Value; }
    virtual SLONG ToParameter(int /*Setting*/, SLONG Value) const { return Value; }
    /// Reads the values of an older record, which has another form; false for a version that is not known.
    virtual bool ReadOldStatus(UBYTE /*Version*/, cFieldReader & /*Status*/, std::span<SLONG> /*Values*/) const
    {
        return false;
    }

    void Store(int Setting, SLONG Value) { mValues[Setting] = Value; }
    void InformSetting(int Setting);
    /// The setting whose parameter it is; -1 for none.
    int SettingOf(UWORD Parameter) const;

    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    void LoadDefaults();
    void Change(int Setting, SLONG Value);
    eSettingForm FormOf(int Setting) const { return mTable.mSettings[std::size_t(Setting)].mForm; }

    const sSettingsTable &mTable;
    cStoredBlock mBlock;
    SLONG *const mValues;
    const bool mHeldValues;
    bool mStarted = false;
};
