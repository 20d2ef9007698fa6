/*
 * Checks that after RegisterMetaTypes() the QML types can be found under the module, major version
 * and name listed here.
 */
#include "app/program/RegisterMetaTypes.h"

#include <gtest/gtest.h>
#include <qqml.h>

#include <sanitizer/lsan_interface.h>

TEST(RegisterMetaTypesTest, PagesFindEveryTypeByItsName)
{
#if __has_feature(address_sanitizer)
    // QML keeps memory for good.
    const __lsan::ScopedDisabler NoLeaks;
#endif
    // The names in mTypes are split at each space, so exactly one belongs between two of them,
    // also where a literal goes on in the next line. A second space would make an empty name that
    // is looked up like the others.
    const struct {
        const char *mModule;
        int mVersion;
        QByteArray mTypes;
    } MODULES[] = {
        {"Varrow", 1,
         "DoubleClickThief EmbeddedRecallFormBackend SceneBackend EmbeddedRecall GEQGraphBackend GEQDriverInterface "
         "GEQDriver GEQFormBackend GEQBackend PathPainterPath FrontPanelScreen RTABand CompQmlBackEnd "
         "LimiterQmlBackEnd DirectOutFormBackend MonitorPointEnum LibraryEntryType ConfigOptions IPCPopoutManager "
         "SystemManagerControllers ZemUnitType"},
        {"VarrowEnums", 1, "UserPermissions Playback ChannelCopyResetMode PEQTypes"},
        {"ZuDrivers", 1,
         "QtSignalSlotSwitchDriver QtSignalSlotContinuousControllerDriver QtSignalSlotMeterDriver "
         "QtIntegerSwitchDriver QtBooleanSwitchDriver ZuCCFormat"},
        {"ZuQml", 2, "PEQScaleText PEQQmlBandBase PEQQmlBackEnd PEQQmlBand BandPassQmlBand"},
        {"ThemeColours", 1, "Theme"},
        {"UISettingsSingleton", 1, "UISettings"},
    };
    RegisterMetaTypes();
    for (const auto &[Module, Version, Types] : MODULES) {
        // The lookup gives -1 for a type that is not registered, and ids count from 0, so 0 is a
        // valid result.
        for (const QByteArray &Type : Types.split(' '))
            EXPECT_GE(qmlTypeId(Module, Version, 0, Type), 0) << Type.constData();
    }
}
