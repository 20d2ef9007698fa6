#pragma once

#include "model/protocol/Playback.h"
#include "ui/QObjectCppOwned.h"

/// One of the unit's playback slots. It only asks for a state, and shows the one that the unit tells.
class cPlayingTrack : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString name MEMBER mName NOTIFY nameChanged)
    /// The unit's number for it: others may have the same name.
    Q_PROPERTY(int track MEMBER mTrack NOTIFY trackChanged)
    /// Of cPlayback.
    Q_PROPERTY(int channel MEMBER mChannel NOTIFY channelChanged)
    Q_PROPERTY(int playState MEMBER mPlayState NOTIFY playStateChanged)

public:
    int Number() const { return mTrack; }
    bool IsIdle() const { return mPlayState == cPlayback::Idle; }

    void Show(const nPlayback::sSlotState &State)
    {
        if (const QString Name = QString::fromStdString(State.mName); std::exchange(mName, Name) != Name)
            emit nameChanged();
        if (std::exchange(mTrack, State.mTrack) != State.mTrack)
            emit trackChanged();
        if (std::exchange(mPlayState, State.mState) != State.mState)
            emit playStateChanged();
        if (std::exchange(mChannel, State.mChannel) != State.mChannel)
            emit channelChanged();
    }

    Q_INVOKABLE void playPause() { Request(mPlayState == cPlayback::Playing ? cPlayback::Paused : cPlayback::Playing); }
    Q_INVOKABLE void stop() { Request(cPlayback::Idle); }

signals:
    void nameChanged();
    void trackChanged();
    void channelChanged();
    void playStateChanged();
    void requestStateChange(int State);

private:
    void Request(cPlayback::ePlaybackState State)
    {
        if (!IsIdle())
            emit requestStateChange(State);
    }

    QString mName;
    int mTrack = nPlayback::NO_TRACK;
    int mChannel = cPlayback::Mono1;
    int mPlayState = cPlayback::Idle;
};
