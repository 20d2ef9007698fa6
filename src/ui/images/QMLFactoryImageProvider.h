#pragma once

#include <QQuickImageProvider>

/// Gives QML the images of the graphics factory by their names.
class cQMLFactoryImageProvider : public QQuickImageProvider {
public:
    cQMLFactoryImageProvider() : QQuickImageProvider(Image) { }

    QImage requestImage(const QString &Name, QSize *Size, const QSize &RequestedSize) override;
};
