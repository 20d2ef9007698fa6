/*
 * Shows help pages in a text browser with buttons for history and zoom, and lets a finger scroll
 * them. The constructor wires the buttons straight to the browser and loads the first page, so
 * later calls only bring the window forward or change the page. QScroller turns touches into
 * scrolling and reports its state, from which the event filter decides which mouse events the
 * browser may see.
 */
#include "HelpViewer.h"

#include "base/FileLocations.h"

#include <QBoxLayout>
#include <QScroller>
#include <QShortcut>

#include <algorithm>

namespace {

constexpr int SMALLEST_POINTS = 8;
constexpr int FIRST_POINTS = 11;
constexpr int LARGEST_POINTS = 20;
constexpr int BUTTON_POINTS = 10;

void SetPointSize(QWidget &Widget, int Points)
{
    QFont Font = Widget.font();
    Font.setPointSize(Points);
    Widget.setFont(Font);
}

} // namespace

cHelpViewer::cHelpViewer()
{
    resize(600, 500);
    setWindowTitle(tr("Zem HELP"));

    SetPointSize(mBrowser, FIRST_POINTS);
    mBrowser.setSearchPaths({cFileLocations::HelpFilePath()});
    mBrowser.setStyleSheet("QTextEdit { border: #cccccc; color: rgb(0, 0, 0); background-color: rgb(255, 255, 255) }");

    // A finger scrolls; the mouse selects text.
    QScroller::grabGesture(mBrowser.viewport());
    // A press clears the flag and a drag sets it. The other states leave it alone, so it still
    // holds when the release comes after the drag.
    connect(QScroller::scroller(mBrowser.viewport()), &QScroller::stateChanged, this, [this](QScroller::State State) {
        if (State == QScroller::Pressed || State == QScroller::Dragging)
            mFingerHasScrolled = State == QScroller::Dragging;
    });
    // Mouse events of a scroll area arrive at its viewport, so a filter on the browser itself
    // would miss them.
    mBrowser.viewport()->installEventFilter(this);

    auto *const Column = new QVBoxLayout(this);
    auto *const Buttons = new QHBoxLayout;
    Buttons->setAlignment(Qt::AlignHCenter);
    for (QPushButton *Button : {&mContents, &mBack, &mForward, &mZoomIn, &mZoomOut}) {
        Button->setFixedSize(70, 25);
        // The arrow keys go on scrolling after a click.
        Button->setFocusPolicy(Qt::TabFocus);
        SetPointSize(*Button, BUTTON_POINTS);
        Buttons->addWidget(Button);
    }
    // The layouts make the member widgets children of this window. Members are destroyed before
    // the QWidget base, so they have left its list of children before it deletes what remains
    // there.
    Column->addLayout(Buttons);
    Column->addWidget(&mBrowser);

    connect(&mContents, &QPushButton::clicked, &mBrowser, &QTextBrowser::home);
    connect(&mBack, &QPushButton::clicked, &mBrowser, &QTextBrowser::backward);
    connect(&mForward, &QPushButton::clicked, &mBrowser, &QTextBrowser::forward);
    connect(&mZoomIn, &QPushButton::clicked, this, [this] { Zoom(1); });
    connect(&mZoomOut, &QPushButton::clicked, this, [this] { Zoom(-1); });
    // Connected before the first setSource() below, so that loading the first page already sets
    // both buttons.
    connect(&mBrowser, &QTextBrowser::backwardAvailable, &mBack, &QWidget::setEnabled);
    connect(&mBrowser, &QTextBrowser::forwardAvailable, &mForward, &QWidget::setEnabled);
    new QShortcut(QKeySequence::Cancel, this, this, &QWidget::close);

    // The name is looked up in the search path set above. The first source is also the one that
    // home() returns to, which makes it the target of the Contents button.
    mBrowser.setSource(QUrl("Contents.htm"));
    mBrowser.setFocus();
}

void cHelpViewer::showHelp()
{
    // Brings back a minimised window, too; the next two calls put one that is already open in
    // front.
    showNormal();
    raise();
    activateWindow();
}

void cHelpViewer::showHelpContext(const QString &Page)
{
    // First the window: where an anchor lies depends on its width.
    showHelp();
    if (!Page.isEmpty())
        mBrowser.setSource(QUrl(Page));
}

/// The browser gets what a finger does as a mouse, too: it would select text, and follow the link where a swipe began.
bool cHelpViewer::eventFilter(QObject *, QEvent *Event)
{
    // Presses pass, and so do events of other kinds. The cast below relies on this: only mouse
    // events get that far.
    const bool IsMove = Event->type() == QEvent::MouseMove;
    if (!IsMove && Event->type() != QEvent::MouseButtonRelease)
        return false;
    const bool IsFinger = static_cast<QMouseEvent *>(Event)->source() != Qt::MouseEventNotSynthesized;
    // A finger's moves are swallowed, so they select nothing. Its release is swallowed only after
    // a drag: a tap still opens a link.
    return IsFinger && (IsMove || mFingerHasScrolled);
}

void cHelpViewer::Zoom(int Points)
{
    // From 11 points, nine steps up reach 20 and three steps down reach 8, where the button for
    // that direction is disabled.
    const int Size = std::clamp(mBrowser.font().pointSize() + Points, SMALLEST_POINTS, LARGEST_POINTS);
    SetPointSize(mBrowser, Size);
    mZoomIn.setEnabled(Size < LARGEST_POINTS);
    mZoomOut.setEnabled(Size > SMALLEST_POINTS);
}
