#pragma once

#include "app/context/MainView.h"
#include "app/finding/DiscoveryObject.h"
#include "app/finding/DottedIPAddressConnectionCheck.h"
#include "app/hub/UnitMirror.h"
#include "app/hub/UnitUpload.h"
#include "model/protocol/Update.h"

#include <QTimer>
#include <QUrl>

/// Updates the firmware of a unit that the program is not connected to: finds it, uploads a package, waits for the
/// user's word, and after the unit's restart tells what runs there. One update at a time; all of its properties
/// change together.
class cUpdaterBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(bool hasPackagedFirmware READ hasPackagedFirmware CONSTANT)
    Q_PROPERTY(QString unitName MEMBER mUnitName NOTIFY changed)
    Q_PROPERTY(int unitBeingUpdatedType READ unitBeingUpdatedType NOTIFY changed)
    Q_PROPERTY(QString unitTypeString READ unitTypeString NOTIFY changed)
    Q_PROPERTY(QString updateStatus READ updateStatus NOTIFY changed)
    /// 0 to 1.
    Q_PROPERTY(float uploadProgress READ uploadProgress NOTIFY changed)
    Q_PROPERTY(int uploadNoProgressSeconds MEMBER mSilentSeconds NOTIFY changed)
    Q_PROPERTY(bool finishedUpload READ finishedUpload NOTIFY changed)
    Q_PROPERTY(QString currentUnitFirmwareVersion MEMBER mCurrentUnit NOTIFY changed)
    Q_PROPERTY(QString currentM4FirmwareVersion MEMBER mCurrentController NOTIFY changed)
    Q_PROPERTY(QString uploadedUnitFirmwareVersion MEMBER mUploadedUnit NOTIFY changed)
    Q_PROPERTY(QString uploadedM4FirmwareVersion MEMBER mUploadedController NOTIFY changed)
    Q_PROPERTY(bool unitBeingUpdatedIsDevMode READ unitBeingUpdatedIsDevMode NOTIFY changed)
    Q_PROPERTY(bool isDowngrade READ isDowngrade NOTIFY changed)
    Q_PROPERTY(bool readyToUpdate READ readyToUpdate NOTIFY changed)
    /// Seconds since the confirmation.
    Q_PROPERTY(int updateProgressElapsed MEMBER mRestartSeconds NOTIFY changed)
    Q_PROPERTY(bool updateSuccessful READ updateSuccessful NOTIFY changed)
    Q_PROPERTY(bool updateFailed READ updateFailed NOTIFY changed)

public:
    explicit cUpdaterBackend(cMainView &MainView);

    bool hasPackagedFirmware() const;
    int unitBeingUpdatedType() const { return mUnitType; }
    QString unitTypeString() const;
    QString updateStatus() const { return mStatus; }
    float uploadProgress() const { return mUpload ? mUpload->Progress() : 0; }
    bool finishedUpload() const { return mPhase >= eReady; }
    bool unitBeingUpdatedIsDevMode() const { return !mCurrentUnit.contains("- Rev."); }
    bool isDowngrade() const;
    bool readyToUpdate() const { return mPhase == eReady; }
    bool updateSuccessful() const { return mPhase == eSucceeded; }
    bool updateFailed() const { return mPhase == eFailed; }

    /// Answers with dottedAddressChecked, unless the update is cancelled before.
    Q_INVOKABLE void checkDottedAddress(const QString &UnitName);
    Q_INVOKABLE void uploadPackagedFirmware(const QString &UnitName, const QString &AdminPassword);
    Q_INVOKABLE void uploadFirmware(const QString &UnitName, const QUrl &Location, const QString &AdminPassword);
    Q_INVOKABLE void confirmUpdate();
    /// A unit that has been told to update is left to it.
    Q_INVOKABLE void cancelUpdate();
    Q_INVOKABLE void reestablishConnectionAfterUpdate();

    /// Once a second while an update runs.
    void ProgressTick();

signals:
    void changed();
    void dottedAddressChecked(bool reachable);

private:
    enum ePhase { eIdle, eFinding, eLinking, eUploading, eReady, eRestarting, eVerifying, eSucceeded, eFailed };

    void UploadFirmwareFile(const QString &UnitName, const QString &Path, const QString &AdminPassword);
    void FindUnit(UBYTE Attempts, void (cUpdaterBackend::*Then)());
    void LinkToUnit();
    void StartUploadOnceLinked();
    void UploadProgressed();
    void ReadyToBegin(const nUpdate::sVersions &Versions);
    void CannotBegin(const QString &Reason);
    void UploadFailed(const QString &Reason);
    void ConnectionEnded();
    void AskForOutcome();
    void JudgeStatus(const nUpdate::sStatus &Status);
    void JudgeSilentUnit();
    void Enter(ePhase Phase, const QString &Status);
    /// Lets go of the unit, which drops a package that it has not been told to install.
    void Release();
    std::string UploaderPath() const;

    cMainView &mMainView;
    ePhase mPhase = eIdle;
    QString mStatus;
    QString mUnitName;
    nZemUnitType::eZemUnitType mUnitType = nZemUnitType::NUMBER_OF_ZEM_UNIT_TYPES;
    /// Tells the updated unit from others that have its name or IP address in another network.
    std::string mMACAddress;
    /// Empty for the package that comes with the program.
    QString mPath;
    ULONG mDigest = 0;
    QString mCurrentUnit;
    QString mCurrentController;
    QString mUploadedUnit;
    QString mUploadedController;
    int mSilentSeconds = 0;
    int mRestartSeconds = 0;

    QTimer mSeconds;
    QTimer mLinkWatch;
    std::optional<cUnitMirror> mMirror;
    // Shared with nobody: what these have signalled ends with them.
    std::shared_ptr<cDottedIPAddressConnectionCheck> mAddressCheck;
    std::shared_ptr<cPollLocked<cDiscoveryObject>> mDiscovery;
    std::shared_ptr<cUnitUpload> mUpload;
};
