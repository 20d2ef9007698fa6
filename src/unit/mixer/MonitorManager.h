#pragma once

#include "ChannelMapper.h"

#include "model/protocol/Monitor.h"
#include "unit/dsp/FPGAMixProc.h"
#include "unit/objects/Settle.h"
#include "unit/objects/UnitDriver.h"
#include "unit/objects/UnitSettings.h"

class cMonitorManagerDriver;

/// "Monitor Manager": which point of which channel the listen bus carries, and how loud. The bus is silent while its
/// source is switched. Scenes and backups do not hold it.
class cMonitorManager : public cUnitSettings {
public:
    enum eSetting { eLevel, eMute };

    cMonitorManager(const std::string &Name, cMonitorManagerDriver &Driver, cNonVolatileStorageManager &Storage);
    ~cMonitorManager() override;

    /// Stops listening, and tells everybody.
    void ClearAllMonitorSource();

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    void Apply(int) override { WriteLevel(); }

private:
    void NewMonitorSourceMessage(const cZuNetMessage &Message);
    /// False when it is the present one.
    bool SwitchTo(const nMonitor::sSource &Source);
    void WriteLevel();

    cMonitorManagerDriver &mDriver;
    nMonitor::sSource mSource;
    /// Who has chosen the source. Without that peer nobody may know that the bus still plays a microphone.
    UWORD mListener = INVALID_CONNECTION;
    cSettle mSettle{*this};
    bool mSwitching = false;
};

/// Points the DSP's two listen units at a source, and routes the monitor bus from them.
class cMonitorManagerDriver : public cUnitDriver<cMonitorManager> {
public:
    cMonitorManagerDriver(cNonVolatileStorageManager &Storage, cFPGAInputProc &InputProc, cFPGAMixProc &MixProc,
                          cFPGAMonitorProc &MonitorProc, cChannelMapper &ChannelMapper);

    /// A point that the channel does not have leaves a trace, and the listen units as they are.
    void NewMonitorSettings(const nMonitor::sSource &Source);
    void SetMonitorLevel(GAIN Level, bool Mute);

private:
    cFPGAInputProc &mInputProc;
    cFPGAMixProc &mMixProc;
    cFPGAMonitorProc &mMonitorProc;
    cChannelMapper &mChannelMapper;
};
