/*
 * Merges the user's edits of a record with what others make of it meanwhile. Edit queues a change
 * and asks the unit for its value; Take receives that, works in foreign changes and calls Send,
 * which sends the merged record and asks again. The edits are dropped once an answer shows nothing
 * left to send.
 */
#include "SharedRecords.h"

namespace {

bool IsSame(const cZuNetMessage &One, const cZuNetMessage &Other)
{
    return std::equal(One.mData.get(), One.mData.get() + One.mLength, Other.mData.get(),
                      Other.mData.get() + Other.mLength);
}

} // namespace

// Replays the edits in order on the others' record. If that is {7, 30} and an edit went from {6,
// 0} to {6, 15}, the untouched 6 becomes 7 and the result is {7, 15}.
cZuNetMessage cSharedRecords::sRecord::Edited() const
{
    cZuNetMessage Record = mOfOthers;
    for (const sEdit &Edit : mEdits) {
        cZuNetMessage After = Edit.mAfter;
        mTakeOver(After, Edit.mBefore, Record);
        Record = std::move(After);
    }
    return Record;
}

void cSharedRecords::Add(UWORD Method, fTakeOver TakeOver)
{
    sRecord &Record = mRecords[Method];
    Record.mTakeOver = TakeOver;
    // Edits stay. Until the new link brings a value, Edit asks nothing.
    Record.mOfUnit.reset();
}

void cSharedRecords::Edit(UWORD Method, const cZuNetMessage &Before, const cZuNetMessage &After)
{
    if (IsSame(Before, After))
        return;
    sRecord &Record = mRecords[Method];
    if (Record.mEdits.empty())
        Record.mOfOthers = Record.mOfUnit.value_or(Before);
    Record.mEdits.push_back({Before, After});
    Record.mHasNews = true;
    if (Record.mOfUnit && !IsAsked(Method) && mObject.GetNumberOfInformListItems(Method) > 0)
        Ask(Method);
}

void cSharedRecords::Send(UWORD Method, sRecord &Record)
{
    // Without a link nothing leaves. The value that comes with a new one leads here again.
    if (mObject.GetNumberOfInformListItems(Method) == 0)
        return;
    Record.mHasNews = false;
    cZuNetMessage Edited = Record.Edited();
    Edited.mMethod = Method;
    mObject.InformOtherObjects(Edited);
    // One more question, even while another is out: it takes all answers to know what others have based their edits on.
    Ask(Method);
}

bool cSharedRecords::Take(cZuNetMessage &Message)
{
    const bool IsAnswer = this->IsAnswer(Message);
    if (IsAnswer && !TakeAnswer(Message))
        return false;
    const auto Found = mRecords.find(Message.mMethod);
    if (Found == mRecords.end())
        return true;
    sRecord &Record = Found->second;
    // Last is the value to compare with: only parts that differ from it were changed by others.
    // With Last 5 and mOfOthers 3, a 5 leaves 3, and an 8 becomes 8.
    const cZuNetMessage Last = std::exchange(Record.mOfUnit, Message).value_or(Record.mOfOthers);
    if (Record.mEdits.empty())
        return true;
    if (!IsAnswer) {
        cZuNetMessage OfOthers = Message;
        Record.mTakeOver(OfOthers, Last, Record.mOfOthers);
        Record.mHasNews |= !IsSame(OfOthers, Record.mOfOthers);
        Record.mOfOthers = std::move(OfOthers);
    }
    // The outstanding answer will decide.
    if (IsAsked(Message.mMethod))
        return false;
    if (IsAnswer && (!Record.mHasNews || IsSame(Record.Edited(), Message))) {
        Record.mEdits.clear();
        return true;
    }
    Send(Message.mMethod, Record);
    return false;
}
