/*
 * Wires the signals of the objects behind the system manager to its own, so that pages need to
 * listen to one object only.
 */
#include "SystemManager.h"

cSystemManager::cSystemManager(const cMultiUnitFinder &UnitFinder) : mUnitLists(UnitFinder, mRecentUnits)
{
    connect(&mMainView, &cMainView::IsBusyChanged, this, &cSystemManager::isBusyChanged);
    connect(&mMainView, &cMainView::ShowDialog, this, &cSystemManager::showMainDialogSignal);
    connect(&mMainView, &cMainView::CloseAllPopups, this, &cSystemManager::forceCloseAllPopups);
    connect(&mModifierKeys, &cModifierKeys::ShiftChanged, this, &cSystemManager::shiftKeyDownChanged);
    connect(&mModifierKeys, &cModifierKeys::ControlChanged, this, &cSystemManager::controlKeyDownChanged);

    // One change of the lists raises both signals, since the available and the unavailable units
    // are renewed together.
    connect(&mUnitLists, &cUnitLists::Changed, this, &cSystemManager::availableUnitsChanged);
    connect(&mUnitLists, &cUnitLists::Changed, this, &cSystemManager::unavailableRecentUnitsChanged);
    connect(&mRecentUnits, &cRecentUnits::Changed, this, &cSystemManager::lastConnectedUnitsChanged);
}
