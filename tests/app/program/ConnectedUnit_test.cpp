/*
 * Checks what the program holds about a connected unit: its mixer configuration, the busy state,
 * the polarity of outputs and the power supplies. A request goes out at once, but the
 * configuration changes only when the unit has answered during Run. The tests therefore look at
 * the signals both before and after it. Zones and crossover ways share 16 mixes, and most of the
 * numbers expected here follow from that.
 */
#include "RunningUnitTest.h"

#include "app/context/MainView.h"
#include "app/context/SystemManagerMixerConfigurationDiscovery.h"
#include "app/services/PSUStatusBackend.h"
#include "ui/lists/GridSelection.h"

using namespace nZemUnitType;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using cConnectedUnitTest = cRunningUnitTest;

/// The signals since the last look.
class cNews {
public:
    // Notes a word for each signal, so their order can be checked as well. The connections belong
    // to mContext and end with this object.
    cNews(cSystemManagerMixerConfigurationDiscovery &Configuration, cMainView &MainView)
    {
        using tConfiguration = cSystemManagerMixerConfigurationDiscovery;
        const auto Note = [&](const auto *Sender, auto Signal, const char *What) {
            QObject::connect(Sender, Signal, &mContext, [this, What] { mNews.push_back(What); });
        };
        Note(&Configuration, &tConfiguration::InputStereosChanged, "input pairs");
        Note(&Configuration, &tConfiguration::ZoneStereosChanged, "zone pairs");
        Note(&Configuration, &tConfiguration::NumberOfZonesChanged, "zones");
        Note(&Configuration, &tConfiguration::ZonesTold, "told");
        Note(&MainView, &cMainView::CloseAllPopups, "popups");
        Note(&MainView, &cMainView::IsBusyChanged, "busy");
    }

    std::vector<std::string> Take() { return std::exchange(mNews, {}); }

private:
    QObject mContext;
    std::vector<std::string> mNews;
};

TEST_F(cConnectedUnitTest, TheMixerConfigurationFollowsTheUnit)
{
    Start();
    cMainView MainView;
    // Has a main view of its own, so the signals noted here are not mixed with those of the
    // fixture's.
    cSystemManagerMixerConfigurationDiscovery Mine(mConnectedUnit, MainView);
    cNews News(Mine, MainView);
    Run();
    EXPECT_EQ(Mine.Get().GetNumberOfZones(), 16);
    EXPECT_EQ(Mine.NumberOfSpareChannels(), 0);
    EXPECT_THAT(News.Take(), ElementsAre("zones", "popups", "told"));

    // What the unit has already is not sent.
    EXPECT_FALSE(Mine.SetZonesConfig(16, Mine.GetZonesStereoConfig(), Mine.GetZonesXOverConfig()));

    // Fewer zones, the first two of them a pair with two ways each. The right one's own ways don't count.
    EXPECT_TRUE(Mine.SetZonesConfig(10, {true}, {2, 3}));
    // Busy begins with the request itself, before the unit has seen it.
    EXPECT_THAT(News.Take(), ElementsAre("busy"));
    Run();
    EXPECT_THAT(News.Take(), ElementsAre("zones", "zone pairs", "popups", "busy", "told"));
    // The right zone was given 3 ways but has the 2 of its left one.
    EXPECT_EQ(Mine.GetZonesXOverConfig().mid(0, 3), QList<int>({2, 2, 0}));
    // 10 zones and 4 ways take 14 of the 16 mixes.
    EXPECT_EQ(Mine.NumberOfSpareChannels(), 2);

    // Pairs alone let the pages go on.
    EXPECT_TRUE(Mine.SetZonesConfig(10, {true, true}, {2}));
    Mine.SetInputsStereoConfig({false, true});
    Run();
    // No "busy" and no "zones": neither the number of zones nor the ways have changed.
    EXPECT_THAT(News.Take(), ElementsAre("input pairs", "popups", "zone pairs", "popups", "told"));
    // The list that was sent had two entries. It comes back filled up to all eight pairs.
    EXPECT_EQ(Mine.GetInputsStereoConfig(), QList<bool>({false, true, false, false, false, false, false, false}));

    // The unit refuses what does not fit.
    ExpectErrorTrace("Invalid mixer configuration");
    // 16 zones already take every mix, so 4 ways can't be had. The request still returns true
    // because it was sent, and the refusal comes later.
    EXPECT_TRUE(Mine.SetZonesConfig(16, {}, {4}));
    Run();
    // The refusal must end the busy state too, or the pages would stay blocked. There is no
    // "zones", as nothing has changed.
    EXPECT_THAT(News.Take(), ElementsAre("busy", "busy", "told"));
    EXPECT_EQ(Mine.Get().GetNumberOfZones(), 10);
}

TEST_F(cConnectedUnitTest, BusyEndsWithTheLastHolder)
{
    int Changes = 0;
    QObject::connect(&mMainView, &cMainView::IsBusyChanged, [&] { ++Changes; });
    {
        cBusyHolder Restore(mMainView);
        cBusyHolder Clock(mMainView);
        Restore.Set(true);
        Clock.Set(true);
        Clock.Set(false);
        // Letting go twice must not count twice, or it would end what the other holder still keeps
        // up.
        Clock.Set(false);
        EXPECT_TRUE(mMainView.IsBusy());
    }
    // Restore never let go itself. The end of its life did it.
    EXPECT_FALSE(mMainView.IsBusy());
    // One change when the first holder began and one when the last ended. What happens in between
    // is not signalled.
    EXPECT_EQ(Changes, 2);
}

TEST_F(cConnectedUnitTest, ZonesOfALargerUnitAreMadeToFit)
{
    Start();
    cMainView MainView;
    const cSystemManagerMixerConfigurationDiscovery Configuration(mConnectedUnit, MainView);
    // Each case gives a wish and what is left of it within 16 mixes. 12 zones leave 4 mixes,
    // enough for the first zone's 4 ways but not for those of the next two. With a pair at zones 2
    // and 3, the wish is 2 + 2 + 2 ways, and the pair gives up both its parts. 20 zones are cut to
    // 16, which leaves nothing for ways.
    const struct {
        const char *mWhat;
        int mZones;
        QList<bool> mPairs;
        QList<int> mWays;
        int mFittingZones;
        QList<int> mFittingWays;
    } CASES[] = {
        {"all fits", 10, {}, {2, 2}, 10, {2, 2}},
        {"a right zone has its left one's ways", 8, {true}, {2, 3}, 8, {2, 2}},
        {"the last crossovers go", 12, {}, {4, 4, 4}, 12, {4}},
        {"a pair loses them together", 12, {false, true}, {2, 0, 2, 2}, 12, {2}},
        {"more zones than mixes", 20, {}, {2}, 16, {}},
        {"ways of what is no zone take no mix", 2, {}, {2, 2, 4, 4, 4, 4}, 2, {2, 2, 4, 4, 4, 4}},
    };
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mWhat);
        int Zones = Case.mZones;
        QList<bool> Pairs = Case.mPairs;
        QList<int> Ways = Case.mWays;
        Configuration.SanitizeZonesConfig(Zones, Pairs, Ways);
        EXPECT_EQ(Zones, Case.mFittingZones);
        EXPECT_EQ(Pairs.size(), 8);
        EXPECT_EQ(Ways.size(), 16);
        EXPECT_EQ(Ways.mid(0, Case.mFittingWays.size()), Case.mFittingWays);
        // Whatever lies beyond the fitting ways must be 0. The lists also come back at full
        // length, however short they were.
        EXPECT_EQ(Ways.count(0), 16 - Case.mFittingWays.size());
    }
}

TEST_F(cConnectedUnitTest, OutputsOfEachUnitCanBeInverted)
{
    const struct {
        eZemUnitType mType;
        int mChannels;
        int mLocalOutputs;
        // The title of a page and the number of its outputs. A unit without local outputs still
        // has their page, with nothing on it.
        std::vector<std::pair<std::string, int>> mPages;
    } CASES[] = {
        {ZEM_64_VARROW, 64, 12, {{"Local Outputs", 12}, {"Tether Outputs", 128}, {"I/O Port Outputs", 128}}},
        {ZEM_32_TINDLE, 32, 8, {{"Local Outputs", 8}, {"I/O Port Outputs", 128}}},
        {ZEM_16_MOBBET, 16, 0, {{"Local Outputs", 0}, {"I/O Port Outputs", 128}}},
    };
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mChannels);
        Start(Case.mType, Case.mChannels, Case.mLocalOutputs);
        cOutputPolarityBackend &Polarities = Context().mOutputPolarity;
        Run();
        // Output 5 of the I/O port.
        Polarities.gridItemsChanged(0, {7, 4, 99, 0, 7, 128}, {true, true, true});
        Run();

        // The caller owns the picker and deletes it before the unit stops.
        const std::unique_ptr<QObject> Picker(Polarities.createOutputPolaritySelection());
        std::vector<std::pair<std::string, int>> Pages;
        for (const auto *Page : Picker->findChildren<cGridSelectionBackend *>()) {
            const auto Items = Page->findChildren<cGridSelectionBackendItem *>();
            Pages.emplace_back(Page->property("title").toString().toStdString(), Items.size());
            for (int i = 0; i < Items.size(); ++i)
                EXPECT_EQ(Items[i]->Get().mSelected, Pages.back().first == "I/O Port Outputs" && i == 4);
        }
        EXPECT_EQ(Pages, Case.mPages);
        Stop();
    }
}

TEST_F(cConnectedUnitTest, OnePowerSupplyOfASmallUnitWorks)
{
    Start();
    const cPSUStatusBackend PSUs(Context());
    constexpr int TICKS_UNTIL_IT_LOOKS = 26;
    // The state of the supplies is not there at once, so the unit has to run for this many ticks
    // first.
    Run(TICKS_UNTIL_IT_LOOKS);
    EXPECT_TRUE(PSUs.psu1Driver->value());
    EXPECT_FALSE(PSUs.psu2Driver->value());
}

} // namespace
