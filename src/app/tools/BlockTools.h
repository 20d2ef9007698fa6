#pragma once

#include "model/protocol/AmbientCompensator.h"
#include "model/protocol/Compressor.h"
#include "model/protocol/Delay.h"
#include "model/protocol/Gate.h"
#include "model/protocol/GraphicEQ.h"
#include "model/protocol/Limiter.h"
#include "model/protocol/Monitor.h"
#include "model/protocol/ParametricEQ.h"
#include "model/protocol/SourceSelector.h"
#include "model/protocol/XOver.h"

#include <QVariantMap>

#include <vector>

class cPageContext;

/// The unit objects that hold the settings of blocks. Library files have these numbers.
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

namespace nLibraryEntryType {
Q_NAMESPACE

/// Library files have these numbers, too.
enum eLibraryEntryType {
    LIBRARY_ENTRY_INPUT,
    LIBRARY_ENTRY_ZONE,
    LIBRARY_ENTRY_XOVER_2WAY,
    LIBRARY_ENTRY_XOVER_3WAY,
    LIBRARY_ENTRY_XOVER_4WAY,
    LIBRARY_ENTRY_PEQ,
    LIBRARY_ENTRY_GEQ,
    LIBRARY_ENTRY_GATE,
    LIBRARY_ENTRY_COMP,
    LIBRARY_ENTRY_DELAY,
    LIBRARY_ENTRY_LIMITER,
    LIBRARY_ENTRY_ANC,
    LIBRARY_ENTRY_SOURCE_SELECT,
    NUMBER_OF_LIBRARY_ENTRY_TYPES
};
Q_ENUM_NS(eLibraryEntryType)

} // namespace nLibraryEntryType

namespace nChannelCopyReset {
Q_NAMESPACE

enum eChannelCopyResetMode {
    CHANNEL_COPY_PEQ,
    CHANNEL_COPY_SELECTOR,
    CHANNEL_COPY_DELAY,
    CHANNEL_COPY_LIMITER,
    /// Copies both equalisers of the slot, and resets the one that is in use.
    CHANNEL_COPY_GEQ,
    CHANNEL_COPY_PEQ2,
    CHANNEL_COPY_COMP,
    CHANNEL_COPY_GATE,
    CHANNEL_COPY_ANC,
    NUMBER_OF_CHANNEL_COPY_MODES
};
Q_ENUM_NS(eChannelCopyResetMode)

} // namespace nChannelCopyReset

/// What can be done with a block as a whole: listening behind it, Reset, Copy and Library.
namespace nBlockTools {

using enum nMonitor::eMonitorSourcePoint;
using enum nLibraryEntryType::eLibraryEntryType;
using enum nChannelCopyReset::eChannelCopyResetMode;

struct sListen {
    nMonitor::eMonitorSourcePoint mPoint = MONITOR_OFF;
    const char *mText = "";
};
/// The title is that of the pickers.
struct sCopy {
    int mMode = -1;
    const char *mTitle = "";
};
/// The name of a type of library entries is also that of its folder, the title that of its dialog.
struct sLibrary {
    int mType = -1;
    const char *mName = "";
    const char *mTitle = "";
};
struct sUnitObject {
    eLibraryEntryObjectType mType = {};
    sBlocks mNames = {};
};

struct sBlockTools {
    /// The key of the block on the pages.
    const char *mKey;
    sListen mListen = {};
    sListen mAlsoListen = {};
    sCopy mCopy = {};
    sLibrary mLibrary = {};
    /// Copied, reset and kept together. Pickers offer the kinds of places that the first one has names for.
    std::initializer_list<sUnitObject> mObjects = {};
};

/// Every block that pages show. A library entry of a whole input, zone or crossover holds all objects that the table
/// has for it, in this order.
inline constexpr sBlockTools TABLE[] = {
    {.mKey = "channel", .mListen = {MONITOR_FADER}},
    {.mKey = "source",
     .mListen = {MONITOR_TRIM},
     .mAlsoListen = {MONITOR_PREAMP, QT_TRANSLATE_NOOP("QObject", "Listen to preamp")}},
    {.mKey = "crossover",
     .mObjects = {{LIBRARY_OBJECT_XOVER_LEVELS, {.mOfZone = nXOverLevels::OF_ZONE}},
                  {LIBRARY_OBJECT_PEQ, {.mOfWay = nParametricEQ::OF_WAY}}}},
    {.mKey = "delay",
     .mListen = {MONITOR_DELAY},
     .mCopy = {CHANNEL_COPY_DELAY, QT_TRANSLATE_NOOP("QObject", "Delay Settings: ")},
     .mLibrary = {LIBRARY_ENTRY_DELAY, "Delay", QT_TRANSLATE_NOOP("QObject", "Delay Library")},
     .mObjects = {{LIBRARY_OBJECT_DELAY, nDelay::BLOCKS}}},
    {.mKey = "gate",
     .mListen = {MONITOR_GATE},
     .mAlsoListen = {MONITOR_GATE_SC_FILTER, QT_TRANSLATE_NOOP("QObject", "Listen to side chain")},
     .mCopy = {CHANNEL_COPY_GATE, QT_TRANSLATE_NOOP("QObject", "Gate Settings: ")},
     .mLibrary = {LIBRARY_ENTRY_GATE, "Gate", QT_TRANSLATE_NOOP("QObject", "Gate Library")},
     .mObjects = {{LIBRARY_OBJECT_GATE, {.mOfInput = nGate::OF_INPUT}},
                  {LIBRARY_OBJECT_SCF_GATE, {.mOfInput = nSideChain::FILTER_OF_GATE}}}},
    {.mKey = "comp",
     .mListen = {MONITOR_COMP},
     .mAlsoListen = {MONITOR_COMP_SC_FILTER, QT_TRANSLATE_NOOP("QObject", "Listen to side chain")},
     .mCopy = {CHANNEL_COPY_COMP, QT_TRANSLATE_NOOP("QObject", "Compressor Settings: ")},
     .mLibrary = {LIBRARY_ENTRY_COMP, "Comp", QT_TRANSLATE_NOOP("QObject", "Compressor Library")},
     .mObjects = {{LIBRARY_OBJECT_COMPRESSOR, {.mOfInput = nCompressor::OF_INPUT, .mOfZone = nCompressor::OF_ZONE}}}},
    {.mKey = "peq",
     .mListen = {MONITOR_PEQ},
     .mCopy = {CHANNEL_COPY_PEQ, QT_TRANSLATE_NOOP("QObject", "PEQ Settings: ")},
     .mLibrary = {LIBRARY_ENTRY_PEQ, "PEQ", QT_TRANSLATE_NOOP("QObject", "PEQ Library")},
     .mObjects = {{LIBRARY_OBJECT_PEQ, {.mOfInput = nParametricEQ::OF_INPUT, .mOfZone = nParametricEQ::OF_ZONE}}}},
    {.mKey = "geq",
     .mListen = {MONITOR_GEQ_PEQ},
     .mCopy = {CHANNEL_COPY_GEQ, QT_TRANSLATE_NOOP("QObject", "GEQ Settings: ")},
     .mLibrary = {LIBRARY_ENTRY_GEQ, "GEQ", QT_TRANSLATE_NOOP("QObject", "GEQ Library")},
     .mObjects = {{LIBRARY_OBJECT_GEQ, nGraphicEQ::BLOCKS}}},
    // Shown in the place of "geq".
    {.mKey = "", .mCopy = {CHANNEL_COPY_PEQ2}, .mObjects = {{LIBRARY_OBJECT_GEQ_PEQ, nParametricEQ::SECOND_BLOCKS}}},
    {.mKey = "limiter",
     .mListen = {MONITOR_LIMITER},
     .mCopy = {CHANNEL_COPY_LIMITER, QT_TRANSLATE_NOOP("QObject", "Limiter Settings: ")},
     .mLibrary = {LIBRARY_ENTRY_LIMITER, "Limiter", QT_TRANSLATE_NOOP("QObject", "Limiter Library")},
     .mObjects = {{LIBRARY_OBJECT_LIMITER, nLimiter::BLOCKS}}},
    {.mKey = "sources",
     .mCopy = {CHANNEL_COPY_SELECTOR, QT_TRANSLATE_NOOP("QObject", "Selector Settings: ")},
     .mLibrary = {LIBRARY_ENTRY_SOURCE_SELECT, "Selector", QT_TRANSLATE_NOOP("QObject", "Source Selector Library")},
     .mObjects = {{LIBRARY_OBJECT_SOURCE_SELECT, {.mOfZone = nSourceSelector::OF_ZONE}}}},
    {.mKey = "ambient",
     .mCopy = {CHANNEL_COPY_ANC, QT_TRANSLATE_NOOP("QObject", "ANC Settings: ")},
     .mLibrary = {LIBRARY_ENTRY_ANC, "ANC", QT_TRANSLATE_NOOP("QObject", "ANC Library")},
     .mObjects = {{LIBRARY_OBJECT_ANC, {.mOfZone = nAmbientCompensator::OF_ZONE}}}},
    {.mKey = "insert", .mListen = {MONITOR_INSERT_RETURN_A}},
    {.mKey = "insertA", .mListen = {MONITOR_INSERT_RETURN_A}},
    {.mKey = "insertB", .mListen = {MONITOR_INSERT_RETURN_B}},
    {.mKey = "mixer", .mListen = {MONITOR_AMM}},
    {.mKey = "mix"},
    {.mKey = "zones"},
    {.mKey = "priority"},
    {.mKey = "outputs"},
};

/// For the pages: "listen" and "alsoListen" are points of the listen bus, 0 for none; "copy" is a mode of copying and
/// resetting, "library" a type of entries, -1 for none.
QVariantMap ToolsOf(const QString &Key);

/// The place that a page names by three numbers, with -1 for what it is not. An input comes before a zone.
constexpr sPlace PlaceOf(int Input, int Zone, int Way)
{
    return Input >= 0 ? sPlace::Input(Input) : Way >= 0 ? sPlace::Way(Zone, Way) : sPlace::Zone(Zone);
}

/// Where the object of that place is now and, in the left half of a pair, that of the right half. A way that has no
/// such object of its own has its zone's. None, with a trace, for a place that does not exist or has no such object.
std::vector<std::string> PathsOf(cPageContext &Context, eLibraryEntryObjectType Object, sPlace Place);

} // namespace nBlockTools
