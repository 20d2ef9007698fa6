/*
 * Holds the settings and the link status of a MADI card and turns both between net object
 * parameters and packed bits. A changed setting passes Accept, then raises a flag; once TakeChange
 * has reported it, Control gives the settings packed into bytes for the card. In the other
 * direction SendOutNewStatus takes a link's status word and announces the fields that differ from
 * the word kept in mStatus. UpdateNewObject answers a newcomer from that same kept word, and
 * leaves whatever is not a status field to the base class.
 */
#include "PortBPlusMADINetObject.h"

using namespace nMADI;

namespace {

// A setting's place in this table is the index that Accept receives, so entries must stay one to a
// setting and cover both links.
constexpr sUnitSetting SETTINGS[] = {
    Setting(RX_MODE),
    Setting(SYNC_SOURCE),
    Setting(WORD_CLOCK_OUT),
    Setting(REDUNDANT),
    Setting(IGNORE_SYMBOL_ERRORS[0]),
    Setting(IGNORE_PARITY[0]),
    Setting(IGNORE_VALID[0]),
    Setting(IGNORE_ACTIVE[0]),
    Setting(IGNORE_SYMBOL_ERRORS[1]),
    Setting(IGNORE_PARITY[1]),
    Setting(IGNORE_VALID[1]),
    Setting(IGNORE_ACTIVE[1]),
};

const sSettingsTable TABLE = {.mSettings = SETTINGS,
                              .mSentinelBegin = 0x112F,
                              .mSentinelEnd = 0x01F3,
                              .mVersionTrace = "Mismatched version numbers"};

/// A value in a link's status word.
struct sStatusField {
    constexpr sStatusField(const auto &Parameter, int Shift, int Mask = 1)
        : mParameter{{Parameter.mFirst.mId}, LINKS}, mShift(Shift), mMask(Mask)
    {
    }
    // The shift binds tighter than the mask. With a status of 0x0940 the channel count is 0x40, or
    // 64, and bits 8 and 11 give 1 for HAS_SIGNAL and STREAM_OK. A mask of 0 makes the field 0
    // whatever the word holds.
    UBYTE Of(UWORD Status) const { return UBYTE(Status >> mShift & mMask); }

    sIndexed<sByteParameter> mParameter;
    int mShift;
    int mMask;
};

/// The card has no bits for the last two.
constexpr sStatusField STATUS_FIELDS[] = {
    {CHANNEL_COUNT, 0, 0x7F}, {SYMBOL_ERROR, 7},       {HAS_SIGNAL, 8},        {HAS_CLOCK, 9},
    {STREAM_LOCK, 10},        {STREAM_OK, 11},         {PARITY_ERROR, 12},     {PARITY_INVERTED, 13},
    {PARITY_STUCK_LOW, 14},   {PARITY_STUCK_HIGH, 15}, {VALID_INVERTED, 0, 0}, {ACTIVE_INVERTED, 0, 0},
};

constexpr UBYTE DOUBLE_RATE = 0xF0;

} // namespace

// The base class gets the number of parameters that remain once the settings in the table are
// taken off.
cPortBPlusMADINetObject::cPortBPlusMADINetObject(cNonVolatileStorageManager &Storage)
    : cUnitSettings(OBJECT.mName, TABLE, Storage, UWORD(OBJECT.mParameters - std::size(SETTINGS)))
{
    Start();
}

std::optional<SLONG> cPortBPlusMADINetObject::Accept(int Setting, SLONG Value) const
{
    const UWORD Parameter = SETTINGS[Setting].mParameter;
    // The cast to unsigned turns a negative value into a huge one, so a single comparison refuses
    // both ends of the range.
    if (Parameter == RX_MODE.mId && ULONG(Value) > RX_96K_SMUX)
        ERR_TRACE("Unknown MADIRxMode = %d", Value);
    else if (Parameter == SYNC_SOURCE.mId && ULONG(Value) > SYNC_WORD_CLOCK)
        ERR_TRACE("Invalid Sync Source = %d", Value);
    else
        return Value;
    return {};
}

cPortBPlusMADINetObject::sControl cPortBPlusMADINetObject::Control() const
{
    const auto Of = [this](const auto &Parameter) { return Value(SettingOf(Parameter.mId)); };
    const auto OfLink = [&](int Link) {
        // With receive mode 2 and only the parity errors of this link ignored, the byte is 2 << 4
        // | 1 = 0x21. The mode is common to both links and stands in both bytes.
        return UBYTE(Of(RX_MODE) << 4 | Of(IGNORE_SYMBOL_ERRORS[Link]) << 3 | Of(IGNORE_ACTIVE[Link]) << 2 |
                     Of(IGNORE_VALID[Link]) << 1 | Of(IGNORE_PARITY[Link]));
    };
    return {.mLinks = {OfLink(0), OfLink(1)},
            .mMode = Of(RX_MODE) == RX_48K ? UBYTE(0) : DOUBLE_RATE,
            .mGlobal = UBYTE(Of(WORD_CLOCK_OUT) << 5 | Of(REDUNDANT) << 2 | Of(SYNC_SOURCE))};
}

void cPortBPlusMADINetObject::SendOutNewStatus(int Link, UWORD Status)
{
    // The new word is stored before anybody is told, so a newcomer is answered with the same
    // values. The stored word starts at zero, so a first status of zero announces nothing.
    const UWORD Before = std::exchange(mStatus[Link], Status);
    for (const sStatusField &Field : STATUS_FIELDS) {
        if (Field.Of(Status) != Field.Of(Before))
            InformEverybody(Field.mParameter[Link].mId, Field.Of(Status));
    }
}

void cPortBPlusMADINetObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                              UWORD SourceMethod)
{
    for (const sStatusField &Field : STATUS_FIELDS) {
        if (const auto Link = Field.mParameter.IndexOf(SourceMethod)) {
            SendValues(ConnectionId, Handle, DestinationMethod, Field.Of(mStatus[*Link]));
            return;
        }
    }
    cUnitSettings::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
