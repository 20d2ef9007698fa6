/*
 * Offers the trim of an input's direct output as a control that reads its own half and writes both
 * halves of a pair.
 */
#include "DirectOutLevel.h"

#include "InputChannelBackend.h"

#include "model/protocol/DirectOutput.h"

using namespace nDirectOutput;

cDirectOutLevel::cDirectOutLevel(cPageContext &Context, sPlace Place, cPairedChannel &Input)
    : cAdaptingCCDriver(TRIM.AsWord().mMin, TRIM.AsWord().mMax, TRIM.mZeroAtMin, nullptr), mInput(Input),
      mHub("SM " + OF_INPUT.Name(Place), Context.Path(OF_INPUT.Name(Place)), OF_INPUT.mParameters),
      mTrim(*mHub.Driver(TRIM))
{
    connect(&mTrim, &cParamHubDriver::valueChanged, this, &cAdaptingCCDriver::networkValueChanged);
}

void cDirectOutLevel::setNetworkValue(int Value)
{
    mTrim.setNetworkValue(Value);
    // The right half is set through its own control, which finds no further partner, so the call
    // goes one step deep.
    if (auto *Right = static_cast<cInputChannelBackend *>(mInput.stereoRHSBackend()))
        Right->directOutLevelDriver()->setNetworkValue(Value);
}
