/*
 * Looks up a channel's colour and the one to draw on it in a single table, so that the two always
 * match.
 */
#include "ChannelColours.h"

#include "base/Trace.h"

namespace {

struct sChannelColour {
    QRgb mColour;
    // White unless given: only the light grey at index 7 needs black.
    QRgb mContrast = qRgb(255, 255, 255);
};

const sChannelColour &ForIndex(int Index)
{
    static constexpr sChannelColour COLOURS[] = {
        {qRgb(50, 50, 50)}, {qRgb(116, 0, 0)},   {qRgb(0, 78, 0)},     {qRgb(110, 110, 0)},
        {qRgb(0, 99, 150)}, {qRgb(61, 34, 134)}, {qRgb(22, 114, 114)}, {qRgb(220, 220, 220), qRgb(0, 0, 0)}};
    // Index 8 or -1, for example, ends in the trace below and gets the first entry.
    if (Index >= 0 && Index < int(std::size(COLOURS)))
        return COLOURS[Index];
    ERR_TRACE("Invalid colour index requested");
    return COLOURS[0];
}

} // namespace

QColor ColourForIndex(int Index)
{
    return ForIndex(Index).mColour;
}

QColor ContrastColourForIndex(int Index)
{
    return ForIndex(Index).mContrast;
}
