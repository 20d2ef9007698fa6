// A peer says whatever it likes to the objects of this process.

#include "zunet/controls/ContinuousControllerWithDelta.h"
#include "zunet/controls/ContinuousControllerWithDeltaDriver.h"
#include "zunet/controls/LEDObject.h"
#include "zunet/controls/MeterNet.h"
#include "zunet/controls/SwitchObject.h"
#include "zunet/MessagingCore.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/transport/ConnectionBase.h"
#include "zunet/transport/ConnectionEntrance.h"
#include "zunet/transport/ZuNetFileReceiver.h"

#include <QCoreApplication>
#include <QTemporaryDir>

namespace {

// The stream, its entrance and the clean-up after each input must all use this number.
constexpr UWORD CONNECTION = 1;

// Keeps its value in memory, so a peer that sets the switch can read back what it wrote.
class cSwitch : public cSwitchBaseDriver {
public:
    UBYTE ReadSwitch() override { return mValue; }
    void WriteSwitch(UBYTE Value) override { mValue = Value; }

private:
    UBYTE mValue = 0;
};

class cLED : public cLEDBaseDriver {
public:
    cLED() : cLEDBaseDriver("") { }
    void WriteLed(UBYTE) override { }
};

class cMeter : public cMeterDisplayDriverBase {
public:
    cMeter() : cMeterDisplayDriverBase("", {}) { }
    void NewMeterValueLog(SWORD, SWORD) override { }
};

// A fader that is never touched and never moves by itself: its value changes only through what is
// written to it.
class cFader : public cContinuousControllerWithDeltaDriver {
public:
    cFader() : cContinuousControllerWithDeltaDriver("", {}) { }
    bool ReadControllerTouched() override { return false; }
    UWORD ReadControllerValue() override { return mValue; }
    void WriteControllerValue(UWORD Value) override { mValue = Value; }
    SWORD ReadControllerDelta() override { return 0; }
    // Wraps at 16 bits: 0xFFFF and a delta of 1 give 0.
    void WriteControllerDelta(SWORD Delta) override { mValue = UWORD(mValue + Delta); }

private:
    UWORD mValue = 0;
};

/// It goes with the process, the objects never do.
const QTemporaryDir &Folder()
{
    static const QTemporaryDir Folder;
    return Folder;
}

/// Handle 1 is the system builder, the others follow in this order.
struct sObjects {
    // Each driver stands before the object that is built with it, since members are made in the
    // order of their declaration.
    cSwitch mSwitchDriver;
    cSwitchObject mSwitch{"Switch", mSwitchDriver};
    cLED mLEDDriver;
    cLEDObject mLED{"LED", mLEDDriver};
    cMeter mMeterDriver;
    cMeterNet mMeter{"Meter", mMeterDriver};
    cFader mFaderDriver;
    cContinuousControllerWithDelta mFader{"Fader", mFaderDriver};
    cZuNetFileReceiver mFileReceiver{"Files", Folder().path()};
};

// Works in two steps: MessageReceived splits the bytes into frames and puts them in the entrance,
// and Deliver then passes them on to the objects.
class cStream : public cConnectionBase {
public:
    cStream() : cConnectionBase(CONNECTION) { }

    // Called once, after all bytes have been received, as it closes the entrance at the end.
    void Deliver()
    {
        mEntrance.LetIn();
        mEntrance.Deliver();
        mEntrance.Close();
    }

protected:
    void ObjectFramesReceived(std::span<const UBYTE> Frames) override
    {
        for (cZuNetMessage Message; !Frames.empty();) {
            // UnpackMessage moves Frames past one message. The difference in size is that
            // message's length: of 50 bytes with 30 left, the first 20 are passed on just as they
            // came.
            const std::span<const UBYTE> First = Frames;
            UnpackMessage(Frames, Message);
            // This one writes a file.
            if (Message.mMethod != M_TEST_PRINT_MESS_POOLS)
                mEntrance.Take(First.first(First.size() - Frames.size()));
        }
    }
    void UtilMessageReceived(std::span<const UBYTE>) override { }

private:
    cConnectionEntrance mEntrance{CONNECTION};
};

// Application and objects are made with new and never deleted, so no destructor of theirs runs at
// exit. The core must be initialised before the objects are made.
void StartCore()
{
    static int ArgumentCount = 1;
    static char Name[] = "fuzz";
    static char *Arguments[] = {Name, nullptr};
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    new QCoreApplication(ArgumentCount, Arguments);
    InitialiseSyscall();
    gRegistryRouter->SetSyscallPollCanRun(true);
    static sObjects *const Objects = new sObjects;
    Q_UNUSED(Objects)
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *Data, std::size_t Size)
{
    // The comma expression runs StartCore on the first call only.
    [[maybe_unused]] static const bool Started = (StartCore(), true);
    // A new stream for each input, so an unfinished frame at the end of one is not continued by
    // the next.
    cStream Stream;
    Stream.MessageReceived({Data, Size});
    Stream.Deliver();
    // Lets the objects handle what was delivered while the connection still counts as open. Only
    // then is it ended and its link messages dropped, and the last poll deals with what follows
    // from that, so the next input doesn't inherit it.
    gRegistryRouter->SyscallPoll();
    gRegistryRouter->ConnectionTerminated(CONNECTION, false);
    gRegistryRouter->DropLinkMessagesOfConnection(CONNECTION);
    gRegistryRouter->SyscallPoll();
    return 0;
}
