#include "FilterResponse.h"

#include "processing/GraphicEQ.h"

namespace {

constexpr double OCTAVE_THIRDS[] = {31.25, 99.2, 1000, 5038, 16000};

double ResponseOf(const tGraphicEQSections &Sections, double Frequency)
{
    double Sum = 0;
    for (const sBiquadWords &Section : Sections)
        Sum += Decibels(Response(Section, Frequency));
    return Sum;
}

tGraphicEQFaders Faders(double Gain)
{
    tGraphicEQFaders Faders;
    Faders.fill(GainToUWORD(GAIN(Gain * 256)));
    return Faders;
}

TEST(GraphicEQBands, GoThroughTheFaders)
{
    for (const UBYTE Type : {GEQ_CONSTANT_Q, GEQ_NON_CONSTANT_Q, GEQ_TIGHT_CONSTANT_Q, GEQ_HYBRID}) {
        EXPECT_NEAR(ResponseOf(DesignGraphicEQ(Faders(0), Type), 1000), 0, 0.01);
        for (const double Gain : {-12.0, -6.0, 6.0, 12.0}) {
            tGraphicEQFaders OneFader = Faders(0);
            OneFader[15] = Faders(Gain)[0];
            printf("one %d %g: %g\n", Type, Gain, ResponseOf(DesignGraphicEQ(OneFader, Type), 1000));
            for (const double Frequency : OCTAVE_THIRDS)
                printf("all %d %g %g: %g\n", Type, Gain, Frequency,
                       ResponseOf(DesignGraphicEQ(Faders(Gain), Type), Frequency));
        }
    }
}

} // namespace
