#pragma once

#include "ParameterPost.h"
#include "UnitCommands.h"

#include "zunet/objects/PollLocked.h"

#include <QObject>

#include <map>

/// The application's mirror of an object of the unit whose values no driver of a cParamHub carries: records, lists,
/// notices, questions and answers. It is a member of a backend, whose functions it calls in the GUI thread, in the
/// order in which the unit has spoken. The backend itself is no net object and takes no lock.
///
///     mMirror.Follow(LEVEL, [this](UBYTE Level, bool Valid) { ... });
///     mMirror.Follow(FAILED, [this](const cZuNetMessage &Reason) { ... }, cUnitMirror::eNotice);
///     mMirror.Send(LEVEL, UBYTE(2));
///
/// A receiver names the fields that it expects, and is not called, with a trace, for data that is too short; or it
/// takes the message as it is. What is sent are fields, too, or one message with the data. GUI thread; a mirror can be
/// deleted at any moment, also by one of its receivers.
class cUnitMirror : public QObject {
public:
    enum eLink {
        /// The unit tells the present value and each change, and takes what is sent.
        eBothWays,
        eFromUnit,
        /// Has no present value: the unit tells that something has happened.
        eNotice,
        eToUnit
    };

    /// A parameter of model/protocol, of any kind, or its number.
    struct sId {
        sId(UWORD Id) : mId(Id) { }
        sId(const auto &Parameter) requires requires { Parameter.mId; } : mId(Parameter.mId)
        {
        }
        operator UWORD() const { return mId; }

        UWORD mId;
    };

    /// The mirror has the target's parameters by the same numbers. Without a target path nothing is linked yet.
    cUnitMirror(const std::string &Name, const std::string &TargetPath, UWORD NumberOfParameters);
    ~cUnitMirror() override;

    template <class fReceive>
    void Follow(sId Id, fReceive Receive, eLink Link = eBothWays)
    {
        OnAnswer(Id, std::move(Receive));
        AddLink(Id, Link);
    }
    /// The same for a record that travels whole while several people change its parts, which tRecord::Parts lists.
    template <class tRecord, class fReceive>
    void FollowRecord(sId Id, fReceive Receive)
    {
        FollowRecord(Id, cSharedRecords::TakeOverIn<tRecord>, std::move(Receive));
    }
    /// TakeOver knows the parts. The syscall thread calls it, too.
    template <class fReceive>
    void FollowRecord(sId Id, cSharedRecords::fTakeOver TakeOver, fReceive Receive)
    {
        OnAnswer(Id, std::move(Receive));
        AddLink(Id, eBothWays, std::move(TakeOver));
    }
    /// Links a parameter that is only sent.
    void LinkToUnit(sId Id) { AddLink(Id, eToUnit); }
    /// Fetches the present value.
    void Refresh(sId Id);
    /// Follows another object, or none. From now on nothing goes to the old one, and nothing of it is received.
    void Retarget(const std::string &TargetPath);

    /// A linked parameter: leaves at once, or as soon as its link is made; each time. The unit does not tell it back.
    void Send(sId Id, const auto &...Data) { SendNow(MessageOf(Id, Data...)); }
    /// A linked parameter that a hand moves: its last value leaves with the next tick. If another user's edit crosses
    /// it, the receiver gets what the unit holds.
    void Edit(sId Id, const auto &...Data) { (*mPost)->Send(MessageOf(Id, Data...), true); }

    /// Of a record the unit gets only what differs from Before: what others have changed since, or change just now,
    /// stays.
    template <class tRecord>
    void EditRecord(sId Id, const tRecord &Before, const tRecord &Edited)
    {
        (*mPost)->EditRecord(MessageOf(Id, Before), MessageOf(Id, Edited));
    }

    /// Any method of the target, without a link. A target that is not there answers M_REPLY_FAIL.
    void Request(UWORD Method, const auto &...Data) { SendRequest(MessageOf(Method, Data...)); }
    /// For what the target sends back: M_REPLY_OK, M_REPLY_FAIL or a method of its own.
    template <class fReceive>
    void OnAnswer(UWORD Method, fReceive Receive)
    {
        mReceivers[Method] = Receiver(std::function(std::move(Receive)));
    }

private:
    struct sLink {
        UWORD mId;
        eLink mKind;
        cSharedRecords::fTakeOver mTakeOver;
    };
    /// False when the data is too short.
    using fReceiver = std::function<bool(const cZuNetMessage &)>;

    static fReceiver Receiver(std::function<void(const cZuNetMessage &)> Receive);
    template <class... tFields>
    static fReceiver Receiver(std::function<void(tFields...)> Receive)
    {
        return [Receive = std::move(Receive)](const cZuNetMessage &Message) {
            std::tuple<std::decay_t<tFields>...> Fields;
            cFieldReader Reader(Message.mData.get(), Message.mLength);
            std::apply([&](auto &...Field) { (Reader.Field(Field), ...); }, Fields);
            if (Reader.Complete())
                std::apply(Receive, Fields);
            return Reader.Complete();
        };
    }

    static cZuNetMessage MessageOf(UWORD Method, const cZuNetMessage &Data);
    static cZuNetMessage MessageOf(UWORD Method, const auto &...Fields)
    {
        cZuNetMessage Message;
        Message.mMethod = Method;
        Message.SetValues(Fields...);
        return Message;
    }

    void AddLink(UWORD Id, eLink Kind, cSharedRecords::fTakeOver TakeOver = nullptr);
    void Link(const sLink &Wanted, bool Remove = false);
    void SendNow(const cZuNetMessage &Value);
    void SendRequest(cZuNetMessage Request);
    void Close();
    void ApplyValues();

    const std::string mName;
    const UWORD mNumberOfParameters;
    std::string mTargetPath;
    std::map<UWORD, fReceiver> mReceivers;
    /// In the order of linking.
    std::vector<sLink> mLinks;
    /// Made with the first request.
    std::optional<cPollLocked<cUnitCommands>> mRequests;
    /// Each target has a post of its own: values on their way end with it.
    std::shared_ptr<cPollLocked<cParameterPost>> mPost;
};
