#pragma once

#include "EmbeddedRecallReader.h"

#include "app/context/ConnectedUnit.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/TemporaryConnection.h"

#include <list>
#include <set>

namespace nEmbeddedRecall {
Q_NAMESPACE

enum eLoopSearcherStatus {
    LS_NO_LOOP,
    /// Not all units could be asked.
    LS_WARNING,
    LS_LOOP_DETECTED,
    /// A scene holds an entry that can't be understood.
    LS_ERROR
};
Q_ENUM_NS(eLoopSearcherStatus)

/// Follows embedded recalls from unit to unit, to tell whether a new one would lead back to the scene of the connected
/// unit that is to hold it. Deleting it cancels. GUI thread.
class cLoopSearcher : public QObject {
public:
    /// Done comes once, from the event loop, and may delete the searcher.
    cLoopSearcher(const sConnectedUnit &Host, UWORD HostScene, const sOrder &New,
                  std::function<void(eLoopSearcherStatus)> Done);

    /// Who could not be asked, with LS_WARNING.
    const std::string &MissingUnit() const { return mMissingUnit; }

private:
    /// A unit as readers name it, and a scene.
    using tScene = std::pair<std::string, UWORD>;

    tScene TargetOf(const sOrder &Recall, const std::string &Holder) const;
    void ExamineNext();
    void Follow(const std::string &Holder, const std::optional<cEmbeddedRecallReader::sResult> &Read);
    void End(eLoopSearcherStatus Status);

    const sConnectedUnit &mHost;
    const tScene mHostScene;
    const std::function<void(eLoopSearcherStatus)> mDone;
    /// The last one is next.
    std::vector<tScene> mToExamine;
    std::set<tScene> mExamined;
    /// Until the search ends, so that it connects each unit once.
    std::list<cPollLocked<cErrand>> mErrands;
    std::unique_ptr<cEmbeddedRecallReader> mReader;
    std::string mMissingUnit;
};

} // namespace nEmbeddedRecall
