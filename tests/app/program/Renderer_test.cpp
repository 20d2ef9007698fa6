/*
 * Checks with a temporary folder in place of the device folder when the software renderer is
 * needed.
 */
#include "app/program/Renderer.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>

TEST(RendererTest, IsSoftwareWithoutGraphicsHardwareUnlessTheUserSaysHowToDraw)
{
    // A choice from the surroundings would decide the first two checks.
    qunsetenv("QT_QUICK_BACKEND");
    const QTemporaryDir Devices;
    EXPECT_TRUE(NeedsSoftwareRenderer(Devices.path())) << "A computer without a device";
    ASSERT_TRUE(QDir(Devices.path()).mkpath("dri/by-path"));
    EXPECT_TRUE(NeedsSoftwareRenderer(Devices.path())) << "A server whose device only shows pictures";

    for (const char *Choice : {"QT_QUICK_BACKEND", "QSG_RHI", "LIBGL_ALWAYS_SOFTWARE", "QT_OPENGL"}) {
        qputenv(Choice, "1");
        EXPECT_FALSE(NeedsSoftwareRenderer(Devices.path())) << Choice;
        // Taken back so that the next variable is tested alone.
        qunsetenv(Choice);
    }
}
