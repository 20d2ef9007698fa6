/*
 * Splits a wanted preamp gain into a hardware code and a digital trim that makes up the rest,
 * looked up by whole dB.
 */
#pragma once

#include "base/Types.h"

#include <algorithm>

struct sPreampGain {
    UBYTE mCode;
    // In 256ths of a dB, like the gain below.
    GAIN mTrim;
};

/// For each whole dB: the preamp's code and what the digital trim adds.
inline constexpr sPreampGain PREAMP_GAINS[] = {
    {0x88, -256}, {0x88, 0},    {0x88, 256},  {0x88, 512},  {0x88, 768},  {0x48, -691}, {0x48, -435}, {0x48, -179},
    {0x48, 76},   {0x40, -128}, {0x40, 102},  {0x44, -76},  {0x28, -153}, {0x20, -179}, {0x24, -230}, {0x82, 0},
    {0x02, -25},  {0x42, 0},    {0x68, 0},    {0x22, -25},  {0x64, 153},  {0x86, 0},    {0x46, 0},    {0x26, -25},
    {0x83, 0},    {0x23, -128}, {0x18, -153}, {0x14, -25},  {0x12, -128}, {0x12, 128},  {0x16, 0},    {0x13, -25},
    {0x81, -25},  {0x21, 51},   {0x61, 128},  {0x45, 25},   {0x11, 76},   {0x58, -25},  {0x56, -76},  {0x30, -51},
    {0x36, 0},    {0x51, 0},    {0x31, -51},  {0x35, -51},  {0x35, 204},  {0x70, 0},    {0x17, 0},    {0x71, 51},
    {0x57, 0},    {0x37, 102},  {0x37, 358},  {0x77, -25},  {0x77, 230},  {0x77, 486},  {0x77, 742},  {0x77, 998},
    {0x77, 1254}, {0x77, 1510}, {0x77, 1766}, {0x77, 2022}, {0x77, 2278},
};

/// The row of a gain.
constexpr int PreampStepOf(GAIN Gain)
{
    // The division drops the fraction: 1000 / 256 is row 3. Anything below 1 dB, negative too,
    // gets row 0, and 60 dB or more the last row, 60.
    return std::clamp(Gain / 256, 0, int(std::size(PREAMP_GAINS)) - 1);
}
