#pragma once

#include "FilterBand.h"

#include "unit/objects/SettingForm.h"

/// The settings of the filter in front of a dynamics processor's detector, so that it hears only what it shall react
/// to.
struct sSideChainSettings {
    /// Band 0 is a high-pass, band 1 a low-pass, until somebody changes it.
    static constexpr UBYTE NUMBER_OF_BANDS = 2;

    /// The filter's parameters, counted from its first.
    enum eParameter : UWORD {
        eBypass,
        eBandPass, ///< All bands become one narrow band-pass.
        eBandPassFrequency,
        eSettings,   ///< everything, as SIDE_CHAIN_RECORD
        eBandRecord, ///< one for each band, and so are the settings of bands, in the order of eBandSetting
        eBandSettings = eBandRecord + NUMBER_OF_BANDS,
        NUMBER_OF_PARAMETERS = eBandSettings + 6 * NUMBER_OF_BANDS
    };

    /// By parameter.
    std::array<SLONG, 3> mFilter{};
    std::array<sFilterBand, NUMBER_OF_BANDS> mBands;

    bool operator==(const sSideChainSettings &) const = default;
    bool IsBandPass() const { return mFilter[eBandPass] && !mFilter[eBypass]; }

    /// The value of a parameter; null for those that carry records.
    SLONG *Find(UWORD Parameter);
    static eSettingForm FormOf(UWORD Parameter);
    static UBYTE BandOf(UWORD Parameter) { return UBYTE((Parameter - eBandRecord) % NUMBER_OF_BANDS); }

    /// Reads the record that one of the other parameters carries; false, with a trace, when it is cut.
    bool TakeRecord(const cNetObject &Object, UWORD Parameter, const cZuNetMessage &Message);
    /// Makes what the parameter carries the message's data.
    void Pack(UWORD Parameter, cZuNetMessage &Message);

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields, eBandForm Form = SIDE_CHAIN_STATUS)
    {
        const auto Filter = [&] {
            Fields.template FieldAs<bool>(Record.mFilter[eBypass]);
            Fields.template FieldAs<bool>(Record.mFilter[eBandPass]);
            Fields.template FieldAs<UWORD>(Record.mFilter[eBandPassFrequency]);
        };
        if (Form == SIDE_CHAIN_RECORD)
            Filter();
        for (auto &Band : Record.mBands)
            sFilterBand::Fields(Band, Fields, Form);
        if (Form != SIDE_CHAIN_RECORD)
            Filter();
    }
};
