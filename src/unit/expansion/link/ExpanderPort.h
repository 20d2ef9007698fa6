#pragma once

#include "CoilNetObject.h"
#include "DigitalSocket.h"

#include "unit/mixer/AnalogueInput.h"
#include "unit/mixer/ChannelMapper.h"

#include <deque>

/// A place where expanders are plugged in, with an object for each of their preamps and digital pairs. The objects are
/// there, and keep their settings, whether a device is or not.
class cExpanderPort : public cInputDriverBase {
public:
    struct sParts {
        const sUnitHardware &mHardware;
        cNonVolatileStorageManager &mStorage;
        cChannelMapper &mChannelMapper;
    };

    /// Nothing goes over the bus yet.
    cExpanderPort(cLinkFPGA::ePlace Place, const sParts &Parts, cCoilNetObject::fNewDeviceStatus NewDeviceStatus = {});

    cCoilDeviceManager &Link() { return mManager; }
    /// An input has a preamp on such a card, which is about to get the settings. Nobody has asked for phantom power on
    /// other equipment than before.
    void Equip(int Input, UBYTE Card);
    /// Other than the codes of expanders' cards.
    static constexpr UBYTE DANTE_CARD = 0xFC;
    /// One flag for each input; a digital pair has that of its second input.
    void SetRecallFlags(std::span<const sIOSceneSafeRecallFilter> Filter);

    void SetGain(UWORD Input, GAIN Gain) override { mManager.Sockets().SetGain(Input, Gain); }
    void SetPad(UWORD Input, bool On) override { mManager.Sockets().SetPad(Input, On); }
    void SetPhPwr(UWORD Input, bool On) override { mManager.Sockets().SetPhPwr(Input, On); }
    void MuteInput(UWORD Input) override { mManager.Sockets().MuteInput(Input); }
    void UnMuteInput(UWORD Input) override { mManager.Sockets().UpdateDigitalGain(Input); }
    cAnalogueInput *GetAnalogueInput(UWORD Input) const override;
    cDigitalSocket *GetDigitalInput(UWORD Pair) override;

private:
    struct sKnownEquipment {
        std::uint64_t mOwners[nCoilLink::SLOTS];
        /// The last card of each input that had preamps.
        UBYTE mCards[nCoilLink::SOCKETS];
    };

    const cLinkFPGA::ePlace mPlace;
    cStoredBlock mBlock;
    sKnownEquipment &mKnown;
    cCoilDeviceManager mManager;
    cCoilNetObject mCoilNetObject;
    std::vector<std::unique_ptr<cAnalogueInput>> mAnalogueInputs;
    std::deque<cDigitalSocket> mDigitalInputs;
    std::deque<cDigitalSocket> mDigitalOutputs;
};
