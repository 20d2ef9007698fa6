#pragma once

#include <QTimer>

#include <functional>

/// Turns a burst of wishes into one call, a while after the first of them. GUI thread.
class cCoalescer {
public:
    cCoalescer(int Milliseconds, std::function<void()> Call)
    {
        mTimer.setSingleShot(true);
        mTimer.setInterval(Milliseconds);
        mTimer.callOnTimeout(std::move(Call));
    }

    void Schedule()
    {
        if (!mTimer.isActive())
            mTimer.start();
    }

private:
    QTimer mTimer;
};
