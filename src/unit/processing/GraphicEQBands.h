#pragma once

#include "FilterBand.h"

#include "model/protocol/GraphicEQ.h"

inline constexpr int NUMBER_OF_GRAPHIC_EQ_BANDS = nGraphicEQ::BANDS;

/// A fader in its middle.
inline constexpr UWORD GRAPHIC_EQ_FLAT = 0x8000;

using tGraphicEQFaders = std::array<UWORD, NUMBER_OF_GRAPHIC_EQ_BANDS>;
using tGraphicEQSections = std::array<sBiquadWords, NUMBER_OF_GRAPHIC_EQ_BANDS>;

/// Designs all bands. Neighbouring bells overlap: each gets as much less gain as the others add at its centre, so that
/// the response goes through the faders.
tGraphicEQSections DesignGraphicEQ(const tGraphicEQFaders &Faders, UBYTE Type);
