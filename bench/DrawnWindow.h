#pragma once

#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QOpenGLFramebufferObject>
#include <QOpenGLFunctions>
#include <QQuickItem>
#include <QQuickRenderControl>
#include <QQuickWindow>

#include <memory>

/// A window that is drawn on the graphics card when it is told to, and that nobody sees. What is in it goes before it.
class cDrawnWindow {
public:
    explicit cDrawnWindow(QSize Size)
    {
        QSurfaceFormat Format;
        Format.setDepthBufferSize(24);
        Format.setStencilBufferSize(8);
        mSurface.setFormat(Format);
        mSurface.create();
        mContext.setFormat(Format);
        if (!mContext.create() || !mContext.makeCurrent(&mSurface))
            qFatal("There is no OpenGL here.");
        mTarget = std::make_unique<QOpenGLFramebufferObject>(Size, QOpenGLFramebufferObject::CombinedDepthStencil);
        mWindow.setRenderTarget(mTarget.get());
        mWindow.setGeometry(QRect(QPoint(), Size));
        mControl.initialize(&mContext);
    }
    ~cDrawnWindow() { mControl.invalidate(); }

    QQuickItem *Content() const { return mWindow.contentItem(); }
    const QQuickRenderControl &Control() const { return mControl; }
    const char *Card() { return reinterpret_cast<const char *>(mContext.functions()->glGetString(GL_RENDERER)); }

    /// All that comes before drawing.
    void Prepare()
    {
        mControl.polishItems();
        mControl.sync();
    }
    /// Returns when the card is ready.
    void Draw()
    {
        mControl.render();
        mContext.functions()->glFinish();
    }

private:
    QOffscreenSurface mSurface;
    QOpenGLContext mContext;
    std::unique_ptr<QOpenGLFramebufferObject> mTarget;
    QQuickRenderControl mControl;
    QQuickWindow mWindow{&mControl};
};
