#pragma once

#include "CrossingEdits.h"

#include <functional>
#include <map>
#include <optional>

/// What of the Record is as it was Before becomes the Other's. Each entry of a list counts for itself, and a record
/// says what belongs together:
///
///     static void Parts(auto Part)
///     {
///         Part([](auto &Event) { return std::tie(Event.mHour, Event.mMinute); });
///         Part([](auto &Event) -> auto & { return Event.mDays; });
///     }
void TakeOver(auto &&Record, const auto &Before, const auto &Other)
{
    if constexpr (requires { Record.Parts([](auto) {}); }) {
        Record.Parts([&](auto PartOf) { TakeOver(PartOf(Record), PartOf(Before), PartOf(Other)); });
    } else if constexpr (requires { std::size(Record); }) {
        for (int Entry = 0; Entry < int(std::size(Record)); ++Entry)
            TakeOver(Record[Entry], Before[Entry], Other[Entry]);
    } else if (Record == Before) {
        Record = Other;
    }
}

/// The same for records that travel whole while several people change parts of them. Until the unit has answered an
/// edit, it is known which parts that has changed, and which ones others have changed meanwhile. Those the edit has
/// overwritten, so they are put into the record, and it is sent once more. Whoever comes last at the unit does that;
/// the others hear of it after their answers, and rest.
class cSharedRecords : public cCrossingEdits {
public:
    /// Calls TakeOver for records in messages.
    using fTakeOver =
        std::function<void(cZuNetMessage &Record, const cZuNetMessage &Before, const cZuNetMessage &Other)>;

    using cCrossingEdits::cCrossingEdits;

    /// The parameter is such a record, and is about to be linked, anew perhaps.
    void Add(UWORD Method, fTakeOver TakeOver);
    /// The user, who saw it as it was Before, has changed parts of the record. They leave when the unit has told the
    /// rest as it is by now: sent at once, they would take back what others have made while the network was down.
    void Edit(UWORD Method, const cZuNetMessage &Before, const cZuNetMessage &After);

    /// For each message that brings a value, also of other parameters. False when there is nothing to show.
    bool Take(cZuNetMessage &Message);

    template <class tRecord>
    static void TakeOverIn(cZuNetMessage &Record, const cZuNetMessage &Before, const cZuNetMessage &Other)
    {
        tRecord Records[3];
        UnpackRecord(Record, Records[0]);
        UnpackRecord(Before, Records[1]);
        UnpackRecord(Other, Records[2]);
        TakeOver(Records[0], Records[1], Records[2]);
        Record.SetValues(Records[0]);
    }

private:
    struct sEdit {
        cZuNetMessage mBefore;
        cZuNetMessage mAfter;
    };

    struct sRecord {
        /// With the edits that the unit has not answered.
        cZuNetMessage Edited() const;

        fTakeOver mTakeOver;
        /// What the unit has told last.
        std::optional<cZuNetMessage> mOfUnit;
        std::vector<sEdit> mEdits;
        /// While there are edits: what others have made of it.
        cZuNetMessage mOfOthers;
        /// An edit has not left yet, or may have overwritten what others have made since.
        bool mHasNews = false;
    };

    void Send(UWORD Method, sRecord &Record);

    std::map<UWORD, sRecord> mRecords;
};
