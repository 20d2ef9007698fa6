#pragma once

#include "IPCtlrManagerBase.h"
#include "ZerodBInput.h"

#include "model/scenes/EnginebaySceneHeaderGetter.h"

class cIPCtlrManager;

/// "IP Controller Holder": all slots for wall controllers, which controller each has, and how it fares.
class cIPCtlrManagerHolderBase : public cUnitObject, private cIPCtlrSlotHolder {
public:
    /// Inhibited slots call no controller until somebody allows it.
    cIPCtlrManagerHolderBase(const cSoftControlManager::sUnit &Unit, nZemUnitType::eZemUnitType UnitType,
                             bool Inhibited);
    ~cIPCtlrManagerHolderBase() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

    void SendStatusUpdateForManager(const cIPCtlrManagerBase &Manager) override;
    void UnitNameChanged(const cIPCtlrManagerBase &Manager) override;
    bool IsTargetShared(const cIPCtlrManagerBase &Manager) const override;
    bool HasConnectionLeft() const override;
    bool IsInhibited() const override { return mInhibited; }

    /// Null when the parameter is not among those of any model.
    cIPCtlrManagerBase *SlotOf(UWORD Parameter, auto sWallControllerManager::*Parameters) const;
    std::vector<cIPCtlrManagerBase *> SlotsOfStatus() const;

    const nZemUnitType::eZemUnitType mUnitType;
    bool mInhibited;
    cZerodBInput mZerodBInput;
    cEnginebaySceneHeaderGetter mSceneHeaders;
    /// By eIPControllerManagerType.
    std::vector<std::unique_ptr<cIPCtlrManagerBase>> mSlots[std::size(nWallControllers::MODELS)];
    /// Those whose keys can show a scene's name.
    std::vector<cIPCtlrManager *> mShowingScenes;
};
