#pragma once

#include "FilterBand.h"

#include "model/protocol/SideChain.h"
#include "unit/objects/SettingForm.h"

/// The settings of the filter in front of a dynamics processor's detector, so that it hears only what it shall react
/// to.
struct sSideChainSettings {
    static constexpr UBYTE NUMBER_OF_BANDS = nSideChain::BANDS;
    /// The settings of bands stand in the order of eBandSetting.
    using enum nSideChain::eFilterParameter;

    /// What the filter has beside its bands, by parameter.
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
