#pragma once

#include "ConnectedUnit.h"
#include "MainView.h"

#include "app/hub/UnitMirror.h"

/// While the network is down here, others go on working with the unit, and a request that waits for it meets what they
/// have made. So whoever is about to replace something large, or names a place in a list, asks the unit first: the
/// answer comes behind all its news. Until then the pages take no input, so that nothing overtakes the request.
class cCatchUp {
public:
    cCatchUp(cMainView &MainView, const sConnectedUnit &Unit) : mMainView(MainView), mUnit(Unit) { }

    /// Calls as soon as the news is here, or tells the user that it is no longer as he saw it.
    void Then(std::function<bool()> IsAsSeen, std::function<void()> Call);
    /// The same, where it is as he saw it while Look returns what it does now.
    void IfStill(auto Look, std::function<void()> Call)
    {
        Then([Look, Seen = Look()] { return Look() == Seen; }, std::move(Call));
    }
    /// For what must not wait: calls at once unless the unit is silent.
    void AtOnceOrIfStill(auto Look, std::function<void()> Call)
    {
        if (mUnit.mIsSilent)
            IfStill(Look, std::move(Call));
        else
            Call();
    }
    void TellOutdated();

private:
    struct sRequest {
        std::function<bool()> mIsAsSeen;
        std::function<void()> mCall;
    };

    void CaughtUp();

    cMainView &mMainView;
    const sConnectedUnit &mUnit;
    cBusyHolder mBusy{mMainView};
    std::vector<sRequest> mWaiting;
    std::optional<cUnitMirror> mQuestion;
};
