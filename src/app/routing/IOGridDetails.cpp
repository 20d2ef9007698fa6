/*
 * Describes the socket behind a matrix header and gives the controls for it. preparePopup stores a
 * source or a patch point, Retarget turns these into paths for the three hubs, and
 * popupDetailsChanged has the bound properties read again. The driver getters ask the channel
 * status on each call and give null where the control is lacking. popupClosed resets both and
 * takes the same way through Retarget.
 */
#include "IOGridDetails.h"

#include "app/context/PatchLabels.h"
#include "model/protocol/DigitalSockets.h"
#include "model/protocol/MicPre.h"

cIOGridDetails::cIOGridDetails(cPageContext &Context)
    : mContext(Context), mStatus(Context.mChannelStatus),
      mMicPre("SM IO PopupMicPre Hub", {}, nMicPre::OF_UNIT.mParameters),
      mDigitalInput("SM IO PopupSRCBypass Hub", {}, nDigitalInput::OF_TETHER.mParameters),
      mDigitalOutput("SM IO PopupDigOut Hub", {}, nDigitalOutput::OF_TETHER.mParameters)
{
    // The hub paths come from mStatus, so they have to be worked out again while a pop-up is open,
    // too.
    connect(&mStatus, &cChannelStatusBackend::audioSourceInputTypesChanged, this, &cIOGridDetails::Retarget);
    // Assignments are only text in popupInfo, so the signal is passed on and the hubs stay as they
    // are.
    connect(&Context.mChannelMapper, &cChannelMapperManager::combinedChanged, this,
            &cIOGridDetails::popupDetailsChanged);
}

bool cIOGridDetails::preparePopup(int AudioSourceType, int AudioSourceChannel, int PatchType, int PatchChannel)
{
    // Both are stored, whichever the header stands for. If both are set, the source goes first in
    // the title, the text and the channel.
    mSource = {eAudioSourceType(AudioSourceType), UWORD(AudioSourceChannel)};
    mPoint = {cChannelMapperBase::ePatchType(PatchType), PatchChannel};
    Retarget();
    return IsSource() || IsPoint();
}

void cIOGridDetails::popupClosed()
{
    mSource = {};
    mPoint = NO_POINT;
    Retarget();
}

void cIOGridDetails::Retarget()
{
    const auto PathOf = [this](const std::string &Name) { return Name.empty() ? Name : mContext.Path(Name); };
    mMicPre.Retarget(PathOf(mStatus.MicPreOf(mSource)));
    mDigitalInput.Retarget(PathOf(mStatus.ConverterOf(mSource)));
    mDigitalOutput.Retarget(PathOf(mStatus.ConverterOf(mPoint.mType, mPoint.mIndex)));
    // Comes last, so that whoever reads the drivers in response finds the hubs already at their
    // new paths.
    emit popupDetailsChanged();
}

QString cIOGridDetails::popupTitle() const
{
    if (IsSource())
        return LabelForAudioSource(mSource, mContext.mConfiguration.Get());
    return IsPoint() ? LabelForPatch(mPoint.mType, mPoint.mIndex) : QString();
}

QString cIOGridDetails::popupInfo() const
{
    constexpr int MOST_NAMED = 4;
    const cChannelMapperManager &Mapper = mContext.mChannelMapper;
    bool Present = false;
    QString Assignments;
    if (IsSource()) {
        Present = mStatus.AudioSourcePresent(mSource);
        Assignments = Mapper.assignmentsForSource(mSource, MOST_NAMED, "\n");
    } else if (IsPoint()) {
        Present = mStatus.OutputChannelPresent(mPoint.mType, mPoint.mIndex);
        Assignments = Mapper.assignmentForPatch(mPoint.mType, mPoint.mIndex);
    }
    // An absent socket with assignment X gives "Unavailable", an empty line, "Assigned to:" and X.
    // A present one without assignments gives just "Unassigned".
    return (Present ? "" : tr("Unavailable\n\n")) +
           (Assignments.isEmpty() ? tr("Unassigned") : tr("Assigned to:\n") + Assignments);
}

cParamHubCCDriver *cIOGridDetails::popupMicPreGainDriver()
{
    // Asks for the same name as Retarget did, so a driver is given only while the hub has the path
    // of a preamp.
    return mStatus.MicPreOf(mSource).empty() ? nullptr : mMicPre.Driver(nMicPre::GAIN);
}

cParamHubBoolDriver *cIOGridDetails::popupMicPrePadDriver()
{
    return mStatus.MicPreOf(mSource).empty() ? nullptr : mMicPre.Driver(nMicPre::PAD);
}

cParamHubBoolDriver *cIOGridDetails::popupMicPre48VDriver()
{
    return mStatus.MicPreOf(mSource).empty() ? nullptr : mMicPre.Driver(nMicPre::PHANTOM_POWER);
}

cParamHubBoolDriver *cIOGridDetails::popupSRCBypassDriver()
{
    return mStatus.ConverterOf(mSource).empty() ? nullptr : mDigitalInput.Driver(nDigitalInput::SRC_BYPASS);
}

cParamHubBoolDriver *cIOGridDetails::popupOutputPolarityDriver() const
{
    // This driver belongs to the polarity backend, not to a hub here. For NO_POINT the lookup
    // finds no such type and gives null.
    return mContext.mOutputPolarity.OutputPolarityDriver(int(mPoint.mType), mPoint.mIndex);
}

cParamHubUBYTEDriver *cIOGridDetails::popupOutputSampleRateDriver()
{
    const bool Converts = mStatus.OutputChannelSupportsSRC(mPoint.mType, mPoint.mIndex);
    return Converts ? mDigitalOutput.Driver(nDigitalOutput::SAMPLE_RATE) : nullptr;
}
