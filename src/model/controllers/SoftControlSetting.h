#pragma once

#include "base/Fields.h"

#include <type_traits>

class cZuNetMessage;

struct sMuteData {
    enum eMuteType : UBYTE { eToggle = 0, eMute = 1, eUnmute = 2 };

    /// Of a crosspoint A is where the signal comes from, B the zone that it goes to.
    UBYTE mChannelA;
    UBYTE mChannelB;
    eMuteType mMuteType;
    bool mInvert;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.template FieldAs<UBYTE>(Record.mMuteType);
        Fields.Field(Record.mChannelA, Record.mChannelB, Record.mInvert);
    }
};

struct sSceneRecallData {
    UWORD mScene;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mScene); }
};

struct sMIDIStringData {
    UBYTE mLength;
    UBYTE mBytes[50];

    static void Fields(auto &Record, auto &Fields) { Fields.CountedBytes(Record.mLength, Record.mBytes); }
};

struct sLayerData {
    UBYTE mLayer;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mLayer); }
};

struct sAudioPlaybackData {
    UWORD mTrack;
    UBYTE mPlayMode;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mTrack, Record.mPlayMode); }
};

struct sLevelSensingData {
    /// An eMeterType.
    UBYTE mMeteringPoint;
    UBYTE mChannel;
    GAIN mOnThreshold;
    GAIN mOffThreshold;
    UWORD mHoldTime;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mMeteringPoint, Record.mChannel);
        Fields.Field(Record.mOnThreshold, Record.mOffThreshold, Record.mHoldTime);
    }
};

/// Gain words of the mixer.
struct sLevelRange {
    UWORD mMinimum;
    UWORD mMaximum;
    bool mMinusInfinityAtMinimum;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mMinimum, Record.mMaximum, Record.mMinusInfinityAtMinimum);
    }
};

struct sLevelData {
    /// The two channels mean the same as those of a mute.
    UBYTE mChannelA;
    UBYTE mChannelB;
    sLevelRange mRange;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mChannelA, Record.mChannelB, Record.mRange); }
};

struct sPagingData {
    UBYTE mInput;
    bool mZones[64];

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mInput, Record.mZones); }
};

struct sStaticLEDData {
    UBYTE mColour;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mColour); }
};

/// Bytes for a host in the network.
struct sCustomIPMessage {
    enum eSendType : UBYTE { eTCP = 0, eUDP = 1 };

    eSendType mSendType;
    /// Dotted IPv4, with its NUL.
    char mAddress[16];
    UWORD mPort;
    UBYTE mLength;
    UBYTE mPayload[50];

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.template FieldAs<UBYTE>(Record.mSendType);
        Fields.Text(Record.mAddress);
        Fields.Field(Record.mPort);
        Fields.CountedBytes(Record.mLength, Record.mPayload);
    }
};

struct sZoneControlSourceData {
    UBYTE mZone;
    sLevelRange mRange;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mZone, Record.mRange); }
};

struct sSceneSelectData {
    UWORD mFirstScene;
    UWORD mLastScene;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mFirstScene, Record.mLastScene); }
};

/// What a button does or an LED shows: a function and its data. Units keep settings in stored memory as they are, so
/// any function number and any data must be safe to use.
class cSoftControlSetting {
public:
    enum eSoftControlFunction : UBYTE {
        eUnused = 0,
        eInputMute = 1,
        eZoneMute = 2,
        eSceneRecall = 3,
        eCustomMIDIString = 4,
        eLayerChange = 5,
        eAudioPlayback = 6,
        eGroupMute = 7,
        eLevelSensing = 8,
        eInputCrosspointMute = 9,
        eZoneCrosspointMute = 10,
        eInputLevelUp = 11,
        eInputLevelDown = 12,
        eZoneLevelUp = 13,
        eZoneLevelDown = 14,
        eGroupLevelUp = 15,
        eGroupLevelDown = 16,
        eInputCrosspointLevelUp = 17,
        eInputCrosspointLevelDown = 18,
        eZoneCrosspointLevelUp = 19,
        eZoneCrosspointLevelDown = 20,
        ePaging = 21,
        eStaticLED = 22,
        eCustomIPMessage = 23,
        eInputLevel = 24,
        eZoneLevel = 25,
        eGroupLevel = 26,
        eInputCrosspointLevel = 27,
        eZoneCrosspointLevel = 28,
        eZoneControlSource = 29,
        eSceneSelect = 30,
    };

    static constexpr int MAX_MESSAGE_LENGTH = 72;

    /// Gives the message the setting as its data, in the length that the longest setting of this function has.
    void SetLengthAndPackMessage(cZuNetMessage &Message) const;
    int GetMessageLength() const;
    /// Both move the offset behind the setting.
    void PackMessage(cZuNetMessage &Message, int &Offset) const;
    /// False, with nothing changed, for a short message or data of another version. An unknown function is taken,
    /// without data.
    bool FromMessage(const cZuNetMessage &Message, int &Offset);

    /// Settings with an unknown function are never equal.
    bool operator==(const cSoftControlSetting &Other) const;
    /// Whether an LED can show the state of the function.
    bool ValidForLED() const;
    /// Whether an LED with that setting shows what this one does; for a function without a state, whether it is unused.
    bool MatchesLED(const cSoftControlSetting &LED) const;

    /// For another function than the one with that data: an error trace and zeros.
    sMuteData GetMuteData() const { return GetData<sMuteData>("Mute Data"); }
    sSceneRecallData GetSceneRecallData() const { return GetData<sSceneRecallData>("Scene Recall Data"); }
    sMIDIStringData GetSoftSwitchMIDIStringData() const { return GetData<sMIDIStringData>("MIDI String Data"); }
    sLayerData GetLayerData() const { return GetData<sLayerData>("Layer Data"); }
    sAudioPlaybackData GetAudioPlaybackData() const { return GetData<sAudioPlaybackData>("Audio Playback Data"); }
    sLevelSensingData GetLevelSensingData() const { return GetData<sLevelSensingData>("Level Sensing Data"); }
    sLevelData GetLevelData() const { return GetData<sLevelData>("Level Data"); }
    sPagingData GetPagingData() const { return GetData<sPagingData>("Paging"); }
    sStaticLEDData GetStaticLEDData() const { return GetData<sStaticLEDData>("Static LED"); }
    sCustomIPMessage GetCustomIPMessage() const { return GetData<sCustomIPMessage>("Custom IP Message"); }
    sZoneControlSourceData GetZoneControlSourceData() const
    {
        return GetData<sZoneControlSourceData>("ZONE_CONTROL_SOURCE");
    }
    sSceneSelectData GetSceneSelectData() const { return GetData<sSceneSelectData>("SCENE_SELECT"); }

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.template FieldAs<UBYTE>(Record.mFunction);
        VisitData(Record, [&](auto &Data) {
            Fields.Version(1, "Version Mismatch");
            Fields.Field(Data);
        });
    }

    eSoftControlFunction mFunction = eUnused;
    /// Only the data of the function mean something.
    union {
        sCustomIPMessage mCustomIPMessage = {};
        sMuteData mMute;
        sSceneRecallData mSceneRecall;
        sMIDIStringData mMIDIString;
        sLayerData mLayer;
        sAudioPlaybackData mAudioPlayback;
        sLevelSensingData mLevelSensing;
        sLevelData mLevel;
        sPagingData mPaging;
        sStaticLEDData mStaticLED;
        sZoneControlSourceData mZoneControlSource;
        sSceneSelectData mSceneSelect;
    };

private:
    /// Calls Visit with the data of the function, if it has any.
    static void VisitData(auto &Setting, auto Visit)
    {
        switch (Setting.mFunction) {
        case eUnused:
            return;
        case eInputMute:
        case eZoneMute:
        case eGroupMute:
        case eInputCrosspointMute:
        case eZoneCrosspointMute:
            return Visit(Setting.mMute);
        case eSceneRecall:
            return Visit(Setting.mSceneRecall);
        case eCustomMIDIString:
            return Visit(Setting.mMIDIString);
        case eLayerChange:
            return Visit(Setting.mLayer);
        case eAudioPlayback:
            return Visit(Setting.mAudioPlayback);
        case eLevelSensing:
            return Visit(Setting.mLevelSensing);
        case eInputLevelUp:
        case eInputLevelDown:
        case eZoneLevelUp:
        case eZoneLevelDown:
        case eGroupLevelUp:
        case eGroupLevelDown:
        case eInputCrosspointLevelUp:
        case eInputCrosspointLevelDown:
        case eZoneCrosspointLevelUp:
        case eZoneCrosspointLevelDown:
        case eInputLevel:
        case eZoneLevel:
        case eGroupLevel:
        case eInputCrosspointLevel:
        case eZoneCrosspointLevel:
            return Visit(Setting.mLevel);
        case ePaging:
            return Visit(Setting.mPaging);
        case eStaticLED:
            return Visit(Setting.mStaticLED);
        case eCustomIPMessage:
            return Visit(Setting.mCustomIPMessage);
        case eZoneControlSource:
            return Visit(Setting.mZoneControlSource);
        case eSceneSelect:
            return Visit(Setting.mSceneSelect);
        }
    }

    template <class tData>
    tData GetData(const char *Name) const
    {
        tData Found = {};
        bool IsFound = false;
        VisitData(*this, [&](const auto &Data) {
            if constexpr (std::is_same_v<decltype(Data), const tData &>) {
                Found = Data;
                IsFound = true;
            }
        });
        if (!IsFound)
            ERR_TRACE("Invalid request for %s in SoftControlSetting", Name);
        return Found;
    }
};

static_assert(std::is_trivially_copyable_v<cSoftControlSetting>);
