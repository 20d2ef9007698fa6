/*
 * Passes parameter values both ways between a unit and the user's side. Incoming messages are
 * packed one behind another into a byte buffer, which TakeValues swaps out whole; the
 * constructor's callback runs when the buffer stops being empty. Outgoing edits queue until
 * ActionTick sends them, or leave at once through SendNow, and stay queued while their parameter
 * has no link. The poll lock covers the links and whole sending passes, the mutex covers the
 * buffer and the queue; where a method here takes both, the poll lock comes first.
 */
#include "ParameterPost.h"

#include "zunet/objects/ActionTickDriver.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>

namespace {

/// The system builder seeks an object as long.
constexpr int TICKS_UNTIL_GIVING_UP = 5000 / cActionTickDriver::TICK_MILLISECONDS;

} // namespace

cParameterPost::cParameterPost(const std::string &Name, UWORD NumberOfParameters, std::function<void()> ValuesWait,
                               eCarried Carried)
    : cNetObject(Name, NumberOfParameters, true), mNumberOfParameters(NumberOfParameters), mCarried(Carried),
      mValuesWait(std::move(ValuesWait)), mPlaces(Carried == eNewestReadings ? NumberOfParameters : 0)
{
}

void cParameterPost::TakeValues(std::vector<UBYTE> &Values)
{
    Values.clear();
    std::lock_guard Lock(mMutex);
    Values.swap(mValues);
    // The places are offsets into the buffer that has just left; a kept one would point
    // MakeRoomFor at room that is no longer there.
    std::ranges::fill(mPlaces, sPlace());
}

std::size_t cParameterPost::MakeRoomFor(const cZuNetMessage &Message)
{
    const sPlace AtEnd = {mValues.size(), 2 * sizeof(UWORD) + Message.mLength};
    if (mCarried == eNewestReadings) {
        sPlace &Waiting = mPlaces[Message.mMethod - PARAMETER_BASE];
        // A reading of the same size is overwritten where it lies: with two bytes of data that is
        // 4 + 2 = 6 bytes. One of another size goes to the end, and the older stays in front of
        // it, so that the reader meets the newer one last.
        if (Waiting.mSize == AtEnd.mSize)
            return Waiting.mStart;
        Waiting = AtEnd;
    }
    mValues.resize(AtEnd.mStart + AtEnd.mSize);
    return AtEnd.mStart;
}

bool cParameterPost::Carries(UWORD Method) const
{
    // With 10 parameters, PARAMETER_BASE + 9 is the last that is carried. MakeRoomFor relies on
    // this limit for its index.
    if (Method >= PARAMETER_BASE)
        return Method - PARAMETER_BASE < mNumberOfParameters;
    return mCarried == eAnswersToo && (Method == M_REPLY_OK || Method == M_REPLY_FAIL || Method >= NON_PARAMETER_BASE);
}

void cParameterPost::EntrypointMessage(cZuNetMessage &Message)
{
    if (!mCrossingEdits.Take(Message))
        return;
    if (!Carries(Message.mMethod)) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    bool First = false;
    {
        std::lock_guard Lock(mMutex);
        // The user's unsent edit is newer than this value, which would set the control back for a
        // moment.
        if (EditWaits(Message.mMethod))
            return;
        First = mValues.empty();
        const std::size_t Start = MakeRoomFor(Message);
        cFieldWriter Value(mValues.data(), mValues.size(), Start);
        Value.Field(Message.mMethod, Message.mLength);
        Value.Bytes(Message.mData.get(), Message.mLength);
    }
    // Outside the mutex, so that the callback may call TakeValues, which locks it.
    if (First)
        mValuesWait();
}

void cParameterPost::DropValues(UWORD Method)
{
    ForEachValue(mValues, [&](UWORD Waiting, std::span<const UBYTE> Data) {
        const std::size_t Start = std::size_t(Data.data() - mValues.data()) - 2 * sizeof(UWORD);
        // The entry loses its method but keeps its length: ForEachValue can still step over it,
        // and the places of the others stay right.
        if (Waiting == Method)
            cFieldWriter(mValues.data(), mValues.size(), Start).Field(UWORD(M_INVALID_MESSAGE));
        return true;
    });
}

bool cParameterPost::EditWaits(UWORD Method) const
{
    return mHasEdits && std::ranges::any_of(mEdits, [Method](const sEdit &Edit) {
               return Edit.mMayCross && Edit.mValue.mMethod == Method;
           });
}

void cParameterPost::Send(const cZuNetMessage &Value, bool MayCross)
{
    std::lock_guard Lock(mMutex);
    if (MayCross)
        DropValues(Value.mMethod);
    // From the back, since SendNow can leave several edits of one parameter: the newest is
    // replaced, keeps its turn in the queue and starts its count of ticks again.
    const auto Waiting = std::find_if(mEdits.rbegin(), mEdits.rend(),
                                      [&](const sEdit &Edit) { return Edit.mValue.mMethod == Value.mMethod; });
    if (Waiting == mEdits.rend())
        mEdits.push_back({Value, MayCross});
    else
        *Waiting = {Value, MayCross};
    mHasEdits = true;
    ResumeTicks();
}

void cParameterPost::SendNow(const cZuNetMessage &Value, bool MayCross)
{
    const cPollLock PollLock;
    SendEdits();
    const sEdit Edit = {Value, MayCross};
    // What still waits after SendEdits lacks its link. While links are being made this edit lines
    // up behind that; otherwise it need not wait for other parameters.
    const bool HasLeft = !(mHasEdits && gSystemBuilder->IsBusy()) && TrySend(Edit);
    std::lock_guard Lock(mMutex);
    if (MayCross)
        DropValues(Value.mMethod);
    if (HasLeft)
        return;
    mEdits.push_back(Edit);
    mHasEdits = true;
    ResumeTicks();
}

void cParameterPost::DropEdit(UWORD Method)
{
    // Under the poll lock no SendEdits is halfway, with the edit in its own list, from which it
    // would put it back.
    const cPollLock PollLock;
    std::lock_guard Lock(mMutex);
    std::erase_if(mEdits, [Method](const sEdit &Edit) { return Edit.mValue.mMethod == Method; });
}

void cParameterPost::AddRecord(UWORD Method, cSharedRecords::fTakeOver TakeOver)
{
    const cPollLock PollLock;
    mCrossingEdits.Add(Method, TakeOver);
}

void cParameterPost::EditRecord(const cZuNetMessage &Before, const cZuNetMessage &Edited)
{
    const cPollLock PollLock;
    SendEdits();
    mCrossingEdits.Edit(Edited.mMethod, Before, Edited);
    std::lock_guard Lock(mMutex);
    DropValues(Edited.mMethod);
}

bool cParameterPost::TrySend(const sEdit &Edit)
{
    const UWORD Method = Edit.mValue.mMethod;
    if (mTargetsBeingLeft > 0 || GetNumberOfInformListItems(Method) == 0)
        return false;
    InformOtherObjects(Edit.mValue);
    if (Edit.mMayCross)
        mCrossingEdits.EditHasLeft(Method);
    return true;
}

std::vector<cParameterPost::sEdit> cParameterPost::TakeEdits()
{
    std::lock_guard Lock(mMutex);
    mHasEdits = false;
    return std::exchange(mEdits, {});
}

void cParameterPost::SendEdits()
{
    if (!mHasEdits)
        return;
    const cPollLock PollLock;
    const bool LinksAreComing = gSystemBuilder->IsBusy();
    std::vector<sEdit> Unsent;
    for (sEdit &Edit : TakeEdits()) {
        // With A unlinked and B linked, both wait while links are being made, so that B can't
        // overtake A. Once the builder is idle, B goes and A alone stays.
        const bool MustKeepOrder = LinksAreComing && !Unsent.empty();
        if (MustKeepOrder || !TrySend(Edit))
            Unsent.push_back(std::move(Edit));
    }
    std::lock_guard Lock(mMutex);
    // Send takes no poll lock and may have queued newer edits during the loop, so the unsent ones
    // go in front of them.
    mEdits.insert(mEdits.begin(), Unsent.begin(), Unsent.end());
    mHasEdits = !mEdits.empty();
}

void cParameterPost::LeaveTarget(const std::function<void()> &Unlink)
{
    const cPollLock PollLock;
    SendEdits();
    if (mHasEdits) {
        // These edits bypass TrySend, which refuses as long as mTargetsBeingLeft counts a target.
        gSystemBuilder->AfterWaitingLinks(GetName(), [this, Edits = TakeEdits()] {
            for (const sEdit &Edit : Edits)
                InformOtherObjects(Edit.mValue);
        });
    }
    mCrossingEdits.ForgetQuestions();
    // A count and not a flag, as another target can be left before the links of the last have
    // ended.
    ++mTargetsBeingLeft;
    Unlink();
    gSystemBuilder->AfterWaitingLinks(GetName(), [this] { --mTargetsBeingLeft; });
}

std::vector<UWORD> cParameterPost::TargetGone(bool HasSuccessor)
{
    const cPollLock PollLock;
    gSystemBuilder->WithdrawLinksOf(GetName());
    mTargetsBeingLeft = 0;
    if (!HasSuccessor)
        TakeEdits();
    return mCrossingEdits.ForgetQuestions();
}

void cParameterPost::ActionTick()
{
    // First, so that it can't undo the resuming by an edit that comes meanwhile.
    PauseTicks();
    SendEdits();
    // Ticks count against an edit only while no links are being made. When the last edit is
    // dropped here, mHasEdits stays true for one more tick, whose SendEdits clears it.
    if (mHasEdits && !gSystemBuilder->IsBusy()) {
        std::lock_guard Lock(mMutex);
        std::erase_if(mEdits, [](sEdit &Edit) { return ++Edit.mTicksWithoutLink > TICKS_UNTIL_GIVING_UP; });
    }
    if (mHasEdits)
        ResumeTicks();
}
