/*
 * Loads the band filters of the analyser. InitaliseRTA walks through a table of 32 bands, turns
 * the coefficients into fixed-point words and writes each filter twice, once for each side.
 */
#include "RTAControl.h"

#include "unit/dsp/FPGAAudioProc.h"

namespace {

/// A band-pass: y = Gain * (x - x2) + First * y1 + Second * y2.
struct sBand {
    // Half of 1 + mSecond in each band, which makes the gain at the centre of the band 1. The two
    // must change together.
    double mGain;
    double mFirst;
    double mSecond;
};

/// Third octaves from 20 Hz on. The last one is not shown.
constexpr sBand BANDS[] = {
    {0.000225638, 1.99954701, -0.999548724},  {0.000282032, 1.99943326, -0.999435936},
    {0.000349696, 1.999296493, -0.999300608}, {0.000451175, 1.9990908, -0.999097651},
    {0.000563905, 1.998861487, -0.998872191}, {0.000710416, 1.998562179, -0.998579168},
    {0.000901943, 1.998168724, -0.998196115}, {0.001127174, 1.997702863, -0.997745652},
    {0.001408571, 1.99711602, -0.997182858},  {0.001802261, 1.996286014, -0.996395478},
    {0.002251813, 1.995325415, -0.995496374}, {0.002813185, 1.994106658, -0.99437363},
    {0.003542028, 1.992492414, -0.992915944}, {0.00449353, 1.990330664, -0.99101294},
    {0.005610631, 1.987713909, -0.988778737}, {0.007059142, 1.984193736, -0.985881717},
    {0.008947038, 1.979389443, -0.982105924}, {0.011159007, 1.973447438, -0.977681987},
    {0.013910281, 1.965582533, -0.972179439}, {0.017736817, 1.953763316, -0.964526366},
    {0.022074464, 1.939115654, -0.955851072}, {0.02744419, 1.919124519, -0.94511162},
    {0.034339856, 1.890403016, -0.931320288}, {0.043216482, 1.848319554, -0.913567037},
    {0.053462547, 1.792503111, -0.893074906}, {0.066478046, 1.710299741, -0.867043908},
    {0.083007696, 1.587610689, -0.833984609}, {0.101790491, 1.423622739, -0.796419019},
    {0.12434228, 1.193523508, -0.75131544},   {0.154362031, 0.836504874, -0.691275939},
    {0.186727862, 0.400722465, -0.626544277}, {0.186727862, 0.400722465, -0.626544277},
};

/// 1.0 is 2^30 here. The DSP drops the low eight bits: 127 rounds.
ULONG WordOf(double Coefficient)
{
    // The product must fit a signed 32-bit word, so a coefficient has to lie between -2 and 2. The
    // largest in the table is about 1.9995.
    constexpr double ONE = 1 << 30;
    // The first gain, 0.000225638, becomes 242276. With 127 added and eight bits dropped that is
    // 946, and its negative becomes -946; without the 127 the negative would end as -947.
    return ULONG(SLONG(Coefficient * ONE) + 127);
}

} // namespace

void cRTAControl::InitaliseRTA(cFPGAMonitorProc &MonitorProc)
{
    constexpr int BANDS_PER_BANK = 16;
    /// The left and the right side have two banks each.
    constexpr int BANKS_PER_SIDE = 2;

    for (int Band = 0; Band < int(std::size(BANDS)); ++Band) {
        const auto &[Gain, First, Second] = BANDS[Band];
        for (const int Side : {0, 1}) {
            // Band 20 is filter 4 of a side's second bank, which is bank 1 for side 0 and bank 3
            // for side 1.
            const int Bank = Band / BANDS_PER_BANK + Side * BANKS_PER_SIDE;
            // The words are the factors of x2, x1, x, y2 and y1, in this order. The filter has no
            // x1 term, hence the 0. The feedback factors keep their signs, since the formula of
            // sBand adds them.
            MonitorProc.WriteOneBiquad(
                cFPGAMonitorProc::GetRTABandCoefBaseAddress(UBYTE(Bank), UBYTE(Band % BANDS_PER_BANK)),
                {WordOf(-Gain), 0, WordOf(Gain), WordOf(Second), WordOf(First)});
        }
    }
}
