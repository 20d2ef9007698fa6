// An input is what a controller sends to a Zem-16, and also a message to its MIDI manager. Whatever the unit answers
// must be one whole MIDI message after another.

#include "base/FileLocations.h"
#include "model/protocol/MIDI.h"
#include "unit/assembly/VelBox.h"
#include "unit/midi/MIDIManager.h"
#include "unit/surfaces/QueueLink.h"
#include "zunet/MessagingCore.h"
#include "zunet/objects/RegistryRouter.h"

#include <QCoreApplication>
#include <QTemporaryDir>

namespace {

// Plays both the controller and the port: as a net object it sends messages to the unit's MIDI
// object, and as send-receiver it is what mConnection reads from and writes to.
class cController : public cAbstractMIDISendReceiver, public cNetObject {
public:
    cController() : cNetObject("Controller", 1)
    {
        QueueLink({nMIDI::OBJECT.mName, nMIDI::BYTES.mId}, {"Connection", nMIDI::BYTES.mId}, {.mBothWays = true});
        QueueLink({GetName(), nMIDI::BYTES.mId}, {nMIDI::OBJECT.mName, nMIDI::OTHER_BYTES.mId});
    }
    ~cController() override { Unregister(); }

    // Sends the same bytes twice, first as one message of at most 65535 bytes, then as a stream
    // that GetData hands out. There is at least one tick even without bytes, which the start of
    // sRack relies on.
    void Say(tMIDIBytes Bytes)
    {
        InformEverybody(nMIDI::BYTES.mId, Bytes.first(std::min<std::size_t>(Bytes.size(), 0xFFFF)));
        // Only a view of the caller's bytes. The loop below empties it before Say returns, so it
        // never outlives them.
        mUnread = Bytes;
        do {
            SendValues(LOCAL_CONNECTION, ROUTER_HANDLE, M_REG_TICK);
            gRegistryRouter->SyscallPoll();
        } while (!mUnread.empty());
    }

private:
    // Hands out as much as fits and keeps the rest for the next call; 0 means that nothing waits.
    std::size_t GetData(std::span<UBYTE> Buffer) override
    {
        const std::size_t Count = std::min(Buffer.size(), mUnread.size());
        std::copy_n(mUnread.begin(), Count, Buffer.begin());
        mUnread = mUnread.subspan(Count);
        return Count;
    }

    /// A status byte among the data would leave a message cut short.
    void SendData(tMIDIBytes Bytes) override
    {
        // A new reader for each call, so a message may not be spread over two calls.
        cMIDIReader Reader;
        std::size_t InWholeMessages = 0;
        for (const UBYTE Byte : Bytes) {
            if (const tMIDIBytes Whole = Reader.Read(Byte); !Whole.empty())
                InWholeMessages += Whole.size() - Reader.UsedRunningStatus();
        }
        // Under running status the reader returns a status byte that was not sent, hence the
        // subtraction. For 90 3C 7F 3E 7F it counts 3 + 2 = 5, all that came; 90 3C alone counts 0
        // of 2 and aborts.
        if (InWholeMessages != Bytes.size())
            std::abort();
    }

    tMIDIBytes mUnread;
    cMIDIManager mConnection{"Connection", this, nMIDI::OF_CONNECTION.mParameters};
};

// Ticks until the system builder has finished, so no input meets a half-built unit.
struct sRack {
    sRack()
    {
        mUnit.Initialise("Hall");
        do {
            mController.Say({});
        } while (gSystemBuilder->IsBusy());
    }

    cVelBox mUnit{nZemUnitType::ZEM_16_MOBBET};
    cController mController;
};

// The root folder is set before the unit is made, so that its files are looked for in the
// temporary folder.
cController &Start()
{
    static int Arguments = 0;
    static const QCoreApplication Application(Arguments, nullptr);
    static const QTemporaryDir Folder;
    cFileLocations::SetRoot(Folder.path());
    cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_16_MOBBET);
    InitialiseSyscall();
    gRegistryRouter->SetSyscallPollCanRun(true);
    static sRack Rack;
    return Rack.mController;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *Data, std::size_t Size)
{
    static cController &Controller = Start();
    Controller.Say({Data, Size});
    return 0;
}
