// The hardware's tick runs an expander link on a thread of its own, while edits of its preamps are handled and its
// status is published on the syscall thread. Helgrind watches.

#include "ScriptedBus.h"

#include "unit/expansion/link/GableDriver.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <thread>

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    const QTemporaryDir Folder;
    sUnitHardware Hardware;
    const auto Bus = cScriptedBus::FitTo(Hardware);
    const sScriptedExpander &Expander = Bus->mTether.Add(cScriptedLink::StrandBeta());

    cLiveMessagingCore Core;
    cNonVolatileStorageManager Storage(Folder.filePath("Memory"), 0x10000, false, true);
    const cMixerConfiguration Configuration(16, 16);
    const sRecall Recall;
    cPollLocked<cChannelMapper> Mapper(Storage, Configuration, UBYTE(8), Recall, nullptr);
    cPollLocked<cGableDriver> Port(cExpanderPort::sParts{Hardware, Storage, *Mapper});
    const UWORD Preamp = Port->GetAnalogueInput(0)->GetHandle();
    Core.Start();

    // The edits go from 10 dB to 30 dB; the tick goes on until the expander has the code of the last.
    std::mutex Mutex;
    std::condition_variable Ticked;
    int Ticks = 0;
    bool HasArrived = false;
    std::thread Tick([&] {
        for (bool Done = false; !Done; std::this_thread::yield()) {
            {
                const cPollLock Lock;
                Port->TickEvent();
                const auto Settings = Expander.Got(9);
                Done = !Settings.empty() && Settings.back().back() == 0x16;
            }
            const std::lock_guard Lock(Mutex);
            ++Ticks;
            HasArrived = Done;
            Ticked.notify_all();
        }
    });
    for (int dB = 10; dB <= 30; ++dB) {
        cZuNetMessage Edit;
        Edit.SetValues(GainWordOf(dB));
        Edit.mConnectionId = LOCAL_CONNECTION;
        Edit.mDestination = Preamp;
        Edit.mMethod = nMicPre::GAIN.mId;
        SyscallSendMessage(Edit);
        std::unique_lock Lock(Mutex);
        Ticked.wait(Lock, [&, Until = Ticks + 10] { return Ticks >= Until || HasArrived; });
    }
    Tick.join();
}
