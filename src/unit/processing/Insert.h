#pragma once

#include "model/protocol/Insert.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/objects/LinkedIntermediate.h"
#include "unit/objects/Settle.h"
#include "unit/objects/UnitDriver.h"

class cInsertDriver;

/// An insert point. The channel takes the return only while that is patched and not bypassed; it is muted for a few
/// ticks around every change.
class cInsertNetObject : public cUnitSettings {
public:
    enum eSetting { eBypass, eLevelMode };

    cInsertNetObject(const std::string &Name, cInsertDriver &Driver, cNonVolatileStorageManager &Storage,
                     bool LoadDefaults);
    ~cInsertNetObject() override;

    void SetAssigned(bool Assigned);
    void Reset() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

protected:
    void Apply(int Setting) override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;
    bool ReadOldStatus(UBYTE Version, cFieldReader &Status, std::span<SLONG> Values) const override;

private:
    cInsertDriver &mDriver;
    bool mAssigned = false;
    cSettle mSettle{*this};
    /// Changes are being tracked for the update of scenes, and there has been none.
    bool mKnownUnchanged = false;
};

/// Writes the gains of an insert's send, of its return, and of the way past both.
class cInsertDriver : public cUnitDriver<cInsertNetObject> {
public:
    struct sAddresses {
        UWORD mSend;
        UWORD mReturn;
        UWORD mBypass;
    };

    cInsertDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                  const sAddresses &Addresses, bool LoadDefaults = false);

    void AssignInsert(bool Assigned) { Object().SetAssigned(Assigned); }
    void MuteReturn(GAIN Gain);
    /// An unknown level leaves the gains of the send and of an active return as they are.
    void SetBypassAndLevel(bool Assigned, bool Bypass, nInsert::eInsertLevelMode Level);

private:
    cFPGAAudioProc &mProcessor;
    const sAddresses mAddresses;
};

/// What pages see of the insert of a channel or of a stereo pair; whether it is assigned is the left one's matter.
class cInsertIntermediate : public cLinkedIntermediate {
public:
    /// Right is empty for a mono channel.
    cInsertIntermediate(const std::string &Name, const std::string &Left, const std::string &Right);
};
