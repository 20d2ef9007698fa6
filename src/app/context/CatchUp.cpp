#include "CatchUp.h"

#include "model/protocol/Identity.h"

void cCatchUp::Then(std::function<bool()> IsAsSeen, std::function<void()> Call)
{
    mBusy.Set(true);
    mUnit.emplace("SM Catch Up", mPath, UWORD(0));
    mUnit->OnAnswer(M_REPLY_FAIL, [this](const cZuNetMessage &) { mBusy.Set(false); });
    mUnit->OnAnswer(M_REPLY_OK, [=, this](const cZuNetMessage &) {
        mBusy.Set(false);
        if (IsAsSeen())
            Call();
        else
            emit mMainView.ShowDialog(
                QObject::tr("Somebody else has just changed what this is about. Look at it again first."), false,
                {QObject::tr("Nothing was changed")});
    });
    mUnit->Request(M_GET_UNIT_NAME);
}
