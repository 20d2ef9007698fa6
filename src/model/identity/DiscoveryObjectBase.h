#pragma once

#include "NetworkSettings.h"

#include "base/ZemUnitType.h"
#include "model/protocol/Identity.h"
#include "model/protocol/Texts.h"
#include "zunet/objects/SeekObject.h"

#include <deque>

/// What a unit says of itself.
struct sUnitInformation {
    /// Digits: "V1.30" is 1, 3 and 0.
    UBYTE mVersionMajor = 0;
    UBYTE mVersionMinor = 0;
    UBYTE mVersionThird = 0;
    /// Stands in place of the third digit; 0 for none.
    char mVersionLetter = 0;
    std::string mVersionText;
    std::string mUnitTypeText;
    nZemUnitType::eZemUnitType mUnitType = nZemUnitType::NUMBER_OF_ZEM_UNIT_TYPES;
    UBYTE mNumberOfInputs = 0;
    UBYTE mNumberOfMixes = 0;
    UBYTE mNumberOfLocalOutputs = 0;
    UBYTE mNumberOfMicPres = 0;
    UBYTE mNumberOfPlaybackSlots = 0;
    /// Latin-1.
    std::string mUnitName;
    /// An eHardwareFailure.
    UBYTE mBootStatus = 6;
    sNetworkSettings mNetworkSettings;
    std::string mLPCVersion;
    bool mDIPSwitches[6] = {};
    /// An eExpansionModuleType.
    UBYTE mExpansionModuleType = EXPANSION_MODULE_NONE;
    /// Of the unit's network interface, whatever the settings are.
    std::string mActualIPAddress;
    std::string mMACAddress;
};

/// Asks a unit who it is. The first answer tells which questions it knows, and these go out together. Finding the
/// unit's identity object opens the connection.
class cDiscoveryObjectBase : public cSeekObject {
public:
    static constexpr std::size_t MAX_UNIT_NAME_LENGTH = cTexts::UNIT_NAME.mBytes;

    /// Begins at once. Without a unit name it asks the unit of this process.
    cDiscoveryObjectBase(const std::string &Name, const std::string &UnitName, const std::string &IdentityObjectName,
                         UWORD NumberOfParameters, UBYTE MaximumAttempts);
    ~cDiscoveryObjectBase() override { Unregister(); }

    /// Name or address by which it looks for the unit; empty for that of this process.
    std::string GetTarget() const { return UnitPartOfPath(mIdentityPath); }

    /// The following hold once the enquiry is complete.
    bool IsIdentityFound() const { return mIdentityFound; }
    UWORD GetIdentityConnection() const { return mIdentityConnection; }
    const sUnitInformation &GetUnit() const { return mUnit; }

    /// Commands to a unit that has been found; any thread. It does not answer them.
    void SetUnitName(const std::string &Name);
    void SetNetworkSettings(const sNetworkSettings &Settings);
    /// Of the unit, to one of the enquiry's questions that somebody has asked again.
    void TakeAnswer(UWORD Question, const cZuNetMessage &Answer);
    void RequestSyncFS() { Command(M_SYNC_FILE_SYSTEM); }
    void RequestReboot() { Command(M_REBOOT); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    /// Called once, on the syscall thread: the unit has said everything, or it can't be found.
    virtual void InitialEnquiryComplete() { }

    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;

private:
    enum eState { eFinding, eNotFound, eAsking, eComplete };

    void Ask(UWORD Question);
    /// All that a unit of this version knows besides its type.
    void AskForTheRest();
    void Complete(bool IdentityFound);
    template <class... tValues>
    void Command(UWORD Method, const tValues &...Values)
    {
        const cPollLock Lock;
        SendValues(mIdentityConnection, mIdentityHandle, Method, Values...);
    }

    const std::string mIdentityPath;
    const int mMaximumAttempts;
    int mAttempts = 1;
    int mRetryCountdown;
    eState mState = eFinding;
    /// Those that the unit still has to answer. It does so in their order.
    std::deque<UWORD> mQuestions;
    bool mIdentityFound = false;
    UWORD mIdentityConnection = INVALID_CONNECTION;
    UWORD mIdentityHandle = INVALID_HANDLE;
    sUnitInformation mUnit;
};
