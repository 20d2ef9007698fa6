/*
 * Checks the assignment grid, the channels' crosspoint lists and the crossfade pickers against a
 * running unit. The fixture builds the channels, puts the grid on their hub and pairs the first
 * two of four zones, so that columns and zone indices differ. A test acts through rows and
 * columns, lets the event loop run, and reads raw parameters back through a hub of its own.
 * Indices count from zero, labels from one.
 */
#include "Peer.h"
#include "RunningUnitTest.h"

#include "app/routing/AssignGridBackend.h"
#include "app/routing/SceneCrossfadeBackend.h"

#include "app/channels/ChannelBackends.h"

namespace {

class cAssignsTest : public cRunningUnitTest {
protected:
    cAssignsTest()
    {
        Start();
        mConnectedUnit.mNumberOfExpanderReturns = 12;
        mChannels.emplace(Context());
        // The grid works on the hub inside mChannels, so that must be filled first; being declared
        // earlier, it also outlives the grid.
        mGrid.emplace(Context(), Assigns());
        mGrid->setShowing(true);
        Run();
        SetZones(4, {true});
    }

    cAssignsHub &Assigns() { return mChannels->mAssigns; }
    cPairedChannel &Input(int Number) { return *mChannels->mInputs.itemAt(Number); }
    cPairedChannel &Zone(int Number) { return *mChannels->mZones.itemAt(Number); }

    void SetZones(int Zones, const QList<bool> &Pairs)
    {
        Context().mConfiguration.SetZonesConfig(Zones, Pairs, {});
        Run();
    }
    void SetInputPairs(const QList<bool> &Pairs)
    {
        Context().mConfiguration.SetInputsStereoConfig(Pairs);
        Run();
    }
    /// As another program finds it in the unit.
    template <class tParameter>
    auto InUnit(const char *Object, const tParameter &Parameter)
    {
        // A new hub under a new name for each look, so that the value comes from the unit and not
        // from a driver the test has written to.
        cParamHub Hub("Other program " + std::to_string(++mLooks), Object, 33504);
        const auto *Driver = Hub.Driver(Parameter);
        Run();
        if constexpr (std::is_same_v<tParameter, sWordParameter>)
            return Driver->networkValue();
        else
            return Driver->value();
    }
    QList<int> GroupsInUnit(int Input, int Zone)
    {
        Run();
        // Each input has a block of 64 zones: input 3 and zone 3 give 0x82E0 + 192 + 3 = 0x83A3.
        // The answer has one flag for each of 32 groups.
        const QList<int> Flags = InUnit("Mixer", sListParameter<UBYTE>{UWORD(0x82E0 + 64 * Input + Zone), 32});
        QList<int> Groups;
        for (int Group = 0; Group < Flags.size(); ++Group) {
            if (Flags[Group])
                Groups.append(Group);
        }
        return Groups;
    }
    // Takes ownership of the picker and deletes it once the title is read.
    static QString Title(QObject *Picker) { return std::unique_ptr<QObject>(Picker)->property("title").toString(); }

    std::optional<sChannelBackends> mChannels;
    std::optional<cAssignGridBackend> mGrid;
    int mLooks = 0;
};

TEST_F(cAssignsTest, EachModeSwitchesItsParameter)
{
    // The zones' rows and columns are 1/2, 3 and 4.
    const struct {
        void (cAssignGridBackend::*mOpen)();
        const char *mObject;
        UWORD mId;
    } Modes[] = {{&cAssignGridBackend::setForInputToGroup, "Mixer", 0x72E0 + 1 * 32 + 2},
                 {&cAssignGridBackend::setForZoneToGroup, "Mixer", 0x7AE0 + 2 * 32 + 2},
                 {&cAssignGridBackend::setForInputToZone, "Mixer", 0x5000 + 1 * 64 + 3},
                 {&cAssignGridBackend::setForZoneToZone, "Mix Mixer", 0x5000 + 2 * 64 + 3},
                 {&cAssignGridBackend::setForExpanderToZone, "Expander Return Mixer", 0x3000 + 1 * 64 + 3}};
    // Column 2 is group index 2 or, behind the pair, zone index 3. Row 1 is index 1 for inputs and
    // returns but 2 for zones, so zone to zone gives 0x5000 + 2 * 64 + 3.
    for (const auto &Mode : Modes) {
        SCOPED_TRACE(Mode.mId);
        (*mGrid.*Mode.mOpen)();
        EXPECT_FALSE(mGrid->valueAt(1, 2));
        EXPECT_FALSE(mGrid->clicked(1, 2));
        EXPECT_TRUE(mGrid->valueAt(1, 2));
        Run();
        EXPECT_TRUE(InUnit(Mode.mObject, sFlagParameter{Mode.mId}));
    }
}

TEST_F(cAssignsTest, AClickChangesItsCellAndBuildsNothing)
{
    mGrid->setForInputToZone();
    int Builds = 0, Changes = 0;
    QObject::connect(&*mGrid, &cMatrixGrid::cellsChanged, [&] { ++Builds; });
    for (QObject *Cell : mGrid->cells())
        QObject::connect(static_cast<cIOGridCellBackend *>(Cell), &cIOGridCellBackend::changed, [&] { ++Changes; });
    EXPECT_EQ(Assigns().mFromInputs.Crosspoint(0, 2)->faderDriver(), nullptr);
    mGrid->clicked(0, 1);
    mGrid->set0dB(0, 1);
    mGrid->toggleMute(0, 1);
    Run();
    ASSERT_TRUE(WaitUntil([&] { return Zone(2).activeCrosspoints().size() == 1; }));
    // Three edits of one cell end in a single change signal and no rebuild.
    EXPECT_EQ(std::pair(Builds, Changes), std::pair(0, 1));
    EXPECT_EQ(InUnit("Mixer", sWordParameter{0x2002}), 0x8000);
    EXPECT_TRUE(InUnit("Mixer", sFlagParameter{0x4002}));
}

TEST_F(cAssignsTest, ADiagonalPastTheEdgeChangesOnlyRealCells)
{
    mGrid->setForInputToZone();
    // Rows and columns pair up by position. Only three columns exist, so (0, 1) and (1, 2) are the
    // only real cells, and zone index 4 must stay off.
    mGrid->shiftLineClick({0, 1, 2, 3, -1}, {1, 2, 3, 4, 0});
    EXPECT_EQ(mGrid->DisplayedCells({0, 0, 99, 99}).size(), 2);
    EXPECT_FALSE(Assigns().mFromInputs.Switch(2, 4).value());
}

TEST_F(cAssignsTest, AGestureSetsTheGroupsOfItsCrosspoints)
{
    mGrid->setForCrosspointGroup();
    EXPECT_TRUE(mGrid->clicked(3, 1));
    EXPECT_EQ(Title(mGrid->clickedGridSelection(3, 1)),
              "Select Control Groups affecting crosspoint for Input 4 to Zone 3");
    mGrid->gridItemsChosen(0, {7});
    EXPECT_EQ(mGrid->textAt(3, 1), "8");
    EXPECT_EQ(Title(mGrid->shiftBoxClick(3, 1, 1, 9)), "Select Control Groups to use for selected cells");
    mGrid->gridItemsChosen(0, {1, 2, 3, 4, 31});
    EXPECT_EQ(mGrid->textAt(3, 1), "");
    EXPECT_EQ(GroupsInUnit(3, 3), QList({1, 2, 3, 4, 31}));

    const cCrosspoint &Crosspoint = *Assigns().mFromInputs.Crosspoint(3, 2);
    int Changes = 0;
    QObject::connect(&Crosspoint, &cCrosspoint::groupGainSummaryChanged, [&] { ++Changes; });
    for (int Group = 0; Group < 4; ++Group)
        mChannels->mGroups.itemAt(Group)->setName(QString(QChar('A' + Group)));
    // Four groups are renamed, but group 0 is not among those of this crosspoint.
    EXPECT_EQ(Changes, 3);
    // 0x8000 is 0 dB and 0x100 is one dB, so this reads as +1.0 dB. Groups 4 and 31 are left as
    // they were and only counted as others.
    mChannels->mGroups.itemAt(1)->faderDriver->setNetworkValue(0x8100);
    mChannels->mGroups.itemAt(2)->muteSwitchDriver->setValue(true);
    mChannels->mGroups.itemAt(3)->faderDriver->setValue(0);
    EXPECT_EQ(Crosspoint.groupGainSummary(),
              "Control Groups Assigned to XPoint:  C: MUTED; B: +1.0 dB; D: -Inf dB (+2 others...)");
}

TEST_F(cAssignsTest, AnOpenPickerFollowsNamesAndLeavesWhatOthersHaveChanged)
{
    mGrid->setForCrosspointGroup();
    Assigns().SetGroups(3, 2, tGroups(0b0011));
    const std::unique_ptr<QObject> Picker(mGrid->shiftBoxClick(3, 1, 1, 2));
    Assigns().SetGroups(3, 2, tGroups(0b0110));
    mChannels->mGroups.itemAt(3)->setName("Choir");
    EXPECT_EQ(Picker->findChildren<cGridSelectionBackendItem *>()[3]->Get().mText, "4: Choir");
    mGrid->gridItemsChosen(0, {0, 1, 3});
    // The choice counts as a difference from what each crosspoint had when the picker opened. Zone
    // index 2 had {0, 1}, so {0, 1, 3} only adds 3 to its present {1, 2}; zone index 3 had none
    // and gets all three.
    EXPECT_EQ(GroupsInUnit(3, 2), QList({1, 2, 3}));
    EXPECT_EQ(GroupsInUnit(3, 3), QList({0, 1, 3}));
}

TEST_F(cAssignsTest, TheHalvesOfPairsKeepWhatThePairsHad)
{
    SetInputPairs({true});
    mGrid->setForInputToZone();
    EXPECT_EQ(mGrid->leftAxis()->itemAt(0)->label(), "1/2: Input 1");
    mGrid->clicked(0, 0);
    Assigns().mFromInputs.Crosspoint(0, 0)->faderDriver()->setNetworkValue(0x7A00);
    mGrid->gridItemChosen(0, 5, 0);
    mGrid->clicked(0, 0);
    Run();

    SetInputPairs({});
    SetZones(2, {});
    Run();
    // The right half had no cell of its own while paired, yet it must come out of the split with
    // the fader value that was set through the left half.
    const cCrosspoint &Right = *Assigns().mFromInputs.Crosspoint(1, 1);
    ASSERT_TRUE(Right.faderDriver());
    EXPECT_EQ(Right.faderDriver()->networkValue(), 0x7A00);
    mGrid->gridItemChosen(0, 6, 0);
    mGrid->clicked(1, 1);
    EXPECT_EQ(GroupsInUnit(1, 1), QList({5, 6}));
}

TEST_F(cAssignsTest, ChannelsListTheirCrosspointsThatAreInUse)
{
    cSends &Inputs = Assigns().mFromInputs;
    // The list holds pairs of item and grid: grid 0 is inputs, 1 zones, 2 returns. (12, 2) is past
    // the twelve returns and (1, 1) is the hidden half of a zone pair, so three of the five count.
    Zone(3).mRouting.gridItemsChanged(0, {0, 2, 12, 2, 2, 1, 1, 1, 4, 0}, {true, true, true, true, true});
    Input(4).mRouting.gridItemsChanged(0, {0, 1, 9}, {true, true, true});
    const QList<QObject *> OfZone = {Inputs.Crosspoint(4, 3), Assigns().mFromZones.Crosspoint(2, 3),
                                     Assigns().mFromReturns.Crosspoint(0, 3)};
    const QList<QObject *> OfInput = {Inputs.Crosspoint(4, 0), Inputs.Crosspoint(4, 3)};
    EXPECT_TRUE(
        WaitUntil([&] { return Zone(3).activeCrosspoints() == OfZone && Input(4).activeCrosspoints() == OfInput; }));
    EXPECT_EQ(OfZone.last()->property("name"), "AEC 1");
    EXPECT_EQ(Title(Zone(0).createMixRoutingGridSelection()), "Channels routed to 1/2: Zone 1");
    SetZones(2, {true});
    EXPECT_EQ(Input(4).activeCrosspoints(), OfInput.mid(0, 1));
    EXPECT_EQ(Inputs.Crosspoint(16, 0), nullptr);
}

TEST_F(cAssignsTest, CrossfadesGoToWhatIsSelected)
{
    cSceneCrossfadeBackend Crossfades(Context(), Assigns());
    const auto Item = [](QObject *Grid, int Place) { return Grid->findChildren<cGridSelectionBackendItem *>()[Place]; };
    QObject *Zones = Crossfades.createZoneGrid();
    Run();
    Crossfades.setCrossFadeTimeForItem(75, 0);
    Crossfades.setCrossFadeTimeForItem(75, 64);
    EXPECT_EQ(Item(Zones, 0)->Get().mText, "1/2: Zone 1 1.5s");
    EXPECT_FALSE(Item(Zones, 1)->Get().mVisible);
    Item(Zones, 2)->setProperty("selected", true);

    auto &Matrix = *static_cast<cCrossfadeGridBackend *>(Crossfades.createZoneZoneGrid());
    Matrix.setShowing(true);
    Run();
    Matrix.clicked(1, 2);
    // 5000 is cut to 1000, which at 20 ms a step shows as 20.0s. Only the selected cell takes it.
    Matrix.setCrossfades(5000);
    Run();
    EXPECT_EQ(Matrix.textAt(1, 2), "20.0s");
    EXPECT_EQ(Matrix.textAt(1, 1), "");
    EXPECT_EQ(InUnit("Mixer", sWordParameter{0x7180}), 75);
    EXPECT_EQ(InUnit("Mix Mixer", sWordParameter{0x3000 + 2 * 64 + 3}), 1000);

    // The backend keeps the selection, not the picker, so a newly made grid shows it until
    // clearAllGrids drops it.
    EXPECT_TRUE(Item(Crossfades.createZoneGrid(), 2)->Get().mSelected);
    Crossfades.clearAllGrids();
    EXPECT_FALSE(Item(Crossfades.createZoneGrid(), 2)->Get().mSelected);
    EXPECT_FALSE(Matrix.hasSelection());
}

} // namespace
