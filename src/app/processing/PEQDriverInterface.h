#pragma once

#include "base/Types.h"
#include "ui/QObjectCppOwned.h"

/// Where a response graph gets the bands of its filter from, and takes what the user's hand does to them. Gains,
/// frequencies and widths are as the unit has them. What a filter does not have is 0 and can't be set.
class cPEQDriverInterface : public cQObjectCppOwned {
    Q_OBJECT

public:
    using cQObjectCppOwned::cQObjectCppOwned;

    virtual GAIN GetGain(uint /*Band*/) const { return 0; }
    virtual UWORD GetFreq(uint Band) const = 0;
    virtual UWORD GetQualityFactor(uint /*Band*/) const { return 0; }
    virtual UWORD GetFreqMin(uint Band) const = 0;
    virtual UWORD GetFreqMax(uint Band) const = 0;
    /// An nPEQ::eParametricEqType.
    virtual UBYTE GetType(uint Band) const = 0;
    virtual bool IsBypassed(uint /*Band*/) const { return false; }
    virtual bool IsFullyBypassed() const { return false; }

    virtual void SetBandGain(uint /*Band*/, GAIN) { }
    virtual void SetBandFreq(uint Band, UWORD Frequency) = 0;
    virtual void SetBandQualityFactor(uint /*Band*/, UWORD) { }
    /// No filter of a unit takes it: their ranges are the unit's.
    virtual void SetBandFreqRange(uint /*Band*/, UWORD /*Lowest*/, UWORD /*Highest*/) { }
    virtual void SetBandType(uint /*Band*/, UBYTE) { }
    virtual void SetBandBypassed(uint /*Band*/, bool) { }
    virtual void SetFullyBypassed(bool) { }

signals:
    /// Something of the band is not as it was.
    void BandChanged(uint Band);
    void FullyBypassedChanged(bool Bypassed);
};
