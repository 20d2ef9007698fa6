/*
 * Takes a channel's delay and bypass as settings and writes the resulting number of samples to the
 * delay unit. A change is not written at once: Apply() starts the settle timer, and ActionTick()
 * writes when the timer says so. The driver creates the settings object and passes itself as the
 * target of that write. The flag for muting during changes is not in the table, so its messages
 * and new links are handled apart.
 */
#include "Delay.h"

namespace {

constexpr auto SETTINGS = SettingsOf({
    {cDelay::eDelay, Setting(nDelay::DELAY)},
    {cDelay::eBypass, Setting(nDelay::BYPASS)},
});

} // namespace

const sSettingsTable cDelay::TABLE = {.mSettings = SETTINGS,
                                      .mSentinelBegin = 42677,
                                      .mSentinelEnd = 18087,
                                      .mVersionTrace = "Invalid version number",
                                      .mApplyOnlyChanges = true};

cDelay::cDelay(const std::string &Name, cDelayDriver &Driver, cNonVolatileStorageManager &Storage, bool LoadDefaults)
    : cUnitSettings(Name, TABLE, Storage, 1, true), mDriver(Driver)
{
    Start(LoadDefaults);
}

cDelay::~cDelay()
{
    Unregister();
}

void cDelay::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != nDelay::MUTE_WHILE_CHANGING.mId) {
        cUnitSettings::EntrypointMessage(Message);
    } else if (Message.mLength < 1) {
        // An empty message leaves the flag as it was and is not passed on.
        TraceShortMessage(Message);
    } else {
        mMuteWhileChanging = UBYTEToBool(Message.GetDataBufferUBYTE(0));
        InformOtherObjects(Message);
    }
}

void cDelay::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == nDelay::MUTE_WHILE_CHANGING.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, mMuteWhileChanging);
    else
        cUnitSettings::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

/// A record of version 0 has the same form.
bool cDelay::ReadOldStatus(UBYTE Version, cFieldReader &Status, std::span<SLONG> Values) const
{
    // Both fields are read whatever the version; only the result tells the caller whether they
    // count.
    Values[eDelay] = ReadParameter(Status, FORM_WORD);
    Values[eBypass] = ReadParameter(Status, FORM_FLAG);
    return Version == 0;
}

void cDelay::Apply(int)
{
    if (mMuteWhileChanging)
        mSettle.Start();
    else
        mSettle.StartUnmuted();
}

/// The delay unit has no mute of its own.
void cDelay::ActionTick()
{
    // The settings are read at the moment of writing, so the latest values count. Bypass writes 0
    // samples but keeps the stored delay.
    if (mSettle.Tick() == cSettle::eApply)
        mDriver.SetDelay(Value(eBypass) ? 0 : UWORD(Value(eDelay)));
}

cDelayDriver::cDelayDriver(const std::string &Name, cFPGADelayUnitBase &DelayUnit, UWORD Channel,
                           cNonVolatileStorageManager &Storage, bool LoadDefaults)
    : mDelayUnit(DelayUnit), mChannel(Channel)
{
    CreateAudioObject<cDelay>(Name, *this, Storage, LoadDefaults);
}
