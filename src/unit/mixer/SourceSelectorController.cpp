#include "SourceSelectorController.h"

#include "model/protocol/Mixer.h"
#include "model/protocol/Scenes.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>
#include <cstdio>

using namespace nSourceSelector;

namespace {

constexpr UBYTE STATUS_VERSION = 1;

} // namespace

cSourceSelectorController::sSettings cSourceSelectorController::sSettings::Defaults()
{
    sSettings Settings;
    for (int Source = 0; Source < MOST_SOURCES; ++Source)
        std::snprintf(Settings.mNames[Source].mText, sizeof(sName), "Source%d", Source);
    return Settings;
}

void cSourceSelectorController::sSettings::Remove(int Source)
{
    const auto Close = [Source](auto &Entries) {
        std::copy(Entries + Source + 1, std::end(Entries), Entries + Source);
    };
    Close(mSources);
    Close(mOnLevels);
    Close(mNames);
    Close(mColours);
    mSources[MOST_SOURCES - 1] = {.mType = mSources[MOST_SOURCES - 1].mType};
    if (mCurrent >= Source)
        mCurrent = mCurrent == Source ? 0 : mCurrent - 1;
}

cSourceSelectorController::cSourceSelectorController(UBYTE Zone, cNonVolatileStorageManager &Storage,
                                                     const cMixerConfigurationBase &Configuration, const cMixer &Mixer,
                                                     tList &Followers)
    : cUnitObject(OF_ZONE.Name(Zone), OF_ZONE.mParameters, true), cUnitFollower(Followers), mZone(Zone),
      mConfiguration(Configuration), mMixer(Mixer), mBlock(Storage, 0xBFAD, 0x4BAD),
      mSettings(*mBlock.Take<sSettings>())
{
    if (!mBlock.HoldsValues()) {
        mSettings = sSettings::Defaults();
        mBlock.Keep();
    }
    SetRecallSafe(true);
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = P_SCENE_RECALL,
                                          .mDestParam = PRESET.mId,
                                          .mSourcePath = nScenes::OBJECT.mName,
                                          .mDestinationPath = GetName(),
                                          .mSync = true},
                                         true);
}

cSourceSelectorController::~cSourceSelectorController()
{
    Unregister();
}

int cSourceSelectorController::NumberOfSources() const
{
    return int(std::ranges::count_if(mSettings.mSources, [](const sSource &Source) { return Source.mInUse != 0; }));
}

std::string cSourceSelectorController::NameOf(int Source) const
{
    const char *Text = mSettings.mNames[Source].mText;
    return {Text, strnlen(Text, NAME_LENGTH)};
}

bool cSourceSelectorController::Pack(UWORD Parameter)
{
    if (Parameter == SOURCES.mId)
        mSendMessage.SetValues(mSettings.mSources);
    else if (const auto Level = ON_LEVEL.IndexOf(Parameter))
        mSendMessage.SetValues(GainToUWORD(mSettings.mOnLevels[*Level]));
    else if (const auto Name = NAME.IndexOf(Parameter))
        mSendMessage.SetValues(mSettings.mNames[*Name]);
    else if (const auto Colour = COLOUR.IndexOf(Parameter))
        mSendMessage.SetValues(mSettings.mColours[*Colour]);
    else if (Parameter == ON_FADE_TIME.mId)
        mSendMessage.SetValues(mSettings.mOnFadeTime);
    else if (Parameter == OFF_FADE_TIME.mId)
        mSendMessage.SetValues(mSettings.mOffFadeTime);
    else if (Parameter == NUMBER_OF_SOURCES.mId)
        mSendMessage.SetValues(UBYTE(NumberOfSources()));
    else if (Parameter == CURRENT_SOURCE.mId)
        mSendMessage.SetValues(mSettings.mCurrent);
    else if (const auto Present = PRESENT_LEVEL.IndexOf(Parameter))
        mSendMessage.SetValues(GainToUWORD(PresentLevel(*Present)));
    else
        return false;
    return true;
}

void cSourceSelectorController::Inform(UWORD Parameter)
{
    Pack(Parameter);
    InformEverybodyOf(Parameter);
}

void cSourceSelectorController::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                                UWORD SourceMethod)
{
    if (Pack(SourceMethod))
        SendTo(ConnectionId, Handle, DestinationMethod);
    else
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cSourceSelectorController::EntrypointMessage(cZuNetMessage &Message)
{
    const UWORD Method = Message.mMethod;
    UBYTE Source = 0;
    UWORD Word = 0;
    if (Method == SOURCES.mId) {
        SetSources(Message);
    } else if (Method > SOURCES.mId && Method <= OFF_FADE_TIME.mId) {
        if (SetSetting(Message))
            InformOtherObjects(Message);
    } else if (Method == CURRENT_SOURCE.mId) {
        if (Message.GetValues(Source) && Source < NumberOfSources()) {
            SetSource(Source);
            InformOtherObjects(Message);
        }
    } else if (Method == PRESET.mId) {
        if (Message.GetValues(Word))
            SceneRecalled(Word);
    } else if (const auto Level = PRESENT_LEVEL.IndexOf(Method)) {
        if (auto &Fade = mFades[std::size_t(*Level)]; Message.GetValues(Word) && Fade)
            Fade->mCurrent = UWORDToGain(Word);
    } else {
        cUnitObject::EntrypointMessage(Message);
    }
}

bool cSourceSelectorController::SetSetting(const cZuNetMessage &Message)
{
    if (const auto Source = ON_LEVEL.IndexOf(Message.mMethod)) {
        UWORD Word = 0;
        if (!Message.GetValues(Word))
            return false;
        mSettings.mOnLevels[*Source] = UWORDToGain(Word);
        if (*Source == mSettings.mCurrent)
            FadeTo(*Source, UWORDToGain(Word), 0);
        return true;
    }
    if (const auto Source = NAME.IndexOf(Message.mMethod)) {
        std::string Text;
        cFieldReader(Message.mData.get(), Message.mLength).Text(Text, Message.mLength);
        sName Name;
        CutText(Text, NAME_LENGTH).copy(Name.mText, NAME_LENGTH);
        mSettings.mNames[*Source] = Name;
        return true;
    }
    if (const auto Source = COLOUR.IndexOf(Message.mMethod))
        return Message.GetValues(mSettings.mColours[*Source]);
    return Message.GetValues(Message.mMethod == ON_FADE_TIME.mId ? mSettings.mOnFadeTime : mSettings.mOffFadeTime);
}

void cSourceSelectorController::SetSources(const cZuNetMessage &Message)
{
    const sSettings Former = mSettings;
    const int FormerNumber = NumberOfSources();
    if (!Message.GetValues(mSettings.mSources))
        return;
    MoveFadesFrom(Former.mSources);
    InformOtherObjects(Message);

    const int Number = NumberOfSources();
    const bool WasListed = Former.mCurrent < FormerNumber;
    const auto Place = WasListed ? Find(Former.mSources[Former.mCurrent], Former.mCurrent) : std::nullopt;
    // A current source that is gone from a list as long as before has only got another channel.
    const bool KeepsPlace = Number >= FormerNumber && Former.mCurrent < Number;
    mSettings.mCurrent = UBYTE(Place.value_or(KeepsPlace ? Former.mCurrent : 0));
    if (WasListed && !Place && Number > 0)
        Replace(Former.mSources[Former.mCurrent]);
    if (mSettings.mCurrent != Former.mCurrent)
        Inform(CURRENT_SOURCE.mId);
    Inform(NUMBER_OF_SOURCES.mId);
}

void cSourceSelectorController::Replace(const sSource &Gone)
{
    // An edit of the list recalls no preset.
    if (mSettings.mSources[mSettings.mCurrent].mType == PRESET_SOURCE)
        return;
    TellMixer(Gone, GAIN_OFF);
    SetSource(mSettings.mCurrent);
}

std::optional<int> cSourceSelectorController::Find(const sSource &Source, int FormerPlace) const
{
    if (mSettings.mSources[FormerPlace] == Source)
        return FormerPlace;
    const auto Found = std::ranges::find(mSettings.mSources, Source);
    if (Found == std::end(mSettings.mSources))
        return {};
    return int(Found - mSettings.mSources);
}

void cSourceSelectorController::MoveFadesFrom(const tSources &Former)
{
    const auto Fades = std::exchange(mFades, {});
    for (int Source = 0; Source < MOST_SOURCES; ++Source) {
        const auto &Fade = Fades[std::size_t(Source)];
        if (const auto Place = Find(Former[Source], Source); Fade && Place)
            mFades[std::size_t(*Place)] = Fade;
    }
}

bool cSourceSelectorController::IsUnavailable(const sSource &Source) const
{
    return Source.mInUse && Source.mType == INPUT_SOURCE && Source.mChannel != ALL_OFF &&
           (Source.mChannel >= mConfiguration.GetNumberOfInputs() ||
            mConfiguration.IsInputStereoRight(Source.mChannel));
}

void cSourceSelectorController::SetSettings(const sSettings &Settings)
{
    const sSettings Former = std::exchange(mSettings, Settings);
    for (int Source = MOST_SOURCES - 1; Source >= 0; --Source) {
        if (IsUnavailable(mSettings.mSources[Source]))
            mSettings.Remove(Source);
    }
    if (mSettings.mCurrent >= NumberOfSources())
        mSettings.mCurrent = 0;
    MoveFadesFrom(Former.mSources);
    for (UWORD Parameter = SOURCES.mId; Parameter <= CURRENT_SOURCE.mId; ++Parameter)
        Inform(Parameter);
}

void cSourceSelectorController::LoadDefaultsAndInform()
{
    SetSettings(sSettings::Defaults());
}

void cSourceSelectorController::NewMixerConfiguration(const cMixerConfigurationBase &)
{
    if (std::ranges::any_of(mSettings.mSources, [this](const sSource &Source) { return IsUnavailable(Source); }))
        SetSettings(sSettings(mSettings));
}

void cSourceSelectorController::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION, mSettings);
}

void cSourceSelectorController::SetStatus(const cZuNetMessage &Status, bool)
{
    sSettings Settings;
    if (!UnpackStatus(Status, STATUS_VERSION, "Mismatch version numbers", Settings))
        return;
    // The mixer gets its gains from the same scene.
    mFades = {};
    SetSettings(Settings);
}

void cSourceSelectorController::SetSourceAndInform(UBYTE Source)
{
    if (Source >= NumberOfSources())
        return;
    SetSource(Source);
    Inform(CURRENT_SOURCE.mId);
}

void cSourceSelectorController::SetSource(UBYTE Selected)
{
    mSettings.mCurrent = Selected;
    if (mMIDI)
        mMIDI->ReportSource(*this);
    if (const sSource &Source = mSettings.mSources[Selected]; Source.mType == PRESET_SOURCE) {
        if (Source.mChannel != ALL_OFF)
            InformEverybody(PRESET.mId, Source.mChannel);
        return;
    }
    for (int Source = 0; Source < NumberOfSources(); ++Source) {
        // A channel that is in the list twice stays on.
        if (Source == Selected || mSettings.mSources[Source] == mSettings.mSources[Selected])
            FadeTo(Source, mSettings.mOnLevels[Selected], mSettings.mOnFadeTime);
        else
            FadeTo(Source, GAIN_OFF, mSettings.mOffFadeTime);
    }
}

void cSourceSelectorController::SceneRecalled(UWORD Scene)
{
    for (int Source = 0; Source < NumberOfSources(); ++Source) {
        if (mSettings.mSources[Source].mType == PRESET_SOURCE && mSettings.mSources[Source].mChannel == Scene &&
            Scene != ALL_OFF) {
            mSettings.mCurrent = UBYTE(Source);
            Inform(CURRENT_SOURCE.mId);
        }
    }
}

std::optional<cSourceSelectorController::sMixerGain> cSourceSelectorController::MixerGainOf(const sSource &Source) const
{
    if (!Source.mInUse || Source.mChannel == ALL_OFF || IsUnavailable(Source) ||
        mConfiguration.IsZoneStereoRight(mZone))
        return {};
    if (Source.mType == INPUT_SOURCE)
        return sMixerGain{nMixer::SENDS.mLevel[Source.mChannel][mZone].mId,
                          mMixer.GetSend(Source.mChannel, mZone).mGain.mCurrent};
    if (Source.mType == GROUP_SOURCE && Source.mChannel < cMixer::NUMBER_OF_GROUPS)
        return sMixerGain{nMixer::GROUP_LEVEL[Source.mChannel].mId, mMixer.GetGroupGain(Source.mChannel)};
    return {};
}

GAIN cSourceSelectorController::PresentLevel(int Source) const
{
    if (const auto &Fade = mFades[std::size_t(Source)])
        return Fade->mCurrent;
    const auto InMixer = MixerGainOf(mSettings.mSources[Source]);
    return InMixer ? InMixer->mGain : GAIN_OFF;
}

void cSourceSelectorController::FadeTo(int Source, GAIN Level, UWORD Time)
{
    sGainXFade Fade{.mCurrent = PresentLevel(Source), .mFadeTime = Time};
    if (!Fade.SetGain(Level, true)) {
        mFades[std::size_t(Source)].reset();
        SendLevel(Source, Level);
        return;
    }
    mFades[std::size_t(Source)] = Fade;
    if (mTicksUntilStep == 0)
        mTicksUntilStep = sGainXFade::TICKS_PER_STEP;
    ResumeTicks();
}

void cSourceSelectorController::TellMixer(const sSource &Source, GAIN Level)
{
    if (const auto InMixer = MixerGainOf(Source))
        SendValues(LOCAL_CONNECTION, mMixer.GetHandle(), InMixer->mParameter, GainToUWORD(Level));
}

void cSourceSelectorController::SendLevel(int Source, GAIN Level)
{
    TellMixer(mSettings.mSources[Source], Level);
    InformEverybody(PRESENT_LEVEL[Source].mId, GainToUWORD(Level));
}

void cSourceSelectorController::ActionTick()
{
    if (mTicksUntilStep == 0)
        return PauseTicks();
    if (--mTicksUntilStep > 0)
        return;
    for (int Source = 0; Source < MOST_SOURCES; ++Source) {
        auto &Fade = mFades[std::size_t(Source)];
        if (!Fade)
            continue;
        if (Fade->IsFading())
            Fade->RampGain();
        SendLevel(Source, Fade->mCurrent);
        if (Fade->IsFading())
            mTicksUntilStep = sGainXFade::TICKS_PER_STEP;
        else
            Fade.reset();
    }
}
