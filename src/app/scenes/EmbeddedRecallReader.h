#pragma once

#include "app/finding/DottedIPAddressConnectionCheck.h"
#include "app/hub/UnitMirror.h"
#include "model/protocol/EmbeddedRecall.h"
#include "model/scenes/SceneUploaderDownloader.h"

#include <QTimer>

/// Asks a unit, this one or another, which embedded recalls one of its scenes holds. Nothing waits for it, and deleting
/// it cancels. GUI thread.
class cEmbeddedRecallReader : public QObject {
public:
    /// How long a unit that has been asked may say nothing. Behind a slow line it does so for seconds after each gap.
    inline static std::chrono::milliseconds mLimit = std::chrono::seconds(30);

    struct sResult {
        /// In their order in the scene; none for one that can't be understood.
        std::vector<std::optional<nEmbeddedRecall::sOrder>> mRecalls;
    };
    /// None when the unit can't be reached, refuses or is silent.
    using fDone = std::function<void(const std::optional<sResult> &)>;

    /// Unit is a name or an address, and empty for the unit of this process. Done comes once, from the event loop, and
    /// may delete the reader.
    cEmbeddedRecallReader(const std::string &Unit, UWORD Scene, fDone Done);

private:
    void Ask();
    void TakePart(const cZuNetMessage &Part);
    void End(std::optional<sResult> Result);

    const std::string mUnit;
    const UWORD mSceneNumber;
    fDone mDone;
    std::optional<cDottedIPAddressConnectionCheck> mAddressCheck;
    QTimer mTimeLimit;
    cUnitScene mScene;
    cSceneUploaderDownloader mTransfer{mScene};
    std::optional<cUnitMirror> mSceneManager;
};
