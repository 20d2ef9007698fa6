/*
 * Carries settings to the echo canceller's FPGAs and meter readings back. Commands of the channels
 * wait in one queue for each FPGA, and TickEvent serves the FPGAs in turn, sending a few commands
 * and receiving meters in the same exchange. A link to the patch bay tells which channels have the
 * same far end; these are ganged, so that they share the far end trim and the AGC switch.
 */
#include "AECController.h"

#include "AECNetObject.h"

#include "model/mixer/ChannelMapperBase.h"
#include "model/protocol/Mixer.h"
#include "model/protocol/PatchBay.h"
#include "zunet/objects/SystemBuilder.h"

#include <numeric>

using namespace AECHostCommunication;

/// Learns from the patch bay which input is the far end of each channel.
class cAECGangingNetObject : public cNetObject {
public:
    explicit cAECGangingNetObject(cAECController &Controller) : cNetObject("AEC Ganging", 1), mController(Controller)
    {
        // The system builder must exist before this object is made.
        gSystemBuilder->AddLinkCommandToList(
            {.mSourceParam = cChannelMapperBase::MethodOf(cChannelMapperBase::eExpansionModuleInput),
             .mDestParam = PARAMETER_BASE,
             .mSourcePath = nPatchBay::OBJECT.mName,
             .mDestinationPath = GetName(),
             .mSync = true});
    }

    ~cAECGangingNetObject() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod != PARAMETER_BASE) {
            cNetObject::EntrypointMessage(Message);
            return;
        }
        // The message holds all places of all channels, though only the far end of each is used.
        // It is read to its end before anything changes, so a short one leaves the ganging as it
        // was.
        std::array<sAudioSource, nEchoCanceller::CHANNELS * nEchoCanceller::PLACES_PER_CHANNEL> Points;
        cFieldReader Reader(Message.mData.get(), Message.mLength);
        for (sAudioSource &Point : Points)
            sAudioSource::Fields(Point, Reader);
        if (!Reader.Complete()) {
            TraceTooShort(*this, Message);
            return;
        }
        // Channels whose far end is not an insert send of an input keep their number from here,
        // and so stay out of any gang.
        cAECController::tFarEnds Inputs = cAECController::NoFarEnds();
        for (UBYTE Channel = 0; Channel < nEchoCanceller::CHANNELS; ++Channel) {
            const sAudioSource &FarEnd = Points[std::size_t(nEchoCanceller::FarEndPoint(Channel))];
            if (FarEnd.mSourceType == eAudioSourceType::eInputInsertBSend)
                Inputs[Channel] = UBYTE(FarEnd.mSourceNumber);
        }
        mController.SetFarEndSources(Inputs);
    }

private:
    cAECController &mController;
};

cAECController::cAECController(cSPIMasterBase &SPIMaster, cNonVolatileStorageManager &Storage, const sRecall &Recall)
    : mModule{SPIMaster, CHIP_SELECT_EXPANSION_MODULE, 2000},
      mGangingObject(std::make_unique<cAECGangingNetObject>(*this))
{
    for (UBYTE Channel = 0; Channel < nEchoCanceller::CHANNELS; ++Channel) {
        mChannels.push_back(std::make_unique<cAECNetObject>(*this, Channel, Storage));
        mChannels.back()->SetRecallFlag(Recall.mFilter.mExpanderControl[Channel]);
    }
}

cAECController::~cAECController() = default;

// Ganged copies are queued with Gang off; otherwise the channels would pass the command back and
// forth without end.
void cAECController::AddCommandToQueue(UBYTE Channel, eHostCommand Command, ULONG Value, bool Gang)
{
    if (Gang && (Command == FAR_END_TRIM || Command == AGC_ON)) {
        for (UBYTE Other = 0; Other < nEchoCanceller::CHANNELS; ++Other) {
            if (Other != Channel && mFarEndSource[Other] == mFarEndSource[Channel])
                AddCommandToQueue(Other, Command, Value, false);
        }
    }
    const sHostCommand Entry{Command, UBYTE(Channel % CHANNELS_PER_FPGA), Value};
    auto &Queue = mCommandQueue[Channel / CHANNELS_PER_FPGA];
    // A newer value replaces one that still waits for the same command and channel, in its old
    // place. So the queue can't grow with repeated changes, and only the latest value is sent.
    for (sHostCommand &Waiting : Queue) {
        if (Waiting.mCommand == Command && Waiting.mChannel == Entry.mChannel) {
            Waiting = Entry;
            return;
        }
    }
    Queue.push_back(Entry);
}

void cAECController::PushBatteryBackedSettings()
{
    for (const auto &Channel : mChannels)
        Channel->AddAllParametersToControllerQueue();
}

// Channel 0 gets MOST_INPUTS, channel 1 one more, and so on. As all differ, no two channels
// without a far end count as ganged.
cAECController::tFarEnds cAECController::NoFarEnds()
{
    tFarEnds Inputs;
    std::iota(Inputs.begin(), Inputs.end(), UBYTE(nMixer::MOST_INPUTS));
    return Inputs;
}

// A channel that joins a far end takes over the settings of one that already has it; channels
// whose far end stays the same are not touched.
void cAECController::SetFarEndSources(const tFarEnds &Inputs)
{
    const tFarEnds Before = std::exchange(mFarEndSource, Inputs);
    // Prefers a channel that had this far end before and keeps it. From {3, 5} to {5, 5} channel 0
    // takes the settings of channel 1, not its own. From {3, 4} to {5, 5} there is none, so the
    // first with the new far end, channel 0, serves both. The search always finds one, because
    // FarEnd comes from Inputs.
    const auto FirstWith = [&](UBYTE FarEnd) {
        std::size_t Channel = 0;
        while (Channel < Inputs.size() && (Inputs[Channel] != FarEnd || Before[Channel] != FarEnd))
            ++Channel;
        return Channel < Inputs.size() ? Channel : std::size_t(std::ranges::find(Inputs, FarEnd) - Inputs.begin());
    };
    for (std::size_t Channel = 0; Channel < Inputs.size(); ++Channel) {
        if (Inputs[Channel] != Before[Channel])
            mChannels[Channel]->TakeFarEndSettings(*mChannels[FirstWith(Inputs[Channel])]);
    }
}

void cAECController::TickEvent()
{
    constexpr int COMMANDS_PER_FRAME = 2;
    constexpr int METERS = CHANNELS_PER_FPGA * nEchoCanceller::PLACES_PER_CHANNEL;
    constexpr UBYTE HOST_PORT = 1;
    constexpr std::size_t HEADER = 2;

    // The meters that come back set the length; places without a command stay zero.
    sSPIDevice::tBytes Frame(HEADER + METERS * sizeof(UWORD));
    cFieldWriter Out(Frame.data(), Frame.size());
    Out.Field(mCurrentFPGA);
    Out.Field(HOST_PORT);
    auto &Queue = mCommandQueue[mCurrentFPGA];
    // What doesn't fit waits until this FPGA has its turn again.
    for (int Sent = 0; Sent < COMMANDS_PER_FRAME && !Queue.empty(); ++Sent, Queue.pop_front()) {
        Out.FieldAs<UBYTE>(Queue.front().mCommand);
        Out.Field(Queue.front().mChannel);
        Out.Field(Queue.front().mValue);
    }

    Frame = mModule.Exchange(std::move(Frame));
    cFieldReader In(Frame.data() + HEADER, Frame.size() - HEADER);
    // Fills only the part of mMeterData that belongs to this FPGA; the others keep their last
    // readings.
    for (ULONG &Meter : std::span(mMeterData).subspan(mCurrentFPGA * METERS, METERS)) {
        In.FieldAs<UWORD>(Meter);
        // A reading has 16 bits and is kept 8 bits higher: 0x1234 becomes 0x123400.
        Meter <<= 8;
    }
    mCurrentFPGA = UBYTE((mCurrentFPGA + 1) % FPGAS);
}
