/*
 * Checks that a level meter and a gate reduction meter both read 0 as long as no message has
 * reached their hub.
 */
#include "MessagingCoreTest.h"

#include "app/hub/ParamHub.h"
#include "model/protocol/Metering.h"

namespace {

using cMetersTest = cMessagingCoreTest;

TEST_F(cMetersTest, ShowNothingBeforeTheirFirstReading)
{
    cParamHub Hub("Meters", {}, nMetering::OBJECT.mParameters);
    EXPECT_EQ(Hub.Driver(nMetering::INPUT_POST_FADER[0])->value(), 0);
    EXPECT_EQ(Hub.Driver(nMetering::INPUT_GATE_REDUCTION[0])->networkValue(), 0);
}

} // namespace
