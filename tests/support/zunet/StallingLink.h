#pragma once

#include "MessagingCoreTest.h"

#include "zunet/objects/RegistryRouter.h"

#include <climits>
#include <deque>
#include <map>

/// One of several programs' links to the unit, all in one process. The program's objects link to "NAME OBJECT" instead
/// of the unit's "OBJECT"; either side sees stand-ins of the other's objects, so that each link has its own
/// subscriptions. What one side sends waits here until the other one may hear it, each way in order.
class cStallingLink {
public:
    enum eWay { eToUnit, eToProgram };

    cStallingLink(const std::string &Name, std::initializer_list<const char *> ObjectsOfUnit) : mName(Name)
    {
        for (const char *Object : ObjectsOfUnit)
            StandInFor(gRegistryRouter->GetObjectHandle(Object), eToUnit, Name + " " + Object);
    }

    /// While it stalls, only what is let through arrives.
    void Stall(bool Stalls)
    {
        mStalls = Stalls;
        for (const eWay Way : {eToUnit, eToProgram})
            LetThrough(Way, Stalls ? 0 : INT_MAX);
    }
    void LetThrough(eWay Way, int Count)
    {
        while (!mWaiting[Way].empty()) {
            // What is asked behind an edit leaves with it.
            const UWORD Method = mWaiting[Way].front().mMethod;
            const bool IsQuestion = Method == M_OBJECT_ADD_TO_INFORM_LIST || Method == M_OBJECT_REMOVE_FROM_INFORM_LIST;
            if (!IsQuestion && --Count < 0)
                return;
            SyscallSendMessage(mWaiting[Way].front());
            mWaiting[Way].pop_front();
        }
    }

private:
    /// Hears on one side what the object is sent that it stands for.
    class cStandIn : public cNetObject {
    public:
        cStandIn(const std::string &Name, cStallingLink &Link, UWORD Original, eWay Way)
            : cNetObject(Name, 0), mLink(Link), mOriginal(Original), mWay(Way)
        {
        }
        ~cStandIn() override { Unregister(); }

        void EntrypointMessage(cZuNetMessage &Message) override { mLink.Carry(Message, mOriginal, mWay); }

    private:
        cStallingLink &mLink;
        const UWORD mOriginal;
        const eWay mWay;
    };

    UWORD StandInFor(UWORD Original, eWay Way, const std::string &Name)
    {
        auto &StandIn = mStandIns[Way][Original];
        if (!StandIn)
            StandIn = std::make_unique<cStandIn>(Name, *this, Original, Way);
        return StandIn->GetHandle();
    }

    /// The sender's own stand-in is on the far side, and is heard the other way round.
    UWORD SenderBeyond(UWORD Sender, eWay Way)
    {
        return StandInFor(Sender, Way == eToUnit ? eToProgram : eToUnit, mName + " " + std::to_string(Sender));
    }

    void Carry(const cZuNetMessage &Message, UWORD Original, eWay Way)
    {
        cZuNetMessage Carried = Message;
        Carried.mDestination = Original;
        Carried.mSource = SenderBeyond(Message.mSource, Way);
        // A subscription names its subscriber behind the connection.
        if (Message.mMethod == M_OBJECT_ADD_TO_INFORM_LIST || Message.mMethod == M_OBJECT_REMOVE_FROM_INFORM_LIST)
            Carried.SetDataBufferUWORD(SenderBeyond(Message.GetDataBufferUWORD(2), Way), 2);
        mWaiting[Way].push_back(std::move(Carried));
        if (!mStalls)
            LetThrough(Way, INT_MAX);
    }

    const std::string mName;
    bool mStalls = false;
    std::map<UWORD, std::unique_ptr<cStandIn>> mStandIns[2];
    std::deque<cZuNetMessage> mWaiting[2];
};
