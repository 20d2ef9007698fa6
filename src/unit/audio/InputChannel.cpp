/*
 * Builds the processing blocks of one input channel and the intermediates through which pages see
 * them. The constructor hands each block the same storage; the delay works on the delay unit, the
 * other blocks on the processor, each at an address made from the channel and the kind of block.
 * The format strings name the blocks and also tell an intermediate which blocks it stands for, so
 * both sides must go on sharing them.
 */
#include "InputChannel.h"

#include "FormatText.h"

namespace {

constexpr const char *DELAY = "Delay, Input Channel %02d";
constexpr const char *ATTENUATOR = "Digital Attenuator Input Channel %02d";
constexpr const char *GATE = "Gate Input Channel %02d";
constexpr const char *GATE_FILTER = "SCF Gate, Input Channel %02d";
constexpr const char *PARAMETRIC_EQ = "Parametric EQ, Input Channel %02d";

/// People count from 1.
std::string NameOf(const char *Format, int Channel)
{
    // Channel 0 with GATE gives "Gate Input Channel 01".
    return FormatText(Format, Channel + 1);
}

/// What pages see of one block, for a channel or for a stereo pair.
template <class tIntermediate, class... tArguments>
std::unique_ptr<cNetObject> Intermediate(const char *Block, int Channel, bool Stereo, const tArguments &...Arguments)
{
    const std::string Left = NameOf(Block, Channel);
    const std::string Right = Stereo ? NameOf(Block, Channel + 1) : std::string();
    return std::make_unique<tIntermediate>(Left + " - Intermediate", Left, Right, Arguments...);
}

} // namespace

cInputChannel::cInputChannel(UBYTE Channel, const sInputChannelParts &Parts)
    : mDelay(NameOf(DELAY, Channel), Parts.mDelayUnit, Channel, Parts.mStorage),
      mAttenuator(NameOf(ATTENUATOR, Channel), Parts.mStorage, Parts.mProcessor,
                  cFPGAInputProc::GetAddress(Channel, INPUT_TRIM)),
      mGate(NameOf(GATE, Channel), Parts.mStorage, Parts.mProcessor, cFPGAInputProc::GetAddress(Channel, INPUT_GATE)),
      mGateFilter(NameOf(GATE_FILTER, Channel), Parts.mStorage, Parts.mProcessor,
                  cFPGAInputProc::GetAddress(Channel, INPUT_GATE_SIDE_CHAIN)),
      mParametricEQ(NameOf(PARAMETRIC_EQ, Channel), Parts.mStorage, Parts.mProcessor,
                    cFPGAInputProc::GetAddress(Channel, INPUT_PARAMETRIC_EQ))
{
}

void cInputChannel::SetRecallFilter(const sInputSceneSafeRecallFilter &SafeFlags)
{
    mDelay.SetRecallFilter(SafeFlags[SafeFlags.eDelay]);
    mAttenuator.SetRecallSafe(SafeFlags[SafeFlags.eTrim]);
    mGate.SetRecallFilter(SafeFlags[SafeFlags.eGate]);
    // The side chain filter has no flag of its own: it follows that of its gate.
    mGateFilter.SetRecallFilter(SafeFlags[SafeFlags.eGate]);
    mParametricEQ.SetRecallFilter(SafeFlags[SafeFlags.ePEQ]);
}

// For a stereo pair Channel is the left one, and the right one is Channel + 1: with 4 the names
// end in 05 and 06. The attenuator gets no intermediate here.
std::vector<std::unique_ptr<cNetObject>> cInputChannel::CreateIntermediates(UBYTE Channel, bool Stereo)
{
    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    Intermediates.push_back(Intermediate<cLinkedIntermediate>(DELAY, Channel, Stereo, cDelay::TABLE, true));
    Intermediates.push_back(Intermediate<cLinkedIntermediate>(GATE, Channel, Stereo, cGate::TABLE, false));
    Intermediates.push_back(Intermediate<cSideChainPEQIntermediate>(GATE_FILTER, Channel, Stereo));
    Intermediates.push_back(Intermediate<cParametricEqIntermediate>(PARAMETRIC_EQ, Channel, Stereo));
    return Intermediates;
}
