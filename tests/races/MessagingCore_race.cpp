// Several threads build objects, post, link, connect and disconnect at once. Helgrind watches.

#include "zunet/LiveMessagingCore.h"
#include "zunet/transport/NetworkConnection.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QCoreApplication>

#include <thread>

namespace {

constexpr int THREADS = 3;
constexpr int ROUNDS = 4;
constexpr UWORD VALUE = PARAMETER_BASE;

/// Keeps one value, tells its subscribers of changes and lets other threads wait for one.
class cValueObject : public cNetObject {
public:
    explicit cValueObject(const std::string &Name) : cNetObject(Name, 1, true) { }
    // Unregisters here and not in the base class, while mMutex and mChanged still exist for a
    // message that is being handled.
    ~cValueObject() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod != VALUE) {
            cNetObject::EntrypointMessage(Message);
            return;
        }
        // Subscribers are told before the value is stored and without holding mMutex. Whoever
        // returns from WaitFor() therefore knows that this call is over.
        InformOtherObjects(Message);
        std::lock_guard Lock(mMutex);
        mValue = Message.GetDataBufferUWORD(0);
        mChanged.notify_all();
    }
    void ActionTick() override { }
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD) override
    {
        // A new subscriber starts with the present value and need not wait for the next change.
        SendValues(ConnectionId, Handle, DestinationMethod, mValue);
    }

    // Waits for exactly this value. One that is overwritten before the waiting thread wakes up is
    // missed, so wait only for the last value sent.
    void WaitFor(UWORD Value)
    {
        std::unique_lock Lock(mMutex);
        mChanged.wait(Lock, [&] { return mValue == Value; });
    }

private:
    std::mutex mMutex;
    std::condition_variable mChanged;
    UWORD mValue = 0;
};

void Send(const cNetObject &Object, UWORD Value)
{
    cZuNetMessage Message;
    Message.SetValues(Value);
    Message.mConnectionId = LOCAL_CONNECTION;
    Message.mDestination = Object.GetHandle();
    Message.mMethod = VALUE;
    SyscallSendMessage(Message);
}

void Open(const std::string &Host)
{
    cPollLock Lock;
    NetworkOpenConnection(Host);
}

void Leave(const std::string &Host)
{
    cPollLock Lock;
    NetworkLeaveHost(Host);
}

/// The process is its own peer, under another address for each thread.
void Work(int Thread, cNetworkConnection &Network)
{
    const std::string Host = "127.0.0." + std::to_string(Thread + 2);
    const std::string Source = "Source " + std::to_string(Thread), Copy = "Copy " + std::to_string(Thread);
    const std::string ShortlyNeeded = "127.0.1." + std::to_string(Thread + 2);
    for (int Round = 1; Round <= ROUNDS; ++Round) {
        // The attempt ends before, while or after nobody needs it any more.
        Open(ShortlyNeeded);
        // The pause grows from 10 to 40 ms over the rounds, to meet the attempt at different
        // stages.
        std::this_thread::sleep_for(std::chrono::milliseconds(Round * 10));
        Leave(ShortlyNeeded);
        std::unique_ptr<cValueObject> SourceObject, CopyObject;
        {
            cPollLock Lock;
            SourceObject = std::make_unique<cValueObject>(Source);
            CopyObject = std::make_unique<cValueObject>(Copy);
        }
        // The source path names a host and the destination does not, so values take the way over
        // the network back into this process.
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = VALUE,
                                              .mDestParam = VALUE,
                                              .mSourcePath = Host + "/" + Source,
                                              .mDestinationPath = Copy,
                                              .mSync = true},
                                             true);
        for (UWORD Value = 0; Value < 100; ++Value)
            Send(*SourceObject, Value);
        // Lies outside the 0 to 99 sent before and differs in each round (1001 to 1004), so the
        // wait below can only end with this message.
        Send(*SourceObject, UWORD(1000 + Round));
        CopyObject->WaitFor(UWORD(1000 + Round));
        // The main thread and this one both want to take it down.
        Network.DisconnectFromHost(Host);
        Network.ImmediateDisconnectFromHost(Host);
        cPollLock Lock;
        // Reset by hand while the lock is held. Lock is declared after the two pointers and would
        // be released before they destroyed their objects.
        SourceObject.reset();
        CopyObject.reset();
    }
}

} // namespace

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    cLiveMessagingCore Core;
    const cZuNetTCPServer Server;
    Core.Start();

    std::vector<std::thread> Threads;
    // The index is captured by value, since the loop changes it while the threads start.
    for (int i = 0; i < THREADS; ++i)
        Threads.emplace_back([&, i] { Work(i, Core.GetNetwork()); });
    // Joining needs a thread of its own because the main thread has to run the event loop
    // meanwhile. The queued call makes quit run in that loop, even if the threads finish before it
    // starts.
    std::thread Waiter([&] {
        for (std::thread &Thread : Threads)
            Thread.join();
        QMetaObject::invokeMethod(&Application, &QCoreApplication::quit, Qt::QueuedConnection);
    });
    Application.exec();
    Waiter.join();
    // The end comes while connections are being opened.
    for (const char *Host : {"10.20.30.99", "127.0.0.9"})
        Open(Host);
}
