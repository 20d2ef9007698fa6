#pragma once

#include "PainterPathWrapper.h"

#include <private/qquickpath_p.h>
#include <QPointer>

/// Adds a backend's whole path to the Path or ShapePath around it.
class QQuickPathPainterPath : public QQuickCurve {
    Q_OBJECT
    Q_PROPERTY(QPainterPathWrapper *path READ path WRITE setPath NOTIFY pathChanged)

public:
    explicit QQuickPathPainterPath(QObject *Parent = nullptr) : QQuickCurve(Parent) { }

    QPainterPathWrapper *path() const { return mWrapper; }
    void addToPath(QPainterPath &Path, const QQuickPathData &) override;

public slots:
    /// Without a wrapper the last path stays.
    void setPath(QPainterPathWrapper *Wrapper);
    /// An equal path costs no redraw.
    void setPathInternal(const QPainterPath &Path);
    void updatePathFromWrapper();

signals:
    void pathChanged();

private:
    QPainterPath mPath;
    QPointer<QPainterPathWrapper> mWrapper;
};
