/*
 * Compares messages to an object with Qt's queued signals, and measures how long the poll lock
 * takes while the syscall thread is busy. First the main thread posts a fixed number of values and
 * waits until the receiving side has counted them. Then an object that keeps sending itself
 * messages occupies the syscall thread, while the main thread takes the lock again and again. The
 * busy object is made after the first comparison, which it would slow down.
 */
#include "Report.h"

#include "zunet/MessagingCore.h"
#include "zunet/objects/NetObject.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/objects/SyscallThread.h"
#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>

#include <semaphore>

namespace {

constexpr int COUNT = 200000;

/// Both sides sum up what they get and tell when all has come.
class cReceiver {
public:
    // Runs on the receiving thread. The 200000th value sets the count back for the next run and
    // wakes whoever waits.
    void Take(int Value)
    {
        mSum += Value;
        if (++mCount == COUNT) {
            mCount = 0;
            mAllCame.release();
        }
    }
    void WaitForAll() { mAllCame.acquire(); }

private:
    long mSum = 0;
    int mCount = 0;
    std::binary_semaphore mAllCame{0};
};

class cParameterObject : public cNetObject, public cReceiver {
public:
    cParameterObject() : cNetObject("Parameter", 1) { }
    ~cParameterObject() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override { Take(Message.GetDataBufferUWORD(0)); }
};

/// Each message takes a while and causes the next: the syscall thread has no pause.
class cBusyObject : public cNetObject {
public:
    // Starts the chain; after that each handled message sends the next, so the object has one of
    // them under way at a time.
    cBusyObject() : cNetObject("Busy", 1) { SendToMyself(PARAMETER_BASE); }
    ~cBusyObject() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &) override
    {
        Work();
        SendToMyself(PARAMETER_BASE);
    }

    // Spins for 20 microseconds instead of sleeping, which keeps the thread occupied. The
    // comparison in main also calls it alone, as the measure for the lock.
    static tTime Work()
    {
        return TimeOf([] {
            const auto End = std::chrono::steady_clock::now() + std::chrono::microseconds(20);
            while (std::chrono::steady_clock::now() < End) {
            }
        });
    }
};

class cSignalReceiver : public QObject, public cReceiver { };

class cSender : public QObject {
    Q_OBJECT

signals:
    void ValueChanged(int Value);
};

} // namespace

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    InitialiseSyscall();
    {
        cParameterObject Parameter;
        cSyscallThread SyscallThread;
        SyscallThread.StartSyscall();

        QThread ReceiverThread;
        cSignalReceiver Receiver;
        // The receiver now belongs to another thread than the one that emits, so Qt queues the
        // call and Take runs over there.
        Receiver.moveToThread(&ReceiverThread);
        cSender Sender;
        QObject::connect(&Sender, &cSender::ValueChanged, &Receiver, [&](int Value) { Receiver.Take(Value); });
        ReceiverThread.start();

        Compare({"parameter message, posted to handled",
                 [&] {
                     return TimeOf([&] {
                                cZuNetMessage Message(sizeof(UWORD));
                                Message.mConnectionId = LOCAL_CONNECTION;
                                Message.mDestination = Parameter.GetHandle();
                                Message.mMethod = PARAMETER_BASE;
                                for (int i = 0; i < COUNT; ++i) {
                                    Message.SetDataBufferUWORD(UWORD(i), 0);
                                    SyscallSendMessage(Message);
                                }
                                Parameter.WaitForAll();
                            }) /
                            COUNT;
                 }},
                {"queued signal with an int",
                 [&] {
                     return TimeOf([&] {
                                for (int i = 0; i < COUNT; ++i)
                                    emit Sender.ValueChanged(i);
                                Receiver.WaitForAll();
                            }) /
                            COUNT;
                 }},
                1. / 3);

        auto Busy = std::make_unique<cBusyObject>();
        Compare({"poll lock while messages are delivered",
                 [] {
                     constexpr int TIMES = 300;
                     tTime Sum{};
                     for (int i = 0; i < TIMES; ++i) {
                         Sum += TimeOf([] { const cPollLock Lock; });
                         // Leaves time for about 15 deliveries of 20 microseconds, so that the
                         // next lock meets a thread at work again.
                         QThread::usleep(300);
                     }
                     return Sum / TIMES;
                 }},
                {"one of these deliveries", cBusyObject::Work}, 10);
        {
            // The syscall thread may be inside this object's EntrypointMessage, so the object is
            // destroyed under the lock.
            const cPollLock Lock;
            Busy.reset();
        }

        // The thread must have ended before its QThread and the receiver are destroyed at the end
        // of the block.
        ReceiverThread.quit();
        ReceiverThread.wait();
    }
    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
}

#include "Messages_bench.moc"
