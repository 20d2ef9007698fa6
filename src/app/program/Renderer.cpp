#include "Renderer.h"

#include <QDir>
#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QOpenGLFunctions>

#include <algorithm>

namespace {

/// Whoever sets one of these has chosen.
constexpr const char *CHOICES_OF_THE_USER[] = {
    "QT_QUICK_BACKEND",      "QMLSCENE_DEVICE",       "QSG_RHI",        "QT_OPENGL",
    "QT_XCB_GL_INTEGRATION", "LIBGL_ALWAYS_SOFTWARE", "GALLIUM_DRIVER",
};

/// What OpenGL calls itself where the processor does its work.
constexpr const char *SOFTWARE_RENDERERS[] = {"llvmpipe", "softpipe", "software rasterizer"};

/// Many servers and virtual machines have a graphics device that shows pictures, but draws none.
bool HasDrawingDevice(const QString &DeviceFolder)
{
    return !QDir(DeviceFolder + "/dri").entryList({"renderD*"}, QDir::System).isEmpty() ||
           QFile::exists(DeviceFolder + "/nvidiactl");
}

/// Cheap where there is hardware: the window needs its driver anyway.
bool OpenGLUsesHardware()
{
    QOffscreenSurface Surface;
    Surface.create();
    QOpenGLContext Context;
    if (!Context.create() || !Context.makeCurrent(&Surface))
        return false;
    const QByteArray Name(reinterpret_cast<const char *>(Context.functions()->glGetString(GL_RENDERER)));
    return std::ranges::none_of(SOFTWARE_RENDERERS,
                                [&](const char *Software) { return Name.toLower().contains(Software); });
}

} // namespace

bool NeedsSoftwareRenderer(const QString &DeviceFolder)
{
    return std::ranges::none_of(CHOICES_OF_THE_USER, qEnvironmentVariableIsSet) &&
           (!HasDrawingDevice(DeviceFolder) || !OpenGLUsesHardware());
}
