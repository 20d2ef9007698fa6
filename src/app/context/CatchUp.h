#pragma once

#include "ConnectedUnit.h"
#include "MainView.h"

#include "app/hub/UnitMirror.h"

/// While the network is down here, others go on working with the unit, and a request that waits for it meets what they
/// have made. So whoever replaces something large, or names a place in a list, says by what the user knows it.
class cCatchUp {
public:
    cCatchUp(cMainView &MainView, const sConnectedUnit &Unit) : mMainView(MainView), mUnit(Unit) { }

    /// Calls at once, unless the unit is silent: then as soon as all its news is here, if Look still returns what it
    /// does now. Until then the pages take no input, so that nothing overtakes the request.
    void IfStill(auto Look, std::function<void()> Call)
    {
        if (mUnit.mIsSilent)
            Wait([Look, Seen = Look()] { return Look() == Seen; }, std::move(Call));
        else
            Call();
    }
    void TellOutdated();

private:
    struct sRequest {
        std::function<bool()> mIsAsSeen;
        std::function<void()> mCall;
    };

    void Wait(std::function<bool()> IsAsSeen, std::function<void()> Call);
    void CaughtUp();

    cMainView &mMainView;
    const sConnectedUnit &mUnit;
    cBusyHolder mBusy{mMainView};
    std::vector<sRequest> mWaiting;
    std::optional<cUnitMirror> mQuestion;
};
