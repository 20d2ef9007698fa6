#pragma once

#include "CoilStatusBackend.h"

/// The expanders on the unit's own Tether port. Pages see it only where the unit has one.
class cTetherPortBackend {
public:
    explicit cTetherPortBackend(cPageContext &Context) : mChannelStatus(Context.mChannelStatus)
    {
        if (Context.mUnit.mType != nZemUnitType::ZEM_64_VARROW)
            return;
        mLink.emplace("SM COIL BACKEND UNIT", Context, cCoilStatusBackend::TETHER);
        QObject::connect(&*mLink, &cCoilStatusBackend::statusChanged, &mChannelStatus,
                         &cChannelStatusBackend::StatusChanged);
        mChannelStatus.SetTether(&*mLink);
        Context.mShown.coilStatusBackendUnit = &*mLink;
    }
    ~cTetherPortBackend() { mChannelStatus.SetTether(nullptr); }

private:
    cChannelStatusBackend &mChannelStatus;
    std::optional<cCoilStatusBackend> mLink;
};
