// A Zem-64 whose hardware ticks, with three expanders on its Tether port and a card in its I/O port:
//
//     ScriptedUnit CARD_ID|player
//
// With "player" it is a Zem-32 without a card that plays tracks, and whose own clock is three minutes slow.
//
// It takes words on its standard input, a line each, and answers each: "pull" and "plug" the Tether cable; "preamps",
// "converters" and "card" for the last such bytes that the first expander or the card has got, "rates" for
// those of the third expander; "bridging"; "tone" puts 1 kHz into the analyser's meters.

#include "ScriptedBus.h"
#include "ScriptedClock.h"
#include "ScriptedPlayer.h"

#include "base/FileLocations.h"
#include "base/UnixSignalManager.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "model/protocol/EventLog.h"
#include "unit/assembly/VelBox.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QGuiApplication>
#include <QSocketNotifier>
#include <QTemporaryDir>
#include <QTimer>

#include <cmath>
#include <iostream>

namespace {

struct sSwitch : cEthernetSwitchSetup {
    void SetPortEnabledState(bool Enabled) override { mIsOpen = Enabled; }
    bool mIsOpen = false;
};

std::string LastOf(const std::vector<std::vector<UBYTE>> &Messages)
{
    return Messages.empty()
               ? ""
               : QByteArray((const char *)Messages.back().data(), int(Messages.back().size())).toHex(' ').toStdString();
}

/// At -6 dB on the left and -12 dB on the right, and 3 dB less in each band further away.
void PlayTone(cMeteringDriverBase::tMeterData &Words)
{
    constexpr int BANDS = 31, KILOHERTZ = 17;
    for (int Band = 0; Band < BANDS; ++Band) {
        const auto Left = ULONG(0x100000 * std::exp2(-std::abs(Band - KILOHERTZ) / 2.0));
        Words[std::size_t(FIRST_BAND_METERS + Band)] = Left;
        Words[std::size_t(SECOND_BAND_METERS + Band)] = Left / 2;
    }
}

} // namespace

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication Application(argc, argv);
    const QTemporaryDir Folder;
    cFileLocations::SetRoot(Folder.path());
    const QString Argument = QCoreApplication::arguments().value(1);
    const bool IsPlayer = Argument == "player";
    const auto Model = IsPlayer ? nZemUnitType::ZEM_32_TINDLE : nZemUnitType::ZEM_64_VARROW;
    cFileLocations::ConfigureForUnitType(Model);
    const cUnixSignalManager SignalManager;
    cUnixSignalManager::SetUpUnixHandler();
    const auto EventLogger = cEventLoggerController::InitEventLogger();

    const auto Switch = std::make_shared<sSwitch>();
    sUnitHardware Hardware{.mEthernetSwitch = Switch};
    const auto Bus = cScriptedBus::FitTo(Hardware);
    Bus->mTether.mPHY = cScriptedLink::MBIT_1000;
    Bus->mTether.Add(cScriptedLink::StrandHub());
    const auto &Alpha = Bus->mTether.Add(cScriptedLink::StrandAlpha({1, 7, 3, 0}));
    Bus->mTether.Add(cScriptedLink::StrandBeta(1)).mStatusBits = 0x03;
    const auto &Outputs = Bus->mTether.Add(cScriptedLink::StrandAlpha({4, 2, 6, 0}));
    Bus->mTether.mExpanders.back().mPort = 2;
    if (IsPlayer) {
        Hardware.mAudioPlayer = std::make_shared<cScriptedPlayer>();
        Hardware.mClock = std::make_shared<cScriptedClock>(QDateTime::currentDateTime().addSecs(-180));
    } else {
        Bus->mSlot.mCardId = UBYTE(Argument.toInt());
    }
    Bus->mSlot.mLink.Add(cScriptedLink::StrandBeta());
    Bus->mSlot.mMADIStatus[0] = 0x1F40;
    Bus->mSlot.DanteSays(3, {3, 7});
    Bus->mSlot.DanteSays(2, {0xFF, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});

    cLiveMessagingCore MessagingCore;
    const cPollLocked<cEventLogServer> EventLogServer(nEventLog::OBJECT.mName);
    cPollLocked<cVelBox> Unit(Model, Hardware);
    {
        const cPollLock Lock;
        Unit->Initialise(IsPlayer ? "Zem-32" : "Zem-64");
    }
    MessagingCore.Start();
    const cZuNetTCPServer Server;

    QTimer Tick;
    Tick.callOnTimeout([&] {
        const cPollLock Lock;
        Unit->TickEvent();
    });
    Tick.start(20);

    QSocketNotifier Input(0, QSocketNotifier::Read);
    QObject::connect(&Input, &QSocketNotifier::activated, [&] {
        std::string Word, Answer;
        Input.setEnabled(bool(std::getline(std::cin, Word)));
        const cPollLock Lock;
        if (Word == "pull")
            Bus->mTether.PullCable();
        else if (Word == "plug")
            Bus->mTether.mPHY = cScriptedLink::MBIT_1000;
        else if (Word == "preamps" || Word == "converters")
            Answer = LastOf(Alpha.Got(Word == "preamps" ? 9 : 20));
        else if (Word == "rates")
            Answer = LastOf(Outputs.Got(21));
        else if (Word == "card")
            Answer = LastOf(Bus->mSlot.mMessages);
        else if (Word == "bridging")
            Answer = Switch->mIsOpen ? "on" : "off";
        else if (Word == "tone")
            PlayTone(Unit->GetAudioCore().GetMeteringDriver().GetMeterData());
        std::cout << "answer:" + Answer + "\n" << std::flush;
    });

    std::cout << "ready" << std::endl;
    return QCoreApplication::exec();
}
