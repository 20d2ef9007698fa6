#pragma once

#include "UnitTest.h"

#include "unit/processing/FilterBand.h"

#include <complex>

/// What a section does to a frequency, as the DSP computes it.
std::complex<double> Response(const sBiquadWords &Section, double Frequency);

/// In dB; what lets nothing through has -200.
double Decibels(std::complex<double> Response);

/// A section out of the command that wrote it.
sBiquadWords SectionOf(const sDSPCommand &Command);
