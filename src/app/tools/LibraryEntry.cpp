#include "LibraryEntry.h"

#include "model/scenes/LibraryFile.h"

#include <QDir>

using namespace nLibraryEntryType;

namespace {

const QString LIBRARY_FILE_EXTENSION = ".lbf";

struct sType {
    /// Also that of its folder.
    const char *mName;
    std::vector<eLibraryEntryObjectType> mObjects;
    /// So many times OBJECTS_OF_A_WAY follow.
    int mWays = 0;
};

constexpr eLibraryEntryObjectType OBJECTS_OF_A_WAY[] = {LIBRARY_OBJECT_PEQ, LIBRARY_OBJECT_DELAY, LIBRARY_OBJECT_GEQ,
                                                        LIBRARY_OBJECT_GEQ_PEQ, LIBRARY_OBJECT_LIMITER};

const sType TYPES[NUMBER_OF_LIBRARY_ENTRY_TYPES] = {
    {"Input",
     {LIBRARY_OBJECT_DELAY, LIBRARY_OBJECT_GATE, LIBRARY_OBJECT_SCF_GATE, LIBRARY_OBJECT_COMPRESSOR,
      LIBRARY_OBJECT_PEQ}},
    {"Zone",
     {LIBRARY_OBJECT_DELAY, LIBRARY_OBJECT_COMPRESSOR, LIBRARY_OBJECT_PEQ, LIBRARY_OBJECT_GEQ, LIBRARY_OBJECT_GEQ_PEQ,
      LIBRARY_OBJECT_LIMITER, LIBRARY_OBJECT_SOURCE_SELECT, LIBRARY_OBJECT_ANC}},
    {"XOver2Way", {LIBRARY_OBJECT_XOVER_LEVELS}, 2},
    {"XOver3Way", {LIBRARY_OBJECT_XOVER_LEVELS}, 3},
    {"XOver4Way", {LIBRARY_OBJECT_XOVER_LEVELS}, 4},
    {"PEQ", {LIBRARY_OBJECT_PEQ}},
    {"GEQ", {LIBRARY_OBJECT_GEQ}},
    {"Gate", {LIBRARY_OBJECT_GATE, LIBRARY_OBJECT_SCF_GATE}},
    {"Comp", {LIBRARY_OBJECT_COMPRESSOR}},
    {"Delay", {LIBRARY_OBJECT_DELAY}},
    {"Limiter", {LIBRARY_OBJECT_LIMITER}},
    {"ANC", {LIBRARY_OBJECT_ANC}},
    {"Selector", {LIBRARY_OBJECT_SOURCE_SELECT}},
};
static_assert(NUMBER_OF_LIBRARY_ENTRY_TYPES == sLibraryFile::NUMBER_OF_TYPES);

} // namespace

std::vector<sEntryObject> nLibraryEntryType::ObjectsOf(cPageContext &Context, int Type, sPlace Place, bool IsPrimaryPEQ)
{
    if (!IsType(Type))
        return {};
    const bool InGEQSlot =
        Type == LIBRARY_ENTRY_PEQ && (Place.mKind == sPlace::WAY || (Place.mKind == sPlace::ZONE && !IsPrimaryPEQ));
    std::vector<sEntryObject> Objects;
    for (const eLibraryEntryObjectType Object : TYPES[Type].mObjects)
        Objects.push_back({Object, PathsOf(Context, InGEQSlot ? LIBRARY_OBJECT_GEQ_PEQ : Object, Place)});
    for (int Way = 0; Way < TYPES[Type].mWays; ++Way) {
        for (const eLibraryEntryObjectType Object : OBJECTS_OF_A_WAY)
            Objects.push_back({Object, PathsOf(Context, Object, sPlace::Way(Place.mChannel, Way))});
    }
    if (std::ranges::any_of(Objects, [](const sEntryObject &Object) { return Object.mPaths.empty(); }))
        return {};
    return Objects;
}

QStringList cLibraryEntry::NamesIn(const QString &Library, int Type)
{
    QStringList Names =
        QDir(Library + TYPES[Type].mName)
            .entryList({"*" + LIBRARY_FILE_EXTENSION}, QDir::Files | QDir::Hidden | QDir::CaseSensitive);
    for (QString &Name : Names)
        Name.chop(LIBRARY_FILE_EXTENSION.size());
    return Names;
}

QString cLibraryEntry::FileOf(int Type, const QString &Name)
{
    return TYPES[Type].mName + ("/" + Name) + LIBRARY_FILE_EXTENSION;
}

QString cLibraryEntry::libraryType() const
{
    return TYPES[mType].mName;
}
