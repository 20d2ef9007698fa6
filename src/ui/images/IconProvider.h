#pragma once

#include <QQuickImageProvider>

/// Gives QML the pages' icons: "name/colour", the colour without its "#".
class cIconProvider : public QQuickImageProvider {
public:
    cIconProvider() : QQuickImageProvider(Image) { }

    QImage requestImage(const QString &NameAndColour, QSize *Size, const QSize &RequestedSize) override;
};
