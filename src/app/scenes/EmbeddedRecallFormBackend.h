#pragma once

#include "LoopSearcher.h"
#include "SceneBackend.h"

#include "ui/drivers/QtSignalSlotContinuousControllerDriver.h"
#include "zunet/transport/MultiUnitFinder.h"

/// A row of the list of a scene's embedded recalls.
class cEmbeddedRecallInfo : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString unitName MEMBER mUnitName CONSTANT)
    Q_PROPERTY(QString sceneName MEMBER mSceneName CONSTANT)
    /// In 1/256 s.
    Q_PROPERTY(int delayTime MEMBER mDelay CONSTANT)

public:
    cEmbeddedRecallInfo(const nEmbeddedRecall::sOrder &Recall, int Place)
        : mUnitName(cMultiUnitFinder::NameOf(QByteArray::fromStdString(Recall.mTarget))),
          mSceneName(tr("Preset %1").arg(Recall.mScene + 1)), mDelay(Recall.mDelay), mPlace(Place)
    {
    }

    const QString mUnitName;
    const QString mSceneName;
    const int mDelay;
    /// Among those of the scene, which may have some that no row shows.
    const int mPlace;
};

/// Lists the embedded recalls of one preset, the host, and adds and removes them. It works from initialise to close.
class cEmbeddedRecallFormBackend : public cQObjectCppOwned {
    Q_OBJECT
    /// "This Zem", "Custom" for one that is given by its address, and the others on the network. Behind a name that
    /// several have stands the address. The chosen one stays when it is no longer seen.
    Q_PROPERTY(QStringList unitNames READ unitNames NOTIFY unitNamesChanged)
    Q_PROPERTY(int currentIndex READ currentIndex NOTIFY currentIndexChanged)
    Q_PROPERTY(QString customIpAddress READ customIpAddress WRITE setCustomIpAddress NOTIFY customIpAddressChanged)
    /// From 1.
    Q_PROPERTY(QObject *sceneNumberDriver READ sceneNumberDriver CONSTANT)
    Q_PROPERTY(QObject *delayControlDriver READ delayControlDriver CONSTANT)
    /// As the chosen unit calls it.
    Q_PROPERTY(QString selectedSceneName READ selectedSceneName NOTIFY selectedSceneNameChanged)
    Q_PROPERTY(QObject *embeddedRecalls READ embeddedRecalls CONSTANT)
    /// The list is not yet what the unit holds.
    Q_PROPERTY(bool reading READ reading NOTIFY readingChanged)
    Q_PROPERTY(bool searching READ searching NOTIFY searchingChanged)

public:
    cEmbeddedRecallFormBackend(cPageContext &Context, cSceneRequests &Requests,
                               const QQmlObjectListModel<cSceneBackend> &Scenes);

    Q_INVOKABLE void initialise();
    Q_INVOKABLE void setHostScene(int Scene);
    /// Cancels a search, and lets go of other units.
    Q_INVOKABLE void close();

    QStringList unitNames() const { return mUnitNames; }
    int currentIndex() const { return mCurrentIndex; }
    Q_INVOKABLE void newUnitSelected(int Index);
    QString customIpAddress() const { return mCustomAddress; }
    void setCustomIpAddress(const QString &Address);
    Q_INVOKABLE bool unitNameConflict(const QString &UnitName) const;
    Q_INVOKABLE bool customAddressIsThisUnit() const { return mContext.mUnit.IsCalled(mCustomAddress.toStdString()); }
    cQtSignalSlotContinuousControllerDriver *sceneNumberDriver() { return &mSceneNumber; }
    cQtSignalSlotContinuousControllerDriver *delayControlDriver() { return &mDelay; }
    QString selectedSceneName() const;

    QQmlObjectListModel<cEmbeddedRecallInfo> *embeddedRecalls() { return &mRecalls; }
    bool reading() const { return mReading; }
    bool searching() const { return mSearcher != nullptr; }

    /// Both for the entry that the drivers and one of unitNames make up. The search answers with loopsChecked.
    Q_INVOKABLE void checkForLoops(int HostScene, const QString &UnitName);
    Q_INVOKABLE void storeEmbeddedRecall(int HostScene, const QString &UnitName);
    Q_INVOKABLE void deleteEmbeddedRecall(int HostScene, int Index);

signals:
    void unitNamesChanged();
    void currentIndexChanged();
    void customIpAddressChanged();
    void selectedSceneNameChanged();
    void readingChanged();
    /// The list is empty, whatever the unit holds.
    void fetchFailed();
    void searchingChanged();
    /// An eLoopSearcherStatus, and the unit that could not be asked.
    void loopsChecked(int status, const QString &missingUnit);

private:
    void PopulateUnitsCombo();
    std::string TargetOf(const QString &UnitName) const;
    void FetchNamesOf(const std::string &Unit);
    nEmbeddedRecall::sOrder NewRecall(const QString &UnitName) const;
    void CheckRemoval(int HostScene);
    void ReadHost();
    void ShowRecalls(const std::optional<cEmbeddedRecallReader::sResult> &Read);
    void SetReading(bool Reading);

    cPageContext &mContext;
    cSceneRequests &mRequests;
    const QQmlObjectListModel<cSceneBackend> &mScenes;

    QStringList mUnitNames;
    /// What a recall holds for each of them, and for those that have gone.
    std::map<QString, std::string> mTargets;
    int mCurrentIndex = 0;
    QString mCustomAddress;
    std::unique_ptr<cDottedIPAddressConnectionCheck> mAddressCheck;
    std::optional<cPollLocked<cErrand>> mErrand;
    /// Of the chosen unit, unless it is this one.
    std::unique_ptr<cSceneNameBackend> mOtherNames;
    cQtSignalSlotContinuousControllerDriver mSceneNumber;
    cQtSignalSlotContinuousControllerDriver mDelay;

    /// -1 for none.
    int mHostScene = -1;
    QQmlObjectListModel<cEmbeddedRecallInfo> mRecalls{this};
    /// How many recalls the host has, those that no row shows included.
    std::size_t mRecallsOfHost = 0;
    bool mReading = false;
    std::unique_ptr<cEmbeddedRecallReader> mReader;
    std::unique_ptr<cEmbeddedRecallReader> mRemovalReader;
    std::unique_ptr<nEmbeddedRecall::cLoopSearcher> mSearcher;
};
