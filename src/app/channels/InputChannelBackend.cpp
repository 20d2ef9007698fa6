/*
 * Keeps an input's controls in step with the source that is patched to it. The preamp and the
 * converter belong to the source, not to the input, so SourceChanged points their hubs at another
 * path whenever the source or its type changes, and then signals. In a pair, the left half also
 * speaks for the right: it relays the right half's signals, shows both sources and reports where
 * the preamps differ.
 */
#include "InputChannelBackend.h"

#include "app/context/PatchLabels.h"
#include "app/context/PatchPickers.h"
#include "base/FormatText.h"
#include "model/protocol/MicPre.h"

// The preamp and converter hubs start without a path and get one from SourceChanged, while the
// attenuator's path is fixed by the input number. The paired drivers take a function that looks up
// the right half, because cChannelList sets partners only after the backends are made.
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
      mConverter(FormatText("SM Input SRC Hub %02d", Input + 1), {}, nDigitalInput::OF_TETHER.mParameters),
      mSRCBypass(*mConverter.Driver(nDigitalInput::SRC_BYPASS),
                 OfRight(&cInputChannelBackend::mConverter, nDigitalInput::SRC_BYPASS)),
      mGain(*mMicPre.Driver(nMicPre::GAIN), OfRight(&cInputChannelBackend::mMicPre, nMicPre::GAIN)),
      mPad(*mMicPre.Driver(nMicPre::PAD), OfRight(&cInputChannelBackend::mMicPre, nMicPre::PAD)),
      mPhantomPower(*mMicPre.Driver(nMicPre::PHANTOM_POWER),
                    OfRight(&cInputChannelBackend::mMicPre, nMicPre::PHANTOM_POWER))
{
    connect(this, &cPairedChannel::isStereoLHSChanged, this, &cInputChannelBackend::PairChanged);
    // Another source can bring another preamp or none, so the comparison must be read again too.
    connect(this, &cInputChannelBackend::sourceStringChanged, this, &cInputChannelBackend::preampChanged);
    connect(&mGain, &cAdaptingCCDriver::networkValueChanged, this, &cInputChannelBackend::preampChanged);
    connect(&mPad, &cAdaptingBoolDriver::valueChanged, this, &cInputChannelBackend::preampChanged);
    connect(&mPhantomPower, &cAdaptingBoolDriver::valueChanged, this, &cInputChannelBackend::preampChanged);
    // What is connected to a tether or port input can change while the patch stays the same, so
    // the paths are looked up again for these sources.
    connect(&Context.mChannelStatus, &cChannelStatusBackend::audioSourceInputTypesChanged, this, [this] {
        if (const auto Type = Source().mSourceType;
            Type == eAudioSourceType::eTetherInput || Type == eAudioSourceType::eIOPortInput)
            SourceChanged();
    });
    // Points the hubs at the source that is already patched, for which no change signal would
    // come.
    SourceChanged();
}

sAudioSource cInputChannelBackend::Source() const
{
    return mContext.mChannelMapper.GetSourceForPatch(cChannelMapperBase::eInputChannel, UWORD(mNumber));
}

QString cInputChannelBackend::sourceString() const
{
    const cInputChannelBackend *const Right = this->Right();
    return Right ? SourcesString(Source(), Right->Source()) : SourceString(Source(), false);
}

void cInputChannelBackend::PairChanged()
{
    // This runs at each change of pairing, and the unique connections keep a pair that is split
    // and joined again from relaying every signal twice. They are not undone on a split; a signal
    // from the former right half then merely causes another read.
    if (cInputChannelBackend *const Right = this->Right()) {
        connect(Right, &cInputChannelBackend::sourceStringChanged, this, &cInputChannelBackend::sourceStringChanged,
                Qt::UniqueConnection);
        connect(Right, &cInputChannelBackend::preampChanged, this, &cInputChannelBackend::preampChanged,
                Qt::UniqueConnection);
    }
    // Also needed when a pair is split, since the text goes from two sources back to one. Through
    // the constructor's connection it emits preampChanged as well.
    emit sourceStringChanged();
}

QString cInputChannelBackend::differingPreamp() const
{
    const cInputChannelBackend *const Right = this->Right();
    // There is nothing to compare without a right half, or when neither half has a preamp.
    if (!Right || (!micPreActive() && !Right->micPreActive()))
        return {};
    if (!Right->micPreActive())
        return tr("No preamp on the right");
    if (!micPreActive())
        return tr("No preamp on the left");
    // From here on both halves have a preamp. If only pad and phantom power differ, the result is
    // "Other on the right: pad, 48V".
    QStringList Differing;
    if (mGain.networkValue() != Right->mGain.networkValue())
        Differing.append(tr("gain"));
    if (mPad.value() != Right->mPad.value())
        Differing.append(tr("pad"));
    if (mPhantomPower.value() != Right->mPhantomPower.value())
        Differing.append(tr("48V"));
    return Differing.isEmpty() ? QString() : tr("Other on the right: %1").arg(Differing.join(", "));
}

bool cInputChannelBackend::micPreActive() const
{
    const sAudioSource Source = this->Source();
    return mContext.mChannelMapper.HasSource(Source) && !mContext.mChannelStatus.MicPreOf(Source).empty();
}

void cInputChannelBackend::SourceChanged()
{
    // Without a preamp or converter the hub goes back to the empty path, so that it does not stay
    // on the previous source's. Both hubs are moved before the signal, so whoever reads on it
    // finds them on the new source.
    mMicPre.Retarget(micPreActive() ? mContext.Path(mContext.mChannelStatus.MicPreOf(Source())) : std::string());
    mConverter.Retarget(isAES() ? mContext.Path(mContext.mChannelStatus.ConverterOf(Source())) : std::string());
    emit sourceStringChanged();
}

void cInputChannelBackend::SetAMMInput(QObject *Backend)
{
    // Held in a QPointer, as are the echo canceller's channels: the input does not own it, and the
    // property reads null once the object is destroyed.
    mAMMInput = Backend;
    emit ammInputBackendChanged();
}

void cInputChannelBackend::SetAECChannels(QObject *OfInsertA, QObject *OfInsertB)
{
    // Setting the same two channels again emits nothing; one signal covers a change of either or
    // both.
    if (OfInsertA == mAECOfInsertA && OfInsertB == mAECOfInsertB)
        return;
    mAECOfInsertA = OfInsertA;
    mAECOfInsertB = OfInsertB;
    emit insertsChanged();
}

QObject *cInputChannelBackend::createSourceSelectGrid()
{
    // For a left half the title names the pair, and the picker is told to choose for both.
    const bool Pair = isStereoLHS();
    const QString Title = Pair ? tr("Select Sources for Input %1") : tr("Select Source for Input %1");
    return NewSourcePicker(mContext, {.mTitle = Title.arg(NumberText(mNumber, Pair)), .mResultObject = this},
                           {.mCurrent = Source(), .mPair = Pair});
}

void cInputChannelBackend::updateGridItem(QObject *Item, int)
{
    UpdateSourceItem(mContext, Item);
}

void cInputChannelBackend::gridItemChosen(int, int SourceType, int SourceNumber)
{
    // Nothing is refreshed here: SourceChanged runs when the mapper emits PatchSourceChanged,
    // which sChannelBackends passes on to this input.
    mContext.mChannelMapper.SetSourceForPatch(cChannelMapperBase::eInputChannel, UWORD(mNumber),
                                              {eAudioSourceType(SourceType), UWORD(SourceNumber)});
}
