#include "FileLocations.h"

#include <QCoreApplication>
#include <QDir>
#include <QStandardPaths>

using namespace nZemUnitType;

std::atomic<eZemUnitType> cFileLocations::mUnitType = ZEM_64_VARROW;

namespace {

struct sRoots {
    QString mData;
    QString mHome;
    /// Empty for those that come with the program.
    QString mResources = {};
};

sRoots &Roots()
{
    static sRoots Roots = {QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation), QDir::homePath()};
    return Roots;
}

QString MakerDirectory()
{
    return Roots().mData + "/Corvane/Corvane/";
}

/// Unit types without a name of their own share the first one's.
QString TypeSuffix(eZemUnitType UnitType)
{
    switch (UnitType) {
    case ZEM_32_TINDLE:
        return "32";
    case ZEM_16_MOBBET:
        return "16";
    default:
        return "";
    }
}

QString UnitDirectory(const char *Kind, eZemUnitType UnitType)
{
    // Named after the version that first made it: every later one goes on with what is there.
    return MakerDirectory() + "Zem V1.30/" + Kind + "/Unit" + TypeSuffix(UnitType) + "/";
}

} // namespace

void cFileLocations::SetRoot(const QString &Folder)
{
    Roots() = {Folder, Folder};
    // A root may bring its own, such as a test's firmware.
    if (QDir(Folder).exists("Resources"))
        Roots().mResources = Folder + "/Resources/";
}

bool cFileLocations::IsOwnFile(const QString &Path)
{
    return QFileInfo(Path).absoluteFilePath().startsWith(MakerDirectory());
}

void cFileLocations::ProtectOwnFiles()
{
    QFile::setPermissions(MakerDirectory(), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

QString cFileLocations::DataDirectory()
{
    return UnitDirectory("Data", mUnitType);
}

QString cFileLocations::UnitLockPath(eZemUnitType UnitType)
{
    return UnitDirectory("Data", UnitType) + ".lock";
}

QString cFileLocations::PersistentDataDirectory()
{
    return UnitDirectory("PersistentData", mUnitType);
}

QString cFileLocations::NetworkSettingsDirectory()
{
    return UnitDirectory("Data", ZEM_64_VARROW);
}

QString cFileLocations::UserLibraryPath()
{
    return MakerDirectory() + "Zem/Libraries/";
}

QString cFileLocations::TemplateShowPath(eZemUnitType UnitType)
{
    return ResourcesDirectory() + "FactoryConfigs" + TypeSuffix(UnitType) + "/";
}

QString cFileLocations::HomeDirectory()
{
    return Roots().mHome + "/";
}

/// Inside the application bundle on macOS. Elsewhere a bundle's content lies beside the program while it is built, and
/// in share/zem once it is installed.
QString cFileLocations::ResourcesDirectory()
{
    if (!Roots().mResources.isEmpty())
        return Roots().mResources;
    const QDir Program = QCoreApplication::applicationDirPath();
#ifdef Q_OS_MACOS
    const QString Bundle = "../..";
#else
    const QString Bundle = Program.exists("Contents") ? "." : "../share/zem";
#endif
    return QDir::cleanPath(Program.filePath(Bundle + "/Contents/Resources")) + "/";
}
