#include "UnitSceneStorageManager.h"

#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "base/Trace.h"
#include "model/scenes/Scene.h"
#include "unit/board/DiskUtilities.h"

#include <QDir>
#include <QFile>

namespace {

QString FilePath(UWORD SceneNumber)
{
    return cFileLocations::ScenesDirectory() + QString("Scene %1.dat").arg(SceneNumber + 1);
}

bool IsStored(UWORD SceneNumber)
{
    return SceneNumber < NUMBER_OF_SCENES || SceneNumber == LOOPBACK_TEST_SCENE || SceneNumber == CLIPBOARD_SCENE ||
           SceneNumber == KEPT_SETTINGS_SCENE;
}

/// Calls Read with the open file; true also when there is none.
bool ReadFile(UWORD SceneNumber, const std::function<bool(QFile &)> &Read)
{
    QFile File(FilePath(SceneNumber));
    if (!File.exists())
        return true;
    if (!File.open(QIODevice::ReadOnly)) {
        ERR_TRACE("Could not open file %s", qPrintable(File.fileName()));
        return false;
    }
    return Read(File);
}

} // namespace

bool cUnitSceneStorageManager::SaveScene(UWORD SceneNumber, const cUnitScene &Scene)
{
    if (!IsStored(SceneNumber)) {
        ERR_TRACE("SaveScene called with unhandled scene number: %d", SceneNumber);
        return false;
    }
    if (const QString Folder = QDir(cFileLocations::ScenesDirectory()).absolutePath(); !QDir().mkpath(Folder)) {
        ERR_TRACE("Unable to create path %s", qPrintable(Folder));
        return false;
    }
    bool Opened = false;
    const auto Write = [&](QIODevice &File) {
        Opened = true;
        return File << Scene;
    };
    if (ReplaceFile(FilePath(SceneNumber), Write))
        return true;
    ERR_TRACE(Opened ? "Could not write file %s" : "Could not open file %s", qPrintable(FilePath(SceneNumber)));
    return false;
}

bool cUnitSceneStorageManager::DeleteScene(UWORD SceneNumber)
{
    if (!HasScene(SceneNumber))
        return true;
    if (!QFile::remove(FilePath(SceneNumber))) {
        ERR_TRACE("Failed to delete file %s", qPrintable(FilePath(SceneNumber)));
        return false;
    }
    // Kept settings that a power cut brings back would undo what has been set since.
    FlushNames(cFileLocations::ScenesDirectory());
    return true;
}

bool cUnitSceneStorageManager::HasScene(UWORD SceneNumber)
{
    return QFile::exists(FilePath(SceneNumber));
}

bool cUnitSceneStorageManager::LoadScene(UWORD SceneNumber, cUnitScene &Scene)
{
    Scene.Reset();
    if (ReadFile(SceneNumber, [&](QFile &File) { return File >> Scene; }) && Scene.mData.IsWhole())
        return true;
    // Who stores a damaged scene again keeps its name and its scope, if they can be read.
    Scene.mData.Reset();
    return false;
}

bool cUnitSceneStorageManager::LoadSceneHeader(UWORD SceneNumber, cSceneHeader &Header)
{
    Header.Reset();
    return ReadFile(SceneNumber, [&](QFile &File) {
        constexpr char VERSION = 1;
        char Version = 0;
        File.getChar(&Version);
        if (Version == VERSION)
            return File >> Header;
        ERR_TRACE("Invalid Scene Version: %d", UBYTE(Version));
        return false;
    });
}
