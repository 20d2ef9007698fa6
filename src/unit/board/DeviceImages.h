#pragma once

#include "base/Types.h"

#include <map>
#include <vector>

/// What a unit writes into its expanders, the FPGA of its option card and the flash of its echo canceller.
enum eDeviceImage {
    IMAGE_STRAND_ALPHA,
    IMAGE_STRAND_BETA,
    IMAGE_STRAND_BETA_LE,
    IMAGE_STRAND_GAMMA,
    IMAGE_STRAND_DELTA,
    IMAGE_STRAND_HUB,
    IMAGE_ROOK_ALPHA,
    IMAGE_GABLE_ALPHA,
    IMAGE_WAVES_CARD,
    IMAGE_DANTE_CARD,
    IMAGE_BRISA_DANTE_CARD,
    IMAGE_TETHER_CARD,
    IMAGE_MADI_CARD,
    IMAGE_AEC_MODULE,
};

/// The desktop has none. Without its image an expander keeps its firmware, and a card is not programmed.
using tDeviceImages = std::map<eDeviceImage, std::vector<UBYTE>>;
