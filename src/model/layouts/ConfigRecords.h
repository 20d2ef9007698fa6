#pragma once

#include "model/protocol/CustomController.h"
#include "zunet/objects/ZuNetMessage.h"

#include <QByteArray>

#include <array>
#include <vector>

/// What the configuration manager and its clients say to each other.
namespace CustomController {

/// Texts are as long as a message lets them be.
inline constexpr std::size_t ANY_LENGTH = 0xFFFF;
/// Of challenges, digests and tokens.
inline constexpr int SECRET_SIZE = 64;

/// That many bytes, or all that are left.
inline void BytesField(cFieldReader &Reader, QByteArray &Bytes, std::optional<int> Size = {})
{
    Bytes.resize(Size.value_or(int(Reader.BytesLeft())));
    Reader.Bytes(Bytes.data(), std::size_t(Bytes.size()));
}

inline void BytesField(cFieldWriter &Writer, const QByteArray &Bytes, std::optional<int> = {})
{
    Writer.Bytes(Bytes.constData(), std::size_t(Bytes.size()));
}

/// A number, and that many items.
template <class tCount, class tItem>
void ListField(cFieldReader &Reader, std::vector<tItem> &Items)
{
    tCount Count = 0;
    Reader.Field(Count);
    for (Items.clear(); Items.size() < Count && Reader.Complete();)
        Reader.Field(Items.emplace_back());
}

template <class tCount, class tItem>
void ListField(cFieldWriter &Writer, const std::vector<tItem> &Items)
{
    Writer.Field(tCount(Items.size()), std::span(Items));
}

/// A client of the manager, or the manager of a client.
struct sObjectAddress {
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mHandle = INVALID_HANDLE;

    static sObjectAddress SenderOf(const cZuNetMessage &Message) { return {Message.mConnectionId, Message.mSource}; }
    auto operator<=>(const sObjectAddress &) const = default;
};

struct sText {
    std::string mText;

    static void Fields(auto &Record, auto &Fields) { Fields.TerminatedText(Record.mText, ANY_LENGTH); }
};

struct sTwoTexts {
    std::string mFirst;
    std::string mSecond;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.TerminatedText(Record.mFirst, ANY_LENGTH);
        Fields.TerminatedText(Record.mSecond, ANY_LENGTH);
    }
};

/// One part of a file on its way, in either direction. All but the last are full.
struct sEnvelope {
    static constexpr int FULL = 32000;

    UWORD mPart = 0;
    UWORD mLast = 0;
    QByteArray mContent = {};

    /// An empty file travels as one empty part.
    static UWORD LastPartOf(qint64 FileSize) { return UWORD((FileSize - 1) / FULL); }

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mPart, Record.mLast);
        BytesField(Fields, Record.mContent);
    }
};

struct sRunnerRequest {
    /// An eDeviceType.
    UBYTE mDeviceType = DEVICE_DESKTOP;
    /// The runner has these already.
    std::vector<UWORD> mHeldResourceIds;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mDeviceType);
        ListField<UWORD>(Fields, Record.mHeldResourceIds);
    }
};

/// Where a value is on a unit.
struct sObjectParameter {
    std::string mObject;
    UWORD mParameter = 0;

    bool operator==(const sObjectParameter &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.TerminatedText(Record.mObject, ANY_LENGTH);
        Fields.Field(Record.mParameter);
    }
};

/// What a request path such as "mute/ip/3" stands for. One that is not resolved ends in an empty entry.
struct sResolution {
    enum eResult : UWORD { RESOLVED, NOT_RESOLVED };

    UWORD mResult = NOT_RESOLVED;
    std::vector<sObjectParameter> mEntries = {sObjectParameter()};

    bool operator==(const sResolution &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mResult);
        ListField<UWORD>(Fields, Record.mEntries);
    }
};

struct sPathRequest {
    ULONG mRequestId = 0;
    std::string mPath;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mRequestId);
        Fields.TerminatedText(Record.mPath, ANY_LENGTH);
    }
};

struct sPathReply {
    ULONG mRequestId = 0;
    sResolution mResolution;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mRequestId, Record.mResolution); }
};

struct sPathUpdate {
    std::string mPath;
    sResolution mResolution;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.TerminatedText(Record.mPath, ANY_LENGTH);
        Fields.Field(Record.mResolution);
    }
};

/// Logs a runner in once, at a unit whose password it does not know.
struct sToken {
    QByteArray mBytes;
    /// To that unit the runner's address, to the runner that unit's key.
    std::string mFor;

    static void Fields(auto &Record, auto &Fields)
    {
        BytesField(Fields, Record.mBytes, SECRET_SIZE);
        Fields.TerminatedText(Record.mFor, ANY_LENGTH);
    }
};

struct sTokenFailure {
    /// An eReplyFailureCodes.
    UWORD mCode = FAIL_NOT_AUTHENTICATED;
    std::string mUnitKey = {};
    /// In base64: with it the runner logs in by itself at a unit that knows no tokens.
    std::string mPasswordDigest = {};

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mCode);
        if (Record.mCode >= FAIL_UNIT_UNREACHABLE)
            Fields.TerminatedText(Record.mUnitKey, ANY_LENGTH);
        if (Record.mCode == FAIL_UNIT_TOO_OLD)
            Fields.TerminatedText(Record.mPasswordDigest, ANY_LENGTH);
    }
};

/// Major, minor and patch; versions compare in this order.
using tVersion = std::array<UBYTE, 3>;
/// What this program is as a client, and the least that it asks of clients.
inline constexpr tVersion CLIENT_VERSION = {1, 3, 0};

struct sManagerVersion {
    /// Managers before this one want name and password in M_AUTHENTICATE.
    static constexpr int WITH_CHALLENGES = 1;
    static constexpr int UNKNOWN = -1;

    int mManager = UNKNOWN;
    tVersion mLeastClient = CLIENT_VERSION;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.template FieldAs<UWORD>(Record.mManager);
        Fields.Field(Record.mLeastClient[0], Record.mLeastClient[1], Record.mLeastClient[2]);
    }
};

/// The users, as a login screen offers them.
struct sUserList {
    struct sUser {
        std::string mName;
        bool mHasPassword = false;

        static void Fields(auto &Record, auto &Fields)
        {
            Fields.TerminatedText(Record.mName, ANY_LENGTH);
            Fields.Field(Record.mHasPassword);
        }
    };

    std::vector<sUser> mUsers;

    static void Fields(auto &Record, auto &Fields) { ListField<UBYTE>(Fields, Record.mUsers); }
};

} // namespace CustomController
