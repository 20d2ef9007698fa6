#pragma once

#include "NetObject.h"

#include <atomic>

/// Two people on one control. A unit passes an edit on to everybody but its sender, so when two edits cross on their
/// way, one screen is left with a value that the unit does not hold. Therefore the present value is asked for behind an
/// edit. The messages of a connection stay in order: however slow it is, the answer is what this edit and all before it
/// have led to. For each parameter one question is out at a time, and who drags asks anew with its answer.
///
/// It belongs to the net object that has the parameters, and is used under the poll lock.
class cCrossingEdits {
public:
    explicit cCrossingEdits(cNetObject &Object);

    /// For the objects that the parameter follows.
    void EditHasLeft(UWORD Method);

    /// Answers are methods behind those of the parameters.
    bool IsAnswer(const cZuNetMessage &Message) const { return Message.mMethod >= mFirstAnswer; }
    /// Turns it into a value of its parameter. False when an edit has left since the question.
    bool TakeAnswer(cZuNetMessage &Answer);

    /// Who was asked has gone, or is followed no longer. Returns the parameters whose edits it has not answered.
    std::vector<UWORD> ForgetQuestions();

protected:
    void Ask(UWORD Method);
    bool IsAsked(UWORD Method) const;

    cNetObject &mObject;

private:
    struct sQuestion {
        UWORD mMethod;
        UWORD mAnswer;
        bool mOnceMore = false;
    };

    const int mFirstAnswer;
    UWORD mLastAnswer = 0;
    std::vector<sQuestion> mQuestions;
};

/// A net object whose first parameter the user of this program and others change.
template <class tObject>
class cEditedObject : public tObject {
public:
    using tObject::tObject;
    ~cEditedObject() override { this->Unregister(); }

    /// The user has changed the value. It leaves with the next tick.
    void Edited() { mEditWaits = true; }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == M_OBJECT_DELETED)
            mCrossingEdits.ForgetQuestions();
        if (!mCrossingEdits.IsAnswer(Message) || (mCrossingEdits.TakeAnswer(Message) && !mEditWaits))
            tObject::EntrypointMessage(Message);
    }

    void ActionTick() override
    {
        const bool EditLeaves = mEditWaits.exchange(false);
        tObject::ActionTick();
        if (EditLeaves)
            mCrossingEdits.EditHasLeft(PARAMETER_BASE);
    }

    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override
    {
        mCrossingEdits.ForgetQuestions();
        tObject::ConnectionTerminated(ConnectionId, LostComms);
    }

private:
    std::atomic<bool> mEditWaits = false;
    cCrossingEdits mCrossingEdits{*this};
};
