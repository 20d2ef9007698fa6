#include "PathPainterPath.h"

void QQuickPathPainterPath::addToPath(QPainterPath &Path, const QQuickPathData &)
{
    // A shape that has only begun takes the path's own start: a line from its origin would show.
    if (Path.isEmpty())
        Path = mPath;
    else
        Path.connectPath(mPath);
}

void QQuickPathPainterPath::setPath(QPainterPathWrapper *Wrapper)
{
    if (Wrapper == mWrapper)
        return;
    if (mWrapper)
        disconnect(mWrapper, nullptr, this, nullptr);
    mWrapper = Wrapper;
    if (Wrapper)
        connect(Wrapper, &QPainterPathWrapper::painterPathChanged, this, &QQuickPathPainterPath::updatePathFromWrapper);
    updatePathFromWrapper();
    emit pathChanged();
}

void QQuickPathPainterPath::setPathInternal(const QPainterPath &Path)
{
    if (Path == mPath)
        return;
    mPath = Path;
    emit changed();
}

void QQuickPathPainterPath::updatePathFromWrapper()
{
    if (mWrapper)
        setPathInternal(mWrapper->painterPath());
}
