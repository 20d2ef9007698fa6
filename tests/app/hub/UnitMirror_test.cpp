/*
 * Links mirrors to objects of a running unit and checks which values pass between them. Two
 * mirrors on one object show what the unit hands on: what one sends, the other hears. Work is
 * queued until the unit runs, so the order of calls before a Run decides what arrives.
 */
#include "RunningUnitTest.h"

#include "app/hub/UnitMirror.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr char FIRST[] = "Digital Attenuator Input Channel 01";
constexpr char SECOND[] = "Digital Attenuator Input Channel 02";
constexpr UWORD TRIM = 0x1000;

class cUnitMirrorTest : public cRunningUnitTest {
protected:
    cUnitMirrorTest() { Start(); }

    // Runs the unit and hands over what came in, leaving the list empty, so that each expectation
    // sees what is new since the last one.
    std::vector<int> Heard()
    {
        Run();
        return std::exchange(mHeard, {});
    }

    std::vector<int> mHeard;
};

TEST_F(cUnitMirrorTest, SendsEachValueOrTheLastEditAndLeavesAnOldTargetAtOnce)
{
    cUnitMirror Mine("Mine", FIRST, 2);
    cUnitMirror Other("Other", FIRST, 2);
    Mine.LinkToUnit(TRIM);
    Other.Follow(TRIM, [this](UWORD Trim) { mHeard.push_back(Trim); });
    EXPECT_THAT(Heard(), ElementsAre(0x8000));

    Mine.Send(TRIM, UWORD(0x8100));
    Mine.Send(TRIM, UWORD(0x8200));
    // Edits may replace each other while they wait, sent values may not: 0x8300 gives way to
    // 0x8400, but 0x8100 and 0x8200 both arrive.
    Mine.Edit(TRIM, UWORD(0x8300));
    Mine.Edit(TRIM, UWORD(0x8400));
    EXPECT_THAT(Heard(), ElementsAre(0x8100, 0x8200, 0x8400));
    Other.Refresh(TRIM);
    EXPECT_THAT(Heard(), ElementsAre(0x8400));

    Mine.Retarget(SECOND);
    Mine.Send(TRIM, UWORD(0x8500));
    EXPECT_THAT(Heard(), IsEmpty());
    // Other still follows the first channel here. Once it moves, it hears the second one's present
    // value, 0x8600, and not the earlier 0x8500.
    Mine.Send(TRIM, UWORD(0x8600));
    Other.Retarget(SECOND);
    EXPECT_THAT(Heard(), ElementsAre(0x8600));
}

TEST_F(cUnitMirrorTest, WhatIsSentBeforeItsLinkIsMadeArrivesInOrderAndIsShown)
{
    cUnitMirror Other("Other", FIRST, 2);
    Other.Follow(TRIM, [this](UWORD Trim) { mHeard.push_back(Trim); });
    Heard();
    cUnitMirror Mine("Mine", FIRST, 2);
    UWORD Shown = 0;
    Mine.Follow(TRIM, [&](UWORD Trim) { Shown = Trim; });
    Mine.Send(TRIM, UWORD(0x8100));
    Mine.Send(TRIM, UWORD(0x8200));
    Tick(15);
    EXPECT_THAT(Heard(), ElementsAre(0x8100, 0x8200));
    EXPECT_EQ(Shown, 0x8200);
}

TEST_F(cUnitMirrorTest, DataThatIsTooShortReachesNoReceiver)
{
    cUnitMirror Mirror("Mine", FIRST, 2);
    // The receiver wants three bytes, a UWORD and a UBYTE, but the unit's value has two.
    Mirror.Follow(TRIM, [this](UWORD Trim, UBYTE) { mHeard.push_back(Trim); });
    ExpectErrorTrace("Message too short: Mine, Method: 0x1000, Length: 2");
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(cUnitMirrorTest, RequestsAreAnsweredAlsoWithoutATarget)
{
    auto Mirror = std::make_unique<cUnitMirror>("Mine", FIRST, 2);
    Mirror->OnAnswer(M_REPLY_OK, [this](const cZuNetMessage &Store) { mHeard.push_back(Store.mLength > 0); });
    // Destroys the mirror from within its own callback, which the mirror must survive.
    Mirror->OnAnswer(M_REPLY_FAIL, [&] {
        mHeard.push_back(-1);
        Mirror.reset();
    });
    Mirror->Request(M_ALL_GET_CURRENT_STORE);
    EXPECT_THAT(Heard(), ElementsAre(true));

    Mirror->Retarget("Nobody");
    Mirror->Request(M_ALL_GET_CURRENT_STORE);
    ExpectErrorTrace("Can't find = \"Nobody\"");
    EXPECT_THAT(Heard(), ElementsAre(-1));
}

} // namespace
