#include "OtherUnits.h"
#include "VelBoxTest.h"

#include "model/scenes/EnginebaySceneHeaderGetter.h"
#include "unit/scenes/EmbeddedPatchRecall.h"
#include "zunet/transport/MultiUnitFinder.h"

using namespace testing;

namespace {

std::span<const char> Terminated(const std::string &Text)
{
    return {Text.c_str(), Text.size() + 1};
}

class cEmbeddedPatchRecallTest : public cMessagingCoreTest {
protected:
    void Recall(const std::string &Target, UWORD Delay = 0)
    {
        mScenes.Send(mRecall, 14, UBYTE(1), UWORD(12), Delay, Terminated(Target));
        Deliver();
    }

    const std::string mUnitName = "Hall";
    cRecordingObject mScenes{"Unit Scene Manager"};
    cEmbeddedPatchRecall mRecall{mUnitName};
};

TEST_F(cEmbeddedPatchRecallTest, EachRecallWaitsForItsOwnDelay)
{
    Recall("Local Unit", 512);
    Recall("Local Unit", 256);
    Tick(50);
    EXPECT_THAT(mScenes.Received(0x1002), IsEmpty());
    Tick(50);
    EXPECT_THAT(mScenes.Received(0x1002), ElementsAre(ElementsAre(0, 12)));
    Tick();
    EXPECT_THAT(mScenes.Received(0x1002), SizeIs(2));
    Tick();
    EXPECT_EQ(mScenes.Find("Embedded Scene Recall Worker 01"), INVALID_HANDLE);
}

TEST_F(cEmbeddedPatchRecallTest, OnlyOtherUnitsThatAnnounceThemselvesAreAsked)
{
    cOtherUnits Units;
    cApplicationUnitFinder Finder;
    for (const char *Name : {"Hall", "Bar", "Foyer", "Hidden"})
        Units.Add(Name, {"Unit Scene Manager"});
    for (const char *Name : {"Hall", "Bar", "Foyer"})
        Finder.UnitSeen({QHostAddress("10.0.0.2"), Name, "Varrow Find", {}});
    for (const char *Name : {"Hall", "Bar", "Foyer", "Hidden"})
        Recall(Name, 256);
    Units.Lose("Foyer");
    Tick(60);
    EXPECT_THAT(Units.mLookUps, ElementsAre("Bar/Unit Scene Manager", "Foyer/Unit Scene Manager"));
    EXPECT_THAT(Units.mMessages, ElementsAre(Field(&cZuNetMessage::mMethod, 0x1002)));
}

TEST_F(cEmbeddedPatchRecallTest, AUnitWhoseConnectionEndsDuringTheDelayIsSoughtOnceMore)
{
    cOtherUnits Units;
    cApplicationUnitFinder Finder;
    Finder.UnitSeen({QHostAddress("10.0.0.2"), "Foyer", "Varrow Find", {}});
    Units.Add("Foyer", {"Unit Scene Manager"});
    Recall("Foyer", 256);
    Units.Lose("Foyer");
    const UWORD Again = Units.Add("Foyer", {"Another object", "Unit Scene Manager"});
    Tick(60);
    ASSERT_THAT(Units.mMessages, SizeIs(1));
    EXPECT_EQ(Units.mMessages[0].mConnectionId, Again);
    EXPECT_EQ(Units.mMessages[0].mDestination, 2);

    Units.mAnswering = false;
    Units.mLookUps.clear();
    Recall("Foyer");
    for (int Cut = 0; Cut < 2; ++Cut) {
        Units.Lose("Foyer");
        Units.Add("Foyer", {"Unit Scene Manager"});
        Tick(5);
    }
    EXPECT_THAT(Units.mLookUps, SizeIs(2));
    EXPECT_EQ(mScenes.Find("Embedded Scene Recall Worker 01"), INVALID_HANDLE);
}

using cScenesOfAUnitTest = cVelBoxTest;

TEST_F(cScenesOfAUnitTest, ASceneRecallsTheOneThatWasAddedToIt)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    Send("Unit Scene Manager", 258, UWORD(0));
    Send("Embedded Scene Recall", 256, UWORD(7), UWORD(0), Terminated("Local Unit"));
    Send("Unit Scene Manager", 256, UWORD(0), Terminated("Embedded Scene Recall"));
    Link({0x1005, 0x1000, "Unit Scene Manager", "Client"});
    Send("Unit Scene Manager", 0x1000, UWORD(0));
    Tick(5);
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0, 0), ElementsAre(0, 7)));
}

TEST_F(cScenesOfAUnitTest, AGetterFetchesAllHeadersAndThenThoseThatChange)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    Send("Unit Scene Manager", 258, UWORD(499));
    std::vector<UWORD> Arrived;
    const cEnginebaySceneHeaderGetter Getter("Getter", [&](UWORD Scene) { Arrived.push_back(Scene); },
                                             {.mRequestsAtOnce = 7});
    WaitForLinks();
    EXPECT_THAT(Arrived, SizeIs(500));
    EXPECT_EQ(Getter.GetSceneHeader(499)->mName, "Preset 500");
    EXPECT_EQ(Getter.GetSceneHeader(500), nullptr);

    Arrived.clear();
    Send("Unit Scene Manager", 268, UWORD(7), Terminated("Evening"));
    EXPECT_THAT(Arrived, ElementsAre(7));
    EXPECT_EQ(Getter.GetSceneHeader(7)->mName, "Evening");
}

TEST_F(cScenesOfAUnitTest, AGetterGoesOnAfterARefusal)
{
    cRecordingObject Scenes("Unit Scene Manager");
    const cEnginebaySceneHeaderGetter Getter("Getter", [](UWORD) {}, {});
    Deliver();
    Scenes.Send(Getter, M_REPLY_FAIL);
    Deliver();
    EXPECT_THAT(Scenes.Received(260), ElementsAre(ElementsAre(0, 0), ElementsAre(0, 1)));
}

} // namespace
