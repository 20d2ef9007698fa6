/*
 * Measures the way of a parameter's value from a sent message to the signal of its driver in the
 * hub, in proportion to the bare delivery of a message. Hub and sink get the same messages through
 * TimeOfMessages(), which sends them, polls the router and runs the event loop, so what differs is
 * the work of the receiver. The messaging layer has to be initialised before either object is
 * made, and is taken down after both are gone. At the end the number of signals shows whether
 * values were lost.
 */
#include "Report.h"

#include "app/hub/ParamHub.h"
#include "zunet/MessagingCore.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>

namespace {

constexpr UWORD PARAMETERS = 1000;
constexpr int ROUNDS = 50;

/// Takes messages and does nothing.
class cSink : public cNetObject {
public:
    cSink() : cNetObject("Sink", 1) { }
    ~cSink() override { Unregister(); }
    void EntrypointMessage(cZuNetMessage &Message) override { Keep(Message); }
};

/// What one of the messages takes when a unit tells all parameters, again and again, each time with another value.
tTime TimeOfMessages(UWORD Handle)
{
    // Static, so that the value also differs from the last one of the call before. Compare() calls
    // this ten times for each side, which makes 20 x 50 = 1,000 rounds, so it doesn't wrap around.
    static UWORD Value = 0;
    cZuNetMessage Message;
    Message.mConnectionId = LOCAL_CONNECTION;
    Message.mDestination = Handle;
    // Polling and the event loop are within the time and are shared out among the 50,000 messages.
    return TimeOf([&] {
               for (int Round = 0; Round < ROUNDS; ++Round) {
                   ++Value;
                   for (UWORD i = 0; i < PARAMETERS; ++i) {
                       Message.mMethod = PARAMETER_BASE + i;
                       Message.SetValues(Value);
                       SyscallSendMessage(Message);
                   }
                   gRegistryRouter->SyscallPoll();
                   QCoreApplication::processEvents();
               }
           }) /
           (ROUNDS * PARAMETERS);
}

// Tries the handles one after the other and returns INVALID_HANDLE if none has the name. qstrcmp()
// also takes null pointers.
UWORD Find(const char *Name)
{
    for (UWORD Handle = 1; Handle <= cRegistryRouter::MAX_HANDLE; ++Handle) {
        if (!qstrcmp(gRegistryRouter->GetObjectName(Handle), Name))
            return Handle;
    }
    return INVALID_HANDLE;
}

} // namespace

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    InitialiseSyscall();
    gRegistryRouter->SetSyscallPollCanRun(true);
    {
        const cSink Sink;
        cParamHub Hub("Hub", "", PARAMETERS);
        long Signals = 0;
        for (UWORD i = 0; i < PARAMETERS; ++i)
            QObject::connect(Hub.CCDriverForParam(PARAMETER_BASE + i, 0, 0xFFFF), &cParamHubDriver::valueChanged,
                             [&] { ++Signals; });
        Compare({"Value from the unit to the signal of its driver", [&] { return TimeOfMessages(Find("Hub")); }},
                {"a message delivered", [&] { return TimeOfMessages(Sink.GetHandle()); }}, 4);
        // Each call for the hub should give 50,000 signals, ten calls 500,000. If one is lost,
        // 499,999 leave a remainder. Zero would leave none and is asked for separately.
        if (Signals % (ROUNDS * PARAMETERS) != 0 || Signals == 0) {
            printf("Not every value reached its driver\n");
            return 1;
        }
    }
    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
}
