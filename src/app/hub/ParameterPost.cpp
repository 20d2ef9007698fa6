#include "ParameterPost.h"

#include <algorithm>

cParameterPost::cParameterPost(const std::string &Name, UWORD NumberOfParameters, std::function<void()> ValuesWait,
                               eCarried Carried)
    : cNetObject(Name, NumberOfParameters, true), mNumberOfParameters(NumberOfParameters), mCarried(Carried),
      mValuesWait(std::move(ValuesWait))
{
}

void cParameterPost::TakeValues(std::vector<UBYTE> &Values)
{
    Values.clear();
    std::lock_guard Lock(mMutex);
    Values.swap(mValues);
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
        const std::size_t Start = mValues.size();
        mValues.resize(Start + 2 * sizeof(UWORD) + Message.mLength);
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
    const auto Waiting = std::ranges::find(mEdits, Value.mMethod, &cZuNetMessage::mMethod);
    if (Waiting == mEdits.end())
        mEdits.push_back(Value);
    else
        *Waiting = Value;
}

void cParameterPost::DropEdit(UWORD Method)
{
    std::lock_guard Lock(mMutex);
    std::erase_if(mEdits, [Method](const cZuNetMessage &Edit) { return Edit.mMethod == Method; });
}

void cParameterPost::SendEdits()
{
    const cPollLock PollLock;
    std::vector<cZuNetMessage> Edits;
    {
        std::lock_guard Lock(mMutex);
        Edits.swap(mEdits);
    }
    for (const cZuNetMessage &Edit : Edits)
        InformOtherObjects(Edit);
}

void cParameterPost::ActionTick()
{
    SendEdits();
    mCrossingEdits.Tick(*this);
}
