/*
 * Holds the processing blocks of one input as members, built on shared storage, the DSP and the
 * channel's number. BLOCKS_OF_INPUTS describes the same blocks for scenes and pages without
 * needing a channel, while mBlocks pairs the live objects with their entries in the recall filter.
 * The initialisers of the blocks use members declared above them, so the number, the first pairing
 * and the parts must stay in front. Once the channel is built, changes of pairing come in through
 * SetStereo.
 */
#pragma once

#include "ChannelBlocks.h"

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
    const sRecall &mRecall;
};

// Rows without a maker leave mMakeIntermediate null, so the names of the attenuator and the direct
// output must have no intermediate prefix, as MakeIntermediates calls the maker of any row that
// has one. Scenes follow this order, which differs from that of mBlocks: here the source of the
// gate comes before its filter.
inline constexpr sChannelBlock BLOCKS_OF_INPUTS[] = {
    {{nDelay::OF_INPUT}, Make<cLinkedIntermediate, cDelay::TABLE>},
    {{nStereoImage::OF_INPUT}, MakeInPairs<cStereoImageIntermediate>},
    {{nAttenuator::OF_INPUT}},
    {{nDirectOutput::OF_INPUT}},
    {{nGate::OF_INPUT}, Make<cLinkedIntermediate, cGate::TABLE>},
    {{nSideChain::SOURCE_OF_GATE}, Make<cLinkedIntermediate, cSideChainSelect::TABLE>},
    {{nSideChain::FILTER_OF_GATE}, Make<cSideChainPEQIntermediate>},
    {{nInsert::OF_INPUT[0]}, Make<cInsertIntermediate>},
    {{nInsert::OF_INPUT[1]}, Make<cInsertIntermediate>},
    {{nParametricEQ::OF_INPUT}, Make<cParametricEqIntermediate>},
    {{nCompressor::OF_INPUT}, Make<cCompressorIntermediate>},
    {{nSideChain::SOURCE_OF_COMPRESSOR.mOfInput}, Make<cLinkedIntermediate, cSideChainSelect::TABLE>},
};

/// One input.
class cInputChannel {
public:
    // Number also picks the row of the recall filter, so it must be a valid index into mInputs.
    cInputChannel(UBYTE Number, bool Stereo, const sInputChannelParts &Parts);

    cDigitalAttenuator &GetAttenuator() { return mAttenuator; }

    void SetStereo(bool Stereo);
    /// Insert 0 is A, 1 is B.
    void AssignInsert(int Insert, bool Assigned) { (Insert == 0 ? mInsertA : mInsertB).AssignInsert(Assigned); }
    /// Channels that others listened to may have gone.
    void RefreshSideChainSources();

private:
    using tFilter = sInputSceneSafeRecallFilter;

    /// The place of a block in the DSP.
    UWORD At(eInputProcOffset Offset) const { return cFPGAInputProc::GetAddress(mNumber, Offset); }

    const UBYTE mNumber;
    // Only the pairing to build with. SetStereo hands later changes to the blocks and leaves this
    // as it is.
    const bool mStereoAtFirst;
    // A copy of the references: the caller's struct may go once the channel is built, but what it
    // refers to must outlive the channel.
    const sInputChannelParts mParts;
    cNonVolatileStorageManager &mStorage = mParts.mStorage;
    cFPGAInputProc &mProcessor = mParts.mProcessor;

    // In the order of their stored values.
    cDelayDriver mDelay{nDelay::OF_INPUT.Name(mNumber), mParts.mDelayUnit, mNumber, mStorage};
    cStereoImageDriver mStereoImage{mNumber, mStereoAtFirst, mStorage, mProcessor};
    cDigitalAttenuator mAttenuator{nAttenuator::OF_INPUT.Name(mNumber), mStorage, mProcessor, At(INPUT_TRIM)};
    cDirectOutput mDirectOutput{mNumber, mStereoAtFirst, mStorage, mProcessor};
    cGateDriver mGate{nGate::OF_INPUT.Name(mNumber), mStorage, mProcessor, At(INPUT_GATE)};
    cSideChainPEQDriver mGateFilter{nSideChain::FILTER_OF_GATE.Name(mNumber), mStorage, mProcessor,
                                    At(INPUT_GATE_SIDE_CHAIN)};
    // The last two numbers stand where cMixChannel passes its stereo flag and its self-keyed flag.
    // The gate takes 0 and 1, the compressor's source below 2 and 3, so the two sources of an
    // input do not share them.
    cSideChainSelectDriver mGateSource{nSideChain::SOURCE_OF_GATE.Name(mNumber),
                                       mParts.mChannelMapper,
                                       {INPUT_CHANNEL, mNumber, false, 0, 1},
                                       mStereoAtFirst,
                                       mStorage,
                                       mProcessor};
    cInsertDriver mInsertA{nInsert::OF_INPUT[0].Name(mNumber),
                           mStorage,
                           mProcessor,
                           {At(INPUT_INSERT_A_SEND), At(INPUT_INSERT_A_RETURN), At(INPUT_INSERT_A_BYPASS)}};
    cInsertDriver mInsertB{nInsert::OF_INPUT[1].Name(mNumber),
                           mStorage,
                           mProcessor,
                           {At(INPUT_INSERT_B_SEND), At(INPUT_INSERT_B_RETURN), At(INPUT_INSERT_B_BYPASS)}};
    cParametricEQDriver mParametricEQ{nParametricEQ::OF_INPUT.Name(mNumber), mStorage, mProcessor,
                                      At(INPUT_PARAMETRIC_EQ)};
    // The address list is dereferenced while the channel is being built, so the processor must
    // have one for this number.
    cCompressorDriver mCompressor{nCompressor::OF_INPUT.Name(mNumber), mStorage, mProcessor,
                                  *mProcessor.GetCompressorParamAddressList(mNumber), At(INPUT_COMPRESSOR_SIDE_CHAIN)};
    cSideChainSelectDriver mCompressorSource{nSideChain::SOURCE_OF_COMPRESSOR.mOfInput.Name(mNumber),
                                             mParts.mChannelMapper,
                                             {INPUT_CHANNEL, mNumber, true, 2, 3},
                                             mStereoAtFirst,
                                             mStorage,
                                             mProcessor};

    // The gate, its filter and its source share one entry, so they are recalled or kept together;
    // so are the two inserts, and the compressor with its source. The size comes from the table: a
    // row added there without an object here does not compile, because the reference in
    // sRecalledBlock would be left unbound.
    const sRecalledBlock mBlocks[std::size(BLOCKS_OF_INPUTS)] = {
        {mDelay.Object(), tFilter::eDelay},
        {mStereoImage.Object(), tFilter::eStereoImage},
        {mAttenuator, tFilter::eTrim},
        {mDirectOutput, tFilter::eDirectOutput},
        {mGate.Object(), tFilter::eGate},
        {mGateFilter.Object(), tFilter::eGate},
        {mGateSource.Object(), tFilter::eGate},
        {mInsertA.Object(), tFilter::eInserts},
        {mInsertB.Object(), tFilter::eInserts},
        {mParametricEQ.Object(), tFilter::ePEQ},
        {mCompressor.Object(), tFilter::eCompressor},
        {mCompressorSource.Object(), tFilter::eCompressor},
    };
};
