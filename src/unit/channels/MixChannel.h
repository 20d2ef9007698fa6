#pragma once

#include "ChannelBlocks.h"

#include "model/mixer/MixerConfiguration.h"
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
    const sRecall &mRecall;
};

/// Of zones, and of the ways of their crossovers.
inline constexpr sChannelBlock BLOCKS_OF_MIXES[] = {
    {nDelay::BLOCKS, Make<cLinkedIntermediate, cDelay::TABLE>},
    {nParametricEQ::BLOCKS, Make<cParametricEqIntermediate>},
    {nGraphicEQ::BLOCKS, Make<cGraphicEqIntermediate>},
    {nParametricEQ::SECOND_BLOCKS, Make<cParametricEqIntermediate>},
    {nCompressor::BLOCKS, Make<cCompressorIntermediate>},
    {nSideChain::SOURCE_OF_COMPRESSOR, Make<cLinkedIntermediate, cSideChainSelect::TABLE>},
    {nInsert::OF_MIXES, Make<cInsertIntermediate>},
    {nLimiter::BLOCKS, Make<cLinkedIntermediate, cLimiter::TABLE>},
};
static_assert(std::ranges::all_of(BLOCKS_OF_MIXES,
                                  [](const sChannelBlock &Block) {
                                      return Block.mNames.mOfZone.mPrefix && Block.mNames.mOfWay.mPrefix;
                                  }),
              "every mix can become a zone or a way");

/// One output mix.
class cMixChannel {
public:
    /// LoadDefaults forgets what is stored for another use of the mix.
    cMixChannel(UBYTE Mix, const sMixUse &Use, bool Stereo, const sMixChannelParts &Parts, bool LoadDefaults);

    void Reset();
    void SetStereo(bool Stereo) { mCompressorSource.Object().SetStereo(Stereo); }
    void AssignInsert(bool Assigned) { mInsert.AssignInsert(Assigned); }
    /// Lets the compressor listen to its own channel again when the one that it listened to has gone.
    void RefreshSideChainSources() { mCompressorSource.Object().RefreshSource(); }

    /// Makes what pages see of the crossover of a zone, or of a stereo pair that begins with it.
    static std::unique_ptr<cNetObject> CreateXOverIntermediate(int Zone, int Ways, bool Stereo);

private:
    using tFilter = sMixSceneSafeRecallFilter;

    std::string Name(const sBlocks &Blocks) const { return mUse.NameOf(Blocks, mMix); }
    /// The place of a block in the DSP.
    UWORD At(eMixProcOffset Offset) const { return cFPGAMixProc::GetAddress(mMix, Offset); }

    const UBYTE mMix;
    const sMixUse mUse;
    const bool mStereoAtFirst;
    const bool mLoadDefaults;
    const sMixChannelParts mParts;
    cNonVolatileStorageManager &mStorage = mParts.mStorage;
    cFPGAMixProc &mProcessor = mParts.mProcessor;

    // In the order of their stored values.
    cInsertDriver mInsert{Name(nInsert::OF_MIXES),
                          mStorage,
                          mProcessor,
                          {At(MIX_INSERT_SEND), At(MIX_INSERT_RETURN), At(MIX_INSERT_BYPASS)},
                          mLoadDefaults};
    cParametricEQDriver mParametricEQ{
        Name(nParametricEQ::BLOCKS),
        mStorage,
        mProcessor,
        At(MIX_PARAMETRIC_EQ),
        {.mLoadDefaults = mLoadDefaults, .mXOverWays = UBYTE(mUse.mWays), .mXOverWay = UBYTE(std::max(mUse.mWay, 0))}};
    /// Works in the place of the graphic one.
    cParametricEQDriver mSecondParametricEQ{Name(nParametricEQ::SECOND_BLOCKS),
                                            mStorage,
                                            mProcessor,
                                            At(MIX_GRAPHIC_EQ),
                                            {.mLoadDefaults = mLoadDefaults, .mEnabled = false}};
    cGraphicEQDriver mGraphicEQ{Name(nGraphicEQ::BLOCKS),
                                mStorage,
                                mProcessor,
                                {At(MIX_GRAPHIC_EQ), At(MIX_GRAPHIC_EQ_DRY), At(MIX_GRAPHIC_EQ_WET)},
                                mSecondParametricEQ.Object(),
                                mLoadDefaults};
    cCompressorDriver mCompressor{
        Name(nCompressor::BLOCKS),     mStorage,     mProcessor, *mProcessor.GetCompressorParamAddressList(mMix),
        At(MIX_COMPRESSOR_SIDE_CHAIN), mLoadDefaults};
    cSideChainSelectDriver mCompressorSource{Name(nSideChain::SOURCE_OF_COMPRESSOR),
                                             mParts.mChannelMapper,
                                             {ZONE_CHANNEL, mMix, true, cFPGAMixProc::COMPRESSOR_SIDE_CHAIN_STEREO_FLAG,
                                              cFPGAMixProc::COMPRESSOR_SIDE_CHAIN_SELF_KEYED_FLAG},
                                             mStereoAtFirst,
                                             mStorage,
                                             mProcessor,
                                             mLoadDefaults};
    cDelayDriver mDelay{Name(nDelay::BLOCKS), mParts.mDelayUnit, UWORD(cFPGADelayUnitBase::FIRST_MIX_CHANNEL + mMix),
                        mStorage, mLoadDefaults};
    cLimiterDriver mLimiter{
        Name(nLimiter::BLOCKS),
        mStorage,
        mProcessor,
        {At(MIX_LIMITER_THRESHOLD), At(MIX_LIMITER_BYPASS), At(MIX_LIMITER_ATTACK), At(MIX_LIMITER_RELEASE)},
        mLoadDefaults};

    const sRecalledBlock mBlocks[std::size(BLOCKS_OF_MIXES)] = {
        {mInsert.Object(), tFilter::eInserts},
        {mParametricEQ.Object(), tFilter::ePEQ},
        {mSecondParametricEQ.Object(), tFilter::eGEQ},
        {mGraphicEQ.Object(), tFilter::eGEQ},
        {mCompressor.Object(), tFilter::eCompressor},
        {mCompressorSource.Object(), tFilter::eCompressor},
        {mDelay.Object(), tFilter::eDelay},
        {mLimiter.Object(), tFilter::eLimiter},
    };
};
