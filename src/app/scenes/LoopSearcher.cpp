/*
 * Searches depth first, from the target of the new recall, for a way back to the host scene.
 * ExamineNext picks a scene and starts a reader for it; the answer comes to Follow, which adds the
 * targets found there and calls ExamineNext again. One scene is read at a time.
 */
#include "LoopSearcher.h"

using namespace nEmbeddedRecall;

cLoopSearcher::cLoopSearcher(const sConnectedUnit &Host, UWORD HostScene, const sOrder &New,
                             std::function<void(eLoopSearcherStatus)> Done)
    : mHost(Host), mHostScene(Host.NameInPaths(), HostScene), mDone(std::move(Done))
{
    mToExamine.push_back(TargetOf(New, mHostScene.first));
    ExamineNext();
}

cLoopSearcher::tScene cLoopSearcher::TargetOf(const sOrder &Recall, const std::string &Holder) const
{
    // LOCAL_UNIT means the unit whose scene holds the recall, not the host. The host's other names
    // become the one in mHostScene, or the comparison in ExamineNext would miss it.
    return {Recall.mTarget == LOCAL_UNIT     ? Holder
            : mHost.IsCalled(Recall.mTarget) ? mHostScene.first
                                             : Recall.mTarget,
            Recall.mScene};
}

void cLoopSearcher::ExamineNext()
{
    if (std::ranges::count(mToExamine, mHostScene) > 0) {
        End(LS_LOOP_DETECTED);
        return;
    }
    // Recalls that circle among other scenes would keep the search going for ever without this. It
    // also removes the scene just read.
    std::erase_if(mToExamine, [this](const tScene &Scene) { return mExamined.contains(Scene); });
    if (mToExamine.empty()) {
        End(LS_NO_LOOP);
        return;
    }
    const tScene Next = mToExamine.back();
    mExamined.insert(Next);
    mErrands.emplace_back(Next.first);
    mReader = std::make_unique<cEmbeddedRecallReader>(Next.first, Next.second,
                                                      [this, Next](const auto &Read) { Follow(Next.first, Read); });
}

void cLoopSearcher::Follow(const std::string &Holder, const std::optional<cEmbeddedRecallReader::sResult> &Read)
{
    if (!Read) {
        mMissingUnit = Holder;
        End(LS_WARNING);
        return;
    }
    for (const std::optional<sOrder> &Recall : Read->mRecalls) {
        if (!Recall) {
            End(LS_ERROR);
            return;
        }
        mToExamine.push_back(TargetOf(*Recall, Holder));
    }
    ExamineNext();
}

void cLoopSearcher::End(eLoopSearcherStatus Status)
{
    QMetaObject::invokeMethod(
        this, [Done = mDone, Status] { Done(Status); }, Qt::QueuedConnection);
}
