#pragma once

#include "FilterBand.h"

#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitDriver.h"
#include "unit/objects/UnitObject.h"

#include <vector>

class cParametricEQDriver;

/// All that a parametric equaliser holds, as it travels.
struct sParametricSettings {
    std::vector<sFilterBand> mBands;
    bool mBypass = false;

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields)
    {
        Fields.Field(std::span(Record.mBands));
        Fields.Field(Record.mBypass);
    }
};

/// The parametric equaliser of a channel. It keeps and applies sections that its intermediate has designed.
class cParametricEQ : public cUnitObject {
public:
    struct sKind {
        /// 1, 2, 4 or 8.
        UBYTE mNumberOfBands = nParametricEQ::BANDS;
        bool mLoadDefaults = false;
        /// Off when another filter has the same place in the DSP at first.
        bool mEnabled = true;
        /// 2 to 4 for the equaliser of a crossover way, whose outer bands are the way's cuts.
        UBYTE mXOverWays = 0;
        UBYTE mXOverWay = 0;
    };

    cParametricEQ(const std::string &Name, cParametricEQDriver &Driver, cNonVolatileStorageManager &Storage,
                  const sKind &Kind);
    ~cParametricEQ() override;

    /// Whether the DSP has this equaliser's sections.
    void SetEnabled(bool Enabled);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void LoadDefaultsAndInform() override;
    void Reset() override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    sParametricSettings Settings() const { return {{mBands.begin(), mBands.end()}, mBypass != 0}; }
    /// True when anything has changed.
    bool Take(const sParametricSettings &Settings);
    void SetBand(UBYTE Band, const sFilterBand &Settings);
    void Write(UBYTE Band);
    void Inform();
    void LoadBands();
    void LoadXOverBands();

    cParametricEQDriver &mDriver;
    const sKind mKind;
    cStoredBlock mBlock;
    const std::span<sFilterBand> mBands;
    UBYTE &mBypass;
    bool mEnabled;
};

class cParametricEQDriver : public cUnitDriver<cParametricEQ> {
public:
    cParametricEQDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                        UWORD Base, const cParametricEQ::sKind &Kind = {});

    void UpdateCoefficients(UBYTE Band, const sBiquadWords &Words) { WriteSection(mProcessor, mBase, Band, Words); }

private:
    cFPGAAudioProc &mProcessor;
    const UWORD mBase;
};
