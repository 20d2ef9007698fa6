#include "CatchUp.h"

#include "model/protocol/Identity.h"

void cCatchUp::Then(std::function<bool()> IsAsSeen, std::function<void()> Call)
{
    mBusy.Set(true);
    mQuestion.emplace("SM Catch Up", mUnit.ConnectedUnitPath(nIdentity::OBJECT.mName), UWORD(0));
    mQuestion->OnAnswer(M_REPLY_FAIL, [this](const cZuNetMessage &) { mBusy.Set(false); });
    mQuestion->OnAnswer(M_REPLY_OK, [=, this](const cZuNetMessage &) {
        mQuestion.reset();
        mBusy.Set(false);
        if (IsAsSeen())
            Call();
        else
            emit mMainView.ShowDialog(
                QObject::tr("Somebody else has just changed what this is about. Look at it again first."), false,
                {QObject::tr("Nothing was changed")});
    });
    mQuestion->Request(M_GET_UNIT_NAME);
}
