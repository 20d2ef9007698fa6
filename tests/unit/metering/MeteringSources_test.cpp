/*
 * Checks that a metering driver's raw level words reach a linked client as message bytes, with the
 * loud end and the silent end of the scale in the right places.
 */
#include "UnitTest.h"

#include "unit/metering/MeteringDriver.h"

namespace {

using cMeteringSourcesTest = cUnitTest;

TEST_F(cMeteringSourcesTest, AWordAboveFullScaleIsLoudAndNotSilent)
{
    constexpr UWORD SECOND_BLOCK = 0x1002;
    cMeteringDriverBase Driver(1, 1);
    cRecordingObject Client("Client");
    Link({.mSourceParam = SECOND_BLOCK,
          .mDestParam = SECOND_BLOCK,
          .mSourcePath = "Metering Sources",
          .mDestinationPath = "Client"});
    // Two side chains of 21 bits, two reductions of 23.
    Driver.GetMeterData()[5 * 64] = 0x1FFFFF;
    // 0x200000 is one more than 21 bits hold and has to read 0, while the zero word below reads
    // 0x8001, the silent end.
    Driver.GetMeterData()[6 * 64] = 0x200000;
    Driver.GetMeterData()[7 * 64] = 0;
    Driver.GetMeterData()[8 * 64] = 0x800000;
    Tick();
    EXPECT_THAT(Client.Received(SECOND_BLOCK).back(), testing::ElementsAre(0, 14, 0, 0, 0x80, 0x01, 0, 0));
}

} // namespace
