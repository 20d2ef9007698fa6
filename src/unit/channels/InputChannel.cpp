#include "InputChannel.h"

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

void cInputChannel::SetRecallFilter(const sInputSceneSafeRecallFilter &Filter)
{
    for (const auto &[Object, Entry] : mBlocks)
        Object.SetRecallFilter(Filter[Entry]);
}
