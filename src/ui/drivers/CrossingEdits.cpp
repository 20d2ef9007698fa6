/*
 * Keeps a short list of the user's recent edits, one entry for a parameter. Edited adds an entry
 * or resets its counts, MessageCame notes in it who sent a value last, and Tick ages the entries
 * and asks that sender for the present value. The mutex guards the list.
 */
#include "CrossingEdits.h"

#include "zunet/objects/ActionTickDriver.h"

#include <algorithm>

namespace {

constexpr int EDIT_TICKS = 1000 / cActionTickDriver::TICK_MILLISECONDS;
constexpr int QUIET_TICKS = 200 / cActionTickDriver::TICK_MILLISECONDS;

} // namespace

cCrossingEdits::sEdit *cCrossingEdits::Find(UWORD Method)
{
    const auto Edit = std::ranges::find(mEdits, Method, &sEdit::mMethod);
    return Edit == mEdits.end() ? nullptr : &*Edit;
}

void cCrossingEdits::Edited(UWORD Method)
{
    std::lock_guard Lock(mMutex);
    sEdit *Edit = Find(Method);
    if (!Edit)
        Edit = &mEdits.emplace_back(sEdit{Method});
    mHasEdits = true;
    Edit->mTicksSinceEdit = 0;
    Edit->mTicksOfQuiet = 0;
}

void cCrossingEdits::MessageCame(const cZuNetMessage &Message)
{
    if (!mHasEdits)
        return;
    std::lock_guard Lock(mMutex);
    if (sEdit *Edit = Find(Message.mMethod)) {
        Edit->mConnectionId = Message.mConnectionId;
        Edit->mHandle = Message.mSource;
        Edit->mTicksOfQuiet = 0;
    }
}

void cCrossingEdits::Tick(cNetObject &Object)
{
    if (!mHasEdits)
        return;
    std::vector<sEdit> Crossed;
    {
        std::lock_guard Lock(mMutex);
        std::erase_if(mEdits, [&](sEdit &Edit) {
            ++Edit.mTicksSinceEdit;
            ++Edit.mTicksOfQuiet;
            // No value has come yet, so the entry waits out its second. Once a sender is known,
            // only the quiet counts.
            if (Edit.mHandle == INVALID_HANDLE)
                return Edit.mTicksSinceEdit >= EDIT_TICKS;
            if (Edit.mTicksOfQuiet < QUIET_TICKS)
                return false;
            Crossed.push_back(Edit);
            return true;
        });
        mHasEdits = !mEdits.empty();
    }
    // The lock is released by now, so a call that leads back to Edited cannot block on it.
    for (const sEdit &Edit : Crossed)
        Object.FetchFrom(Edit.mConnectionId, Edit.mHandle, Edit.mMethod);
}
