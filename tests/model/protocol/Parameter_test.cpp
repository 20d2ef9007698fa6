/*
 * Holds the conversion of frequencies and times to words against tables of fixed results, because
 * saved data depends on the exact numbers.
 */
#include "model/protocol/Parameter.h"

#include <gtest/gtest.h>

namespace {

/// Stored memory, presets and units of other versions have these words.
TEST(Parameters, HaveTheWordsOfTheirFrequenciesAndTimes)
{
    // The scale is logarithmic, 4608 per octave: 500 Hz is 32098, 1000 Hz 36706 and 2000 Hz 41314.
    // Uneven values such as 1000.1, one word above 1000, catch a change in the rounding.
    const std::pair<double, int> FREQUENCIES[] = {
        {20, 10699},    {35, 14420},    {50, 16791},    {63, 18327},   {80, 19915},   {99.98, 21398}, {120, 22611},
        {200, 26007},   {400, 30615},   {440, 31249},   {500, 32098},  {800, 35223},  {1000, 36706},  {1000.1, 36707},
        {1600, 39831},  {2000, 41314},  {2500, 42798},  {4000, 45922}, {5000, 47406}, {7000, 49643},  {8000, 50530},
        {10000, 52014}, {12000, 53226}, {15000, 54709}, {20000, 56622}};
    for (const auto &[Hertz, Word] : FREQUENCIES)
        EXPECT_EQ(FrequencyWordOf(Hertz), Word) << Hertz;

    // Also logarithmic, but with 1793 or 1794 words for a doubling, depending on the rounding: 10
    // ms is 23832, 20 ms 25625. The values below 1 ms check that the scale goes on there.
    const std::pair<double, int> TIMES[] = {
        {0.03, 8801},   {0.04, 9545},   {0.05, 10123},  {0.1062, 12072}, {0.8557, 17471}, {4.6, 21823},
        {10, 23832},    {20, 25625},    {50, 27996},    {66, 28714},     {69.6, 28852},   {128, 30428},
        {184.5, 31374}, {300.1, 32633}, {399.9, 33376}, {1000, 35747},   {2000, 37541},   {5000, 39912}};
    for (const auto &[Milliseconds, Word] : TIMES)
        EXPECT_EQ(TimeWordOf(Milliseconds), Word) << Milliseconds;
}

} // namespace
