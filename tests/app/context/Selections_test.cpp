/*
 * Builds pickers, patch labels and message texts from plain data and compares them with tables of
 * expected values. For the pickers, Pages() walks the tree of QObjects and flattens it into sPage
 * values, which can be compared and, through PrintTo(), read in a failure message. A unique_ptr
 * holds each picker, as the Create functions hand it over to the caller.
 */
#include "app/context/GridSelections.h"
#include "app/context/MessageTexts.h"
#include "app/context/PatchLabels.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct sPage {
    QString mTitle;
    int mColumns;
    QStringList mItems;

    bool operator==(const sPage &) const = default;
};

// GoogleTest finds this by argument-dependent lookup, so it has to stay in the namespace of sPage;
// otherwise a mismatch is printed as raw bytes.
void PrintTo(const sPage &Page, std::ostream *Stream)
{
    *Stream << qPrintable(Page.mTitle) << ", " << Page.mColumns << " columns: " << qPrintable(Page.mItems.join("; "));
}

/// Items that can't be selected are in brackets, the present one has a star.
std::vector<sPage> Pages(QObject *Picker)
{
    std::vector<sPage> Pages;
    for (const auto *Grid : Picker->findChildren<cGridSelectionBackend *>()) {
        sPage &Page =
            Pages.emplace_back(sPage{Grid->property("title").toString(), Grid->property("columns").toInt(), {}});
        for (const auto *Item : Grid->findChildren<cGridSelectionBackendItem *>()) {
            const sGridSelectionItem &Button = Item->Get();
            Page.mItems.append((Button.mSelectable ? Button.mText : "(" + Button.mText + ")") +
                               (Button.mHighlighted ? "*" : ""));
        }
    }
    return Pages;
}

// Labels run from "1" to "500" while WithData counts from 0, so 120 marks the scene labelled
// "121". An index of 500 or more would be out of range.
QVector<sSceneChoice> Scenes(std::initializer_list<int> WithData)
{
    QVector<sSceneChoice> Scenes(500);
    for (int i = 0; i < Scenes.size(); ++i)
        Scenes[i].mLabel = QString::number(i + 1);
    for (const int Scene : WithData)
        Scenes[Scene].mHasData = true;
    return Scenes;
}

TEST(GridSelections, OfScenesShowPagesWithData)
{
    // A page spans 50 scenes and appears only if one of them has data: 120 lies in 100 to 149,
    // titled "101-150". If the current scene's page is left out, the next page shown is opened, or
    // else the last: 200 leads to tab 1, 499 with a single page to tab 0.
    const struct {
        std::initializer_list<int> mWithData;
        int mCurrent;
        std::vector<QString> mTitles;
        int mInitialTab;
    } CASES[] = {
        {{120, 460}, 460, {"101-150", "451-500"}, 1},
        {{120, 460}, 30, {"101-150", "451-500"}, 0},
        {{120, 460}, 200, {"101-150", "451-500"}, 1},
        {{120}, 499, {"101-150"}, 0},
        {{}, 3, {""}, 0},
    };
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mCurrent);
        const std::unique_ptr<QObject> Picker(
            CreateSceneGridSelection({.mCurrentScene = Case.mCurrent}, Scenes(Case.mWithData)));
        std::vector<QString> Titles;
        for (const sPage &Page : Pages(Picker.get()))
            Titles.push_back(Page.mTitle);
        EXPECT_EQ(Titles, Case.mTitles);
        EXPECT_EQ(Picker->property("initialTab"), Case.mInitialTab);
    }

    // With mAllScenes, 500 / 50 gives ten pages and items without data can be chosen too. Without
    // it the current scene, index 1, is bracketed but keeps its star.
    const std::unique_ptr<QObject> All(
        CreateSceneGridSelection({.mCurrentScene = 1, .mNoneChoice = true, .mAllScenes = true}, Scenes({0})));
    const std::unique_ptr<QObject> Some(CreateSceneGridSelection({.mCurrentScene = 1}, Scenes({0})));
    EXPECT_EQ(Pages(All.get()).size(), 10u);
    EXPECT_EQ(Pages(All.get())[0].mItems.mid(0, 3), QStringList({"1", "2*", "3"}));
    EXPECT_EQ(Pages(Some.get())[0].mItems.mid(0, 3), QStringList({"1", "(2)*", "(3)"}));
    EXPECT_EQ(All->property("topLevelChoice"), "None");
}

TEST(GridSelections, OfTracksHave32OnAPage)
{
    // A page holds 32 tracks, so the 33rd gets a second page, which keeps four columns. Numbers
    // start at 100, so current track 132 is at index 32 and opens tab 1. An empty list still gives
    // one page.
    const struct {
        int mTracks;
        int mCurrent;
        std::vector<std::pair<int, int>> mColumnsAndItems;
        int mInitialTab;
    } CASES[] = {{0, 7, {{1, 0}}, 0},
                 {2, 101, {{1, 2}}, 0},
                 {4, 101, {{2, 4}}, 0},
                 {32, 101, {{4, 32}}, 0},
                 {33, 132, {{4, 32}, {4, 1}}, 1}};
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mTracks);
        QVector<sTrackChoice> Tracks;
        for (int i = 0; i < Case.mTracks; ++i)
            Tracks.append({QString("Gong %1").arg(i), 100 + i});
        const std::unique_ptr<QObject> Picker(CreateTrackGridSelection(nullptr, 0, Case.mCurrent, Tracks));
        std::vector<std::pair<int, int>> ColumnsAndItems;
        for (const sPage &Page : Pages(Picker.get()))
            ColumnsAndItems.emplace_back(Page.mColumns, Page.mItems.size());
        EXPECT_EQ(ColumnsAndItems, Case.mColumnsAndItems);
        EXPECT_EQ(Picker->property("initialTab"), Case.mInitialTab);
        if (Case.mTracks == 2)
            EXPECT_EQ(Pages(Picker.get())[0], (sPage{"Page 1", 1, {"100: Gong 0", "101: Gong 1*"}}));
    }
}

TEST(GridSelections, OfNumbersCanOfferEveryOtherOne)
{
    // mEvenOnly takes every second number counted from mMin, even or not: 1 to 8 gives 1, 3, 5, 7.
    // The current number 3 has a star only if the steps reach it. A maximum below the minimum
    // gives a page without items.
    const struct {
        int mMin;
        int mMax;
        bool mEvenOnly;
        QStringList mItems;
    } CASES[] = {{1, 8, true, {"1", "3*", "5", "7"}},
                 {2, 8, true, {"2", "4", "6", "8"}},
                 {2, 4, false, {"2", "3*", "4"}},
                 {2, 1, false, {}}};
    for (const auto &Case : CASES) {
        const std::unique_ptr<QObject> Picker(
            CreateGenericNumberedGridSelection(nullptr, "Zones", 0, Case.mMin, Case.mMax, 8, 3, Case.mEvenOnly, 200));
        EXPECT_THAT(Pages(Picker.get()), ElementsAre(sPage{"", 8, Case.mItems}));
    }
}

TEST(PatchLabels, NameSourcesAndPatchPoints)
{
    cMixerConfiguration Configuration(16, 16);
    Configuration.SetNumberOfZones(8);
    Configuration.SetXOverWays(2, 3);

    // Numbers count from 0, labels from 1. Type 10 has the zone in the high byte and the way in
    // the low byte: 0x0201 is zone index 2, way 1. Only that zone was given three ways above,
    // hence "Mid" there and plain "X3" for zone index 1.
    const struct {
        int mType;
        UWORD mNumber;
        const char *mLabel;
    } SOURCES[] = {
        {0, 0, "Local Input 1"},
        {1, 5, "No Source"},
        {2, 1, "Mixer Output 2"},
        {3, 0, "I/P Direct Out 1"},
        {4, 3, "Playback 4"},
        {5, 0, "SigGen 1"},
        {6, 0, "AEC 1"},
        {7, 127, "I/O Port Input 128"},
        {8, 0, "Tether Input 1"},
        {9, 1, "Zone 2"},
        {9, 2, "Zone 3, Full Range"},
        {9, 200, "Zone 201"},
        {10, 0x0201, "Zone 3, Mid"},
        {10, 0x0102, "Zone 2, X3"},
        {10, 0xFFFF, "Zone 256, X256"},
        {11, 0, "Monitor Out L"},
        {11, 1, "Monitor Out R"},
        {12, 0, "Input 1 Insert A Send"},
        {13, 1, "Input 2 Insert B Send"},
        {14, 0, "Zone 1 Insert Send"},
        {20, 0, "Source Type 20"},
    };
    for (const auto &[Type, Number, Label] : SOURCES)
        EXPECT_EQ(LabelForAudioSource({eAudioSourceType(Type), Number}, Configuration), Label);

    // The place in this array is the patch type, so its order matters. The last entry is for a
    // value past the known types.
    const char *const POINTS[] = {"I/P 4",          "I/P 4 InsA Ret",    "I/P 4 InsB Ret",  "Zone 4 Ins Ret",
                                  "Local Output 4", "iMX6 I/P 4",        "Tether Output 4", "I/O Port Output 4",
                                  "AEC 4",          "Unknown Patch Type"};
    for (std::size_t Type = 0; Type < std::size(POINTS); ++Type)
        EXPECT_EQ(LabelForPatch(cChannelMapperBase::ePatchType(Type), 3), POINTS[Type]);
}

TEST(MessageTexts, AreBytesOfABaseOrCharacters)
{
    using namespace nMessageTexts;

    // A piece that can't be read becomes 0, while 300 is kept although the verdict rejects it. The
    // verdict is -1 for a good text. Otherwise the cases fit the position just after the last bad
    // number, held at the last character: "12 3G 45" gives 5, and "1 2 300", seven characters
    // long, gives 6.
    const struct {
        const char *mText;
        int mBase;
        QList<int> mBytes;
        int mVerdict;
        const char *mTextOfBytes;
    } CASES[] = {
        {"", 16, {}, -1, ""},
        {" ,, ", 16, {}, -1, ""},
        {"f0 7f,,1", 16, {0xF0, 0x7F, 1}, -1, "F0,7F,01"},
        {"F0\t7F\nF7", 16, {0xF0, 0x7F, 0xF7}, -1, "F0,7F,F7"},
        {"240, 10,7 ,100", 10, {240, 10, 7, 100}, -1, "240,10,07,100"},
        {"12 3G 45", 16, {0x12, 0, 0x45}, 5, "12,00,45"},
        {"1 2 300", 10, {1, 2, 300}, 6, "01,02,300"},
        {"1G 2G", 16, {0, 0}, 4, "00,00"},
        {"1 -1 2", 10, {1, -1, 2}, 4, nullptr},
        {"1 \xD0\x96", 16, {1, 0}, 2, "01,00"},
    };
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mText);
        EXPECT_EQ(FromNumbers(Case.mText, Case.mBase), Case.mBytes);
        EXPECT_EQ(VerifyNumbers(Case.mText, Case.mBase, SOFT_CONTROL_LENGTH), Case.mVerdict);
        if (Case.mTextOfBytes)
            EXPECT_EQ(ToNumbers(Case.mBytes, Case.mBase), Case.mTextOfBytes);
    }
    // The limit itself passes; one number more gives minus the limit, which can't be mistaken for
    // a position.
    for (const int Most : {SOFT_CONTROL_LENGTH, PRESET_LENGTH}) {
        EXPECT_EQ(VerifyNumbers(QString("7 ").repeated(Most), 10, Most), -1);
        EXPECT_EQ(VerifyNumbers(QString("7 ").repeated(Most + 1), 10, Most), -Most);
    }

    EXPECT_THAT(FromCharacters("A\u00FF\u0416"), ElementsAre('A', 255, '?'));
    EXPECT_EQ(ToCharacters({'A', 255, 256 + 'B'}), "A\u00FFB");
}

} // namespace
