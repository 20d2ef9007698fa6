/*
 * Lets a proxy swallow what the unit says after a given number of answers, and checks that
 * connecting then ends with one dialog about the time-out, whichever step it has reached, and
 * works again afterwards.
 */
#include "UnitProcessTest.h"

#include "app/context/SilenceWatch.h"

using testing::ElementsAre;

namespace {

class cSilentUnitScenario : public cUnitProcessTest {
protected:
    void SetLimit(std::chrono::milliseconds Limit)
    {
        cSilenceWatch::mLimit = Limit;
        Restart();
    }
};

TEST_F(cSilentUnitScenario, ThatIsAliveButFallsSilentEndsEveryStepOfConnecting)
{
    // The limit is static, so the test has to put it back itself for those that follow.
    const auto Limit = cSilenceWatch::mLimit;
    StartUnitBehindProxy();
    Connect(cRoundTripCounter::ADDRESS);
    const int RoundTrips = mProxy->TakeRoundTrips();
    EXPECT_TRUE(Disconnects());
    // Empties the list, so that the loop finds the one dialog of its own attempt.
    Dialogs();

    // From the first question of the enquiry, through the login, into the linking.
    SetLimit(std::chrono::milliseconds(500));
    for (const int Answered : {1, 2, 5, 9}) {
        SCOPED_TRACE(testing::Message() << Answered << " of " << RoundTrips);
        mProxy->SwallowAfter(Answered);
        Connect(cRoundTripCounter::ADDRESS);
        EXPECT_FALSE(mManager.connectedToUnit() || mManager.isBusy());
        EXPECT_THAT(Dialogs(), ElementsAre(testing::MatchesRegex(R"(Unable to connect to .* \(Timed out\))")));
    }

    mProxy->SwallowAfter({});
    SetLimit(Limit);
    Connect(cRoundTripCounter::ADDRESS);
    EXPECT_TRUE(mManager.connectedToUnit());
}

} // namespace
