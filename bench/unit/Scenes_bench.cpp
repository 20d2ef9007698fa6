/*
 * Times how long a unit takes to store a scene in a file and to recall it, against plain objects
 * that pass the same bytes in messages. Everything runs on the main thread: a message is posted
 * and then delivered by a poll, so a timed call ends when its effects are through. The scene that
 * the unit stores first supplies the states of the copies. A driver counts commands, and the
 * program fails if recalls of the present state wrote to the DSP.
 */
#include "Report.h"

#include "base/FileLocations.h"
#include "unit/assembly/VelBox.h"
#include "unit/scenes/UnitSceneStorageManager.h"
#include "zunet/MessagingCore.h"
#include "zunet/objects/ActionTickDriver.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>
#include <QTemporaryDir>

namespace {

class cCountingFDSPDriver : public cFDSPDriver {
public:
    void SetDSPCommand(eFPGAProcessors, ULONG, const ULONG *, UBYTE) override { ++mCommands; }

    ULONG mCommands = 0;
};

// Handles the queued messages on the calling thread, together with those that they cause, such as
// the answers that Store collects.
void Deliver()
{
    gRegistryRouter->SyscallPoll();
}

void Tick()
{
    cZuNetMessage Tick;
    Tick.mConnectionId = LOCAL_CONNECTION;
    Tick.mDestination = ROUTER_HANDLE;
    Tick.mMethod = M_REG_TICK;
    SyscallSendMessage(Tick);
    Deliver();
}

/// Longer than anything that a start or a recall sets going: the generators come out of their silence last.
void TickForASecond()
{
    // The ticks follow each other without a pause; at 20 ms a tick, these are 50.
    for (int i = 0; i < 1000 / cActionTickDriver::TICK_MILLISECONDS; ++i)
        Tick();
}

/// Has a state and does nothing but copy it.
class cCopy : public cNetObject {
public:
    explicit cCopy(const sSceneObject &Object)
        : cNetObject("Copy of " + std::string(Object.mName), 0), mState(Object.mStatus.begin(), Object.mStatus.end())
    {
    }
    ~cCopy() override { Unregister(); }

    // Anything but a request for the state counts as a new state. It must not be longer than
    // mState, which holds because Recall returns the bytes that came from the same object.
    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == M_ALL_GET_CURRENT_STORE)
            SendValues(LOCAL_CONNECTION, Message.mSource, M_REPLY_OK, std::span(mState));
        else
            std::copy_n(Message.mData.get(), Message.mLength, mState.begin());
    }

private:
    std::vector<UBYTE> mState;
};

/// Copies the states of others.
class cCopier : public cNetObject {
public:
    cCopier() : cNetObject("Copier", 0) { }
    ~cCopier() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        mStates.emplace_back(Message.mData.get(), Message.mData.get() + Message.mLength);
    }

    // Requests go out in the order of Objects and answers are appended as they come, so mStates[i]
    // belongs to Objects[i]. Recall relies on this and needs a Store of the same list before it.
    void Store(const std::vector<std::unique_ptr<cCopy>> &Objects)
    {
        mStates.clear();
        for (const auto &Object : Objects)
            SendValues(LOCAL_CONNECTION, Object->GetHandle(), M_ALL_GET_CURRENT_STORE);
        Deliver();
    }

    void Recall(const std::vector<std::unique_ptr<cCopy>> &Objects)
    {
        for (std::size_t i = 0; i < Objects.size(); ++i)
            SendValues(LOCAL_CONNECTION, Objects[i]->GetHandle(), M_ALL_SET_CURRENT_STORE, std::span(mStates[i]));
        Deliver();
    }

private:
    std::vector<std::vector<UBYTE>> mStates;
};

/// Whoever asks the unit for something.
class cClient : public cNetObject {
public:
    cClient() : cNetObject("Client", 0) { }
    ~cClient() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Answer) override { Keep(Answer); }

    /// From the request to when everything that it causes has happened.
    tTime TimeOfRequest(UWORD Method, UWORD SceneNumber)
    {
        // Looked up before the clock starts, so that the search by name is not in the time.
        const UWORD SceneManager = gRegistryRouter->GetObjectHandle(nScenes::OBJECT.mName);
        return TimeOf([&] {
            SendValues(LOCAL_CONNECTION, SceneManager, Method, SceneNumber);
            Deliver();
        });
    }
};

} // namespace

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    // Every recall is logged.
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    const QTemporaryDir InMemory("/dev/shm/scenes");
    const QTemporaryDir OnDisk;
    cFileLocations::SetRoot(InMemory.path());
    InitialiseSyscall();
    gRegistryRouter->SetSyscallPollCanRun(true);
    ULONG UnwantedCommands = 0;
    {
        auto Driver = std::make_unique<cCountingFDSPDriver>();
        // Moving the pointer leaves the driver where it is, so the reference goes on reading its
        // counter while the driver lives.
        const ULONG &Commands = Driver->mCommands;
        cVelBox Unit(nZemUnitType::ZEM_64_VARROW, sUnitHardware{.mFDSPDriver = std::move(Driver)});
        Unit.Initialise("Hall");
        do {
            Tick();
        } while (gSystemBuilder->IsBusy());

        cClient Client;
        // Writes the file that LoadScene reads next.
        Client.TimeOfRequest(M_SCENE_STORE, 0);
        cUnitScene Scene;
        cUnitSceneStorageManager::LoadScene(0, Scene);
        std::vector<std::unique_ptr<cCopy>> Copies;
        // The end of one object is where the next is looked for; the loop stops when there is
        // none.
        for (auto Object = Scene.mData.GetObject(0); Object; Object = Scene.mData.GetObject(Object->mEnd))
            Copies.push_back(std::make_unique<cCopy>(*Object));
        printf("A full scene of a Zem-64: %zu objects, %u bytes\n", Copies.size(), Scene.mData.GetLength());

        cCopier Copier;
        Copier.Store(Copies);
        TickForASecond();
        const ULONG CommandsBefore = Commands;
        // A recall asks for all states before it, for undo, and after it, to know whether they have been edited.
        Compare({"Scene stored in a file in memory, and recalled",
                 [&] { return Client.TimeOfRequest(M_SCENE_STORE, 0) + Client.TimeOfRequest(P_SCENE_RECALL, 0); }},
                {"its bytes copied by the same messages",
                 [&] {
                     return TimeOf([&] {
                         // One round for the store and one for the undo, then the recall, then one
                         // for the check afterwards: together they match the two requests above.
                         Copier.Store(Copies);
                         Copier.Store(Copies);
                         Copier.Recall(Copies);
                         Copier.Store(Copies);
                     });
                 }},
                5);
        // Commands that a recall sets going for later come with the ticks, so the counter is read
        // after a second of them.
        TickForASecond();
        UnwantedCommands = Commands - CommandsBefore;

        // The stores and recalls above ran in memory, to leave the disk out; from here on it is
        // part of the waiting time.
        cFileLocations::SetRoot(OnDisk.path());
        Client.TimeOfRequest(M_SCENE_STORE, 0);
        for (const auto &[What, Method] : {std::pair("stores", UWORD(M_SCENE_STORE)), {"recalls", P_SCENE_RECALL}})
            printf("%-50s %12.3f ms\n", (std::string("A person who ") + What + " a scene waits").c_str(),
                   Client.TimeOfRequest(Method, 0).count() / 1e6);
    }
    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
    if (UnwantedCommands > 0)
        printf("Recalls that changed nothing wrote %u commands to the DSP\n", UnwantedCommands);
    return UnwantedCommands > 0;
}
