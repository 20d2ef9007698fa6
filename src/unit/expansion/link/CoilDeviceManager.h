#pragma once

#include "CoilFirmwareUpdate.h"
#include "CoilSocketSettings.h"

#include "unit/board/UnitHardware.h"

/// The devices of one expander link. It finds them, gives each a slot, sets it up, asks it for its status, and drops it
/// when the way to it is lost. A device that comes back has its old slot again, and so its settings. All of it, like
/// the settings of the sockets, under the poll lock.
class cCoilDeviceManager final : cCoilTransport::cListener {
public:
    /// The address of the device whose slot each was last. It outlives the unit's program.
    using tOwners = std::span<std::uint64_t, nCoilLink::SLOTS>;

    cCoilDeviceManager(const sUnitHardware &Hardware, cLinkFPGA::ePlace Place, tOwners Owners,
                       cCoilSocketSettings::sPort Port);
    virtual ~cCoilDeviceManager() = default;

    cLinkFPGA &FPGA() { return mFPGA; }
    cCoilSocketSettings &Sockets() { return mSockets; }
    tCoilSlots &Slots() { return mDevices; }

    /// A tick of the link's messages. True once a second, when all slots have had their turn.
    bool TickEvent();
    /// Asks the PHY for the cable, and puts in force the protocol that it or the devices need.
    void CheckLink();

    /// For a device's display. What the flag and the bytes mean is the device's matter.
    struct sLCDData {
        bool mFlag = false;
        UBYTE mLeadingByte = 0;
        /// Eight characters of each are sent.
        std::string mTexts[2] = {};
        UBYTE mTrailingBytes[2] = {};
    };
    void AddLCDDataMessage(UBYTE Device, const sLCDData &Data);

private:
    /// The pair of slots that belongs to a port, and the port under which a device there is watched.
    struct sWayIn {
        int mPair;
        int mPort;
        /// Old firmware counts ports in twos.
        bool mMayTakeNextPair = false;
    };
    /// A device that may have a slot.
    struct sGuest {
        sDiscoveryReply mReply;
        const sSoundbayDevice *mModel;
        sWayIn mWay;

        std::uint64_t Address() const { return mReply.MACAddress(); }
    };

    void Received(const sReceivedCoilMessage &Message, const sCoilMessage *Answered) override;
    void GivenUp(const sCoilMessage &Message) override;
    void HasRoom() override { mUpdate.AddUpdateDataMessage(); }

    /// Another unit looks for expanders on this link.
    bool HasOtherMaster() const;
    void Discover();
    void CountAnswers();
    void CheckWays();
    bool HasLink(int Port) const;
    void DisconnectDevice(int Slot, const char *Reason);

    /// When the time for answers to a discovery is over.
    void GivePlaces();
    /// False while there are devices of the other family.
    bool SharesLinkWith(sSoundbayProduct::eFamily Family) const;
    std::optional<sGuest> Receive(const sDiscoveryReply &Reply);
    std::optional<sWayIn> WayInOf(const sDiscoveryReply &Reply, const sSoundbayDevice &Model) const;
    /// Null when it has none, or another has that now.
    sDiscoveredCoilDevice *OldSlot(const sGuest &Guest);
    sDiscoveredCoilDevice *FreeSlot(const sSoundbayDevice &Model, const sWayIn &Way);
    void TakeIn(const sGuest &Guest, sDiscoveredCoilDevice &Device);
    void Occupy(sDiscoveredCoilDevice &Device, const sSoundbayDevice &Model);
    void ProcessDiscoveryCommand(const sReceivedCoilMessage &Message);

    void ProcessConfirmation(const sCoilMessage &Message);
    void SetupDeviceAtPosition(const sDiscoveredCoilDevice &Device);
    void ProcessStatus(const sReceivedCoilMessage &Message);
    void ProcessDeviceStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message);
    void ProcessStrandHubStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message);
    void ProcessGableStatus(sDiscoveredCoilDevice &Device, const sReceivedCoilMessage &Message);

    cLinkFPGA mFPGA;
    cCoilTransport mTransport{mFPGA, *this};
    tCoilSlots mDevices;
    cCoilSocketSettings mSockets;
    cCoilFirmwareUpdate mUpdate;
    /// The answers to the last discovery, in the order in which they came: that is the order of a chain.
    std::vector<sDiscoveryReply> mAnswers;
    /// The devices without an old slot that had answered the discovery before.
    std::vector<sGuest> mNewcomers;
    const tOwners mOwners;
    /// Where the link is in its round of a second.
    int mTick = 0;
    int mRoundsWithLink = 0;
};
