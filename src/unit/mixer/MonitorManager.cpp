/*
 * Chooses which point of a channel the listen bus carries, and sets its level. A new source comes
 * in through EntrypointMessage or is dropped by ClearAllMonitorSource; both go through SwitchTo,
 * which stores it, raises mSwitching and so turns the bus down. When mSettle lets a later
 * ActionTick apply it, the driver points the DSP at what mSource then holds. The level is written
 * by WriteLevel alone, so a change of level or mute during the switch cannot open the bus.
 */
#include "MonitorManager.h"

#include "unit/dsp/CoeffLookup.h"

#include <algorithm>
#include <bit>

using namespace nMonitor;

namespace {

constexpr auto SETTINGS = SettingsOf({
    {cMonitorManager::eLevel, Setting(LEVEL)},
    {cMonitorManager::eMute, Setting(MUTE)},
});
constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = 0x124A,
                                  .mSentinelEnd = 0x28A8,
                                  .mVersionTrace = "Mismatched version numbers"};

constexpr UBYTE LEVEL_BANK = 0;
constexpr UBYTE LEVEL_OFFSET = 12;

/// Where a point lies in its channel's processing, and which listen units reach it.
struct sTap {
    eMonitorSourcePoint mPoint;
    // Goes unchanged to the listen point of both units.
    ULONG mValue;
    cChannelMapper::eMonitorSource mListens = cChannelMapper::INPUT_LISTENS;
};

// MONITOR_AMM and MONITOR_FADER share the value 80, so choosing either listens at the same place.
constexpr sTap INPUT_TAPS[] = {
    {MONITOR_PREAMP, 32},
    {MONITOR_TRIM, 96},
    {MONITOR_GATE, 352},
    {MONITOR_GATE_SC_FILTER, 240},
    {MONITOR_INSERT_RETURN_A, 368},
    {MONITOR_PEQ, 912},
    {MONITOR_COMP, 1376},
    {MONITOR_COMP_SC_FILTER, 1056},
    {MONITOR_INSERT_RETURN_B, 1392},
    {MONITOR_DELAY, 0},
    {MONITOR_AMM, 80},
    {MONITOR_FADER, 80},
};

constexpr sTap ZONE_TAPS[] = {
    {MONITOR_INSERT_RETURN_A, 0x40, cChannelMapper::FIRST_MIX_LISTENS},
    {MONITOR_PEQ, 0x260, cChannelMapper::FIRST_MIX_LISTENS},
    {MONITOR_GEQ_PEQ, 0x850, cChannelMapper::FIRST_MIX_LISTENS},
    {MONITOR_COMP, 0x980, cChannelMapper::SECOND_MIX_LISTENS},
    {MONITOR_COMP_SC_FILTER, 0x8F0, cChannelMapper::SECOND_MIX_LISTENS},
    {MONITOR_DELAY, 0, cChannelMapper::SECOND_MIX_LISTENS},
    {MONITOR_FADER, 0x9A0, cChannelMapper::SECOND_MIX_LISTENS},
    {MONITOR_LIMITER, 0x9E0, cChannelMapper::SECOND_MIX_LISTENS},
};

template <class tProcessor>
void Listen(tProcessor &Processor, std::span<const sTap> Taps, const sSource &Source, cChannelMapper &ChannelMapper)
{
    const auto Tap = std::ranges::find(Taps, Source.mPoint, &sTap::mPoint);
    if (Tap == Taps.end()) {
        ERR_TRACE("Invalid Monitor Select Type");
        return;
    }
    ChannelMapper.SetMonitorSource(Tap->mListens);
    const UBYTE Channels[] = {Source.mFirstChannel, Source.mSecondChannel};
    // Rotating the eight bits by 5 moves the channel's low three bits to the top and its upper
    // five to the bottom: channel 9 (0x09) becomes 0x21, and the shift makes it 0x210.
    for (const UBYTE Unit : {0, 1})
        Processor.WriteConstantsMemoryAsULONG(Processor.GetListenUnitPtr(Unit), ULONG(std::rotl(Channels[Unit], 5))
                                                                                    << 4);
    for (const UBYTE Unit : {0, 1})
        Processor.WriteConstantsMemoryAsULONG(Processor.GetListenPointPtr(Unit), Tap->mValue);
}

} // namespace

cMonitorManager::cMonitorManager(const std::string &Name, cMonitorManagerDriver &Driver,
                                 cNonVolatileStorageManager &Storage)
    : cUnitSettings(Name, TABLE, Storage, 1, true), mDriver(Driver)
{
    mDriver.NewMonitorSettings(mSource);
    Start();
}

cMonitorManager::~cMonitorManager()
{
    Unregister();
}

void cMonitorManager::EntrypointMessage(cZuNetMessage &Message)
{
    // What is neither the source nor a setting skips cUnitSettings and goes straight to
    // cNetObject.
    if (Message.mMethod == SOURCE.mId)
        NewMonitorSourceMessage(Message);
    else if (SettingOf(Message.mMethod) >= 0)
        cUnitSettings::EntrypointMessage(Message);
    else
        cNetObject::EntrypointMessage(Message);
}

void cMonitorManager::NewMonitorSourceMessage(const cZuNetMessage &Message)
{
    sSource Source;
    if (!UnpackRecord(*this, Message, Source))
        return;
    // A source that is not on is replaced by the default one, so different ways of saying off
    // compare equal. The listener changes only with the source: a peer that repeats the present
    // one does not take over from the peer that chose it.
    if (SwitchTo(Source.IsOn() ? Source : sSource()))
        mListener = Message.mConnectionId;
    InformOtherObjects(Message);
}

void cMonitorManager::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cUnitSettings::ConnectionTerminated(ConnectionId, LostComms);
    if (ConnectionId == mListener)
        ClearAllMonitorSource();
}

void cMonitorManager::ClearAllMonitorSource()
{
    if (SwitchTo({}))
        InformEverybody(SOURCE.mId, mSource);
}

bool cMonitorManager::SwitchTo(const sSource &Source)
{
    // std::exchange hands back the former source for the comparison, and an equal one leaves the
    // bus playing without a gap.
    if (std::exchange(mSource, Source) == Source)
        return false;
    mSwitching = true;
    mSettle.Start();
    WriteLevel();
    return true;
}

void cMonitorManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == SOURCE.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, mSource);
    else
        cUnitSettings::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cMonitorManager::ActionTick()
{
    if (mSettle.Tick() != cSettle::eApply)
        return;
    // The order keeps the change unheard: the pointers move while the level is still off, and only
    // then does the flag fall and WriteLevel restore the level.
    mDriver.NewMonitorSettings(mSource);
    mSwitching = false;
    WriteLevel();
}

void cMonitorManager::WriteLevel()
{
    mDriver.SetMonitorLevel(GAIN(Value(eLevel)), Value(eMute) || mSwitching);
}

cMonitorManagerDriver::cMonitorManagerDriver(cNonVolatileStorageManager &Storage, cFPGAInputProc &InputProc,
                                             cFPGAMixProc &MixProc, cFPGAMonitorProc &MonitorProc,
                                             cChannelMapper &ChannelMapper)
    : mInputProc(InputProc), mMixProc(MixProc), mMonitorProc(MonitorProc), mChannelMapper(ChannelMapper)
{
    // Made in the body, once the references are bound, because the manager's constructor calls
    // NewMonitorSettings at once.
    CreateAudioObject<cMonitorManager>(OBJECT.mName, *this, Storage);
}

void cMonitorManagerDriver::NewMonitorSettings(const sSource &Source)
{
    // Silence needs only the mapper; the listen units keep their old pointers.
    if (!Source.IsOn())
        mChannelMapper.SetMonitorSource(cChannelMapper::SILENCE);
    else if (Source.mChannelType == INPUT_CHANNEL)
        Listen(mInputProc, INPUT_TAPS, Source, mChannelMapper);
    else if (Source.mChannelType == ZONE_CHANNEL)
        Listen(mMixProc, ZONE_TAPS, Source, mChannelMapper);
    else
        ERR_TRACE("Unknown Channel Type");
}

void cMonitorManagerDriver::SetMonitorLevel(GAIN Level, bool Mute)
{
    // Mute has no coefficient of its own: it writes GAIN_OFF in place of the level, and the next
    // unmuted call must bring the level again.
    mMonitorProc.SetMonitorPFLUtilityCoef(LEVEL_BANK, LEVEL_OFFSET,
                                          COEFF_LOOKUP.GetCoeffS1d23(Mute ? GAIN_OFF : Level));
}
