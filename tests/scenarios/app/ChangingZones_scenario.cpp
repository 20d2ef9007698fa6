#include "UnitProcessTest.h"

#include "app/channels/ZoneChannelBackend.h"

namespace {

using cChangingZones = cUnitProcessTest;

TEST_F(cChangingZones, WhileTheBlocksAreBeingLinked)
{
    StartUnit();
    // As soon as the zones are known the links of their blocks are on their way.
    bool Changed = false;
    QObject::connect(&mManager, &cSystemManager::zoneChannelBackendsNoRHSChanged, [&] {
        if (mManager.numberOfZones() == 0 || std::exchange(Changed, true))
            return;
        mManager.setZonesConfig(3, {true}, {});
        mManager.setInputsStereoConfig(QVector<bool>(16, true).toList());
    });
    Connect("127.0.0.1");
    ASSERT_TRUE(mManager.connectedToUnit());
    ASSERT_TRUE(WaitUntil([this] { return mManager.zoneChannelBackendsNoRHS().size() == 2; }));
    ASSERT_TRUE(WaitUntil([this] { return mManager.inputChannelBackendsNoRHS().size() == 16; }));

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
        ASSERT_TRUE(WaitUntil([&] { return Linked; }));
        qobject_cast<cPairedChannel *>(Channel)->delayValueDriver()->setNetworkValue(480);
        EXPECT_TRUE(WaitUntil([&] { return Held->networkValue() == 480; }));
    }
    EXPECT_TRUE(Disconnects());
}

} // namespace
