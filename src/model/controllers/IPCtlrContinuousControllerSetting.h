#pragma once

#include "base/Fields.h"

class cZuNetMessage;

enum class eIPCtlrContinuousControllerFunction : UBYTE {
    eUnused = 0,
    eInputLevel = 1,
    eZoneLevel = 2,
    eZoneControlSource = 3,
    eSceneSelect = 4,
    eGroupLevel = 5,
    eInputCrosspointLevel = 6,
    eZoneCrosspointLevel = 7,
};

/// What a rotary of a wall controller sets.
class cIPCtlrContinuousControllerSetting {
public:
    static constexpr UBYTE CURRENT_VERSION = 1;

    void Reset() { *this = {}; }
    bool operator==(const cIPCtlrContinuousControllerSetting &) const = default;

    static constexpr int GetSizeofData() { return 12; }
    void SetLengthAndPackMessage(cZuNetMessage &Message) const;
    /// Both move the offset behind the setting.
    void PackMessage(cZuNetMessage &Message, int &Offset) const;
    /// False, with nothing changed, for a short message. Another version is traced, and taken.
    bool FromMessage(const cZuNetMessage &Message, int &Offset);

    static void Fields(auto &Record, auto &Fields)
    {
        UBYTE Version = CURRENT_VERSION;
        Fields.Field(Version);
        if (Version != CURRENT_VERSION)
            ERR_TRACE("Version number mismatch, Version  = %d", Version);
        Fields.template FieldAs<UBYTE>(Record.mFunction);
        Fields.Field(Record.mChannelA, Record.mChannelB, Record.mRangeMinimum, Record.mRangeMaximum);
        Fields.Field(Record.mMinusInfinityAtMinimum, Record.mSourceZone);
        Fields.Field(Record.mAudioTaper, Record.mShowValuesOnDisplay);
    }

    eIPCtlrContinuousControllerFunction mFunction = eIPCtlrContinuousControllerFunction::eUnused;
    /// Of a crosspoint A is where the signal comes from, B the zone that it goes to.
    UBYTE mChannelA = 0;
    UBYTE mChannelB = 0;
    /// Gain words, or scene numbers times 100.
    UWORD mRangeMinimum = 0;
    UWORD mRangeMaximum = 0xFFFF;
    bool mMinusInfinityAtMinimum = false;
    /// The zone whose source is chosen.
    UBYTE mSourceZone = 0;
    bool mAudioTaper = false;
    bool mShowValuesOnDisplay = false;
};
