#pragma once

/// One section of a filter: y = b0 x + b1 x' + b2 x'' + a1 y' + a2 y''. The feedback coefficients are negated already.
/// A first-order section has no b2 and a2.
struct sBiquad {
    double mB0 = 0;
    double mB1 = 0;
    double mB2 = 0;
    double mA1 = 0;
    double mA2 = 0;
};

/// Designs the sections of all filters of the unit, for its 96 kHz audio path. Gains are in dB, frequencies in Hz,
/// below half the sample rate; a bell's Q is more than 0.
class cBiquadFunctions {
public:
    static constexpr double SAMPLE_RATE = 96000;

    /// The more gain, the sharper the tip; a cut mirrors the boost.
    static sBiquad Bell(double Gain, double Frequency, double Q);
    /// The tip keeps its width.
    static sBiquad ConstantQBell(double Gain, double Frequency, double Q);

    /// First order. The gain is reached at 0 Hz, or at half the sample rate.
    static sBiquad LFShelf(double Gain, double Frequency);
    static sBiquad HFShelf(double Gain, double Frequency);
    static sBiquad LFShelf2nd(double Gain, double Frequency, double Shape);
    static sBiquad HFShelf2nd(double Gain, double Frequency, double Shape);

    static sBiquad HPF(double Q, double Frequency);
    static sBiquad LPF(double Q, double Frequency);
    /// First order.
    static sBiquad HPRC(double Frequency);
    static sBiquad LPRC(double Frequency);

    static sBiquad BandPass(double Q, double Frequency);
    /// Depth 0 is the narrowest notch, 3 the widest.
    static sBiquad Notch(double Frequency, int Depth);

    static sBiquad AllpassBPF(double Q, double Frequency);
    static sBiquad AllpassLPF(double Frequency);
    static sBiquad AllpassHPF(double Frequency);
};
