/*
 * Expands a short list of breakpoints into a 256-entry gain table at compile time and hands that
 * table to the lookup base class.
 */
#include "FaderLookup.h"

#include <array>
#include <cstddef>

namespace {

struct sBreakpoint {
    int mPosition;
    int mWord;
};

constexpr sBreakpoint BREAKPOINTS[] = {
    {0, 0},       {1, 7424},    {2, 8856},    {3, 9898},    {8, 15104},   {16, 19968},  {31, 22528},  {124, 30208},
    {157, 31488}, {196, 32768}, {231, 34048}, {232, 34167}, {233, 34218}, {237, 34420}, {255, 35328},
};

/// Straight lines between the breakpoints.
constexpr std::array<UWORD, 256> FADER_LAW = [] {
    std::array<UWORD, 256> Law = {};
    for (std::size_t i = 1; i < std::size(BREAKPOINTS); ++i) {
        const auto [From, FromWord] = BREAKPOINTS[i - 1];
        const auto [To, ToWord] = BREAKPOINTS[i];
        // Both ends are included, so neighbouring segments write their shared breakpoint twice,
        // with the same word. Position 5 lies between 3 and 8: 9898 + 5206 * 2 / 5 gives 11980.
        for (int Position = From; Position <= To; ++Position)
            Law[std::size_t(Position)] = UWORD(FromWord + (ToWord - FromWord) * (Position - From) / (To - From));
    }
    return Law;
}();

} // namespace

cFaderLookup::cFaderLookup(UBYTE TopIndex) : cNonLinearLookup(FADER_LAW.data(), TopIndex)
{
}
