/*
 * Ties each type of library entry to its folder, its dialog title and the objects it holds. Types
 * below the size of WHOLES index that table directly; the rest are single blocks, found in TABLE
 * through BlockOf. ObjectsOf turns a type and a place into objects with their paths, which both
 * storing and recalling go by, while NamesIn and FileOf translate between entry names and files.
 */
#include "LibraryEntry.h"

#include <QDir>

using namespace nBlockTools;
using nLibraryEntryType::sEntryObject;

namespace {

const QString LIBRARY_FILE_EXTENSION = ".lbf";

/// The entries of whole channels and crossovers, by type.
struct sWhole {
    sLibrary mLibrary;
    sPlace::eKind mKind;
    int mWays = 0;
};
// A row's position is its type, so the order has to follow the numbers of the enumeration, from 0.
// A row without ways is a whole channel.
constexpr sWhole WHOLES[] = {
    {{LIBRARY_ENTRY_INPUT, "Input", "Input Channel Library"}, sPlace::INPUT},
    {{LIBRARY_ENTRY_ZONE, "Zone", "Zone Channel Library"}, sPlace::ZONE},
    {{LIBRARY_ENTRY_XOVER_2WAY, "XOver2Way", "2-Way XOver Library"}, sPlace::ZONE, 2},
    {{LIBRARY_ENTRY_XOVER_3WAY, "XOver3Way", "3-Way XOver Library"}, sPlace::ZONE, 3},
    {{LIBRARY_ENTRY_XOVER_4WAY, "XOver4Way", "4-Way XOver Library"}, sPlace::ZONE, 4},
};

constexpr const sBlockTools *BlockOf(int Type)
{
    // Gives the end of TABLE for a type without a block, so whoever dereferences the result needs
    // a valid block type.
    return std::ranges::find(TABLE, Type, [](const sBlockTools &Block) { return Block.mLibrary.mType; });
}
static_assert(
    [] {
        // Counts on from 5, the first type after WHOLES, so that a new type without a titled block
        // stops the build.
        int Type = std::size(WHOLES);
        while (BlockOf(Type) != std::end(TABLE) && *BlockOf(Type)->mLibrary.mTitle)
            ++Type;
        return Type;
    }() == NUMBER_OF_LIBRARY_ENTRY_TYPES,
    "a type of entries has no block, or no title, in BlockTools.h");

const sLibrary &LibraryOf(int Type)
{
    return Type < std::ssize(WHOLES) ? WHOLES[Type].mLibrary : BlockOf(Type)->mLibrary;
}

} // namespace

std::vector<sEntryObject> nLibraryEntryType::ObjectsOf(cPageContext &Context, int Type, sPlace Place, bool IsPrimaryPEQ)
{
    if (!IsType(Type))
        return {};
    std::vector<sEntryObject> Objects;
    const auto AddAllOf = [&](sPlace Channel) {
        for (const sBlockTools &Block : TABLE) {
            for (const auto &[Object, Names] : Block.mObjects) {
                // The levels belong to the crossover as a whole, and would otherwise come once for
                // each way.
                if (Names[Channel].mPrefix && Object != LIBRARY_OBJECT_XOVER_LEVELS)
                    Objects.push_back({Object, PathsOf(Context, Object, Channel)});
            }
        }
    };
    if (Type >= std::ssize(WHOLES)) {
        // Just the paths change here. The object keeps its own type, so an entry stored from one
        // slot can be recalled into the other.
        const bool InGEQSlot =
            Type == LIBRARY_ENTRY_PEQ && (Place.mKind == sPlace::WAY || (Place.mKind == sPlace::ZONE && !IsPrimaryPEQ));
        for (const auto &[Object, Names] : BlockOf(Type)->mObjects)
            Objects.push_back({Object, PathsOf(Context, InGEQSlot ? LIBRARY_OBJECT_GEQ_PEQ : Object, Place)});
    } else if (Place.mKind != WHOLES[Type].mKind) {
        return {};
    } else if (const int Ways = WHOLES[Type].mWays) {
        // The order for a 2-way crossover is the levels, then all blocks of way 0, then all of way
        // 1.
        Objects.push_back({LIBRARY_OBJECT_XOVER_LEVELS, PathsOf(Context, LIBRARY_OBJECT_XOVER_LEVELS, Place)});
        for (int Way = 0; Way < Ways; ++Way)
            AddAllOf(sPlace::Way(Place.mChannel, Way));
    } else {
        AddAllOf(Place);
    }
    // Storing takes the front path of each object, so none may be without one.
    if (std::ranges::any_of(Objects, [](const sEntryObject &Object) { return Object.mPaths.empty(); }))
        return {};
    return Objects;
}

QStringList cLibraryEntry::NamesIn(const QString &Library, int Type)
{
    QStringList Names =
        QDir(Library + LibraryOf(Type).mName)
            .entryList({"*" + LIBRARY_FILE_EXTENSION}, QDir::Files | QDir::Hidden | QDir::CaseSensitive);
    for (QString &Name : Names)
        Name.chop(LIBRARY_FILE_EXTENSION.size());
    return Names;
}

QString cLibraryEntry::FileOf(int Type, const QString &Name)
{
    // A zone entry "Hall" becomes "Zone/Hall.lbf".
    return LibraryOf(Type).mName + ("/" + Name) + LIBRARY_FILE_EXTENSION;
}

QString cLibraryEntry::libraryType() const
{
    return LibraryOf(mType).mName;
}

QString cLibraryEntry::TitleOf(int Type)
{
    return QObject::tr(LibraryOf(Type).mTitle);
}
