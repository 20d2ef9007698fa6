#pragma once

#include "ZemUnitType.h"

#include <QString>

#include <atomic>

/// Names every data file and folder of the system. Nothing here creates a folder or looks whether a file exists.
///
/// An offline unit of each type has folders of its own: the data and persistent folders are those of the type that was
/// configured last. Folders end with a separator, except for those that say otherwise.
class cFileLocations {
public:
    /// Replaces the folder for data and the user's home folder, before first use.
    static void SetRoot(const QString &Folder);
    static void ConfigureForUnitType(nZemUnitType::eZemUnitType UnitType) { mUnitType = UnitType; }

    /// Whether the path is below the folders for data.
    static bool IsOwnFile(const QString &Path);
    /// Keeps other users of the computer out of these folders, also from what older versions have left there.
    static void ProtectOwnFiles();

    static QString DataDirectory();
    static QString ScenesDirectory() { return DataDirectory() + "Scenes/"; }
    static QString NonVolatileFilePath() { return DataDirectory() + "NonVolatile/NonVolatileRamFile"; }
    static QString CustomControllerConfigPath() { return DataDirectory() + CustomControllerConfigFilename(); }
    static QString CustomControllerConfigFilename() { return "CustomControllerConfig.xml"; }

    /// Whoever runs a unit with the files of this type holds it.
    static QString UnitLockPath(nZemUnitType::eZemUnitType UnitType);

    static QString PersistentDataDirectory();
    static QString UnitNameFilePath() { return PersistentDataDirectory() + "UnitName.dat"; }
    static QString FirmwareHistoryFilePath() { return PersistentDataDirectory() + "UnitFirmwareHistory.dat"; }
    static QString UserProfilesDirectory() { return PersistentDataDirectory() + "UserProfiles/"; }
    static QString RecentUnitsFilePath() { return PersistentDataDirectory() + "RecentUnits.txt"; }
    /// Without a separator at its end.
    static QString AudioFileDirectory() { return PersistentDataDirectory() + "AudioFiles"; }

    static QString EventLogDirectory() { return PersistentDataDirectory() + "EventLogs/"; }
    static QString UnitEventLogFileName() { return "UnitEventLog.log"; }
    static QString SystemManagerEventLogFileName() { return "SystemManagerEventLog.log"; }
    /// What the messages were that waited when somebody asked for them.
    static QString MessagePoolsFilePath() { return PersistentDataDirectory() + "Messpools.txt"; }
    static QString EventExportDirectory() { return HomeDirectory() + "ExportedEventLogs/"; }
    static QString EventLogsTarTempFilePath() { return HomeDirectory() + "ExportedEventLogs.tar.gz"; }

    /// Units of all types on a computer share the network's settings.
    static QString NetworkSettingsDirectory();
    static QString NetworkSettingsFilePath() { return NetworkSettingsDirectory() + "networking.sh"; }
    static QString TempNetworkSettingsFilePath() { return NetworkSettingsDirectory() + "tempnetworking.sh"; }
    static QString DNSSettingsFilePath() { return NetworkSettingsDirectory() + "DNSSettings"; }
    static QString NetworkSecuritySettingsFilePath() { return NetworkSettingsDirectory() + "Network Security.cfg"; }
    static QString TLSKeyFilePath() { return NetworkSettingsDirectory() + "key.key"; }
    static QString TLSCertificateFilePath() { return NetworkSettingsDirectory() + "key.pem"; }
    /// Where credentials lie while they are being received.
    static QString TLSUploadDirectory() { return HomeDirectory() + "tempSSL/"; }

    /// The user's own, for all versions of the program.
    static QString UserLibraryPath();

    // What comes with the program.
    static QString Remo6FirmwarePath() { return PackagedFirmwareDirectory() + "Remo6Firmware.bin"; }
    static QString Remo8FirmwarePath() { return PackagedFirmwareDirectory() + "Remo8Firmware.bin"; }
    static QString Remo1FirmwarePath() { return PackagedFirmwareDirectory() + "Remo1Firmware.bin"; }
    static QString RemoG8FirmwarePath() { return PackagedFirmwareDirectory() + "RemoG8Firmware.bin"; }
    static QString Remo6FirmwareVersionPath() { return PackagedFirmwareDirectory() + "Remo6FirmwareVersion.txt"; }
    static QString Remo8FirmwareVersionPath() { return PackagedFirmwareDirectory() + "Remo8FirmwareVersion.txt"; }
    static QString Remo1FirmwareVersionPath() { return PackagedFirmwareDirectory() + "Remo1FirmwareVersion.txt"; }
    static QString RemoG8FirmwareVersionPath() { return PackagedFirmwareDirectory() + "RemoG8FirmwareVersion.txt"; }
    static QString TemplateShowPath(nZemUnitType::eZemUnitType UnitType);
    static QString FactoryLibraryPath() { return ResourcesDirectory() + "FactoryLibraries/"; }
    /// Without a separator at their ends.
    static QString HelpFilePath() { return ResourcesDirectory() + "Help"; }
    static QString GIFsAndImagesPath() { return ResourcesDirectory() + "GIFsAndImages"; }
    static QString AssistantPath() { return ResourcesDirectory() + "Assistant.app/Contents/MacOS/Assistant"; }

    static QString PackagedFirmwareVersionPath() { return PackagedFirmwareDirectory() + "VarrowUnitVersion"; }
    static QString VarrowFirmwarePath() { return PackagedFirmwareDirectory() + "Firmware.tar.xz"; }
    /// For the Zem-32 and the Zem-16.
    static QString TindleFirmwarePath() { return ResourcesDirectory() + "PackagedFirmware32/Firmware.tar.xz"; }

    /// Where a unit keeps the package that it has been sent.
    static QString FirmwareUpdateBase() { return DataDirectory() + "FirmwareUpdate/"; }

private:
    static QString HomeDirectory();
    static QString ResourcesDirectory();
    static QString PackagedFirmwareDirectory() { return ResourcesDirectory() + "PackagedFirmware/"; }

    static std::atomic<nZemUnitType::eZemUnitType> mUnitType;
};
