#pragma once

#include "SideChainSettings.h"

#include "unit/objects/ObjectPart.h"
#include "unit/objects/StoredBlock.h"

/// Writes a side-chain filter's sections.
class cSideChainDriverInterface {
public:
    virtual void UpdateCoefficients(UBYTE Band, const sBiquadWords &Words) = 0;

protected:
    ~cSideChainDriverInterface() = default;
};

/// The side-chain filter of a dynamics processor, with its parameters among those of the object that contains it:
///
///     if (!mSideChain.EntrypointMessage(Message))
///         cUnitSettings::EntrypointMessage(Message);
///
/// Whoever edits a band is answered with the band's record, which carries the new section: the other filter of a stereo
/// pair takes it from there.
class cSideChainPEQUnit : cObjectPart {
public:
    cSideChainPEQUnit(cNetObject &Object, UWORD FirstMethod, cSideChainDriverInterface &Driver,
                      cNonVolatileStorageManager &Storage, bool LoadDefaults = false);

    /// False when the parameter is not the filter's.
    bool EntrypointMessage(cZuNetMessage &Message);
    bool UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod);
    /// The object's ticks are the filter's alone: it pauses them while it needs none.
    void ActionTick();

    /// The filter's part of the object's status record.
    const sSideChainSettings &GetSettings() const { return *mSettings; }
    /// Informs everybody when anything changes.
    void SetSettings(const sSideChainSettings &Settings);
    void LoadDefaultsAndInform();
    /// Keeps a band's settings with a Q that is no step of its width, until the band gets a width or a record. It is
    /// heard from the band's next edit on.
    void SetBandDataWithQ(UBYTE Band, const sFilterBand &Settings, float Q);

private:
    void Take(const sSideChainSettings &Settings);
    void Edit(UWORD Parameter, SLONG Value);
    void Inform(UWORD Parameter);
    /// Brings the DSP up to date.
    void Write();

    cSideChainDriverInterface &mDriver;
    cStoredBlock mBlock;
    sSideChainSettings *const mSettings;
    /// By band; 0 for none.
    const std::span<float> mExplicitQ;
    std::array<sBiquadWords, sSideChainSettings::NUMBER_OF_BANDS> mWritten;
    /// A band-pass that has just been switched on is on its way to its frequency.
    int mTicksOfTransition = 0;
};
