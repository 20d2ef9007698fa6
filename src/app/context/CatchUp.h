#pragma once

#include "MainView.h"

#include "app/hub/UnitMirror.h"

/// While the network is down here, others go on working with the unit, and a request that waits for it meets what they
/// have made. So whoever is about to replace something large asks the unit first: the answer comes behind all its news.
/// Until then the pages take no input, so that nothing overtakes the request.
class cCatchUp {
public:
    cCatchUp(cMainView &MainView, std::string Path) : mMainView(MainView), mPath(std::move(Path)) { }

    /// Calls as soon as the news is here, or tells the user that it is no longer as he saw it.
    void Then(std::function<bool()> IsAsSeen, std::function<void()> Call);
    /// The same, where it is as he saw it while Look returns what it does now.
    void IfStill(auto Look, std::function<void()> Call)
    {
        Then([Look, Seen = Look()] { return Look() == Seen; }, std::move(Call));
    }

private:
    cMainView &mMainView;
    cBusyHolder mBusy{mMainView};
    const std::string mPath;
    std::optional<cUnitMirror> mUnit;
};
