#pragma once

#include <QObject>

/// How far a connection has come, in percent. It never goes back.
class cConnectionProgress : public QObject {
    Q_OBJECT

public:
    int GetPercent() const { return mPercent; }
    void Restart();
    void Complete() { Raise(100); }

    /// Pages have so many values more from the unit: the first 68 percent.
    void ParamHubUpdateCallback(int Values);
    /// The rest: the channels complete in their order.
    void InputChannelCompleted(int Channel, int NumberOfChannels);

signals:
    void Changed();

private:
    void Raise(int Percent);

    int mUpdates = 0;
    int mPercent = 0;
};
