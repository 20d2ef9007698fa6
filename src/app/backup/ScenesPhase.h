#pragma once

#include "BackupPhase.h"

#include "model/scenes/ScenesArchiverRestorer.h"
#include "zunet/objects/PollLocked.h"

#include <QTimer>

class cPageContext;

/// The stored scenes and the current settings.
class cScenesPhase : public cBackupPhase {
    Q_OBJECT

public:
    explicit cScenesPhase(cPageContext &Context);

    sShare GetShare(const sBackupJob &) const override { return {.mWork = NUMBER_OF_SCENES}; }
    void Start(const sBackupJob &Job) override;
    double GetProgress() const override;
    QString StateOfUnit() const override;

private:
    void Check();
    QString ErrorText() const;

    cPageContext &mContext;
    bool mRestore = false;
    /// After a failure it still knows how far it came.
    std::optional<cPollLocked<cScenesArchiverRestorer>> mArchiver;
    QTimer mTimer;
};
