#pragma once

#include "Object.h"

#include <QObject>

#include <type_traits>
#include <vector>

/// The words that units, soft controls and pages use for playing.
class cPlayback {
    Q_GADGET

public:
    enum eChannel : UBYTE { Mono1, Mono2 };
    Q_ENUM(eChannel)
    enum ePlaybackState : UBYTE { Playing, Paused, Idle };
    Q_ENUM(ePlaybackState)
};

/// The unit's store of audio tracks, and what plays them.
namespace nPlayback {

inline constexpr sObject OBJECT{"Playback Manager", 12};

/// A track's file is called "00003 - Intro.wav", on the unit and in a backup.
inline constexpr int NUMBER_DIGITS = 5;
inline constexpr int NAME_POSITION = 8;

/// The further packets of a new track, and all packets of one that the unit sends.
inline constexpr UWORD M_TRACK_PACKET = 0x100;
/// A track's number.
inline constexpr UWORD M_DELETE_TRACK = 0x101;
inline constexpr UWORD M_DELETE_ALL_TRACKS = 0x102;

/// sTrackList.
inline constexpr sRecordParameter TRACK_LIST{0x1000};
/// A track plays on one of two mono channels.
inline constexpr sFlagParameter SPLIT_MONO{0x1001};
/// sSlotState, for each slot.
inline constexpr sRecordParameter SLOT_STATE{0x1002};
/// sDiskUsage.
inline constexpr sRecordParameter DISK_USAGE{0x1003};
/// sSceneTrack: what a scene starts to which this object is added next.
inline constexpr sRecordParameter SCENE_TRACK{0x1004};
/// Only passed on, between soft controls.
inline constexpr sRecordParameter SOFT_CONTROLS{0x1005};
/// sStartPlaying.
inline constexpr sRecordParameter START_PLAYING{0x1006};
/// sStateRequest.
inline constexpr sRecordParameter REQUEST_STATE{0x1007};
/// A track's number. Answered with its file, or with an empty M_TRACK_PACKET when there is none.
inline constexpr sRecordParameter SEND_TRACK{0x1008};
/// A track out of a backup: its file's name carries its number.
inline constexpr sRecordParameter RESTORED_TRACK_PACKET{0x1009};
inline constexpr sRecordParameter RESTORED_TRACK_HEADER{0x100A};
/// The first packet of a track that the unit gives a number.
inline constexpr sRecordParameter NEW_TRACK_HEADER{0x100B};

inline constexpr UWORD NO_TRACK = 0;
inline constexpr UWORD HIGHEST_TRACK = 32767;
/// In bytes; no file system takes more.
inline constexpr std::size_t MAX_NAME_LENGTH = 1024;

struct sTrack {
    UWORD mNumber = NO_TRACK;
    std::string mName;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mNumber);
        Fields.TerminatedText(Record.mName, MAX_NAME_LENGTH);
    }
};

struct sTrackList {
    std::vector<sTrack> mTracks;

    template <class tRecord>
    static void Fields(tRecord &Record, auto &Fields)
    {
        auto Count = UWORD(Record.mTracks.size());
        Fields.Field(Count);
        if constexpr (!std::is_const_v<tRecord>)
            Record.mTracks.resize(Count);
        for (auto &Track : Record.mTracks)
            Fields.Field(Track);
    }
};

struct sSlotState {
    UBYTE mSlot = 0;
    UWORD mTrack = NO_TRACK;
    UBYTE mChannel = cPlayback::Mono1;
    UBYTE mState = cPlayback::Idle;
    std::string mName = {};

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mSlot, Record.mTrack, Record.mChannel, Record.mState);
        Fields.TerminatedText(Record.mName, MAX_NAME_LENGTH);
    }
};

/// The room that tracks take and leave, in kilobytes. A unit with less than the reserve on its disk has 0 available.
struct sDiskUsage {
    static constexpr SLONG RESERVE = 50000;

    SLONG mUsed = 0;
    SLONG mAvailable = 1;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mUsed, Record.mAvailable); }
};

struct sSceneTrack {
    UWORD mTrack = NO_TRACK;
    UBYTE mChannel = cPlayback::Mono1;

    bool operator==(const sSceneTrack &) const = default;
    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mTrack, Record.mChannel); }
};

/// What scenes hold, behind a byte with STATUS_VERSION.
struct sStatus {
    sSceneTrack mSceneTrack;
    bool mSplitMono = false;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mSceneTrack, Record.mSplitMono); }
};
inline constexpr UBYTE STATUS_VERSION = 1;

struct sStartPlaying {
    UBYTE mChannel = cPlayback::Mono1;
    UWORD mTrack = NO_TRACK;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mChannel, Record.mTrack); }
};

struct sStateRequest {
    UBYTE mSlot = 0;
    UBYTE mState = cPlayback::Idle;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mSlot, Record.mState); }
};

} // namespace nPlayback
