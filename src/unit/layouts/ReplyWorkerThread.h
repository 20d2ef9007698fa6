#pragma once

#include "ConfigDocument.h"

#include <QFile>

#include <condition_variable>
#include <list>
#include <mutex>
#include <thread>

namespace CustomController {

/// Gives, on a thread of its own, the manager's answers for which the configuration must be read. A client gets them in
/// the order of its requests; one that reads slowly holds up nobody else. It never takes the poll lock.
///
/// A new configuration is moved over the old one, so a transfer goes on with the file that it has opened.
class cReplyWorkerThread {
public:
    using tRunners = std::map<sObjectAddress, sRunner>;

    cReplyWorkerThread(const QString &ConfigPath, UWORD ManagerHandle);
    /// What can be sent without waiting for a client still goes out.
    ~cReplyWorkerThread();

    /// Both false when the connection has let too many requests pile up.
    bool AddFullReplyToQueue(sObjectAddress Client);
    bool AddRunnerReplyToQueue(sObjectAddress Client, const sRunner &Runner, const std::vector<UWORD> &HeldResourceIds);
    /// Tells those runners to whom the scene gives other layouts than they got last.
    void SetCurrentSceneNumberAndName(const sCurrentScene &Scene, const tRunners &Runners);
    /// After this nothing that was asked for over that connection is sent: its id will be somebody else's.
    void ConnectionEnded(UWORD ConnectionId);

private:
    struct sQueueItem {
        enum eKind { FULL_CONFIG, RUNNER_CONFIG, SCENE_CHANGE };

        eKind mKind;
        sObjectAddress mClient;
        sRunner mRunner = {};
        std::vector<UWORD> mHeldResourceIds = {};
        /// Under the mutex.
        bool mCancelled = false;

        // The worker's own, once the transfer has begun.
        std::unique_ptr<QFile> mFile = {};
        std::list<sDocumentPiece> mPiecesLeft = {};
        sEnvelope mEnvelope = {};
    };
    using tItem = std::shared_ptr<sQueueItem>;

    bool Add(sQueueItem Item);
    void Run();
    /// Null when it is time to end.
    tItem WaitForItem();
    /// Sends one envelope, or one notice. False when the item is done.
    bool Serve(sQueueItem &Item);
    bool BeginTransfer(sQueueItem &Item);
    bool SendNextEnvelope(sQueueItem &Item);
    void SendSceneChange(const sQueueItem &Item);
    bool OpenUnlessAbsent(QFile &File) const;
    sCurrentScene GetCurrentScene();
    void Send(const sQueueItem &Item, UWORD Method, const auto &...Values);

    const QString mConfigPath;
    const UWORD mManagerHandle;
    cZuNetMessage mMessage;

    /// Held while a message is sent, never while the file is read.
    std::mutex mMutex;
    std::condition_variable mChanged;
    std::list<tItem> mQueue;
    bool mQuit = false;
    sCurrentScene mScene;
    /// The layouts that each runner got last.
    std::map<sObjectAddress, std::vector<int>> mRunnerLayouts;

    std::thread mThread{&cReplyWorkerThread::Run, this};
};

} // namespace CustomController
