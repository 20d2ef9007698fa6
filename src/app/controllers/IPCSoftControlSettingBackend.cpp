/*
 * Turns one stored soft control setting into editable values and back. setFromSoftControlSetting()
 * takes the model, place and setting, and fills mValues. Edits then change mValues, and
 * ToSetting() builds a new setting from them. Both directions run through ExchangeNumbers(), so a
 * field listed there is loaded and stored alike, while texts and bytes are handled beside it. What
 * is exchanged depends on Function(), which reads mValues.mFunction, so that member must be set
 * before anything else is loaded.
 */
#include "IPCSoftControlSettingBackend.h"

#include "app/context/PickerKit.h"
#include "model/controllers/MixTarget.h"

using enum cSoftControlSetting::eSoftControlFunction;

namespace {

/// Meters with a higher number are those of zones.
constexpr int LAST_INPUT_METER = 8;
constexpr int PAGING_ZONES_GRID = 5;

// Copies what fits and drops the rest: five bytes for a target of four give a Length of 4.
// Elements of Target from Length on are left as they were. Length is a UBYTE, so the target may
// not have more than 255 elements.
template <std::size_t tSize>
void StoreBytes(const QList<int> &Bytes, UBYTE &Length, UBYTE (&Target)[tSize])
{
    Length = UBYTE(std::min(Bytes.size(), int(tSize)));
    std::copy_n(Bytes.begin(), Length, Target);
}

} // namespace

// The choice depends on mModel and mRole alone, so both must be set before this is called. The LED
// of a level sensing controller gets an empty list, without even eUnused.
QList<int> cIPCSoftControlSettingBackend::OfferedFunctions() const
{
    const bool IsSensing = mModel.mType == nSystemManagerControllers::LEVEL_SENSING_TYPE;
    const bool IsPanel = mModel.mType == nSystemManagerControllers::FRONT_PANEL_TYPE;
    const bool TakesScreen = IsPanel && isPress();
    if (IsSensing && isLED())
        return {};
    QList<int> Codes = {eUnused, eInputMute, eZoneMute, eGroupMute, eInputCrosspointMute, eZoneCrosspointMute};
    // Appends the codes from First to Last inclusive. Without a Last, std::max() makes the run end
    // at First, so one code is added. A run takes in whatever enumerators lie between its ends, so
    // a new one placed inside it is offered too.
    const auto Offer = [&](bool Wanted, int First, int Last = 0) {
        for (int Code = First; Wanted && Code <= std::max(First, Last); ++Code)
            Codes.append(Code);
    };
    // The up and down functions are for press and release alike, but not on the front panel. There
    // a press is offered the run from eInputLevel instead, and a release gets neither.
    Offer(!IsPanel && !isLED(), eInputLevelUp, eZoneCrosspointLevelDown);
    Offer(TakesScreen, eInputLevel, eZoneCrosspointLevel);
    Offer(true, eSceneRecall);
    Offer(TakesScreen, eSceneSelect);
    Offer(!isLED(), eCustomMIDIString);
    Offer(mModel.HasScreens(), eLayerChange);
    Offer(true, eAudioPlayback);
    Offer(isPress() && !IsSensing, ePaging);
    Offer(!isLED(), eCustomIPMessage);
    Offer(TakesScreen, eZoneControlSource);
    Offer(isLED(), eLevelSensing);
    Offer(isLED(), eStaticLED);
    return Codes;
}

QString cIPCSoftControlSettingBackend::functionLabelForFunctionType(int Code) const
{
    return Code == eStaticLED && mModel.IsGPIO() ? tr("Static State") : sControlFunction::OfKey(Code).mLabel;
}

/// All of the setting but its texts and bytes.
void cIPCSoftControlSettingBackend::ExchangeNumbers(auto Exchange, cSoftControlSetting &Setting)
{
    // Exchange takes the stored field first and the edited value second. LOAD or STORE decides
    // which of them is written, so the order of the arguments matters.
    const auto Range = [&](sLevelRange &Range) {
        Exchange(Range.mMinimum, mValues.mLevelMin);
        Exchange(Range.mMaximum, mValues.mLevelMax);
        Exchange(Range.mMinusInfinityAtMinimum, mValues.mMinusInfinity);
    };
    // Thresholds are kept as levels below the top of the meter.
    const auto Threshold = [&](GAIN &Stored, int &Shown) {
        // A stored 0 is shown as HIGHEST_THRESHOLD, and a stored -10 as ten below it. On loading,
        // Word is only read and Stored gets its own value back; on storing, Exchange replaces Word
        // before it is converted.
        int Word = Stored + HIGHEST_THRESHOLD;
        Exchange(Word, Shown);
        Stored = GAIN(Word - HIGHEST_THRESHOLD);
    };
    // Several functions may share one kind of data, so the branch follows mData and not the
    // function code. Kinds without numbers to exchange, such as MIDI, end in the default.
    switch (Function().mData) {
    case MUTE:
        ExchangeChannels(Exchange, Setting.mMute.mChannelA, Setting.mMute.mChannelB);
        Exchange(Setting.mMute.mMuteType, mValues.mMuteType);
        return Exchange(Setting.mMute.mInvert, mValues.mInvert);
    case SCENE:
        return Exchange(Setting.mSceneRecall.mScene, mValues.mScene);
    case LAYER:
        return Exchange(Setting.mLayer.mLayer, mValues.mLayer);
    case TRACK:
        Exchange(Setting.mAudioPlayback.mTrack, mValues.mTrack);
        return Exchange(Setting.mAudioPlayback.mPlayMode, mValues.mTrackMode);
    case SENSING:
        Exchange(Setting.mLevelSensing.mMeteringPoint, mValues.mMeter);
        // The meter has to be exchanged before this line, because Channels() looks at
        // mValues.mMeter. With meter 9 the channel goes to the ZONE entry; with meter 8 it goes
        // where the base class says.
        Exchange(Setting.mLevelSensing.mChannel, mValues.mChannels[Channels()[0]]);
        Threshold(Setting.mLevelSensing.mOnThreshold, mValues.mSwitchOn);
        Threshold(Setting.mLevelSensing.mOffThreshold, mValues.mSwitchOff);
        return Exchange(Setting.mLevelSensing.mHoldTime, mValues.mHold);
    case LEVEL:
        ExchangeChannels(Exchange, Setting.mLevel.mChannelA, Setting.mLevel.mChannelB);
        return Range(Setting.mLevel.mRange);
    case PAGING:
        // Zones beyond the unit's own mixes are not touched, in either direction.
        for (int Zone = 0; Zone < mContext.mUnit.mNumberOfMixes; ++Zone)
            Exchange(Setting.mPaging.mZones[Zone], mValues.mPagingZones[Zone]);
        return Exchange(Setting.mPaging.mInput, mValues.mChannels[INPUT]);
    case COLOUR:
        return Exchange(Setting.mStaticLED.mColour, mValues.mColour);
    case IP_MESSAGE:
        Exchange(Setting.mCustomIPMessage.mSendType, mValues.mSendType);
        return Exchange(Setting.mCustomIPMessage.mPort, mValues.mPort);
    case SOURCE:
        Exchange(Setting.mZoneControlSource.mZone, mValues.mChannels[ZONE]);
        return Range(Setting.mZoneControlSource.mRange);
    case SCENE_RANGE:
        Exchange(Setting.mSceneSelect.mFirstScene, mValues.mSceneLow);
        return Exchange(Setting.mSceneSelect.mLastScene, mValues.mSceneHigh);
    default:
        return;
    }
}

void cIPCSoftControlSettingBackend::setFromSoftControlSetting(const sControllerModel &Model, int Index, int Location,
                                                              cSoftControlSetting Setting, bool PressSetsLED)
{
    mModel = Model;
    mIndex = Index;
    mLocation = Location;
    // The caller's wish counts only for a press on a controller whose keys have LEDs. For the
    // other roles and models the flag is false, whatever was passed.
    mPressSetsLED = PressSetsLED && isPress() && CanSetLED();
    mFunctions = OfferedFunctions();
    // Starts from default values, so nothing of the setting edited before shows through in fields
    // that this function doesn't use.
    mValues = {.mFunction = Setting.mFunction};
    ExchangeNumbers(LOAD, Setting);
    // MIDI strings and IP payloads share mBytes. Has() depends on the function set above, so at
    // most the bytes of the current kind are taken.
    if (const sMIDIStringData &String = Setting.mMIDIString; Has(MIDI))
        mValues.mBytes = QList<int>(String.mBytes, String.mBytes + String.mLength);
    if (const sCustomIPMessage &Message = Setting.mCustomIPMessage; Has(IP_MESSAGE)) {
        mValues.mBytes = QList<int>(Message.mPayload, Message.mPayload + Message.mLength);
        mValues.mAddress = Message.mAddress;
    }
    Announce();
}

// Builds the setting from scratch and not from the one that was loaded. Members that the current
// function doesn't use therefore keep their defaults.
cSoftControlSetting cIPCSoftControlSettingBackend::ToSetting()
{
    cSoftControlSetting Setting;
    Setting.mFunction = cSoftControlSetting::eSoftControlFunction(mValues.mFunction);
    // The zones that this unit lacks.
    if (Has(PAGING))
        Setting.mPaging = {};
    ExchangeNumbers(STORE, Setting);
    if (sMIDIStringData &String = Setting.mMIDIString; Has(MIDI))
        StoreBytes(mValues.mBytes, String.mLength, String.mBytes);
    if (sCustomIPMessage &Message = Setting.mCustomIPMessage; Has(IP_MESSAGE)) {
        StoreBytes(mValues.mBytes, Message.mLength, Message.mPayload);
        // An address that is too long is cut, and qstrncpy() ends the text with a zero in any
        // case.
        qstrncpy(Message.mAddress, qPrintable(mValues.mAddress), sizeof Message.mAddress);
    }
    return Setting;
}

// Before holds the values from before the function was changed. A change between two level
// functions keeps channels and range and replaces just the code. Any other change to a function
// with a range starts with the full range, a track function with the first track, and a colour
// with red.
void cIPCSoftControlSettingBackend::TakeDefaults(const sValues &Before)
{
    if (Has(LEVEL) && sControlFunction::OfKey(Before.mFunction).mData == LEVEL) {
        const int Code = mValues.mFunction;
        mValues = Before;
        mValues.mFunction = Code;
    } else if (usesLevelRangeMin()) {
        mValues.mLevelMin = LOWEST_LEVEL;
        mValues.mLevelMax = HIGHEST_LEVEL;
        mValues.mMinusInfinity = true;
        mValues.mChannels[ZONE_TO] = 2;
    } else if (const auto Tracks = mContext.mTracks.All(); Has(TRACK) && !Tracks.isEmpty()) {
        // If the unit has no tracks, mTrack stays as it is.
        mValues.mTrack = Tracks.first().mUniqueIndex;
    } else if (Has(COLOUR)) {
        mValues.mColour = LED_RED;
    }
}

// Level sensing can listen to an input or to a zone, and the meter alone tells which.
// ExchangeNumbers() relies on this to find the place of the channel.
std::array<sControlFunction::eChannel, 2> cIPCSoftControlSettingBackend::Channels() const
{
    if (Has(SENSING) && mValues.mMeter > LAST_INPUT_METER)
        return {ZONE, NO_CHANNEL};
    return cSettingEditor::Channels();
}

// Functions that sMixFunction doesn't know give false. usesLevelRangeMax() is built on this, since
// a function that only lowers a level has no use for an upper end.
bool cIPCSoftControlSettingBackend::OnlyLowers() const
{
    const auto Function = sMixFunction::Of(cSoftControlSetting::eSoftControlFunction(mValues.mFunction));
    return Function && Function->mAction == sMixFunction::LEVEL_DOWN;
}

// Reports the first problem that applies, the function's own ones before those of the base class.
QString cIPCSoftControlSettingBackend::Problem() const
{
    if (Has(TRACK) && mContext.mTracks.PositionOf(mValues.mTrack) < 0)
        return tr("The unit has no such track. Choose one, or upload one under Playback.");
    if (Has(SCENE) && !mContext.mPresets.Header(mValues.mScene).mHasData)
        return tr("This preset is empty.");
    for (int Zone = 0; Has(PAGING) && Zone < nMixer::MOST_MIXES; ++Zone) {
        const cKnownChannel &Known = mContext.mChannels.mZones[Zone];
        // A right zone is valid only together with its left one. If zones 5 and 6 are a pair and
        // only 6 is set, the text names zone 6. Reading Zone - 1 relies on the first zone never
        // being a right one.
        if (mValues.mPagingZones[Zone] && (!Known.Exists() || (Known.IsRight() && !mValues.mPagingZones[Zone - 1])))
            return tr("Zone %1 is gone or has joined a stereo pair, so it is not paged. Choose the zones again.")
                .arg(Zone + 1);
    }
    return cSettingEditor::Problem();
}

// Takes the bytes at full length; those beyond the message's room are dropped in ToSetting().
void cIPCSoftControlSettingBackend::setMIDI(const QList<int> &Bytes)
{
    mValues.mBytes = Bytes;
    WriteBack();
}

// Turning this on writes the setting back, so that the LED can take over the press at once.
// Turning it off just announces the change and leaves the LED's setting as it is.
void cIPCSoftControlSettingBackend::setPressSetsLED(bool Sets)
{
    if (std::exchange(mPressSetsLED, Sets) != Sets)
        Sets ? WriteBack() : Announce();
}

QObject *cIPCSoftControlSettingBackend::createTrackGridSelection()
{
    return mContext.mTracks.CreateGridSelection(this, eTrackGrid, mValues.mTrack);
}

QObject *cIPCSoftControlSettingBackend::createPagingZonesGridSelection()
{
    auto *const Picker = NewPicker({.mGridType = PAGING_ZONES_GRID,
                                    .mSelectionMode = eChangeSeveral,
                                    .mTitle = tr("Select Paging Zone Channels"),
                                    .mResultObject = this});
    AddChannelPage(*Picker, mContext.mChannels.mZones, {.mBorders = false},
                   [this](const cKnownChannel &Zone, sGridSelectionItem &Item) {
                       // The picker shows the present choice, and its answer comes back through
                       // gridItemsChanged().
                       Item.mSelected = mValues.mPagingZones[Zone.Number()];
                   });
    return Picker;
}

// Zones and Paged run in parallel; where Paged is shorter, value() gives false. Zones that aren't
// in the list keep their state until the second pass.
void cIPCSoftControlSettingBackend::gridItemsChanged(int, const QList<int> &Zones, const QList<bool> &Paged)
{
    for (int i = 0; i < Zones.size(); ++i)
        mValues.mPagingZones[Zones[i]] = Paged.value(i);
    // Makes the choice consistent: missing zones are dropped and a right zone copies its left one.
    // If indexes 2 and 3 are a pair and 2 was chosen, 3 becomes true as well. Going upwards means
    // that the left zone is settled before the right one reads it.
    for (int Zone = 0; Zone < nMixer::MOST_MIXES; ++Zone) {
        const cKnownChannel &Known = mContext.mChannels.mZones[Zone];
        mValues.mPagingZones[Zone] = Known.Exists() && mValues.mPagingZones[Known.IsRight() ? Zone - 1 : Zone];
    }
    WriteBack();
}
