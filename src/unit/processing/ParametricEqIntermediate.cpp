/*
 * Stands between the pages, which edit single parameters of a band, and one or two equalisers,
 * which take whole bands with finished sections. An edit goes through EntrypointMessage to
 * EditBand, which stores it in mBands, and DesignAndSend then works out the section and sends the
 * band as ONE_BAND over the links. In the other direction TakeBand and TakeAllBands store what an
 * equaliser tells and inform the pages by parameter. Edits are dropped until mReady is set by the
 * first STORED_BYPASS, as they would otherwise be designed from bands not yet received.
 */
#include "ParametricEqIntermediate.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>

using namespace nPEQ;

namespace {

constexpr UWORD FIRST_OF_BANDS = nParametricEQ::BAND_GAIN[0].mId;
constexpr UWORD PARAMETERS_OF_BAND = 7;
// Indexed by parameter, from eGain to eBandBypass, so it has to keep the order of those. The two
// ranges follow them and have no entry, being worked out when they are sent.
constexpr eBandSetting SETTINGS[] = {BAND_GAIN, BAND_FREQUENCY, BAND_WIDTH, BAND_TYPE, BAND_BYPASS};

constexpr SLONG LARGEST_GAIN = GainOf(nParametricEQ::BAND_GAIN[0].mMax);

} // namespace

cParametricEqIntermediate::cParametricEqIntermediate(const std::string &Name, const std::string &Left,
                                                     const std::string &Right, const sKind &Kind)
    : cNetObject(Name, UWORD(FIRST_OF_BANDS - PARAMETER_BASE + PARAMETERS_OF_BAND * Kind.mNumberOfBands)),
      mBands(Kind.mNumberOfBands), mFullFrequencyRange(Kind.mFullFrequencyRange)
{
    mRules.mWidthSteps = Kind.mWidthSteps;
    for (const UWORD Method :
         {nParametricEQ::ONE_BAND.mId, nParametricEQ::ALL_BANDS.mId, nParametricEQ::STORED_BYPASS.mId}) {
        // The right equaliser first, so that it gets what the left one tells when that is linked.
        if (!Right.empty())
            gSystemBuilder->AddLinkCommandToList(
                {.mSourceParam = Method, .mDestParam = Method, .mSourcePath = Name, .mDestinationPath = Right});
        // ONE_BAND is left out of the sync because neither the equaliser nor this object answers a
        // request for a single band.
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Method,
                                              .mDestParam = Method,
                                              .mSourcePath = Left,
                                              .mDestinationPath = Name,
                                              .mSync = Method != nParametricEQ::ONE_BAND.mId},
                                             Method != nParametricEQ::ALL_BANDS.mId);
    }
}

cParametricEqIntermediate::~cParametricEqIntermediate()
{
    Unregister();
}

// Numbers run through all bands of one parameter before the next. With 4 bands, parameter 1 of
// band 2 is FIRST_OF_BANDS + 1 * 4 + 2, an index of 6; the way back is 6 / 4 = 1 and 6 % 4 = 2.
UWORD cParametricEqIntermediate::MethodOf(int Parameter, UBYTE Band) const
{
    return UWORD(FIRST_OF_BANDS + std::size_t(Parameter) * mBands.size() + Band);
}

void cParametricEqIntermediate::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case nParametricEQ::ONE_BAND.mId:
        if (sNumberedBand Band; UnpackRecord(*this, Message, Band)) {
            TakeBand(Band);
            InformOtherObjects(Message);
        }
        return;
    case nParametricEQ::ALL_BANDS.mId:
        // Filled with the present bands so that the record finds a vector of the right length.
        if (sParametricSettings Settings{mBands}; UnpackRecord(*this, Message, Settings)) {
            InformOtherObjects(Message);
            TakeAllBands(Settings);
        }
        return;
    case nParametricEQ::STORED_BYPASS.mId:
        if (const auto Bypass = UnpackParameter(*this, Message, FORM_FLAG)) {
            mBypass = *Bypass;
            mReady = true;
            // The pages know the bypass by another method than the equaliser, so it is told under
            // both.
            InformEverybody(nParametricEQ::BYPASS.mId, mBypass);
            InformOtherObjects(Message);
        }
        return;
    case nParametricEQ::BYPASS.mId:
        if (const auto Bypass = UnpackParameter(*this, Message, FORM_FLAG); Bypass && mReady) {
            SetBypass(*Bypass);
            InformOtherObjects(Message);
        }
        return;
    case nParametricEQ::FULL_FREQUENCY_RANGE.mId:
        if (const auto Full = UnpackParameter(*this, Message, FORM_FLAG)) {
            SetFullFrequencyRange(*Full);
            InformOtherObjects(Message);
        }
        return;
    }
    const std::size_t Index = std::size_t(Message.mMethod - FIRST_OF_BANDS);
    // The limit leaves out the width range, the last parameter, which can be read but not set. A
    // method below FIRST_OF_BANDS makes Index meaningless, hence the test of the method itself.
    if (Message.mMethod < FIRST_OF_BANDS || Index >= eWidthRange * mBands.size())
        cNetObject::EntrypointMessage(Message);
    else if (mReady)
        EditBand(int(Index / mBands.size()), UBYTE(Index % mBands.size()), Message);
}

void cParametricEqIntermediate::EditBand(int Parameter, UBYTE Band, cZuNetMessage &Message)
{
    // Passed on without being stored, since FrequencyRange derives the limits from the number of
    // bands and mFullFrequencyRange.
    if (Parameter == eFrequencyRange) {
        InformOtherObjects(Message);
        return;
    }
    const eBandSetting Setting = SETTINGS[Parameter];
    const auto Value = UnpackParameter(*this, Message, BAND_SETTING_FORMS[Setting]);
    if (!Value)
        return;
    // The value goes out as it came, before the limit is applied. If the gain is then clamped, the
    // Inform below follows with the value really kept, so everybody ends with that one.
    InformOtherObjects(Message);
    mBands[Band][Setting] = Setting == BAND_GAIN ? std::clamp(*Value, -LARGEST_GAIN, LARGEST_GAIN) : *Value;
    if (mBands[Band][Setting] != *Value)
        Inform(Parameter, Band);
    DesignAndSend(Band);
    // The limits of the width depend on the type: a notch ends at 896, other types higher.
    if (Setting == BAND_TYPE)
        Inform(eWidthRange, Band);
}

void cParametricEqIntermediate::DesignAndSend(UBYTE Band)
{
    const auto Section = DesignBand(mRules, mBands[Band], Band % 2, mBypass);
    if (!Section)
        ERR_TRACE("Unknown filter type!!");
    // An unknown type still gets a section, the default sBiquad, so the equaliser receives the
    // band's new settings in any case.
    mBands[Band].mWords = CoefficientWords(Section.value_or(sBiquad()));
    InformEverybody(nParametricEQ::ONE_BAND.mId, sNumberedBand{Band, mBands[Band]});
}

// Bypass is done by design: each band is worked out anew with mBypass and sent. The settings in
// mBands stay as they are, so the same step brings the old response back when the bypass ends.
void cParametricEqIntermediate::SetBypass(bool Bypass)
{
    mBypass = Bypass;
    InformEverybody(nParametricEQ::STORED_BYPASS.mId, mBypass);
    for (UBYTE Band = 0; Band < mBands.size(); ++Band)
        DesignAndSend(Band);
}

/// Only equalisers of four bands can be limited.
void cParametricEqIntermediate::SetFullFrequencyRange(bool Full)
{
    if (mBands.size() != 4) {
        ERR_TRACE("Setting Full Freq Range for < 4 band PEQ");
        return;
    }
    // Set before the loop, because FrequencyRange and the Inform of each range read it.
    mFullFrequencyRange = Full;
    for (UBYTE Band = 0; Band < mBands.size(); ++Band) {
        Inform(eFrequencyRange, Band);
        const auto [Lowest, Highest] = FrequencyRange(Band);
        SLONG &Frequency = mBands[Band][BAND_FREQUENCY];
        const SLONG Limited = std::clamp<SLONG>(Frequency, Lowest, Highest);
        // Limiting moves a frequency, widening does not move it back. Band 0 at 1000 Hz goes to
        // 200 Hz, the top of its range, and stays there when the full range returns.
        if (Full || Limited == Frequency)
            continue;
        Frequency = Limited;
        Inform(eFrequency, Band);
        DesignAndSend(Band);
    }
}

void cParametricEqIntermediate::TakeBand(const sNumberedBand &Band)
{
    if (Band.mNumber >= mBands.size())
        return;
    // The new band is stored first, since Inform packs from mBands; the old one is kept only to
    // find which parameters differ.
    const sFilterBand Old = std::exchange(mBands[Band.mNumber], Band.mBand);
    for (int Parameter = eGain; Parameter <= eBandBypass; ++Parameter) {
        if (Old[SETTINGS[Parameter]] != Band.mBand[SETTINGS[Parameter]])
            Inform(Parameter, Band.mNumber);
    }
}

void cParametricEqIntermediate::TakeAllBands(const sParametricSettings &Settings)
{
    mBands = Settings.mBands;
    mBypass = Settings.mBypass;
    for (UBYTE Band = 0; Band < mBands.size(); ++Band) {
        // Everything is told, changed or not. Type and width range go ahead of the width, so that
        // its limits are known when it arrives.
        for (const int Parameter : {eType, eWidthRange, eGain, eFrequency, eWidth, eBandBypass})
            Inform(Parameter, Band);
    }
}

cParametricEqIntermediate::sRange cParametricEqIntermediate::FrequencyRange(UBYTE Band) const
{
    constexpr auto Hertz = [](double Lowest, double Highest) {
        return sRange{FrequencyWordOf(Lowest), FrequencyWordOf(Highest)};
    };
    static constexpr sRange ONE_BAND[] = {Hertz(20, 2000)};
    static constexpr sRange TWO_BANDS[] = {Hertz(20, 5000), Hertz(120, 20000)};
    static constexpr sRange FOUR_BANDS[] = {Hertz(20, 200), Hertz(35, 1000.1), Hertz(500, 15000), Hertz(2000, 20000)};
    static constexpr sRange EIGHT_BANDS[] = {Hertz(20, 400),       Hertz(20, 400),       Hertz(80, 1600),
                                             Hertz(80, 1600),      Hertz(1000.1, 20000), Hertz(1000.1, 20000),
                                             Hertz(1000.1, 20000), Hertz(1000.1, 20000)};

    // The full range replaces the limits of the single bands, whatever their number.
    if (mFullFrequencyRange)
        return {nParametricEQ::LOWEST_FREQUENCY, nParametricEQ::HIGHEST_FREQUENCY};
    switch (mBands.size()) {
    case 1:
        return ONE_BAND[Band];
    case 2:
        return TWO_BANDS[Band];
    // Three bands share the table of four and use its first three rows: band 2 of 3 gets 500 to
    // 15000 Hz. Six bands use the first six rows of eight in the same way.
    case 3:
    case 4:
        return FOUR_BANDS[Band];
    case 6:
    case 8:
        return EIGHT_BANDS[Band];
    }
    ERR_TRACE("Unknown number of bands");
    return {};
}

cParametricEqIntermediate::sRange cParametricEqIntermediate::WidthRange(UBYTE Band) const
{
    const SLONG Type = mBands[Band][BAND_TYPE];
    // Tested first, so a notch keeps its narrow range with width steps as well.
    if (Type == PEQ_NOTCH)
        return {0, 896};
    // Relies on the order of the types: those up to PEQ_BELL_CONSTANT_Q get this range.
    if (mRules.mWidthSteps && Type <= PEQ_BELL_CONSTANT_Q)
        return {0, 3968};
    return {nParametricEQ::BAND_WIDTH[0].mMin, nParametricEQ::BAND_WIDTH[0].mMax};
}

// Only fills mSendMessage; Inform then sends it to everybody and UpdateNewObject to one receiver.
// The message is shared, so it has to be sent before the next Pack.
void cParametricEqIntermediate::Pack(int Parameter, UBYTE Band)
{
    if (Parameter < eFrequencyRange) {
        PackParameter(mSendMessage, BAND_SETTING_FORMS[SETTINGS[Parameter]], mBands[Band][SETTINGS[Parameter]]);
        return;
    }
    const auto [Lowest, Highest] = Parameter == eFrequencyRange ? FrequencyRange(Band) : WidthRange(Band);
    mSendMessage.SetValues(Lowest, Highest, UBYTE(0));
}

void cParametricEqIntermediate::Inform(int Parameter, UBYTE Band)
{
    Pack(Parameter, Band);
    InformEverybodyOf(MethodOf(Parameter, Band));
}

void cParametricEqIntermediate::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                                UWORD SourceMethod)
{
    switch (SourceMethod) {
    case nParametricEQ::ONE_BAND.mId:
        ERR_TRACE("M_EQ_BAND_SET - Do not sysnc to this (illogical)");
        return;
    case nParametricEQ::BYPASS.mId:
        SendValues(ConnectionId, Handle, DestinationMethod, mBypass);
        return;
    case nParametricEQ::FULL_FREQUENCY_RANGE.mId:
        ERR_TRACE("Don't sync to individual channel Full Range PEQ Settings.  Sync to the PEQAttr object");
        return;
    }
    const std::size_t Index = std::size_t(SourceMethod - FIRST_OF_BANDS);
    // All seven parameters can be read, one more than EntrypointMessage accepts.
    if (SourceMethod < FIRST_OF_BANDS || Index >= PARAMETERS_OF_BAND * mBands.size()) {
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        return;
    }
    Pack(int(Index / mBands.size()), UBYTE(Index % mBands.size()));
    SendTo(ConnectionId, Handle, DestinationMethod);
}
