#include "InputChannel.h"

#include "FormatText.h"

namespace {

constexpr const char *DELAY = "Delay, Input Channel %02d";
constexpr const char *ATTENUATOR = "Digital Attenuator Input Channel %02d";
constexpr const char *GATE = "Gate Input Channel %02d";

/// People count from 1.
std::string NameOf(const char *Format, int Channel)
{
    return FormatText(Format, Channel + 1);
}

} // namespace

cInputChannel::cInputChannel(UBYTE Channel, const sInputChannelParts &Parts)
    : mDelay(NameOf(DELAY, Channel), Parts.mDelayUnit, Channel, Parts.mStorage),
      mAttenuator(NameOf(ATTENUATOR, Channel), Parts.mStorage, Parts.mProcessor,
                  cFPGAInputProc::GetAddress(Channel, INPUT_TRIM)),
      mGate(NameOf(GATE, Channel), Parts.mStorage, Parts.mProcessor, cFPGAInputProc::GetAddress(Channel, INPUT_GATE))
{
}

void cInputChannel::SetRecallFilter(const sInputSceneSafeRecallFilter &SafeFlags)
{
    mDelay.SetRecallFilter(SafeFlags[SafeFlags.eDelay]);
    mAttenuator.SetRecallSafe(SafeFlags[SafeFlags.eTrim]);
    mGate.SetRecallFilter(SafeFlags[SafeFlags.eGate]);
}

std::vector<std::unique_ptr<cNetObject>> cInputChannel::CreateIntermediates(UBYTE Channel, bool Stereo)
{
    std::vector<std::unique_ptr<cNetObject>> Intermediates;
    const auto Mirror = [&](const char *Block, const sSettingsTable &Table, bool SyncRight) {
        const std::string Left = NameOf(Block, Channel);
        const std::string Right = Stereo ? NameOf(Block, Channel + 1) : std::string();
        Intermediates.push_back(
            std::make_unique<cLinkedIntermediate>(Left + " - Intermediate", Table, Left, Right, SyncRight));
    };
    Mirror(DELAY, cDelay::TABLE, true);
    Mirror(GATE, cGate::TABLE, false);
    return Intermediates;
}
