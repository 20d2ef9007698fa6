/*
 * Declares a gate's side-chain filter as a network object, the driver behind it and the object
 * that the pages edit. The driver creates the filter object and hands itself over as the interface
 * through which the filter writes its sections. The pages' object has no filter of its own, just a
 * mirror linked to one or two of them.
 */
#pragma once

#include "SideChainPEQMirror.h"
#include "SideChainPEQUnit.h"

#include "unit/objects/UnitDriver.h"
#include "unit/objects/UnitObject.h"

/// The side-chain filter of an input's gate.
class cSideChainPEQNetObject : public cUnitObject {
public:
    // Also used by cSideChainPEQIntermediate, since the mirror links equal method numbers.
    static constexpr UWORD FIRST_METHOD = nSideChain::GATE_FILTER.mFirst;

    // Driver must outlive the object, which keeps a reference and may write through it from the
    // constructor on.
    cSideChainPEQNetObject(const std::string &Name, cSideChainDriverInterface &Driver,
                           cNonVolatileStorageManager &Storage, bool LoadDefaults);
    ~cSideChainPEQNetObject() override;

    cSideChainPEQUnit &Filter() { return mFilter; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    // Counts down the transition to a band-pass.
    void ActionTick() override { mFilter.ActionTick(); }
    void LoadDefaultsAndInform() override { mFilter.LoadDefaultsAndInform(); }

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    cSideChainPEQUnit mFilter;
};

class cSideChainPEQDriver : public cUnitDriver<cSideChainPEQNetObject>, public cSideChainDriverInterface {
public:
    cSideChainPEQDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                        UWORD Base, bool LoadDefaults = false);

    void UpdateCoefficients(UBYTE Band, const sBiquadWords &Words) override;

private:
    cFPGAAudioProc &mProcessor;
    const UWORD mBase;
};

/// What the pages edit for one gate's filter or those of a stereo pair.
class cSideChainPEQIntermediate : public cNetObject {
public:
    cSideChainPEQIntermediate(const std::string &Name, const std::string &Left, const std::string &Right);
    ~cSideChainPEQIntermediate() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    cSideChainPEQMirror mFilter;
};
