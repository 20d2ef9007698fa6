/*
 * Collects helpers for widgets that keep no state between calls: appearance, texts for numbers and
 * keys, colours, distances, touch input and labels. GetFullLocationDelta builds on the distance
 * functions, LayoutTwinTextDisplays on the size and ascent that cTextDisplay reports, and Label on
 * cLabeledComponent.
 */
#include "UIUtility.h"

#include "LabeledComponent.h"

#include "base/Trace.h"

#include <QCoreApplication>

void cUIUtility::SetTransparent(QWidget *Widget)
{
    QPalette Palette = Widget->palette();
    Palette.setBrush(QPalette::Window, QColor(0, 0, 0, 0));
    Widget->setPalette(Palette);
}

void cUIUtility::SetOpaque(QWidget *Widget)
{
    Widget->setStyleSheet("background-color: rgb(77, 77, 79);");
    // Promises Qt that the widget paints its whole area, so Qt does not clear it first. Pixels
    // that are left out would show old content.
    Widget->setAttribute(Qt::WA_OpaquePaintEvent);
}

void cUIUtility::DeleteAllChildren(QWidget *Widget)
{
    // A deleted child leaves the list, so the first one is fetched anew each time; a loop over the
    // list would run on changing data. A layout is a child too and goes with the rest.
    while (!Widget->children().isEmpty())
        delete Widget->children().first();
}

void cUIUtility::PrintObjectParentPath(const QObject *Object)
{
    // Goes from the object itself up to the root and reports those without a name. Null does
    // nothing.
    for (; Object; Object = Object->parent()) {
        if (Object->objectName().isEmpty())
            ERR_TRACE("Invalid Object Path: Empty object name in path");
    }
}

QString cUIUtility::PadNumberString(const QString &Number, int Width, bool Truncate)
{
    // Pads the digits before the point and keeps sign and fraction: "-5.25" with Width 3 becomes
    // "-005.25". Width does not count the sign. With Truncate, surplus digits are cut at the end,
    // so "1234" becomes "123".
    const QString Whole = Number.section('.', 0, 0);
    const int Digits = Whole.lastIndexOf('-') + 1;
    return Whole.left(Digits) + Whole.mid(Digits).rightJustified(Width, '0', Truncate) + Number.mid(Whole.size());
}

QString cUIUtility::GetKeyboardButtonLabel(unsigned Key)
{
    constexpr std::pair<unsigned, const char *> NAMES[] = {
        {Qt::Key_Tab, "Tab"},       {Qt::Key_Backspace, "Backspace"}, {Qt::Key_Return, "Return"},
        {Qt::Key_Shift, "Shift"},   {Qt::Key_Control, "Ctrl"},        {Qt::Key_Alt, "Alt"},
        {Qt::Key_CapsLock, "Caps"},
    };
    for (const auto &[Code, Name] : NAMES) {
        if (Code == Key)
            return QCoreApplication::translate("QCoreApplication", Name, "Keyboard");
    }
    // Qt gives these keys their ASCII codes, with letters in upper case, so the code is itself the
    // label: Qt::Key_A is 65, "A".
    if (Key >= ' ' && Key <= '~')
        return QChar(Key);
    ERR_TRACE("%d is an unknown key Id", int(Key));
    return {};
}

QColor cUIUtility::GetPastel(const QColor &Colour, int Amount)
{
    // Amount may be negative. If it would take the darkest channel below 0, the result is an
    // invalid colour. Upwards, channels stop at 255: (100, 200, 250) with Amount 60 gives (160,
    // 255, 255).
    if (std::min({Colour.red(), Colour.green(), Colour.blue()}) + Amount < 0)
        return {};
    const auto Lighter = [Amount](int Channel) { return std::min(Channel + Amount, 255); };
    return {Lighter(Colour.red()), Lighter(Colour.green()), Lighter(Colour.blue())};
}

bool cUIUtility::IsNearBounds(QRect Rect, QPoint Point, int Distance)
{
    // The axes count separately, so with Distance 10 a point 10 left of the top left corner and 10
    // above it is still near.
    return Rect.adjusted(-Distance, -Distance, Distance, Distance).contains(Point);
}

bool cUIUtility::IsNearBounds(const QWidget *Widget, const QMouseEvent *Event)
{
    return IsNearBounds(Widget->rect(), Event->pos(), NEAR_PIXELS);
}

double cUIUtility::Distance(double X1, double Y1, double X2, double Y2)
{
    return std::hypot(X1 - X2, Y1 - Y2);
}

int cUIUtility::DistanceInt(int X1, int Y1, int X2, int Y2)
{
    return qRound(Distance(X1, Y1, X2, Y2));
}

sLocationDelta cUIUtility::GetFullLocationDelta(QPoint Point, QRect Rect)
{
    constexpr int FAR = std::numeric_limits<int>::max();
    // An empty rectangle has no nearest point; the largest int compares as farther than a real
    // distance.
    if (Rect.isEmpty())
        return {FAR, FAR, FAR};
    Point -= Rect.topLeft();
    // Clamping finds the nearest point, at distance 0 for a point inside. For a rectangle of 100 x
    // 50 at the origin and the point (103, 54) that is (100, 50), at distance 5, and the location
    // is then cut to the last pixel, (99, 49).
    const int X = std::clamp(Point.x(), 0, Rect.width()), Y = std::clamp(Point.y(), 0, Rect.height());
    return {DistanceInt(Point.x(), Point.y(), X, Y), std::min(X, Rect.width() - 1), std::min(Y, Rect.height() - 1)};
}

std::unique_ptr<QMouseEvent> cUIUtility::SynthesiseMouseEvent(const QTouchEvent *Event)
{
    // Button is the one that caused the event, Held what is down after it. That is why a move has
    // no Button and a release has no Held. Only the first touch point counts.
    const auto Mouse = [Event](QEvent::Type Type, Qt::MouseButton Button, Qt::MouseButton Held) {
        return std::make_unique<QMouseEvent>(Type, Event->touchPoints().value(0).pos(), Button, Held,
                                             Event->modifiers());
    };
    switch (Event->type()) {
    case QEvent::TouchBegin:
        return Mouse(QEvent::MouseButtonPress, Qt::LeftButton, Qt::LeftButton);
    case QEvent::TouchUpdate:
        return Mouse(QEvent::MouseMove, Qt::NoButton, Qt::LeftButton);
    case QEvent::TouchEnd:
        return Mouse(QEvent::MouseButtonRelease, Qt::LeftButton, Qt::NoButton);
    default:
        // Callers must expect null, also for TouchCancel, which has no case above.
        ERR_TRACE("Not a touch event");
        return nullptr;
    }
}

void cUIUtility::LayoutTwinTextDisplays(QRect Rect, cTextDisplay *First, cTextDisplay *Second, eAlignment Alignment)
{
    const auto SizeOf = [](const cTextDisplay *Display) { return Display ? Display->sizeHint() : QSize(); };
    const auto AscentOf = [](const cTextDisplay *Display) { return Display ? Display->GetAscent() : 0; };
    const int Spare = Rect.width() - SizeOf(First).width() - SizeOf(Second).width();
    // Centres the first text by its height and puts both on one baseline. In a height of 40 from
    // 0, with a first text 20 high and ascents 15 and 10, the baseline is 25, so the texts start
    // at 10 and 15.
    const int Baseline =
        Rect.top() + (Rect.height() - SizeOf(First).height()) / 2 + std::max(AscentOf(First), AscentOf(Second));
    // Texts of 30 and 50 in a width of 100 leave 20 spare, so they start 0, 10 or 20 from the
    // left.
    int Left = Rect.left() + (Alignment == ALIGNMENT_LEFT ? 0 : Alignment == ALIGNMENT_CENTRE ? Spare / 2 : Spare);
    for (cTextDisplay *Display : {First, Second}) {
        if (Display)
            Display->setGeometry({QPoint(Left, Baseline - Display->GetAscent()), Display->sizeHint()});
        Left += SizeOf(Display).width();
    }
}

QWidget *cUIUtility::Label(QWidget *Widget, const QString &Text, const sFontStyle &Style, QSize FixedSize)
{
    // Read before Init moves the widget into the component, since Qt hides a widget that gets a
    // new parent.
    const bool Visible = Widget->isVisible();
    auto *Component = new cLabeledComponent(Widget->parentWidget());
    Component->setGeometry(Widget->geometry());
    if (FixedSize.isValid())
        Widget->setFixedSize(FixedSize);
    QWidget *Label = Component->Init(Text, Style, Widget);
    // A widget created under a visible parent stays hidden until it is shown. This shows its
    // children as well.
    if (Visible)
        Component->show();
    return Label;
}
