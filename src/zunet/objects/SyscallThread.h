#pragma once

#include <QThread>

#include <atomic>

/// Delivers every message for the objects of this process.
class cSyscallThread : public QThread {
public:
    ~cSyscallThread() override;

    void StartSyscall();
    /// Returns when the delivery in progress has finished. What is still queued
    /// stays queued; links that wait are dropped.
    void QuitSyscallAndWait();

protected:
    void run() override;

private:
    std::atomic<bool> mRunning = false;
};
