/*
 * Holds a draft of the mixer's configuration against a running unit. A test changes the draft, and
 * in some cases the shared configuration too, as another program would, and then checks what
 * apply() has sent or what losses() tells the user beforehand. Changes to Context().mConfiguration
 * reach the draft by way of the event loop, so a test calls Run() before it looks. Calls count
 * zones, inputs and pairs from 0, the texts from 1.
 */
#include "RunningUnitTest.h"

#include "app/channels/MixerConfigDraft.h"
#include "app/context/PatchLabels.h"

namespace {

class cMixerConfigDraftTest : public cRunningUnitTest {
protected:
    cMixerConfigDraftTest()
    {
        Start(nZemUnitType::ZEM_16_MOBBET, 16, 8);
        // The draft is built on the context that Start() sets up, hence an optional member instead
        // of a plain one.
        mDraft.emplace(Context());
        Run();
    }

    void Apply()
    {
        mDraft->apply();
        Run();
        Run();
    }

    std::optional<cMixerConfigDraft> mDraft;
};

TEST_F(cMixerConfigDraftTest, APairHasOneCrossoverAndTakesMixesForBoth)
{
    mDraft->SetNumberOfZones(10);
    mDraft->toggleZonePair(1);
    mDraft->setWays(3, 4);
    // Ways come on top of a zone's own mix and count for both halves of a pair: 10 + 2 * 4 = 18,
    // more than the 16 that fit.
    EXPECT_EQ(mDraft->usedMixes(), 18);
    Apply();
    EXPECT_EQ(Context().mConfiguration.Get().GetNumberOfZones(), 16) << "What does not fit is not sent";

    // 10 + 2 * 3 = 16 just fits. Index 3 is the right half, yet zones 2 and 3 both get the
    // crossover.
    mDraft->setWays(3, 3);
    Apply();
    EXPECT_EQ(Context().mConfiguration.GetZonesXOverConfig().mid(0, 5), QList<int>({0, 0, 3, 3, 0}));
    EXPECT_FALSE(mDraft->isChanged());

    // Half a pair is none.
    mDraft->SetNumberOfZones(3);
    EXPECT_FALSE(mDraft->zonePairs()[1].toMap()["isStereo"].toBool());
    mDraft->SetNumberOfZones(10);
    EXPECT_FALSE(mDraft->isChanged()) << "Who takes the number back finds the pair";

    mDraft->toggleZonePair(3);
    // Pair 3 is zones 7/8, which do not exist among 4. The draft has to remember the wish, as it
    // has not been applied.
    mDraft->SetNumberOfZones(4);
    mDraft->SetNumberOfZones(10);
    EXPECT_TRUE(mDraft->zonePairs()[3].toMap()["isStereo"].toBool()) << "also one that is only wanted yet";
}

TEST_F(cMixerConfigDraftTest, KeepsTheUsersChangesWhileOthersApplyTheirs)
{
    mDraft->toggleInputPair(1);
    mDraft->SetNumberOfZones(9);
    mDraft->setWays(4, 2);

    // The other program writes the whole list, in which pair 1 is still off. The draft must not
    // take that as an answer to its own change.
    QList<bool> Pairs = Context().mConfiguration.GetInputsStereoConfig();
    Pairs[3] = true;
    Context().mConfiguration.SetInputsStereoConfig(Pairs);
    Context().mConfiguration.SetZonesConfig(8, {true}, {});
    Run();
    const auto IsStereo = [&](const QVariantList &Draft, int Pair) { return Draft[Pair].toMap()["isStereo"].toBool(); };
    EXPECT_TRUE(IsStereo(mDraft->inputPairs(), 1) && IsStereo(mDraft->inputPairs(), 3));
    EXPECT_TRUE(IsStereo(mDraft->zonePairs(), 0));
    // The user's 9 zones count, not the other program's 8, plus two ways for zone 5: 9 + 2 = 11.
    EXPECT_EQ(mDraft->usedMixes(), 11);

    Apply();
    EXPECT_FALSE(mDraft->isChanged());
    EXPECT_EQ(Context().mConfiguration.GetZonesStereoConfig().mid(0, 2), QList<bool>({true, false}));
}

TEST_F(cMixerConfigDraftTest, LeavesWhatOthersHaveAppliedWhileTheUnitWasSilent)
{
    const auto ApplyElsewhere = [&](int Zones, const QList<bool> &Pairs) {
        Context().mConfiguration.SetZonesConfig(Zones, Pairs, {});
        // The news waits for the event loop.
        Tick(10);
    };
    Context().mConfiguration.SetZonesConfig(8, {}, {});
    Run();
    mConnectedUnit.mIsSilent = true;
    mDraft->toggleZonePair(1);
    ApplyElsewhere(10, {});
    Apply();
    // The user has touched a pair but not the number, so the 10 zones set elsewhere stay and the
    // pair is added to them.
    EXPECT_EQ(Context().mConfiguration.Get().GetNumberOfZones(), 10);
    EXPECT_TRUE(Context().mConfiguration.GetZonesStereoConfig()[1]);

    // Applied now, it would cost another zone than the user was told.
    mDraft->SetNumberOfZones(9);
    // From 10 zones, going to 9 gives up zone 10; from 12 it would give up 10 to 12. The draft is
    // not sent then and stays changed.
    ApplyElsewhere(12, {});
    Apply();
    EXPECT_EQ(Context().mConfiguration.Get().GetNumberOfZones(), 12);
    EXPECT_TRUE(mDraft->isChanged());
}

TEST_F(cMixerConfigDraftTest, SaysWhatApplyingCosts)
{
    Context().mConfiguration.SetZonesConfig(8, {}, {0, 2, 4});
    Run();
    mDraft->SetNumberOfZones(9);
    EXPECT_EQ(mDraft->losses().toStdString(), "");

    // Outputs of the ways of zones 2, 3 and, since an earlier crossover, 5.
    for (const int Zone : {1, 2, 4})
        Context().mChannelMapper.SetSourceForPatch(cChannelMapperBase::eLocalOutput, UWORD(Zone),
                                                   sZoneOutput{Zone, 2}.Source());

    // Zones 7 and 8 go. Zone 2 loses its two ways because zone 1, the left one, has none. Zone 3
    // goes from four ways to three and keeps the way that is patched, so that output changes its
    // frequencies instead of falling silent.
    mDraft->SetNumberOfZones(6);
    mDraft->toggleInputPair(1);
    mDraft->toggleZonePair(0);
    mDraft->setWays(2, 3);
    EXPECT_EQ(mDraft->losses().toStdString(),
              "Inputs 3/4: the right channel takes the settings of the left one. Both leave the mic mixers and "
              "stay open.\n"
              "Zones 1/2: the right channel takes the settings of the left one.\n"
              "Zones that are removed with their processing: 7 to 8.\n"
              "Zones that lose the filters, equalisers, delays and limiters of their crossover: 2, 3.\n"
              "Zones whose outputs stay patched but get other frequencies: 3. Turn their amplifiers down first.\n"
              "Zones whose crossover outputs fall silent: 2.");

    // One way more costs as much as one less; a first crossover costs nothing, unless an earlier one has left outputs.
    mDraft->revert();
    mDraft->setWays(1, 3);
    mDraft->setWays(3, 2);
    mDraft->setWays(4, 2);
    // The list ends after 2: zone 4 also gets a first crossover but is not named, since none of
    // its ways is patched.
    EXPECT_TRUE(mDraft->losses().contains("of their crossover: 2.\n"));
    EXPECT_TRUE(mDraft->losses().contains("outputs of an earlier crossover: 5."));

    mDraft->revert();
    mDraft->toggleZonePair(0);
    mDraft->toggleZonePair(0);
    EXPECT_FALSE(mDraft->isChanged());
    mDraft->toggleZonePair(3);
    EXPECT_EQ(mDraft->losses().toStdString(),
              "Zones 7/8: the right channel takes the mix of the left one. The processing of both goes back to its "
              "defaults, limiters included.");

    // A removed zone leaves its outputs behind, too.
    Context().mConfiguration.SetZonesConfig(4, {}, {});
    Run();
    mDraft->SetNumberOfZones(5);
    mDraft->setWays(4, 2);
    EXPECT_TRUE(mDraft->losses().contains("outputs of an earlier crossover: 5."));
    // Without a crossover the patched way of zone 5 no longer counts, but its full-range output,
    // patched next, does. losses() sees that patch without a Run() in between.
    mDraft->setWays(4, 0);
    Context().mChannelMapper.SetSourceForPatch(cChannelMapperBase::eLocalOutput, 0, sZoneOutput{4}.Source());
    EXPECT_EQ(mDraft->losses().toStdString(),
              "New zones with outputs of earlier ones: 5. Those whose levels are still up play again, without the "
              "earlier equalisers and limiters. Turn their amplifiers down first.");

    Context().mChannelMapper.SetSourceForPatch(cChannelMapperBase::eZoneInsertReturn, 4,
                                               {eAudioSourceType::eLocalInput, 0});
    EXPECT_TRUE(mDraft->losses().contains("inserts of earlier ones: 5."));

    // The loudspeakers at one side of a pair are as good a reason.
    Context().mConfiguration.SetZonesConfig(8, {false, false, false, true}, {});
    Run();
    // Index 7 is the right half of zones 7/8, while the crossover is asked for at the left half,
    // 6.
    Context().mChannelMapper.SetSourceForPatch(cChannelMapperBase::eLocalOutput, 0, sZoneOutput{7, 1}.Source());
    mDraft->revert();
    mDraft->setWays(6, 2);
    EXPECT_TRUE(mDraft->losses().contains("outputs of an earlier crossover: 7/8."));
}

TEST_F(cMixerConfigDraftTest, WarnsBeforeAPairThatEndsGetsLouderInMonoZones)
{
    Context().mConfiguration.SetInputsStereoConfig({true, true, true});
    Context().mConfiguration.SetZonesConfig(4, {true}, {});
    // Inputs 1/2 play in the stereo zone, 3/4 in a mono one, 5/6 in none.
    const std::pair<int, int> SENDS[] = {{0, 0}, {2, 2}};
    for (const auto &[Input, Zone] : SENDS)
        Context().mMixer.Driver(nMixer::SENDS.mOn[Input][Zone])->setValue(true);
    Run();
    for (const int Pair : {0, 1, 2})
        mDraft->toggleInputPair(Pair);
    EXPECT_EQ(mDraft->losses().toStdString(),
              "Inputs that get 6 dB louder in mono zones without their pair: 3/4. Turn them down there first.");
}

} // namespace
