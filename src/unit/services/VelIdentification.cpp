#include "VelIdentification.h"

#include "NetworkSettingsFiles.h"

#include "base/FileLocations.h"
#include "base/Trace.h"
#include "base/Version.h"
#include "model/protocol/Texts.h"
#include "unit/board/DiskUtilities.h"

#include <QDir>
#include <QNetworkInterface>

using namespace nZemUnitType;

namespace {

/// No upload is accepted, so no other credentials wait.
constexpr bool CREDENTIALS_WAIT = false;

constexpr std::size_t MAX_NAME_LENGTH = cTexts::UNIT_NAME.mBytes;
constexpr std::size_t LPC_VERSION_FIELD_SIZE = 13;
constexpr std::size_t IP_ADDRESS_FIELD_SIZE = 16;
constexpr std::size_t MAC_ADDRESS_FIELD_SIZE = 18;

std::string DefaultUnitName(eZemUnitType UnitType)
{
    switch (UnitType) {
    case ZEM_32_TINDLE:
        return "Zem-32";
    case ZEM_16_MOBBET:
        return "Zem-16";
    default:
        return "Zem-64";
    }
}

/// Empty for an interface without one.
std::string IPAddressOf(const QNetworkInterface &Interface)
{
    for (const QNetworkAddressEntry &Entry : Interface.addressEntries()) {
        if (Entry.ip().protocol() == QAbstractSocket::IPv4Protocol)
            return Entry.ip().toString().toStdString();
    }
    return {};
}

/// The first that leads to other computers. The bridge of a virtual machine that is off has an address, too, and one
/// without an address counts only when none has one.
QNetworkInterface MainInterface()
{
    const auto Rank = [](const QNetworkInterface &Interface) {
        const auto Flags = Interface.flags();
        return Flags.testFlag(QNetworkInterface::IsLoopBack)   ? 0
               : IPAddressOf(Interface).empty()                ? 1
               : !Flags.testFlag(QNetworkInterface::IsRunning) ? 2
                                                               : 3;
    };
    const QList<QNetworkInterface> Interfaces = QNetworkInterface::allInterfaces();
    const auto Main = std::ranges::max_element(Interfaces, {}, Rank);
    return Main != Interfaces.end() && Rank(*Main) > 0 ? *Main : QNetworkInterface();
}

} // namespace

cVelIdentification::cVelIdentification(const sUnitHardware &Hardware, eHardwareFailure Failure, eZemUnitType UnitType,
                                       const std::string &BoxType, const std::string &UnitName)
    : cNetObject(nIdentity::OBJECT.mName, nIdentity::OBJECT.mParameters, true), mHardware(Hardware),
      mBootStatus(Failure), mBoxType(BoxType), mUnitName(CutText(UnitName, MAX_NAME_LENGTH)),
      mUpload(cFileLocations::TLSUploadDirectory(), RoomForUpload)
{
    if (UnitName.empty())
        LoadUnitName(UnitType);
    if (!mHardware.mIsInRack)
        return;
    ReadNetworkSettingsFromFile(mNetworkSettings);
    ReadDNSSettingsFromFile(mNetworkSettings);
    LoadSecuritySettings();
}

cVelIdentification::~cVelIdentification()
{
    Unregister();
    ForgetUploadedFiles();
}

void cVelIdentification::LoadUnitName(eZemUnitType UnitType)
{
    mUnitName = DefaultUnitName(UnitType);
    QFile File(cFileLocations::UnitNameFilePath());
    if (!File.exists() || mHardware.mLinuxGPIO.mDIPSwitches[0])
        SetUnitName(mUnitName);
    else if (!File.open(QIODevice::ReadOnly | QIODevice::Text))
        ERR_TRACE("Could not open file %s", qPrintable(File.fileName()));
    // A power cut may leave nothing in it, or zeros. Who has no name can't be chosen from a list.
    else if (const std::string Name = File.readLine().split('\n').first().constData(); !Name.empty())
        mUnitName = CutText(Name, MAX_NAME_LENGTH);
    else
        ERR_TRACE("The unit has lost its name: %s", qPrintable(File.fileName()));
    TRACE("Unit name- %s", mUnitName.c_str());
}

void cVelIdentification::SetUnitName(const std::string &Name)
{
    const std::string NewName = CutText(Name, MAX_NAME_LENGTH);
    const QString Path = cFileLocations::UnitNameFilePath();
    if (!ReplaceFile(Path, QByteArray::fromStdString(NewName))) {
        ERR_TRACE("Could not open file %s", qPrintable(Path));
        return;
    }
    mUnitName = NewName;
    for (const auto &Renamed : mRenamed)
        Renamed();
}

std::string cVelIdentification::GetMACAddress()
{
    return MainInterface().hardwareAddress().toStdString();
}

std::string cVelIdentification::GetDHCPIPAddress()
{
    return IPAddressOf(MainInterface());
}

void cVelIdentification::EntrypointMessage(cZuNetMessage &Message)
{
    const auto ReplyValue = [&](const auto &Value) {
        SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK, Value);
    };
    switch (Message.mMethod) {
    case M_GET_BOX_TYPE: {
        const std::string Text = mBoxType + " " + VERSION_TEXT;
        ReplyText(Message, Text, Text.size() + 1);
        break;
    }
    case M_GET_BOOT_STATUS:
        ReplyValue(UBYTE(mBootStatus));
        break;
    case M_GET_VERSION_STRING:
        ReplyText(Message, VERSION_TEXT, sizeof VERSION_TEXT);
        break;
    case M_GET_UNIT_NAME:
        ReplyText(Message, mUnitName, MAX_NAME_LENGTH + 1);
        break;
    case M_SET_UNIT_NAME:
        SetUnitName(Message);
        break;
    case M_GET_NETWORK_SETTINGS:
        ReplyValue(mNetworkSettings);
        break;
    case M_SET_NETWORK_SETTINGS:
        SetNetworkSettings(Message);
        break;
    case M_GET_LPC_VERSION:
        ReplyText(Message, mControllerVersion, LPC_VERSION_FIELD_SIZE);
        break;
    case M_GET_DIP_SWITCH_SETTINGS: {
        bool On[cLinuxGPIO::NUMBER_OF_DIP_SWITCHES];
        std::ranges::copy(mHardware.mLinuxGPIO.mDIPSwitches, On);
        ReplyValue(On);
        break;
    }
    case M_GET_EXPANSION_MODULE_TYPE:
        ReplyValue(UBYTE(mExpansionModuleType));
        break;
    case M_GET_IP_AND_MAC_ADDRESSES:
        ReplyAddresses(Message);
        break;
    case M_SYNC_FILE_SYSTEM:
        // There is nothing to do on a computer that is its user's.
        break;
    case M_REBOOT:
        if (mHardware.mCommandRunner->Run({"reboot"}).mExitCode != 0)
            ERR_TRACE("This unit cannot restart itself: end it and start it again");
        break;
    case nIdentity::TCP_MIDI_SECURITY.mId:
        SetTCPMIDISecurity(Message);
        break;
    case nIdentity::UPLOAD_TLS_CREDENTIALS.mId:
        UploadSSLCert(Message);
        break;
    case nIdentity::CANCEL_TLS_UPLOAD.mId:
        if (const UWORD Sender = mFirstFileFrom != INVALID_CONNECTION ? mFirstFileFrom : mUpload.GetConnection();
            Sender != INVALID_CONNECTION && Sender != Message.mConnectionId)
            break;
        ForgetUploadedFiles();
        InformUploadFailed("Upload Cancelled");
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cVelIdentification::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == nIdentity::TCP_MIDI_SECURITY.mId) {
        SendValues(ConnectionId, Handle, DestinationMethod, UBYTE(mTCPMIDISecurity));
    } else if (SourceMethod == nIdentity::TLS_STATUS.mId) {
        SendValues(ConnectionId, Handle, DestinationMethod, UBYTE(mActiveTCPMIDISecurity), HasCredentials(),
                   CREDENTIALS_WAIT);
    } else {
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}

void cVelIdentification::ReplyText(const cZuNetMessage &Request, const std::string &Text, std::size_t FieldSize)
{
    mSendMessage.SetLength(UWORD(FieldSize));
    cFieldWriter(mSendMessage.mData.get(), FieldSize).Text(Text, FieldSize);
    SendTo(Request.mConnectionId, Request.mSource, M_REPLY_OK);
}

void cVelIdentification::ReplyAddresses(const cZuNetMessage &Request)
{
    if (const QNetworkInterface Interface = MainInterface(); Interface.isValid()) {
        mMACAddress = Interface.hardwareAddress().toStdString();
        if (const std::string Address = IPAddressOf(Interface); !Address.empty())
            mIPAddress = Address;
    }
    mSendMessage.SetLength(IP_ADDRESS_FIELD_SIZE + MAC_ADDRESS_FIELD_SIZE);
    cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
    Writer.Text(mIPAddress, IP_ADDRESS_FIELD_SIZE);
    Writer.Text(mMACAddress, MAC_ADDRESS_FIELD_SIZE);
    SendTo(Request.mConnectionId, Request.mSource, M_REPLY_OK);
}

void cVelIdentification::SetUnitName(const cZuNetMessage &Message)
{
    std::string Name;
    cFieldReader Reader(Message.mData.get(), Message.mLength);
    Reader.TerminatedText(Name, MAX_NAME_LENGTH);
    if (Reader.Complete())
        SetUnitName(Name);
    else
        ERR_TRACE("Unit name without an end, Length: %d", Message.mLength);
}

void cVelIdentification::SetNetworkSettings(const cZuNetMessage &Message)
{
    sNetworkSettings Settings;
    if (!Message.GetValues(Settings))
        return;
    if (Settings.mDHCP) {
        Settings = mNetworkSettings;
        Settings.mDHCP = true;
    } else if (!Settings.AreAddressesValid()) {
        ERR_TRACE("Network settings with an invalid address, ConnectionId: %d", Message.mConnectionId);
        return;
    }
    if (WriteNetworkSettings(Settings))
        mNetworkSettings = Settings;
}

void cVelIdentification::LoadSecuritySettings()
{
    QFile File(cFileLocations::NetworkSecuritySettingsFilePath());
    if (!File.exists())
        return;
    File.open(QIODevice::ReadOnly);
    bool IsNumber = false;
    mTCPMIDISecurity = eTCPMIDISecurity(File.readAll().toUInt(&IsNumber));
    if (IsNumber)
        return;
    // A unit that was closed to MIDI must not open because its file is spoilt.
    mTCPMIDISecurity = NO_TCP_MIDI;
    ERR_TRACE("No MIDI is taken: could not read file %s", qPrintable(File.fileName()));
}

void cVelIdentification::SetTCPMIDISecurity(const cZuNetMessage &Message)
{
    UBYTE Security = 0;
    if (!Message.GetValues(Security))
        return;
    const QString Path = cFileLocations::NetworkSecuritySettingsFilePath();
    if (mHardware.mIsInRack && !ReplaceFile(Path, QByteArray::number(Security))) {
        ERR_TRACE("Could not open file, %s, for writing", qPrintable(Path));
        // The sender, too, sees which security holds.
        InformEverybody(Message.mMethod, UBYTE(mTCPMIDISecurity));
        return;
    }
    mTCPMIDISecurity = eTCPMIDISecurity(Security);
    InformOtherObjects(Message);
}

bool cVelIdentification::HasCredentials() const
{
    return mActiveTCPMIDISecurity == TCP_MIDI_TLS && QFile::exists(cFileLocations::TLSKeyFilePath()) &&
           QFile::exists(cFileLocations::TLSCertificateFilePath());
}

void cVelIdentification::InformSSLStatus()
{
    mSendMessage.SetValues(UBYTE(mActiveTCPMIDISecurity), HasCredentials(), CREDENTIALS_WAIT);
    InformEverybodyOf(nIdentity::TLS_STATUS.mId);
}

void cVelIdentification::UploadSSLCert(const cZuNetMessage &Message)
{
    const bool HasFirstFile = mFirstFileFrom != INVALID_CONNECTION;
    if (HasFirstFile && Message.mConnectionId != mFirstFileFrom) {
        Reply(Message, false);
        return;
    }
    if (!HasFirstFile && !mUpload.IsReceiving()) {
        ForgetUploadedFiles();
        const QString Folder = cFileLocations::TLSUploadDirectory();
        QDir().mkpath(Folder);
        QFile::setPermissions(Folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }

    const eFilePacket Packet = mUpload.TakePacket(Message);
    Reply(Message, cUploadReceiver::IsTaken(Packet));
    if (Packet == eFileReceived && !HasFirstFile) {
        mFirstFileFrom = Message.mConnectionId;
    } else if (Packet == eFileReceived) {
        // Only a unit of its own has a use for credentials.
        InformUploadFailed("Credentials invalid");
        ForgetUploadedFiles();
    } else if (Packet == eFileFailed) {
        ForgetUploadedFiles();
    }
}

void cVelIdentification::InformUploadFailed(const std::string &Reason)
{
    mSendMessage.SetLength(UWORD(Reason.size() + 1));
    mSendMessage.SetDataBufferString(Reason.c_str(), 0);
    InformEverybodyOf(nIdentity::TLS_UPLOAD_FAILED.mId);
}

void cVelIdentification::ForgetUploadedFiles()
{
    mUpload.Cancel();
    mFirstFileFrom = INVALID_CONNECTION;
    QDir(cFileLocations::TLSUploadDirectory()).removeRecursively();
}

void cVelIdentification::ActionTick()
{
    if (mUpload.ActionTick())
        ForgetUploadedFiles();
}

void cVelIdentification::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
    if (mUpload.ConnectionTerminated(ConnectionId) || ConnectionId == mFirstFileFrom)
        ForgetUploadedFiles();
}
