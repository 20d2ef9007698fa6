/*
 * Tests the equaliser's graph without a running unit. A small driver holds two bands, and the
 * graph reads them and writes back what a hand drags. The drawn responses are compared with those
 * of the filters that the unit's own design functions give for the same settings. A horizontal
 * pixel stands for a step in the frequency word, which is a logarithmic scale, and a vertical one
 * for a fifth of a dB. Changes show in the graph after Update.
 */
#include "FilterResponse.h"

#include "app/processing/PEQQmlBackEnd.h"
#include "base/Convert.h"

#include <gmock/gmock.h>

using namespace nPEQ;

namespace {

/// Holds the values of two bands.
class cBands : public cPEQDriverInterface {
public:
    using sBand = cPEQQmlBandBase2::sSettings;

    // Tells the graph of the change. The setters below and a direct write to mBands do not, so a
    // test that writes directly emits the signal itself.
    void Set(uint Band, const sBand &Settings)
    {
        mBands[Band] = Settings;
        emit BandChanged(Band);
    }

    GAIN GetGain(uint Band) const override { return mBands[Band].mGain; }
    UWORD GetFreq(uint Band) const override { return mBands[Band].mFrequency; }
    UWORD GetQualityFactor(uint Band) const override { return mBands[Band].mQualityFactor; }
    UWORD GetFreqMin(uint) const override { return 10699; }
    UWORD GetFreqMax(uint) const override { return 56622; }
    UBYTE GetType(uint Band) const override { return mBands[Band].mType; }
    bool IsBypassed(uint Band) const override { return mBands[Band].mBypassed; }
    bool IsFullyBypassed() const override { return false; }
    // The setters store what they get without limiting it, so any limit a test finds was applied
    // by the graph or its bands.
    void SetBandGain(uint Band, GAIN Gain) override { mBands[Band].mGain = Gain; }
    void SetBandFreq(uint Band, UWORD Frequency) override { mBands[Band].mFrequency = Frequency; }
    void SetBandQualityFactor(uint Band, UWORD QualityFactor) override { mBands[Band].mQualityFactor = QualityFactor; }

    sBand mBands[2];
};

class cResponseGraphTest : public testing::Test {
protected:
    cResponseGraphTest()
    {
        mGraph.setWidth(400);
        mGraph.setHeight(200);
        mGraph.setDriver(&mDriver);
        for (cPEQQmlBand2 &Band : mBands)
            mGraph.Append(&Band);
        mGraph.Update();
    }

    /// Of the sum of all bands.
    double GainAt(double Frequency)
    {
        // The words from 10699 to 56622 are spread evenly over 400 pixels, about 115 to a pixel.
        const double X = double(FreqToUWORD(Frequency) - 10699) * 400 / (56622 - 10699);
        const QPainterPath &Line = mGraph.combinedPathLine()->painterPath();
        for (int i = 1; i < Line.elementCount(); ++i) {
            const QPointF From = Line.elementAt(i - 1), To = Line.elementAt(i);
            if (To.x() >= X) {
                const double Y = From.y() + (To.y() - From.y()) * (X - From.x()) / (To.x() - From.x());
                // 0 dB is at 100.5, in the middle of 200 pixels, so the graph reaches from 20 to
                // -20 dB.
                return 20 - (Y - 0.5) / 5;
            }
        }
        // The line ends before this frequency. Not a number is near nothing, so the expectation
        // fails.
        return std::nan("");
    }

    cBands mDriver;
    cPEQQmlBand2 mBands[2];
    // Declared last and so destroyed first, while the bands and the driver it was given still
    // exist.
    cPEQQmlBackEnd2 mGraph;
};

TEST_F(cResponseGraphTest, ShowsWhatTheUnitDesigns)
{
    double Worst = 0;
    for (const UBYTE Type : {PEQ_BELL, PEQ_BELL_CONSTANT_Q, PEQ_LFSHELF, PEQ_HFSHELF}) {
        for (const double Frequency : {20, 50, 200, 1000, 5000, 10000, 16000, 20000}) {
            // Gains count 256 to a dB, so these are 15 and 6 dB, down and up.
            for (const GAIN Gain : {-3840, -1536, 1536, 3840}) {
                for (const UWORD Width : {128, 512, 1536}) {
                    const UWORD Code = FreqToUWORD(Frequency);
                    mBands[0].SetSettings({Code, Width, Gain, Type});
                    mGraph.Update();
                    // The order differs from that of the settings above: here the gain comes
                    // first, there the frequency.
                    const sFilterBand Band = {{Gain, Code, Width, Type}, {}};
                    const sBiquadWords Words = CoefficientWords(*DesignBand(EQUALISER_RULES, Band, false, false));
                    for (std::size_t X = 0; X < mBands[0].GetResponse().size(); ++X) {
                        const double F = UWORDToFreq(UWORD(10699 + (56622 - 10699) * X / 400));
                        // Only the largest error of the 384 designs is kept, which gives one
                        // expectation instead of one for each pixel.
                        Worst = std::max(Worst, std::abs(mBands[0].GetResponse()[X] - Decibels(Response(Words, F))));
                    }
                }
            }
        }
    }
    EXPECT_LT(Worst, 1);
}

TEST_F(cResponseGraphTest, ShowsEveryCut)
{
    constexpr UWORD CODE = FrequencyWordOf(500);
    // Counts through the types, so the cuts must keep consecutive numbers.
    for (UBYTE Type = PEQ_LPASS_BUTT_12; Type <= PEQ_HPASS_1ST_ORDER; ++Type) {
        for (const int Number : {0, 1}) {
            mBands[Number].SetSettings({CODE, 512, 0, Type});
            mGraph.Update();
            const sFilterBand Band = {{0, CODE, 512, Type}, {}};
            // The design is told whether this is band 0 or 1, so each cut is tried in both.
            const sBiquadWords Words = CoefficientWords(*DesignBand(EQUALISER_RULES, Band, Number, false));
            for (const int X : {100, 200, 300}) {
                const double F = UWORDToFreq(UWORD(10699 + (56622 - 10699) * X / 400));
                EXPECT_NEAR(mBands[Number].GetResponse()[X], Decibels(Response(Words, F)), 0.5)
                    << "type " << int(Type) << ", band " << Number << " at " << F << " Hz";
            }
        }
    }
}

TEST_F(cResponseGraphTest, AddsUpWhatIsNotBypassed)
{
    const UWORD HZ_1000 = FreqToUWORD(1000);
    mDriver.Set(0, {HZ_1000, 256, 6 * 256, PEQ_BELL_CONSTANT_Q});
    mDriver.Set(1, {HZ_1000, 256, 4 * 256, PEQ_BELL_CONSTANT_Q});
    mGraph.Update();
    // Both bands have their peak here, so their 6 and 4 dB add up to 10.
    EXPECT_NEAR(GainAt(1000), 10, 0.2);
    mDriver.Set(1, {HZ_1000, 256, 4 * 256, PEQ_BELL_CONSTANT_Q, true});
    mGraph.Update();
    EXPECT_NEAR(GainAt(1000), 6, 0.2);

    // Half a layout keeps the last size.
    mGraph.setWidth(0);
    mGraph.Update();
    // The width of 0 was ignored, otherwise later calculations would have nothing to divide the
    // range by.
    EXPECT_EQ(mGraph.width(), 400);
}

TEST_F(cResponseGraphTest, TheHandMovesABandWithinItsRange)
{
    mBands[0].setDragPos(200, 50);
    // Half the width is the middle of the logarithmic range, about 632 Hz between 20 and 20000.
    // Pixel 50 is 20 - 50 / 5 = 10 dB.
    EXPECT_NEAR(UWORDToFreq(mDriver.mBands[0].mFrequency), 632, 2);
    EXPECT_EQ(mDriver.mBands[0].mGain, 10 * 256);

    // One step off the word that belongs to pixel 200. If a drag straight up worked the frequency
    // out again from the pixel, this step would be lost.
    const UWORD Frequency = mDriver.mBands[0].mFrequency + 1;
    mDriver.mBands[0].mFrequency = Frequency;
    emit mDriver.BandChanged(0);
    mBands[0].setDragPos(200, 80);
    EXPECT_EQ(mDriver.mBands[0].mFrequency, Frequency) << "straight up";
    mBands[0].setDragPos(-7, 1000);
    EXPECT_EQ(mDriver.mBands[0].mFrequency, 10699);
    // The hand is far outside the graph. The gain stops at -15 dB, although the graph itself goes
    // down to -20.
    EXPECT_EQ(mDriver.mBands[0].mGain, -15 * 256);

    mBands[0].setType(PEQ_HPASS_BUTT_12);
    mBands[0].setDragPos(200, 50);
    EXPECT_EQ(mDriver.mBands[0].mGain, -15 * 256) << "a cut has no gain";
    // The handle of a cut stays on the line of 0 dB, whatever gain the band still holds.
    EXPECT_EQ(mBands[0].graphDragPoint().y(), 100.5);

    mBands[0].setProperty("bandSelected", true);
    // A pinch on the graph goes to the selected band, so one has to be selected first.
    mGraph.setPinchDelta(-50);
    EXPECT_EQ(mDriver.mBands[0].mQualityFactor, 1536);
    mGraph.setPinchDelta(100);
    EXPECT_EQ(mDriver.mBands[0].mQualityFactor, 128);
}

TEST_F(cResponseGraphTest, ABandTakesBothEndsOfANewRange)
{
    // The range is given in frequency words and read back in Hz.
    mBands[0].SetFrequencyRange(FreqToUWORD(100), FreqToUWORD(1000));
    EXPECT_NEAR(mBands[0].frequencyRangeMin(), 100, 1);
    EXPECT_NEAR(mBands[0].frequencyRangeMax(), 1000, 1);
}

} // namespace
