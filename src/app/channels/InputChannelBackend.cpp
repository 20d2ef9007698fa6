#include "InputChannelBackend.h"

#include "app/context/PickerKit.h"
#include "base/FormatText.h"
#include "model/protocol/MicPre.h"

namespace {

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

QString SourceText(const sAudioSource &Source, bool Pair)
{
    const QString Label = LabelOf(Source.mSourceType);
    return Label.contains('%') ? Label.arg(NumberText(Source.mSourceNumber,
                                                      Pair && Source.mSourceType != eAudioSourceType::eSignalGenerator))
                               : Label;
}

} // namespace

cInputChannelBackend::cInputChannelBackend(cPageContext &Context, int Input)
    : cPairedChannel(Context, sPlace::Input(Input),
                     {.mLevel = nMixer::INPUT_LEVEL,
                      .mMute = nMixer::INPUT_MUTE,
                      .mTotal = nMixer::INPUT_TOTAL,
                      .mInGroup = nMixer::INPUT_IN_GROUP,
                      .mPostFader = nMetering::INPUT_POST_FADER}),
      mAttenuator(FormatText("SM Input Attenuator %02d", Input + 1), Context.Path(nAttenuator::OF_INPUT.Name(Input)),
                  nAttenuator::OF_INPUT.mParameters),
      mMicPre(FormatText("SM Input MicPreHub %02d", Input + 1), {}, nMicPre::OF_UNIT.mParameters),
      mGain(*mMicPre.Driver(nMicPre::GAIN), [this] { return OfRightMicPre(nMicPre::GAIN); }),
      mPad(*mMicPre.Driver(nMicPre::PAD), [this] { return OfRightMicPre(nMicPre::PAD); }),
      mPhantomPower(*mMicPre.Driver(nMicPre::PHANTOM_POWER), [this] { return OfRightMicPre(nMicPre::PHANTOM_POWER); })
{
    connect(this, &cPairedChannel::isStereoLHSChanged, this, &cInputChannelBackend::sourceStringChanged);
    SourceChanged();
}

sAudioSource cInputChannelBackend::Source() const
{
    return mContext.mChannelMapper.GetSourceForPatch(cChannelMapperBase::eInputChannel, UWORD(mNumber));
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
    mMicPre.Retarget(micPreActive() ? mContext.Path(nMicPre::OF_UNIT.Name(Source().mSourceNumber)) : std::string());
    emit sourceStringChanged();
}

QObject *cInputChannelBackend::createSourceSelectGrid()
{
    const bool Pair = isStereoLHS();
    const sAudioSource Current = Source();
    auto *Picker = NewPicker({.mTitle = QString(Pair ? "Select Sources for Input %1" : "Select Source for Input %1")
                                            .arg(NumberText(mNumber, Pair)),
                              .mResultObject = this,
                              .mTopLevelChoice = SourceText({}, false),
                              .mTopLevelChoiceActive = Current.mSourceType == eAudioSourceType::eNoSource,
                              .mTopLevelChoiceParam1 = int(eAudioSourceType::eNoSource)});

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
    mContext.mChannelMapper.SetSourceForPatch(cChannelMapperBase::eInputChannel, UWORD(mNumber),
                                              {eAudioSourceType(SourceType), UWORD(SourceNumber)});
}
