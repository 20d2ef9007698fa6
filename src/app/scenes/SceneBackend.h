#pragma once

#include "SceneRequests.h"

/// One preset: its row in the list, and what the user can do with it. What the unit refuses is said in a dialog.
class cSceneBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int sceneNumber READ sceneNumber CONSTANT)
    /// Both show what was written at once, and the old text again when the unit refuses it.
    Q_PROPERTY(QString name READ name WRITE setNameFromUI NOTIFY nameChanged)
    Q_PROPERTY(QString description READ description WRITE setDescriptionFromUI NOTIFY descriptionChanged)
    /// Changes when the unit says so.
    Q_PROPERTY(bool locked READ locked WRITE setLockedFromUI NOTIFY lockedChanged)
    Q_PROPERTY(bool hasData READ hasData NOTIFY hasDataChanged)
    Q_PROPERTY(bool hasEmbeddedRecall READ hasEmbeddedRecall NOTIFY hasEmbeddedRecallChanged)
    Q_PROPERTY(bool hasExternalControl READ hasExternalControl NOTIFY hasExternalControlChanged)
    Q_PROPERTY(bool hasTrackPlayback READ hasTrackPlayback NOTIFY hasTrackPlaybackChanged)
    Q_PROPERTY(bool hasAllFiltersSet READ hasAllFiltersSet NOTIFY hasAllFiltersSetChanged)
    /// The track that it plays is not on the unit. Which one it is no header tells: whoever reads this has it asked
    /// for.
    Q_PROPERTY(bool lacksTrack READ lacksTrack NOTIFY lacksTrackChanged)

public:
    cSceneBackend(cPageContext &Context, cSceneRequests &Requests, cSceneRequests &LookUps, UWORD Scene)
        : mContext(Context), mRequests(Requests), mLookUps(LookUps), mScene(Scene)
    {
    }

    int sceneNumber() const { return mScene; }
    QString name() const { return QString::fromStdString(mHeader.mName); }
    QString description() const { return QString::fromStdString(mHeader.mComment); }
    bool locked() const { return mHeader.mIsLocked; }
    bool hasData() const { return mHeader.mHasData; }
    bool hasEmbeddedRecall() const { return mHeader.mHasEmbeddedRecall; }
    bool hasExternalControl() const { return mHeader.mHasExternalControl; }
    bool hasTrackPlayback() const { return mHeader.mHasTrackPlayback; }
    bool hasAllFiltersSet() const { return mHeader.mAreAllFiltersSet; }
    bool lacksTrack();

    void setNameFromUI(const QString &Name);
    void setDescriptionFromUI(const QString &Description);
    void setLockedFromUI(bool Locked);
    Q_INVOKABLE void store();
    Q_INVOKABLE void recall() { emit RecallWanted(); }
    Q_INVOKABLE void deleteScene();

    void Update(cSceneHeader Header);
    /// By which the user knows what he is about to replace.
    auto Contents() const { return mHeader.mHasData ? std::optional(mHeader.mName) : std::nullopt; }

    // What a preset does when it is recalled are states of objects. Failure is a sentence with %1 for its number.

    /// Gives the object a state, and the preset takes it.
    void AddObject(cSceneRequests::sCommand State, const QString &Failure)
    {
        AddObject(
            State.mObject, [State] { return State.mMessage; }, Failure);
    }
    /// The same with a state that is made only when its turn has come.
    void AddObject(const std::string &Object, std::function<cZuNetMessage()> State, const QString &Failure);
    void RemoveObject(const std::string &Object, const QString &Failure);
    /// Refused when the preset does not hold the object.
    void GetObject(const std::string &Object, cSceneRequests::fEnded Ended)
    {
        GetObject(mRequests, Object, std::move(Ended));
    }

    void Tell(const QString &Failure, const QString &Reason = {});

signals:
    void nameChanged();
    void descriptionChanged();
    void lockedChanged();
    void hasDataChanged();
    void hasEmbeddedRecallChanged();
    void hasExternalControlChanged();
    void hasTrackPlaybackChanged();
    void hasAllFiltersSetChanged();
    void lacksTrackChanged();

    void RecallWanted();
    /// The unit has done it.
    void Stored();

private:
    void GetObject(cSceneRequests &Requests, const std::string &Object, cSceneRequests::fEnded Ended);
    void SetText(std::string cSceneHeader::*Field, const std::string &Text, UWORD Method, const QString &Failure);
    void Change(cZuNetMessage Request, const QString &Failure, std::function<cSceneRequests::sCommand()> Before = {},
                std::function<void()> Done = {});
    /// Shows the header that the unit holds, and tells the user what has failed and why.
    void Fail(const QString &Failure, cSceneRequests::eOutcome Outcome);

    cPageContext &mContext;
    cSceneRequests &mRequests;
    cSceneRequests &mLookUps;
    const UWORD mScene;
    cSceneHeader mHeader;
    /// As the unit has told it last.
    std::optional<UWORD> mTrack;
    bool mIsTrackAskedFor = false;
    /// Texts of the user that the unit has not answered yet. A header that comes before the answer does not know them.
    std::deque<std::pair<std::string cSceneHeader::*, std::string>> mEdits;
};
