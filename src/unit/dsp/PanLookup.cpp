/*
 * Looks up the left and right gain of a control position, with one table for each law. Only the
 * left side is tabulated: GetGains reads the right gain from the other end of the same table, so
 * that changing an entry changes both sides.
 */
#include "PanLookup.h"

#include "base/Trace.h"

namespace {

using tPanLaw = GAIN[cPanLookup::RIGHTMOST + 1];

/// The left gain of each position; the right one is that of the mirrored position.
constexpr tPanLaw PAN = {
    0,     -5,    -12,   -23,   -35,   -51,   -68,   -86,   -107,  -129,  -152,  -176,  -201,  -227,  -255,
    -283,  -312,  -342,  -372,  -403,  -435,  -468,  -501,  -535,  -570,  -605,  -640,  -676,  -713,  -750,
    -788,  -826,  -865,  -904,  -944,  -984,  -1024, -1024, -1024, -1066, -1107, -1149, -1191, -1234, -1277,
    -1321, -1366, -1410, -1456, -1502, -1549, -1597, -1646, -1696, -1749, -1803, -1861, -1923, -1990, -2064,
    -2147, -2243, -2355, -2488, -2649, -2848, -3098, -3413, -3819, -4345, -5037, -5958, -7202, -8914, GAIN_OFF,
};

// The left side stays at 0 up to position 39 and the right one from 35 on, so neither is lowered
// between them. At 45 the left is -512, which is 2 dB down.
constexpr tPanLaw BALANCE = {
    0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     0,      0,
    0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     0,      0,
    0,     0,     0,     0,     0,     0,     0,     0,     0,     0,     -85,   -170,  -255,  -340,   -425,
    -512,  -640,  -768,  -896,  -1152, -1260, -1368, -1476, -1584, -1920, -2080, -2240, -2400, -2560,  -2880,
    -3200, -3520, -3840, -4160, -4480, -4800, -5120, -5760, -6400, -7040, -7680, -8480, -9280, -10080, GAIN_OFF,
};

void GetGains(const tPanLaw &Law, GAIN &Left, GAIN &Right, UBYTE Position)
{
    if (Position > cPanLookup::RIGHTMOST) {
        ERR_TRACE("Value Out of Range = %d", Position);
        return;
    }
    Left = Law[Position];
    // In the middle, at 37, both sides read the same entry; at 0 the right one reads entry 74,
    // which is off.
    Right = Law[cPanLookup::RIGHTMOST - Position];
}

} // namespace

void cPanLookup::GetPanGains(GAIN &Left, GAIN &Right, UBYTE Position)
{
    GetGains(PAN, Left, Right, Position);
}

void cPanLookup::GetBalanceGains(GAIN &Left, GAIN &Right, UBYTE Position)
{
    GetGains(BALANCE, Left, Right, Position);
}
