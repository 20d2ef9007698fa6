/*
 * Asks a cVelIdentification for the unit's name, versions, network settings and the security of
 * MIDI over TCP, and changes some of them by messages. Start() builds a new identity, as after a
 * restart, on the files that the one before left behind; mHardware decides whether their settings
 * are taken up. Padded() and SettingsRecord() make the expected replies, byte for byte. Uploaded
 * credentials are traced in the directory given by Home(), which goes when an upload ends.
 */
#include "FailingDisk.h"
#include "UnitTest.h"

#include "base/FileLocations.h"
#include "unit/services/VelIdentification.h"
#include "zunet/transport/ZuNetFileTransfer.h"

#include <QDir>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Without a name it gives the directory itself.
QString Home(const QString &File = {})
{
    return cFileLocations::TLSUploadDirectory() + File;
}

QByteArray ContentOf(const QString &Path)
{
    QFile File(Path);
    File.open(QIODevice::ReadOnly);
    return File.readAll();
}

class cVelIdentificationTest : public cUnitTest {
protected:
    ~cVelIdentificationTest() override
    {
        // These files outlive the object and would otherwise shape the next test.
        for (const QString &Path :
             {cFileLocations::UnitNameFilePath(), cFileLocations::NetworkSettingsFilePath(),
              cFileLocations::DNSSettingsFilePath(), cFileLocations::NetworkSecuritySettingsFilePath()})
            QFile::remove(Path);
    }

    // With an empty UnitName the stored name counts, or "Zem-32" if there is none.
    void Start(const std::string &UnitName = "Offline Zem-32")
    {
        mIdentity.reset();
        mIdentity = std::make_unique<cVelIdentification>(mHardware, NO_HARDWARE_FAILURE, nZemUnitType::ZEM_32_TINDLE,
                                                         "Zem-32-Unit", UnitName);
    }

    std::string Ask(UWORD Method)
    {
        mClient.mMessages.clear();
        mClient.Send(*mIdentity, Method);
        Deliver();
        const auto Replies = mClient.Received(M_REPLY_OK);
        return Replies.size() == 1 ? std::string(Replies[0].begin(), Replies[0].end()) : "no reply";
    }

    void Send(UWORD Method, const std::string &Data)
    {
        // The text goes out without a closing NUL unless Data contains one.
        mClient.Send(*mIdentity, Method, std::span<const char>(Data));
        Deliver();
    }

    /// Sends a small file as part of an upload of credentials; tells whether it was taken.
    bool Upload(const QString &Name, UWORD ConnectionId = LOCAL_CONNECTION)
    {
        QFile File(mFolder.filePath(Name));
        File.open(QIODevice::WriteOnly);
        File.write("secret");
        File.close();
        cZuNetMessage Message;
        cOutgoingFile::Open(File.fileName())->PackMessage(Message);
        // The message goes straight to the identity below, so a test can choose the connection
        // that it seems to come from.
        Message.mConnectionId = ConnectionId;
        Message.mSource = mClient.GetHandle();
        Message.mMethod = 0x1006;
        mClient.mMessages.clear();
        mIdentity->EntrypointMessage(Message);
        Deliver();
        return mClient.Received(M_REPLY_OK).size() == 1;
    }

    sUnitHardware mHardware;
    cRecordingObject mClient{"Client"};
    std::unique_ptr<cVelIdentification> mIdentity;
};

// Fills the text up or cuts it, since texts in the replies have a fixed size.
std::string Padded(std::string Text, std::size_t Size, char With = '\0')
{
    Text.resize(Size, With);
    return Text;
}

// One byte for DHCP and five addresses of 16 characters, 81 bytes in all: the unit's own, the
// mask, the gateway and two name servers.
std::string SettingsRecord(bool DHCP, std::array<std::string, 5> Addresses)
{
    std::string Record(1, char(DHCP));
    for (const std::string &Address : Addresses)
        Record += Padded(Address, 16, ' ');
    return Record;
}

TEST_F(cVelIdentificationTest, TellsClientsWhatTheUnitIs)
{
    Start();
    // Set after Start() and still told: the switches are read when somebody asks, and 7 becomes 1.
    mHardware.mLinuxGPIO.mDIPSwitches[4] = 7;
    EXPECT_EQ(Ask(M_GET_BOX_TYPE), Padded("Zem-32-Unit V1.30 - Rev. 75914", 31));
    EXPECT_EQ(Ask(M_GET_BOOT_STATUS), Padded("", 1));
    EXPECT_EQ(Ask(M_GET_VERSION_STRING), Padded("V1.30 - Rev. 75914", 19));
    EXPECT_EQ(Ask(M_GET_UNIT_NAME), Padded("Offline Zem-32", 17));
    EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS),
              SettingsRecord(false, {"192.168.1.90", "255.255.255.0", "192.168.1.254", "", ""}));
    EXPECT_EQ(Ask(M_GET_LPC_VERSION), Padded("Unknown", 13));
    EXPECT_EQ(Ask(M_GET_DIP_SWITCH_SETTINGS), std::string({0, 0, 0, 0, 1, 0}));
    EXPECT_EQ(Ask(M_GET_EXPANSION_MODULE_TYPE), "\x3F");
    EXPECT_EQ(Ask(M_GET_IP_AND_MAC_ADDRESSES).size(), 34u);
}

TEST_F(cVelIdentificationTest, KeepsItsName)
{
    Start("");
    EXPECT_EQ(Ask(M_GET_UNIT_NAME), Padded("Zem-32", 17));

    // 21 characters and a NUL. The first 16 are kept, up to the second space, and with a NUL they
    // make the reply of 17 bytes.
    Send(M_SET_UNIT_NAME, Padded("Ballroom, first floor", 22));
    EXPECT_EQ(Ask(M_GET_UNIT_NAME), Padded("Ballroom, first ", 17));
    Start("");
    EXPECT_EQ(Ask(M_GET_UNIT_NAME), Padded("Ballroom, first ", 17));

    ExpectErrorTrace("Unit name without an end");
    Send(M_SET_UNIT_NAME, "Cut");
    EXPECT_EQ(Ask(M_GET_UNIT_NAME), Padded("Ballroom, first ", 17));

    ExpectErrorTrace("The unit has lost its name");
    // An empty file and one of nothing but zeros both lead to the default name.
    for (const QByteArray &Damaged : {QByteArray(), QByteArray(6, 0)}) {
        QFile File(cFileLocations::UnitNameFilePath());
        File.open(QIODevice::WriteOnly);
        File.write(Damaged);
        File.close();
        Start("");
        EXPECT_EQ(Ask(M_GET_UNIT_NAME), Padded("Zem-32", 17));
    }

    // With the first switch on, the unit starts with the default name and has it in the file, too.
    mHardware.mLinuxGPIO.mDIPSwitches[0] = 1;
    Start("");
    EXPECT_EQ(Ask(M_GET_UNIT_NAME), Padded("Zem-32", 17));
    EXPECT_EQ(ContentOf(cFileLocations::UnitNameFilePath()), "Zem-32");
}

TEST_F(cVelIdentificationTest, TakesNetworkSettings)
{
    Start();
    const std::string Static = SettingsRecord(false, {"10.0.0.5", "255.0.0.0", "10.0.0.1", "8.8.8.8", ""});
    Send(M_SET_NETWORK_SETTINGS, Static);
    EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS), Static);
    EXPECT_EQ(ContentOf(cFileLocations::DNSSettingsFilePath()), "nameserver 8.8.8.8\n");

    // With DHCP the addresses wait for its end.
    Send(M_SET_NETWORK_SETTINGS, SettingsRecord(true, {"1.2.3.4", "1.2.3.4", "1.2.3.4", "", ""}));
    // Only the flag changes: the addresses that were sent with it are not taken.
    std::string Dynamic = Static;
    Dynamic[0] = 1;
    EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS), Dynamic);

    ExpectErrorTrace("Network settings with an invalid address");
    // Refused are text after the address, three parts, letters, a hexadecimal part and a second
    // number. The bad address is the second of its record, so the good one before it must not be
    // taken alone.
    for (const char *Address : {"1.2.3.4;reboot", "1.2.3", "a.b.c.d", "0x7f.0.0.1", "1.2.3.4 5"}) {
        Send(M_SET_NETWORK_SETTINGS, SettingsRecord(false, {"10.0.0.5", Address, "", "", ""}));
        EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS), Dynamic) << Address;
    }
}

TEST_F(cVelIdentificationTest, OnlyInARackItGoesOnWithTheNetworkAndTheSecurityThatItWasGiven)
{
    const std::string Default = SettingsRecord(false, {"192.168.1.90", "255.255.255.0", "192.168.1.254", "", ""});
    const std::string Given = SettingsRecord(false, {"10.0.0.5", "255.0.0.0", "10.0.0.1", "8.8.8.8", "9.9.9.9"});
    // In a rack the stored settings come back after Start(). Before anything is stored the
    // defaults apply.
    mHardware.mIsInRack = true;
    Start();
    EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS), Default);
    EXPECT_EQ(mIdentity->GetTCPMIDISecurity(), cVelIdentification::TCP_MIDI_PLAIN);
    Send(M_SET_NETWORK_SETTINGS, Given);
    Send(0x1002, "\x02");
    Start();
    EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS), Given);
    EXPECT_EQ(mIdentity->GetTCPMIDISecurity(), cVelIdentification::NO_TCP_MIDI);

    // Outside a rack the defaults apply and the stored settings stay untouched: the 1 sent here
    // does not replace the stored 2, as the next start in the rack shows.
    mHardware.mIsInRack = false;
    Start();
    EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS), Default);
    EXPECT_EQ(mIdentity->GetTCPMIDISecurity(), cVelIdentification::TCP_MIDI_PLAIN);
    Send(0x1002, std::string(1, 1));

    mHardware.mIsInRack = true;
    Start();
    EXPECT_EQ(mIdentity->GetTCPMIDISecurity(), cVelIdentification::NO_TCP_MIDI);
    // An emptied security file is not treated like a new unit: it leads to NO_TCP_MIDI instead of
    // the plain default.
    ASSERT_TRUE(QFile::resize(cFileLocations::NetworkSecuritySettingsFilePath(), 0));
    ExpectErrorTrace("No MIDI is taken");
    Start();
    EXPECT_EQ(mIdentity->GetTCPMIDISecurity(), cVelIdentification::NO_TCP_MIDI);
}

TEST_F(cVelIdentificationTest, PromisesNothingThatItCannotKeep)
{
    mHardware.mIsInRack = true;
    Start();
    const std::string Kept = SettingsRecord(false, {"10.0.0.5", "255.0.0.0", "10.0.0.1", "8.8.8.8", ""});
    Send(M_SET_NETWORK_SETTINGS, Kept);
    Link({.mSourceParam = 0x1002,
          .mDestParam = 0x1002,
          .mSourcePath = "Box Identification",
          .mDestinationPath = "Client"});
    ExpectErrorTrace("Could not open file, ");
    ExpectErrorTrace("Could not write files ");
    {
        // Writing fails only inside this block. Afterwards the settings from before must hold,
        // with no address of the refused record among them.
        const cFailingDisk Disk(cFailingDisk::eWrite);
        Send(M_SET_NETWORK_SETTINGS, SettingsRecord(false, {"10.0.0.6", "255.0.0.0", "10.0.0.1", "9.9.9.9", ""}));
        Send(0x1002, "\x02");
    }
    EXPECT_THAT(mClient.Received(0x1002), ElementsAre(ElementsAre(0))) << "whoever has sent it hears that, too";
    EXPECT_EQ(mIdentity->GetTCPMIDISecurity(), cVelIdentification::TCP_MIDI_PLAIN);
    EXPECT_EQ(Ask(M_GET_NETWORK_SETTINGS), Kept);
}

TEST_F(cVelIdentificationTest, TellsTheSecurityOfMIDIOverTCP)
{
    Start();
    Send(0x1002, "\x02");
    EXPECT_EQ(mIdentity->GetTCPMIDISecurity(), cVelIdentification::NO_TCP_MIDI);
    for (const UWORD Parameter : {UWORD(0x1002), UWORD(0x1003)})
        Link({.mSourceParam = Parameter,
              .mDestParam = Parameter,
              .mSourcePath = "Box Identification",
              .mDestinationPath = "Client",
              .mSync = true});
    EXPECT_THAT(mClient.Received(0x1002), ElementsAre(ElementsAre(2)));
    // The first byte of 0x1003 is the security in use. It follows the wanted one in 0x1002 only
    // after SetActiveTCPMIDISecurity() and InformSSLStatus().
    EXPECT_THAT(mClient.Received(0x1003), ElementsAre(ElementsAre(0, 0, 0)));

    mIdentity->SetActiveTCPMIDISecurity(cVelIdentification::NO_TCP_MIDI);
    mIdentity->InformSSLStatus();
    Deliver();
    EXPECT_THAT(mClient.Received(0x1003), testing::Contains(ElementsAre(2, 0, 0)));
}

TEST_F(cVelIdentificationTest, KeepsNoUploadedCredentials)
{
    Start();
    Link({.mSourceParam = 0x1005,
          .mDestParam = 0x1005,
          .mSourcePath = "Box Identification",
          .mDestinationPath = "Client"});
    // Gives what has come since the last Upload(), which clears the messages. The closing NUL is
    // dropped.
    const auto Results = [this] {
        std::vector<std::string> Texts;
        for (const auto &Data : mClient.Received(0x1005))
            Texts.emplace_back(Data.begin(), Data.end() - 1);
        return Texts;
    };

    // The pair is complete with key.key and is then checked. "secret" is no valid credential, so
    // an error is told and the directory goes, too.
    EXPECT_TRUE(Upload("key.pem"));
    EXPECT_TRUE(QFile::exists(Home("key.pem")));
    // Others may neither read nor enter the directory, and the group may not read it.
    EXPECT_EQ(QFile::permissions(Home()) & (QFile::ReadGroup | QFile::ReadOther | QFile::ExeOther), 0);
    EXPECT_FALSE(Upload("other.pem", 3)) << "another client's file";
    EXPECT_FALSE(QFile::exists(Home("other.pem")));
    EXPECT_TRUE(Upload("key.key"));
    EXPECT_THAT(Results(), ElementsAre("Credentials invalid"));
    EXPECT_FALSE(QFile::exists(Home()));

    EXPECT_TRUE(Upload("key.key"));
    Send(0x1007, "");
    EXPECT_THAT(Results(), ElementsAre("Upload Cancelled"));
    EXPECT_FALSE(QFile::exists(Home()));

    // After the cancelling a pair starts anew: the earlier files no longer count, so one file
    // gives no result yet.
    EXPECT_TRUE(Upload("key.key"));
    EXPECT_THAT(Results(), IsEmpty()) << "the first file of a new pair";
    // The end of the connection ends the upload like a cancel and removes the directory.
    mIdentity->ConnectionTerminated(LOCAL_CONNECTION, true);
    EXPECT_FALSE(QFile::exists(Home()));
}

} // namespace
