/*
 * Passes names on to the graphics factory and fills in each missing dimension by itself: 100 by 0
 * becomes 100 by 32.
 */
#include "QMLFactoryImageProvider.h"

#include "GraphicsFactory.h"

QImage cQMLFactoryImageProvider::requestImage(const QString &Name, QSize *Size, const QSize &RequestedSize)
{
    const QImage Image =
        cGraphicsFactory::RenderImage(Name, {RequestedSize.width() > 0 ? RequestedSize.width() : 64,
                                             RequestedSize.height() > 0 ? RequestedSize.height() : 32});
    if (Size)
        *Size = Image.size();
    return Image;
}
