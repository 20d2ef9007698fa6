/*
 * Copies and resets blocks of channels through the pickers' answers, then compares what the
 * drivers and the unit's stores hold. A picker supplies the grid type, the backend takes it
 * together with the chosen targets, and Finish calls Run until the backend is idle. Results may be
 * read only after that, because a copy is still under way when the call that starts it returns.
 */
#include "ToolsTest.h"

#include "ui/lists/GridSelection.h"

namespace {

using namespace nChannelCopyReset;

class cCopyResetTest : public cToolsTest {
protected:
    void Finish()
    {
        while (mBackend.IsBusy())
            Run();
    }
    /// Answers the picker, which goes.
    void CopyTo(QObject *Picker, const QList<int> &Targets)
    {
        Run();
        // The temporary owner deletes the picker at the end of this statement, so the copy that
        // Finish waits for has to go on without it.
        mBackend.gridItemsChosen(std::unique_ptr<QObject>(Picker)->property("gridType").toInt(), Targets);
        Finish();
    }

    // Bound once, after the base class has connected. Connect builds new tools, so a test that
    // calls it again must not use this reference afterwards.
    cCopyResetBackend &mBackend = mTools->mCopyReset;
};

TEST_F(cCopyResetTest, AnInputsBlocksReachBothHalvesOfAPairOfZones)
{
    FirstGain(Input(0).bandDriverInterface()).setNetworkValue(0x8600);
    Input(0).compressorBackend()->ratioDriver->setNetworkValue(30);
    Input(0).delayBackend()->valueDriver->setNetworkValue(960);
    // Targets are pairs of a number and a kind. Kind 0 means inputs, 1 zones, and 2 upwards the
    // ways of a crossover: {0, 1} is zone 1, and the further pair 2, 3 in the delay's list is the
    // second way of zone 3.
    for (const int Mode : {CHANNEL_COPY_PEQ, CHANNEL_COPY_COMP})
        CopyTo(mBackend.createInputCopyToGridSelection(0, Mode), {0, 1});
    CopyTo(mBackend.createInputCopyToGridSelection(0, CHANNEL_COPY_DELAY), {0, 1, 2, 3});

    EXPECT_EQ(FirstGain(Zone(0).bandDriverInterface()).networkValue(), 0x8600);
    EXPECT_EQ(Zone(0).compressorBackend()->ratioDriver->networkValue(), 30);
    EXPECT_EQ(Zone(0).delayBackend()->valueDriver->networkValue(), 960);
    EXPECT_EQ(Zone(2).crossover()->Way(1).mDelay.valueDriver->networkValue(), 960);
    EXPECT_EQ(StoreOf("Parametric EQ, Zone 02"), StoreOf("Parametric EQ, Zone 01"));
    // Zone 3 was no target of the equaliser, so its store shows that the two equal ones above
    // didn't just keep their defaults.
    EXPECT_NE(StoreOf("Parametric EQ, Zone 02"), StoreOf("Parametric EQ, Zone 03"));
}

TEST_F(cCopyResetTest, SourcesAndAmbientSettingsAreCopiedAndReset)
{
    const auto Sources = [&] { return Zone(0).sourceSelector()->sourcesList()->property("count").toInt(); };
    const cParamHubCCDriver &GapTime = *Zone(0).ambientCompensatorBackend()->gapTimeDriver;
    // Read before anything is changed, so that Default + 1 surely differs from what zone 1 starts
    // with.
    const int Default = GapTime.networkValue();
    // Two pairs again, inputs 1 and 2 as sources, hence the count of 2 after the copy.
    Zone(3).sourceSelector()->gridItemsChosen(0, {0, 0, 1, 0});
    Run();
    Zone(3).ambientCompensatorBackend()->gapTimeDriver->setNetworkValue(Default + 1);
    for (const int Mode : {CHANNEL_COPY_SELECTOR, CHANNEL_COPY_ANC})
        CopyTo(mBackend.createZoneCopyToGridSelection(3, Mode), {0, 1});
    Run();
    EXPECT_EQ(Sources(), 2);
    EXPECT_EQ(GapTime.networkValue(), Default + 1);

    for (const int Mode : {CHANNEL_COPY_SELECTOR, CHANNEL_COPY_ANC})
        mBackend.resetZoneElement(0, Mode);
    Finish();
    EXPECT_EQ(Sources(), 0);
    EXPECT_EQ(GapTime.networkValue(), Default);
}

TEST_F(cCopyResetTest, AResetTakesBothHalvesOfAPairAndOnlyTheEqualiserInUse)
{
    // The store is taken from the second half, input 6, while the edits and the reset below name
    // the first half, Input(4).
    const QByteArray Default = StoreOf("Gate Input Channel 06");
    cSideChainPEQDriverInterface &Filter = *Input(4).gateBackend()->sideChainPEQBackend();
    Run();
    const int HighPass = Filter.GetFreq(0);
    Filter.SetBandFreq(0, 30000);
    Input(4).gateBackend()->thresholdDriver->setNetworkValue(0x7000);
    Run();
    // Had the edits not reached input 6, finding the default there after the reset would prove
    // nothing.
    ASSERT_NE(StoreOf("Gate Input Channel 06"), Default);
    mBackend.resetInputElement(4, CHANNEL_COPY_GATE);
    Finish();
    EXPECT_EQ(StoreOf("Gate Input Channel 05"), Default);
    EXPECT_EQ(StoreOf("Gate Input Channel 06"), Default);
    EXPECT_EQ(Filter.GetFreq(0), HighPass);

    // Such a slot holds a graphic and a parametric equaliser, and unitTypeIsGEQ tells which is in
    // use. The copy to zone 4 has to take the type along with the gain; the reset has to put the
    // gain back to 0x8000 but leave the type alone.
    cGEQFormBackend &Slot = Zone(2).crossover()->Way(0).mEqualiser;
    FirstGain(Slot.peqBackend()).setNetworkValue(0x8600);
    Slot.setUnitTypeIsGEQ(false);
    CopyTo(mBackend.createZoneWayCopyToGridSelection(2, 0, CHANNEL_COPY_GEQ), {3, 1});
    mBackend.resetWayElement(2, 0, CHANNEL_COPY_GEQ);
    Finish();
    EXPECT_EQ(FirstGain(Slot.peqBackend()).networkValue(), 0x8000);
    EXPECT_FALSE(Slot.unitTypeIsGEQ());
    EXPECT_EQ(FirstGain(Zone(3).geqFormBackend()->peqBackend()).networkValue(), 0x8600);
    EXPECT_FALSE(Zone(3).geqFormBackend()->unitTypeIsGEQ());

    // The bypass reaches both equalisers, but the reset clears that of the parametric one, which
    // is in use. Switching to the graphic one brings its own bypass back into view.
    Slot.bypassDriver()->setValue(true);
    Run();
    mBackend.resetWayElement(2, 0, CHANNEL_COPY_GEQ);
    Finish();
    EXPECT_FALSE(Slot.bypassDriver()->value());
    Slot.setUnitTypeIsGEQ(true);
    Run();
    EXPECT_TRUE(Slot.bypassDriver()->value()) << "the graphic one is still out";
}

TEST_F(cCopyResetTest, AfterACopyFromWhatHasVanishedTheNextOneWorks)
{
    // Stands in for the grid type of a picker, so that the choice can be made without opening one.
    const int ToZone4 = 4 * 8 * 32 + CHANNEL_COPY_LIMITER;
    // The unit has the new zones before the application knows.
    Context().mConfiguration.SetZonesConfig(4, {true}, {});
    Tick(10);
    ExpectErrorTrace("Can't find = \"Limiter, XOver Zone 03 Way 01 - 02\"");
    // Number 2 of kind 2 is the first way of zone 3, which the new configuration has no longer.
    // The copy has to end all the same, or Finish would wait on.
    mBackend.gridItemChosen(ToZone4, 2, 2);
    Finish();
    Run();
    Zone(2).limiterBackend()->thresholdDriver->setNetworkValue(0x7800);
    Run();
    // The same number with kind 1 is zone 3 itself, which still exists.
    mBackend.gridItemChosen(ToZone4, 2, 1);
    Finish();
    EXPECT_EQ(Zone(3).limiterBackend()->thresholdDriver->networkValue(), 0x7800);
}

TEST_F(cCopyResetTest, PickersOfferWhatHasTheBlockButTheOwnPlace)
{
    // Turns a picker into one line of text and deletes it: the titles of its pages, a star at the
    // page shown first, then the items that are visible but can't be chosen.
    const auto Describe = [](QObject *Picker) {
        const std::unique_ptr<QObject> Owned(Picker);
        QStringList Texts;
        for (const auto *Page : Picker->findChildren<cGridSelectionBackend *>())
            Texts += Page->property("title").toString();
        Texts[Picker->property("initialTab").toInt()] += "*";
        for (const auto *Item : Picker->findChildren<cGridSelectionBackendItem *>()) {
            if (Item->Get().mVisible && !Item->Get().mSelectable)
                Texts += "not " + Item->Get().mText;
        }
        return Texts.join(", ").toStdString();
    };
    Zone(0).setName("Hall");
    Zone(3).setName("Bar");
    Input(0).setName("Mic");
    EXPECT_EQ(Describe(mBackend.createInputCopyFromGridSelection(0, CHANNEL_COPY_GATE)), "Inputs*, not 1: Mic");
    EXPECT_EQ(Describe(mBackend.createZoneCopyToGridSelection(3, CHANNEL_COPY_COMP)), "Inputs, Zones*, not 4: Bar");
    // Inputs have no page here, unlike for the compressor above, as a graphic equaliser is found
    // on zones and ways.
    EXPECT_EQ(Describe(mBackend.createZoneCopyToGridSelection(3, CHANNEL_COPY_GEQ)), "Zones*, XOver Ways, not 4: Bar");
    EXPECT_EQ(Describe(mBackend.createZoneWayCopyToGridSelection(0, 1, CHANNEL_COPY_DELAY)),
              "Inputs, Zones, XOver Ways*, not 1/2: Hall X2");
}

} // namespace
