/*
 * Translates between the few values that pages edit for a crossover and the filter bands that
 * equalisers work with. A page's edit is stored in mSlopes, mFrequencies or mBypass, then SendCut
 * designs the bands it touches and tells the ways. In the other direction, whole settings from an
 * equaliser go through TakeWay into the same fields, and pages are told. Point p lies between way
 * p and way p + 1; its slopes are 2p for the lower way and 2p + 1 for the upper.
 */
#include "XOverIntermediate.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

using namespace nXOver;

namespace {

constexpr UWORD WIDTH = 512;

/// Where a way's equaliser has its cuts: two bands each.
constexpr UBYTE LOW_CUT = 0;
// The cuts take bands 0 and 1, and 6 and 7. Both starts are even, which SendCut needs to number
// the two sections by Number % 2.
constexpr UBYTE HIGH_CUT = 6;

} // namespace

cXOverIntermediate::cXOverIntermediate(const std::string &Name, const std::vector<std::string> &Equalisers,
                                       const std::vector<std::string> &RightEqualisers)
    : cNetObject(Name, OF_ZONE.mParameters), mNumberOfWays(int(Equalisers.size()))
{
    mSlopes.fill(SLOPE[0].mDefault);
    mFrequencies.fill(FREQUENCY[0].mDefault);

    // The right equalisers first, so that they get what the left ones tell when those are linked.
    const auto LinkRight = [&](const std::string &Equaliser, UWORD OwnParameter, UWORD Parameter) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = OwnParameter,
                                              .mDestParam = Parameter,
                                              .mSourcePath = Name,
                                              .mDestinationPath = Equaliser});
    };
    // Right equalisers only listen to this object: they get the bands and settings under the same
    // parameters on which the left ones report.
    for (std::size_t Way = 0; Way < RightEqualisers.size(); ++Way) {
        LinkRight(RightEqualisers[Way], WAY_BAND[int(Way)].mId, nParametricEQ::ONE_BAND.mId);
        LinkRight(RightEqualisers[Way], WAY_SETTINGS[int(Way)].mId, nParametricEQ::ALL_BANDS.mId);
    }
    if (!RightEqualisers.empty())
        LinkRight(RightEqualisers.front(), WAY_BYPASS.mId, nParametricEQ::STORED_BYPASS.mId);

    const auto LinkWay = [&](const std::string &Equaliser, UWORD Parameter, UWORD OwnParameter, bool Sync) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = OwnParameter,
                                              .mSourcePath = Equaliser,
                                              .mDestinationPath = Name,
                                              .mSync = Sync},
                                             true);
    };
    for (int Way = 0; Way < mNumberOfWays; ++Way) {
        LinkWay(Equalisers[std::size_t(Way)], nParametricEQ::ONE_BAND.mId, WAY_BAND[Way].mId, false);
        LinkWay(Equalisers[std::size_t(Way)], nParametricEQ::ALL_BANDS.mId, WAY_SETTINGS[Way].mId, true);
    }
    // The bypass is one flag for the whole crossover, so the lowest way alone speaks for it.
    if (mNumberOfWays > 0)
        LinkWay(Equalisers.front(), nParametricEQ::STORED_BYPASS.mId, WAY_BYPASS.mId, true);
}

cXOverIntermediate::~cXOverIntermediate()
{
    Unregister();
}

void cXOverIntermediate::EntrypointMessage(cZuNetMessage &Message)
{
    const UWORD Method = Message.mMethod;
    if (WAY_BAND.IndexOf(Method)) {
        // A single band is passed on unread; the held slopes and frequencies follow an equaliser
        // only through its whole settings.
        InformOtherObjects(Message);
    } else if (const auto Way = WAY_SETTINGS.IndexOf(Method)) {
        sParametricSettings Settings{std::vector<sFilterBand>(nParametricEQ::BANDS)};
        if (UnpackRecord(*this, Message, Settings)) {
            InformOtherObjects(Message);
            TakeWay(*Way, Settings);
        }
    } else if (Method == WAY_BYPASS.mId) {
        if (const auto Bypass = UnpackParameter(*this, Message, FORM_FLAG)) {
            mBypass = *Bypass;
            InformEverybody(BYPASS.mId, mBypass);
        }
    } else if (Method == BYPASS.mId || SLOPE.IndexOf(Method) || FREQUENCY.IndexOf(Method)) {
        Edit(Message);
    } else {
        cNetObject::EntrypointMessage(Message);
    }
}

void cXOverIntermediate::Edit(cZuNetMessage &Message)
{
    const auto Slope = SLOPE.IndexOf(Message.mMethod);
    const auto Point = FREQUENCY.IndexOf(Message.mMethod);
    const auto Value = UnpackParameter(*this, Message, Slope ? FORM_BYTE : Point ? FORM_WORD : FORM_FLAG);
    if (!Value)
        return;
    if (Slope) {
        mSlopes[std::size_t(*Slope)] = UBYTE(*Value);
        SendCut(*Slope);
    } else if (Point) {
        mFrequencies[std::size_t(*Point)] = UWORD(*Value);
        // Both sides of a point share its frequency, so two ways need new bands: point 1 redoes
        // cut 2 in way 1 and cut 3 in way 2.
        SendCut(2 * *Point);
        SendCut(2 * *Point + 1);
    } else {
        mBypass = *Value;
        InformEverybody(WAY_BYPASS.mId, mBypass);
        // SendCut reads mBypass, which is therefore set before this. Three ways have two points
        // and so cuts 0 to 3; a single way has none.
        for (int Cut = 0; Cut < 2 * (mNumberOfWays - 1); ++Cut)
            SendCut(Cut);
    }
    InformOtherObjects(Message);
}

void cXOverIntermediate::SendCut(int Slope)
{
    // Slope 2 gives way 1 and its upper bands 6 and 7, slope 3 gives way 2 and its lower bands 0
    // and 1. Both use frequency 1.
    const int Way = (Slope + 1) / 2;
    const UBYTE First = Slope % 2 ? LOW_CUT : HIGH_CUT;
    const UBYTE Type = mSlopes[std::size_t(Slope)];
    for (UBYTE Number = First; Number < First + 2; ++Number) {
        sNumberedBand Cut = {Number, {{0, mFrequencies[std::size_t(Slope / 2)], WIDTH, Type}, {}}};
        // Bypass flattens only the coefficients. Type and frequency still travel in the band, so
        // the ways keep what the cuts are to be once bypass ends.
        const auto Section = mBypass ? FlatSection() : DesignBand(XOVER_RULES, Cut.mBand, Number % 2, false);
        if (!Section)
            ERR_TRACE("%s - Invalid filter type!! BandNumber = %d, SelectSwitch = %d", GetName(), Number, Type);
        Cut.mBand.mWords = CoefficientWords(Section.value_or(sBiquad()));
        InformEverybody(WAY_BAND[Way].mId, Cut);
    }
}

void cXOverIntermediate::TakeWay(int Way, const sParametricSettings &Settings)
{
    // The lowest way has no point below it and the highest none above, so their outer bands are
    // not read as cuts. A point's frequency is taken from the way below it only.
    if (Way > 0)
        mSlopes[std::size_t(2 * Way - 1)] = UBYTE(Settings.mBands[LOW_CUT][BAND_TYPE]);
    if (Way < mNumberOfWays - 1) {
        mSlopes[std::size_t(2 * Way)] = UBYTE(Settings.mBands[HIGH_CUT][BAND_TYPE]);
        mFrequencies[std::size_t(Way)] = UWORD(Settings.mBands[HIGH_CUT][BAND_FREQUENCY]);
    }
    for (std::size_t Slope = 0; Slope < mSlopes.size(); ++Slope)
        InformEverybody(SLOPE[int(Slope)].mId, mSlopes[Slope]);
    for (std::size_t Point = 0; Point < mFrequencies.size(); ++Point)
        InformEverybody(FREQUENCY[int(Point)].mId, mFrequencies[Point]);
}

void cXOverIntermediate::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == BYPASS.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, mBypass);
    else if (const auto Point = FREQUENCY.IndexOf(SourceMethod))
        SendValues(ConnectionId, Handle, DestinationMethod, mFrequencies[std::size_t(*Point)]);
    else if (const auto Slope = SLOPE.IndexOf(SourceMethod))
        SendValues(ConnectionId, Handle, DestinationMethod, mSlopes[std::size_t(*Slope)]);
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
