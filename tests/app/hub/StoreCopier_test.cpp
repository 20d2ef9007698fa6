/*
 * Checks how cStoreCopier copies, resets and reads the stores of objects in a running unit. Jobs
 * are queued and go on only while Run() is called, so most tests wait with Finish() until the
 * copier is idle. The outcome is seen through hubs on two attenuators, through expected traces and
 * through callbacks.
 */
#include "RunningUnitTest.h"

#include "app/hub/StoreCopier.h"

using testing::_;
using testing::ElementsAre;
using testing::Optional;

namespace {

const std::string FIRST = "Digital Attenuator Input Channel 01";
const std::string SECOND = "Digital Attenuator Input Channel 02";

class cStoreCopierTest : public cRunningUnitTest {
protected:
    cStoreCopierTest() { Start(); }

    // Has no limit of its own and relies on the copier ending each job, even when an object stays
    // silent.
    static void Finish(const cStoreCopier &Copier)
    {
        while (Copier.IsBusy())
            Run();
    }

    /// The first has a value that the second has not.
    struct sTwoStores {
        // The first Run() links the hubs, the second takes the edit to the unit.
        sTwoStores()
        {
            Run();
            mSource->setNetworkValue(0x8300);
            Run();
        }

        // The hubs must be declared before the drivers that are obtained from them.
        cParamHub mFirst{"First", FIRST, 2};
        cParamHub mSecond{"Second", SECOND, 2};
        cParamHubCCDriver *const mSource = mFirst.CCDriverForParam(0x1000, 0, 0xFFFF);
        cParamHubCCDriver *const mTarget = mSecond.CCDriverForParam(0x1000, 0, 0xFFFF);
    };
};

TEST_F(cStoreCopierTest, WhatIsNotThereIsSkippedAndToldAndTheNextJobRuns)
{
    const sTwoStores Stores;
    int TimesTold = 0;
    cStoreCopier Copier("Copier", [&] { ++TimesTold; });
    ExpectErrorTrace("Can't find = \"No source\"");
    ExpectErrorTrace("Can't find = \"No target\"");
    Copier.Copy("No source", {FIRST});
    // The missing target is skipped and SECOND still gets 0x8300. The reset comes after this copy,
    // so FIRST ends at 0x8000 without changing what was copied. Two jobs meet something missing,
    // yet the callback comes once.
    Copier.Copy(FIRST, {"No target", SECOND});
    Copier.Reset({FIRST});
    Finish(Copier);
    EXPECT_EQ(Stores.mTarget->networkValue(), 0x8300);
    EXPECT_EQ(Stores.mSource->networkValue(), 0x8000);
    EXPECT_EQ(TimesTold, 1);
    Copier.Copy(FIRST, {SECOND});
    Finish(Copier);
    EXPECT_EQ(TimesTold, 1);
}

TEST_F(cStoreCopierTest, ATargetThatTakesItsTimeHoldsUpNoOther)
{
    cRecordingObject Slow("Slow");
    const sTwoStores Stores;
    ExpectErrorTrace("Unknown Method: 10");
    ExpectErrorTrace("Unknown Method: 11");
    cStoreCopier Copier("Copier");
    Copier.Copy(FIRST, {"Slow", SECOND});
    while (Stores.mTarget->networkValue() != 0x8300)
        Run();
    // SECOND already has its value while Slow is still pending.
    EXPECT_TRUE(Copier.IsBusy());
}

TEST_F(cStoreCopierTest, ACopyThatIsCutOffIsTold)
{
    int TimesTold = 0;
    {
        cStoreCopier Copier("Copier", [&] { ++TimesTold; });
        Copier.Copy(FIRST, {SECOND});
    }
    // The copier ends before any Run(), so its destructor reports the unfinished copy.
    EXPECT_EQ(TimesTold, 1);
}

TEST_F(cStoreCopierTest, ASilentObjectEndsItsJobAndItsLateAnswerIsNobodysStore)
{
    // Shortened only while the first copier is made, which keeps the 200 ms. The second one gets
    // the usual patience and can wait for its answer.
    const auto Patience = std::exchange(cStoreCopier::mPatience, std::chrono::milliseconds(200));
    cStoreCopier Copier("Copier");
    cStoreCopier::mPatience = Patience;
    struct : cRecordingObject {
        using cRecordingObject::cRecordingObject, cRecordingObject::SendValues;
    } Silent("Silent");
    std::vector<cStoreCopier::tStores> Outcomes;
    const auto Ended = [&](const cStoreCopier::tStores &Stores) { Outcomes.push_back(Stores); };

    ExpectErrorTrace("Unknown Method: 11");
    ExpectErrorTrace("\"Silent\" does not answer");
    Copier.Read({"Silent", FIRST}, Ended);
    Finish(Copier);
    // One silent object leaves the whole reading without a result, even though FIRST was asked
    // too.
    EXPECT_THAT(Outcomes, ElementsAre(std::nullopt));

    cStoreCopier Patient("Patient");
    Patient.Read({"Silent"}, Ended);
    Run();
    // Answer 0 belongs to the job that has ended and must be ignored. Only answer 1 reaches the
    // second copier, so its store is "\1".
    for (const UBYTE Question : {0, 1})
        Silent.SendValues(LOCAL_CONNECTION, Silent.mMessages.at(Question).mSource, M_REPLY_OK, Question);
    Finish(Patient);
    EXPECT_THAT(Outcomes, ElementsAre(_, Optional(ElementsAre(QByteArray("\1")))));
}

} // namespace
