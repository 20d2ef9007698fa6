#pragma once

#include "model/protocol/EmbeddedRecall.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

#include <functional>

class cEmbeddedPatchRecallWorker;

/// The recalls that have led to each other, the last one first.
using tSteps = std::vector<nEmbeddedRecall::sStep>;
tSteps StepsIn(const cZuNetMessage &Message);

/// "Embedded Scene Recall": each of its states in a scene that is recalled recalls another scene, after its delay. That
/// happens in the background: the unit waits for nobody. A recall that can't be delivered leaves one line in the log.
class cEmbeddedPatchRecall : public cUnitObject {
public:
    /// The name is the unit's own, and follows a rename. A unit that is not in a rack recalls nothing on others.
    cEmbeddedPatchRecall(cNonVolatileStorageManager &Storage, const std::string &UnitName, bool IsInRack = true);
    ~cEmbeddedPatchRecall() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    struct sUnfinished;

    void EndWorkers(const std::function<bool(const cEmbeddedPatchRecallWorker &)> &IsOver);

    const std::string &mUnitName;
    const bool mIsInRack;
    nEmbeddedRecall::sOrder mSettings;
    /// What has led to the scene whose states come next, itself included.
    tSteps mSteps{1};
    /// A worker is named after its place: one that is done leaves a gap until those behind it are done, too.
    std::vector<std::unique_ptr<cEmbeddedPatchRecallWorker>> mWorkers;
    std::size_t mFirstToSeek = 0;
    /// By the same places: after a power cut the log tells of them.
    cStoredBlock mBlock;
    const std::span<sUnfinished> mUnfinished;
};
