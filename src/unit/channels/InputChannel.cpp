#include "InputChannel.h"

#include "base/FormatText.h"

namespace {

constexpr const char *DELAY = "Delay, Input Channel %02d";
constexpr const char *ATTENUATOR = "Digital Attenuator Input Channel %02d";
constexpr const char *GATE = "Gate Input Channel %02d";
constexpr const char *GATE_FILTER = "SCF Gate, Input Channel %02d";
constexpr const char *GATE_SOURCE = "Gate side chain, Input Channel %02d";
constexpr const char *PARAMETRIC_EQ = "Parametric EQ, Input Channel %02d";
constexpr const char *COMPRESSOR = "Compressor Input Channel %02d";
constexpr const char *COMPRESSOR_SOURCE = "Compressor side chain, Input Channel %02d";

/// People count from 1.
std::string NameOf(const char *Format, int Channel)
{
    return FormatText(Format, Channel + 1);
}

/// What pages see of one block, for a channel or for a stereo pair.
template <class tIntermediate, class... tArguments>
std::unique_ptr<cNetObject> Intermediate(const char *Page, const char *Block, int Channel, bool Stereo,
                                         const tArguments &...Arguments)
{
    return std::make_unique<tIntermediate>(NameOf(Page, Channel) + " - Intermediate", NameOf(Block, Channel),
                                           Stereo ? NameOf(Block, Channel + 1) : std::string(), Arguments...);
}

} // namespace

cInputChannel::cInputChannel(UBYTE Channel, bool Stereo, const sInputChannelParts &Parts)
    : mDelay(NameOf(DELAY, Channel), Parts.mDelayUnit, Channel, Parts.mStorage),
      mAttenuator(NameOf(ATTENUATOR, Channel), Parts.mStorage, Parts.mProcessor,
                  cFPGAInputProc::GetAddress(Channel, INPUT_TRIM)),
      mGate(nGate::OF_INPUT.Name(Channel), Parts.mStorage, Parts.mProcessor,
            cFPGAInputProc::GetAddress(Channel, INPUT_GATE)),
      mGateFilter(NameOf(GATE_FILTER, Channel), Parts.mStorage, Parts.mProcessor,
                  cFPGAInputProc::GetAddress(Channel, INPUT_GATE_SIDE_CHAIN)),
      mGateSource(NameOf(GATE_SOURCE, Channel), Parts.mChannelMapper, {INPUT_CHANNEL, Channel, false, 0, 1}, Stereo,
                  Parts.mStorage, Parts.mProcessor),
      mParametricEQ(NameOf(PARAMETRIC_EQ, Channel), Parts.mStorage, Parts.mProcessor,
                    cFPGAInputProc::GetAddress(Channel, INPUT_PARAMETRIC_EQ)),
      mCompressor(NameOf(COMPRESSOR, Channel), Parts.mStorage, Parts.mProcessor,
                  *Parts.mProcessor.GetCompressorParamAddressList(Channel),
                  cFPGAInputProc::GetAddress(Channel, INPUT_COMPRESSOR_SIDE_CHAIN)),
      mCompressorSource(NameOf(COMPRESSOR_SOURCE, Channel), Parts.mChannelMapper, {INPUT_CHANNEL, Channel, true, 2, 3},
                        Stereo, Parts.mStorage, Parts.mProcessor)
{
}

void cInputChannel::SetStereo(bool Stereo)
{
    mGateSource.Object().SetStereo(Stereo);
    mCompressorSource.Object().SetStereo(Stereo);
}

void cInputChannel::RefreshSideChainSources()
{
    mGateSource.Object().RefreshSource();
    mCompressorSource.Object().RefreshSource();
}

void cInputChannel::SetRecallFilter(const sInputSceneSafeRecallFilter &SafeFlags)
{
    mDelay.SetRecallFilter(SafeFlags[SafeFlags.eDelay]);
    mAttenuator.SetRecallSafe(SafeFlags[SafeFlags.eTrim]);
    mGate.SetRecallFilter(SafeFlags[SafeFlags.eGate]);
    mGateFilter.SetRecallFilter(SafeFlags[SafeFlags.eGate]);
    mGateSource.SetRecallFilter(SafeFlags[SafeFlags.eGate]);
    mParametricEQ.SetRecallFilter(SafeFlags[SafeFlags.ePEQ]);
    mCompressor.SetRecallFilter(SafeFlags[SafeFlags.eCompressor]);
    mCompressorSource.SetRecallFilter(SafeFlags[SafeFlags.eCompressor]);
}

std::vector<std::unique_ptr<cNetObject>> cInputChannel::CreateIntermediates(UBYTE Channel, bool Stereo)
{
    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    const auto Add = [&](std::unique_ptr<cNetObject> Object) { Intermediates.push_back(std::move(Object)); };
    Add(Intermediate<cLinkedIntermediate>(DELAY, DELAY, Channel, Stereo, cDelay::TABLE, true));
    Add(Intermediate<cLinkedIntermediate>(GATE, GATE, Channel, Stereo, cGate::TABLE, false));
    Add(Intermediate<cSideChainPEQIntermediate>(GATE_FILTER, GATE_FILTER, Channel, Stereo));
    Add(Intermediate<cLinkedIntermediate>("SC Select Gate, Input Channel %02d", GATE_SOURCE, Channel, Stereo,
                                          cSideChainSelect::TABLE, false));
    Add(Intermediate<cParametricEqIntermediate>(PARAMETRIC_EQ, PARAMETRIC_EQ, Channel, Stereo));
    Add(Intermediate<cCompressorIntermediate>(COMPRESSOR, COMPRESSOR, Channel, Stereo));
    Add(Intermediate<cLinkedIntermediate>("SC Select Compressor, Input Channel %02d", COMPRESSOR_SOURCE, Channel,
                                          Stereo, cSideChainSelect::TABLE, false));
    return Intermediates;
}
