#pragma once

#include "unit/dsp/FPGAAudioProc.h"
#include "unit/mixer/ChannelMapper.h"
#include "unit/processing/Compressor.h"
#include "unit/processing/Delay.h"
#include "unit/processing/DigitalAttenuator.h"
#include "unit/processing/DirectOutput.h"
#include "unit/processing/Gate.h"
#include "unit/processing/Insert.h"
#include "unit/processing/ParametricEqIntermediate.h"
#include "unit/processing/SideChainPEQNetObject.h"
#include "unit/processing/SideChainSelect.h"
#include "unit/processing/StereoImage.h"

/// What an input channel's blocks are built on.
struct sInputChannelParts {
    cNonVolatileStorageManager &mStorage;
    cFPGAInputProc &mProcessor;
    cFPGADelayUnitBase &mDelayUnit;
    cChannelMapper &mChannelMapper;
};

/// The blocks of one input. The order of the members is that of their stored values.
class cInputChannel {
public:
    cInputChannel(UBYTE Channel, bool Stereo, const sInputChannelParts &Parts);

    cDigitalAttenuator &GetAttenuator() { return mAttenuator; }

    void SetStereo(bool Stereo);
    /// Insert 0 is A, 1 is B.
    void AssignInsert(int Insert, bool Assigned) { mInserts[Insert].AssignInsert(Assigned); }
    /// Channels that others listened to may have gone.
    void RefreshSideChainSources();
    void SetRecallFilter(const sInputSceneSafeRecallFilter &Filter);

    /// Makes the objects that pages see for this channel, or for the stereo pair that it is the left one of.
    static std::vector<std::unique_ptr<cNetObject>> CreateIntermediates(UBYTE Channel, bool Stereo);

private:
    cDelayDriver mDelay;
    cStereoImageDriver mStereoImage;
    cDigitalAttenuator mAttenuator;
    cDirectOutput mDirectOutput;
    cGateDriver mGate;
    cSideChainPEQDriver mGateFilter;
    cSideChainSelectDriver mGateSource;
    cInsertDriver mInserts[2];
    cParametricEQDriver mParametricEQ;
    cCompressorDriver mCompressor;
    cSideChainSelectDriver mCompressorSource;
};
