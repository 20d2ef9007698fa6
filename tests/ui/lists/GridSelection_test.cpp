/*
 * Checks how large the grid picker makes itself for its pages and that an item signals real
 * changes only. The size cases build a picker from a table of grids, with items of 50 by 30, and
 * compare its width and height properties.
 */
#include "ui/lists/GridSelection.h"

#include <gmock/gmock.h>
#include <QSize>

using testing::ElementsAre;

namespace {

struct sGrid {
    int mColumns;
    int mItems;
};

struct sSizeCase {
    const char *mName;
    eGridSelectionMode mMode;
    std::vector<sGrid> mGrids;
    QSize mSize;
};

TEST(cGridSelectionTest, IsAsLargeAsItsPagesAndTabsNeed)
{
    // Width is columns times 50 and height is 80 plus 30 for each row begun, but at least 200 by
    // 100: 17 items in 8 columns need 3 rows, so 400 by 170. Choosing several adds 30 to both.
    // More than one page adds 40 to the height, and the widest and the highest page may be
    // different ones. Tabs can ask for more width than the items: 7 take 120 each, which is 840,
    // and 8 take 112 each, which is 896.
    const sSizeCase CASES[] = {
        {"no pages", eChooseOne, {}, {200, 100}},
        {"an empty page", eChooseOne, {{2, 0}}, {200, 100}},
        {"full rows", eChooseOne, {{8, 16}}, {400, 80 + 2 * 30}},
        {"a last row begun", eChooseOne, {{8, 17}}, {400, 80 + 3 * 30}},
        {"with check boxes", eChooseSeveral, {{8, 17}}, {400 + 30, 80 + 3 * 30 + 30}},
        {"the largest page counts", eChooseOne, {{8, 8}, {2, 8}}, {400, 120 + 4 * 30}},
        {"wide tabs", eChooseOne, std::vector<sGrid>(7, {1, 1}), {840, 150}},
        {"narrow tabs", eChooseOne, std::vector<sGrid>(8, {1, 1}), {896, 150}},
    };
    for (const sSizeCase &Case : CASES) {
        SCOPED_TRACE(Case.mName);
        cGridSelectionTabsBackend Picker({.mSelectionMode = Case.mMode, .mMinimumWidth = 200, .mMinimumHeight = 100});
        for (const sGrid &Grid : Case.mGrids)
            Picker.AddPage({.mColumns = Grid.mColumns, .mItemWidth = 50, .mItemHeight = 30},
                           QVector<sGridSelectionItem>(Grid.mItems));
        EXPECT_EQ(Picker.property("width").toInt(), Case.mSize.width());
        EXPECT_EQ(Picker.property("height").toInt(), Case.mSize.height());
    }
}

TEST(cGridSelectionTest, ItemsTellOnlyChanges)
{
    cGridSelectionBackendItem Item({.mText = "1", .mSelected = true}, nullptr);
    std::vector<std::string> Signals;
    const auto Note = [&](const char *Name) { return [&Signals, Name] { Signals.push_back(Name); }; };
    QObject::connect(&Item, &cGridSelectionBackendItem::textChanged, Note("text"));
    QObject::connect(&Item, &cGridSelectionBackendItem::selectedChanged, Note("selected"));
    QObject::connect(&Item, &cGridSelectionBackendItem::borderColourChanged, Note("colour"));

    // The second round sets the same values again and must add no signal. The item began as
    // selected, and initialSelected keeps that although selected is now false.
    for (int i = 0; i < 2; ++i) {
        Item.setText("2");
        Item.setProperty("selected", false);
        Item.setBorderColour(Qt::red);
    }
    EXPECT_THAT(Signals, ElementsAre("text", "selected", "colour"));
    EXPECT_TRUE(Item.property("initialSelected").toBool());
    EXPECT_TRUE(Item.property("hasBorderColour").toBool());
}

} // namespace
