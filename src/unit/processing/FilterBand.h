#pragma once

#include "BiquadFunctions.h"

#include "model/protocol/ParametricEQ.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/objects/SettingForm.h"

#include <optional>

/// A section as the DSP has it: fixed point with 28 fractional bits.
struct sBiquadWords {
    ULONG mB0 = 0;
    ULONG mB1 = 0;
    ULONG mB2 = 0;
    ULONG mA1 = 0;
    ULONG mA2 = 0;

    bool operator==(const sBiquadWords &) const = default;

    template <class tWords, class tFields>
    static void Fields(tWords &Words, tFields &Fields)
    {
        Fields.Field(Words.mB0);
        Fields.Field(Words.mB1);
        Fields.Field(Words.mB2);
        Fields.Field(Words.mA1);
        Fields.Field(Words.mA2);
    }
};

/// Every coefficient becomes a word here. One that is too large saturates; a section that is no number, or that would
/// not be stable as words, becomes a flat one.
sBiquadWords CoefficientWords(const sBiquad &Section);
/// The sections of a filter lie one behind the other, from its base.
void WriteSection(cFPGAAudioProc &Processor, UWORD Base, UBYTE Band, const sBiquadWords &Words);

/// The settings of a filter's band.
enum eBandSetting : UBYTE {
    BAND_GAIN,      ///< 1/256 dB
    BAND_FREQUENCY, ///< code
    BAND_WIDTH,     ///< 1/256
    BAND_TYPE,      ///< nPEQ::eParametricEqType, as it came
    BAND_Q_TYPE,    ///< side chains only: not 0 for a bell of constant Q
    BAND_BYPASS,
};

inline constexpr eSettingForm BAND_SETTING_FORMS[] = {FORM_GAIN, FORM_WORD, FORM_WORD, FORM_BYTE, FORM_BYTE, FORM_FLAG};

/// How a band lies in records.
enum eBandForm { EQUALISER_BAND, SIDE_CHAIN_STATUS, SIDE_CHAIN_RECORD };

/// One band of an equaliser, a side-chain filter or a crossover: its settings, and the section that they make. The
/// section travels and is stored with them, so that only the object that is edited designs it.
struct sFilterBand {
    std::array<SLONG, 6> mSettings{};
    sBiquadWords mWords;

    SLONG &operator[](eBandSetting Setting) { return mSettings[Setting]; }
    SLONG operator[](eBandSetting Setting) const { return mSettings[Setting]; }
    bool operator==(const sFilterBand &) const = default;

    template <class tBand, class tFields>
    static void Fields(tBand &Band, tFields &Fields, eBandForm Form = EQUALISER_BAND)
    {
        auto &[Gain, Frequency, Width, Type, QType, Bypass] = Band.mSettings;
        if (Form == SIDE_CHAIN_RECORD) {
            UWORD Word = GainToUWORD(GAIN(Gain));
            Fields.Field(Word);
            if constexpr (!std::is_const_v<tBand>)
                Gain = UWORDToGain(Word);
        } else {
            Fields.Field(Band.mWords);
            Fields.template FieldAs<SWORD>(Gain);
        }
        Fields.template FieldAs<UWORD>(Frequency);
        Fields.template FieldAs<UWORD>(Width);
        Fields.template FieldAs<UBYTE>(Type);
        if (Form != EQUALISER_BAND)
            Fields.template FieldAs<UBYTE>(QType);
        Fields.template FieldAs<bool>(Bypass);
        if (Form == SIDE_CHAIN_RECORD)
            Fields.Field(Band.mWords);
    }
};

/// A band by its number, as equalisers, their intermediates and crossovers exchange it.
struct sNumberedBand {
    UBYTE mNumber = 0;
    sFilterBand mBand;

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields)
    {
        Fields.Field(Record.mNumber);
        Fields.Field(Record.mBand);
    }
};

/// What the unit's filters do differently.
struct sFilterRules {
    /// The types that can be designed, as bits.
    ULONG mTypes;
    /// Butterworth low-passes go down to 40 Hz only.
    bool mLowPassFloor = false;
    /// Every cut has two bands: where one section suffices, the odd band is flat.
    bool mPaired = false;
    /// The width of a bell is a step in a table of Qs instead of a Q.
    bool mWidthSteps = false;

    static constexpr ULONG Types(std::initializer_list<nPEQ::eParametricEqType> Types)
    {
        ULONG Bits = 0;
        for (const auto Type : Types)
            Bits |= 1u << Type;
        return Bits;
    }
    static constexpr ULONG TypesFromTo(nPEQ::eParametricEqType First, nPEQ::eParametricEqType Last)
    {
        return (2u << Last) - (1u << First);
    }
};

inline constexpr sFilterRules EQUALISER_RULES = {.mTypes = sFilterRules::TypesFromTo(nPEQ::PEQ_BELL, nPEQ::PEQ_NOTCH),
                                                 .mLowPassFloor = true};

inline constexpr sFilterRules SIDE_CHAIN_RULES = {
    .mTypes = sFilterRules::Types({nPEQ::PEQ_BELL, nPEQ::PEQ_LPASS_BUTT_12, nPEQ::PEQ_HPASS_BUTT_12,
                                   nPEQ::PEQ_LOW_CONTOUR, nPEQ::PEQ_HIGH_CONTOUR}),
    .mLowPassFloor = true,
    .mWidthSteps = true};

inline constexpr sFilterRules XOVER_RULES = {
    .mTypes = sFilterRules::TypesFromTo(nPEQ::PEQ_LPASS_BUTT_12, nPEQ::PEQ_HPASS_1ST_ORDER), .mPaired = true};

/// The frequency that a code is designed with.
double DesignFrequency(UWORD Code);

/// The section of a band; none for a type that this filter does not have. A band that is bypassed, by itself or with
/// the whole filter, gets a flat section of its own kind. An explicit Q above 0 counts instead of the width.
std::optional<sBiquad> DesignBand(const sFilterRules &Rules, const sFilterBand &Band, bool Odd, bool Bypass,
                                  double ExplicitQ = 0);
/// A section that passes everything.
sBiquad FlatSection(double Frequency = 1000);
