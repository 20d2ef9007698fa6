#pragma once

#include "unit/board/AudioPlayer.h"

#include <QFileInfo>
#include <QStringList>

/// A player whose track lasts until somebody stops it.
class cScriptedPlayer : public cAudioPlayer {
public:
    void Play(const QString &Path) override
    {
        mPlayed.append(QFileInfo(Path).fileName());
        mState = ePlaying;
    }
    void Pause() override { mState = ePaused; }
    void Resume() override { mState = ePlaying; }
    void Stop() override { mState = eIdle; }
    eState GetState() const override { return mState; }

    /// Names of files.
    QStringList mPlayed;

private:
    eState mState = eIdle;
};
