/*
 * Keeps the subscriptions between net objects and sends values along them. Each parameter has an
 * inform list of its followers, and the delete list holds the objects that this one follows, with
 * a count of subscriptions. The two ends keep in step by messages: who adds or removes a follower
 * tells it so, and it adjusts its delete list. An object that unregisters tells its partners,
 * which drop it from both lists. Several senders share mSendMessage, so its data must be in place
 * before they are called.
 */
#include "NetObject.h"

#include "RegistryRouter.h"
#include "SystemBuilder.h"

#include "base/Trace.h"

#include <algorithm>

namespace {

/// The data of the two subscription messages. The one that removes may end before the last two fields.
struct sSubscription {
    UWORD mConnectionId = 0;
    UWORD mHandle = 0;
    UWORD mDestinationMethod = 0;
    UWORD mSourceMethod = 0;
    UBYTE mDatagram = 0;
    UBYTE mSync = 0;

    enum eForm { eAdd, eRemove };

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields, eForm Form = eAdd)
    {
        Fields.Field(Record.mConnectionId);
        Fields.Field(Record.mHandle);
        Fields.Field(Record.mDestinationMethod);
        Fields.Field(Record.mSourceMethod);
        if (Form == eAdd)
            Fields.Field(Record.mDatagram, Record.mSync);
    }
};

/// A program that shows a whole Zem-64 needs 40,000.
constexpr int MOST_REMEMBERED = 300000;
/// By connection; the last one is for those that are none any more.
int Remembered[NUMBER_OF_CONNECTIONS + 2] = {};

int &RememberedOf(UWORD ConnectionId)
{
    // Ids from 0 to NUMBER_OF_CONNECTIONS have a counter each. Larger ones share the last, so no
    // id can reach beyond the array.
    return Remembered[std::min<std::size_t>(ConnectionId, NUMBER_OF_CONNECTIONS + 1)];
}

} // namespace

// Counts against its connection for as long as it lives. The address must not change meanwhile, or
// the destructor would lower another connection's count.
cNetObject::cRemembered::cRemembered(const sAddress &Address) : mAddress(Address)
{
    ++RememberedOf(Address.mConnectionId);
}

cNetObject::cRemembered::~cRemembered()
{
    --RememberedOf(mAddress.mConnectionId);
}

// To be asked before an entry is made, as the constructor counts without checking. Local
// subscribers are not limited; another connection is refused once its count stands at 300,000.
bool cNetObject::cRemembered::HasRoomFor(const sAddress &Address)
{
    if (Address.mConnectionId == LOCAL_CONNECTION || RememberedOf(Address.mConnectionId) < MOST_REMEMBERED)
        return true;
    ERR_TRACE("Connection %d has too many subscriptions", Address.mConnectionId);
    return false;
}

cNetObject::cNetObject(const std::string &Name, UWORD NumberOfParameters, bool Scan, bool TockScan)
    : mInformLists(NumberOfParameters)
{
    if (NumberOfParameters > MAX_PARAMETERS)
        ERR_TRACE("%s - mNumberOfParameters  = 0x%X, exceeds maximum", Name.c_str(), NumberOfParameters);
    gRegistryRouter->RegisterNetworkObject(*this, Name.c_str());
    if (Scan)
        gRegistryRouter->AddObjectToScan(*this);
    if (TockScan)
        gRegistryRouter->AddObjectToTockScan(*this);
    mRegistered = true;
}

// Derived classes call Unregister in their own destructors. Here their overrides are gone already,
// and a message that came in between would reach only the base versions.
cNetObject::~cNetObject()
{
    if (!mRegistered)
        return;
    ERR_TRACE("This object (%s) should have been unregistered by now", mName);
    Unregister();
}

// May be called repeatedly, as when a derived class and its base both do so in their destructors:
// the first call does the work and the later ones return at once.
void cNetObject::Unregister()
{
    cPollLock Lock;
    if (!mRegistered)
        return;
    if (gSystemBuilder)
        gSystemBuilder->WithdrawLinksOf(mName);
    gRegistryRouter->UnRegisterNetworkObject(*this);
    mRegistered = false;
    // The partners are collected before the lists are cleared. Each gets one message, however many
    // subscriptions tie it to this object.
    for (const sAddress &Partner : Partners())
        SendValues(Partner.mConnectionId, Partner.mHandle, M_OBJECT_DELETED);
    mDeleteList.clear();
    mInformLists.clear();
}

std::vector<cNetObject::sAddress> cNetObject::Partners() const
{
    std::vector<sAddress> Partners;
    for (const sInformer &Informer : mDeleteList)
        Partners.push_back(Informer.mAddress);
    for (const tInformList &List : mInformLists) {
        for (const sSubscriber &Subscriber : List)
            Partners.push_back(Subscriber.mAddress);
    }
    // unique drops only neighbours, hence the sort: A, B, A becomes A, A, B and then A, B.
    std::ranges::sort(Partners);
    Partners.erase(std::unique(Partners.begin(), Partners.end()), Partners.end());
    return Partners;
}

// From here on mSendMessage carries the handle as its source, which SendTo and DeliverTo rely on
// and do not set themselves.
void cNetObject::YourHandleIs(UWORD Handle, const char *Name)
{
    mHandle = Handle;
    mSendMessage.mSource = Handle;
    mName = Name;
}

// Overrides handle their own methods and pass the others on to this one. If they kept back the
// list methods, subscriptions and the notices of deleted objects would be lost.
void cNetObject::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case M_OBJECT_ADD_TO_INFORM_LIST:
        AddObjectToInformList(Message);
        break;
    case M_OBJECT_REMOVE_FROM_INFORM_LIST:
        RemoveObjectFromInformList(Message);
        break;
    case M_OBJECT_ADD_TO_DELETE_LIST:
        AddObjectToDeleteList(Message);
        break;
    case M_OBJECT_DELETED:
        ObjectDeleted(Message);
        break;
    case M_OBJECT_REMOVE_FROM_DELETE_LIST:
        DecrementDeleteListRefCount(Message);
        break;
    case M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE:
        ERR_TRACE("NYI - M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE for %s on %d", mName, Message.mMethod);
        Reply(Message, false);
        break;
    case M_ALL_RELATIVE_UPDATE_CURRENT_STORE:
        ERR_TRACE("NYI - M_ALL_RELATIVE_UPDATE_CURRENT_STORE for %s on %d", mName, Message.mMethod);
        Reply(Message, false);
        break;
    default:
        ERR_TRACE("Unknown Method: %d  Source: %d, ConnId: %d ObjectName: \"%s\", "
                  "mHandle = %d",
                  Message.mMethod, Message.mSource, Message.mConnectionId, mName, mHandle);
    }
}

void cNetObject::ActionTick()
{
    ERR_TRACE("Object %s, scanned with no ActionTick?", mName);
}

void cNetObject::ActionTock()
{
    ERR_TRACE("Object %s, tock scanned with no ActionTock?", mName);
}

// The entries go without a message, as the connection that would carry it has ended. An override
// must call this too, or the lists keep addresses that cannot be reached.
void cNetObject::ConnectionTerminated(UWORD ConnectionId, bool)
{
    const auto Ended = [ConnectionId](const auto &Entry) { return Entry.mAddress.mConnectionId == ConnectionId; };
    for (tInformList &List : mInformLists)
        List.remove_if(Ended);
    mDeleteList.remove_if(Ended);
}

// Runs when a present value is wanted from a class that does not override this. The subscription
// stands, but no value is sent.
void cNetObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD, UWORD SourceMethod)
{
    ERR_TRACE("UpdateNewObject needs overloading to enable sync-up");
    char Adjusted[64] = "";
    if (SourceMethod >= PARAMETER_BASE)
        std::snprintf(Adjusted, sizeof Adjusted, "PARAMETER_BASE Adjusted SourceMethod: %d,",
                      SourceMethod - PARAMETER_BASE);
    else if (SourceMethod >= NON_PARAMETER_BASE)
        std::snprintf(Adjusted, sizeof Adjusted, "NON_PARAMETER_BASE Adjusted SourceMethod: %d,",
                      SourceMethod - NON_PARAMETER_BASE);
    ERR_TRACE("Object Name: \"%s\" SourceMethod: 0x%X, Destination Handle: 0x%X  "
              "ConnectionId: %d%s",
              mName, SourceMethod, Handle, ConnectionId, Adjusted);
}

void cNetObject::PauseTicks()
{
    gRegistryRouter->SetTicksPaused(mHandle, true);
}

void cNetObject::ResumeTicks()
{
    gRegistryRouter->SetTicksPaused(mHandle, false);
}

void cNetObject::InformOtherObjects(const cZuNetMessage &Message)
{
    Inform(Message, false);
}

void cNetObject::InformThisObject(const cZuNetMessage &Message)
{
    Inform(Message, true);
}

// Gets the present value by subscribing with sync and cancelling at once. Partner.mMethod is the
// source method and Answer the destination, so the value comes back under a number that sets it
// apart from an ordinary change. The pair leaves nothing behind: the partner's two notices raise
// its count in the delete list by one and lower it again.
void cNetObject::FetchFollowed(UWORD Method, UWORD Answer)
{
    const tInformList *List = InformListOf(Method);
    if (!List)
        return;
    for (const sSubscriber &Partner : *List) {
        // Who wanted the present value of this parameter follows it.
        if (Partner.mSync)
            continue;
        // A value is sent without a change only to a new subscriber.
        for (const UWORD Request : {M_OBJECT_ADD_TO_INFORM_LIST, M_OBJECT_REMOVE_FROM_INFORM_LIST})
            SendValues(Partner.mAddress.mConnectionId, Partner.mAddress.mHandle, Request, LOCAL_CONNECTION, mHandle,
                       Answer, Partner.mMethod, false, true);
    }
}

// Originator picks the side. When S has sent the message and S and T follow the parameter, false
// reaches T alone and true reaches S alone.
void cNetObject::Inform(const cZuNetMessage &Message, bool Originator)
{
    const tInformList *List = InformListOf(Message.mMethod);
    if (!List || List->empty())
        return;
    const sAddress Sender = SenderOf(Message);
    // The header is rewritten for each subscriber, so a message of the object's own is used and
    // the caller's stays as it was.
    mInformMessage = Message;
    for (const sSubscriber &Subscriber : *List) {
        if ((Subscriber.mAddress == Sender) != Originator)
            continue;
        Inform(mInformMessage, Subscriber);
    }
}

// The method becomes the one that the subscriber named when it subscribed: parameter 1 here may
// arrive as parameter 0 there.
void cNetObject::Inform(cZuNetMessage &Message, const sSubscriber &Subscriber)
{
    Message.mConnectionId = Subscriber.mAddress.mConnectionId;
    Message.mDestination = Subscriber.mAddress.mHandle;
    Message.mSource = mHandle;
    Message.mMethod = Subscriber.mMethod;
    if (Subscriber.mDatagram)
        SyscallSendDatagramMessage(Message);
    else
        SyscallSendMessage(Message);
}

UWORD cNetObject::GetNumberOfInformListItems(UWORD Method)
{
    const tInformList *List = InformListOf(Method);
    if (!List) {
        ERR_TRACE("Parameter out of range Object Name: \"%s\" Parameter: %d", mName, Method - PARAMETER_BASE);
        return 0;
    }
    // Walks the whole list, so the cost grows with the number of subscribers.
    return UWORD(std::distance(List->begin(), List->end()));
}

void cNetObject::Reply(const cZuNetMessage &Message, bool Ok)
{
    SendValues(Message.mConnectionId, Message.mSource, Ok ? M_REPLY_OK : M_REPLY_FAIL);
}

// Sends the data that mSendMessage holds, which the caller must have filled in. Nobody is left
// out, and the header is left as the last subscriber's.
void cNetObject::InformEverybodyOf(UWORD Method)
{
    if (const tInformList *List = InformListOf(Method)) {
        for (const sSubscriber &Subscriber : *List)
            Inform(mSendMessage, Subscriber);
    }
}

// Has UpdateNewObject send the value to each subscriber as if it had just joined, including those
// that did not ask for sync.
void cNetObject::InformEverybodyAnew(UWORD Method)
{
    if (const tInformList *List = InformListOf(Method)) {
        for (const sSubscriber &Subscriber : *List)
            UpdateNewObject(Subscriber.mAddress.mConnectionId, Subscriber.mAddress.mHandle, Subscriber.mMethod, Method);
    }
}

void cNetObject::AskForObject(UWORD ConnectionId, const std::string &Path)
{
    // One byte more than the text, for the closing zero: a path of 3 characters gives a length of
    // 4.
    mSendMessage.SetLength(UWORD(Path.size() + 1));
    mSendMessage.SetDataBufferString(Path.c_str(), 0);
    SendTo(ConnectionId, ROUTER_HANDLE, M_REG_FIND_OBJECT);
}

// A failed reply and one too short for the two bytes of a handle both give INVALID_HANDLE.
UWORD cNetObject::FoundHandle(const cZuNetMessage &Answer)
{
    return Answer.mMethod == M_REPLY_OK && Answer.mLength >= 2 ? Answer.GetDataBufferUWORD(0) : INVALID_HANDLE;
}

void cNetObject::SendTo(UWORD ConnectionId, UWORD Handle, UWORD Method)
{
    mSendMessage.mConnectionId = ConnectionId;
    mSendMessage.mDestination = Handle;
    mSendMessage.mMethod = Method;
    SyscallSendMessage(mSendMessage);
}

// For a local receiver the message is handed straight to the router instead of going through
// SyscallSendMessage. In both cases the data must have been set before.
void cNetObject::DeliverTo(UWORD ConnectionId, UWORD Handle, UWORD Method)
{
    if (ConnectionId != LOCAL_CONNECTION) {
        SendTo(ConnectionId, Handle, Method);
        return;
    }
    mSendMessage.mConnectionId = LOCAL_CONNECTION;
    mSendMessage.mDestination = Handle;
    mSendMessage.mMethod = Method;
    gRegistryRouter->Deliver(mSendMessage);
}

// The subscriber is taken from the data and not from the header, so a third object can link two
// others.
void cNetObject::AddObjectToInformList(const cZuNetMessage &Message)
{
    sSubscription Wanted;
    if (!UnpackRecord(Message, Wanted)) {
        ERR_TRACE("Short subscription for \"%s\", Length: %d, ConnectionId: %d", mName, Message.mLength,
                  Message.mConnectionId);
        return;
    }
    tInformList *List = InformListOf(Wanted.mSourceMethod);
    if (!List) {
        ERR_TRACE("Add Parameter out of range Object Name: \"%s\" Parameter: %d, "
                  "mNumberOfParameters: %d",
                  mName, Wanted.mSourceMethod - PARAMETER_BASE, int(mInformLists.size()));
        ERR_TRACE("ConnectionId: %d, Handle: %d, DestinationMethod: 0x%X, "
                  "SourceMethod: 0x%X",
                  Wanted.mConnectionId, Wanted.mHandle, Wanted.mDestinationMethod, Wanted.mSourceMethod);
        return;
    }
    const sAddress Subscriber = {Wanted.mConnectionId, Wanted.mHandle};
    // One subscriber may be listed several times with different destination methods. Only a repeat
    // of the same pair is ignored, whatever its datagram and sync flags, and it gets no present
    // value either.
    const bool Known = std::any_of(List->begin(), List->end(), [&](const sSubscriber &Entry) {
        return Entry.mAddress == Subscriber && Entry.mMethod == Wanted.mDestinationMethod;
    });
    // Decided before anything is sent, so that the subscriber does not count a subscription that
    // is not on the list.
    if (Known || !cRemembered::HasRoomFor(Subscriber))
        return;
    List->emplace_front(Subscriber, Wanted.mDestinationMethod, Wanted.mDatagram != 0, Wanted.mSync != 0);
    // The notice has no data, and mSendMessage may still hold that of an earlier message.
    mSendMessage.SetLength(0);
    DeliverTo(Wanted.mConnectionId, Wanted.mHandle, M_OBJECT_ADD_TO_DELETE_LIST);
    if (Wanted.mSync)
        UpdateNewObject(Wanted.mConnectionId, Wanted.mHandle, Wanted.mDestinationMethod, Wanted.mSourceMethod);
}

void cNetObject::RemoveObjectFromInformList(const cZuNetMessage &Message)
{
    sSubscription Unwanted;
    if (!ReadFields(Unwanted, Message.mData.get(), Message.mLength, 0, sSubscription::eRemove)) {
        ERR_TRACE("Short unsubscription for \"%s\", Length: %d, ConnectionId: %d", mName, Message.mLength,
                  Message.mConnectionId);
        return;
    }
    tInformList *List = InformListOf(Unwanted.mSourceMethod);
    if (!List) {
        ERR_TRACE("Remove Parameter out of range Object Name: \"%s\" Parameter: %d "
                  "Adjusted: %d, mNumberOfParameters: %d",
                  mName, Unwanted.mSourceMethod, Unwanted.mSourceMethod - PARAMETER_BASE, int(mInformLists.size()));
        ERR_TRACE("ConnectionId: %d, Handle: %d, Method: %d", Unwanted.mConnectionId, Unwanted.mHandle,
                  Unwanted.mDestinationMethod);
        return;
    }
    const sAddress Subscriber = {Unwanted.mConnectionId, Unwanted.mHandle};
    const auto Removed = List->remove_if([&](const sSubscriber &Entry) {
        return Entry.mAddress == Subscriber && Entry.mMethod == Unwanted.mDestinationMethod;
    });
    // Sent only when an entry was really removed. A notice for an unknown subscription would lower
    // the subscriber's count once too often, and it could forget an informer that still has it on
    // a list.
    if (Removed)
        SendValues(Unwanted.mConnectionId, Unwanted.mHandle, M_OBJECT_REMOVE_FROM_DELETE_LIST);
}

void cNetObject::AddObjectToDeleteList(const cZuNetMessage &Message)
{
    const sAddress Sender = SenderOf(Message);
    // Before stays one entry behind Next, because splice_after moves the entry that follows the
    // one it is given. With A, B, C on the list, a repeat from C gives C, A, B, and the next
    // message from C is matched at the first step. An entry that is in front already stays there.
    for (auto Before = mDeleteList.before_begin(), Next = mDeleteList.begin(); Next != mDeleteList.end();
         Before = Next++) {
        if (Next->mAddress != Sender)
            continue;
        ++Next->mSubscriptions;
        // An informer's subscriptions come in a row.
        mDeleteList.splice_after(mDeleteList.before_begin(), mDeleteList, Before);
        return;
    }
    if (cRemembered::HasRoomFor(Sender))
        mDeleteList.emplace_front(Sender);
}

void cNetObject::DecrementDeleteListRefCount(const cZuNetMessage &Message)
{
    const sAddress Sender = SenderOf(Message);
    // The count is lowered within the test, and only for the sender, as && stops at any other
    // address. An informer with a count of 3 stays through two removals and goes with the third;
    // an unknown sender changes nothing.
    mDeleteList.remove_if(
        [&](sInformer &Informer) { return Informer.mAddress == Sender && --Informer.mSubscriptions == 0; });
}

// The sender may have been follower, informer or both, so both kinds of list are searched. Its
// entries go whatever their count, and nothing is sent back to an object that is gone.
void cNetObject::ObjectDeleted(const cZuNetMessage &Message)
{
    const sAddress Sender = SenderOf(Message);
    const auto Gone = [&](const auto &Entry) { return Entry.mAddress == Sender; };
    for (tInformList &List : mInformLists)
        List.remove_if(Gone);
    mDeleteList.remove_if(Gone);
}
