/*
 * Finds the controller that a slot names, brings its firmware up to date and links its keys and
 * LEDs to the slot. ActionTick starts the attempts, and from then on the answers drive the steps:
 * finding, unit type, version, perhaps firmware, name, network, complete. One question is open at
 * a time, and mStep tells which answer it waits for. A failure or a lost connection leads back to
 * InitialiseValues, after which the ticks begin again. Derived classes add their own links in
 * CreateAssignments.
 */
#include "IPCtlrManagerBase.h"

#include "IPCtlrFirmware.h"
#include "TextField.h"

#include "base/EventLogger.h"
#include "base/FormatText.h"
#include "zunet/transport/ClientConnectionThread.h"
#include "zunet/transport/TestDottedIPAddress.h"

using namespace nWallControllers;

namespace {

constexpr int TICKS_BETWEEN_ATTEMPTS = 250;
// One size for the key states of all models; the assertion below stops a model with more keys.
constexpr std::size_t MOST_KEYS = 23;
static_assert(std::ranges::all_of(MODELS, [](auto &Model) { return std::size_t(Model.mKeys.mKeys) <= MOST_KEYS; }));
constexpr int SHORTEST_TAP = 2;
constexpr int NEVER_A_TAP = 100;

/// What "IP Controller Identity" is asked.
enum eRequest : UWORD {
    // Numbered on from here, so the order is part of what the controller understands: FIND_VERSION
    // is 0x1001, RESTART_UNIT 0x1008.
    FIND_UNIT_TYPE = 0x1000,
    FIND_VERSION,
    FIRMWARE_HEADER,
    FIRMWARE_DATA,
    FIND_UNIT_NAME,
    SET_UNIT_NAME,
    FIND_NETWORK_SETTINGS,
    SET_NETWORK_SETTINGS,
    RESTART_UNIT,
};

/// The unit types of each eIPControllerManagerType. Firmware is packaged only for the later one.
constexpr struct {
    UBYTE mEarlier;
    UBYTE mLater;
} UNIT_TYPES[] = {{1, 3}, {2, 4}, {5, 6}, {7, 8}};
static_assert(std::size(UNIT_TYPES) == std::size(MODELS));

constexpr sBlock SOFT_SWITCH{"IP Controller Soft Switch "};
constexpr sBlock SOFT_LED{"IP Controller Soft LED "};

// The model decides on parameters, working keys and label, whatever the derived class has put
// there.
cSoftControlBank::sOptions OfSlot(const cIPCtlrManagerBase::sSlot &Slot, cSoftControlBank::sOptions Options)
{
    Options.mParameters = MODELS[Slot.mType].mKeys;
    Options.mWorkingKeys = Options.mParameters.mKeys;
    Options.mLabel = MODELS[Slot.mType].Label(Slot.mIndex);
    return Options;
}

} // namespace

cIPCtlrManagerBase::cIPCtlrManagerBase(const sSlot &Slot, const sUnit &Unit, sSentinels Sentinels,
                                       cSoftControlBank::sOptions Options)
    : cSoftControlManager(
          {MODELS[Slot.mType].mOfSlot.Name(Slot.mIndex).c_str(), MODELS[Slot.mType].mOfSlot.mParameters}, Unit,
          Sentinels, OfSlot(Slot, std::move(Options)), true),
      mSlot(Slot), mTarget(mBlock.Take<char>(NAME_LENGTH)), mIsDown(Unit.mStorage.AllocateByName(GetName(), MOST_KEYS)),
      mTicksUntilAttempt(TICKS_BETWEEN_ATTEMPTS)
{
}

// Unregisters first, then gives back the connection if this slot has called for one.
cIPCtlrManagerBase::~cIPCtlrManagerBase()
{
    Unregister();
    if (mHasCalled)
        NetworkLeaveHost(Target());
}

std::string cIPCtlrManagerBase::Target() const
{
    // A name of full length has no zero at its end, so the length is limited here.
    return {mTarget, strnlen(mTarget, NAME_LENGTH)};
}

void cIPCtlrManagerBase::SetTargetHostName(const std::string &NewTarget)
{
    // Compared after cutting, as a longer name would otherwise differ from the stored one each
    // time and cut the connection.
    if (NewTarget.substr(0, NAME_LENGTH) == Target())
        return;
    // Has to come before the change, since it leaves the host that Target() still names.
    Disconnect();
    std::fill_n(mTarget, NAME_LENGTH, 0);
    NewTarget.copy(mTarget, NAME_LENGTH);
    // The remembered version belongs to the former controller and says nothing about the new one.
    mVersionBeforeUpdate.reset();
}

void cIPCtlrManagerBase::InhibitChanged()
{
    if (mSlot.mHolder.IsInhibited())
        Disconnect();
}

// While finding, the slot counts as a holder even if the network does not list the connection yet.
bool cIPCtlrManagerBase::HoldsConnection() const
{
    return mHasCalled && (mStep == eFinding || DoesNetworkConnectionExist(Target()));
}

// Tells a connected controller to restart, gives up the connection and starts afresh. The restart
// must be sent first, while there is still a connection. A slot that is not fully connected leaves
// the host alone if another slot has the same target.
void cIPCtlrManagerBase::Disconnect()
{
    const bool IsConnected = mStatus.mState == IP_CONNECTED;
    if (IsConnected)
        SendValues(mConnectionId, mIdentity, RESTART_UNIT);
    // A controller that does not restart must not go on working this slot, nor keep one of the few connections.
    if (std::exchange(mHasCalled, false) && (IsConnected || !mSlot.mHolder.IsTargetShared(*this)))
        NetworkLeaveHost(Target());
    InitialiseValues();
}

// Back to the state before the first attempt, with a full wait ahead. Dropping the builder and the
// firmware ends what was under way, and the empty status also clears an error. mHasCalled stays,
// as Disconnect and the destructor need it.
void cIPCtlrManagerBase::InitialiseValues()
{
    mTicksUntilAttempt = TICKS_BETWEEN_ATTEMPTS;
    mStep = eIdle;
    mConnectionId = INVALID_CONNECTION;
    mReachability.reset();
    mFirmware.reset();
    mBuilder.reset();
    SetSlotStatus({});
    SetAndInformUnitName("");
    mNetwork = {};
    InformEverybody(NETWORK.mId, mNetwork);
}

void cIPCtlrManagerBase::SetSlotStatus(sSlotStatus Status)
{
    if (std::exchange(mStatus, Status) != Status)
        mSlot.mHolder.SendStatusUpdateForManager(*this);
}

void cIPCtlrManagerBase::SetAndInformUnitName(const std::string &Name)
{
    mUnitName = Name.substr(0, NAME_LENGTH);
    InformEverybody(NAME.mId, WithEnd(mUnitName));
}

void cIPCtlrManagerBase::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSoftControlManager::ConnectionTerminated(ConnectionId, LostComms);
    // While finding, mConnectionId is not known yet, so the host's name has to tell whether it was
    // ours.
    if (ConnectionId == mConnectionId || (mStep == eFinding && NetworkGetHostNameFromConnId(ConnectionId) == Target()))
        InitialiseValues();
}

void cIPCtlrManagerBase::ActionTick()
{
    // The count is tested last and runs only while the slot is free to try: not inhibited, with a
    // target, not updating or connected, without an error. From 250, the attempt comes on the
    // 251st such tick.
    if (mSlot.mHolder.IsInhibited() || mTarget[0] == 0 || mStatus.mState >= IP_UPDATING || mStatus.mError ||
        mTicksUntilAttempt-- > 0)
        return;
    mTicksUntilAttempt = TICKS_BETWEEN_ATTEMPTS;
    // An existing connection can be shared; a new one needs a place among those that are left.
    if (!DoesNetworkConnectionExist(Target()) && !mSlot.mHolder.HasConnectionLeft()) {
        mReachability.reset();
        return SetSlotStatus({});
    }
    SetSlotStatus({IP_CONNECTING});
    AttemptToConnectToUnit();
}

/// A thread first finds out whether somebody is there: a controller that is off must take none of the few connections.
void cIPCtlrManagerBase::AttemptToConnectToUnit()
{
    // The first call starts the test, later ones look at its result. While it is still running,
    // neither branch applies.
    if (!mReachability) {
        const QHostAddress Address = cClientConnectionThreadWorker::ResolveHostName(Target(), true);
        // With a connection to this host, nothing needs testing.
        if (DoesNetworkConnectionExist(Target()))
            return ConnectToUnit();
        if (Address.isNull())
            return SetSlotStatus({});
        mReachability = std::make_unique<cTestDottedIPAddress>(nullptr, Address.toString().toStdString());
        mReachability->Start();
    } else if (const auto Result = mReachability->GetState(); Result != cTestDottedIPAddress::eRunning) {
        // The test is used once. If nobody answered, the next attempt begins with a new one.
        mReachability.reset();
        if (Result == cTestDottedIPAddress::eConnected) {
            // At once: another slot would ask for the same last connection in this tick.
            NetworkOpenConnection(Target());
            ConnectToUnit();
        }
        return;
    }
    // For a name, the test is part of the same attempt.
    if (!IsStringADottedIPAddress(Target()))
        mTicksUntilAttempt = 0;
}

void cIPCtlrManagerBase::ConnectToUnit()
{
    // Set before asking, as IsAwaited would turn down the answer otherwise.
    mStep = eFinding;
    mHasCalled = true;
    AskForObject(LOCAL_CONNECTION, OnController("IP Controller Identity").mPath);
}

void cIPCtlrManagerBase::Ask(eStep Step, UWORD Request)
{
    mStep = Step;
    SendValues(mConnectionId, mIdentity, Request);
}

bool cIPCtlrManagerBase::IsAwaited(const cZuNetMessage &Answer) const
{
    // After finding, answers count if they come over the controller's connection and from an
    // object, not from the router.
    if (mStep != eFinding)
        return mStep != eIdle && mStep != eComplete && Answer.mConnectionId == mConnectionId &&
               Answer.mSource != ROUTER_HANDLE;
    // The local router can report just a failure here. Success has to come from the router of the
    // target itself.
    if (Answer.mConnectionId == LOCAL_CONNECTION)
        return Answer.mSource == ROUTER_HANDLE && Answer.mMethod == M_REPLY_FAIL;
    return Answer.mSource == ROUTER_HANDLE && NetworkGetHostNameFromConnId(Answer.mConnectionId) == Target();
}

// An answer does not say what it belongs to, so mStep decides. Each case stores its part and asks
// the next question.
void cIPCtlrManagerBase::TakeAnswer(const cZuNetMessage &Answer)
{
    if (Answer.mMethod == M_REPLY_FAIL) {
        if (mStep == eFirmware)
            ERR_TRACE("ACTION_ERROR");
        return InitialiseValues();
    }
    switch (mStep) {
    case eFinding:
        mConnectionId = Answer.mConnectionId;
        mIdentity = FoundHandle(Answer);
        return Ask(eUnitType, FIND_UNIT_TYPE);
    case eUnitType:
        return StoreUnitType(Answer.GetDataBufferUBYTE(0));
    case eVersion:
        return StoreVersion(Answer.GetDataBufferString(0));
    case eFirmware:
        // The header and each block are acknowledged alike, and each time the next block follows.
        return SendFirmwareData();
    case eName:
        SetAndInformUnitName(Answer.GetDataBufferString(0));
        return Ask(eNetwork, FIND_NETWORK_SETTINGS);
    default:
        // This is the answer about the network, the last one. The builder has to exist before
        // CreateAssignments, because Link queues into it.
        Answer.GetValues(mNetwork);
        InformEverybody(NETWORK.mId, mNetwork);
        mStep = eComplete;
        mBuilder = std::make_unique<cSystemBuilder>(std::string(GetName()) + " Builder");
        CreateAssignments();
    }
}

// For the first model, 1 is accepted without firmware updates and 3 with them. Another code, such
// as 2, is an error.
void cIPCtlrManagerBase::StoreUnitType(UBYTE Code)
{
    mTakesFirmware = Code == UNIT_TYPES[mSlot.mType].mLater;
    if (mTakesFirmware || Code == UNIT_TYPES[mSlot.mType].mEarlier)
        return Ask(eVersion, FIND_VERSION);
    mStep = eIdle;
    // The error keeps ActionTick from trying again until InitialiseValues clears it, for instance
    // with a new target.
    SetSlotStatus({mStatus.mState, true});
    if (cEventLogger *Log = cEventLogger::Instance())
        Log->EventLoggerReportExplicitErrorEvent(
            FormatText("Invalid IP Controller: MT: %d, UT: %d", mSlot.mType, Code).c_str());
}

void cIPCtlrManagerBase::StoreVersion(const std::string &Version)
{
    mVersion = Version.substr(0, cIPCtlrFirmware::VERSION_LENGTH);
    // A controller that still reports the version from before an update is taken as it is.
    // Otherwise it would be updated and restarted over and over.
    if (mTakesFirmware && mVersion != mVersionBeforeUpdate) {
        // The last update has worked. A spare of the old version that takes this one's place gets its own.
        mVersionBeforeUpdate.reset();
        mFirmware = cIPCtlrFirmware::OpenFor(mSlot.mType, mVersion);
    }
    SetSlotStatus({mFirmware ? IP_UPDATING : IP_CONNECTED});
    if (!mFirmware)
        return Ask(eName, FIND_UNIT_NAME);
    mStep = eFirmware;
    mFirmware->PackHeader(mSendMessage);
    SendTo(mConnectionId, mIdentity, FIRMWARE_HEADER);
}

void cIPCtlrManagerBase::SendFirmwareData()
{
    // 1300 bytes take three calls that send 512, 512 and 276 bytes. The third reaches the end and
    // remembers the version, and the fourth has nothing to send and starts afresh. A read error
    // ends the update, too.
    const bool Sends = !mFirmware->IsAllPacked() && mFirmware->PackNextBlock(mSendMessage);
    // The controller may restart without answering the last block.
    if (mFirmware->IsAllPacked())
        mVersionBeforeUpdate = mVersion;
    if (Sends)
        SendTo(mConnectionId, mIdentity, FIRMWARE_DATA);
    else
        InitialiseValues();
}

// Keys lead from the controller to the slot, LEDs from the slot to the controller.
void cIPCtlrManagerBase::CreateAssignments()
{
    const sSoftControlParameters &Keys = Model().mKeys;
    for (int Key = 0; Key < Keys.mKeys; ++Key)
        Link(OnController(SOFT_SWITCH.Name(Key)), Own(Keys.KeyStates()[Key].mId), {.mSync = true});
    for (int Key = 0; Key < Keys.mKeys; ++Key)
        Link(Own(Keys.LEDStates()[Key].mId), OnController(SOFT_LED.Name(Key)), {.mSync = true});
}

void cIPCtlrManagerBase::Link(const sLinkEnd &From, const sLinkEnd &To, sLinkManner Manner)
{
    // Needs the builder, which exists from the last answer until InitialiseValues.
    QueueLink(From, To, Manner, *mBuilder);
}

sLinkEnd cIPCtlrManagerBase::OnController(const std::string &Object, UWORD Parameter) const
{
    return {Target() + "/" + Object, Parameter};
}

void cIPCtlrManagerBase::SetUnitName(const cZuNetMessage &Message)
{
    if (mStatus.mState != IP_CONNECTED)
        return ERR_TRACE("SetUnitName when not connected");
    SetAndInformUnitName(Message.GetDataBufferString(0));
    SendValues(mConnectionId, mIdentity, SET_UNIT_NAME, WithEnd(mUnitName));
    // An address stays valid under a new name, so a restart is enough. A slot that finds its
    // controller by name has to follow the new one.
    if (IsStringADottedIPAddress(Target()))
        Disconnect();
    else
        FollowController(mUnitName);
}

void cIPCtlrManagerBase::SetNetworkSettings(const cZuNetMessage &Message)
{
    if (mStatus.mState != IP_CONNECTED)
        return ERR_TRACE("SetNetworkSettings when not connected");
    if (!Message.GetValues(mNetwork))
        return;
    InformOtherObjects(Message);
    SendValues(mConnectionId, mIdentity, SET_NETWORK_SETTINGS, mNetwork);
    // With DHCP the fixed address is not the one that it has.
    const bool Moves = IsStringADottedIPAddress(Target()) && !mNetwork.mDHCP;
    // Worked out before Disconnect, which empties mNetwork.
    const std::string FixedAddress = QHostAddress(mNetwork.mIPAddress).toString().toStdString();
    // The controller takes new settings when it restarts, also those that leave it its address.
    Disconnect();
    if (Moves)
        FollowController(FixedAddress);
}

// Takes a copy on purpose: SetUnitName passes mUnitName, which Disconnect empties before the
// target is written.
void cIPCtlrManagerBase::FollowController(std::string NewTarget)
{
    SetTargetHostName(NewTarget);
    mSlot.mHolder.UnitNameChanged(*this);
}

void cIPCtlrManagerBase::KeyMessage(int Key, cZuNetMessage &Message)
{
    // What has waited while its connection ended is told again.
    if (Message.mConnectionId == INVALID_CONNECTION)
        return;
    // By name: what it tells while the slot lets go of it counts, too.
    const bool IsOfController = mTarget[0] != 0 && NetworkGetHostNameFromConnId(Message.mConnectionId) == Target();
    bool IsDown = false;
    // Messages from elsewhere, such as a simulator, bypass the comparison and leave mIsDown alone.
    if (!IsOfController || !Message.GetValues(IsDown))
        return cSoftControlManager::EntrypointMessage(Message);
    // A controller that is back tells how all its keys stand: only changes count, and keys still held to speak.
    const bool IsToldAgain = std::exchange(mIsDown[Key], IsDown) == IsDown;
    // A repeated release is dropped, and so is a repeated press, unless it is of a talk key that
    // the bank does not hold.
    if (IsToldAgain && (!IsDown || mBank.IsHeld(Key) || !mBank.IsTalkKey(Key)))
        return;
    cSoftControlManager::EntrypointMessage(Message);
    // No hand taps as fast as a press and its release that the network has held up.
    if (cSoftSwitchControl *const Switch = mBank.GetPressSwitch(Key); Switch && IsDown)
        Switch->SetShortestTap(IsToldAgain ? NEVER_A_TAP : SHORTEST_TAP);
}

void cIPCtlrManagerBase::EntrypointMessage(cZuNetMessage &Message)
{
    if (const auto Key = Model().mKeys.KeyStates().IndexOf(Message.mMethod))
        KeyMessage(*Key, Message);
    else if (Message.mMethod == NAME.mId)
        SetUnitName(Message);
    else if (Message.mMethod == NETWORK.mId)
        SetNetworkSettings(Message);
    else if (Message.mMethod != M_REPLY_OK && Message.mMethod != M_REPLY_FAIL)
        cSoftControlManager::EntrypointMessage(Message);
    else if (IsAwaited(Message))
        TakeAnswer(Message);
}

void cIPCtlrManagerBase::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == NAME.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, WithEnd(mUnitName));
    else if (SourceMethod == NETWORK.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, mNetwork);
    else
        cSoftControlManager::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
