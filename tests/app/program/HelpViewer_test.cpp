/*
 * Drives the help viewer as a reader does, with clicks on its buttons and touches on its text, and
 * checks the page, the size of the letters and the state of the buttons that follow. Each of these
 * tests gets a new viewer from the fixture, which finds the browser and the buttons among the
 * viewer's children. The last test needs no viewer: it reads the help pages from their folder and
 * follows their links from file to file.
 */
#include "app/program/HelpViewer.h"
#include "base/FileLocations.h"

#include <gtest/gtest.h>
#include <QDir>
#include <qpa/qwindowsysteminterface.h>
#include <QRegularExpression>
#include <QScrollBar>

namespace {

class cHelpViewerTest : public testing::Test {
protected:
    // The text has to match that of a button exactly, as the result of the search is dereferenced
    // as it is.
    QPushButton &Button(const QString &Text)
    {
        const auto Buttons = mViewer.findChildren<QPushButton *>();
        return **std::ranges::find(Buttons, Text, &QPushButton::text);
    }
    std::string Page() const { return mBrowser.source().toString().toStdString(); }
    int Points() const { return mBrowser.document()->defaultFont().pointSize(); }

    cHelpViewer mViewer;
    // Declared after mViewer because members are built in that order and this one searches the
    // finished viewer.
    QTextBrowser &mBrowser = *mViewer.findChild<QTextBrowser *>();
};

TEST_F(cHelpViewerTest, KeepsItsHistoryAndItsZoomWhileItIsClosed)
{
    EXPECT_FALSE(Button("Back").isEnabled());
    mViewer.showHelpContext("presets.htm#schedule");
    // A page that has scrolled shows that the part after the # was followed too.
    EXPECT_GT(mBrowser.verticalScrollBar()->value(), 0);
    Button("Zoom In").click();
    mViewer.close();

    mViewer.showHelpContext("");
    EXPECT_TRUE(mViewer.isVisible());
    // A click changes the size by one point, so 12 means that the viewer started at 11.
    EXPECT_EQ(Points(), 12);
    EXPECT_EQ(Page(), "presets.htm#schedule");
    EXPECT_FALSE(Button("Forward").isEnabled());
    // Back leads to Contents.htm although nothing here has asked for it: the viewer starts out
    // with that page in its history.
    for (const auto &[Text, Shown] :
         {std::pair("Back", "Contents.htm"), {"Forward", "presets.htm#schedule"}, {"Contents", "Contents.htm"}}) {
        Button(Text).click();
        EXPECT_EQ(Page(), Shown) << Text;
    }
}

TEST_F(cHelpViewerTest, ZoomsFromEightPointsToTwenty)
{
    struct sStep {
        const char *mButton;
        int mClicks, mPoints;
    };
    mViewer.showHelp();
    // From 11 points, three clicks down give 8 and one up gives 9. Twelve more would give 21 but
    // end at 20, since a click on a disabled button does nothing.
    for (const sStep &Step : {sStep{"Zoom Out", 3, 8}, {"Zoom In", 1, 9}, {"Zoom In", 12, 20}, {"Zoom Out", 1, 19}}) {
        for (int Click = 0; Click < Step.mClicks; ++Click)
            Button(Step.mButton).click();
        EXPECT_EQ(Points(), Step.mPoints);
        EXPECT_EQ(Button("Zoom In").isEnabled(), Step.mPoints != 20);
        EXPECT_EQ(Button("Zoom Out").isEnabled(), Step.mPoints != 8);
    }
}

TEST_F(cHelpViewerTest, AFingerFollowsTheLinkThatItTapsButNoneWhereItScrolls)
{
    auto *const Screen = new QTouchDevice;
    Screen->setType(QTouchDevice::TouchScreen);
    QWindowSystemInterface::registerTouchDevice(Screen);
    const auto Touch = [&](Qt::TouchPointState State, QPoint Place) {
        QWindowSystemInterface::TouchPoint Finger;
        Finger.state = State;
        // Touch points are given in screen coordinates, while Place counts from the corner of the
        // viewport.
        Finger.area.moveCenter(mBrowser.viewport()->mapToGlobal(Place));
        QWindowSystemInterface::handleTouchEvent(mViewer.windowHandle(), Screen, {Finger});
        QCoreApplication::processEvents();
    };

    mViewer.showHelp();
    QPoint Link(30, 0);
    while (mBrowser.anchorAt(Link) != "midi.htm")
        ++Link.ry();
    // A way of 0 is a tap, which opens the link. A way of 100 drags upwards in steps of 10 pixels,
    // and the page must stay.
    for (const auto &[Way, Shown] : {std::pair(0, "midi.htm"), {100, "Contents.htm"}}) {
        mBrowser.home();
        Touch(Qt::TouchPointPressed, Link);
        for (int Moved = 0; Moved < Way; Moved += 10)
            Touch(Qt::TouchPointMoved, Link - QPoint(0, Moved));
        // The page may scroll later than the finger moves. For a way of 100 this waits until it
        // has scrolled by 50; for a tap it ends at once.
        while (mBrowser.verticalScrollBar()->value() < Way / 2)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        // The link has moved along.
        const QPoint Place = Link - QPoint(0, mBrowser.verticalScrollBar()->value());
        // The finger ends on the link in both cases, so only the movement before can tell a drag
        // from a tap.
        Touch(Qt::TouchPointMoved, Place);
        Touch(Qt::TouchPointReleased, Place);
        EXPECT_EQ(Page(), Shown);
        EXPECT_FALSE(mBrowser.textCursor().hasSelection());
    }
}

TEST(HelpPagesTest, EveryLinkLeadsSomewhereAndTheContentsToEveryPage)
{
    const QDir Folder(cFileLocations::HelpFilePath());
    const auto Read = [&](const QString &Name) {
        QFile File(Folder.filePath(Name));
        EXPECT_TRUE(File.open(QFile::ReadOnly)) << qPrintable(Name);
        return QString(File.readAll());
    };
    const QString Contents = Read("Contents.htm");
    for (const QString &Page : Folder.entryList({"*.htm"})) {
        // The closing quote is left out of the search so that a link to a place within the page
        // counts as well.
        EXPECT_TRUE(Page == "Contents.htm" || Contents.contains("href=\"" + Page)) << qPrintable(Page);
        for (auto Links = QRegularExpression("href=\"(.*?)\"").globalMatch(Read(Page)); Links.hasNext();) {
            // Resolving against the page's own name makes a link that is only a fragment lead to
            // that same page.
            const QUrl Link = QUrl(Page).resolved(Links.next().captured(1));
            const QString Target = Read(Link.path());
            EXPECT_TRUE(!Link.hasFragment() || Target.contains("<a name=\"" + Link.fragment() + '"'))
                << qPrintable(Page + " links to " + Link.toString());
        }
    }
}

} // namespace
