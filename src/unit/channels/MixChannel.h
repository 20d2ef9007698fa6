#pragma once

#include "model/mixer/MixerConfiguration.h"
#include "model/scenes/UnitSceneSafesOrRecallFilter.h"
#include "unit/dsp/FPGAMixProc.h"
#include "unit/processing/Compressor.h"
#include "unit/processing/Delay.h"
#include "unit/processing/GraphicEQ.h"
#include "unit/processing/Insert.h"
#include "unit/processing/Limiter.h"
#include "unit/processing/ParametricEqIntermediate.h"
#include "unit/processing/SideChainSelect.h"

/// What an output mix carries: a zone, a way of a zone's crossover, or nothing yet.
struct sMixUse {
    int mZone = -1;
    int mWay = -1;
    int mWays = 0;

    bool IsZone() const { return mZone >= 0 && mWay < 0; }
    bool IsXOverWay() const { return mWay >= 0; }
    bool operator==(const sMixUse &) const = default;

    static sMixUse Of(int Mix, const cMixerConfigurationBase &Configuration);
    /// Of a zone or a way.
    sPlace Place() const { return IsXOverWay() ? sPlace::Way(mZone, mWay, mWays) : sPlace::Zone(mZone); }
    /// The name of one of the mix's blocks. Those of an unused mix are named by its number.
    std::string NameOf(const sBlocks &Blocks, int Mix = -1) const;
};

/// What a mix's blocks are built on.
struct sMixChannelParts {
    cNonVolatileStorageManager &mStorage;
    cFPGAMixProc &mProcessor;
    cFPGADelayUnitBase &mDelayUnit;
    cChannelMapper &mChannelMapper;
};

/// The blocks of one output mix. The order of the members is that of their stored values.
class cMixChannel {
public:
    /// LoadDefaults forgets what is stored for another use of the mix.
    cMixChannel(UBYTE Mix, const sMixUse &Use, bool Stereo, const sMixChannelParts &Parts, bool LoadDefaults);

    void Reset();
    void SetStereo(bool Stereo) { mCompressorSource.Object().SetStereo(Stereo); }
    void AssignInsert(bool Assigned) { mInsert.AssignInsert(Assigned); }
    /// Lets the compressor listen to its own channel again when the one that it listened to has gone.
    void RefreshSideChainSources() { mCompressorSource.Object().RefreshSource(); }
    void SetRecallFilter(const sMixSceneSafeRecallFilter &Filter);
    /// One flag for all blocks of a crossover way.
    void SetRecallFilter(bool Recalled);

    /// Makes the objects that pages see for a mix. Right is the use of its stereo partner, null without one.
    static std::vector<std::unique_ptr<cNetObject>> CreateIntermediates(const sMixUse &Use, const sMixUse *Right);
    /// The same for the crossover of a zone, or of a stereo pair that begins with it.
    static std::unique_ptr<cNetObject> CreateXOverIntermediate(int Zone, int Ways, bool Stereo);

private:
    cInsertDriver mInsert;
    cParametricEQDriver mParametricEQ;
    /// Works in the place of the graphic one.
    cParametricEQDriver mSecondParametricEQ;
    cGraphicEQDriver mGraphicEQ;
    cCompressorDriver mCompressor;
    cSideChainSelectDriver mCompressorSource;
    cDelayDriver mDelay;
    cLimiterDriver mLimiter;
};
