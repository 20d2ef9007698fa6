/*
 * Checks the paths that cFileLocations builds from a root folder and the type of unit. Both are
 * static state, so the fixture sets the root before each test and puts back a root and a type
 * behind it. The tests then choose a type and compare paths: most kinds depend on that type, while
 * some are shared or stand outside the folder with the version.
 */
#include "base/FileLocations.h"

#include <gmock/gmock.h>
#include <QDir>

using namespace nZemUnitType;
using testing::EndsWith;

namespace {

class FileLocations : public testing::Test {
protected:
    FileLocations() { cFileLocations::SetRoot("/root"); }
    // Root and type outlive the test, so whatever runs next in this process would otherwise get
    // paths below /root or those of the last type.
    ~FileLocations() override
    {
        cFileLocations::SetRoot(QDir::homePath());
        cFileLocations::ConfigureForUnitType(ZEM_64_VARROW);
    }
};

} // namespace

TEST_F(FileLocations, EachTypeOfUnitHasFoldersOfItsOwn)
{
    const std::pair<eZemUnitType, std::string> Folders[] = {
        {ZEM_REAL_HW, "Unit/"}, {ZEM_64_VARROW, "Unit/"}, {ZEM_32_TINDLE, "Unit32/"}, {ZEM_16_MOBBET, "Unit16/"}};
    const std::string Root = "/root/Corvane/Corvane/Zem V1.30/";
    for (const auto &[UnitType, Folder] : Folders) {
        cFileLocations::ConfigureForUnitType(UnitType);
        // Built anew in each round, because the functions use the type that is configured when
        // they are called. DNSSettings stays in Data/Unit for all four types.
        const std::pair<QString, std::string> Paths[] = {
            {cFileLocations::ScenesDirectory(), "Data/" + Folder + "Scenes/"},
            {cFileLocations::NonVolatileFilePath(), "Data/" + Folder + "NonVolatile/NonVolatileRamFile"},
            {cFileLocations::CustomControllerConfigPath(), "Data/" + Folder + "CustomControllerConfig.xml"},
            {cFileLocations::UnitNameFilePath(), "PersistentData/" + Folder + "UnitName.dat"},
            {cFileLocations::FirmwareHistoryFilePath(), "PersistentData/" + Folder + "UnitFirmwareHistory.dat"},
            {cFileLocations::UserProfilesDirectory(), "PersistentData/" + Folder + "UserProfiles/"},
            {cFileLocations::EventLogDirectory(), "PersistentData/" + Folder + "EventLogs/"},
            {cFileLocations::AudioFileDirectory(), "PersistentData/" + Folder + "AudioFiles"},
            {cFileLocations::RecentUnitsFilePath(), "PersistentData/" + Folder + "RecentUnits.txt"},
            {cFileLocations::DNSSettingsFilePath(), "Data/Unit/DNSSettings"},
        };
        for (const auto &[Path, Expected] : Paths)
            EXPECT_EQ(Path.toStdString(), Root + Expected);
    }
}

TEST_F(FileLocations, WhatTheUserKeepsHasNoVersion)
{
    EXPECT_EQ(cFileLocations::UserLibraryPath(), "/root/Corvane/Corvane/Zem/Libraries/");
    EXPECT_EQ(cFileLocations::EventExportDirectory(), "/root/ExportedEventLogs/");
    EXPECT_EQ(cFileLocations::EventLogsTarTempFilePath(), "/root/ExportedEventLogs.tar.gz");
}

TEST_F(FileLocations, TemplatesFollowTheTypeThatIsAskedFor)
{
    // The configured type differs from both types asked for below, so a function that used it
    // instead of its argument would fail here.
    cFileLocations::ConfigureForUnitType(ZEM_16_MOBBET);
    EXPECT_THAT(cFileLocations::TemplateShowPath(ZEM_REAL_HW).toStdString(),
                EndsWith("/Contents/Resources/FactoryConfigs/"));
    EXPECT_THAT(cFileLocations::TemplateShowPath(ZEM_32_TINDLE).toStdString(),
                EndsWith("/Contents/Resources/FactoryConfigs32/"));
}
