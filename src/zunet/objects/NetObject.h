#pragma once

#include "Syscall.h"

#include <forward_list>
#include <string>
#include <vector>

/// The base of every addressable object. It has a unique name and numbered
/// parameters, knows who wants to hear of each parameter, and is told when one
/// of those whom it listens to goes away.
///
/// All handlers run on the syscall thread under the poll lock. Build and delete
/// net objects under a cPollLock: from the base constructor on, a tick or
/// message may reach them. A derived destructor calls Unregister() first.
class cNetObject {
public:
    /// Scan asks for ActionTick on every tick, TockScan for ActionTock after it.
    cNetObject(const std::string &Name, UWORD NumberOfParameters, bool Scan = false, bool TockScan = false);
    virtual ~cNetObject();
    cNetObject(const cNetObject &) = delete;
    cNetObject &operator=(const cNetObject &) = delete;

    void Unregister();

    /// Derived classes handle their own methods and pass the rest on. The message
    /// is gone after the call.
    virtual void EntrypointMessage(cZuNetMessage &Message);
    virtual void ActionTick();
    virtual void ActionTock();
    virtual void ConnectionTerminated(UWORD ConnectionId, bool LostComms);
    /// Sends a new subscriber the present value of the parameter SourceMethod, as
    /// DestinationMethod.
    virtual void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod);

    /// An object of which there are hundreds does without ActionTick while it has nothing to do. Any thread.
    void PauseTicks();
    void ResumeTicks();

    /// Tells the subscribers of the message's parameter, except the message's
    /// originator, who knows already.
    void InformOtherObjects(const cZuNetMessage &Message);
    /// Tells only the originator, as far as it subscribes.
    void InformThisObject(const cZuNetMessage &Message);
    /// Asks the objects that this parameter follows, and that hear of its edits, for the present value. It comes once,
    /// as the method Answer.
    void FetchFollowed(UWORD Method, UWORD Answer);

    UWORD GetHandle() const { return mHandle; }
    /// Empty when the object could not be registered.
    const char *GetName() const { return mName; }
    UWORD GetNumberOfParameters() const { return UWORD(mInformLists.size()); }
    UWORD GetNumberOfInformListItems(UWORD Method);

    /// Called by the router.
    void YourHandleIs(UWORD Handle, const char *Name);

protected:
    /// Sends the values, one behind the other, as data of the method.
    template <class... tValues>
    void SendValues(UWORD ConnectionId, UWORD Handle, UWORD Method, const tValues &...Values)
    {
        mSendMessage.SetValues(Values...);
        SendTo(ConnectionId, Handle, Method);
    }

    /// Changes the object through its own handler, on the syscall thread.
    template <class... tValues>
    void SendToMyself(UWORD Method, const tValues &...Values)
    {
        SendValues(LOCAL_CONNECTION, mHandle, Method, Values...);
    }

    /// Tells every subscriber of the parameter.
    template <class... tValues>
    void InformEverybody(UWORD Method, const tValues &...Values)
    {
        mSendMessage.SetValues(Values...);
        InformEverybodyOf(Method);
    }
    /// The same with the data that mSendMessage has.
    void InformEverybodyOf(UWORD Method);
    /// Tells every subscriber what a new one would be told.
    void InformEverybodyAnew(UWORD Method);

    /// Tells the subscribers behind one connection, for what concerns nobody else.
    template <class... tValues>
    void InformConnection(UWORD ConnectionId, UWORD Method, const tValues &...Values)
    {
        const tInformList *List = InformListOf(Method);
        if (!List)
            return;
        mSendMessage.SetValues(Values...);
        for (const sSubscriber &Subscriber : *List) {
            if (Subscriber.mAddress.mConnectionId == ConnectionId)
                Inform(mSendMessage, Subscriber);
        }
    }

    /// For a parameter that is told again and again, changed or not: tells the same values as last time. Objects of
    /// this process that have asked for the present value still hold them, and are spared.
    template <class... tValues>
    void InformAgain(UWORD Method, const tValues &...Values)
    {
        const tInformList *List = InformListOf(Method);
        if (!List)
            return;
        for (const sSubscriber &Subscriber : *List) {
            if (Subscriber.mSync && Subscriber.mAddress.mConnectionId == LOCAL_CONNECTION)
                continue;
            mSendMessage.SetValues(Values...);
            Inform(mSendMessage, Subscriber);
        }
    }

    /// M_REPLY_OK or M_REPLY_FAIL to the sender, without data.
    void Reply(const cZuNetMessage &Message, bool Ok);

    /// Asks the router at the other end of the connection, or of this process, for an object. The answer is M_REPLY_OK
    /// with its handle or M_REPLY_FAIL.
    void AskForObject(UWORD ConnectionId, const std::string &Path);
    /// The handle in such an answer; INVALID_HANDLE when there is none.
    static UWORD FoundHandle(const cZuNetMessage &Answer);

    /// Sends mSendMessage with the data that it has.
    void SendTo(UWORD ConnectionId, UWORD Handle, UWORD Method);
    /// The same, but an object of this process has handled it when this returns. Under the poll lock, for the
    /// bookkeeping of links.
    void DeliverTo(UWORD ConnectionId, UWORD Handle, UWORD Method);

    cZuNetMessage mSendMessage;

private:
    /// Where an object is: which connection, which handle there.
    struct sAddress {
        UWORD mConnectionId;
        UWORD mHandle;

        auto operator<=>(const sAddress &) const = default;
    };

    /// An object that this one remembers because it has asked for that. Those behind one connection can make a process
    /// remember only so much. Under the poll lock.
    class cRemembered {
    public:
        explicit cRemembered(const sAddress &Address);
        ~cRemembered();
        cRemembered(const cRemembered &) = delete;
        cRemembered &operator=(const cRemembered &) = delete;

        /// False, with a trace, when there is no room for one more.
        static bool HasRoomFor(const sAddress &Address);

        const sAddress mAddress;
    };

    struct sSubscriber : cRemembered {
        sSubscriber(const sAddress &Address, UWORD Method, bool Datagram, bool Sync)
            : cRemembered(Address), mMethod(Method), mDatagram(Datagram), mSync(Sync)
        {
        }

        const UWORD mMethod;
        const bool mDatagram;
        const bool mSync;
    };

    /// An object whose inform lists hold this one, and how often.
    struct sInformer : cRemembered {
        using cRemembered::cRemembered;

        UWORD mSubscriptions = 1;
    };

    using tInformList = std::forward_list<sSubscriber>;

    static sAddress SenderOf(const cZuNetMessage &Message) { return {Message.mConnectionId, Message.mSource}; }

    tInformList *InformListOf(UWORD Method)
    {
        const int Parameter = Method - PARAMETER_BASE;
        return Parameter >= 0 && Parameter < int(mInformLists.size()) ? &mInformLists[std::size_t(Parameter)] : nullptr;
    }
    /// Whoever remembers this object: its informers and its subscribers, each once.
    std::vector<sAddress> Partners() const;
    void Inform(const cZuNetMessage &Message, bool Originator);
    void Inform(cZuNetMessage &Message, const sSubscriber &Subscriber);
    void AddObjectToInformList(const cZuNetMessage &Message);
    void RemoveObjectFromInformList(const cZuNetMessage &Message);
    void AddObjectToDeleteList(const cZuNetMessage &Message);
    void DecrementDeleteListRefCount(const cZuNetMessage &Message);
    void ObjectDeleted(const cZuNetMessage &Message);

    const char *mName = "";
    UWORD mHandle = INVALID_HANDLE;
    bool mRegistered = false;
    std::vector<tInformList> mInformLists;
    std::forward_list<sInformer> mDeleteList;
    cZuNetMessage mInformMessage;
};
