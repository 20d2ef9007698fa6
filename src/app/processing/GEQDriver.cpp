#include "GEQDriver.h"

using namespace nGraphicEQ;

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
            const sGEQBandCoefficients Section{A0, A1, A2, B1, B2};
            if (Band < BANDS && std::exchange(mBands[Band], Section) != Section)
                emit RedrawRequested();
        },
        cUnitMirror::eFromUnit);
}
