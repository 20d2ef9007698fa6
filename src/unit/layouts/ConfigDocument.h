#pragma once

#include "model/layouts/ConfigRecords.h"
#include "model/protocol/Scenes.h"

#include <QIODevice>

#include <map>
#include <set>

/// What a unit reads in a configuration: XML that an editor has written with an element on each line, and in this
/// order: other units with their passwords, the layouts, the resources that those use.
namespace CustomController {

struct sRunner {
    /// An eDeviceType.
    UBYTE mDeviceType = DEVICE_DESKTOP;
    std::string mUserName;
};

struct sCurrentScene {
    UWORD mNumber = NO_SCENE;
    std::string mName = {};
};

/// Text, or that many bytes from a position in the file: resources are large, and read only while they are sent.
struct sDocumentPiece {
    QByteArray mText = {};
    qint64 mPosition = 0;
    qint64 mLength = mText.size();
};

/// The layouts that are meant for a runner.
struct sLayoutChoice {
    /// Their places among all layouts.
    std::vector<int> mIndices;
    /// All that stands before the layouts, passwords included.
    QByteArray mHead;
    /// From the line that opens the list to the one that closes it.
    QByteArray mLayouts;
    std::set<int> mResourceIds;
};

struct sRunnerDocument {
    std::vector<int> mLayoutIndices;
    std::vector<sDocumentPiece> mPieces;
};

/// Well-formed, and with a list of layouts.
bool IsConfigDocument(QIODevice &File);
/// Whether the names of the unit's users are told to those who have not logged in.
bool AllowsUserList(QIODevice &File);
/// The digest of another unit's administrator password, in base64; empty when there is none.
std::string GetAdminPassword(QIODevice &File, const std::string &UnitKey);

/// None when the file has no whole list of layouts.
std::optional<sLayoutChoice> ChooseLayouts(QIODevice &File, const sRunner &Runner, const sCurrentScene &Scene);
/// The configuration with only these layouts and the resources that the runner lacks for them. Other units stand there
/// without password, and with the address that UnitAddresses has for their name. None, with a trace, for a file that is
/// no configuration.
std::optional<sRunnerDocument> CutRunnerDocument(QIODevice &File, const sRunner &Runner, const sCurrentScene &Scene,
                                                 const std::vector<UWORD> &HeldResourceIds,
                                                 const std::map<QString, QString> &UnitAddresses);

/// Scenes are named by numbers from 1, by ranges such as 3-5 that leave out their end, and by names with wildcards in
/// double quotes.
bool SceneInSceneString(const QString &Scenes, const sCurrentScene &Scene);

} // namespace CustomController
