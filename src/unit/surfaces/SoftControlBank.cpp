/*
 * Keeps the settings of a surface's keys and LEDs in stored memory and builds the soft controls of
 * the layer in force from them. Key messages go through SetKey to the key's two switches; new
 * settings, from a message or a status record, go through SetSetting, which stores them before it
 * replaces the controls. The constructor builds no controls, so CreateControls has to follow it.
 * Several methods share mSendMessage, so it must be filled right before it is sent.
 */
#include "SoftControlBank.h"

#include "base/FormatText.h"
#include "model/controllers/MixTarget.h"

using enum sSoftControlPlace::eRole;

namespace {

constexpr UBYTE STATUS_VERSION = 1;

/// Behind an unknown function nobody knows where the next setting begins.
cUnitSoftControlSetting ReadSetting(cFieldReader &Reader)
{
    // The setting is returned even when it was refused, so callers must ask the reader whether it
    // is complete before they use it.
    cUnitSoftControlSetting Setting;
    Reader.Field(Setting);
    if (Setting.mFunction > cSoftControlSetting::eSceneSelect) {
        ERR_TRACE("Unknown soft control number");
        Reader.Refuse();
    }
    return Setting;
}

bool SetsMuteOn(const cSoftControlSetting &Setting)
{
    const auto Function = sMixFunction::Of(Setting.mFunction);
    return Function && Function->mAction == sMixFunction::MUTE && Setting.mMute.mMuteType == sMuteData::eMute;
}

void MendFlagsOf(cSoftControlSetting &Setting)
{
    // The function decides which field holds a flag, so it is looked at first. A function number
    // beyond the known ones leaves nothing to mend, and the setting falls back to the default.
    const auto Function = sMixFunction::Of(Setting.mFunction);
    if (Function && Function->mAction == sMixFunction::MUTE)
        MendFlags(Setting.mMute.mInvert);
    else if (Function)
        MendFlags(Setting.mLevel.mRange.mMinusInfinityAtMinimum);
    else if (Setting.mFunction == cSoftControlSetting::eZoneControlSource)
        MendFlags(Setting.mZoneControlSource.mRange.mMinusInfinityAtMinimum);
    else if (Setting.mFunction == cSoftControlSetting::ePaging)
        MendFlags(Setting.mPaging.mZones);
    else if (Setting.mFunction > cSoftControlSetting::eSceneSelect)
        Setting = {};
}

} // namespace

cSoftControlBank::cSoftControlBank(cNetObject &Owner, cStoredBlock &Block, const cMixerConfigurationBase &Configuration,
                                   sOptions Options)
    : cObjectPart(Owner, 0),
      mOptions(std::move(Options)), mSurface{Configuration, mParameters.mLayers > 1 ? Owner.GetName() : "",
                                             mOptions.mPanel, mOptions.mIsSensor},
      mSettings(Block.Take<cUnitSoftControlSetting>(IndexOf({.mLayer = mParameters.mLayers}))), mKeys(mParameters.mKeys)
{
    // The index of the first place behind the last layer is also the number of all settings.
    std::for_each_n(mSettings, IndexOf({.mLayer = mParameters.mLayers}), MendFlagsOf);
}

int cSoftControlBank::IndexOf(sSoftControlPlace Place) const
{
    // The order in stored memory: by layer, then role, then key. With three roles and ten keys,
    // key 4 of role 2 in layer 1 has index (1 * 3 + 2) * 10 + 4 = 54. Roles that the surface lacks
    // and keys that do not work have their places too.
    return (Place.mLayer * int(std::size(sSoftControlPlace::ROLES)) + Place.mRole) * mParameters.mKeys + Place.mKey;
}

bool cSoftControlBank::HandleMessage(const cZuNetMessage &Message)
{
    if (const auto Key = mParameters.KeyStates().IndexOf(Message.mMethod)) {
        KeyMessage(*Key, Message);
    } else if (mParameters.LEDStates().IndexOf(Message.mMethod)) {
        // The state is not kept here, only passed on: GetLEDState asks the LED's object.
        mObject.InformOtherObjects(Message);
    } else if (const auto Place = mParameters.PlaceOf(Message.mMethod)) {
        cFieldReader Reader(Message.mData.get(), Message.mLength);
        const cSoftControlSetting Setting = ReadSetting(Reader);
        // A damaged setting is neither stored nor passed on.
        if (Reader.Complete()) {
            SetSetting(*Place, Setting);
            mObject.InformOtherObjects(Message);
        } else {
            ERR_TRACE("Damaged soft control setting for \"%s\"", mObject.GetName());
        }
    } else {
        return false;
    }
    return true;
}

void cSoftControlBank::KeyMessage(int Key, const cZuNetMessage &Message)
{
    UBYTE State = 0;
    if (!Message.GetValues(State))
        return;
    // LEDs also repeat themselves.
    if (!mOptions.mIsSensor || (State != 0) != IsHeld(Key))
        SetKey(Key, State != 0, Message.mConnectionId);
    // Passed on even when the key took no notice of it.
    mObject.InformOtherObjects(Message);
    // Its connection has ended while it waited.
    if (Message.mConnectionId == INVALID_CONNECTION)
        ConnectionTerminated(INVALID_CONNECTION);
}

bool cSoftControlBank::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    // The branch that fits fills mSendMessage, and SendTo below delivers it. On false nothing has
    // been sent.
    if (const auto Key = mParameters.KeyStates().IndexOf(SourceMethod))
        mSendMessage.SetValues(IsHeld(*Key));
    else if (const auto LED = mParameters.LEDStates().IndexOf(SourceMethod))
        mSendMessage.SetValues(mOptions.mPlainLEDs ? UBYTE(GetLEDState(*LED) != LED_OFF) : GetLEDState(*LED));
    else if (const auto Place = mParameters.PlaceOf(SourceMethod))
        GetSetting(*Place).SetLengthAndPackMessage(mSendMessage);
    else
        return false;
    SendTo(ConnectionId, Handle, DestinationMethod);
    return true;
}

void cSoftControlBank::SetKey(int Key, bool Down, UWORD ConnectionId)
{
    if (Key < 0 || Key >= mOptions.mWorkingKeys)
        return;
    // Noted before anything can return, so that IsHeld is right even for a release that is
    // ignored.
    mKeys[Key].mHeldOver = Down ? std::optional(ConnectionId) : std::nullopt;
    // Paging ends by itself: what else its release does, such as a preset, is for the hand.
    mKeys[Key].mIsHeldToSpeak = Down && IsTalkKey(Key) && SetsMuteOn(GetSetting({RELEASE, Key, mLayer}));
    // A press clears the flag as well, so that it can swallow no later release than the one it was
    // set for.
    if (std::exchange(mKeys[Key].mIgnoresRelease, false) && !Down)
        return;
    if (Down && mOptions.mKeyPressed)
        mOptions.mKeyPressed(Key);
    // Both switches hear of press and release; each was told when it was created which of the two
    // it acts on.
    for (const auto &Switch : mKeys[Key].mSwitches) {
        if (Switch)
            Switch->SwitchStateChanged(Down);
    }
}

void cSoftControlBank::ConnectionTerminated(UWORD ConnectionId)
{
    for (int Key = 0; Key < mOptions.mWorkingKeys; ++Key) {
        if (mKeys[Key].mHeldOver != ConnectionId)
            continue;
        // Deleting the switches ends what they keep going. The release switch is not run, except
        // to close a microphone, so no preset is recalled because a connection broke.
        Replace(PRESS, Key);
        mKeys[Key].mHeldOver.reset();
        // Filled only after Replace, which may use mSendMessage for the LED.
        mSendMessage.SetValues(false);
        InformEverybodyOf(mParameters.KeyStates()[Key].mId);
    }
}

bool cSoftControlBank::SetLayer(int Layer)
{
    if (Layer < 0 || Layer >= mParameters.mLayers)
        return false;
    // The layer changes first, because Replace and ReplaceLED build from the settings of mLayer.
    // The switches are still those of the former layer until they are replaced.
    const int Former = std::exchange(mLayer, Layer);
    for (int Key = 0; Key < mOptions.mWorkingKeys; ++Key) {
        // A key that is the same in both layers goes on, as does its announcement.
        if (GetSetting({PRESS, Key, Former}) != GetSetting({PRESS, Key, Layer}) ||
            GetSetting({RELEASE, Key, Former}) != GetSetting({RELEASE, Key, Layer})) {
            // What the key has open would stay so: its release means nothing in the new layer.
            if (const auto &Release = mKeys[Key].mSwitches[RELEASE];
                Release && IsHeld(Key) && !mKeys[Key].mIgnoresRelease && SetsMuteOn(GetSetting({RELEASE, Key, Former})))
                Release->SwitchStateChanged(false);
            Replace(PRESS, Key);
            // The new switches never saw the press, so the release that is still to come must not
            // reach them.
            mKeys[Key].mIgnoresRelease = IsHeld(Key);
        }
        // Done for every key, as the LED's own setting may differ even where the key's functions
        // are the same.
        ReplaceLED(Key);
    }
    return true;
}

bool cSoftControlBank::IsTalkKey(int Key) const
{
    using enum cSoftControlSetting::eSoftControlFunction;
    const auto &Press = GetSetting({PRESS, Key, mLayer}), &Release = GetSetting({RELEASE, Key, mLayer});
    // Apart from paging, only a pair of mutes can make a talk key.
    if (Press.mFunction != eInputMute && Press.mFunction != eInputCrosspointMute)
        return Press.mFunction == ePaging;
    // Press opens and release closes the same channel. Unmuting channel 3 and muting channel 3 is
    // a talk key; muting channel 4 on release is not.
    return Release.mFunction == Press.mFunction && Release.mMute.mChannelA == Press.mMute.mChannelA &&
           Press.mMute.mMuteType == sMuteData::eUnmute && Release.mMute.mMuteType == sMuteData::eMute;
}

bool cSoftControlBank::IsLayerEmpty() const
{
    return std::ranges::all_of(PlacesOfStatus(mLayer, mOptions.mWorkingKeys), [this](sSoftControlPlace Place) {
        return Place.mRole == LED || GetSetting(Place).mFunction == cSoftControlSetting::eUnused;
    });
}

void cSoftControlBank::StoreSetting(sSoftControlPlace Place, const cSoftControlSetting &Setting)
{
    // Only writes to memory: no control is replaced and nobody is informed.
    mSettings[IndexOf(Place)] = {Setting};
}

/// False when it is the setting that the place has.
bool cSoftControlBank::SetSetting(sSoftControlPlace Place, const cSoftControlSetting &Setting)
{
    // An equal setting must not disturb a control that is at work.
    if (Setting == GetSetting(Place))
        return false;
    StoreSetting(Place, Setting);
    // For another layer storing is enough: SetLayer builds from it later.
    if (Place.mLayer == mLayer && Place.mKey < mOptions.mWorkingKeys)
        Replace(Place.mRole, Place.mKey);
    return true;
}

void cSoftControlBank::CreateControls()
{
    for (int Key = 0; Key < mOptions.mWorkingKeys; ++Key) {
        for (const auto Role : {PRESS, RELEASE}) {
            const auto &Switch = mKeys[Key].mSwitches[Role];
            // What still fits goes on undisturbed. A missing switch is tried again, since its
            // setting may have become valid with the new configuration.
            if (!Switch || !Switch->Outlives() || !GetSetting({Role, Key, mLayer}).ValidateSoftControl(mSurface))
                ReplaceSwitch(Role, Key);
        }
        if (!GetLED(Key) || !GetLED(Key)->Outlives(mSurface.mConfiguration))
            ReplaceLED(Key);
    }
}

void cSoftControlBank::Replace(sSoftControlPlace::eRole Role, int Key)
{
    if (Role != LED) {
        // Who speaks would be heard on.
        if (const auto &Release = mKeys[Key].mSwitches[RELEASE];
            std::exchange(mKeys[Key].mIsHeldToSpeak, false) && Release)
            Release->SwitchStateChanged(false);
        // Both are built anew even when only one setting has changed.
        ReplaceSwitch(PRESS, Key);
        ReplaceSwitch(RELEASE, Key);
    }
    // An LED for paging is given the name of the press control, so it comes after that one.
    if (Role == LED || GetSetting({LED, Key, mLayer}).mFunction == cSoftControlSetting::ePaging)
        ReplaceLED(Key);
}

std::string cSoftControlBank::NameOf(sSoftControlPlace Place) const
{
    constexpr const char *OF_ROLES[] = {" Soft Switch Press", " Soft Switch Release", " Soft LED"};
    // Keys count from 1 here. The layer is not part of the name, so the controls of two layers can
    // be called the same.
    return FormatText("%s%s %02d - Type = %02d", mOptions.mLabel.c_str(),
                      mParameters.Has(RELEASE) ? OF_ROLES[Place.mRole] : "", Place.mKey + 1,
                      GetSetting(Place).mFunction);
}

void cSoftControlBank::ReplaceSwitch(sSoftControlPlace::eRole Role, int Key)
{
    auto &Switch = mKeys[Key].mSwitches[Role];
    // Told while the switch still exists, so that whoever points to it can let go.
    if (Switch && mOptions.mSwitchGoes)
        mOptions.mSwitchGoes(*Switch);
    // The new one may have the same name.
    Switch.reset();
    const sSoftControlPlace Place = {Role, Key, mLayer};
    Switch = GetSetting(Place).CreateSoftControl({NameOf(Place), Role == PRESS}, mSurface);
}

void cSoftControlBank::ReplaceLED(int Key)
{
    if (!mParameters.Has(LED))
        return;
    const sSoftControlPlace Place = {LED, Key, mLayer}, Press = {PRESS, Key, mLayer};
    const sLinkEnd Target = {mObject.GetName(), mParameters.LEDStates()[Key].mId};
    const bool Pages = GetSetting(Press).mFunction == cSoftControlSetting::ePaging;
    mKeys[Key].mLED.reset();
    mKeys[Key].mLED = GetSetting(Place).CreateSoftLED({NameOf(Place), Target}, mSurface, Pages ? NameOf(Press) : "");
    // Without an object nobody would turn the LED off. The surface sends this to its own LED
    // parameter, and HandleMessage passes it on.
    if (!GetLED(Key)) {
        mSendMessage.SetValues(UBYTE(LED_OFF));
        SendTo(LOCAL_CONNECTION, mObject.GetHandle(), Target.mParameter);
    }
    if (mOptions.mLEDReplaced)
        mOptions.mLEDReplaced(Key);
}

std::vector<sSoftControlPlace> cSoftControlBank::PlacesOfStatus(int Layer, int Keys) const
{
    std::vector<sSoftControlPlace> Places;
    // For two keys the order is press 0, release 0, press 1, release 1, LED 0, LED 1. This is the
    // order of the record, not that of IndexOf; changing it would make existing records
    // unreadable.
    for (int Key = 0; Key < Keys; ++Key)
        Places.insert(Places.end(), {{PRESS, Key, Layer}, {RELEASE, Key, Layer}});
    for (int Key = 0; Key < Keys; ++Key)
        Places.push_back({LED, Key, Layer});
    std::erase_if(Places, [this](sSoftControlPlace Place) { return !mParameters.Has(Place.mRole); });
    return Places;
}

void cSoftControlBank::WriteLayer(cFieldWriter &Status, int Layer) const
{
    for (const sSoftControlPlace Place : PlacesOfStatus(Layer, mOptions.mWorkingKeys))
        Status.Field(GetSetting(Place));
}

cSoftControlBank::tSettings cSoftControlBank::ReadLayer(cFieldReader &Status) const
{
    // Every layer has the same number of places, so layer 0 can stand for whichever is read.
    tSettings Settings(PlacesOfStatus(0, mOptions.mWorkingKeys).size());
    std::ranges::generate(Settings, [&] { return ReadSetting(Status); });
    return Settings;
}

void cSoftControlBank::ApplyLayer(int Layer, const tSettings &Settings)
{
    // Needs one setting for each place, in the same order.
    auto Setting = Settings.begin();
    for (const sSoftControlPlace Place : PlacesOfStatus(Layer, mOptions.mWorkingKeys)) {
        const bool *const Recalled = Place.mRole == LED ? mOptions.mRecalledLEDs : mOptions.mRecalledKeys;
        // Press and release share the flag of their key. SetSetting runs only where the flag
        // allows it, and only a real change is announced.
        if ((!Recalled || Recalled[Place.mKey]) && SetSetting(Place, *Setting)) {
            // Packed after SetSetting, because replacing an LED may overwrite mSendMessage.
            Setting->SetLengthAndPackMessage(mSendMessage);
            InformEverybodyOf(mParameters.Setting(Place).mId);
        }
        // Also moves on past places that were left alone, or all later ones would get the wrong
        // setting.
        ++Setting;
    }
}

void cSoftControlBank::Clear()
{
    ApplyLayer(0, tSettings(PlacesOfStatus(0, mOptions.mWorkingKeys).size()));
}

void cSoftControlBank::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION);
    WriteLayer(Status, 0);
}

void cSoftControlBank::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    Reader.Version(STATUS_VERSION, "Version number mismatch, Version  = %d");
    if (!Reader.Complete())
        return;
    tSettings Found;
    // The record does not say how many keys it has, so everything is read and the number follows
    // from the count.
    while (Reader.BytesLeft() > 0)
        Found.push_back(ReadSetting(Reader));
    // Another model's surface may have more keys, or fewer.
    const auto Places = PlacesOfStatus(0, int(Found.size() / PlacesOfStatus(0, 1).size()));
    // With press, release and LED for each key, 30 settings make ten keys. 31 also give ten, whose
    // 30 places do not match, so the record is refused, as is an empty one.
    if (!Reader.Complete() || Places.empty() || Places.size() != Found.size()) {
        ERR_TRACE("Damaged soft control setting for \"%s\"", mObject.GetName());
        return;
    }
    tSettings Settings;
    for (const sSoftControlPlace Place : PlacesOfStatus(0, mOptions.mWorkingKeys)) {
        // Matched by place and not by position: in a record of twelve keys LED 0 is setting 24, on
        // a surface of ten it is number 20.
        const auto Same = std::ranges::find(Places, Place);
        if (Same != Places.end())
            Settings.push_back(Found[std::size_t(Same - Places.begin())]);
        else
            Settings.push_back(Recall ? GetSetting(Place) : cUnitSoftControlSetting());
    }
    ApplyLayer(0, Settings);
}
