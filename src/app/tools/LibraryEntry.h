#pragma once

#include "BlockTools.h"

#include "ui/QObjectCppOwned.h"

namespace nLibraryEntryType {

constexpr bool IsType(int Type)
{
    return Type >= 0 && Type < NUMBER_OF_LIBRARY_ENTRY_TYPES;
}

/// One object of an entry.
struct sEntryObject {
    /// The object's type in library files.
    eLibraryEntryObjectType mType;
    /// The paths that PathsOf tells.
    std::vector<std::string> mPaths;
};

/// The objects that an entry of the type has at that place, in the order of its file; none when the place lacks one of
/// them. Outside inputs the parametric equaliser is the one in the graphic one's slot, unless it is a zone's primary
/// one.
std::vector<sEntryObject> ObjectsOf(cPageContext &Context, int Type, sPlace Place, bool IsPrimaryPEQ);

} // namespace nLibraryEntryType

/// An entry of a library, as lists show it. It is a file in the folder of its type.
class cLibraryEntry : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString name MEMBER mName CONSTANT)
    Q_PROPERTY(QString libraryType READ libraryType CONSTANT)
    Q_PROPERTY(int libraryTypeInt MEMBER mType CONSTANT)
    /// The user has stored it. Other entries came with the program, and can only be recalled.
    Q_PROPERTY(bool isUserEntry MEMBER mIsUserEntry CONSTANT)
    /// For an export or an import.
    Q_PROPERTY(bool selected MEMBER mSelected NOTIFY selectedChanged)

public:
    cLibraryEntry(int Type, const QString &Name, bool IsUserEntry, QObject *Parent)
        : cQObjectCppOwned(Parent), mType(Type), mName(Name), mIsUserEntry(IsUserEntry)
    {
    }

    /// The names of a type's entries in the folder of a library, which ends with a separator.
    static QStringList NamesIn(const QString &Library, int Type);
    /// Of the dialog for entries of that type.
    static QString TitleOf(int Type);
    /// Where an entry is within the folder of a library.
    static QString FileOf(int Type, const QString &Name);
    QString File() const { return FileOf(mType, mName); }

    QString libraryType() const;
    bool IsSelected() const { return mSelected; }

    const int mType;
    const QString mName;
    const bool mIsUserEntry;

signals:
    void selectedChanged();

private:
    bool mSelected = false;
};
