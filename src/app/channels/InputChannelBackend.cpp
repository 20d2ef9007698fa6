#include "InputChannelBackend.h"

#include "base/FormatText.h"
#include "ui/lists/GridSelection.h"

namespace {

enum eMicPreParameter : UWORD { M_MIC_PRE_GAIN = 0x1001, M_MIC_PRE_PHANTOM_POWER = 0x1003, M_MIC_PRE_PAD = 0x1004 };
constexpr UWORD MIC_PRE_PARAMETERS = 6;
constexpr UWORD LOWEST_MIC_PRE_GAIN = 0x8500;
constexpr UWORD HIGHEST_MIC_PRE_GAIN = 0xBC00;

/// Null for those that inputs can't have.
const char *LabelOf(eAudioSourceType Type)
{
    switch (Type) {
    case eAudioSourceType::eLocalInput:
        return "Local Input %1";
    case eAudioSourceType::eNoSource:
        return "Unassigned";
    case eAudioSourceType::ePlayback:
        return "Playback %1";
    case eAudioSourceType::eSignalGenerator:
        return "Sig Gen %1";
    case eAudioSourceType::eEchoCanceller:
        return "AEC %1";
    case eAudioSourceType::eIOPortInput:
        return "I/O Port Input %1";
    case eAudioSourceType::eTetherInput:
        return "Tether Input %1";
    default:
        return nullptr;
    }
}

/// "5", or "5/6" for a pair.
QString NumberText(int Number, bool Pair)
{
    return Pair ? QString("%1/%2").arg(Number + 1).arg(Number + 2) : QString::number(Number + 1);
}

QString SourceText(const sAudioSource &Source, bool Pair)
{
    const QString Label = LabelOf(Source.mSourceType);
    return Label.contains('%') ? Label.arg(NumberText(Source.mSourceNumber,
                                                      Pair && Source.mSourceType != eAudioSourceType::eSignalGenerator))
                               : Label;
}

} // namespace

cInputChannelBackend::cInputChannelBackend(cPageContext &Context, int Input)
    : mContext(Context), mInput(UWORD(Input)),
      mAttenuator(FormatText("SM Input Attenuator %02d", Input + 1),
                  Context.Path(FormatText("Digital Attenuator Input Channel %02d", Input + 1)), 2),
      mMicPre(FormatText("SM Input MicPreHub %02d", Input + 1), {}, MIC_PRE_PARAMETERS),
      mGain(*mMicPre.CCDriverForParam(M_MIC_PRE_GAIN, LOWEST_MIC_PRE_GAIN, HIGHEST_MIC_PRE_GAIN),
            [this] {
                return isStereoLHS() ? mPartner->mMicPre.CCDriverForParam(M_MIC_PRE_GAIN, LOWEST_MIC_PRE_GAIN,
                                                                          HIGHEST_MIC_PRE_GAIN)
                                     : nullptr;
            }),
      mPad(*mMicPre.BoolDriverForParam(M_MIC_PRE_PAD),
           [this] { return isStereoLHS() ? mPartner->mMicPre.BoolDriverForParam(M_MIC_PRE_PAD) : nullptr; }),
      mPhantomPower(
          *mMicPre.BoolDriverForParam(M_MIC_PRE_PHANTOM_POWER),
          [this] { return isStereoLHS() ? mPartner->mMicPre.BoolDriverForParam(M_MIC_PRE_PHANTOM_POWER) : nullptr; }),
      mParametricEQ(Context.mUnit, Context.mCommands, {cPEQBandDriverInterface::PEQ_LOCATION_INPUT, Input})
{
    connect(nameDriver, &cParamHubDriver::valueChanged, this, &cInputChannelBackend::nameChanged);
    connect(colourDriver, &cParamHubDriver::valueChanged, this, &cInputChannelBackend::colourChanged);
    connect(&mParametricEQ, &cPEQBandDriverInterface::Linked, this, &cInputChannelBackend::Linked);
    SourceChanged();
}

bool cInputChannelBackend::isStereoLHS() const
{
    return mPartner && mContext.mConfiguration.Get().IsInputStereoLeft(mInput);
}

bool cInputChannelBackend::isStereoRHS() const
{
    return mContext.mConfiguration.Get().IsInputStereoRight(mInput);
}

void cInputChannelBackend::StereoChanged()
{
    const bool WasRight = std::exchange(mRight, isStereoRHS());
    if (mRight)
        mParametricEQ.RemoveAssignments();
    else
        mParametricEQ.CreateAssignments();
    // The unit told only what the left half had.
    if (WasRight && !mRight) {
        for (const cParamHubDriver *Driver :
             {static_cast<cParamHubDriver *>(faderDriver), static_cast<cParamHubDriver *>(muteSwitchDriver)})
            mContext.mMixer.RefreshLink(Driver->GetId());
    }
    emit stereoChanged();
    emit nameChanged();
    emit sourceStringChanged();
}

QString cInputChannelBackend::numberedName() const
{
    if (isStereoRHS() && mPartner)
        return mPartner->numberedName();
    return NumberText(mInput, isStereoLHS()) + ": " + name();
}

sAudioSource cInputChannelBackend::Source() const
{
    return mContext.mChannelMapper.GetSourceForPatch(cChannelMapperBase::eInputChannel, mInput);
}

QString cInputChannelBackend::sourceString() const
{
    return SourceText(Source(), isStereoLHS());
}

bool cInputChannelBackend::micPreActive() const
{
    const sAudioSource Source = this->Source();
    return Source.mSourceType == eAudioSourceType::eLocalInput &&
           Source.mSourceNumber < mContext.mUnit.mNumberOfMicPres;
}

void cInputChannelBackend::SourceChanged()
{
    mMicPre.Retarget(micPreActive()
                         ? mContext.Path(FormatText("Unit Analogue Input, Number %02d", Source().mSourceNumber + 1))
                         : std::string());
    emit sourceStringChanged();
}

QObject *cInputChannelBackend::createSourceSelectGrid()
{
    const bool Pair = isStereoLHS();
    const sAudioSource Current = Source();
    auto *Picker = new cGridSelectionTabsBackend(
        {.mTitle =
             QString(Pair ? "Select Sources for Input %1" : "Select Source for Input %1").arg(NumberText(mInput, Pair)),
         .mResultObject = this,
         .mTopLevelChoice = SourceText({}, false),
         .mTopLevelChoiceActive = Current.mSourceType == eAudioSourceType::eNoSource,
         .mTopLevelChoiceParam1 = int(eAudioSourceType::eNoSource),
         .mMinimumWidth = 200,
         .mMinimumHeight = 100});

    const int Step = Pair ? 2 : 1;
    const int Count = mContext.mUnit.mNumberOfMicPres;
    QVector<sGridSelectionItem> Items;
    for (int Number = 0; Number + Step <= Count; Number += Step) {
        Items.append({.mText = NumberText(Number, Pair),
                      .mParam1 = int(eAudioSourceType::eLocalInput),
                      .mParam2 = Number,
                      .mHighlighted = Current == sAudioSource{eAudioSourceType::eLocalInput, UWORD(Number)}});
    }
    Picker->AddPage({.mTitle = "Local Inputs",
                     .mColumns = std::max(Count / 2 / Step, 1),
                     .mItemWidth = 50 * Step,
                     .mItemHeight = 30,
                     .mElideLabels = true},
                    Items);
    return Picker;
}

void cInputChannelBackend::gridItemChosen(int, int SourceType, int SourceNumber)
{
    mContext.mChannelMapper.SetSourceForPatch(cChannelMapperBase::eInputChannel, mInput,
                                              {eAudioSourceType(SourceType), UWORD(SourceNumber)});
}
