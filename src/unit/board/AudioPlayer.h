#pragma once

#include <QString>

/// Plays one audio file at a time into the unit's playback channels. On a desktop nothing sounds: it stays idle.
class cAudioPlayer {
public:
    enum eState { ePlaying = 0, ePaused = 1, eIdle = 2 };

    virtual ~cAudioPlayer() = default;
    virtual void Play(const QString & /*Path*/) { }
    virtual void Pause() { }
    virtual void Resume() { }
    virtual void Stop() { }
    virtual eState GetState() const { return eIdle; }
};
