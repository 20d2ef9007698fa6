#include "ReplyWorkerThread.h"

#include "base/Trace.h"
#include "zunet/objects/ConnectionTable.h"
#include "zunet/objects/Syscall.h"
#include "zunet/transport/MultiUnitFinder.h"

namespace CustomController {

namespace {

constexpr std::chrono::milliseconds CONGESTION_PAUSE{5};
constexpr int MOST_ITEMS_OF_A_CONNECTION = 1000;

std::map<QString, QString> AddressesOfFoundUnits()
{
    std::map<QString, QString> Addresses;
    for (const sUnit &Unit :
         gMultiUnitFinder ? gMultiUnitFinder->GetFoundUnitsOfFindString("Varrow Find") : QList<sUnit>())
        Addresses[Unit.mUnitName] = Unit.mAddress.toString();
    return Addresses;
}

} // namespace

cReplyWorkerThread::cReplyWorkerThread(const QString &ConfigPath, UWORD ManagerHandle)
    : mConfigPath(ConfigPath), mManagerHandle(ManagerHandle)
{
}

cReplyWorkerThread::~cReplyWorkerThread()
{
    {
        std::lock_guard Lock(mMutex);
        mQuit = true;
        mChanged.notify_one();
    }
    mThread.join();
}

bool cReplyWorkerThread::AddFullReplyToQueue(sObjectAddress Client)
{
    std::lock_guard Lock(mMutex);
    return Add({sQueueItem::FULL_CONFIG, Client});
}

bool cReplyWorkerThread::AddRunnerReplyToQueue(sObjectAddress Client, const sRunner &Runner,
                                               const std::vector<UWORD> &HeldResourceIds)
{
    std::lock_guard Lock(mMutex);
    return Add({sQueueItem::RUNNER_CONFIG, Client, Runner, HeldResourceIds});
}

void cReplyWorkerThread::SetCurrentSceneNumberAndName(const sCurrentScene &Scene, const tRunners &Runners)
{
    std::lock_guard Lock(mMutex);
    mScene = Scene;
    mQueue.remove_if([](const tItem &Item) { return Item->mCancelled = Item->mKind == sQueueItem::SCENE_CHANGE; });
    for (const auto &[Client, Runner] : Runners)
        Add({sQueueItem::SCENE_CHANGE, Client, Runner});
}

void cReplyWorkerThread::ConnectionEnded(UWORD ConnectionId)
{
    std::lock_guard Lock(mMutex);
    mQueue.remove_if([&](const tItem &Item) { return Item->mCancelled = Item->mClient.mConnectionId == ConnectionId; });
    std::erase_if(mRunnerLayouts, [&](const auto &Entry) { return Entry.first.mConnectionId == ConnectionId; });
}

bool cReplyWorkerThread::Add(sQueueItem Item)
{
    const auto IsBeside = [&](const tItem &Other) {
        return Other->mClient.mConnectionId == Item.mClient.mConnectionId;
    };
    if (std::ranges::count_if(mQueue, IsBeside) >= MOST_ITEMS_OF_A_CONNECTION)
        return false;
    mQueue.push_back(std::make_shared<sQueueItem>(std::move(Item)));
    mChanged.notify_one();
    return true;
}

void cReplyWorkerThread::Run()
{
    while (const tItem Item = WaitForItem()) {
        if (Serve(*Item))
            continue;
        std::lock_guard Lock(mMutex);
        mQueue.remove(Item);
    }
}

cReplyWorkerThread::tItem cReplyWorkerThread::WaitForItem()
{
    for (std::unique_lock Lock(mMutex);;) {
        // Only the oldest item of each connection may go on.
        std::set<UWORD> Seen;
        for (const tItem &Item : mQueue) {
            const UWORD ConnectionId = Item->mClient.mConnectionId;
            if (Seen.insert(ConnectionId).second && !NetworkIsCongested(ConnectionId))
                return Item;
        }
        if (mQuit)
            return nullptr;
        if (mQueue.empty())
            mChanged.wait(Lock);
        else
            mChanged.wait_for(Lock, CONGESTION_PAUSE);
    }
}

void cReplyWorkerThread::Send(const sQueueItem &Item, UWORD Method, const auto &...Values)
{
    mMessage.SetValues(Values...);
    mMessage.mConnectionId = Item.mClient.mConnectionId;
    mMessage.mDestination = Item.mClient.mHandle;
    mMessage.mSource = mManagerHandle;
    mMessage.mMethod = Method;
    std::lock_guard Lock(mMutex);
    if (!Item.mCancelled)
        SyscallSendMessage(mMessage);
}

bool cReplyWorkerThread::Serve(sQueueItem &Item)
{
    if (Item.mKind == sQueueItem::SCENE_CHANGE) {
        SendSceneChange(Item);
        return false;
    }
    if ((Item.mFile || BeginTransfer(Item)) && SendNextEnvelope(Item))
        return Item.mEnvelope.mPart++ != Item.mEnvelope.mLast;
    Send(Item, M_REPLY_FAIL);
    return false;
}

bool cReplyWorkerThread::OpenUnlessAbsent(QFile &File) const
{
    File.setFileName(mConfigPath);
    if (!File.exists() || File.open(QFile::ReadOnly))
        return true;
    ERR_TRACE("Could not open custom controller config file");
    return false;
}

sCurrentScene cReplyWorkerThread::GetCurrentScene()
{
    std::lock_guard Lock(mMutex);
    return mScene;
}

bool cReplyWorkerThread::BeginTransfer(sQueueItem &Item)
{
    Item.mFile = std::make_unique<QFile>();
    if (!OpenUnlessAbsent(*Item.mFile))
        return false;
    const qint64 FileSize = Item.mFile->isOpen() ? Item.mFile->size() : 0;
    std::optional Document = sRunnerDocument{{}, {{.mLength = FileSize}}};
    if (Item.mKind == sQueueItem::RUNNER_CONFIG) {
        if (FileSize > 0)
            Document = CutRunnerDocument(*Item.mFile, Item.mRunner, GetCurrentScene(), Item.mHeldResourceIds,
                                         AddressesOfFoundUnits());
        if (!Document)
            return false;
        std::lock_guard Lock(mMutex);
        if (!Item.mCancelled)
            mRunnerLayouts[Item.mClient] = Document->mLayoutIndices;
    }
    qint64 Size = 0;
    for (const sDocumentPiece &Piece : Document->mPieces) {
        Size += Piece.mLength;
        if (Piece.mLength > 0)
            Item.mPiecesLeft.push_back(Piece);
    }
    Item.mEnvelope.mLast = sEnvelope::LastPartOf(Size);
    return true;
}

bool cReplyWorkerThread::SendNextEnvelope(sQueueItem &Item)
{
    QByteArray &Content = Item.mEnvelope.mContent;
    for (Content.clear(); Content.size() < sEnvelope::FULL && !Item.mPiecesLeft.empty();) {
        sDocumentPiece &Piece = Item.mPiecesLeft.front();
        const int Length = int(std::min<qint64>(Piece.mLength, sEnvelope::FULL - Content.size()));
        QByteArray Bytes = Piece.mText.mid(int(Piece.mPosition), Length);
        if (Piece.mText.isEmpty() && Item.mFile->seek(Piece.mPosition))
            Bytes = Item.mFile->read(Length);
        if (Bytes.size() != Length) {
            ERR_TRACE("Problem sending file %d %d %d", Item.mEnvelope.mPart, Item.mEnvelope.mLast, Item.mFile->atEnd());
            return false;
        }
        Content += Bytes;
        Piece.mPosition += Length;
        if ((Piece.mLength -= Length) == 0)
            Item.mPiecesLeft.pop_front();
    }
    Send(Item, M_REPLY_OK, Item.mEnvelope);
    return true;
}

void cReplyWorkerThread::SendSceneChange(const sQueueItem &Item)
{
    QFile File;
    std::vector<int> Matching;
    if (OpenUnlessAbsent(File) && File.isOpen())
        Matching = ChooseLayouts(File, Item.mRunner, GetCurrentScene()).value_or(sLayoutChoice()).mIndices;
    {
        std::lock_guard Lock(mMutex);
        const auto Sent = mRunnerLayouts.find(Item.mClient);
        if (Sent == mRunnerLayouts.end() ? Matching.empty() : Matching == Sent->second)
            return;
    }
    Send(Item, M_SCENE_CHANGED);
}

} // namespace CustomController
