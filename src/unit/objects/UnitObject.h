#pragma once

#include "SettingForm.h"

#include "base/Trace.h"

/// A net object of the unit whose state scenes store and recall. The state travels as a status record: a version byte
/// and the object's values.
template <class tBase>
class cStoringObject : public tBase {
public:
    using tBase::tBase;

    /// Recalls change the object while its flag is set, such as the one in the unit's recall.
    void SetRecallFlag(const bool &IsRecalled) { mIsRecalled = &IsRecalled; }
    static constexpr bool ALWAYS = true, NEVER = false;

    /// What method 12 does; objects that don't override it refuse.
    virtual void LoadDefaultsAndInform() { ERR_TRACE("Object %s has no defaults to load", this->GetName()); }
    /// Back to how the unit comes from the factory.
    virtual void Reset() { LoadDefaultsAndInform(); }

    /// Takes all settings of another object of its kind, and tells those that change.
    void TakeOver(const cStoringObject &Other)
    {
        cZuNetMessage Status;
        Other.PackStatus(Status);
        SetStatus(Status, false);
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        switch (Message.mMethod) {
        case M_ALL_SET_CURRENT_STORE:
            SetStatus(Message, false);
            break;
        case M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED:
            if (*mIsRecalled)
                SetStatus(Message, true);
            break;
        case M_ALL_GET_CURRENT_STORE:
            SendStatus(Message.mConnectionId, Message.mSource);
            break;
        case M_ALL_COPY_DEFAULT_TO_CURRENT_STORE:
            LoadDefaultsAndInform();
            break;
        // Scenes that are updated in parts: objects that don't know which values changed take no part.
        case M_CURRENT_STORE_TRACKING_CHANGES:
            break;
        case M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE:
        case M_ALL_RELATIVE_UPDATE_CURRENT_STORE:
            this->Reply(Message, false);
            break;
        default:
            tBase::EntrypointMessage(Message);
        }
    }

protected:
    /// Writes the whole record, version byte included. Called twice: once to measure it.
    virtual void GetStatus(cFieldWriter &Status) const = 0;
    /// Takes a whole record or changes nothing; everything that changes is informed. Recall is false for the undo scene
    /// and the current settings, which jump and have no safe values but those of zones that they don't know.
    virtual void SetStatus(const cZuNetMessage &Status, bool Recall) = 0;

    /// Takes the record behind the version byte out of the message. One of another version, or that is cut, leaves a
    /// trace and the record as it was. VersionTrace is a printf format for the version found.
    template <class tRecord, class... tForm>
    bool UnpackStatus(const cZuNetMessage &Status, UBYTE Version, const char *VersionTrace, tRecord &Record,
                      const tForm &...Form) const
    {
        const UBYTE Found = Status.mLength > 0 ? Status.mData[0] : 0;
        if (Found != Version) {
            DebugErrTrace(__FILE__, __LINE__, __func__, VersionTrace, Found);
            return false;
        }
        if (ReadFields(Record, Status.mData.get(), Status.mLength, 1, Form...))
            return true;
        TraceShortMessage(Status);
        return false;
    }

    void SendStatus(UWORD ConnectionId, UWORD Handle)
    {
        PackStatus(this->mSendMessage);
        this->SendTo(ConnectionId, Handle, M_REPLY_OK);
    }

    void TraceShortMessage(const cZuNetMessage &Message) const { TraceTooShort(*this, Message); }

private:
    void PackStatus(cZuNetMessage &Message) const
    {
        cFieldWriter Counter;
        GetStatus(Counter);
        Message.SetLength(UWORD(Counter.Offset()));
        cFieldWriter Writer(Message.mData.get(), Message.mLength);
        GetStatus(Writer);
    }

    const bool *mIsRecalled = &ALWAYS;
};

using cUnitObject = cStoringObject<cNetObject>;
