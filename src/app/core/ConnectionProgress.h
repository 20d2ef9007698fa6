#pragma once

#include <QObject>

#include <atomic>

/// How far a connection has come, in percent. It never goes back.
class cConnectionProgress : public QObject {
    Q_OBJECT

public:
    int GetPercent() const { return mPercent; }
    void Restart();
    void Complete() { Raise(100); }

    /// Called on the syscall thread for each value that the unit tells: the first 68 percent.
    void ParamHubUpdateCallback();
    /// The rest: the channels complete in their order.
    void InputChannelCompleted(int Channel, int NumberOfChannels);

signals:
    void Changed();

private:
    void Raise(int Percent);

    std::atomic<int> mUpdates = 0;
    int mPercent = 0;
};
