/*
 * Keeps a zone's list of sources and plays the chosen one: its input or group fades to its on
 * level and the rest of the list fades off, while a preset is left to a scene recall.
 * mSettings.mCurrent is what was chosen, mPlaying what everybody is told. The two part when the
 * mixer's levels show that another source is open; LevelsChanged compares them. Whoever changes
 * the list keeps a copy of the former settings, so that the chosen source can be found again at
 * its new place.
 */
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

// Moves all later entries down by one, so that the list stays without gaps: A B C without B is A
// C. The last source would then be there twice and is cleared except for its type. mCurrent is not
// moved with its source; callers find that again.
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
}

cSourceSelectorController::cSourceSelectorController(UBYTE Zone, cNonVolatileStorageManager &Storage,
                                                     const cMixerConfigurationBase &Configuration, cMixer &Mixer,
                                                     sUnitFollowers &Followers)
    : cUnitObject(OF_ZONE.Name(Zone), OF_ZONE.mParameters), cUnitFollower(Followers), mZone(Zone),
      mConfiguration(Configuration), mMixer(Mixer), mBlock(Storage, 0xBFAD, 0x4BAD),
      mSettings(*mBlock.Take<sSettings>())
{
    if (!mBlock.HoldsValues()) {
        mSettings = sSettings::Defaults();
        mBlock.Keep();
    }
    mPlaying = mSettings.mCurrent;
    SetRecallFlag(NEVER);
    // The two links join this object to the scenes. The current scene arrives here as a PRESET
    // message and ends in SceneRecalled; a PRESET that SetSource sends out asks for a recall.
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = P_SCENE_CURRENT,
                                          .mDestParam = PRESET.mId,
                                          .mSourcePath = nScenes::OBJECT.mName,
                                          .mDestinationPath = GetName(),
                                          .mSync = true});
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = PRESET.mId,
                                          .mDestParam = P_SCENE_RECALL,
                                          .mSourcePath = GetName(),
                                          .mDestinationPath = nScenes::OBJECT.mName});
}

cSourceSelectorController::~cSourceSelectorController()
{
    Unregister();
}

int cSourceSelectorController::NumberOfSources() const
{
    // Elsewhere this number serves as the end of the list, so the entries in use have to come
    // first, without gaps.
    return int(std::ranges::count_if(mSettings.mSources, [](const sSource &Source) { return Source.mInUse != 0; }));
}

std::string cSourceSelectorController::NameOf(int Source) const
{
    // A name of full length has no zero at its end.
    const char *Text = mSettings.mNames[Source].mText;
    return {Text, strnlen(Text, NAME_LENGTH)};
}

std::optional<UWORD> cSourceSelectorController::PresetOf(int Source) const
{
    return IsPreset(Source) ? std::optional(mSettings.mSources[Source].mChannel) : std::nullopt;
}

// Puts a parameter's present value into mSendMessage; false when the parameter is not one of
// these. The current source is told as mPlaying, not as the stored choice.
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
        mSendMessage.SetValues(mPlaying);
    else if (const auto Present = PRESENT_LEVEL.IndexOf(Parameter))
        mSendMessage.SetValues(GainToUWORD(LevelOf(mSettings.mSources[*Present])));
    else
        return false;
    return true;
}

void cSourceSelectorController::Inform(UWORD Parameter)
{
    // Pack's answer is not looked at, so this is for parameters that it knows.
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
    } else if (!PRESENT_LEVEL.IndexOf(Method)) {
        cUnitObject::EntrypointMessage(Message);
    }
}

bool cSourceSelectorController::SetSetting(const cZuNetMessage &Message)
{
    if (const auto Source = ON_LEVEL.IndexOf(Message.mMethod)) {
        UWORD Word = 0;
        if (!Message.GetValues(Word))
            return false;
        // Only a new level of the source that plays is heard, and at once; for another source it
        // waits until that is selected.
        const GAIN Level = UWORDToGain(Word);
        // Pages send all of them with each edit of the list: what a hand or a preset has set stays.
        if (std::exchange(mSettings.mOnLevels[*Source], Level) != Level && *Source == mPlaying)
            FadeTo(mSettings.mSources[*Source], Level, 0);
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
    // EntrypointMessage lets nothing else through to here, so what is not the one fade time is the
    // other.
    return Message.GetValues(Message.mMethod == ON_FADE_TIME.mId ? mSettings.mOnFadeTime : mSettings.mOffFadeTime);
}

void cSourceSelectorController::SetSources(const cZuNetMessage &Message)
{
    // Both steps below compare the new list with this copy. The levels move first, because
    // KeepCurrentSource may select a source and fade it to its on level.
    const sSettings Former = mSettings;
    if (!Message.GetValues(mSettings.mSources))
        return;
    InformOtherObjects(Message);
    MoveOnLevels(Former);
    KeepCurrentSource(Former);
    Inform(NUMBER_OF_SOURCES.mId);
}

// An on level follows its source to another place. It is read from the former list, so that a swap
// works: A at -10 and B at -20 become B at -20 and A at -10. A source new to the list gets 0 at a
// place that was empty, but at a taken place it inherits the level there.
void cSourceSelectorController::MoveOnLevels(const sSettings &Former)
{
    for (int Source = 0; Source < NumberOfSources(); ++Source) {
        if (mSettings.mSources[Source] == Former.mSources[Source])
            continue;
        const auto Place = std::ranges::find(Former.mSources, mSettings.mSources[Source]);
        if (Place != std::end(Former.mSources))
            mSettings.mOnLevels[Source] = Former.mOnLevels[Place - Former.mSources];
        else if (!Former.mSources[Source].mInUse)
            mSettings.mOnLevels[Source] = 0;
    }
}

// Finds the chosen source in the new list and lets mCurrent follow it without any fade. If it is
// gone while it played, another takes over: with A B C and B playing, A D C selects D at the same
// place, but the shorter A C selects the first. mPlaying still counts in the former list until
// LevelsChanged sets it.
void cSourceSelectorController::KeepCurrentSource(const sSettings &Former)
{
    const int Number = NumberOfSources();
    const int FormerNumber = int(std::ranges::count_if(Former.mSources, &sSource::mInUse));
    // A recall may have brought another one than was chosen. A room that it has closed stays closed.
    const bool IsOpen = mPlaying != NO_SOURCE && Former.mSources[mPlaying].mChannel != ALL_OFF;
    const UBYTE Chosen = IsOpen ? mPlaying : Former.mCurrent;
    const auto Place = Chosen < FormerNumber ? Find(Former.mSources[Chosen], Chosen) : std::nullopt;
    if (Number == 0) {
        mSettings.mCurrent = 0;
    } else if (Place) {
        mSettings.mCurrent = UBYTE(*Place);
    } else if (Chosen < FormerNumber && Chosen == mPlaying) {
        const sSource &Gone = Former.mSources[Chosen];
        // The loop in SetSource fades what is in the list now, so what has left it must be turned
        // off here.
        FadeTo(Gone, GAIN_OFF, 0);
        // What is gone from a list as long as before has only got another channel. A right half has become part of the
        // left one.
        const int Next = Number >= FormerNumber ? Chosen : 0;
        // Clearing the lowest bit gives the left input of a pair: 5 becomes 4, and 4 stays 4.
        const sSource Left{1, INPUT_SOURCE, UWORD(Gone.mChannel & ~1)};
        Replace(IsUnavailable(Gone) ? Find(Left, Next).value_or(Next) : Next);
    } else {
        // No source was chosen, or not the one that played: the levels decide. A list that was
        // empty starts with its first source if nothing is open.
        mSettings.mCurrent = FindPlaying();
        if (FormerNumber == 0 && mSettings.mCurrent == NO_SOURCE)
            Replace(0);
    }
    LevelsChanged();
}

void cSourceSelectorController::Replace(int Source)
{
    // An edit of the list recalls no preset.
    if (IsPreset(Source))
        mSettings.mCurrent = NO_SOURCE;
    else
        SetSourceAndInform(UBYTE(Source));
}

std::optional<int> cSourceSelectorController::Find(const sSource &Source, int FormerPlace) const
{
    // The former place goes first, so that a source that is in the list twice does not jump to its
    // first entry.
    if (mSettings.mSources[FormerPlace] == Source)
        return FormerPlace;
    const auto Found = std::ranges::find(mSettings.mSources, Source);
    if (Found == std::end(mSettings.mSources))
        return {};
    return int(Found - mSettings.mSources);
}

bool cSourceSelectorController::IsUnavailable(const sSource &Source) const
{
    return Source.mInUse && Source.mType == INPUT_SOURCE && Source.mChannel != ALL_OFF &&
           (Source.mChannel >= mConfiguration.GetNumberOfInputs() ||
            mConfiguration.IsInputStereoRight(Source.mChannel));
}

void cSourceSelectorController::RemoveUnavailable()
{
    // Backwards, because Remove moves the later entries down: forwards, the one that fills the gap
    // would be skipped.
    for (int Source = MOST_SOURCES - 1; Source >= 0; --Source) {
        if (IsUnavailable(mSettings.mSources[Source]))
            mSettings.Remove(Source);
    }
}

void cSourceSelectorController::InformSettings()
{
    for (UWORD Parameter = SOURCES.mId; Parameter <= CURRENT_SOURCE.mId; ++Parameter)
        Inform(Parameter);
    ReportToMIDI();
    mMixer.TellOfLevels();
}

void cSourceSelectorController::ReportToMIDI()
{
    if (mMIDI)
        mMIDI->ReportSource(*this);
}

void cSourceSelectorController::LoadDefaultsAndInform()
{
    mSettings = sSettings::Defaults();
    mPlaying = mSettings.mCurrent;
    InformSettings();
}

void cSourceSelectorController::InputStereoChanged(UBYTE Pair)
{
    const int Number = NumberOfSources();
    const sSource Left{1, INPUT_SOURCE, UWORD(2 * Pair)}, Right{1, INPUT_SOURCE, UWORD(2 * Pair + 1)};
    const auto Place = Find(Left, 0);
    // When a pair is split, its right input gets an entry of its own, with the left one's level,
    // name and colour: pair 3 adds input 7 beside 6. That needs the left one in the list and open
    // in this zone, the right one not yet listed, and a free place.
    if (mConfiguration.IsInputPairStereo(Pair) || !Place || Find(Right, 0) || LevelOf(Left) == GAIN_OFF ||
        Number == MOST_SOURCES)
        return;
    mSettings.mSources[Number] = Right;
    mSettings.mOnLevels[Number] = mSettings.mOnLevels[*Place];
    mSettings.mNames[Number] = mSettings.mNames[*Place];
    mSettings.mColours[Number] = mSettings.mColours[*Place];
    InformSettings();
}

void cSourceSelectorController::NewMixerConfiguration(const cMixerConfigurationBase &)
{
    if (std::ranges::none_of(mSettings.mSources, [this](const sSource &Source) { return IsUnavailable(Source); }))
        return;
    const sSettings Former = mSettings;
    RemoveUnavailable();
    KeepCurrentSource(Former);
    InformSettings();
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
    // From here on nothing is faded. The source chosen before stays chosen wherever the new list
    // has it; otherwise the record's choice counts, unless it is a preset, which has not been
    // recalled.
    const sSettings Former = std::exchange(mSettings, Settings);
    RemoveUnavailable();
    // The zone plays on; when the mixer has its levels, too, they say what.
    const auto Place = Former.mCurrent < MOST_SOURCES && Former.mSources[Former.mCurrent].mInUse
                           ? Find(Former.mSources[Former.mCurrent], Former.mCurrent)
                           : std::nullopt;
    if (Place)
        mSettings.mCurrent = UBYTE(*Place);
    else if (IsPreset(mSettings.mCurrent))
        mSettings.mCurrent = NO_SOURCE;
    mPlaying = mSettings.mCurrent;
    InformSettings();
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
    // Callers have checked that Selected is in the list.
    mSettings.mCurrent = mPlaying = Selected;
    ReportToMIDI();
    // No fades for a preset: the levels are the recall's business.
    if (const sSource &Source = mSettings.mSources[Selected]; Source.mType == PRESET_SOURCE) {
        if (Source.mChannel != ALL_OFF)
            InformEverybody(PRESET.mId, Source.mChannel);
        return;
    }
    // With A, B and A again, selecting the third entry fades A to the third entry's level both
    // times. If the selected source is ALL_OFF, FadeTo passes it over and turns off the others,
    // which closes the zone.
    for (const sSource &Source : std::span(mSettings.mSources, std::size_t(NumberOfSources()))) {
        // A channel that is in the list twice stays on.
        if (Source == mSettings.mSources[Selected])
            FadeTo(Source, mSettings.mOnLevels[Selected], mSettings.mOnFadeTime);
        else
            FadeTo(Source, GAIN_OFF, mSettings.mOffFadeTime);
    }
}

void cSourceSelectorController::RecallBegins()
{
    using sInput = sInputSceneSafeRecallFilter;
    const std::span Inputs(mFollowers.mRecall.mFilter.mInputs, mConfiguration.GetNumberOfInputs());
    // One input whose crosspoint to this zone takes part in the recall is enough.
    mIsRecalled =
        std::ranges::any_of(Inputs, [this](const sInput &Input) { return Input[sInput::eZoneCrosspoints + mZone]; });
}

void cSourceSelectorController::SceneRecalled(UWORD Scene)
{
    // The zone may still sound like its preset: another one leaves it alone, or the unit has only got another zone.
    const bool IsRecalled = std::exchange(mIsRecalled, false);
    // The recall has changed this zone, so its former preset no longer holds; the loop below may
    // find the new one.
    if (IsRecalled && IsPreset(mSettings.mCurrent))
        mSettings.mCurrent = NO_SOURCE;
    // The undo of another zone's recall names the preset before it: this zone may have got a source since.
    const bool PlaysOn = !IsRecalled && Plays(mSettings.mCurrent);
    for (UBYTE Source = 0; Source < NumberOfSources() && !PlaysOn; ++Source) {
        if (IsPreset(Source) && mSettings.mSources[Source].mChannel == Scene)
            mSettings.mCurrent = Source;
    }
    LevelsChanged();
}

bool cSourceSelectorController::IsInMixer(const sSource &Source) const
{
    // A right zone has no levels of its own, as the left one speaks for both. Presets fail the
    // test of the type below.
    if (!Source.mInUse || Source.mChannel == ALL_OFF || IsUnavailable(Source) ||
        mConfiguration.IsZoneStereoRight(mZone))
        return false;
    return Source.mType == INPUT_SOURCE || (Source.mType == GROUP_SOURCE && Source.mChannel < cMixer::NUMBER_OF_GROUPS);
}

GAIN cSourceSelectorController::LevelOf(const sSource &Source) const
{
    if (!IsInMixer(Source))
        return GAIN_OFF;
    // The gain at the end of a fade counts, so a source is open as soon as its fade begins. A
    // group has one level for all zones.
    return Source.mType == INPUT_SOURCE ? mMixer.GetSend(Source.mChannel, mZone).mGain.mTarget
                                        : mMixer.GetLevel(cMixer::eGroup, Source.mChannel);
}

void cSourceSelectorController::FadeTo(const sSource &Source, GAIN Level, UWORD Ticks)
{
    if (!IsInMixer(Source))
        return;
    if (Source.mType == INPUT_SOURCE)
        mMixer.FadeSend(Source.mChannel, mZone, Level, Ticks);
    // A zone that is gone leaves the groups to the others.
    else if (mZone < mConfiguration.GetNumberOfZones())
        mMixer.FadeGroup(Source.mChannel, Level, Ticks);
}

bool cSourceSelectorController::IsPreset(int Source) const
{
    return Source < NumberOfSources() && mSettings.mSources[Source].mType == PRESET_SOURCE;
}

bool cSourceSelectorController::Plays(int Source) const
{
    const auto IsOpen = [this](const sSource &Of) { return LevelOf(Of) != GAIN_OFF; };
    if (Source >= NumberOfSources() || IsPreset(Source))
        return false;
    // ALL_OFF has no level to look at: it plays when no source in the list is open.
    if (mSettings.mSources[Source].mChannel == ALL_OFF)
        return std::ranges::none_of(mSettings.mSources, IsOpen);
    return IsOpen(mSettings.mSources[Source]);
}

UBYTE cSourceSelectorController::FindPlaying() const
{
    for (UBYTE Source = 0; Source < NumberOfSources(); ++Source) {
        if (Plays(Source))
            return Source;
    }
    return NO_SOURCE;
}

void cSourceSelectorController::LevelsChanged()
{
    // Runs over unused places too, so that a source that has left the list is told as off.
    for (int Source = 0; Source < MOST_SOURCES; ++Source) {
        const GAIN Level = LevelOf(mSettings.mSources[Source]);
        if (std::exchange(mLevels[Source], Level) != Level)
            Inform(PRESENT_LEVEL[Source].mId);
    }
    const UBYTE Chosen = mSettings.mCurrent;
    // The choice stands when the levels cannot contradict it: an empty list, a preset, a right
    // zone, or a source that is open. Otherwise the first open source is told, but mCurrent stays:
    // with source 2 chosen and turned down while 0 is open, 0 is told, and 2 again once it is
    // turned up.
    const bool Holds =
        NumberOfSources() == 0 || IsPreset(Chosen) || Plays(Chosen) || mConfiguration.IsZoneStereoRight(mZone);
    const UBYTE Playing = Holds ? Chosen : FindPlaying();
    if (std::exchange(mPlaying, Playing) == Playing)
        return;
    Inform(CURRENT_SOURCE.mId);
    ReportToMIDI();
}
