#pragma once

#include <QTimer>

/// Ends the wait for a unit that says nothing: start() it at the beginning and at every sign of life; timeout() comes
/// when there was none for too long.
class cSilenceWatch : public QTimer {
public:
    /// The patience of watches that are made from now on.
    inline static std::chrono::milliseconds mLimit = std::chrono::seconds(30);

    explicit cSilenceWatch(QObject *Parent = nullptr) : QTimer(Parent)
    {
        setSingleShot(true);
        setInterval(mLimit);
    }
};
