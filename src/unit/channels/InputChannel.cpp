#include "InputChannel.h"

namespace {

/// What pages see of one block, for a channel or for a stereo pair.
template <class tIntermediate, class... tArguments>
std::unique_ptr<cNetObject> Intermediate(const sBlock &Block, int Channel, bool Stereo, const tArguments &...Arguments)
{
    return std::make_unique<tIntermediate>(Block.Intermediate(Channel), Block.Name(Channel),
                                           Stereo ? Block.Name(Channel + 1) : std::string(), Arguments...);
}

cInsertDriver Insert(const sBlock &Block, UBYTE Channel, const sInputChannelParts &Parts, eInputProcOffset Send,
                     eInputProcOffset Return, eInputProcOffset Bypass)
{
    const auto At = [Channel](eInputProcOffset Offset) { return cFPGAInputProc::GetAddress(Channel, Offset); };
    return {Block.Name(Channel), Parts.mStorage, Parts.mProcessor, {At(Send), At(Return), At(Bypass)}};
}

} // namespace

cInputChannel::cInputChannel(UBYTE Channel, bool Stereo, const sInputChannelParts &Parts)
    : mDelay(nDelay::OF_INPUT.Name(Channel), Parts.mDelayUnit, Channel, Parts.mStorage),
      mStereoImage(Channel, Stereo, Parts.mStorage, Parts.mProcessor),
      mAttenuator(nAttenuator::OF_INPUT.Name(Channel), Parts.mStorage, Parts.mProcessor,
                  cFPGAInputProc::GetAddress(Channel, INPUT_TRIM)),
      mDirectOutput(Channel, Stereo, Parts.mStorage, Parts.mProcessor),
      mGate(nGate::OF_INPUT.Name(Channel), Parts.mStorage, Parts.mProcessor,
            cFPGAInputProc::GetAddress(Channel, INPUT_GATE)),
      mGateFilter(nSideChain::FILTER_OF_GATE.Name(Channel), Parts.mStorage, Parts.mProcessor,
                  cFPGAInputProc::GetAddress(Channel, INPUT_GATE_SIDE_CHAIN)),
      mGateSource(nSideChain::SOURCE_OF_GATE.Name(Channel), Parts.mChannelMapper, {INPUT_CHANNEL, Channel, false, 0, 1},
                  Stereo, Parts.mStorage, Parts.mProcessor),
      mInserts{Insert(nInsert::OF_INPUT[0], Channel, Parts, INPUT_INSERT_A_SEND, INPUT_INSERT_A_RETURN,
                      INPUT_INSERT_A_BYPASS),
               Insert(nInsert::OF_INPUT[1], Channel, Parts, INPUT_INSERT_B_SEND, INPUT_INSERT_B_RETURN,
                      INPUT_INSERT_B_BYPASS)},
      mParametricEQ(nParametricEQ::OF_INPUT.Name(Channel), Parts.mStorage, Parts.mProcessor,
                    cFPGAInputProc::GetAddress(Channel, INPUT_PARAMETRIC_EQ)),
      mCompressor(nCompressor::OF_INPUT.Name(Channel), Parts.mStorage, Parts.mProcessor,
                  *Parts.mProcessor.GetCompressorParamAddressList(Channel),
                  cFPGAInputProc::GetAddress(Channel, INPUT_COMPRESSOR_SIDE_CHAIN)),
      mCompressorSource(nSideChain::SOURCE_OF_COMPRESSOR.mOfInput.Name(Channel), Parts.mChannelMapper,
                        {INPUT_CHANNEL, Channel, true, 2, 3}, Stereo, Parts.mStorage, Parts.mProcessor)
{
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

void cInputChannel::SetRecallFilter(const sInputSceneSafeRecallFilter &Filter)
{
    mDelay.SetRecallFilter(Filter[Filter.eDelay]);
    mAttenuator.SetRecallFilter(Filter[Filter.eTrim]);
    mStereoImage.SetRecallFilter(Filter[Filter.eStereoImage]);
    mDirectOutput.SetRecallFilter(Filter[Filter.eDirectOutput]);
    for (cInsertDriver &Insert : mInserts)
        Insert.SetRecallFilter(Filter[Filter.eInserts]);
    mGate.SetRecallFilter(Filter[Filter.eGate]);
    mGateFilter.SetRecallFilter(Filter[Filter.eGate]);
    mGateSource.SetRecallFilter(Filter[Filter.eGate]);
    mParametricEQ.SetRecallFilter(Filter[Filter.ePEQ]);
    mCompressor.SetRecallFilter(Filter[Filter.eCompressor]);
    mCompressorSource.SetRecallFilter(Filter[Filter.eCompressor]);
}

std::vector<std::unique_ptr<cNetObject>> cInputChannel::CreateIntermediates(UBYTE Channel, bool Stereo)
{
    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    const auto Add = [&](std::unique_ptr<cNetObject> Object) { Intermediates.push_back(std::move(Object)); };
    Add(Intermediate<cLinkedIntermediate>(nDelay::OF_INPUT, Channel, Stereo, cDelay::TABLE));
    Add(Intermediate<cLinkedIntermediate>(nGate::OF_INPUT, Channel, Stereo, cGate::TABLE));
    Add(Intermediate<cSideChainPEQIntermediate>(nSideChain::FILTER_OF_GATE, Channel, Stereo));
    Add(Intermediate<cLinkedIntermediate>(nSideChain::SOURCE_OF_GATE, Channel, Stereo, cSideChainSelect::TABLE));
    Add(Intermediate<cParametricEqIntermediate>(nParametricEQ::OF_INPUT, Channel, Stereo));
    Add(Intermediate<cCompressorIntermediate>(nCompressor::OF_INPUT, Channel, Stereo));
    Add(Intermediate<cLinkedIntermediate>(nSideChain::SOURCE_OF_COMPRESSOR.mOfInput, Channel, Stereo,
                                          cSideChainSelect::TABLE));
    for (const sBlock &Block : nInsert::OF_INPUT)
        Add(Intermediate<cInsertIntermediate>(Block, Channel, Stereo));
    if (Stereo)
        Add(std::make_unique<cStereoImageIntermediate>(Channel));
    return Intermediates;
}
