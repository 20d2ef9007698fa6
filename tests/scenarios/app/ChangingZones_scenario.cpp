/*
 * Runs the system manager against a unit in a process of its own and checks that reconfiguring
 * zones and inputs reaches every party. The first test changes zones and stereo pairs from inside
 * the signal that announces the zones, then sets delays through the channels and reads them back
 * through a separate hub. The second fills an automatic mic mixer, pairs some of its inputs from a
 * second program and from this one, and compares what both programs list. Nothing here is
 * synchronous, so each step is followed by a wait for its effect.
 */
#include "UnitProcessTest.h"

#include "app/channels/AMMManagerBackend.h"
#include "app/channels/InputChannelBackend.h"
#include "app/channels/ZoneChannelBackend.h"

#include <QTemporaryDir>

namespace {

using cChangingZones = cUnitProcessTest;
using cPairingInputs = cUnitProcessTest;

TEST_F(cChangingZones, WhileTheBlocksAreBeingLinked)
{
    StartUnit();
    // As soon as the zones are known the links of their blocks are on their way.
    bool Changed = false;
    // With no zones yet the slot returns before it touches the flag. Otherwise std::exchange sets
    // the flag before the configuration calls, so a signal that they raise themselves finds it set
    // and returns.
    QObject::connect(&mManager, &cSystemManager::zoneChannelBackendsNoRHSChanged, [&] {
        if (mManager.numberOfZones() == 0 || std::exchange(Changed, true))
            return;
        mManager.setZonesConfig(3, {true}, {});
        mManager.setInputsStereoConfig(QVector<bool>(16, true).toList());
    });
    Connect("127.0.0.1");
    ASSERT_TRUE(mManager.connectedToUnit());
    // Three zones with the first pair joined leave two backends, one for zones 0 and 1 and one for
    // zone 2. Sixteen joined input pairs likewise leave sixteen.
    ASSERT_TRUE(WaitUntil([this] { return mManager.zoneChannelBackendsNoRHS().size() == 2; }));
    ASSERT_TRUE(WaitUntil([this] { return mManager.inputChannelBackendsNoRHS().size() == 16; }));

    // Indexes count from zero, the object names from one. Channel 0 is thus observed at Zone 02,
    // the other half of its pair, and channel 30 at Input Channel 32, while the unpaired channel 2
    // is observed at itself.
    const std::pair<QObject *, const char *> CASES[] = {
        {mManager.zoneChannelBackend(0), "127.0.0.1/Mix Delay, Zone 02"},
        {mManager.zoneChannelBackend(2), "127.0.0.1/Mix Delay, Zone 03"},
        {mManager.inputChannelBackend(30), "127.0.0.1/Delay, Input Channel 32"}};
    for (const auto &[Channel, Object] : CASES) {
        SCOPED_TRACE(Object);
        cParamHub Unit("Witness", Object, 3);
        bool Linked = false;
        QObject::connect(&Unit, &cParamHub::firstMessageReceivedSignal, [&] { Linked = true; });
        const auto *Held = Unit.CCDriverForParam(0x1000, 0, 0xFFFF);
        // The delay is set only after the witness has heard from its object, so what it reads next
        // has come over a working link.
        ASSERT_TRUE(WaitUntil([&] { return Linked; }));
        qobject_cast<cPairedChannel *>(Channel)->delayValueDriver()->setNetworkValue(480);
        EXPECT_TRUE(WaitUntil([&] { return Held->networkValue() == 480; }));
    }
    EXPECT_TRUE(Disconnects());
}

TEST_F(cPairingInputs, TakesThemOutOfTheirMicMixerInBothPrograms)
{
    // In the usual folder the unit would remember the pairs of another test.
    const QTemporaryDir Folder;
    StartUnit("unit_host", {"32", Folder.path()});
    Connect("127.0.0.1");
    ASSERT_TRUE(mManager.connectedToUnit());
    auto &Mixers = *qobject_cast<cAMMManagerBackend *>(mManager.ammManagerBackend());
    auto &Mixer = *qobject_cast<cAMMBackend *>(Mixers.ammList().first());
    const auto Input = [this](int Index) {
        return qobject_cast<cInputChannelBackend *>(mManager.inputChannelBackend(Index))->ammInputBackend();
    };

    QProcess Second;
    Second.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    Second.start(QCoreApplication::applicationDirPath() + "/SecondProgram", QStringList());
    QByteArray ShownThere;
    const auto BothShow = [&](const QList<QObject *> &Here, const QByteArray &There) {
        // ShownThere outlives the polls: of several waiting lines the last one counts, and without
        // a new line the previous one still does. Both lists must match in the same poll.
        return WaitUntil([&] {
            while (Second.canReadLine())
                ShownThere = Second.readLine().trimmed();
            return Mixer.inputBackends() == Here && ShownThere == There;
        });
    };
    ASSERT_TRUE(BothShow({}, "[]"));
    Mixer.gridItemsChanged(0, {2, 3, 5, 8}, {true, true, true, true});
    ASSERT_TRUE(BothShow({Input(2), Input(3), Input(5), Input(8)}, "[Input 3, Input 4, Input 6, Input 9]"));

    Second.write("3\n");
    ASSERT_TRUE(BothShow({Input(5), Input(8)}, "[Input 6, Input 9]")) << ShownThere.data();
    EXPECT_EQ(Input(2)->property("ammPresence"), -1);

    // Those that are parted again stay out.
    mManager.setInputsStereoConfig({false, false, true});
    // Entry n stands for inputs 2n and 2n+1. Entry 2 pairs inputs 4 and 5, which takes out 5;
    // entry 1 parts 2 and 3, which do not return, so only 8 is left.
    ASSERT_TRUE(BothShow({Input(8)}, "[Input 9]")) << ShownThere.data();
    Second.kill();
    Second.waitForFinished();
    EXPECT_TRUE(Disconnects());
    // Folder is local and is removed at the end of this body, so the unit that uses it has to stop
    // first.
    StopUnit();
}

} // namespace
