/*
 * Finds the mixer object behind a MIDI target and reads or changes its value. A target names a
 * kind of strip, its number, a kind of value and, for sends, a zone. Has must accept a target
 * before Get or Set uses it, because they index the inputs without a check. Set first moves a
 * target from the right strip of a pair to the left one, while Get reads the target as given.
 */
#include "MIDITargets.h"

#include "MIDILaws.h"

#include "unit/channels/InputChannel.h"
#include "unit/mixer/AnalogueInput.h"
#include "unit/mixer/ChannelMapper.h"
#include "unit/mixer/SourceSelectorController.h"

using enum eMIDIValue;
using namespace nStrip;

namespace {

bool IsSend(eMIDIValue Value)
{
    return Value == eSendMute || Value == eSendLevel;
}

cAnalogueInput::eSetting PreampSetting(eMIDIValue Value)
{
    // Whatever is neither gain nor pad counts as phantom power, so only the three preamp values
    // may come here.
    return Value == ePreampGain ? cAnalogueInput::eGain
           : Value == ePad      ? cAnalogueInput::ePad
                                : cAnalogueInput::ePhantomPower;
}

} // namespace

void sMIDITargets::ReportTo(cMIDIReports &Reports) const
{
    mPatchBay.ReportTo(Reports);
    mMixer.ReportTo(Reports, eInput);
    mZoneSends.ReportTo(Reports, eZone);
    // Attenuators are told their input's number, so the order of mInputs must be that of the
    // strips.
    for (int Input = 0; const auto &Channel : mInputs)
        Channel->GetAttenuator().ReportTo(Reports, Input++);
    for (const auto &Selector : mSelectors)
        Selector->ReportTo(Reports);
}

bool sMIDITargets::Has(eStripKind Kind, int Strip) const
{
    const int Counts[] = {mConfiguration.GetNumberOfInputs(), mConfiguration.GetNumberOfZones(), nMixer::GROUPS};
    // The kind is tested first because it indexes Counts, whose order must match eStripKind.
    return Kind <= eGroup && Strip < Counts[Kind];
}

bool sMIDITargets::Has(const sMIDITarget &Target) const
{
    // Relies on the order input, zone, group: trim goes up to eInput, so a zone has none, while
    // sends go up to eZone, so a group has none.
    return Target.mKind <= LawOf(Target.mValue).mUpTo && Has(Target.mKind, Target.mStrip) &&
           (!IsSend(Target.mValue) || Has(eZone, Target.mZone));
}

sMIDITarget sMIDITargets::LeftOf(sMIDITarget Target) const
{
    // Trim and the preamp settings belong to each input by itself, even in a pair, so these
    // targets stay as they are.
    if (Target.mValue != eMute && Target.mValue != eLevel && !IsSend(Target.mValue))
        return Target;
    if (mMixer.IsRight(Target.mKind, Target.mStrip))
        --Target.mStrip;
    if (mMixer.IsRight(eZone, Target.mZone))
        --Target.mZone;
    return Target;
}

cSendMatrix &sMIDITargets::SendsOf(eStripKind Kind) const
{
    return Kind == eInput ? mMixer : mZoneSends;
}

cAnalogueInput *sMIDITargets::PreampOf(int Input) const
{
    const sAudioSource Source = mPatchBay.GetInputChannelSource(UBYTE(Input));
    const auto Driver = mPreamps.find(Source.mSourceType);
    // Null when the input's source is of a type that has no preamps, so callers must test the
    // result.
    return Driver == mPreamps.end() ? nullptr : Driver->second->GetAnalogueInput(Source.mSourceNumber);
}

cSourceSelectorController *sMIDITargets::SelectorOf(int Zone) const
{
    // Asks with eLevel because LeftOf moves only mutes, levels and sends. If zones 4 and 5 are a
    // pair, zone 5 gets selector 4.
    const auto Left = std::size_t(LeftOf({eZone, Zone, eLevel}).mStrip);
    return Left < mSelectors.size() ? mSelectors[Left].get() : nullptr;
}

int sMIDITargets::Get(const sMIDITarget &Target) const
{
    const auto [Kind, Strip, Which, Zone] = Target;
    switch (Which) {
    case eMute:
        return mMixer.IsMuted(Kind, Strip);
    case eLevel:
        return mMixer.GetLevel(Kind, Strip);
    case eSendMute:
        return SendsOf(Kind).GetSend(Strip, Zone).mMute;
    case eSendLevel:
        return SendsOf(Kind).GetSend(Strip, Zone).mGain.mTarget;
    case eTrim:
        return mInputs[std::size_t(Strip)]->GetAttenuator().Value(cDigitalAttenuator::eTrim);
    default:
        // The preamp is looked up through the patch bay each time, since it depends on the source
        // the input has now. Without one the value reads as 0.
        const cAnalogueInput *const Preamp = PreampOf(Strip);
        return Preamp ? Preamp->Value(PreampSetting(Which)) : 0;
    }
}

void sMIDITargets::Set(const sMIDITarget &Target, int Value) const
{
    const auto [Kind, Strip, Which, Zone] = LeftOf(Target);
    switch (Which) {
    case eMute:
        return mMixer.SetMute(Kind, Strip, Value != 0);
    case eLevel:
        return mMixer.SetLevel(Kind, Strip, GAIN(Value));
    case eSendMute:
        return SendsOf(Kind).SetSendMute(Strip, Zone, Value != 0);
    case eSendLevel:
        return SendsOf(Kind).SetSendGain(Strip, Zone, GAIN(Value));
    case eTrim:
        return mInputs[std::size_t(Strip)]->GetAttenuator().SetAndInform(cDigitalAttenuator::eTrim, Value);
    default:
        cAnalogueInput *const Preamp = PreampOf(Strip);
        // Pad and phantom power are set only when they change, whereas a gain is always passed on,
        // even if it is the same. LeftOf leaves preamp targets alone, so Get reads the very
        // setting that is about to be written.
        if (Preamp && (Which == ePreampGain || Value != Get(Target)))
            Preamp->SetAndInform(PreampSetting(Which), Value);
    }
}
