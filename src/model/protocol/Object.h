#pragma once

#include "Parameter.h"

#include <string>

/// An object of which a unit has one.
struct sObject {
    const char *mName;
    /// How many numbers its parameters span, from 0x1000.
    UWORD mParameters = 0;
};

/// Where a block is: in an input, in a zone, or in a crossover way of a zone. All numbers count from 0.
struct sPlace {
    enum eKind : UBYTE { INPUT, ZONE, WAY };

    eKind mKind = INPUT;
    int mChannel = 0;
    int mWay = 0;
    /// How many ways the crossover has. Only sBlock::Name needs it: intermediates are named without.
    int mWays = 0;

    static constexpr sPlace Input(int Input) { return {INPUT, Input}; }
    static constexpr sPlace Zone(int Zone) { return {ZONE, Zone}; }
    static constexpr sPlace Way(int Zone, int Way, int Ways = 0) { return {WAY, Zone, Way, Ways}; }

    /// The same place in the right half of the pair whose left half this is in.
    constexpr sPlace Right() const { return {mKind, mChannel + 1, mWay, mWays}; }

    bool operator==(const sPlace &) const = default;
};

/// A kind of object of which a unit has one for each channel, way or socket. Names end in its number, counted from 1.
struct sBlock {
    const char *mPrefix = nullptr;
    /// How many numbers its parameters span, from 0x1000.
    UWORD mParameters = 0;
    const char *mIntermediatePrefix = mPrefix;

    /// The object that holds the settings, as scenes know it: "Gate Input Channel 05".
    std::string Name(int Number) const;
    /// Of a way: "Limiter, XOver Zone 05 Way 01 - 03".
    std::string Name(sPlace Place) const;

    /// What pages edit; that of a stereo pair has the left channel's number: "Gate Input Channel 05 - Intermediate".
    std::string Intermediate(int Number) const;
    /// Of a way: "Limiter, XOver 05 Way 01 - Intermediate".
    std::string Intermediate(sPlace Place) const;
};

/// A block that several kinds of places have, under other names: BLOCKS[Place].Intermediate(Place).
struct sBlocks {
    sBlock mOfInput = {};
    sBlock mOfZone = {};
    sBlock mOfWay = {};

    constexpr const sBlock &operator[](sPlace Place) const
    {
        return Place.mKind == sPlace::INPUT ? mOfInput : Place.mKind == sPlace::ZONE ? mOfZone : mOfWay;
    }
};
