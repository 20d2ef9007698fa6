/*
 * Sends commands to objects of another unit, which the test plays itself, and checks what becomes
 * of them when that unit is silent or lost.
 */
#include "MessagingCoreTest.h"
#include "OtherUnits.h"

#include "app/hub/UnitCommands.h"

using cUnitCommandsTest = cMessagingCoreTest;

TEST_F(cUnitCommandsTest, ThoseThatWaitFailWithTheConnectionAndDoNotOpenItAgain)
{
    cOtherUnits Units;
    Units.Add("Rack", {"Clock"});
    Units.mAnswering = false;
    cRecordingObject Asker("Asker");
    cUnitCommands Commands;
    for (int i = 0; i < 3; ++i)
        Commands.Send("Rack/Clock", cZuNetMessage(), Asker.GetHandle());
    Deliver();

    Units.Lose("Rack");
    Deliver();
    // Three commands were waiting when the unit was lost. With this later one that makes four
    // failures, and still one connection attempt.
    Commands.Send("Rack/Clock", cZuNetMessage(), Asker.GetHandle());
    Deliver();
    EXPECT_THAT(Asker.Received(M_REPLY_FAIL), testing::SizeIs(4));
    EXPECT_EQ(Units.mConnectionAttempts, 1);
}

TEST_F(cUnitCommandsTest, ACommandToARememberedObjectWaitsForNoAnswer)
{
    cOtherUnits Units;
    Units.Add("Rack", {"Clock"});
    cUnitCommands Commands("Commands", 1);
    Commands.Find("Rack/Clock");
    Deliver();
    EXPECT_THAT(Units.mMessages, testing::IsEmpty());

    // With nobody answering, the command can arrive only because the earlier Find is remembered.
    Units.mAnswering = false;
    Commands.Send("Rack/Clock", 300);
    Deliver();
    EXPECT_THAT(Units.mMessages, testing::ElementsAre(testing::Field(&cZuNetMessage::mMethod, 300)));
}
