/*
 * Declares a channel's compressor as a settings object and a driver. The settings object decides
 * which values are accepted, what the defaults are and what goes into its stored status; the
 * driver has a method for each kind of DSP word. The side-chain filter is a member with its own
 * driver interface, which the same driver implements, so both halves end at one processor. A
 * separate intermediate gives the editing pages one object for a single compressor or a stereo
 * pair.
 */
#pragma once

#include "SideChainPEQMirror.h"
#include "SideChainPEQUnit.h"

#include "model/protocol/Compressor.h"
#include "unit/dsp/CompressorParamAddressList.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/objects/LinkedIntermediate.h"
#include "unit/objects/UnitDriver.h"

// cCompressor keeps only a reference to its driver, so this declaration is enough; the driver's
// definition follows the class because its base is cUnitDriver<cCompressor>.
class cCompressorDriver;

/// The compressor of a channel, with the filter in front of its detector.
class cCompressor : public cUnitSettings {
public:
    // These numbers are what Value() and Apply() take. Inserting one shifts those after it,
    // eFirstOfEmulations included, which is 11 here.
    enum eSetting {
        eType,
        eEnable,
        eWetGain,
        eDryGain,
        eParallel,
        eThreshold,
        eAttack,
        eRelease,
        eRatio,
        eMakeupGain,
        eSoftKnee,
        eFirstOfEmulations
    };
    static const sSettingsTable TABLE;

    /// The parameters that are no settings of the table: the range of the make-up gain, and the filter.
    static constexpr UWORD EXTRA_PARAMETERS = 1 + sSideChainSettings::NUMBER_OF_PARAMETERS;

    // The driver is kept by reference and must exist for as long as the compressor does.
    cCompressor(const std::string &Name, cCompressorDriver &Driver, cNonVolatileStorageManager &Storage,
                bool LoadDefaults);
    ~cCompressor() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    // The tick goes to the filter alone.
    void ActionTick() override { mSideChain.ActionTick(); }
    /// Loads the defaults of the present type.
    void LoadDefaultsAndInform() override { LoadDefaultsOf(Value(eType)); }
    // Unlike LoadDefaultsAndInform(), this ignores the present type and goes back to MANUAL_RMS.
    void Reset() override { LoadDefaultsOf(nCompressor::MANUAL_RMS); }

    /// The value of MAKEUP_RANGE: the lowest and the highest gain.
    struct sMakeupRange {
        GAIN mLowest = GainOf(nCompressor::MAKEUP_GAIN.mMin);
        GAIN mHighest = GainOf(nCompressor::MAKEUP_GAIN.mMax);

        // The order of the calls is the layout of the value: lowest gain, highest gain, then a
        // skipped place.
        template <class tRecord, class tFields>
        static void Fields(tRecord &Record, tFields &Fields)
        {
            Fields.Field(GainToUWORD(Record.mLowest));
            Fields.Field(GainToUWORD(Record.mHighest));
            Fields.Skip(1);
        }
    };

protected:
    void Apply(int Setting) override;
    std::optional<SLONG> Accept(int Setting, SLONG Value) const override;
    // It is given a setting but no type, although defaults are loaded per type; mDefaultType holds
    // a type for the object.
    SLONG DefaultOf(int Setting) const override;
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    static bool IsCompressorTypeEnabled(SLONG Type);
    void LoadDefaultsOf(SLONG Type);

    cCompressorDriver &mDriver;
    cSideChainPEQUnit mSideChain;
    SLONG mDefaultType = nCompressor::MANUAL_RMS;
};

/// Writes a compressor's words.
class cCompressorDriver : public cUnitDriver<cCompressor>, public cSideChainDriverInterface {
public:
    // The processor and the address list are kept by reference, so neither may be a temporary.
    cCompressorDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                      const sCompressorParamAddressList &Addresses, UWORD SideChainBase, bool LoadDefaults = false);

    void ChangeDetector(bool RMS);
    void ChangeThreshold(GAIN Threshold);
    void ChangeKnee(bool Soft);
    void ChangeRatio(double Ratio);
    void ChangeAttack(double Seconds);
    void UseExponentialRelease(double Seconds);
    void UseLinearRelease(double Seconds);
    // Takes a word for both forms of release, so one call settles the two together.
    void SetReleaseCoeffs(ULONG Linear, ULONG Exponential);
    void ChangeMakeupGain(GAIN Gain);
    void ChangeWetDry(GAIN Dry, GAIN Wet);
    void UpdateCoefficients(UBYTE Band, const sBiquadWords &Words) override;

private:
    cFPGAAudioProc &mProcessor;
    const sCompressorParamAddressList &mAddresses;
    const UWORD mSideChainBase;
};

/// What the pages edit for one compressor or those of a stereo pair.
class cCompressorIntermediate : public cLinkedIntermediate {
public:
    cCompressorIntermediate(const std::string &Name, const std::string &Left, const std::string &Right);
    ~cCompressorIntermediate() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    cSideChainPEQMirror mSideChain;
};
