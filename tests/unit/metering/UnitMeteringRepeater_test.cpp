/*
 * Checks that a changed peak hold is kept in storage, by rebuilding the repeater on reopened
 * storage and comparing the status bytes that it replies with.
 */
#include "UnitTest.h"

#include "unit/metering/UnitMeteringRepeater.h"

using testing::ElementsAre;

namespace {

enum : UWORD { PEAK_HOLD = 5589 };

class cUnitMeteringRepeaterTest : public cUnitTest {
protected:
    void Start()
    {
        // The old repeater was built on *mStorage, so it goes before the storage is reopened.
        mRepeater.reset();
        ReopenStorage();
        mRepeater = std::make_unique<cUnitMeteringRepeater>("Metering Repeater", *mStorage, 16, 16);
    }

    std::vector<int> Status()
    {
        mClient.mMessages.clear();
        mClient.Send(*mRepeater, M_ALL_GET_CURRENT_STORE);
        Deliver();
        return mClient.Received(M_REPLY_OK).at(0);
    }

    cRecordingObject mClient{"Client"};
    std::unique_ptr<cUnitMeteringRepeater> mRepeater;
};

TEST_F(cUnitMeteringRepeaterTest, KeepsItsBallistics)
{
    Start();
    EXPECT_THAT(Status(), ElementsAre(1, 0xA8, 0x00, 0x7E, 0x80, 0, 25));
    mClient.Send(*mRepeater, PEAK_HOLD, UWORD(50));
    Deliver();
    Start();
    // Only the last byte differs, 25 before and 50 now.
    EXPECT_THAT(Status(), ElementsAre(1, 0xA8, 0x00, 0x7E, 0x80, 0, 50));
}

} // namespace
