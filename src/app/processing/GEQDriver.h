#pragma once

#include "BlockBackend.h"

#include "model/protocol/GraphicEQ.h"

#include <array>

/// A band's section as the unit filters with it: fixed point with 28 fractional bits, the feedback with its sign
/// turned.
struct sGEQBandCoefficients {
    static constexpr SLONG UNITY = 1 << 28;

    SLONG A0 = UNITY;
    SLONG A1 = 0;
    SLONG A2 = 0;
    SLONG B1 = 0;
    SLONG B2 = 0;

    bool operator==(const sGEQBandCoefficients &) const = default;
};

/// The sections of a graphic equaliser, for its response graph. They are flat until the unit has told them.
class cGEQDriver : public cQObjectCppOwned {
    Q_OBJECT

public:
    cGEQDriver(cPageContext &Context, sPlace Place, cBlockHub &Block);

    bool IsBypassed() const { return mBypass.value(); }
    const sGEQBandCoefficients &GetBandData(int Band) const { return mBands[Band]; }

signals:
    void BypassedChanged();
    void RedrawRequested();

private:
    void Link();

    const std::string mObject;
    const std::string mPath;
    const cBlockHub &mBlock;
    const cParamHubBoolDriver &mBypass;
    std::array<sGEQBandCoefficients, nGraphicEQ::BANDS> mBands;
    std::unique_ptr<cUnitMirror> mMirror;
};
