#pragma once

#include <QImage>

/// Draws the images that have a name: buttons of five colours, off and on, up, pressed and disabled. It keeps no state,
/// since QML asks from a thread of its own, also while the program ends.
class cGraphicsFactory {
public:
    /// Null for an unknown name or an empty size.
    static QImage RenderImage(const QString &Name, QSize Size);
};
