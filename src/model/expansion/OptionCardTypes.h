#pragma once

#include "base/Types.h"

#include <QtGlobal>

#include <algorithm>

/// A card for the I/O port, by the id that the slot reads.
struct sOptionCardType {
    enum eKind { NONE, OTHER, WAVES, DANTE, TETHER, MADI };

    int mId;
    eKind mKind;
    const char *mText;
    /// How many of the port's inputs and outputs it has; a Tether card has those of its expanders.
    int mChannels;
    /// Of a Dante card: how many remote preamps it controls.
    int mPreamps = 0;
};

inline constexpr sOptionCardType OPTION_CARD_TYPES[] = {
    {0x00, sOptionCardType::NONE, QT_TRANSLATE_NOOP("QObject", "Unknown"), 0},
    {0x20, sOptionCardType::OTHER, QT_TRANSLATE_NOOP("QObject", "Dante 64x64 (Not supported)"), 0},
    {0x21, sOptionCardType::WAVES, "Waves", 64},
    {0x22, sOptionCardType::OTHER, QT_TRANSLATE_NOOP("QObject", "Dante Brooklyn II (Not supported)"), 0},
    {0x23, sOptionCardType::WAVES, "Waves V2", 64},
    {0x24, sOptionCardType::DANTE, "Dante 64x64 V2", 64, 64},
    {0x25, sOptionCardType::DANTE, "Dante 128x128 V2", 128, 128},
    {0x26, sOptionCardType::DANTE, "Dante 64x64 V3", 128, 64},
    {0x27, sOptionCardType::DANTE, "Dante 32x32 V3", 128, 32},
    {0x28, sOptionCardType::TETHER, "Tether", 0},
    {0x29, sOptionCardType::TETHER, "Tether", 0},
    {0x2A, sOptionCardType::MADI, "MADI", 64},
    {0x3F, sOptionCardType::NONE, QT_TRANSLATE_NOOP("QObject", "Unknown"), 0},
};

/// A card that is not known has all channels.
constexpr sOptionCardType OptionCardTypeOf(int Id)
{
    const auto Found = std::ranges::find(OPTION_CARD_TYPES, Id, &sOptionCardType::mId);
    return Found != std::end(OPTION_CARD_TYPES)
               ? *Found
               : sOptionCardType{Id, sOptionCardType::OTHER, QT_TRANSLATE_NOOP("QObject", "Unknown"), 128};
}
