#include "MessagingCoreTest.h"

using testing::ElementsAre;

namespace {

constexpr UWORD VALUE = PARAMETER_BASE;

/// Keeps one value, tells it to new subscribers and passes changes on.
class cValueObject : public cRecordingObject {
public:
    using cRecordingObject::cRecordingObject;

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == VALUE) {
            mValue = Message.GetDataBufferUBYTE(0);
            InformOtherObjects(Message);
        }
        cRecordingObject::EntrypointMessage(Message);
    }

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD) override
    {
        SendValues(ConnectionId, Handle, DestinationMethod, mValue);
    }

    UBYTE mValue = 7;
};

class cSystemBuilderTest : public cMessagingCoreTest {
protected:
    cValueObject mFader{"Fader"};
    cValueObject mMotor{"Motor"};
    cRecordingObject mHand{"Hand"};
};

TEST_F(cSystemBuilderTest, ABidirectionalLinkSyncsOneWayAndFollowsBothWays)
{
    Link({.mSourceParam = VALUE,
          .mDestParam = VALUE,
          .mSourcePath = "Fader",
          .mDestinationPath = "Motor",
          .mSync = true},
         true);
    EXPECT_FALSE(gSystemBuilder->IsBusy());
    EXPECT_THAT(mMotor.Received(VALUE), ElementsAre(ElementsAre(7)));
    EXPECT_THAT(mFader.Received(VALUE), ElementsAre());

    mHand.Send(mFader, VALUE, UBYTE(1));
    Deliver();
    mHand.Send(mMotor, VALUE, UBYTE(2));
    Deliver();
    EXPECT_THAT(mMotor.Received(VALUE), ElementsAre(ElementsAre(7), ElementsAre(1), ElementsAre(2)));
    EXPECT_THAT(mFader.Received(VALUE), ElementsAre(ElementsAre(1), ElementsAre(2)));
}

} // namespace
