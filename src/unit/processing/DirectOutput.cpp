/*
 * Works out the gain of an input's direct output from its own trim and from what the mixer and the
 * global settings tell it, and writes it to the DSP. What it is told arrives as messages over
 * links and is kept in mTold, indexed by eTold; Gain() combines it and SetTrim() writes the
 * result. The output stays off until the follow-mute setting has arrived, so the global object
 * links that one last. In stereo, the right output takes its links from the left input instead of
 * its own.
 */
#include "DirectOutput.h"

#include "model/protocol/DirectOutput.h"
#include "model/protocol/Mixer.h"
#include "unit/dsp/CoeffLookup.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>

using namespace nDirectOutput;

namespace {

constexpr sUnitSetting SETTINGS[] = {Setting(TRIM)};
constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = 55709,
                                  .mSentinelEnd = 47685,
                                  .mVersionTrace = "Direct output version mismatch"};

/// What other objects tell a direct output.
enum eTold { eSourcePoint, eFollowFader, eFollowMute, eFollowAll, eFader, eMuted, eTotal, NUMBER_OF_TOLD };
/// By eTold. The first are those of GLOBAL_SETTINGS.
constexpr sUnitSetting TOLD[] = {Setting(SOURCE_POINT), Setting(FOLLOW_FADER), Setting(FOLLOW_MUTE),
                                 Setting(FOLLOW_ALL),   Setting(INPUT_FADER),  Setting(INPUT_MUTE),
                                 Setting(INPUT_TOTAL)};

// The linking loop uses one eTold value as index into both this table and TOLD, so an entry must
// have the same place in both.
constexpr sUnitSetting GLOBAL_SETTINGS[] = {
    Setting(nGlobalDirectOutputs::SOURCE_POINT),
    Setting(nGlobalDirectOutputs::FOLLOW_FADER),
    Setting(nGlobalDirectOutputs::FOLLOW_MUTE),
    Setting(nGlobalDirectOutputs::FOLLOW_ALL),
};
constexpr sSettingsTable GLOBAL_TABLE = {.mSettings = GLOBAL_SETTINGS,
                                         .mSentinelBegin = 0x7110,
                                         .mSentinelEnd = 0x8EEF,
                                         .mVersionTrace = "Version number mismatch, Version  = %d"};

/// Gains this near to 0 dB are exactly that.
constexpr int SNAP = GainOf(0.2);

// An unknown parameter gives NUMBER_OF_TOLD, because the search then ends at the end of TOLD.
std::size_t IndexOfTold(UWORD Parameter)
{
    return std::size_t(std::ranges::find(TOLD, Parameter, &sUnitSetting::mParameter) - TOLD);
}

} // namespace

// The mixer's values start as muted and GAIN_OFF, so that an unreported fader is not taken for 0
// dB.
cDirectOutput::cDirectOutput(UBYTE Input, bool Stereo, cNonVolatileStorageManager &Storage, cFPGAInputProc &Processor)
    : cUnitSettings(OF_INPUT.Name(Input), TABLE, Storage, OF_INPUT.mParameters - std::size(SETTINGS)), mInput(Input),
      mStereo(Stereo), mProcessor(Processor), mTold{SOURCE_POST_PREAMP, false, false, false, GAIN_OFF, true, GAIN_OFF}
{
    Start();
    LinkMixer(false);
}

cDirectOutput::~cDirectOutput()
{
    Unregister();
}

void cDirectOutput::SetStereo(bool Stereo)
{
    if (Stereo == mStereo)
        return;
    // The old links must go while mStereo still has its old value, since LinkMixer() derives from
    // it which input they came from.
    LinkMixer(true);
    mStereo = Stereo;
    LinkMixer(false);
}

void cDirectOutput::LinkMixer(bool Remove)
{
    const auto Link = [&](UWORD MixerParameter, UWORD Method) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = MixerParameter,
                                              .mDestParam = Method,
                                              .mSourcePath = nMixer::OBJECT.mName,
                                              .mDestinationPath = GetName(),
                                              .mSync = true,
                                              .mRemove = Remove});
    };
    // In stereo this rounds down to the even input: 5 follows 4, and 4 follows itself. In mono, 5
    // follows 5.
    const int Followed = mStereo ? mInput - mInput % 2 : mInput;
    Link(nMixer::INPUT_FADER[Followed].mId, INPUT_FADER.mId);
    Link(nMixer::INPUT_MUTE[Followed].mId, INPUT_MUTE.mId);
    Link(nMixer::INPUT_TOTAL[Followed].mId, INPUT_TOTAL.mId);
    // Only the odd output of a stereo pair gets here. Its trim follows that of the even one; no
    // link leads back.
    if (Followed != mInput)
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = TRIM.mId,
                                              .mDestParam = TRIM.mId,
                                              .mSourcePath = OF_INPUT.Name(Followed),
                                              .mDestinationPath = GetName(),
                                              .mSync = true,
                                              .mRemove = Remove});
}

void cDirectOutput::EntrypointMessage(cZuNetMessage &Message)
{
    const std::size_t Told = IndexOfTold(Message.mMethod);
    if (Told == NUMBER_OF_TOLD) {
        cUnitSettings::EntrypointMessage(Message);
        return;
    }
    const std::optional<SLONG> Value = UnpackParameter(*this, Message, TOLD[Told].mForm);
    if (!Value)
        return;
    // Comparing the gain before and after avoids a DSP write when the news concerns something this
    // output does not follow.
    const GAIN Before = Gain();
    mTold[Told] = *Value;
    // Any follow-mute message wakes the output, whether it says on or off, and nothing here puts
    // it back to sleep. This has to precede the second Gain(), which would otherwise still be
    // GAIN_OFF.
    mActive |= Told == eFollowMute;
    if (Gain() != Before)
        SetTrim(Gain());
    if (Told == eSourcePoint) {
        mProcessor.SetDirectOutSourcePoint(eInputChannelSourcePoint(*Value));
        InformOtherObjects(Message);
    }
}

void cDirectOutput::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    // Only the source point and the three follow flags are answered from mTold; the mixer's values
    // and unknown parameters go to the base class.
    if (const std::size_t Told = IndexOfTold(SourceMethod); Told <= eFollowAll)
        SendValues(ConnectionId, Handle, DestinationMethod, UBYTE(mTold[Told]));
    else
        cUnitSettings::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

GAIN cDirectOutput::Gain() const
{
    if (!mActive || (mTold[eMuted] && (mTold[eFollowMute] || mTold[eFollowAll])))
        return GAIN_OFF;
    // Following all takes precedence over following the fader: with both on, the total counts and
    // the fader is ignored. With neither, 0 dB is added to the trim.
    const SLONG Followed = mTold[eFollowAll] ? mTold[eTotal] : mTold[eFollowFader] ? mTold[eFader] : 0;
    return AddGains(GAIN(Value(eTrim)), Followed);
}

void cDirectOutput::SetTrim(GAIN Trim)
{
    // A gain of 0.1 dB is thus written as exactly 0 dB, while the stored trim keeps its 0.1 dB.
    mProcessor.WriteCoefficientMemory(cFPGAInputProc::GetAddress(mInput, INPUT_DIRECT_OUTPUT),
                                      COEFF_LOOKUP.GetCoeffS3d24(std::abs(Trim) <= SNAP ? GAIN(0) : Trim));
}

// These settings write nothing to the DSP themselves: the links made here carry them to each
// output, which acts on them in EntrypointMessage().
cDirectOutputGlobal::cDirectOutputGlobal(cNonVolatileStorageManager &Storage, UBYTE NumberOfInputs)
    : cUnitSettings(nGlobalDirectOutputs::OBJECT.mName, GLOBAL_TABLE, Storage)
{
    Start();
    for (int Input = 0; Input < NumberOfInputs; ++Input) {
        // What starts an output comes last: it must not sound before it knows all that it follows.
        for (const eTold Setting : {eSourcePoint, eFollowFader, eFollowAll, eFollowMute}) {
            gSystemBuilder->AddLinkCommandToList({.mSourceParam = GLOBAL_SETTINGS[Setting].mParameter,
                                                  .mDestParam = TOLD[Setting].mParameter,
                                                  .mSourcePath = GetName(),
                                                  .mDestinationPath = OF_INPUT.Name(Input),
                                                  .mSync = true});
        }
    }
}

cDirectOutputGlobal::~cDirectOutputGlobal()
{
    Unregister();
}
