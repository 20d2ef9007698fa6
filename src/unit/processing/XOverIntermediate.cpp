#include "XOverIntermediate.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

using namespace nPEQ;

namespace {

/// The first three of each group are for the equalisers, the others for the pages.
enum eParameter : UWORD {
    WAY_BYPASS = 0x1002,
    WAY_BAND = 0x1003,
    WAY_SETTINGS = 0x1007,
    SLOPE = 0x100B,
    FREQUENCY = 0x1011,
    BYPASS = 0x1014,
    END
};

constexpr UWORD DEFAULT_FREQUENCY = 30615;
constexpr UWORD WIDTH = 512;

/// Where a way's equaliser has its cuts: two bands each.
constexpr UBYTE LOW_CUT = 0;
constexpr UBYTE HIGH_CUT = 6;

} // namespace

cXOverIntermediate::cXOverIntermediate(const std::string &Name, const std::vector<std::string> &Equalisers,
                                       const std::vector<std::string> &RightEqualisers)
    : cNetObject(Name, END - PARAMETER_BASE), mNumberOfWays(int(Equalisers.size()))
{
    mSlopes.fill(PEQ_LPASS_LWR_24);
    mFrequencies.fill(DEFAULT_FREQUENCY);

    const auto LinkWay = [&](const std::string &Equaliser, UWORD Parameter, int OwnParameter, bool Sync) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = UWORD(OwnParameter),
                                              .mSourcePath = Equaliser,
                                              .mDestinationPath = Name,
                                              .mSync = Sync},
                                             true);
    };
    for (int Way = 0; Way < mNumberOfWays; ++Way) {
        LinkWay(Equalisers[std::size_t(Way)], cParametricEQ::M_EQ_BAND_SET, WAY_BAND + Way, false);
        LinkWay(Equalisers[std::size_t(Way)], cParametricEQ::eAllBands, WAY_SETTINGS + Way, true);
    }
    if (mNumberOfWays > 0)
        LinkWay(Equalisers.front(), cParametricEQ::eBypass, WAY_BYPASS, true);

    const auto LinkRight = [&](const std::string &Equaliser, int OwnParameter, UWORD Parameter) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = UWORD(OwnParameter),
                                              .mDestParam = Parameter,
                                              .mSourcePath = Name,
                                              .mDestinationPath = Equaliser});
    };
    for (std::size_t Way = 0; Way < RightEqualisers.size(); ++Way)
        LinkRight(RightEqualisers[Way], WAY_BAND + int(Way), cParametricEQ::M_EQ_BAND_SET);
    if (!RightEqualisers.empty())
        LinkRight(RightEqualisers.front(), WAY_BYPASS, cParametricEQ::eBypass);
}

cXOverIntermediate::~cXOverIntermediate()
{
    Unregister();
}

void cXOverIntermediate::EntrypointMessage(cZuNetMessage &Message)
{
    const UWORD Method = Message.mMethod;
    if (Method < WAY_BYPASS || Method >= END) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    if (Method >= WAY_BAND && Method < WAY_SETTINGS) {
        InformOtherObjects(Message);
        return;
    }
    if (Method >= WAY_SETTINGS && Method < SLOPE) {
        sParametricSettings Settings{std::vector<sFilterBand>(cParametricEQ::sKind().mNumberOfBands)};
        if (UnpackRecord(*this, Message, Settings)) {
            InformOtherObjects(Message);
            TakeWay(Method - WAY_SETTINGS, Settings);
        }
        return;
    }

    const bool IsBypass = Method == WAY_BYPASS || Method == BYPASS;
    const auto Value = UnpackParameter(*this, Message,
                                       IsBypass             ? FORM_FLAG
                                       : Method < FREQUENCY ? FORM_BYTE
                                                            : FORM_WORD);
    if (!Value)
        return;
    if (Method == WAY_BYPASS) {
        mBypass = *Value;
        InformEverybody(BYPASS, mBypass);
        return;
    }
    if (Method == BYPASS) {
        mBypass = *Value;
        InformEverybody(WAY_BYPASS, mBypass);
        for (int Slope = 0; Slope < 2 * (mNumberOfWays - 1); ++Slope)
            SendCut(Slope);
    } else if (Method < FREQUENCY) {
        mSlopes[std::size_t(Method - SLOPE)] = UBYTE(*Value);
        SendCut(Method - SLOPE);
    } else {
        const int Point = Method - FREQUENCY;
        mFrequencies[std::size_t(Point)] = UWORD(*Value);
        SendCut(2 * Point);
        SendCut(2 * Point + 1);
    }
    InformOtherObjects(Message);
}

void cXOverIntermediate::SendCut(int Slope)
{
    const int Way = (Slope + 1) / 2;
    const UBYTE First = Slope % 2 ? LOW_CUT : HIGH_CUT;
    const UBYTE Type = mSlopes[std::size_t(Slope)];
    for (UBYTE Number = First; Number < First + 2; ++Number) {
        sNumberedBand Cut = {Number, {{0, mFrequencies[std::size_t(Slope / 2)], WIDTH, Type}, {}}};
        const auto Section = mBypass ? FlatSection() : DesignBand(XOVER_RULES, Cut.mBand, Number % 2, false);
        if (!Section)
            ERR_TRACE("%s - Invalid filter type!! BandNumber = %d, SelectSwitch = %d", GetName(), Number, Type);
        Cut.mBand.mWords = CoefficientWords(Section.value_or(sBiquad()));
        InformEverybody(UWORD(WAY_BAND + Way), Cut);
    }
}

void cXOverIntermediate::TakeWay(int Way, const sParametricSettings &Settings)
{
    if (Way > 0)
        mSlopes[std::size_t(2 * Way - 1)] = UBYTE(Settings.mBands[LOW_CUT][BAND_TYPE]);
    if (Way < mNumberOfWays - 1) {
        mSlopes[std::size_t(2 * Way)] = UBYTE(Settings.mBands[HIGH_CUT][BAND_TYPE]);
        mFrequencies[std::size_t(Way)] = UWORD(Settings.mBands[HIGH_CUT][BAND_FREQUENCY]);
    }
    for (std::size_t Slope = 0; Slope < mSlopes.size(); ++Slope)
        InformEverybody(UWORD(SLOPE + Slope), mSlopes[Slope]);
    for (std::size_t Point = 0; Point < mFrequencies.size(); ++Point)
        InformEverybody(UWORD(FREQUENCY + Point), mFrequencies[Point]);
}

void cXOverIntermediate::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == BYPASS)
        SendValues(ConnectionId, Handle, DestinationMethod, mBypass);
    else if (SourceMethod >= FREQUENCY && SourceMethod < BYPASS)
        SendValues(ConnectionId, Handle, DestinationMethod, mFrequencies[std::size_t(SourceMethod - FREQUENCY)]);
    else if (SourceMethod >= SLOPE && SourceMethod < FREQUENCY)
        SendValues(ConnectionId, Handle, DestinationMethod, mSlopes[std::size_t(SourceMethod - SLOPE)]);
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
