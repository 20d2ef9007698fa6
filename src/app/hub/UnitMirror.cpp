/*
 * Carries values between a backend in the GUI thread and one object of the unit. The post sends
 * and receives the linked parameters; when values wait, ApplyValues hands them to the receivers by
 * method number. Requests need no link and leave through a commands object of their own. Receivers
 * and links stay when the target changes, while post and commands are replaced.
 */
#include "UnitMirror.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

cUnitMirror::cUnitMirror(const std::string &Name, const std::string &TargetPath, UWORD NumberOfParameters)
    : mName(Name), mNumberOfParameters(NumberOfParameters)
{
    Retarget(TargetPath);
}

cUnitMirror::~cUnitMirror()
{
    Close();
}

void cUnitMirror::Close()
{
    // The constructor comes here through Retarget before there is a post.
    if (!mPost)
        return;
    (*mPost)->SendEdits();
    // Requests name the post's handle for their answers, so they go before the post does.
    mRequests.reset();
    mPost.reset();
}

void cUnitMirror::Retarget(const std::string &TargetPath)
{
    Close();
    mTargetPath = TargetPath;
    // Queued, so that ApplyValues runs in the mirror's own thread, whichever thread calls this. Qt
    // drops the call when the mirror is deleted first.
    const auto ValuesWait = [this] {
        QMetaObject::invokeMethod(this, &cUnitMirror::ApplyValues, Qt::QueuedConnection);
    };
    mPost = std::make_shared<cPollLocked<cParameterPost>>(mName, mNumberOfParameters, ValuesWait,
                                                          cParameterPost::eAnswersToo);
    // A new target gets the same links in the same order. With an empty path Link returns at once,
    // and they wait in mLinks for the next target.
    for (const auto &Wanted : mLinks)
        Link(Wanted);
}

void cUnitMirror::AddLink(UWORD Id, eLink Kind, cSharedRecords::fTakeOver TakeOver)
{
    Link(mLinks.emplace_back(sLink{Id, Kind, TakeOver}));
}

void cUnitMirror::Link(const sLink &Wanted, bool Remove)
{
    if (mTargetPath.empty())
        return;
    if (Wanted.mTakeOver)
        (*mPost)->AddRecord(Wanted.mId, Wanted.mTakeOver);
    // For eFromUnit the target is the source, the mirror the destination, and mSync is true.
    // eNotice differs only in mSync, as it has no present value.
    const bool ToUnit = Wanted.mKind == eToUnit;
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = Wanted.mId,
                                          .mDestParam = Wanted.mId,
                                          .mSourcePath = ToUnit ? mName : mTargetPath,
                                          .mDestinationPath = ToUnit ? mTargetPath : mName,
                                          .mSync = Wanted.mKind == eBothWays || Wanted.mKind == eFromUnit,
                                          .mRemove = Remove,
                                          .mOnlyListens = true},
                                         Wanted.mKind == eBothWays);
}

void cUnitMirror::Refresh(sId Id)
{
    const auto Linked = std::ranges::find(mLinks, Id.mId, &sLink::mId);
    if (Linked == mLinks.end())
        return;
    Link(*Linked, true);
    Link(*Linked);
}

cUnitMirror::fReceiver cUnitMirror::Receiver(std::function<void(const cZuNetMessage &)> Receive)
{
    return [Receive = std::move(Receive)](const cZuNetMessage &Message) {
        Receive(Message);
        return true;
    };
}

cZuNetMessage cUnitMirror::MessageOf(UWORD Method, const cZuNetMessage &Data)
{
    cZuNetMessage Message(Data.mLength);
    Message.mMethod = Method;
    std::copy_n(Data.mData.get(), Data.mLength, Message.mData.get());
    return Message;
}

void cUnitMirror::SendNow(const cZuNetMessage &Value)
{
    (*mPost)->SendNow(Value, std::ranges::any_of(mLinks, [&](const sLink &Linked) {
                          return Linked.mId == Value.mMethod && Linked.mKind == eBothWays;
                      }));
}

// Edits that wait for the tick leave first, so that the request does not overtake them. The answer
// goes to the post's handle and reaches its receiver through ApplyValues, like any value.
void cUnitMirror::SendRequest(cZuNetMessage Request)
{
    if (!mRequests)
        mRequests.emplace(mName + " Requests");
    (*mPost)->SendEdits();
    (*mRequests)->Send(mTargetPath, std::move(Request), (*mPost)->GetHandle());
}

void cUnitMirror::ApplyValues()
{
    std::vector<UBYTE> Values;
    (*mPost)->TakeValues(Values);
    // A receiver may delete the mirror, or give it another target.
    const std::weak_ptr Post = mPost;
    cZuNetMessage Message;
    cParameterPost::ForEachValue(Values, [&](UWORD Method, std::span<const UBYTE> Data) {
        const auto Found = mReceivers.find(Method);
        if (Found == mReceivers.end())
            return true;
        Message.mMethod = Method;
        Message.SetSize(Data.size());
        std::ranges::copy(Data, Message.mData.get());
        // A copy, because the receiver may replace its own entry in mReceivers, or delete the map
        // with the mirror, while it runs.
        const fReceiver Receive = Found->second;
        // False means that the receiver was not called, so the mirror and mName are still there
        // for the trace.
        if (!Receive(Message))
            ERR_TRACE("Message too short: %s, Method: 0x%X, Length: %d", mName.c_str(), Method, Message.mLength);
        // Post is a local and can be asked even when the mirror has gone. The remaining values
        // came from the old target and are dropped.
        return !Post.expired();
    });
}
