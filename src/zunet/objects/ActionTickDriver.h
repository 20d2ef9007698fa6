#pragma once

#include "NetObject.h"

#include <QThread>

#include <atomic>

/// While false no tick is posted.
void SyscallSetStartTicks(bool StartTicks);
bool SyscallGetStartTicks();

/// Called on every tick of the timer, before the tick is posted.
class cActionTickParent {
public:
    virtual ~cActionTickParent() = default;
    virtual void TickTimerEvent() = 0;
};

/// Posts the tick that paces the periodic work of net objects, every 20 ms. When the syscall thread falls behind, ticks
/// are dropped: at most two are ever under way.
class cActionTickDriver : public QThread {
public:
    static constexpr int TICK_MILLISECONDS = 20;

    /// Posts a first tick at once.
    explicit cActionTickDriver(cActionTickParent *Parent = nullptr);
    ~cActionTickDriver() override;

    void StartTimer() { start(); }
    /// What the timer does.
    void TickMe();

protected:
    void run() override;

private:
    void PostSyscallTick();

    cActionTickParent *const mParent;
    cZuNetMessage mTickMessage;
    std::atomic<int> mOutstandingTicks = 0;
    /// Hears of the ticks that were delivered.
    std::unique_ptr<cNetObject> mListener;
};
