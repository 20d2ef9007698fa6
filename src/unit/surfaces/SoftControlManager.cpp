/*
 * Joins a bank of soft controls to the unit's messages, its stored memory and its mixer changes.
 * The bank is offered messages and new links first, and the unit object handles what the bank
 * declines; the end of a connection goes to both. Start settles the stored block before the bank
 * builds its controls.
 */
#include "SoftControlManager.h"

cSoftControlManager::cSoftControlManager(const sObject &Object, const sUnit &Unit, sSentinels Sentinels,
                                         cSoftControlBank::sOptions Options, bool Scan)
    : cUnitObject(Object.mName, Object.mParameters, Scan), cUnitFollower(Unit.mFollowers),
      mBlock(Unit.mStorage, Sentinels.mBegin, Sentinels.mEnd),
      mBank(*this, mBlock, Unit.mConfiguration, std::move(Options))
{
}

void cSoftControlManager::Start(const std::function<void()> &StoreDefaults)
{
    // Defaults go in only when nothing was stored, so values already there are left alone. Keep
    // runs even without StoreDefaults.
    if (!mBlock.HoldsValues()) {
        if (StoreDefaults)
            StoreDefaults();
        mBlock.Keep();
    }
    mBank.CreateControls();
}

void cSoftControlManager::EntrypointMessage(cZuNetMessage &Message)
{
    if (!mBank.HandleMessage(Message))
        cUnitObject::EntrypointMessage(Message);
}

void cSoftControlManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (!mBank.UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod))
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cSoftControlManager::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cUnitObject::ConnectionTerminated(ConnectionId, LostComms);
    mBank.ConnectionTerminated(ConnectionId);
}
