#pragma once

#include "zunet/objects/NetObject.h"

#include <atomic>
#include <mutex>

/// Two people on one control. A unit passes an edit on to everybody but its sender, so when two edits cross on their
/// way, one screen is left with a value that the unit does not hold. Therefore: when a value comes within a second of
/// an own edit of the same parameter, its sender is asked for the present one, once, after 200 ms of quiet.
class cCrossingEdits {
public:
    /// The user has changed the parameter. Any thread.
    void Edited(UWORD Method);

    /// For each message and on each tick of the net object that has the parameters.
    void MessageCame(const cZuNetMessage &Message);
    void Tick(cNetObject &Object);
    bool NeedsTicks() const { return mHasEdits; }

private:
    struct sEdit {
        UWORD mMethod;
        int mTicksSinceEdit = 0;
        int mTicksOfQuiet = 0;
        /// Who has sent a value since.
        UWORD mConnectionId = INVALID_CONNECTION;
        UWORD mHandle = INVALID_HANDLE;
    };

    sEdit *Find(UWORD Method);

    /// Most messages and ticks find no edit: they take no lock.
    std::atomic<bool> mHasEdits = false;
    std::mutex mMutex;
    std::vector<sEdit> mEdits;
};

/// A net object whose first parameter the user of this program and others change.
template <class tObject>
class cEditedObject : public tObject {
public:
    using tObject::tObject;
    ~cEditedObject() override { this->Unregister(); }

    void Edited() { mEdits.Edited(PARAMETER_BASE); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        mEdits.MessageCame(Message);
        tObject::EntrypointMessage(Message);
    }

    void ActionTick() override
    {
        tObject::ActionTick();
        mEdits.Tick(*this);
    }

private:
    cCrossingEdits mEdits;
};
