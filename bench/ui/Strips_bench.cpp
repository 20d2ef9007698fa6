// A page of 64 channel strips whose meters all move, as fifty times a second. At 60 frames a second each frame has 16.7
// ms.

#include "DrawnWindow.h"
#include "Report.h"

#include "ui/RegisterUiTypes.h"
#include "ui/theme/ThemeColours.h"

#include <QApplication>
#include <QQmlComponent>
#include <QQmlContext>
#include <QQmlEngine>

#include <cmath>

namespace {

constexpr QSize SCREEN(1920, 1080);

// Each strip takes two of the 128 levels: strip 0 has 0 and 1, strip 63 has 126 and 127. Strips of
// 29 pixels with gaps of 1 fill 64 * 29 + 63 = 1919 of the 1920 pixels, so all of them are on the
// screen. The levels are children of the page and live as long as it does.
constexpr char PAGE[] = R"(
import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

Rectangle {
    id: page
    width: 1920
    height: 1080
    color: Style.background

    property real time: 0
    property var levels: Array.from({ length: 128 }, () => level.createObject(page))

    Component { id: level; QtObject { property real value: 0 } }
    Component { id: fader; QtObject { property int networkValue: 32768; property int min: 17408; property int max: 35328 } }
    Component { id: mute; QtObject { property bool value: false } }

    Row {
        spacing: 1
        Repeater {
            model: 64
            Rectangle {
                width: 29
                height: page.height
                color: Style.panel
                Text { text: "Ch " + index; font.pixelSize: 11; color: Style.text }
                Fader { y: 20; width: 22; height: page.height - 70; driver: fader.createObject(page) }
                LevelMeter {
                    x: 21; y: 20; width: 8; height: page.height - 70
                    driver: page.levels[2 * index]
                    rhsDriver: page.levels[2 * index + 1]
                }
                ToggleSwitch { y: page.height - 45; width: 29; horizontalPadding: 0; text: "M"; driver: mute.createObject(page) }
            }
        }
    }
}
)";

/// Draws a page frame by frame, and waits for the graphics card each time.
class cPage {
public:
    cPage()
    {
        mEngine.addImportPath("qrc:/");
        QQmlComponent Component(&mEngine);
        // The page comes from the string. The URL is its name in error messages and the base for
        // relative addresses.
        Component.setData(PAGE, QUrl("qrc:/Strips.qml"));
        mPage.reset(qobject_cast<QQuickItem *>(Component.create()));
        if (!mPage)
            qFatal("%s", qPrintable(Component.errorString()));
        // This only places the page in the window's scene. It still belongs to mPage.
        mPage->setParentItem(mWindow.Content());
        // Fetched once, so that moving a meter sets a property directly and the list is not read
        // from QML in each frame.
        for (const QVariant &Level : mPage->property("levels").toList())
            mLevels.append(Level.value<QObject *>());
    }

    /// All that comes before drawing.
    void MoveMeters(int Count)
    {
        // A fiftieth of a second per call, however long the frame really took.
        mTime += 0.02;
        // The values swing between 0.1 and 0.9, and neighbours are one radian apart, so the meters
        // don't move in step. In the first frame meter 0 gets 0.5 + 0.4 * sin(0.18), about 0.57.
        // Count may be 128 at most, the length of the list.
        for (int Meter = 0; Meter < Count; ++Meter)
            mLevels.at(Meter)->setProperty("value", 0.5 + 0.4 * std::sin(9 * mTime + Meter));
        mWindow.Prepare();
    }
    void Draw() { mWindow.Draw(); }
    const char *Card() { return mWindow.Card(); }

private:
    // The order matters: members are destroyed from the last to the first, so the page goes before
    // its engine and its window. The pointers in mLevels belong to the page.
    cDrawnWindow mWindow{SCREEN};
    QQmlEngine mEngine;
    std::unique_ptr<QQuickItem> mPage;
    QList<QObject *> mLevels;
    double mTime = 0;
};

tTime Average(const std::function<tTime()> &Measure)
{
    constexpr int FRAMES = 10;
    tTime Sum{};
    for (int Frame = 0; Frame < FRAMES; ++Frame)
        Sum += Measure();
    return Sum / FRAMES;
}

} // namespace

int main(int argc, char *argv[])
{
    NeedScreen(argv[0]);

    QApplication Application(argc, argv);
    Application.setFont(QFont("Arial", 17));
    RegisterUiTypes();
    // Set before the page is made and declared before it, so that the theme outlives everything
    // that may read it through the global pointer.
    cThemeColours Theme;
    gThemeColours = &Theme;

    cPage Page;
    printf("64 strips on %s\n", Page.Card());
    // Both against work that stays the same when the strips get slower. Drawing is left out: without a graphics card it
    // would hide everything else.
    const auto Moving = [&](int Meters) {
        // The clock stops before Draw(), but each frame is still drawn, so that the next one
        // starts from a finished frame. With one meter only the first moves, and the others keep
        // their last values.
        return Average([&] {
            const tTime Start = ProcessorTime();
            Page.MoveMeters(Meters);
            const tTime Used = ProcessorTime() - Start;
            Page.Draw();
            return Used;
        });
    };
    Compare({"Preparing a frame in which 128 meters move", [&] { return Moving(128); }}, YARDSTICK, 0.45);
    Compare({"Preparing a frame in which one moves", [&] { return Moving(1); }}, YARDSTICK, 0.07);
}
