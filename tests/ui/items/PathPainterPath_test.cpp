/*
 * Checks that a path element announces a redraw only when the painter path in its wrapper differs
 * from the last one, and that it still draws after the wrapper has gone. LineTo makes equal paths
 * from equal numbers, so equality and not identity is tested.
 */
#include "ui/items/PathPainterPath.h"

#include <gtest/gtest.h>

static QPainterPath LineTo(double X)
{
    QPainterPath Path(QPointF(10, 10));
    Path.lineTo(X, 10);
    return Path;
}

TEST(PathPainterPath, RedrawsOnlyForANewPath)
{
    QQuickPathPainterPath Element;
    int Redrawn = 0;
    QObject::connect(&Element, &QQuickPathElement::changed, [&Redrawn] { ++Redrawn; });
    int Changed = 0;
    QObject::connect(&Element, &QQuickPathPainterPath::pathChanged, [&Changed] { ++Changed; });
    auto Wrapper = std::make_unique<QPainterPathWrapper>();
    Wrapper->setPainterPath(LineTo(20));

    Element.setPath(Wrapper.get());
    Element.setPath(Wrapper.get());
    EXPECT_EQ(Changed, 1);
    Wrapper->setPainterPath(LineTo(20));
    EXPECT_EQ(Redrawn, 1);
    Wrapper->setPainterPath(LineTo(30));
    EXPECT_EQ(Redrawn, 2);

    // Without its backend the element keeps what it drew last.
    Wrapper.reset();
    Element.updatePathFromWrapper();
    QPainterPath Shape;
    Shape.moveTo(0, 0);
    Element.addToPath(Shape, {});
    EXPECT_EQ(Shape, LineTo(30));

    // Added to a shape that already ends at (30, 10), the path is joined on: its start at (10, 10)
    // becomes a line, not a new subpath.
    Element.addToPath(Shape, {});
    EXPECT_EQ(Shape.elementAt(2).type, QPainterPath::LineToElement);
}
