/*
 * Tries out on a thread of its own whether an address accepts a connection on the ZuNet port, and
 * recognises dotted IPv4 text. Start launches a worker, whose socket signals or timer report
 * through SetFinishedState. The first report fixes the state, wakes those who wait and emits the
 * signal.
 */
#include "TestDottedIPAddress.h"

#include "NetworkConnection.h"

#include <QTimer>

namespace {

constexpr int TIME_LIMIT_MILLISECONDS = 4000;

class cTestDottedIPAddressWorker : public cThreadWorker {
public:
    cTestDottedIPAddressWorker(cTestDottedIPAddress &Test, const std::string &Address) : mTest(Test), mAddress(Address)
    {
    }

    void InitOnThread() override
    {
        using tTest = cTestDottedIPAddress;
        auto *Socket = new QTcpSocket(this);
        const auto Fail = [this] { mTest.SetFinishedState(tTest::eFailed); };
        connect(Socket, &QTcpSocket::connected, this, [Socket] {
            // A peer that runs cTCPConnection takes this frame for an orderly end, not for a
            // broken connection. disconnectFromHost still sends what has been written before it
            // closes.
            Socket->write(cTCPConnection::GetByeMessage());
            Socket->disconnectFromHost();
        });
        connect(Socket, &QTcpSocket::disconnected, this, [this] { mTest.SetFinishedState(tTest::eConnected); });
        connect(Socket, &QTcpSocket::errorOccurred, this, Fail);
        // Nobody stops this timer when the test ends sooner; SetFinishedState ignores its late
        // report.
        QTimer::singleShot(TIME_LIMIT_MILLISECONDS, this, Fail);
        Socket->connectToHost(QString::fromStdString(mAddress), cNetworkConnection::TCP_PORT);
    }

private:
    cTestDottedIPAddress &mTest;
    const std::string mAddress;
};

} // namespace

bool IsStringADottedIPAddress(const std::string &Text)
{
    return std::count(Text.begin(), Text.end(), '.') == 3 &&
           Text.find_first_not_of(".0123456789") == std::string::npos &&
           QHostAddress().setAddress(QString::fromStdString(Text));
}

cTestDottedIPAddress::cTestDottedIPAddress(QObject *Parent, const std::string &Address)
    : cThreadController(QThread::InheritPriority), mAddress(Address)
{
    setParent(Parent);
}

cTestDottedIPAddress::~cTestDottedIPAddress()
{
    // The test reports to this object until its thread has ended.
    mThread.quit();
    mThread.wait();
}

void cTestDottedIPAddress::Start()
{
    SetThreadWorkerAndStartThread(new cTestDottedIPAddressWorker(*this, mAddress));
}

cTestDottedIPAddress::eState cTestDottedIPAddress::GetState() const
{
    std::lock_guard Lock(mMutex);
    return mState;
}

void cTestDottedIPAddress::WaitUntilFinished()
{
    std::unique_lock Lock(mMutex);
    mFinished.wait(Lock, [this] { return mState != eRunning; });
}

void cTestDottedIPAddress::SetFinishedState(eState State)
{
    {
        std::lock_guard Lock(mMutex);
        if (mState != eRunning)
            return;
        mState = State;
        mFinished.notify_all();
    }
    // Emitted after the mutex is released: a slot that runs directly may call GetState, which
    // locks it again.
    emit FinishedSignal();
}
