/*
 * Takes the largest unit through its life and times each stage: construction, linking, fader and
 * equaliser moves, mixer ticks, a recall of the processors, and destruction. The main thread posts
 * messages and polls the router itself, so a time covers a message and what it causes. Moves and
 * ticks are compared with messages to an object that does nothing, which makes the results less
 * dependent on the machine. A counting driver shows whether the moves really reached the DSP.
 */
#include "Report.h"

#include "base/FileLocations.h"
#include "model/protocol/AutoMicMixer.h"
#include "unit/assembly/VelBox.h"
#include "zunet/MessagingCore.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>
#include <QFile>
#include <QTemporaryDir>

#include <numeric>
#include <random>

namespace {

class cCountingFDSPDriver : public cFDSPDriver {
public:
    void SetDSPCommand(eFPGAProcessors, ULONG, const ULONG *, UBYTE) override { ++mCommands; }

    ULONG mCommands = 0;
};

/// Takes messages and does nothing.
class cSink : public cNetObject {
public:
    cSink() : cNetObject("Sink", 1) { }
    ~cSink() override { Unregister(); }
    void EntrypointMessage(cZuNetMessage &Message) override { Keep(Message); }
};

void Deliver()
{
    gRegistryRouter->SyscallPoll();
}

// The second field of statm is the resident memory in pages; at 4 KiB a page, 25600 of them give
// 100 MB. If the file cannot be opened, the result is 0.
double MegabytesInUse()
{
    QFile Statistics("/proc/self/statm");
    constexpr double PAGES_PER_MEGABYTE = 256;
    return Statistics.open(QFile::ReadOnly) ? Statistics.readAll().split(' ').value(1).toDouble() / PAGES_PER_MEGABYTE
                                            : 0;
}

// Goes through the handles from 1 upwards and returns the first whose name matches exactly, or
// INVALID_HANDLE. qstrcmp also takes null pointers, so a handle without a name just does not
// match.
UWORD Find(const char *Name)
{
    for (UWORD Handle = 1; Handle <= cRegistryRouter::MAX_HANDLE; ++Handle) {
        if (!qstrcmp(gRegistryRouter->GetObjectName(Handle), Name))
            return Handle;
    }
    return INVALID_HANDLE;
}

/// Sends the message some thousand times and returns what one takes.
tTime TimeOfMessages(UWORD Handle, UWORD Method)
{
    constexpr int MESSAGES = 20000;

    cZuNetMessage Message;
    Message.mConnectionId = LOCAL_CONNECTION;
    Message.mDestination = Handle;
    Message.mMethod = Method;
    return TimeOf([&] {
               for (int i = 0; i < MESSAGES; ++i) {
                   // Runs from 0x8000 to 0x80FF and starts again, so a value differs from the one
                   // before it and is a real change.
                   Message.SetValues(UWORD(0x8000 + i % 256));
                   SyscallSendMessage(Message);
                   Deliver();
               }
           }) /
           MESSAGES;
}

/// Puts all 64 inputs into eight mic mixers, and returns what a tick of the hardware takes while the talkers change.
tTime TimeOfMicMixerTick(cVelBox &Unit, bool Gating)
{
    using namespace nAutoMicMixer;
    constexpr int TICKS = 2000;

    const auto Send = [Handle = Find(OBJECT.mName)](UWORD Method, const auto &Value) {
        cZuNetMessage Message;
        Message.SetValues(Value);
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = Handle;
        Message.mMethod = Method;
        SyscallSendMessage(Message);
        Deliver();
    };
    UBYTE Slots[nMixer::MOST_INPUTS];
    std::iota(std::begin(Slots), std::end(Slots), 0);
    Send(NUMBER_OF_AMMS.mId, UBYTE(MOST_AMMS));
    Send(SLOTS.mId, Slots);
    Send(GATING_MODE.mId, Gating);
    for (const UBYTE Input : Slots)
        Send(MIXER_MUTE[Input].mId, false);

    auto &Meters = Unit.GetAudioCore().GetMeteringDriver().GetMeterData();
    // The default seed gives the same levels in each call, so gating and gain sharing are measured
    // on equal input. The generator stays below 2^31, so the shift by 11 leaves values below 2^20.
    std::minstd_rand Random;
    return TimeOf([&] {
               for (int i = 0; i < TICKS; ++i) {
                   for (const UBYTE Input : Slots)
                       Meters[MIC_MIXER_GATE_METERS + Input] = Meters[MIC_MIXER_LEVEL_METERS + Input] =
                           ULONG(Random() >> 11);
                   // Called directly, without a message. Filling the meters above is part of the
                   // measured time.
                   Unit.TickEvent();
               }
           }) /
           TICKS;
}

/// Keeps the last answer.
class cListener : public cNetObject {
public:
    cListener() : cNetObject("Listener", 1) { }
    ~cListener() override { Unregister(); }
    // Copies the message, so that the answer can be read after the delivery has ended.
    void EntrypointMessage(cZuNetMessage &Message) override { mAnswer = Message; }

    cZuNetMessage mAnswer;
};

/// For every equaliser and dynamics processor a status that differs from its present one.
std::vector<cZuNetMessage> OtherStatuses()
{
    cListener Listener;
    std::vector<cZuNetMessage> Statuses;
    for (UWORD Handle = 1; Handle <= cRegistryRouter::MAX_HANDLE; ++Handle) {
        const QByteArray Name = gRegistryRouter->GetObjectName(Handle);
        constexpr const char *KINDS[] = {"Parametric EQ,", "GEQ", "Compressor ", "Compressor, ", "Gate ", "SCF Gate"};
        // Some unwanted objects begin like the wanted ones: "Parametric EQ, Input Channel 01 -
        // Intermediate" would match the first kind, so it is ruled out by its ending.
        if (Name.contains("Intermediate") || Name.contains("side chain") ||
            std::ranges::none_of(KINDS, [&](const char *Kind) { return Name.startsWith(Kind); }))
            continue;
        cZuNetMessage Message;
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = Handle;
        // The answer goes to the source, so it is in mAnswer after the Deliver below.
        Message.mSource = Listener.GetHandle();
        Message.mMethod = M_ALL_GET_CURRENT_STORE;
        SyscallSendMessage(Message);
        Deliver();
        // The request becomes the message that sets the status, with the same destination. The
        // length is set first, as the copy needs the room.
        Message.SetLength(Listener.mAnswer.mLength);
        std::copy_n(Listener.mAnswer.mData.get(), Message.mLength, Message.mData.get());
        // Flips the lowest bit of the third byte (6 becomes 7, 7 becomes 6), so that the recall
        // has something to change. A status must have at least three bytes.
        Message.mData[2] ^= 1;
        Message.mMethod = M_ALL_SET_CURRENT_STORE;
        Statuses.push_back(Message);
    }
    return Statuses;
}

} // namespace

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    const QTemporaryDir Folder;
    cFileLocations::SetRoot(Folder.path());
    InitialiseSyscall();
    gRegistryRouter->SetSyscallPollCanRun(true);
    {
        const double MemoryBefore = MegabytesInUse();
        // Runs the work once, so the figure comes from a single try. The count is in nanoseconds:
        // 2500000 prints as 2.500 ms.
        const auto Phase = [](const char *What, const std::function<void()> &Work) {
            printf("%-50s %12.3f ms\n", What, TimeOf(Work).count() / 1e6);
        };
        auto Driver = std::make_unique<cCountingFDSPDriver>();
        const ULONG &Commands = Driver->mCommands;
        std::unique_ptr<cVelBox> Unit;
        Phase("Zem-64 with 64 zones: constructed", [&] {
            Unit =
                std::make_unique<cVelBox>(nZemUnitType::ZEM_64_VARROW, sUnitHardware{.mFDSPDriver = std::move(Driver)});
        });
        Phase("... its objects made", [&] { Unit->Initialise("Hall"); });
        Phase("... all links made", [&] {
            cZuNetMessage Tick;
            Tick.mConnectionId = LOCAL_CONNECTION;
            Tick.mDestination = ROUTER_HANDLE;
            Tick.mMethod = M_REG_TICK;
            do {
                SyscallSendMessage(Tick);
                Deliver();
            } while (gSystemBuilder->IsBusy());
        });
        printf("%-50s %12.3f MB\n", "... memory", MegabytesInUse() - MemoryBefore);

        const cSink Sink;
        const UWORD Mixer = Find("Mixer");
        constexpr UWORD ZONE_GAIN = 0x7100;
        const ULONG CommandsBefore = Commands;
        Compare({"Fader move to DSP command", [&] { return TimeOfMessages(Mixer, ZONE_GAIN); }},
                {"a message delivered", [&] { return TimeOfMessages(Sink.GetHandle(), PARAMETER_BASE); }}, 3);
        // Read between the two comparisons, so that each has to raise the counter by itself. If it
        // stands at 900 before and after the faders, the program ends with 1, as their times would
        // mean nothing.
        const ULONG CommandsOfFaders = Commands;
        const UWORD Equaliser = Find("Parametric EQ, Input Channel 01 - Intermediate");
        constexpr UWORD BAND_GAIN = 0x1006;
        Compare({"Equaliser band edited to DSP command", [&] { return TimeOfMessages(Equaliser, BAND_GAIN); }},
                {"a message delivered", [&] { return TimeOfMessages(Sink.GetHandle(), PARAMETER_BASE); }}, 10);
        if (CommandsOfFaders == CommandsBefore || Commands == CommandsOfFaders) {
            printf("The faders or the equaliser did not reach the DSP\n");
            return 1;
        }
        for (const bool Gating : {true, false}) {
            Compare({Gating ? "Tick of 8 mic mixers with 64 inputs, gating" : "... sharing the gain",
                     [&] { return TimeOfMicMixerTick(*Unit, Gating); }},
                    {"64 messages delivered", [&] { return 64 * TimeOfMessages(Sink.GetHandle(), PARAMETER_BASE); }},
                    1);
        }
        // Collected before the clock starts, so that the phase times just the sending and
        // handling.
        const std::vector<cZuNetMessage> Statuses = OtherStatuses();
        Phase("All equalisers and dynamics recalled", [&] {
            for (const cZuNetMessage &Status : Statuses) {
                SyscallSendMessage(Status);
                Deliver();
            }
        });
        // The unit has to go while the router still works, which ends with UninitialiseSyscall
        // below.
        Phase("The unit taken apart", [&] { Unit.reset(); });
    }
    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
}
