#pragma once

#include "AudioPlayer.h"
#include "CommandRunner.h"
#include "DeviceImages.h"
#include "EthernetSwitchSetup.h"
#include "FDSPDriver.h"
#include "HWGPIODriver.h"
#include "LinuxGPIO.h"
#include "SPIMaster.h"
#include "SystemClock.h"

#include <memory>

/// All that a unit touches outside its own memory and files. The defaults are the desktop's, which do nothing; a test
/// replaces the one that it watches: `{.mSPIMaster = Bus}`.
struct sUnitHardware {
    std::shared_ptr<cFDSPDriver> mFDSPDriver = std::make_shared<cFDSPDriver>();
    std::shared_ptr<cSPIMasterBase> mSPIMaster = std::make_shared<cSPIMaster>();
    std::shared_ptr<cHWGPIODriverBase> mGPIODriver = std::make_shared<cHWGPIODriver>();
    std::shared_ptr<cEthernetSwitchSetup> mEthernetSwitch = std::make_shared<cEthernetSwitchSetup>();
    std::shared_ptr<cAudioPlayer> mAudioPlayer = std::make_shared<cAudioPlayer>();
    std::shared_ptr<cCommandRunner> mCommandRunner = std::make_shared<cCommandRunner>();
    std::shared_ptr<cSystemClock> mClock = std::make_shared<cSystemClock>();
    cLinuxGPIO mLinuxGPIO = {};
    tDeviceImages mImages = {};
    /// A unit in a rack serves its site: from the start it calls its wall controllers, its presets recall those of
    /// other units and send IP messages, and it keeps its network settings and the security of MIDI. One that is not,
    /// the program's offline unit, leaves the site alone.
    bool mIsInRack = false;
    /// Whether the unit may talk to mail servers.
    bool mSendsEmail = false;
};
