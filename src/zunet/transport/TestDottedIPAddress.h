#pragma once

#include "base/ThreadController.h"

#include <condition_variable>
#include <mutex>
#include <string>

/// Plain IPv4 only: nothing but digits and dots, so that it is safe in any text.
bool IsStringADottedIPAddress(const std::string &Text);

/// Tells whether something at an address takes ZuNet connections: connects, says goodbye and closes. One object does
/// one test, on a thread of its own, and has a result after four seconds at the latest.
class cTestDottedIPAddress : public cThreadController {
    Q_OBJECT

public:
    enum eState { eRunning = 0, eConnected = 1, eFailed = 2 };

    cTestDottedIPAddress(QObject *Parent, const std::string &Address);
    ~cTestDottedIPAddress() override;

    void Start();
    eState GetState() const;
    void WaitUntilFinished();
    /// Called by the test itself. Only the first result counts.
    void SetFinishedState(eState State);

signals:
    /// Comes from the test's thread.
    void FinishedSignal();

private:
    const std::string mAddress;
    mutable std::mutex mMutex;
    std::condition_variable mFinished;
    eState mState = eRunning;
};
