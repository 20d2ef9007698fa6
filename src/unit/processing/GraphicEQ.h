#pragma once

#include "GraphicEQBands.h"
#include "ParametricEQ.h"

class cGraphicEQDriver;

/// All that a graphic equaliser holds, as it travels between the equalisers and their intermediate, and in status
/// records.
struct sGraphicEQSettings {
    enum eForm { MESSAGE, STATUS };

    bool mBypass = false;
    UBYTE mType = GEQ_CONSTANT_Q;
    tGraphicEQFaders mFaders;
    tGraphicEQSections mSections;

    sGraphicEQSettings();
    bool operator==(const sGraphicEQSettings &) const = default;

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields, eForm Form = MESSAGE)
    {
        if (Form == MESSAGE)
            Fields.Field(Record.mBypass, Record.mType);
        for (std::size_t Band = 0; Band < Record.mFaders.size(); ++Band)
            Fields.Field(Record.mFaders[Band], Record.mSections[Band]);
        if (Form == STATUS)
            Fields.Field(Record.mBypass, Record.mType);
    }
};

/// The section of one band, for response graphs.
struct sGraphicEQSection {
    UBYTE mBand = 0;
    sBiquadWords mWords;

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields)
    {
        Fields.Field(Record.mBand, Record.mWords);
    }
};

/// The graphic equaliser of a mix. Its bands are designed on the tick after a fader has moved. In its place a
/// parametric one can work, which has the same memory in the DSP.
class cGraphicEQUnit : public cUnitObject {
public:
    cGraphicEQUnit(const std::string &Name, cGraphicEQDriver &Driver, cParametricEQ &ParametricEQ,
                   cNonVolatileStorageManager &Storage, bool LoadDefaults);
    ~cGraphicEQUnit() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;
    /// Keeps the type.
    void LoadDefaultsAndInform() override;
    void Reset() override;
    /// Starts the silence that follows a change of the type, or ends it early. Nothing while it is bypassed.
    void SetTempBypass(bool On);

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    bool IsParametric() const { return mSettings.mType == GEQ_PARAMETRIC; }
    /// Brings the DSP from the present settings to these.
    void Take(const sGraphicEQSettings &New);
    void TakeAndInform(const sGraphicEQSettings &New);
    void DesignMoved();
    void SetBand(UBYTE Band, const cZuNetMessage &Message);
    void WriteBands();
    void WriteMix();

    cGraphicEQDriver &mDriver;
    cParametricEQ &mParametricEQ;
    cStoredBlock mBlock;
    sGraphicEQSettings &mSettings;
    /// Bands whose faders have moved, as bits.
    ULONG mMoved = 0;
    /// After a change of the type nothing is heard for a while.
    int mTicksOfMute = 0;
};

class cGraphicEQDriver : public cUnitDriver<cGraphicEQUnit> {
public:
    struct sAddresses {
        UWORD mBands;
        UWORD mDry;
        UWORD mWet;
    };

    cGraphicEQDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                     const sAddresses &Addresses, cParametricEQ &ParametricEQ, bool LoadDefaults = false);

    void UpdateCoefficients(UBYTE Band, const sBiquadWords &Words)
    {
        WriteSection(mProcessor, mAddresses.mBands, Band, Words);
    }
    /// Which of the two paths are open.
    void SetPaths(bool Dry, bool Wet);

private:
    cFPGAAudioProc &mProcessor;
    const sAddresses mAddresses;
};

/// What the pages edit for one graphic equaliser or those of a stereo pair. The left one designs the bands, the right
/// one takes them.
class cGraphicEqIntermediate : public cNetObject {
public:
    cGraphicEqIntermediate(const std::string &Name, const std::string &Left, const std::string &Right);
    ~cGraphicEqIntermediate() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    void Take(const sGraphicEQSettings &New, const cZuNetMessage &Cause);
    /// Tells everybody but the sender of the message that is the cause.
    void InformOthers(const cZuNetMessage &Cause, UWORD Method, auto Value);

    sGraphicEQSettings mSettings;
};
