#include "GEQDriver.h"

using namespace nGraphicEQ;

namespace {

/// The low four bits of a word only round it, and never reach the DSP. Drawn, they would bend the lowest bands.
constexpr SLONG HEARD = ~0xF;

} // namespace

cGEQDriver::cGEQDriver(cPageContext &Context, sPlace Place, cBlockHub &Block)
    : mObject(BLOCKS[Place].Intermediate(Place)), mPath(Context.Path(mObject)), mBlock(Block),
      mBypass(*Block.Driver(BYPASS))
{
    connect(&mBypass, &cParamHubDriver::valueChanged, this, &cGEQDriver::BypassedChanged);
    connect(&Block, &cBlockHub::Relinked, this, &cGEQDriver::Link);
    Link();
}

void cGEQDriver::Link()
{
    mMirror.reset();
    if (!mBlock.IsThere())
        return;
    mMirror = std::make_unique<cUnitMirror>("SM Graph of " + mObject, mPath, OF_ZONE.mParameters);
    mMirror->Follow(
        SECTION,
        [this](UBYTE Band, SLONG A0, SLONG A1, SLONG A2, SLONG B1, SLONG B2) {
            const sGEQBandCoefficients Section{A0 & HEARD, A1 & HEARD, A2 & HEARD, B1 & HEARD, B2 & HEARD};
            if (Band < BANDS && std::exchange(mBands[Band], Section) != Section)
                emit RedrawRequested();
        },
        cUnitMirror::eFromUnit);
}
