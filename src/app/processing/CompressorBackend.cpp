/*
 * Sets up the keyed dynamics as the compressor of an input or a zone, and translates between
 * ratios and their index in nCompressor::RATIOS, which is the network value of the ratio driver.
 */
#include "CompressorBackend.h"

#include <algorithm>
#include <cmath>

using namespace nMetering;

cCompressorBackend::cCompressorBackend(cPageContext &Context, sPlace Place)
    : cKeyedDynamics(Context, Place,
                     {tr("Compressor"), nCompressor::BLOCKS[Place], nSideChain::SOURCE_OF_COMPRESSOR[Place],
                      Place.mKind == sPlace::INPUT ? INPUT_COMPRESSOR_SIDE_CHAIN : MIX_COMPRESSOR_SIDE_CHAIN,
                      Place.mKind == sPlace::INPUT ? INPUT_COMPRESSOR_REDUCTION : MIX_COMPRESSOR_REDUCTION})
{
}

void cCompressorBackend::setRatio(float DeltaY, float DeltaX)
{
    // Below the threshold all ratios are alike.
    if (DeltaX <= 0)
        return;
    // A ratio lets DeltaX / Ratio through. For DeltaX 10 and DeltaY 4, ratio 2 gives 5 and is off
    // by 1, while ratio 4 gives 2.5 and is off by 1.5, so 2 is nearer. Of equally near ones the
    // first in the table wins.
    const auto Distance = [&](double Ratio) { return std::abs(DeltaY - DeltaX / Ratio); };
    ratioDriver->setNetworkValue(
        int(std::ranges::min_element(nCompressor::RATIOS, {}, Distance) - nCompressor::RATIOS));
}

float cCompressorBackend::actualRatio() const
{
    const int Index = ratioDriver->networkValue();
    return Index <= nCompressor::RATIO.mMax ? float(nCompressor::RATIOS[Index]) : 1;
}
