// A unit for a desk, with expanders that are plugged, unplugged and switched while people work with it:
//
//     UnitWithExpanders 64|32|16 FOLDER
//
// The boxes are in this process and the unit in one of its own, which may be killed or stopped while they keep their
// power. It takes lines on its standard input, such as
//
//     mkfifo hands; UnitWithExpanders 64 unit <>hands & echo plug hub >hands
//
//     plug MODEL|BOX [BEHIND [PORT]]  a new alpha, beta, hub, gable, rook or rookbeta, or that box again; on the Tether
//                                     port (0), behind another box, or on a Tether card (io)
//     unplug BOX, off BOX             its cable, or its power too; "plug" brings it back
//     silent BOX SECONDS              its link stays up
//     lose BOX COUNT                  so many of its next replies to each command
//     card BOX PLACE CODE, old BOX    another card, or old firmware, while it is off
//     io ID                           the card in the I/O port: 36 Dante, 40 Tether, 42 MADI, 63 none
//     kill, stop, start               the unit's program: at once, in order, again
//     show                            what each box holds, and what the unit holds instead
//
// Boxes are numbered from 1. By itself it says when a box has phantom power for two seconds, or another setting for
// ten, that the unit doesn't have.

#include "ScriptedAECModule.h"
#include "ScriptedBoard.h"
#include "ScriptedBus.h"

#include "base/FileLocations.h"
#include "base/FormatText.h"
#include "base/UnitTypeNames.h"
#include "base/UnixSignalManager.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "model/expansion/OptionCardTypes.h"
#include "model/protocol/EventLog.h"
#include "model/protocol/MicPre.h"
#include "unit/assembly/VelBox.h"
#include "unit/mixer/PreampGains.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QGuiApplication>
#include <QProcess>
#include <QSocketNotifier>
#include <QTimer>

#include <iostream>
#include <sstream>

#include <sys/socket.h>
#include <unistd.h>

namespace {

using tBytes = std::vector<UBYTE>;

constexpr std::size_t MOST_BYTES = 100000;
constexpr int INPUTS = 128;
enum eSetting { GAIN_DB, PHANTOM_POWER, PAD, SETTINGS };
using tPreamp = std::array<int, SETTINGS>;

/// The unit's end of the bus.
class cCable : public cSPIMasterBase {
public:
    explicit cCable(int Socket) : mSocket(Socket) { }

    void SPITransaction(sSPIConfig &Config, UBYTE *Data, ULONG Count) override
    {
        tBytes Packet(sizeof Config + Count);
        std::memcpy(Packet.data(), &Config, sizeof Config);
        std::copy_n(Data, Count, &Packet[sizeof Config]);
        if (send(mSocket, Packet.data(), Packet.size(), MSG_NOSIGNAL) < 0 || recv(mSocket, Data, Count, 0) <= 0)
            std::_Exit(0);
    }
    void Wait(std::chrono::milliseconds) override { }

private:
    const int mSocket;
};

/// Tells the boxes' process what the unit holds for them, and each change.
class cTeller : public cNetObject {
public:
    explicit cTeller(bool HasTetherPort) : cNetObject("Teller", 2 * INPUTS * SETTINGS)
    {
        if (HasTetherPort)
            Follow(nMicPre::OF_TETHER, PARAMETER_BASE);
        Follow(nMicPre::OF_IO_PORT, PARAMETER_BASE + INPUTS * SETTINGS);
    }
    ~cTeller() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod < PARAMETER_BASE || Message.mMethod >= PARAMETER_BASE + GetNumberOfParameters())
            return cNetObject::EntrypointMessage(Message);
        const int Number = Message.mMethod - PARAMETER_BASE;
        const int Value = Number % SETTINGS == GAIN_DB ? PreampStepOf(GAIN(Message.GetDataBufferUWORD(0) - 0x8000))
                                                       : Message.GetDataBufferUBYTE(0);
        std::cout << FormatText("holds %d %d\n", Number, Value) << std::flush;
    }

private:
    void Follow(const sBlock &Port, UWORD Parameter)
    {
        for (int Input = 0; Input < INPUTS; ++Input) {
            for (const UWORD Setting : {nMicPre::GAIN.mId, nMicPre::PHANTOM_POWER.mId, nMicPre::PAD.mId})
                gSystemBuilder->AddLinkCommandToList({.mSourceParam = Setting,
                                                      .mDestParam = Parameter++,
                                                      .mSourcePath = Port.Name(Input),
                                                      .mDestinationPath = GetName(),
                                                      .mSync = true,
                                                      .mOnlyListens = true},
                                                     false);
        }
    }
};

int RunUnit(nZemUnitType::eZemUnitType Model, int Socket)
{
    const cUnixSignalManager SignalManager;
    cUnixSignalManager::SetUpUnixHandler();
    const auto EventLogger = cEventLoggerController::InitEventLogger();
    sUnitHardware Hardware{.mIsInRack = true};
    cScriptedBus::FitTo(Hardware);
    // Updates take some seconds.
    for (auto &[Which, Image] : Hardware.mImages)
        Image.resize(50000);
    Hardware.mSPIMaster = std::make_shared<cCable>(Socket);
    const auto Board = std::make_shared<cScriptedBoard>();
    Board->mInputs[GPI_POWER_SUPPLY_1] = Board->mInputs[GPI_POWER_SUPPLY_2] = Board->mIsClockLocked = true;
    Hardware.mGPIODriver = Board;

    const cApplicationUnitFinder UnitFinder;
    cLiveMessagingCore MessagingCore;
    const cPollLocked<cEventLogServer> EventLogServer(nEventLog::OBJECT.mName);
    cPollLocked<cVelBox> Unit(Model, Hardware);
    {
        const cPollLock Lock;
        Unit->Initialise({});
    }
    const cPollLocked<cTeller> Teller(Model == nZemUnitType::ZEM_64_VARROW);
    MessagingCore.Start();
    const cZuNetTCPServer Server;
    Unit->StartFindMe();

    QTimer Tick;
    Tick.callOnTimeout([&] {
        const cPollLock Lock;
        Unit->TickEvent();
    });
    Tick.start(20);
    const int Status = QCoreApplication::exec();
    Unit->DestroyEmailNotificationManagerThread();
    return Status;
}

/// The boxes, and the hands that plug them.
class cRack {
public:
    cRack()
    {
        mUnit.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        QObject::connect(&mUnit, &QProcess::readyReadStandardOutput, [this] { Hear(); });
        mSecond.callOnTimeout([this] { Watch(); });
        mSecond.start(1000);
        FollowCables();
        StartUnit();
    }
    ~cRack() { EndUnit(); }

    void Do(const std::string &Line)
    {
        std::istringstream Words(Line);
        std::string Verb, Which;
        Words >> Verb >> Which;
        if (Verb == "start") {
            EndUnit();
            StartUnit();
        } else if (Verb == "stop") {
            EndUnit();
        } else if (Verb == "kill") {
            mUnit.kill();
        } else if (Verb == "show") {
            Show();
        } else if (Verb == "io") {
            FitIntoIOPort(UBYTE(std::atoi(Which.c_str())));
        } else {
            const auto Model = MODELS.find(Which);
            const auto Box = std::size_t(std::atoi(Which.c_str()) - 1);
            if (Verb == "plug" && Model != MODELS.end())
                Add(Model->second, Words);
            else if (Box < mBoxes.size())
                Handle(mBoxes[Box], Verb, Words);
            else
                std::cout << "There is no such box or verb.\n";
            FollowCables();
        }
        std::cout << std::flush;
    }

private:
    struct sBox {
        cScriptedLink *mLink;
        sScriptedExpander *mExpander;
    };

    static inline const std::map<std::string, sScriptedExpander> MODELS = {
        {"alpha", cScriptedLink::StrandAlpha({1, 7, 2, 3})},
        {"beta", cScriptedLink::StrandBeta()},
        {"hub", cScriptedLink::StrandHub()},
        {"gable", cScriptedLink::GableAlpha()},
        {"rook", cScriptedLink::Rook(0)},
        {"rookbeta", cScriptedLink::Rook(1)},
    };

    void Add(sScriptedExpander Expander, std::istream &Place)
    {
        std::string Behind;
        Place >> Behind;
        Expander.mVersionOfImage = Expander.mVersion;
        const auto Way = std::size_t(std::atoi(Behind.c_str()) - 1);
        cScriptedLink &Link = Way < mBoxes.size() ? *mBoxes[Way].mLink
                              : Behind == "io"    ? mBus.mSlot.mLink
                                                  : mBus.mTether;
        mBoxes.push_back({&Link, &Link.Add(std::move(Expander))});
        Plug(*mBoxes.back().mExpander, Way, Place);
        std::cout << "This is box " << mBoxes.size() << ".\n";
    }

    void Plug(sScriptedExpander &Expander, std::size_t Way, std::istream &Port)
    {
        int Number = 0;
        Port >> Number;
        Expander.mWay = Way < mBoxes.size() ? mBoxes[Way].mExpander : nullptr;
        Expander.mPort = UBYTE(Number);
    }

    void Handle(sBox &Box, const std::string &Verb, std::istream &Words)
    {
        sScriptedExpander &Expander = *Box.mExpander;
        int Number = 0;
        const bool HasNumber = bool(Words >> Number);
        if (Verb == "plug") {
            if (HasNumber)
                Plug(Expander, std::size_t(Number - 1), Words);
            Expander.mIsPlugged = true;
        } else if (Verb == "unplug" || Verb == "off") {
            Expander.mIsPlugged = false;
            Box.mLink->LoseLink(Expander, Verb == "off");
        } else if (Verb == "silent") {
            Expander.mIsReachable = false;
            QTimer::singleShot(1000 * Number, [&Expander] { Expander.mIsReachable = true; });
        } else if (Verb == "lose") {
            for (const UBYTE Command : {2, 3, 6, 8, 9, 23})
                Expander.mLostReplies[Command] = Number;
        } else if (Verb == "card") {
            int Code = 0;
            Words >> Code;
            Expander.mCards.at(std::size_t(Number)) = UBYTE(Code);
        } else if (Verb == "old") {
            Expander.mVersion[1] = Expander.mVersionOfImage[1] ^ 1;
        } else {
            std::cout << "Nobody knows how to \"" << Verb << "\" a box.\n";
        }
    }

    static bool IsHub(const sScriptedExpander &Expander) { return Expander.mModel == 9 || Expander.mModel == 48; }

    /// The first box of a link decides its speed: hubs need gigabit. A box of a chain is at the port of the first one.
    void FollowCables()
    {
        for (cScriptedLink *const Link : {&mBus.mTether, &mBus.mSlot.mLink}) {
            for (sScriptedExpander &Expander : Link->mExpanders) {
                if (Expander.mWay && !IsHub(*Expander.mWay))
                    Expander.mPort = Expander.mWay->mPort;
            }
            const auto First = std::ranges::find_if(Link->mExpanders, [](const sScriptedExpander &Expander) {
                return Expander.mIsPlugged && !Expander.mWay;
            });
            Link->mPHY = First == Link->mExpanders.end() ? cScriptedLink::NO_CABLE
                         : IsHub(*First)                 ? cScriptedLink::MBIT_1000
                                                         : cScriptedLink::MBIT_100;
        }
    }

    void FitIntoIOPort(UBYTE Id)
    {
        mBus.mSlot.mCardId = Id;
        mBus.mSlot.mImages.clear();
        mDantePreamps.clear();
        if (OptionCardTypeOf(Id).mKind != sOptionCardType::DANTE)
            return;
        mBus.mSlot.DanteSays(3, {3, 7});
        mBus.mSlot.DanteSays(2, tBytes(16, 0xFF));
    }

    void StartUnit()
    {
        // What a killed unit had asked last is not for the next.
        int Sockets[2];
        if (socketpair(AF_UNIX, SOCK_SEQPACKET, 0, Sockets) != 0)
            std::abort();
        mRequests.reset();
        close(std::exchange(mSocket, Sockets[0]));
        mRequests = std::make_unique<QSocketNotifier>(mSocket, QSocketNotifier::Read);
        QObject::connect(mRequests.get(), &QSocketNotifier::activated, [this] { Transfer(); });
        mHolds.clear();
        mUnit.start(QCoreApplication::applicationFilePath(), QCoreApplication::arguments().mid(1, 2)
                                                                 << QString::number(Sockets[1]));
        mUnit.waitForStarted();
        close(Sockets[1]);
    }

    /// It may want an answer from a box before it ends.
    void EndUnit()
    {
        mUnit.terminate();
        while (mUnit.state() != QProcess::NotRunning)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }

    void Transfer()
    {
        tBytes Packet(MOST_BYTES);
        const auto Size = recv(mSocket, Packet.data(), Packet.size(), 0);
        if (Size <= 0) {
            mRequests->setEnabled(false);
            return;
        }
        cSPIMasterBase::sSPIConfig Config;
        std::memcpy(&Config, Packet.data(), sizeof Config);
        UBYTE *const Data = &Packet[sizeof Config];
        const auto Count = ULONG(std::size_t(Size) - sizeof Config);
        mEchoCanceller.SPITransaction(Config, Data, Count);
        mBus.SPITransaction(Config, Data, Count);
        // A Dante card reports what it is told. In its report the gain's bytes stand the other way round.
        for (const tBytes &Message : std::exchange(mBus.mSlot.mMessages, {})) {
            if (OptionCardTypeOf(mBus.mSlot.mCardId).mKind != sOptionCardType::DANTE || Message.size() != 16)
                continue;
            mDantePreamps[Message[12]] = {Message[14] - 0x80, Message[15] >> 1 & 1, Message[15] & 1};
            mBus.mSlot.DanteSays(1, {Message[12], Message[14], Message[13], Message[15]});
        }
        send(mSocket, Data, Count, MSG_NOSIGNAL);
    }

    void Hear()
    {
        while (mUnit.canReadLine()) {
            const QByteArray Line = mUnit.readLine();
            int Number, Value;
            if (std::sscanf(Line.constData(), "holds %d %d", &Number, &Value) == 2)
                mHolds[Number / SETTINGS].at(std::size_t(Number % SETTINGS)) = Value;
            else
                std::cout << Line.constData() << std::flush;
        }
    }

    static std::string TextOf(const tPreamp &Preamp)
    {
        return FormatText("%d dB%s%s", Preamp[GAIN_DB], Preamp[PHANTOM_POWER] ? ", 48 V" : "",
                          Preamp[PAD] ? ", pad" : "");
    }

    /// With the preamp's number among the inputs of both ports, what it does, and what the unit holds for it.
    void ForPreamps(const auto &Do)
    {
        constexpr int INPUTS_PER_SLOT = 16, CARD_OF_SECOND_ROOK = 3, CARD_OF_FIRST_ROOKBETA = 4;
        for (const sBox &Box : mBoxes) {
            const sScriptedExpander &Expander = *Box.mExpander;
            const int FirstOfPort = Box.mLink == &mBus.mTether ? 0 : INPUTS;
            const bool IsDrift = Expander.mVersion[0] < '0';
            for (const auto &[Card, Bytes] : Expander.mPreamps) {
                // Rooks hear what is meant for the other one, too.
                if (IsDrift && (Card == CARD_OF_SECOND_ROOK) != (Expander.mSlot == 1))
                    continue;
                const int Sockets = Expander.mModel == 48 ? 12 : 8;
                const int First = IsDrift ? (Card == CARD_OF_FIRST_ROOKBETA ? 0 : Sockets * Card)
                                          : INPUTS_PER_SLOT * Expander.mSlot.value_or(0) + Sockets * Card;
                for (int Socket = 0; Socket < Sockets && Expander.mSlot && Expander.mIsPlugged; ++Socket) {
                    const auto Held = Expander.Preamp(Socket, Card);
                    const tPreamp &Wanted = mHolds[FirstOfPort + First + Socket];
                    const bool IsDeluxe = Bytes.front() == 23;
                    // Several gains have one code: the rest is done digitally.
                    const bool HasGain =
                        IsDrift || Held.mGainCode == (IsDeluxe ? Wanted[GAIN_DB] : PREAMP_GAINS[Wanted[GAIN_DB]].mCode);
                    const auto *const Row = std::ranges::find(PREAMP_GAINS, Held.mGainCode, &sPreampGain::mCode);
                    const int dB = IsDeluxe ? Held.mGainCode : int(Row - PREAMP_GAINS);
                    Do(FirstOfPort + First + Socket,
                       tPreamp{HasGain ? Wanted[GAIN_DB] : dB, Held.mPhantomPower, Held.mPad}, Wanted);
                }
            }
        }
        for (const auto &[Channel, Held] : mDantePreamps)
            Do(INPUTS + Channel, Held, mHolds[INPUTS + Channel]);
    }

    static std::string NameOf(int Input)
    {
        return FormatText(Input < INPUTS ? "Tether %d" : "I/O port %d", Input % INPUTS + 1);
    }

    void Show()
    {
        for (std::size_t Box = 0; Box < mBoxes.size(); ++Box) {
            const sScriptedExpander &Expander = *mBoxes[Box].mExpander;
            std::cout << "Box " << Box + 1 << (Expander.mIsPlugged ? "" : " is unplugged,")
                      << (Expander.mSlot ? " has slot " + std::to_string(*Expander.mSlot) : " has no slot") << '\n';
        }
        ForPreamps([&](int Input, const tPreamp &Held, const tPreamp &Wanted) {
            if (Held != Wanted)
                std::cout << NameOf(Input) << ": " << TextOf(Held) << " INSTEAD OF " << TextOf(Wanted) << '\n';
            else if (Held != tPreamp{Held[GAIN_DB]} || Held[GAIN_DB] != nMicPre::GAIN.mDefault)
                std::cout << NameOf(Input) << ": " << TextOf(Held) << '\n';
        });
        constexpr int FAR_END_TRIM = 1;
        for (const auto &[Setting, Value] : mEchoCanceller.mSettings) {
            if (Setting.second == FAR_END_TRIM && Value != 0)
                std::cout << "AEC " << Setting.first + 1 << ": far-end trim " << Value / 256.0 << " dB\n";
        }
    }

    void Watch()
    {
        ForPreamps([&](int Input, const tPreamp &Held, const tPreamp &Wanted) {
            const bool IsPowered = Held[PHANTOM_POWER] > Wanted[PHANTOM_POWER];
            int &Seconds = mSecondsOfDifference[Input];
            Seconds = Held == Wanted ? 0 : Seconds + 1;
            if (Seconds == (IsPowered ? 2 : 10))
                std::cout << FormatText("%s has had %s for %d s instead of %s\n", NameOf(Input).c_str(),
                                        TextOf(Held).c_str(), Seconds, TextOf(Wanted).c_str())
                          << std::flush;
        });
    }

    cScriptedBus mBus;
    cScriptedAECModule mEchoCanceller;
    std::vector<sBox> mBoxes;
    std::map<int, tPreamp> mDantePreamps;
    /// What the unit holds, for the inputs of the Tether port and then of the I/O port.
    std::map<int, tPreamp> mHolds;
    std::map<int, int> mSecondsOfDifference;
    int mSocket = -1;
    std::unique_ptr<QSocketNotifier> mRequests;
    QProcess mUnit;
    QTimer mSecond;
};

} // namespace

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication Application(argc, argv);
    const QStringList Arguments = QCoreApplication::arguments();
    const std::string ModelName = "Zem-" + Arguments.value(1).toStdString();
    const auto Model = nZemUnitType::eZemUnitType(std::ranges::find(UNIT_MODEL_NAMES, ModelName) - UNIT_MODEL_NAMES);
    if (Model == nZemUnitType::NUMBER_OF_ZEM_UNIT_TYPES || Arguments.size() < 3) {
        std::cerr << "Usage: UnitWithExpanders 64|32|16 FOLDER\n";
        return 1;
    }
    if (Arguments.size() > 3) {
        cFileLocations::SetRoot(Arguments[2]);
        cFileLocations::ConfigureForUnitType(Model);
        return RunUnit(Model, Arguments[3].toInt());
    }

    const cUnixSignalManager SignalManager;
    cUnixSignalManager::SetUpUnixHandler();
    cRack Rack;
    QByteArray Lines;
    QSocketNotifier Input(STDIN_FILENO, QSocketNotifier::Read);
    QObject::connect(&Input, &QSocketNotifier::activated, [&] {
        char Bytes[1000];
        const auto Count = read(STDIN_FILENO, Bytes, sizeof Bytes);
        Input.setEnabled(Count > 0);
        Lines.append(Bytes, int(std::max<ssize_t>(Count, 0)));
        for (int End; (End = Lines.indexOf('\n')) >= 0; Lines.remove(0, End + 1))
            Rack.Do(Lines.left(End).toStdString());
    });
    return QCoreApplication::exec();
}
