/*
 * Checks the helpers that draw outlines and change colours and images, and the factories that make
 * and keep pictures of switches. Shapes are judged by points inside or outside the path, by its
 * bounds and by where it ends; pictures by size, single pixels and whether they differ. The shared
 * switch factory is a single instance that outlives a test, so its test deletes it before the end.
 */
#include "ErrorTraces.h"

#include "ui/images/DrawingUtility.h"
#include "ui/images/GraphicsFactory.h"
#include "ui/images/QMLFactoryImageProvider.h"
#include "ui/images/SwitchImageFactory.h"

#include <gtest/gtest.h>
#include <QPainterPath>
#include <QTemporaryFile>

#include <numbers>

TEST(RoundedRectangle, RoundsEachCornerByItsOwnRadius)
{
    QPainterPath Path;
    cDrawingUtility::DrawMajorMinorRoundedRect(Path, QRectF(0, 0, 100, 50), 3, 10, false, true, false, true);
    EXPECT_EQ(Path.boundingRect(), QRectF(0, 0, 100, 50));
    // On the diagonal of a corner the outline lies 0.29 radii inside.
    for (const QPointF Corner : {QPointF(2, 2), QPointF(98, 48)}) {
        // A flag of false selects the first radius, 3, whose curve cuts off about 0.9 at the
        // corner, so a point 2 inside is covered. With radius 10 it cuts off 2.9, and the same
        // point falls outside.
        EXPECT_TRUE(Path.contains(Corner));
    }
    for (const QPointF Corner : {QPointF(98, 2), QPointF(2, 48)}) {
        EXPECT_FALSE(Path.contains(Corner));
    }
}

TEST(RoundedRectangle, HasSharpCornersWhereItIsNotRounded)
{
    QPainterPath Path;
    cDrawingUtility::DrawMajorMinorRoundedRect(Path, QRectF(0, 0, 100, 50), 10, 3, {false, true, true, true}, {});
    // Even the smaller radius of 3 would leave out a point 0.5 from the corner, so this one is
    // really sharp. The other point is outside because its corner has the radius 10.
    EXPECT_TRUE(Path.contains(QPointF(0.5, 0.5)));
    EXPECT_FALSE(Path.contains(QPointF(98, 2)));
}

TEST(DrawingUtility, JoinsQuartersToThePath)
{
    // Where the quarter of each sector ends when it starts from the origin. The anticlockwise one
    // then has to lead back to the origin.
    constexpr QPoint CLOCKWISE_ENDS[] = {{10, -10}, {10, 10}, {-10, 10}, {-10, -10}};
    for (int Sector = 0; Sector < 4; ++Sector) {
        QPainterPath Path;
        cDrawingUtility::DrawClockwiseQuarterEllipse(Path, eEllipseSector(Sector), 10);
        EXPECT_EQ(Path.currentPosition().toPoint(), CLOCKWISE_ENDS[Sector]) << Sector;
        cDrawingUtility::DrawAntiClockwiseQuarterEllipse(Path, eEllipseSector(Sector), 10);
        EXPECT_EQ(Path.currentPosition().toPoint(), QPoint()) << Sector;
        // Two quarters with radius 10 are half a circle, 10 pi long. The tolerance is for curves
        // that only approximate the arc.
        EXPECT_NEAR(Path.length(), 10 * std::numbers::pi, 0.1) << Sector;
    }
    QPainterPath Path;
    ExpectErrorTrace("Unhandled enum value");
    // 4 matches no sector: the error is traced and the path is left without any element.
    cDrawingUtility::DrawClockwiseQuarterEllipse(Path, eEllipseSector(4), 10);
    EXPECT_TRUE(Path.isEmpty());
}

TEST(DrawingUtility, CentresRectanglesAndEyeBrows)
{
    QRect Wide(0, 0, 10, 3);
    // Moves the first rectangle and keeps its size, even where it is larger than the other: (3 -
    // 10) / 2 gives -3, and (10 - 3) / 2 gives 3.
    cDrawingUtility::CentreRectInRect(Wide, QRect(0, 0, 3, 10));
    EXPECT_EQ(Wide, QRect(-3, 3, 10, 3));

    QPainterPath Path;
    cDrawingUtility::DrawEyeBrowOutline(Path, {100, 30}, std::numbers::pi / 3, 0);
    EXPECT_EQ(Path.boundingRect().topLeft().toPoint(), QPoint(8, 4));
    // The outline ends at half the height of 30, as far from the right edge as its leftmost point
    // is from the left one, 8.
    EXPECT_EQ(Path.currentPosition().toPoint(), QPoint(92, 15));
}

TEST(DrawingUtility, ChangesColoursAndImages)
{
    // The hue wraps, 350 + 20 to 10, whereas the saturation stops at 255 instead of reaching 260.
    // Alpha goes from 255 to 200.
    EXPECT_EQ(cDrawingUtility::TransformColour(QColor::fromHsv(350, 250, 100), 20, 10, -10, -55),
              QColor::fromHsv(10, 255, 90, 200));
    // Grey has the hue -1 in Qt, which wraps to 359.
    EXPECT_EQ(cDrawingUtility::TransformColour(QColor(9, 9, 9), 0, 0, 0, 0).hue(), 359);

    QTemporaryFile File;
    ASSERT_TRUE(File.open());
    File.write(R"(<svg viewBox="0 0 2 1"><rect width="1" height="1" fill="red"/></svg>)");
    // Closing writes out the text before it is loaded by name; the file itself stays until File is
    // destroyed.
    File.close();
    QImage Image = cDrawingUtility::LoadSvgAtSize(File.fileName(), {20, 10});
    cDrawingUtility::ApplyAlpha(Image, 128);
    EXPECT_EQ(Image.pixel(5, 5), qRgba(255, 0, 0, 128));
    // The right half of the drawing is empty and stays fully transparent, so the alpha is not
    // simply written over every pixel.
    EXPECT_EQ(qAlpha(Image.pixel(15, 5)), 0);

    // Rows of 3 bytes are padded to 4 in a QImage, and this format has no alpha, so the image must
    // be converted before it can hold one.
    QImage Narrow(3, 3, QImage::Format_Grayscale8);
    Narrow.fill(7);
    cDrawingUtility::ApplyAlpha(Narrow, 9);
    EXPECT_EQ(Narrow.pixel(2, 2), qRgba(7, 7, 7, 9));
}

TEST(SwitchImages, OutliveTheCacheButNotTheFactory)
{
    constexpr QSize SIZE(4, 2);
    cSwitchImageFactory *Factory = cSwitchImageFactory::Instance();
    Factory->SetSwitchImagesByKey(SIZE, "Own", std::make_unique<cSwitchImages>(5));
    const cSwitchImages *Images = Factory->GetSwitchImages(SIZE, "Own");
    Factory->ClearCache();
    EXPECT_EQ(Factory->GetSwitchImagesByKey(SIZE, "Own"), nullptr);
    // Clearing the cache forgets the key but leaves the images alive for those who still hold the
    // pointer.
    EXPECT_EQ(Images->GetNumberOfStates(), 5);

    // Stored again, so that the null below is due to the new instance and not to the earlier
    // clearing. Factory and Images must not be used after the deletion.
    Factory->SetSwitchImagesByKey(SIZE, "Own", std::make_unique<cSwitchImages>(5));
    cSwitchImageFactory::DeleteInstance();
    EXPECT_EQ(cSwitchImageFactory::Instance()->GetSwitchImagesByKey(SIZE, "Own"), nullptr);
}

TEST(SwitchImages, ShowStateAndLook)
{
    cBasicSwitchImageFactory Factory;
    for (const QString Style : {"BASIC_GREEN_RECT_BUTTON", "BASIC_GREY_RECT_BUTTON", "BASIC_YELLOW_RECT_BUTTON",
                                "BASIC_RED_RECT_BUTTON", "BASIC_BLUE_RECT_BUTTON"}) {
        // Here the caller owns the images, unlike those from cSwitchImageFactory, which keeps
        // them.
        const std::unique_ptr<cSwitchImages> Images(Factory.GetSwitchImages({40, 20}, Style));
        // Starts anew for each style: its six pictures, three looks in two states, must differ
        // from each other.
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
    // An unknown style is traced as an error and still counts as having two states.
    EXPECT_EQ(Factory.GetDefaultNumberOfSwitchStates("BASIC_BUTTON"), 2);
}

TEST(ImageProvider, GivesItsOwnSizeWhereNoneIsAsked)
{
    cQMLFactoryImageProvider Provider;
    QSize Size;
    EXPECT_EQ(Provider.requestImage("BASIC_RED_RECT_BUTTON *OFF*", &Size, {}).size(), QSize(64, 32));
    EXPECT_EQ(Size, QSize(64, 32));
    // Only the width is asked for; the height of 0 is replaced by the provider's own 32.
    EXPECT_EQ(Provider.requestImage("BASIC_RED_RECT_BUTTON *State:1*DOWN*", &Size, {100, 0}).size(), QSize(100, 32));
    // Without a state between asterisks the name yields no image.
    EXPECT_TRUE(Provider.requestImage("BASIC_RED_RECT_BUTTON", &Size, {}).isNull());
}
