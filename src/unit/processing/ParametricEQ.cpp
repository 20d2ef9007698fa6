/*
 * Keeps the bands and the bypass of an equaliser in a stored block and passes the bands' sections
 * to the DSP. Messages and recalled statuses bring sections already designed; only the defaults
 * are worked out here. Both ways in lead to SetBand, which stores a band and calls Write if its
 * words are new, and Write reaches the driver only while mEnabled is set. Loading defaults fills
 * the bands directly and then writes them all through SetEnabled.
 */
#include "ParametricEQ.h"

#include "base/Trace.h"

#include <algorithm>

using namespace nPEQ;

namespace {

constexpr UWORD SENTINEL_BEGINNING = 48561;
constexpr UWORD SENTINEL_END = 43839;
constexpr UBYTE PEQ_VERSION1 = 1;

constexpr UWORD DEFAULT_WIDTH = 512;

struct sDefaultBand {
    eParametricEqType mType;
    double mFrequency;
};

constexpr sDefaultBand ONE_BAND[] = {{PEQ_HPASS_BUTT_12, 99.98}};
constexpr sDefaultBand TWO_BANDS[] = {{PEQ_HPASS_BUTT_12, 50}, {PEQ_LPASS_BUTT_12, 20000}};
constexpr sDefaultBand FOUR_BANDS[] = {{PEQ_BELL, 63}, {PEQ_BELL, 200}, {PEQ_BELL, 2500}, {PEQ_BELL, 10000}};
constexpr sDefaultBand EIGHT_BANDS[] = {{PEQ_LFSHELF, 63}, {PEQ_BELL, 200},  {PEQ_BELL, 400},  {PEQ_BELL, 800},
                                        {PEQ_BELL, 1600},  {PEQ_BELL, 2500}, {PEQ_BELL, 5000}, {PEQ_HFSHELF, 7000}};
// Searched by the length of its spans, so each set needs a length of its own.
constexpr std::span<const sDefaultBand> DEFAULTS[] = {ONE_BAND, TWO_BANDS, FOUR_BANDS, EIGHT_BANDS};

/// Where 2, 3 and 4 ways meet.
constexpr double XOVER_POINTS[][3] = {{4000}, {1000.1, 8000}, {1000.1, 4000, 8000}};
constexpr double FREQUENCY_OF_UNUSED_BANDS = 1600;

sFilterBand FlatBand(const sDefaultBand &Default)
{
    // The section is made from the rounded word, not from the exact default, so that it agrees
    // with the frequency that is stored. It does not depend on the type.
    const UWORD Frequency = FrequencyWordOf(Default.mFrequency);
    return {{0, Frequency, DEFAULT_WIDTH, Default.mType}, CoefficientWords(FlatSection(UWORDToFreq(Frequency)))};
}

/// Two of them are a Linkwitz-Riley filter of 24 dB per octave.
sFilterBand XOverBand(eParametricEqType Type, double Frequency)
{
    sFilterBand Band = {{0, FrequencyWordOf(Frequency), DEFAULT_WIDTH, Type}, {}};
    // The result is used without a check, so Type has to be one that DesignBand knows.
    Band.mWords = CoefficientWords(*DesignBand(XOVER_RULES, Band, false, false));
    return Band;
}

} // namespace

// The order of the two Take calls is the layout of the stored block, bands before bypass. The
// members have to be declared in that order too, after mBlock, because C++ initialises them as
// declared.
cParametricEQ::cParametricEQ(const std::string &Name, cParametricEQDriver &Driver, cNonVolatileStorageManager &Storage,
                             const sKind &Kind)
    : cUnitObject(Name, 3), mDriver(Driver), mKind(Kind), mBlock(Storage, SENTINEL_BEGINNING, SENTINEL_END),
      mBands(mBlock.Take<sFilterBand>(Kind.mNumberOfBands), Kind.mNumberOfBands), mBypass(*mBlock.Take<UBYTE>()),
      mEnabled(Kind.mEnabled)
{
    if (!mBlock.HoldsValues() || Kind.mLoadDefaults)
        LoadDefaultsAndInform();
    else
        SetEnabled(mEnabled);
    // Comes last, when the block holds either its old values or the defaults.
    mBlock.Keep();
}

cParametricEQ::~cParametricEQ()
{
    Unregister();
}

// Switching on writes all bands, since those changed in the meantime were only stored. Switching
// off writes nothing: the last sections stay in the DSP until something else is written there.
void cParametricEQ::SetEnabled(bool Enabled)
{
    mEnabled = Enabled;
    for (UBYTE Band = 0; Band < mBands.size(); ++Band)
        Write(Band);
}

void cParametricEQ::Write(UBYTE Band)
{
    if (mEnabled)
        mDriver.UpdateCoefficients(Band, mBands[Band].mWords);
}

void cParametricEQ::Reset()
{
    LoadDefaultsAndInform();
}

void cParametricEQ::LoadDefaultsAndInform()
{
    if (mKind.mXOverWays)
        LoadXOverBands();
    else
        LoadBands();
    mBypass = false;
    // Needed because the loaders fill mBands without SetBand, so nothing has been written yet.
    SetEnabled(mEnabled);
    Inform();
}

void cParametricEQ::LoadBands()
{
    // A number of bands without a set of defaults leaves the bands as they were.
    const auto Defaults = std::ranges::find(DEFAULTS, mBands.size(), &std::span<const sDefaultBand>::size);
    if (Defaults == std::end(DEFAULTS))
        ERR_TRACE("Unknown number of bands");
    else
        std::ranges::transform(*Defaults, mBands.begin(), FlatBand);
}

void cParametricEQ::LoadXOverBands()
{
    const UBYTE Ways = mKind.mXOverWays;
    const UBYTE Way = mKind.mXOverWay;
    // Comes before the checks, so that a wrong kind ends with flat bands throughout.
    std::ranges::fill(mBands, FlatBand({PEQ_BELL, FREQUENCY_OF_UNUSED_BANDS}));
    if (mBands.size() != 8) {
        ERR_TRACE("XOver without the correct number of bands");
    } else if (Ways < 2 || Ways > 4) {
        ERR_TRACE("mNumberOfXOverWays = %d", Ways);
    } else if (Way >= Ways) {
        ERR_TRACE("mXOverBandNumber = %d", Way);
    } else {
        // Way 1 of 3 takes the row {1000.1, 8000}: bands 0 and 1 become high-passes at 1000.1 Hz,
        // bands 6 and 7 low-passes at 8000 Hz. The lowest way gets no high-pass and the highest no
        // low-pass.
        const double *Points = XOVER_POINTS[Ways - 2];
        if (Way > 0)
            std::ranges::fill(mBands.first(2), XOverBand(PEQ_HPASS_LWR_24, Points[Way - 1]));
        if (Way < Ways - 1)
            std::ranges::fill(mBands.last(2), XOverBand(PEQ_LPASS_LWR_24, Points[Way]));
    }
}

void cParametricEQ::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case nParametricEQ::ONE_BAND.mId:
        if (sNumberedBand Band; UnpackRecord(*this, Message, Band)) {
            SetBand(Band.mNumber, Band.mBand);
            InformOtherObjects(Message);
        }
        break;
    case nParametricEQ::ALL_BANDS.mId:
        // Starts as a copy of the present settings to give the vector the right number of bands:
        // the record is read into a span, which cannot grow.
        if (sParametricSettings New = Settings(); UnpackRecord(*this, Message, New)) {
            Take(New);
            InformOtherObjects(Message);
        }
        break;
    case nParametricEQ::STORED_BYPASS.mId:
        if (const auto Bypass = UnpackParameter(*this, Message, FORM_FLAG)) {
            // Only stored. What changes the sound are the bands that the intermediate designs anew
            // and sends after it.
            mBypass = UBYTE(*Bypass);
            InformOtherObjects(Message);
        }
        break;
    default:
        cUnitObject::EntrypointMessage(Message);
    }
}

void cParametricEQ::SetBand(UBYTE Band, const sFilterBand &Settings)
{
    if (Band >= mBands.size()) {
        ERR_TRACE("Parametric EQ Band number out-of-range = %d", Band);
        return;
    }
    // Compared before the band is overwritten. A change that leaves the words alone is stored
    // without a write to the DSP.
    const bool NewSection = Settings.mWords != mBands[Band].mWords;
    mBands[Band] = Settings;
    if (NewSection)
        Write(Band);
}

bool cParametricEQ::Take(const sParametricSettings &New)
{
    // Equal settings end here, so a recall that changes nothing informs nobody.
    if (std::ranges::equal(New.mBands, mBands) && New.mBypass == mBypass)
        return false;
    for (UBYTE Band = 0; Band < mBands.size(); ++Band)
        SetBand(Band, New.mBands[Band]);
    mBypass = New.mBypass;
    return true;
}

void cParametricEQ::Inform()
{
    InformEverybody(nParametricEQ::STORED_BYPASS.mId, mBypass);
    InformEverybody(nParametricEQ::ALL_BANDS.mId, Settings());
}

void cParametricEQ::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    switch (SourceMethod) {
    case nParametricEQ::ONE_BAND.mId:
        // A single band cannot be asked for, since the request does not say which one.
        ERR_TRACE("M_EQ_BAND_SET - Cannot by read");
        break;
    case nParametricEQ::ALL_BANDS.mId:
        SendValues(ConnectionId, Handle, DestinationMethod, Settings());
        break;
    case nParametricEQ::STORED_BYPASS.mId:
        SendValues(ConnectionId, Handle, DestinationMethod, mBypass);
        break;
    default:
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}

void cParametricEQ::GetStatus(cFieldWriter &Status) const
{
    Status.Field(PEQ_VERSION1);
    Status.Field(Settings());
}

void cParametricEQ::SetStatus(const cZuNetMessage &Status, bool)
{
    sParametricSettings New = Settings();
    if (UnpackStatus(Status, PEQ_VERSION1, "PEQ - Mismatch version numbers", New) && Take(New))
        Inform();
}

cParametricEQDriver::cParametricEQDriver(const std::string &Name, cNonVolatileStorageManager &Storage,
                                         cFPGAAudioProc &Processor, UWORD Base, const cParametricEQ::sKind &Kind)
    : mProcessor(Processor), mBase(Base)
{
    // The new equaliser writes its sections from its constructor, so mProcessor and mBase have to
    // be set by now.
    CreateAudioObject<cParametricEQ>(Name, *this, Storage, Kind);
}
