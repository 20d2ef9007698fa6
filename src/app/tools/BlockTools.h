#pragma once

#include "model/protocol/Object.h"

#include <vector>

class cPageContext;

/// The unit objects that hold the settings of blocks, for copying, resetting and libraries. Library files have these
/// numbers.
enum eLibraryEntryObjectType : UBYTE {
    LIBRARY_OBJECT_DELAY = 0,
    LIBRARY_OBJECT_GATE = 1,
    LIBRARY_OBJECT_SCF_GATE = 2,
    LIBRARY_OBJECT_COMPRESSOR = 3,
    LIBRARY_OBJECT_GEQ = 5,
    LIBRARY_OBJECT_PEQ = 6,
    /// The parametric equaliser that can work in place of a graphic one.
    LIBRARY_OBJECT_GEQ_PEQ = 7,
    LIBRARY_OBJECT_LIMITER = 8,
    LIBRARY_OBJECT_SOURCE_SELECT = 9,
    LIBRARY_OBJECT_ANC = 10,
    LIBRARY_OBJECT_XOVER_LEVELS = 11,
};

/// As pages name a place: -1 for what it is not. An input comes before a zone.
constexpr sPlace PlaceOf(int Input, int Zone, int Way)
{
    return Input >= 0 ? sPlace::Input(Input) : Way >= 0 ? sPlace::Way(Zone, Way) : sPlace::Zone(Zone);
}

/// Where the object of that place is now and, in the left half of a pair, that of the right half. A way that has no
/// such object of its own has its zone's. None, with a trace, for a place that does not exist or has no such object.
std::vector<std::string> PathsOf(cPageContext &Context, eLibraryEntryObjectType Object, sPlace Place);
