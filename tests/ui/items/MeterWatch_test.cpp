/*
 * Follows how a cMeterWatch item takes and lets go of its two meters as it enters a window, is
 * minimized, hidden and destroyed. Each test meter notes its state at every notice, so true and
 * false have to alternate, and a needless notice would show as an extra entry.
 */
#include "ui/items/MeterWatch.h"

#include <gmock/gmock.h>

#include <QQuickWindow>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Counts its watches.
class cTestMeter : public QObject, public cWatchedMeter {
public:
    std::vector<bool> mChanges;

private:
    void WatchedChanged() override { mChanges.push_back(IsWatched()); }
};

TEST(MeterWatch, HoldsItsMetersWhileTheyCanBeSeen)
{
    cTestMeter Left, Right;
    QQuickWindow Window;
    Window.show();
    // In an optional, so that the test can destroy the watch while the meters and the window still
    // live.
    std::optional<cMeterWatch> Watch(std::in_place);
    Watch->setDriver(&Left);
    EXPECT_THAT(Left.mChanges, IsEmpty()) << "the item is in no window";
    Watch->setParentItem(Window.contentItem());
    Watch->setRhsDriver(&Right);
    EXPECT_THAT(Left.mChanges, ElementsAre(true));
    EXPECT_THAT(Right.mChanges, ElementsAre(true));

    Window.setVisibility(QWindow::Minimized);
    EXPECT_THAT(Left.mChanges, ElementsAre(true, false));
    Window.showNormal();
    Window.contentItem()->setVisible(false);
    EXPECT_THAT(Left.mChanges, ElementsAre(true, false, true, false));
    Window.contentItem()->setVisible(true);
    Watch->setDriver(nullptr);
    EXPECT_THAT(Left.mChanges, ElementsAre(true, false, true, false, true, false));
    Watch.reset();
    EXPECT_THAT(Right.mChanges, ElementsAre(true, false, true, false, true, false));
}

} // namespace
