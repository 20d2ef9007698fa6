#pragma once

#include <QThread>

/// What runs on the thread of a cThreadController. It is deleted on that thread
/// when the thread ends.
class cThreadWorker : public QObject {
    Q_OBJECT

public slots:
    /// The first call on the new thread.
    virtual void InitOnThread() { }
};

/// Owns a thread and hands it a worker. Deleting the controller ends the thread
/// and waits for it.
class cThreadController : public QObject {
    Q_OBJECT

public:
    explicit cThreadController(QThread::Priority Priority);
    ~cThreadController() override;

    void SetThreadWorkerAndStartThread(cThreadWorker *Worker);

protected:
    QThread mThread;

private:
    const QThread::Priority mPriority;
};
