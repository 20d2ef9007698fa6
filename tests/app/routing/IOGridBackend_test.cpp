/*
 * Patches sources to sockets through the grid and compares the displayed cells with the patch
 * table in the unit. Each test picks a mode, which decides what rows and columns stand for, then
 * clicks cells or lets mOther patch behind the grid's back. Cells runs the event loop before it
 * lists the displayed places, so changes from either side have arrived by then.
 */
#include "PatchingTest.h"

#include "ErrorTraces.h"

#include "app/routing/IOGridBackend.h"

namespace {

class cIOGridTest : public cPatchingTest {
protected:
    cIOGridTest() { mGrid.setShowing(true); }

    QStringList Rows(int First, int Count)
    {
        QStringList Labels;
        for (int Row = First; Row < First + Count; ++Row)
            Labels.append(mGrid.leftAxis()->itemAt(Row)->label());
        return Labels;
    }
    /// As "row/column", in the order of the patch points.
    QString Cells()
    {
        Run();
        QStringList Places;
        for (const QObject *Cell : mGrid.cells()) {
            if (Cell->property("displayed").toBool())
                Places.append(Cell->property("row").toString() + '/' + Cell->property("column").toString());
        }
        return Places.join(' ');
    }

    cIOGridBackend mGrid{Context()};
};

TEST_F(cIOGridTest, ZonesAndTheirWaysHaveRows)
{
    mGrid.setForZone("Local Outputs");
    // Pair flags count by pairs and ways by zones, so zones 3 and 4 are the pair. The rows are 0
    // for zone 1, 1 to 4 for zone 2 and its three ways, 5 to 7 for the left half and 8 to 10 for
    // the right.
    SetZones(4, {false, true}, {0, 3, 2, 2});
    EXPECT_EQ(Rows(1, 2), QStringList({"2: Zone 2", "2: Zone 2 X1"}));
    EXPECT_EQ(Rows(7, 3), QStringList({"3: Zone 3 LX2", "4: Zone 3 R", "4: Zone 3 RX1"}));
    mGrid.clicked(3, 0);
    mGrid.shiftLineClick({5, 5, 5}, {6, 7, 8});
    // A way is numbered 256 * zone + way: row 3 is the second way of zone index 1, so 256 + 1.
    EXPECT_EQ(InUnit(eLocalOutput, 0), (sAudioSource{eXOverWay, 257}));
    EXPECT_EQ(InUnit(eLocalOutput, 8), sAudioSource());
    EXPECT_EQ(Cells(), "3/0 5/6 5/7");
    mGrid.clicked(5, 6);
    SetZones(4);
    // Without ways zone 3 moves from row 5 to row 2, and the patch of the crossover way has no row
    // left.
    EXPECT_EQ(Cells(), "2/7");
}

TEST_F(cIOGridTest, APairOfInputsIsPatchedTwoByTwo)
{
    SetInputPairs({true});
    mGrid.setForInput("I/O Port");
    EXPECT_EQ(Rows(0, 2), QStringList({"1/2: Input 1", "3: Input 3"}));
    EXPECT_FALSE(mGrid.topAxis()->itemAt(0)->available());
    mGrid.clicked(0, 3);
    mGrid.clicked(1, 9);
    // A pair takes two neighbouring sources beginning at an even one, so a click on 3 patches 2
    // and 3. The second click clears both.
    EXPECT_EQ(Cells(), "0/2 0/3 1/9");
    mGrid.clicked(0, 3);
    EXPECT_EQ(Cells(), "1/9");
    mGrid.setForInput("SigGen");
    mGrid.clicked(0, 3);
    // From the generator both halves get the same source, hence one place listed twice.
    EXPECT_EQ(Cells(), "0/3 0/3");
}

TEST_F(cIOGridTest, EachModePatchesItsSources)
{
    EXPECT_EQ(mGrid.InputNames(), QStringList({"Local Inputs", "Serial I/O", "I/O Port", "SigGen"}));
    mGrid.setForDirectOut("I/O Port");
    mGrid.clicked(4, 100);
    EXPECT_EQ(InUnit(eIOPortOutput, 100), (sAudioSource{eInputDirectOutput, 4}));
    mGrid.setForListenOut("Local Outputs");
    mGrid.clicked(1, 2);
    EXPECT_EQ(InUnit(eLocalOutput, 2), (sAudioSource{eMonitorOutput, 1}));
    mGrid.setForTieLine("Serial I/O", "Local Outputs");
    // Here rows are the outputs and columns the sources, the other way round from the two modes
    // before.
    mGrid.clicked(3, 1);
    EXPECT_EQ(InUnit(eLocalOutput, 3), (sAudioSource{ePlayback, 1}));

    ExpectErrorTrace("Invalid param 'AEC' to cIOGridBackend::setForListenOut");
    mGrid.setForListenOut("AEC");
    // The bad name leaves the grid in its former mode, with the tie line still displayed.
    EXPECT_EQ(Cells(), "3/1");
}

TEST_F(cIOGridTest, TakenPointsHaveAStar)
{
    SetZones(4);
    mGrid.setForZone("Local Outputs");
    mGrid.clicked(2, 5);
    mOther->Set(eLocalOutput, 7, {eZone, 9});
    Run();
    mGrid.setForDirectOut("Local Outputs");
    EXPECT_EQ(mGrid.topAxis()->itemAt(5)->label(), "6*");
    // Zone index 9 is not among the four zones, so its patch earns no star.
    EXPECT_EQ(mGrid.topAxis()->itemAt(7)->label(), "8");
    EXPECT_EQ(mGrid.remarkAt(0, 5), "Local Output 6 currently assigned to Zone 3");
    mGrid.clicked(0, 5);
    mGrid.Refresh();
    EXPECT_EQ(mGrid.topAxis()->itemAt(5)->label(), "6");
    EXPECT_EQ(mGrid.remarkAt(0, 5), "");

    SetInputPairs({true});
    mOther->Set(eInputChannel, 1, {ePlayback, 0});
    Run();
    mGrid.setForInput("Local Inputs");
    EXPECT_EQ(Rows(0, 2), QStringList({"1/2: Input 1*", "3: Input 3"}));
    EXPECT_EQ(mGrid.remarkAt(0, 0), "I/P 2 currently assigned to Playback 1");
    mGrid.clicked(0, 2);
    EXPECT_EQ(mGrid.remarkAt(0, 3), "");
    EXPECT_EQ(mGrid.remarkAt(0, 0),
              "I/P 1 currently assigned to Local Input 3, I/P 2 currently assigned to Local Input 4");
}

TEST_F(cIOGridTest, PatchesOfALargerUnitHaveNoCell)
{
    mGrid.setForTieLine("Serial I/O", "Local Outputs");
    mOther->Set(eLocalOutput, 11, {ePlayback, 0});
    mOther->Set(eLocalOutput, 0, {ePlayback, 3});
    // The first patch has its output and the second its source beyond the axes.
    EXPECT_EQ(Cells(), "");
    mGrid.setForZone("Serial I/O");
    mOther->Set(eiMX6Input, 3, {eZone, 0});
    mOther->Set(eiMX6Input, 1, {eZone, 15});
    mOther->Set(eiMX6Input, 0, {eZone, 1});
    EXPECT_EQ(Cells(), "1/0");
}

TEST_F(cIOGridTest, AHeaderTellsOfItsSocketAndHasItsControls)
{
    EXPECT_FALSE(mGrid.preparePopup(1, 0, 9, -1));
    for (const int Output : {0, 1, 2, 3, 4})
        mOther->Set(eLocalOutput, Output, {eLocalInput, 2});
    Input(2).gridItemChosen(0, 0, 2);
    EXPECT_TRUE(mGrid.preparePopup(0, 2, 9, -1));
    Run();
    EXPECT_EQ(mGrid.popupTitle(), "Local Input 3");
    // Six destinations in all: four are named and the rest are counted.
    EXPECT_EQ(mGrid.popupInfo(), "Assigned to:\nI/P 3\nLocal Output 1\nLocal Output 2\nLocal Output 3\n+ 2 more");
    EXPECT_EQ(mGrid.popupOutputPolarityDriver(), nullptr);
    mGrid.popupMicPreGainDriver();
    Run();
    mGrid.popupMicPreGainDriver()->setNetworkValue(0x9000);
    mGrid.popupClosed();
    Run();
    EXPECT_EQ(Input(2).micPreGainDriver()->networkValue(), 0x9000);

    EXPECT_TRUE(mGrid.preparePopup(1, 0, 7, 9));
    EXPECT_EQ(mGrid.popupInfo(), "Unavailable\n\nUnassigned");
    EXPECT_EQ(mGrid.popupMicPreGainDriver(), nullptr);
    EXPECT_EQ(mGrid.popupOutputSampleRateDriver(), nullptr);
    EXPECT_NE(mGrid.popupOutputPolarityDriver(), nullptr);
}

} // namespace
