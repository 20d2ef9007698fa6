#pragma once

#include "ParametricEQ.h"

/// What the pages edit for one parametric equaliser or those of a stereo pair: each setting of each band is a
/// parameter. It designs a band's section whenever one of them changes, and sends both equalisers the finished band.
class cParametricEqIntermediate : public cNetObject {
public:
    struct sKind {
        UBYTE mNumberOfBands = nParametricEQ::BANDS;
        /// Every band goes from 20 Hz to 20 kHz.
        bool mFullFrequencyRange = true;
        /// The widths of bells are steps of a table instead of Qs.
        bool mWidthSteps = false;
    };

    /// Right is empty for a mono channel.
    cParametricEqIntermediate(const std::string &Name, const std::string &Left, const std::string &Right,
                              const sKind &Kind);
    cParametricEqIntermediate(const std::string &Name, const std::string &Left, const std::string &Right)
        : cParametricEqIntermediate(Name, Left, Right, {})
    {
    }
    ~cParametricEqIntermediate() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    /// The rows of parameters, in their order; each has one for every band.
    enum eBandParameter { eGain, eFrequency, eWidth, eType, eBandBypass, eFrequencyRange, eWidthRange };
    /// Of frequencies in codes, of widths in 1/256.
    struct sRange {
        UWORD mLowest;
        UWORD mHighest;
    };

    UWORD MethodOf(int Parameter, UBYTE Band) const;
    sRange FrequencyRange(UBYTE Band) const;
    sRange WidthRange(UBYTE Band) const;
    void Pack(int Parameter, UBYTE Band);
    void Inform(int Parameter, UBYTE Band);

    void EditBand(int Parameter, UBYTE Band, cZuNetMessage &Message);
    void SetBypass(bool Bypass);
    void SetFullFrequencyRange(bool Full);
    void DesignAndSend(UBYTE Band);
    void TakeBand(const sNumberedBand &Band);
    void TakeAllBands(const sParametricSettings &Settings);

    sFilterRules mRules = EQUALISER_RULES;
    std::vector<sFilterBand> mBands;
    bool mBypass = false;
    bool mFullFrequencyRange;
    /// Before the left equaliser has told its settings, an edit would overwrite them.
    bool mReady = false;
};
