/*
 * Ties the blocks of an input to the channel's recall filter, and passes changes of pairing to the
 * four blocks that depend on them.
 */
#include "InputChannel.h"

cInputChannel::cInputChannel(UBYTE Number, bool Stereo, const sInputChannelParts &Parts)
    : mNumber(Number), mStereoAtFirst(Stereo), mParts(Parts)
{
    // Several blocks may share an entry, so one flag can govern a whole group.
    for (const auto &[Object, Entry] : mBlocks)
        Object.SetRecallFlag(Parts.mRecall.mFilter.mInputs[Number][Entry]);
}

void cInputChannel::SetStereo(bool Stereo)
{
    mStereoImage.Object().SetStereo(Stereo);
    mDirectOutput.SetStereo(Stereo);
    mGateSource.Object().SetStereo(Stereo);
    mCompressorSource.Object().SetStereo(Stereo);
}

void cInputChannel::RefreshSideChainSources()
{
    mGateSource.Object().RefreshSource();
    mCompressorSource.Object().RefreshSource();
}
