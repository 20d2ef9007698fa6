#include "CatchUp.h"

#include "model/protocol/Identity.h"

void cCatchUp::Wait(std::function<bool()> IsAsSeen, std::function<void()> Call)
{
    // One press may finish a text and ask for something: one answer serves both.
    mWaiting.push_back({std::move(IsAsSeen), std::move(Call)});
    if (mWaiting.size() > 1)
        return;
    mBusy.Set(true);
    // Made anew, it looks for its target first. So the answer also comes behind what is fetched at the news of a
    // change, such as a preset's header.
    mQuestion.emplace("SM Catch Up", mUnit.ConnectedUnitPath(nIdentity::OBJECT.mName), UWORD(0));
    mQuestion->OnAnswer(M_REPLY_FAIL, [this](const cZuNetMessage &) {
        mWaiting.clear();
        mBusy.Set(false);
    });
    mQuestion->OnAnswer(M_REPLY_OK, [this](const cZuNetMessage &) { CaughtUp(); });
    mQuestion->Request(M_GET_UNIT_NAME);
}

void cCatchUp::CaughtUp()
{
    mQuestion.reset();
    mBusy.Set(false);
    // All are looked at before the first changes anything.
    std::vector<sRequest> Requests = std::exchange(mWaiting, {});
    const auto Outdated = std::erase_if(Requests, [](const sRequest &Request) { return !Request.mIsAsSeen(); });
    for (const sRequest &Request : Requests)
        Request.mCall();
    if (Outdated > 0)
        TellOutdated();
}

void cCatchUp::TellOutdated()
{
    emit mMainView.ShowDialog(QObject::tr("What this is about has just changed. Look at it again first."), false,
                              {QObject::tr("Nothing was changed")});
}
