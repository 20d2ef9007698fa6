#pragma once

#include "objects/NetObject.h"

/// A net object of the unit whose state scenes store and recall. The state travels as a status record: a version byte
/// and the object's values.
class cUnitObject : public cNetObject {
public:
    using cNetObject::cNetObject;

    /// A safe object ignores scene recalls.
    void SetRecallSafe(bool Safe) { mRecallSafe = Safe; }
    bool IsRecallSafe() const { return mRecallSafe; }

    /// What method 12 does; objects that don't override it refuse.
    virtual void LoadDefaultsAndInform();
    /// Back to how the unit comes from the factory.
    virtual void Reset() { LoadDefaultsAndInform(); }

    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    /// Writes the whole record, version byte included. Called twice: once to measure it.
    virtual void GetStatus(cFieldWriter &Status) const = 0;
    /// Takes a whole record or changes nothing; everything that changes is informed. Recall is false for the undo scene
    /// and the current settings, which jump and know no safe values.
    virtual void SetStatus(const cZuNetMessage &Status, bool Recall) = 0;
    void TraceShortMessage(const cZuNetMessage &Message) const;

private:
    bool mRecallSafe = false;
};
