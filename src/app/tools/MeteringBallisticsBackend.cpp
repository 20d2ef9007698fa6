/*
 * Edits how fast meters rise and fall, and keeps the channel whose meter serves as the example.
 * The constructor links the unit's metering parameters to the application's repeater, on which the
 * hub works. On top of the attack and decay steps, cMeterTimeDriver offers times: it converts a
 * step when read, and turns a time back into a step when set. Each change of the example goes
 * through ShowExample, whether from the picker or from a change of the channels.
 */
#include "MeteringBallisticsBackend.h"

#include "app/channels/ChannelBackends.h"
#include "app/context/PickerKit.h"
#include "zunet/objects/SystemBuilder.h"

#include <cmath>

namespace {

constexpr int NO_STEP = GainWordOf(0);
/// For 40 dB in the smallest steps, one every 20 ms.
constexpr double LONGEST_MICROSECONDS = GainOf(40) * 20000.0;
/// Time words count decades from 1 µs.
constexpr double DECADE = 65536 / 11.0;

int TimeOf(int Step)
{
    // At NO_STEP the size counts as 1, which avoids a division by zero and gives the longest time.
    // A step 10 times as large takes a tenth of the time, which is about 5958 less as a time word.
    return int(std::ceil(1 + DECADE * std::log10(LONGEST_MICROSECONDS / std::max(1, std::abs(Step - NO_STEP)))));
}

} // namespace

cMeterTimeDriver::cMeterTimeDriver(cParamHubCCDriver &Step, QObject *Parent)
    : cAdaptingCCDriver(std::min(TimeOf(Step.min()), TimeOf(Step.max())),
                        std::max(TimeOf(Step.min()), TimeOf(Step.max())), false, Parent),
      mStep(Step)
{
    connect(&Step, &cParamHubDriver::valueChanged, this, &cAdaptingCCDriver::networkValueChanged);
}

int cMeterTimeDriver::StepOf(int Time) const
{
    // Undoes TimeOf. The size is capped at NO_STEP, so that a falling step can't go below 0.
    const double Size = std::min(LONGEST_MICROSECONDS / std::pow(10, (Time - 1) / DECADE), double(NO_STEP));
    return NO_STEP + int(std::lround(mStep.min() > NO_STEP ? Size : -Size));
}

int cMeterTimeDriver::networkValue() const
{
    // Several times round to one step. The time that was set is kept while it still gives the
    // present step, so the control doesn't jump; 0 means that none has been set.
    return mTime != 0 && StepOf(mTime) == mStep.networkValue() ? mTime : TimeOf(mStep.networkValue());
}

void cMeterTimeDriver::setNetworkValue(int Time)
{
    // Comes before the step is sent, because its change makes readers ask networkValue again.
    mTime = Time;
    mStep.setNetworkValue(StepOf(Time));
}

cMeteringBallisticsBackend::cMeteringBallisticsBackend(cPageContext &Context, sChannelBackends &Channels)
    : cHubBackend("SM MeterBallistics Hub", Context.mMeteringRepeater.GetName(), nMetering::OBJECT.mParameters),
      mContext(Context), mChannels(Channels)
{
    using namespace nMetering;
    for (const UWORD Id : {ATTACK.mId, DECAY.mId, PEAK_HOLD.mId, PEAK_RESET.mId}) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Id,
                                              .mDestParam = Id,
                                              .mSourcePath = Context.Path(OBJECT.mName),
                                              .mDestinationPath = Context.mMeteringRepeater.GetName(),
                                              .mSync = Id != PEAK_RESET.mId},
                                             true);
    }
    // Showing the same example again replaces it if its channel has gone or has become a right
    // half.
    for (const auto Signal : {&cChannelDirectory::InputsChanged, &cChannelDirectory::ZonesChanged})
        connect(&Context.mChannels, Signal, this, [this] { ShowExample(mExample); });
    Context.mShown.meteringBallisticsBackend = this;
}

void cMeteringBallisticsBackend::Command(UWORD Method)
{
    mContext.mCommands.Send(mContext.mMeteringRepeater.GetName(), Method);
}

QObject *cMeteringBallisticsBackend::exampleChannelBackend() const
{
    return mExample.mKind == sPlace::INPUT ? mChannels.mInputs.get(mExample.mChannel)
                                           : mChannels.mZones.get(mExample.mChannel);
}

QObject *cMeteringBallisticsBackend::createMeterSourceSelection()
{
    auto *Picker = NewPicker({.mTitle = tr("Select meter source"), .mResultObject = this});
    const auto AddPage = [&](const QString &Title, cKnownChannels &Channels, sPlace::eKind Kind) {
        AddChannelPage(*Picker, Channels, {.mTitle = Title, .mBorders = false},
                       [&](const cKnownChannel &Channel, sGridSelectionItem &Item) {
                           // Numbers alone don't tell input 3 from zone 3, so gridItemChosen needs
                           // the kind as well.
                           Item.mParam2 = Kind;
                           Item.mHighlighted = mExample == sPlace{Kind, Channel.Number()};
                       });
    };
    AddPage(tr("Inputs"), mContext.mChannels.mInputs, sPlace::INPUT);
    AddPage(tr("Zones"), mContext.mChannels.mZones, sPlace::ZONE);
    return Picker;
}

void cMeteringBallisticsBackend::gridItemChosen(int, int Channel, int Kind)
{
    ShowExample(Kind == sPlace::INPUT ? sPlace::Input(Channel) : sPlace::Zone(Channel));
}

void cMeteringBallisticsBackend::ShowExample(sPlace Place)
{
    const cKnownChannel &Channel = mContext.mChannels.Of(Place);
    if (!Channel.Exists())
        Place = sPlace::Input(0);
    else if (Channel.IsRight())
        --Place.mChannel;
    if (std::exchange(mExample, Place) != Place)
        emit exampleChannelBackendChanged();
}
