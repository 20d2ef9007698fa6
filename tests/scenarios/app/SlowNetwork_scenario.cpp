/*
 * Connects through a proxy that counts round trips, as these decide how long connecting takes on a
 * slow network, and limits them to 20.
 */
#include "UnitProcessTest.h"

namespace {

using cSlowNetworkScenario = cUnitProcessTest;

TEST_F(cSlowNetworkScenario, ConnectingWaitsForItOnlyAFewTimes)
{
    StartUnitBehindProxy({"64"});
    Connect(cRoundTripCounter::ADDRESS);
    const int RoundTrips = mProxy->TakeRoundTrips();
    std::cout << "Round trips of connecting to a Zem-64: " << RoundTrips << std::endl;
    EXPECT_TRUE(mManager.connectedToUnit());
    EXPECT_LE(RoundTrips, 20);
}

} // namespace
