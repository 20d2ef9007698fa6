#include "UnitProcessTest.h"

#include "app/scenes/SceneManagerBackend.h"

namespace {

using cPresetsScenario = cUnitProcessTest;

TEST_F(cPresetsScenario, AllHeadersTakeFewRoundTrips)
{
    StartUnitBehindProxy();
    cSceneNameBackend Names({.mPathPrefix = std::string(cRoundTripCounter::ADDRESS) + "/"});
    int Headers = 0;
    QObject::connect(&Names, &cSceneNameBackend::HeaderReceived, [&] { ++Headers; });
    ASSERT_TRUE(WaitUntil([&] { return Headers == 500; }));
    const int RoundTrips = mProxy->TakeRoundTrips();
    std::cout << "Round trips of 500 headers: " << RoundTrips << std::endl;
    EXPECT_LE(RoundTrips, 40);
}

} // namespace
