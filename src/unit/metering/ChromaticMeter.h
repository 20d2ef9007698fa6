#pragma once

#include "model/protocol/ChromaticMeter.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

/// "Chromatic Meter": answers each level that it is sent with a colour, red near clipping and dark below its last step.
/// Recalls leave it alone.
class cChromaticMeter : public cUnitObject {
public:
    explicit cChromaticMeter(cNonVolatileStorageManager &Storage);
    ~cChromaticMeter() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void LoadDefaultsAndInform() override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    struct sColour {
        UBYTE mRed = 0;
        UBYTE mGreen = 0;
        UBYTE mBlue = 0;

        bool operator==(const sColour &) const = default;

        static void Fields(auto &Colour, auto &Fields) { Fields.Field(Colour.mRed, Colour.mGreen, Colour.mBlue); }
    };

    struct sStep {
        GAIN mThreshold;
        sColour mColour;
        UBYTE mMode = nChromaticMeter::ACROSS_RANGE;

        static void Fields(auto &Step, auto &Fields) { Fields.Field(Step.mThreshold, Step.mColour, Step.mMode); }
    };

    /// What stored memory and the status record hold.
    struct sSettings {
        sStep mSteps[nChromaticMeter::STEPS];

        static void Fields(auto &Settings, auto &Fields) { Fields.Field(Settings.mSteps); }
    };
    static const sSettings DEFAULTS;

    /// Makes a setting's value the data of the next message; false for other parameters.
    bool Pack(UWORD Parameter);
    void InformSettings();

    /// Null below the last one.
    const sStep *StepOf(int Level) const;
    sColour ColourOf(GAIN Level) const;
    float IntensityOf(int Level) const;
    float IntensityAcrossColour(const sStep &Step, int Level) const;

    cStoredBlock mBlock;
    sSettings &mSettings;
};
