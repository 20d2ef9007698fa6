#include "Renderer.h"

#include <private/qquickwindow_p.h>
#include <private/qsgsoftwarerenderer_p.h>
#include <QDir>
#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QOpenGLFunctions>
#include <QPainter>
#include <QTimer>

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

/// Variables by which the user's environment says how to draw.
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

/// Sweeps one window.
class cSweep : public QTimer {
public:
    static constexpr const char *NAME = "sweep";

    explicit cSweep(QQuickWindow &Window) : QTimer(&Window), mWindow(Window)
    {
        using namespace std::chrono_literals;
        setObjectName(NAME);
        setSingleShot(true);
        setInterval(200ms);
        connect(&Window, &QQuickWindow::beforeRendering, this, &cSweep::Render, Qt::DirectConnection);
        connect(&Window, &QQuickWindow::afterRendering, this, &cSweep::FillRest, Qt::DirectConnection);
        callOnTimeout(this, [this] {
            mIsDue = true;
            mWindow.update();
        });
    }

private:
    QSGSoftwareRenderer *Renderer() const
    {
        return dynamic_cast<QSGSoftwareRenderer *>(QQuickWindowPrivate::get(&mWindow)->renderer);
    }

    void Render()
    {
        QSGSoftwareRenderer *const Renderer = this->Renderer();
        const double Scale = mWindow.effectiveDevicePixelRatio();
        if (!Renderer || Scale == std::floor(Scale))
            return;
        if (std::exchange(mIsDue, false))
            Renderer->markDirty();
        else if (!isActive())
            start();
    }

    /// The renderer draws as many whole pixels of the pages as there is room for. What is left at the right and below
    /// would show rubbish once the window has changed its size.
    void FillRest() const
    {
        const QSGSoftwareRenderer *const Renderer = this->Renderer();
        QPaintDevice *const Device = Renderer ? Renderer->currentPaintDevice() : nullptr;
        if (!Device)
            return;
        const double Scale = Device->devicePixelRatioF();
        const int Width = Device->width(), Height = Device->height();
        const int DrawnWidth = int(int(Width / Scale) * Scale), DrawnHeight = int(int(Height / Scale) * Scale);
        if (DrawnWidth == Width && DrawnHeight == Height)
            return;
        QPainter Painter(Device);
        Painter.scale(1 / Scale, 1 / Scale);
        Painter.fillRect(DrawnWidth, 0, Width - DrawnWidth, Height, mWindow.color());
        Painter.fillRect(0, DrawnHeight, Width, Height - DrawnHeight, mWindow.color());
    }

    QQuickWindow &mWindow;
    bool mIsDue = false;
};

} // namespace

bool NeedsSoftwareRenderer(const QString &DeviceFolder)
{
    return std::ranges::none_of(CHOICES_OF_THE_USER, qEnvironmentVariableIsSet) &&
           (!HasDrawingDevice(DeviceFolder) || !OpenGLUsesHardware());
}

bool cEdgeSweeper::eventFilter(QObject *Object, QEvent *Event)
{
    // A window whose surface goes may be half gone itself.
    const bool IsShown =
        Event->type() == QEvent::PlatformSurface &&
        static_cast<QPlatformSurfaceEvent *>(Event)->surfaceEventType() == QPlatformSurfaceEvent::SurfaceCreated;
    auto *Window = IsShown ? qobject_cast<QQuickWindow *>(Object) : nullptr;
    if (Window && !Window->findChild<QTimer *>(cSweep::NAME, Qt::FindDirectChildrenOnly))
        new cSweep(*Window);
    return false;
}
