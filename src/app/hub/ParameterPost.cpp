#include "ParameterPost.h"

#include "zunet/objects/ActionTickDriver.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>

namespace {

/// As long as a link waits for its object.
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
    std::ranges::fill(mPlaces, sPlace());
}

std::size_t cParameterPost::MakeRoomFor(const cZuNetMessage &Message)
{
    const sPlace AtEnd = {mValues.size(), 2 * sizeof(UWORD) + Message.mLength};
    if (mCarried == eNewestReadings) {
        sPlace &Waiting = mPlaces[Message.mMethod - PARAMETER_BASE];
        if (Waiting.mSize == AtEnd.mSize)
            return Waiting.mStart;
        Waiting = AtEnd;
    }
    mValues.resize(AtEnd.mStart + AtEnd.mSize);
    return AtEnd.mStart;
}

bool cParameterPost::Carries(UWORD Method) const
{
    if (Method >= PARAMETER_BASE)
        return Method - PARAMETER_BASE < mNumberOfParameters;
    return mCarried == eAnswersToo && (Method == M_REPLY_OK || Method == M_REPLY_FAIL || Method >= NON_PARAMETER_BASE);
}

void cParameterPost::EntrypointMessage(cZuNetMessage &Message)
{
    if (!Carries(Message.mMethod)) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    bool First = false;
    {
        std::lock_guard Lock(mMutex);
        First = mValues.empty();
        const std::size_t Start = MakeRoomFor(Message);
        cFieldWriter Value(mValues.data(), mValues.size(), Start);
        Value.Field(Message.mMethod, Message.mLength);
        Value.Bytes(Message.mData.get(), Message.mLength);
        mLastValue.mConnectionId = Message.mConnectionId;
        mLastValue.mSource = Message.mSource;
    }
    mCrossingEdits.MessageCame(Message);
    if (First)
        mValuesWait();
}

/// A value that came before the edit and still waits will be shown after it, so the two have crossed as well.
void cParameterPost::ExpectCrossing(UWORD Method)
{
    mCrossingEdits.Edited(Method);
    std::lock_guard Lock(mMutex);
    ForEachValue(mValues, [&](UWORD Waiting, std::span<const UBYTE>) {
        if (Waiting != Method)
            return true;
        mLastValue.mMethod = Method;
        mCrossingEdits.MessageCame(mLastValue);
        return false;
    });
}

void cParameterPost::Send(const cZuNetMessage &Value, bool MayCross)
{
    if (MayCross)
        ExpectCrossing(Value.mMethod);
    std::lock_guard Lock(mMutex);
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
    if (!(mHasEdits && gSystemBuilder->IsBusy()) && TrySend(Value))
        return;
    if (MayCross)
        mCrossingEdits.Edited(Value.mMethod);
    std::lock_guard Lock(mMutex);
    mEdits.push_back({Value, MayCross});
    mHasEdits = true;
    ResumeTicks();
}

void cParameterPost::DropEdit(UWORD Method)
{
    const cPollLock PollLock;
    std::lock_guard Lock(mMutex);
    std::erase_if(mEdits, [Method](const sEdit &Edit) { return Edit.mValue.mMethod == Method; });
}

bool cParameterPost::TrySend(const cZuNetMessage &Value)
{
    if (mTargetsBeingLeft > 0 || GetNumberOfInformListItems(Value.mMethod) == 0)
        return false;
    InformOtherObjects(Value);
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
        // However long it has waited, the value that its link syncs crosses it.
        if (Edit.mMayCross)
            mCrossingEdits.Edited(Edit.mValue.mMethod);
        const bool MustKeepOrder = LinksAreComing && !Unsent.empty();
        if (MustKeepOrder || !TrySend(Edit.mValue))
            Unsent.push_back(std::move(Edit));
    }
    std::lock_guard Lock(mMutex);
    mEdits.insert(mEdits.begin(), Unsent.begin(), Unsent.end());
    mHasEdits = !mEdits.empty();
}

void cParameterPost::LeaveTarget(const std::function<void()> &Unlink)
{
    const cPollLock PollLock;
    SendEdits();
    if (mHasEdits) {
        gSystemBuilder->AfterWaitingLinks(GetName(), [this, Edits = TakeEdits()] {
            for (const sEdit &Edit : Edits)
                InformOtherObjects(Edit.mValue);
        });
    }
    ++mTargetsBeingLeft;
    Unlink();
    gSystemBuilder->AfterWaitingLinks(GetName(), [this] { --mTargetsBeingLeft; });
}

void cParameterPost::TargetGone(bool HasSuccessor)
{
    const cPollLock PollLock;
    gSystemBuilder->WithdrawLinksOf(GetName());
    mTargetsBeingLeft = 0;
    if (!HasSuccessor)
        TakeEdits();
}

void cParameterPost::ActionTick()
{
    // First, so that it can't undo the resuming by an edit that comes meanwhile.
    PauseTicks();
    SendEdits();
    if (mHasEdits && !gSystemBuilder->IsBusy()) {
        std::lock_guard Lock(mMutex);
        std::erase_if(mEdits, [](sEdit &Edit) { return ++Edit.mTicksWithoutLink > TICKS_UNTIL_GIVING_UP; });
    }
    // To fetch from a former target would link it again.
    if (mTargetsBeingLeft == 0)
        mCrossingEdits.Tick(*this);
    if (mHasEdits || mCrossingEdits.NeedsTicks())
        ResumeTicks();
}
