/*
 * Checks the life of the net object that a driver owns: it is made under a name, refused while
 * another one exists, and takes its links along when it is destroyed. The switch driver reads and
 * writes a plain member, so a test changes that member and ticks to see what reaches the remote
 * object.
 */
#include "MessagingCoreTest.h"

#include "zunet/controls/SwitchObject.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A driver that makes its net object when it gets a name, as those of the pages do.
class cNamedSwitch : public cSwitchBaseDriver {
public:
    // Done here and not left to the base, whose destructor reports a net object that still exists,
    // as the last test shows.
    ~cNamedSwitch() override { DestroyAudioObject(); }
    bool SetName(const std::string &Name) { return CreateAudioObject<cSwitchObject>(Name, *this, true) != nullptr; }

    UBYTE ReadSwitch() override { return mValue; }
    void WriteSwitch(UBYTE Value) override { mValue = Value; }

    UBYTE mValue = 0;
};

class cAudioDriverTest : public cMessagingCoreTest {
protected:
    cNamedSwitch mSwitch;
    cRecordingObject mRemote{"Remote"};
};

TEST_F(cAudioDriverTest, ADriverHasOneNetObjectAtATime)
{
    EXPECT_FALSE(mSwitch.SetName(""));
    EXPECT_EQ(mSwitch.GetObjectName(), "");

    EXPECT_TRUE(mSwitch.SetName("Mute"));
    ExpectErrorTrace("Driver already has a net object");
    EXPECT_FALSE(mSwitch.SetName("Solo"));
    EXPECT_EQ(mSwitch.GetObjectName(), "Mute");

    mSwitch.DestroyAudioObject();
    EXPECT_FALSE(mSwitch.HasAudioObject());
    EXPECT_TRUE(mSwitch.SetName("Mute")) << "the name is free again";
    EXPECT_EQ(mSwitch.GetObjectName(), "Mute");
}

TEST_F(cAudioDriverTest, LinksEndWithTheNetObject)
{
    mSwitch.Link("Remote", PARAMETER_BASE + 1);
    Deliver();
    EXPECT_THAT(mRemote.mMessages, IsEmpty()) << "no net object yet";

    mSwitch.SetName("Mute");
    Tick();
    mSwitch.ReverseLink("Remote", PARAMETER_BASE + 1, false, true, false);
    Deliver();
    mSwitch.mValue = 1;
    Tick();
    // The 0 is the value at the time of linking and the 1 the change found by the tick. The same
    // list is expected again below, because the 2 set after the destruction must not arrive.
    EXPECT_THAT(mRemote.Received(PARAMETER_BASE + 1), ElementsAre(ElementsAre(0), ElementsAre(1)));

    mSwitch.DestroyAudioObject();
    mSwitch.mValue = 2;
    Tick();
    EXPECT_THAT(mRemote.Received(PARAMETER_BASE + 1), ElementsAre(ElementsAre(0), ElementsAre(1)));
}

TEST_F(cAudioDriverTest, AForgottenNetObjectGoesWithItsDriver)
{
    class cForgetful : public cAudioDriver {
    public:
        cForgetful() { CreateAudioObject<cRecordingObject>("Forgotten"); }
    };
    ExpectErrorTrace("The audio object should have been destroyed by now");
    {
        cForgetful Driver;
    }
    // Making an object under the same name succeeds only if the forgotten one has left the
    // registry.
    mSwitch.SetName("Forgotten");
    EXPECT_EQ(mSwitch.GetObjectName(), "Forgotten");
}

} // namespace
