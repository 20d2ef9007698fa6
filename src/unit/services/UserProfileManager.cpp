#include "UserProfileManager.h"

#include "base/FileLocations.h"
#include "base/Trace.h"
#include "unit/board/DiskUtilities.h"

#include <QDir>

#include <algorithm>

namespace {

constexpr int FILE_VERSION = 1;

bool IsUser(int UserId)
{
    return UserId >= 0 && UserId < cUserProfileManager::NUMBER_OF_USERS;
}

/// People count users from 1; the first is the administrator.
cUserProfile DefaultProfile(int UserId)
{
    cUserProfile Profile;
    if (UserId == cUserProfileManager::ADMINISTRATOR)
        Profile.CreateAdminProfile();
    else
        Profile.mName = "User " + std::to_string(UserId + 1);
    return Profile;
}

QString FilePath(int UserId)
{
    const QString Name =
        UserId == cUserProfileManager::ADMINISTRATOR ? "Admin" : QString("User %1").arg(UserId + 1, 3, 10, QChar('0'));
    return cFileLocations::UserProfilesDirectory() + Name + ".prof";
}

/// A text that stays on its line.
std::string Line(std::string Text)
{
    std::replace_if(
        Text.begin(), Text.end(), [](char Character) { return Character == '\n' || Character == '\r'; }, ' ');
    return Text + "\n";
}

QByteArray TextOf(const cUserProfile &Profile)
{
    return QByteArray::fromStdString(std::to_string(FILE_VERSION) + "\n" + Line(Profile.mName) +
                                     std::to_string(Profile.mPassword) + "\n" + std::to_string(Profile.mActive) + "\n" +
                                     Line(Profile.mComment) + std::to_string(Profile.mSpare) + "\n" +
                                     std::to_string(Profile.HasPermission(cUserProfile::CONFIG_PERMISSION)) + "\n");
}

bool WriteUserProfile(int UserId, const cUserProfile &Profile,
                      cReplacementFile::eWaiting Waiting = cReplacementFile::eWaitForDisk)
{
    if (ReplaceFile(FilePath(UserId), TextOf(Profile), Waiting))
        return true;
    ERR_TRACE("Could not open file %s", qPrintable(FilePath(UserId)));
    return false;
}

bool ReadUserProfile(int UserId, cUserProfile &Profile)
{
    QFile File(FilePath(UserId));
    if (!File.open(QIODevice::ReadOnly | QIODevice::Text)) {
        ERR_TRACE("Could not open file %s", qPrintable(File.fileName()));
        return false;
    }
    // Lines that the file lacks are empty ones.
    const QList<QByteArray> Lines = File.readAll().split('\n');
    if (Lines.value(0).toUShort() != FILE_VERSION) {
        ERR_TRACE("Bad version number %d. User profile file is corrupt", Lines.value(0).toUShort());
        return false;
    }
    // Only the permission's line came later.
    constexpr int LINES_OF_OLDEST_FILES = 6;
    if (Lines.size() <= LINES_OF_OLDEST_FILES)
        ERR_TRACE("User profile file is cut short, the rest takes defaults: %s", qPrintable(File.fileName()));
    Profile.mName = CutText(Lines.value(1).toStdString(), cUserProfile::MAX_NAME_LENGTH);
    Profile.mPassword = Lines.value(2).toUInt();
    Profile.mActive = Lines.value(3).toInt() != 0;
    Profile.mComment = CutText(Lines.value(4).toStdString(), cUserProfile::MAX_COMMENT_LENGTH);
    Profile.mSpare = Lines.value(5).toUShort();
    Profile.SetPermission(Lines.value(6).isEmpty() || Lines.value(6).toInt() != 0, cUserProfile::CONFIG_PERMISSION);
    return true;
}

void RemoveAdminUserProfileFile()
{
    QFile File(FilePath(cUserProfileManager::ADMINISTRATOR));
    if (File.exists() && !File.remove())
        ERR_TRACE("Failed to delete file %s", qPrintable(File.fileName()));
    HISTORY_TRACE("Admin User Profile reset");
}

} // namespace

cUserProfileManager::cUserProfileManager(bool ResetAdministrator) : cNetObject(nUsers::OBJECT.mName, NUMBER_OF_USERS)
{
    mProfiles[ADMINISTRATOR].CreateAdminProfile();
    if (ResetAdministrator)
        RemoveAdminUserProfileFile();
    const QString Folder = cFileLocations::UserProfilesDirectory();
    if (!QDir().mkpath(Folder)) {
        ERR_TRACE("Could not create directory %s", qPrintable(Folder));
        return;
    }
    for (int UserId = 0; UserId < NUMBER_OF_USERS; ++UserId)
        ReadOrCreate(UserId);
}

cUserProfileManager::~cUserProfileManager()
{
    Unregister();
}

void cUserProfileManager::ReadOrCreate(int UserId)
{
    cUserProfile Profile;
    // One that is empty was made by a first start that a power cut has ended.
    if (QFileInfo(FilePath(UserId)).size() == 0 || !ReadUserProfile(UserId, Profile)) {
        Profile = DefaultProfile(UserId);
        // The first start makes them all, and nothing is lost yet.
        WriteUserProfile(UserId, Profile, cReplacementFile::eDontWait);
    }
    Store(UserId, Profile);
}

void cUserProfileManager::Store(int UserId, const cUserProfile &Profile)
{
    cUserProfile &Stored = mProfiles[std::size_t(UserId)];
    if (UserId != ADMINISTRATOR) {
        Stored = Profile;
        return;
    }
    Stored.mPassword = Profile.mPassword;
    Stored.mSpare = Profile.mSpare;
    Stored.mComment = Profile.mComment;
}

cUserProfile cUserProfileManager::GetUserProfile(int UserId) const
{
    if (IsUser(UserId))
        return mProfiles[std::size_t(UserId)];
    ERR_TRACE("Invalid User ID %d", UserId);
    return {};
}

void cUserProfileManager::SetUserProfile(const cUserProfile &Profile, int UserId)
{
    if (IsUser(UserId))
        Store(UserId, Profile);
    else
        ERR_TRACE("Invalid User ID %d", UserId);
}

void cUserProfileManager::SetDefaultUserProfile(int UserId)
{
    SetUserProfile(DefaultProfile(UserId), UserId);
}

void cUserProfileManager::WriteDefaultUserProfile(int UserId)
{
    if (IsUser(UserId))
        WriteUserProfile(UserId, DefaultProfile(UserId));
    else
        ERR_TRACE("Invalid User ID %d", UserId);
}

void cUserProfileManager::RemoveAllUserProfilesFiles()
{
    RecursivelyRemoveDirectory(QDir(cFileLocations::UserProfilesDirectory()).absolutePath());
}

void cUserProfileManager::EntrypointMessage(cZuNetMessage &Message)
{
    const int UserId = nUsers::PROFILE.IndexOf(Message.mMethod).value_or(-1);
    if (!IsUser(UserId)) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    cUserProfile Profile;
    if (!Profile.UnpackZuNetMessage(Message)) {
        ERR_TRACE("Profile of user %d not taken, Length: %d", UserId, Message.mLength);
        return;
    }
    cUserProfile &Stored = mProfiles[std::size_t(UserId)];
    const cUserProfile Old = Stored;
    Store(UserId, Profile);
    if (!WriteUserProfile(UserId, Stored))
        Stored = Old;
    // A sender whose edit did not take, or not all of it, sees what holds.
    if (Stored == Profile)
        InformOtherObjects(Message);
    else
        InformEverybody(Message.mMethod, Stored);
}

void cUserProfileManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const int UserId = nUsers::PROFILE.IndexOf(SourceMethod).value_or(-1);
    if (IsUser(UserId))
        SendValues(ConnectionId, Handle, DestinationMethod, mProfiles[std::size_t(UserId)]);
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
