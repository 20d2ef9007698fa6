/*
 * Checks the theme's shared objects: colours, settings, fonts and the scale of the screen. Several
 * of them are global to the process, so the tests that set them up or change them put them back at
 * the end. One test reads the QML pages in the resources instead and looks for text elements that
 * would read markup.
 */
#include "ErrorTraces.h"

#include "ui/theme/FontManager.h"
#include "ui/theme/ScreenScaling.h"
#include "ui/theme/ThemeColours.h"
#include "ui/theme/UISettings.h"

#include <gtest/gtest.h>
#include <QDirIterator>
#include <QRegularExpression>

TEST(Theme, TracesThatItIsMissing)
{
    // The trace has to be announced before the call that causes it.
    ExpectErrorTrace("gThemeColours is NULL");
    EXPECT_EQ(cThemeColours::Instance(), nullptr);
    ExpectErrorTrace("gUISettings is NULL");
    EXPECT_EQ(cUISettings::UISettingsSingletonProvider(nullptr, nullptr), nullptr);
}

/// Names come from the network: none may be read as markup. PlainText and Label see to that.
TEST(Theme, NoPageUsesATextThatReadsMarkup)
{
    // Needs a line start, a space or a colon before the word, so "PlainText {" does not match.
    const QRegularExpression BARE_TEXT(R"((^|[ :])(Text|T\.Label) \{)", QRegularExpression::MultilineOption);
    int Pages = 0;
    for (QDirIterator Next(":/", {"*.qml"}, QDir::Files, QDirIterator::Subdirectories); Next.hasNext();) {
        QFile File(Next.next());
        // Qt's own pages are in the resources too and don't follow this rule.
        if (File.fileName().startsWith(":/qt-project.org") || !File.open(QIODevice::ReadOnly))
            continue;
        const QString Text = File.readAll();
        EXPECT_TRUE(!Text.contains(BARE_TEXT) || Text.contains("textFormat: Text.PlainText"))
            << qPrintable(Next.filePath());
        ++Pages;
    }
    // Keeps the test from passing because the pages were not found in the resources.
    EXPECT_GT(Pages, 200);
}

TEST(Theme, OnlyItsScaleCanChange)
{
    cThemeColours Theme;
    int Changed = 0;
    QObject::connect(&Theme, &cThemeColours::scaleFactorChanged, [&Changed] { ++Changed; });
    // 1.0 is the scale it starts with, so setting it is no change.
    EXPECT_TRUE(Theme.setProperty("scaleFactor", 1.0));
    EXPECT_EQ(Changed, 0);
    EXPECT_TRUE(Theme.setProperty("scaleFactor", 1.5));
    EXPECT_TRUE(Theme.setProperty("scaleFactor", 1.5));
    EXPECT_EQ(Changed, 1);

    EXPECT_FALSE(Theme.setProperty("copyColour", QColor(Qt::red)));
    EXPECT_EQ(Theme.property("copyColour").value<QColor>(), QColor("#00FF00"));
    EXPECT_EQ(Theme.property("listItem").value<cListItemColours>().mOverwriteColour.name(), "#c40000");
}

TEST(Fonts, GrowByTwoPointsBesidesTheScale)
{
    struct sCase {
        int mPoints;
        float mScale;
        int mScaledPoints;
    };
    // Points times scale plus 2, cut to a whole number and at least 4: 7 at 0.5 gives 5.5 and so
    // 5, and 24 at 0 gives 2 and so 4.
    for (const auto &[Points, Scale, ScaledPoints] :
         {sCase{6, 1.0f, 8}, {24, 1.0f, 26}, {7, 0.5f, 5}, {6, 0.25f, 4}, {9, 0.25f, 4}, {24, 0.25f, 8}, {24, 0, 4}}) {
        const sScaledFont Font = cFontManager::CreateScaledFont(QFont("Arial", Points, QFont::Bold), Scale);
        EXPECT_EQ(Font.mFont.pointSize(), ScaledPoints) << Points << " points at scale " << Scale;
        EXPECT_EQ(Font.mFont.weight(), QFont::Bold);
    }
}

TEST(Fonts, AreMadeOnceAndSharedByTheStyles)
{
    // The death happens in a child process, so this one goes on. It has to come before Init, after
    // which Instance() is valid.
    EXPECT_DEATH(cFontManager::Instance(), "Cannot use fonts before Init in main e.g. globals");
    cFontManager::Init(1.0f);
    cFontManager::Init(2.0f);
    cFontManager &Fonts = *cFontManager::Instance();
    // The second Init changes nothing: 24 + 2 at scale 1 is 26, where scale 2 would give 50.
    EXPECT_EQ(Fonts.mScaledFont24Bold.mFont.pointSize(), 26);

    Fonts.mWhiteTextStyle.mFont->UpdateMetrics();
    // Both styles point to the same font, so metrics updated through one are valid for the other.
    EXPECT_TRUE(Fonts.mBlackTextStyle.mFont->mMetricsValid);
    EXPECT_EQ(Fonts.mBlackTextStyle.mFont->mHeight, Fonts.mScaledFont12.mAscent + Fonts.mScaledFont12.mDescent + 1);
    cFontManager::Cleanup();
}

TEST(ScreenScaling, TakesTheScreenIntoAccountForQml)
{
    cScreenScaling::SetScalingFactor(2.0);
    EXPECT_EQ(cScreenScaling::GetScalingFactor(), 2.0);
    EXPECT_EQ(cScreenScaling::GetQMLFontScalingFactor(), 2.0 * qGuiApp->devicePixelRatio());
    // The factor is static and would otherwise carry over into later tests.
    cScreenScaling::SetScalingFactor(1.0);
}
