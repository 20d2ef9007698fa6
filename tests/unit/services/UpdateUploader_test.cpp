/*
 * Takes a cUpdateUploader through password, upload, confirmation and cancelling, and checks the
 * files and commands that result. A package goes in as one message; the runner records the
 * commands that unpack it on a later tick, and method 0x1000 then leaves marker files for the next
 * start. The page plays the administrator, while guests and late messages reach the uploader with
 * another connection id.
 */
#include "UnitTest.h"
#include "UnpackingRunner.h"

#include "base/FileLocations.h"
#include "unit/services/UpdateUploader.h"

#include <QDirIterator>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Only the first line of each file counts: "V1.31\nmore" is told as V1.31.
const std::map<QString, QByteArray> VERSIONS = {{"VarrowUnitVersion", "V1.31\nmore"}, {"VarrowM4Version", "1.5\n"}};

class cUpdateUploaderTest : public cMessagingCoreTest {
protected:
    cUpdateUploaderTest()
    {
        Follow(0x1003);
        Follow(0x1004);
    }
    ~cUpdateUploaderTest() override { QDir(mBase).removeRecursively(); }

    static void Follow(UWORD Parameter, bool Sync = false)
    {
        Link({Parameter, Parameter, "Update Uploader", "Page", false, Sync});
    }
    void Send(UWORD Method, const auto &...Values)
    {
        mPage.Send(mUploader, Method, Values...);
        Deliver();
    }
    // The blank password is right because mUsers is built with true, which resets the
    // administrator.
    void Authorise() { Send(0x1005, cEncryption::GetBlankPassword()); }
    cZuNetMessage Package(const std::map<QString, QByteArray> &Files, const QString &Name = "Any name")
    {
        cZuNetMessage Packet;
        cOutgoingFile::Open(WriteFirmwarePackage(mFolder.filePath(Name), Files))->PackMessage(Packet);
        return Packet;
    }
    void Upload(const std::map<QString, QByteArray> &Files, const QString &Name = "Any name")
    {
        const cZuNetMessage Packet = Package(Files, Name);
        Send(0x1002, std::span<const UBYTE>(Packet.mData.get(), Packet.mLength));
        // Its sender has the reply before the package is unpacked.
        EXPECT_TRUE(mRunner.mCommands.size() == mUnpacked && !mPage.Received(M_REPLY_OK).empty());
        Tick();
        // Remembered so that the next Upload() can tell whether a command ran before its tick.
        mUnpacked = mRunner.mCommands.size();
    }
    /// From somebody who has proved nothing.
    void SendAsGuest(UWORD Method, cZuNetMessage Message = {})
    {
        Message.mConnectionId = 3;
        Message.mMethod = Method;
        mUploader.EntrypointMessage(Message);
        Deliver();
    }
    /// The last message of that kind, with a bar for each NUL.
    std::string Last(UWORD Method) const
    {
        const auto Messages = mPage.Received(Method);
        std::string Text = Messages.empty() ? "" : std::string(Messages.back().begin(), Messages.back().end());
        std::ranges::replace(Text, '\0', '|');
        return Text;
    }
    // The markers begin with a dot, so hidden files are listed, too.
    QStringList Files() const { return QDir(mBase).entryList(QDir::Files | QDir::Hidden); }

    const QString mBase = cFileLocations::FirmwareUpdateBase();
    QTemporaryDir mFolder;
    cRecordingObject mPage{"Page"};
    cUnpackingRunner mRunner;
    std::size_t mUnpacked = 0;
    cUserProfileManager mUsers{true};
    cUpdateUploader mUploader{"1.4", mUsers, mRunner};
};

TEST_F(cUpdateUploaderTest, AnAdministratorsPackageIsUnpackedAndMarkedForTheNextStart)
{
    Authorise();
    Upload(VERSIONS);
    EXPECT_THAT(mRunner.mCommands,
                ElementsAre(QStringList{"tar", "-xJf", mBase + "Firmware.tar.xz", "-C", mBase}, QStringList{"sync"}));
    EXPECT_EQ(Last(0x1003), "V1.30 - Rev. 75914|1.4|V1.31|1.5|");

    Send(0x1000);
    EXPECT_THAT(Files(), testing::UnorderedElementsAre(".update_requested", ".dsp_update_on_boot_requested",
                                                       ".reboot_required", "Firmware.tar.xz"));
    Follow(0x1006, true);
    // The value begins with the bytes 0 and 1. It names no new versions, so its last two strings
    // are empty.
    EXPECT_EQ(Last(0x1006), "|\1V1.30 - Rev. 75914|1.4|||");

    // The unit has not started since. The next package needs a confirmation of its own.
    Authorise();
    Upload(VERSIONS);
    EXPECT_THAT(Files(), ElementsAre("Firmware.tar.xz"));
}

TEST_F(cUpdateUploaderTest, WithoutThePasswordNothingStaysAndNothingBegins)
{
    Send(0x1005, ULONG(7));
    EXPECT_EQ(Last(0x1004), "Incorrect Admin password|");
    // The package is named like a marker: kept under its own name, it would look like a
    // confirmation.
    Upload(VERSIONS, ".update_requested");
    EXPECT_EQ(Last(0x1004), "Error: Authentication Error|");
    Send(0x1000);
    // One for the password, one for the upload and one for the attempt to begin.
    EXPECT_THAT(mPage.Received(0x1004), testing::SizeIs(3));
    EXPECT_FALSE(QDirIterator(mBase, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories).hasNext());
    EXPECT_THAT(mRunner.mCommands, IsEmpty());
}

TEST_F(cUpdateUploaderTest, OnlyTheConnectionWhosePackageWasAcceptedBegins)
{
    Authorise();
    // The password alone is not enough: without a package no marker is written.
    Send(0x1000);
    EXPECT_THAT(Files(), IsEmpty());

    Upload(VERSIONS);
    SendAsGuest(0x1000);
    EXPECT_THAT(Files(), ElementsAre("Firmware.tar.xz"));

    // Cancelling removes the package and what was unpacked from it, so nothing is left to begin.
    Send(0x1001);
    Send(0x1000);
    EXPECT_THAT(Files(), IsEmpty());
    EXPECT_FALSE(QDir(mBase + "Firmware").exists());
}

TEST_F(cUpdateUploaderTest, AGuestNeitherCancelsNorReplacesNorBlocks)
{
    // The first piece of a transfer whose rest never comes. Its bytes also serve as a wrong
    // password.
    cZuNetMessage Endless;
    Endless.SetValues(UWORD(10), UWORD(9), ULONG(9), 'a', '\0');
    const std::pair<const char *, std::function<void()>> DEEDS[] = {
        {"cancels", [&] { SendAsGuest(0x1001); }},
        {"uploads",
         [&] {
             SendAsGuest(0x1002, Package({{"VarrowUnitVersion", "bad"}}));
         }},
        {"cancels its own upload",
         [&] {
             SendAsGuest(0x1002, Endless);
             SendAsGuest(0x1001);
         }},
        {"names a wrong password", [&] { SendAsGuest(0x1005, Endless); }},
        {"never ends its upload", [&] { SendAsGuest(0x1002, Endless); }},
    };
    Authorise();
    Upload(VERSIONS);
    Send(0x1000);
    for (const auto &[What, Do] : DEEDS) {
        Do();
        EXPECT_TRUE(Files().contains("Firmware.tar.xz")) << What;
        EXPECT_TRUE(QFile::exists(mBase + "Firmware/VarrowM4Version")) << What;
        // The page must not hear of errors that a guest has caused.
        EXPECT_EQ(Last(0x1004), "") << What;
    }
    Authorise();
    Upload(VERSIONS);
    // The guest's unfinished upload does not stand in the way of the next package. Two accepted
    // packages make two reports and four commands, tar and sync for each, so the guest's own
    // package was never unpacked.
    EXPECT_THAT(mPage.Received(0x1003), testing::SizeIs(2));
    EXPECT_THAT(mRunner.mCommands, testing::SizeIs(4));
}

TEST_F(cUpdateUploaderTest, WhatOutlivesItsConnectionDoesNothing)
{
    const auto SendLate = [this](UWORD Method) {
        cZuNetMessage Late;
        // Every late message carries the right password, so a wrong one cannot be why it is
        // ignored.
        Late.SetValues(cEncryption::GetBlankPassword());
        Late.mMethod = Method;
        Late.mConnectionId = INVALID_CONNECTION;
        mUploader.EntrypointMessage(Late);
    };
    SendLate(0x1005);
    SendLate(0x1000);
    EXPECT_THAT(Files(), IsEmpty());

    Authorise();
    Upload(VERSIONS);
    SendLate(0x1002);
    SendLate(0x1001);
    EXPECT_THAT(Files(), ElementsAre("Firmware.tar.xz"));
}

TEST_F(cUpdateUploaderTest, APackageWithoutAVersionIsRefused)
{
    ExpectErrorTrace("Firmware upload failed - Could not locate LPC version file");
    Authorise();
    // VarrowM4Version is missing, which the error calls the LPC version file. The archive stays,
    // but 0x1000 writes no markers.
    Upload({{"VarrowUnitVersion", "V1.31"}});
    EXPECT_EQ(Last(0x1004), "Error: Could not locate LPC version file |");
    Send(0x1000);
    EXPECT_THAT(Files(), ElementsAre("Firmware.tar.xz"));
}

} // namespace
