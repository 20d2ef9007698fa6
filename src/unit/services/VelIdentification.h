#pragma once

#include "base/ZemUnitType.h"
#include "model/identity/NetworkSettings.h"
#include "model/protocol/Identity.h"
#include "unit/board/UnitHardware.h"
#include "zunet/objects/NetObject.h"
#include "zunet/transport/UploadReceiver.h"

#include <functional>

/// "Box Identification": tells clients what this unit is, and takes its name and its network settings. Made first, also
/// when the hardware has failed.
class cVelIdentification : public cNetObject {
public:
    /// Without a unit name the unit has that of its last run.
    cVelIdentification(const sUnitHardware &Hardware, eHardwareFailure Failure, nZemUnitType::eZemUnitType UnitType,
                       const std::string &BoxType, const std::string &UnitName);
    ~cVelIdentification() override;

    const std::string &GetUnitName() const { return mUnitName; }
    void SetUnitName(const std::string &Name);
    /// For those who show the name to others. They live as long as the unit.
    void WhenRenamed(std::function<void()> Renamed) { mRenamed.push_back(std::move(Renamed)); }
    /// The unit has no expansion module until one is set.
    void SetExpansionModuleType(eExpansionModuleType Type) { mExpansionModuleType = Type; }
    /// "Unknown" until it is set.
    void SetM4Version(const std::string &Version) { mControllerVersion = Version; }

    /// How the unit takes MIDI over TCP.
    enum eTCPMIDISecurity : UBYTE { TCP_MIDI_PLAIN = 0, TCP_MIDI_TLS = 1, NO_TCP_MIDI = 2 };
    /// What the next start is to begin with.
    eTCPMIDISecurity GetTCPMIDISecurity() const { return mTCPMIDISecurity; }
    /// The setting lasts until the unit starts again.
    void SetTCPMIDISecurity(eTCPMIDISecurity Security) { mTCPMIDISecurity = Security; }
    /// What the unit has started with.
    void SetActiveTCPMIDISecurity(eTCPMIDISecurity Security) { mActiveTCPMIDISecurity = Security; }
    /// Tells everybody the active security and whether it has credentials.
    void InformSSLStatus();

    /// Of the computer; any thread. Empty when there is no network interface.
    static std::string GetMACAddress();
    static std::string GetDHCPIPAddress();

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

private:
    void LoadUnitName(nZemUnitType::eZemUnitType UnitType);
    void ReplyText(const cZuNetMessage &Request, const std::string &Text, std::size_t FieldSize);
    void ReplyAddresses(const cZuNetMessage &Request);
    void SetUnitName(const cZuNetMessage &Message);
    void SetNetworkSettings(const cZuNetMessage &Message);
    void LoadSecuritySettings();
    void SetTCPMIDISecurity(const cZuNetMessage &Message);

    bool HasCredentials() const;
    void UploadSSLCert(const cZuNetMessage &Message);
    void InformUploadFailed(const std::string &Reason);
    /// A private key must not stay on the disk.
    void ForgetUploadedFiles();

    const sUnitHardware &mHardware;
    const eHardwareFailure mBootStatus;
    const std::string mBoxType;
    std::string mUnitName;
    std::vector<std::function<void()>> mRenamed;
    std::string mControllerVersion = "Unknown";
    eExpansionModuleType mExpansionModuleType = EXPANSION_MODULE_NONE;
    sNetworkSettings mNetworkSettings;
    /// The addresses as last found.
    std::string mIPAddress = "Unknown";
    std::string mMACAddress = "Unknown";
    eTCPMIDISecurity mTCPMIDISecurity = TCP_MIDI_PLAIN;
    eTCPMIDISecurity mActiveTCPMIDISecurity = TCP_MIDI_PLAIN;

    cUploadReceiver mUpload;
    /// Who sent the first of the two credential files; INVALID_CONNECTION while there is none.
    UWORD mFirstFileFrom = INVALID_CONNECTION;
};
