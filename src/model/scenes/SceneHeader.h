#pragma once

#include "base/Types.h"
#include "model/protocol/Texts.h"

#include <string>

class QIODevice;
class cZuNetMessage;

/// What lists show of a scene.
class cSceneHeader {
public:
    static constexpr std::size_t MAX_NAME_LENGTH = cTexts::PRESET_NAME.mBytes;
    static constexpr std::size_t MAX_COMMENT_LENGTH = cTexts::PRESET_DESCRIPTION.mBytes;

    void Reset() { *this = {}; }
    bool operator==(const cSceneHeader &) const = default;

    void CreateZuNetMessage(cZuNetMessage &Message) const;
    /// False, with nothing changed, for a short message.
    bool UnpackZuNetMessage(const cZuNetMessage &Message);
    /// For headers of other units: takes no flags but the first three and clears the others.
    bool UnpackZuNetMessageLimited(const cZuNetMessage &Message);

    enum eForm { eMessage, eLimitedMessage, eFile, eFileVersion1 };

    static void Fields(auto &Record, auto &Fields, eForm Form = eMessage)
    {
        const std::size_t Nul = Form == eFile || Form == eFileVersion1 ? 0 : 1;
        Fields.Text(Record.mName, MAX_NAME_LENGTH);
        Fields.Skip(Nul);
        Fields.Text(Record.mComment, MAX_COMMENT_LENGTH);
        Fields.Skip(Nul);
        Fields.Field(Record.mIsLocked, Record.mHasData, Record.mAreAnyFiltersSet);
        if (Form == eLimitedMessage)
            return;
        if (Form != eFileVersion1)
            Fields.Field(Record.mAreAllFiltersSet);
        Fields.Field(Record.mHasEmbeddedRecall);
        if (Form == eFileVersion1)
            return;
        Fields.Field(Record.mHasTrackPlayback, Record.mHasExternalControl);
    }

    /// UTF-8.
    std::string mName;
    std::string mComment;
    /// A locked scene takes no objects.
    bool mIsLocked = false;
    bool mHasData = false;
    /// Of the recall filters that concern the unit's mixer.
    bool mAreAnyFiltersSet = true;
    bool mAreAllFiltersSet = true;
    bool mHasEmbeddedRecall = false;
    bool mHasTrackPlayback = false;
    /// Sends a MIDI string or an IP message.
    bool mHasExternalControl = false;
};

/// The form in scene files. Both trace what goes wrong and return false then. A header that can't be read stays as it
/// was; one with only a wrong last byte is taken.
bool operator<<(QIODevice &Device, const cSceneHeader &Header);
bool operator>>(QIODevice &Device, cSceneHeader &Header);
