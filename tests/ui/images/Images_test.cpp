#include "ErrorTraces.h"

#include "ui/images/DrawingUtility.h"
#include "ui/images/GraphicsFactory.h"
#include "ui/images/QMLFactoryImageProvider.h"
#include "ui/images/SwitchImageFactory.h"

#include <gtest/gtest.h>
#include <QPainterPath>

TEST(RoundedRectangle, RoundsEachCornerByItsOwnRadius)
{
    QPainterPath Path;
    cDrawingUtility::DrawMajorMinorRoundedRect(Path, QRectF(0, 0, 100, 50), 3, 10, false, true, false, true);
    EXPECT_EQ(Path.boundingRect(), QRectF(0, 0, 100, 50));
    // On the diagonal of a corner the outline lies 0.29 radii inside.
    for (const QPointF Corner : {QPointF(2, 2), QPointF(98, 48)}) {
        EXPECT_TRUE(Path.contains(Corner));
    }
    for (const QPointF Corner : {QPointF(98, 2), QPointF(2, 48)}) {
        EXPECT_FALSE(Path.contains(Corner));
    }
}

TEST(SwitchImages, ShowStateAndLook)
{
    cBasicSwitchImageFactory Factory;
    for (const QString Style : {"BASIC_GREEN_RECT_BUTTON", "BASIC_GREY_RECT_BUTTON", "BASIC_YELLOW_RECT_BUTTON",
                                "BASIC_RED_RECT_BUTTON", "BASIC_BLUE_RECT_BUTTON"}) {
        const std::unique_ptr<cSwitchImages> Images(Factory.GetSwitchImages({40, 20}, Style));
        QList<QImage> Different;
        for (const UBYTE State : {0, 1}) {
            for (const QImage &Image :
                 {Images->GetUpPixmap(State), Images->GetDownPixmap(State), Images->GetDisabledPixmap(State)}) {
                EXPECT_EQ(Image.size(), QSize(40, 20)) << qPrintable(Style);
                EXPECT_FALSE(Different.contains(Image)) << qPrintable(Style);
                Different.append(Image);
            }
        }
    }
    ExpectErrorTrace("Unhandled Style: BASIC_BUTTON");
    EXPECT_EQ(Factory.GetDefaultNumberOfSwitchStates("BASIC_BUTTON"), 2);
}

TEST(ImageProvider, GivesItsOwnSizeWhereNoneIsAsked)
{
    cQMLFactoryImageProvider Provider;
    QSize Size;
    EXPECT_EQ(Provider.requestImage("BASIC_RED_RECT_BUTTON *OFF*", &Size, {}).size(), QSize(64, 32));
    EXPECT_EQ(Size, QSize(64, 32));
    EXPECT_EQ(Provider.requestImage("BASIC_RED_RECT_BUTTON *State:1*DOWN*", &Size, {100, 0}).size(), QSize(100, 32));
    EXPECT_TRUE(Provider.requestImage("BASIC_RED_RECT_BUTTON", &Size, {}).isNull());
}
