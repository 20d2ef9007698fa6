#include "KeyPanel.h"

cPanelKey::cPanelKey(cUnitMirror &Mirror, UWORD Id) : mMirror(Mirror), mId(Id)
{
    Mirror.Follow(Id, [this](UBYTE State) {
        mDown = State != 0;
        emit valueChanged();
    });
}

void cPanelKey::setValue(bool Down)
{
    if (std::exchange(mHeldHere, Down) == Down)
        return;
    mDown = Down;
    mMirror.Send(mId, Down);
}

cPanelLED::cPanelLED(cUnitMirror &Mirror, UWORD Id)
{
    const auto Show = [this](UBYTE Colour) {
        mColour = Colour;
        emit integerValueChanged();
    };
    Mirror.Follow(Id, Show, cUnitMirror::eFromUnit);
}
