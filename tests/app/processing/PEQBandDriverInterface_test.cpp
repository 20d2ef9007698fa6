/*
 * Edits equaliser bands through the interface that the pages use and checks what the running unit
 * makes of it. The values are read back after a Run, so they include the unit's limits.
 */
#include "app/processing/PEQBandDriverInterface.h"
#include "app/processing/PEQQmlBackEnd.h"
#include "RunningUnitTest.h"

namespace {

using cPEQBandDriverInterfaceTest = cRunningUnitTest;

TEST_F(cPEQBandDriverInterfaceTest, EditsTheUnitsEqualisersAndResetsThem)
{
    Start();
    cPEQBandDriverInterface Input(Context(), sPlace::Input(2));
    cPEQBandDriverInterface Zone(Context(), sPlace::Zone(2));
    Run();
    // The unit's own default is kept here, to be compared after the reset.
    const UWORD Frequency = Input.GetFreq(3);
    EXPECT_EQ(Input.GetGain(3), 0);

    // Asks for 100 dB, of which the limit leaves 15.
    Input.SetBandGain(3, 100 * 256);
    Input.SetBandFreq(3, 30000);
    // This number is not the type itself: 5 is read back as type 10.
    static_cast<cPEQBandDrivers *>(Input.bands()[3])->setPEQTypeValue(5);
    Input.SetBandType(4, nPEQ::PEQ_HFSHELF);
    Input.SetBandBypassed(3, true);
    Input.SetFullyBypassed(true);
    Run();
    EXPECT_EQ(Input.GetGain(3), 15 * 256);
    EXPECT_EQ(Input.GetType(3), 10);
    Zone.CopyFrom(Input);
    Run();
    EXPECT_EQ(Zone.GetFreq(3), 30000);
    EXPECT_EQ(Zone.GetType(4), nPEQ::PEQ_HFSHELF);
    EXPECT_TRUE(Zone.IsFullyBypassed());
    EXPECT_TRUE(Input.IsBypassed(3));
    // Copying takes over the bypass of the whole equaliser but not that of a single band.
    EXPECT_FALSE(Zone.IsBypassed(3));

    Input.reset();
    Run();
    EXPECT_EQ(Input.GetFreq(3), Frequency);
    EXPECT_EQ(Input.GetGain(3), 0);
    EXPECT_EQ(Zone.GetFreq(3), 30000);
}

TEST_F(cPEQBandDriverInterfaceTest, APinchBeyondTheWidthsOfANotchTurnsBackAtOnce)
{
    Start();
    cPEQBandDriverInterface Input(Context(), sPlace::Input(0));
    Run();
    cPEQQmlBackEnd2 Graph;
    cPEQQmlBand2 Band;
    Graph.Append(&Band);
    Graph.setDriver(&Input);
    Band.setType(nPEQ::PEQ_NOTCH);
    Graph.BandTypeChanged(0);
    // The graph has one band, so index 1 is refused.
    ExpectErrorTrace("Band index out of range");
    Graph.BandTypeChanged(1);
    Run();

    Band.setPinchDelta(-50);
    Band.setPinchDelta(-50);
    EXPECT_EQ(Input.GetQualityFactor(0), 896);
    // The surplus of the two pinches is not saved up. Otherwise a small pinch back would still
    // leave the factor at its limit of 896.
    Band.setPinchDelta(10);
    EXPECT_EQ(Input.GetQualityFactor(0), 614);
}

} // namespace
