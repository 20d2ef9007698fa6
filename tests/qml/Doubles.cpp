/*
 * Supplies made-up backends and input events to QML pages that run without the application. A grid
 * builds its headers and cells from its size and first row, and switching a cell gives it a driver
 * with a level that depends on its column. A picker gets pages of items in different states, and
 * shapes are computed as painter paths and wrapped as objects for QML. Key and input method events
 * are sent straight to what has the focus, so something must have it first.
 */
#include "Doubles.h"

#include <private/qinputmethod_p.h>
#include <QGuiApplication>
#include <QKeyEvent>
#include <qpa/qplatforminputcontext.h>
#include <QWindow>

#include <cmath>

cMatrixGrid::sContents cTestGrid::Build()
{
    const QStringList Names = {"Lectern", "Radio", "Tape", "Piano", "Choir left of the altar", ""};
    const QList<QColor> Colours = {"#740000", "#004E00", "#6E6E00", "#006396", "#3D2286", "#167272"};
    const auto Header = [&](int Place, bool IsRow) -> sGridHeader {
        const QString &Name = Names.at(Place % Names.size());
        return {.mIndex = Place,
                .mLabel = IsRow ? QString("%1: %2").arg(Place + 1).arg(Name) : QString(),
                .mName = Name,
                .mColour = Place % 4 != 3 ? Colours.at(Place / 2 % Colours.size()) : QColor(),
                .mIsAvailable = [Place] { return Place % 7 != 6; }};
    };
    sContents Contents;
    for (int Column = 0; Column < mSize.width(); ++Column)
        Contents.mColumns.append(Header(Column, false));
    for (int Row = 0; Row < mSize.height(); ++Row) {
        // Only the headers move with mFirstRow; the cells below still count their rows from 0.
        Contents.mRows.append(Header(mFirstRow + Row, true));
        // Cells go in row by row, which is the order that the index Row * columns() + Column in
        // SetOn() and IsOn() relies on.
        for (int Column = 0; Column < mSize.width(); ++Column)
            Contents.mCells.append({Row, Column});
    }
    return Contents;
}

void cTestGrid::SetOn(int Row, int Column, bool On)
{
    // The level falls by 128 per column, so column 2 gets 0x7F00, and it stays above the driver's
    // minimum up to column 119.
    auto *Driver = new cTestDriver(0x8000 - 128 * Column, Row == 1, this);
    ShowCell(Row * columns() + Column, {Row, Column, On, {}, Driver, Driver});
}

void cTestGrid::resize(int Rows, int Columns, int FirstRow)
{
    mFirstRow = FirstRow;
    // QSize takes the width first, so the columns come before the rows.
    mSize = {Columns, Rows};
    Refresh();
}

QObject *cDoubles::picker(QObject *ResultObject, int Mode, bool HasValidation)
{
    auto *Picker = new cGridSelectionTabsBackend({.mGridType = 7,
                                                  .mSelectionMode = static_cast<eGridSelectionMode>(Mode),
                                                  .mTitle = "Select Source for Input 5",
                                                  .mResultObject = ResultObject,
                                                  .mTopLevelChoice = "Unassigned",
                                                  .mTopLevelChoiceParam1 = -1,
                                                  .mMinimumWidth = 250,
                                                  .mMinimumHeight = 150,
                                                  .mHasValidation = HasValidation});
    for (const QString Title : {"Local Inputs", "Playback", "Tether Inputs"}) {
        QVector<sGridSelectionItem> Items;
        // Playback gets no items, which leaves its page with nothing but mEmptyInfo to show. The
        // others get 21, enough for two full rows of eight and a third begun.
        for (int Number = 0; Number < (Title == "Playback" ? 0 : 21); ++Number) {
            Items.append({.mText = Number == 3 ? "Choir left of the altar" : QString::number(Number + 1),
                          .mParam1 = Number,
                          .mParam2 = 100 + Number,
                          .mSelected = Mode != eChooseOne && Number == 2,
                          .mSelectable = Number != 9,
                          .mHighlighted = Mode == eChooseOne && Number == 4,
                          .mVisible = Number != 11,
                          .mDimmedText = Number > 16,
                          .mHoveredInfo = Title + ' ' + QString::number(Number + 1),
                          .mBorderColour = Number < 2 ? QColor("#006396") : QColor()});
        }
        Picker->AddPage({.mTitle = Title,
                         .mColumns = 8,
                         .mItemWidth = 60,
                         .mItemHeight = 40,
                         .mEmptyInfo = "No tracks on this unit. Load some on the Playback page."},
                        Items);
    }
    return Picker;
}

QObject *cDoubles::Wrap(const QPainterPath &Path)
{
    auto *Wrapper = new QPainterPathWrapper(this);
    Wrapper->setPainterPath(Path);
    return Wrapper;
}

QObject *cDoubles::lines(QList<qreal> AcrossAt, QList<qreal> DownAt, QSizeF Size)
{
    QPainterPath Path;
    for (const qreal Part : AcrossAt) {
        // Half a pixel past a whole number is the middle of a pixel, so a thin line stays sharp:
        // 0.25 of a height of 150 is 37.5, floored to 37, drawn at 37.5.
        Path.moveTo(0, std::floor(Part * Size.height()) + 0.5);
        Path.lineTo(Size.width(), Path.currentPosition().y());
    }
    for (const qreal Part : DownAt) {
        Path.moveTo(std::floor(Part * Size.width()) + 0.5, 0);
        Path.lineTo(Path.currentPosition().x(), Size.height());
    }
    return Wrap(Path);
}

QObject *cDoubles::hill(qreal Centre, qreal Height, qreal Breadth, QSizeF Size, bool IsArea)
{
    QPolygonF Points;
    for (int X = 0; X <= Size.width(); X += 2) {
        const double Way = (X / Size.width() - Centre) / Breadth;
        // Y grows downwards, so the hill is subtracted from the middle. With Height 0.25 and 200
        // pixels the top is at 50 and the far ends come close to 100.
        Points.append({double(X), Size.height() * (0.5 - Height * std::exp(-Way * Way))});
    }
    // Two corners on the middle line, right then left, lead the outline back below the hill's
    // start.
    if (IsArea)
        Points << QPointF(Size.width(), Size.height() / 2) << QPointF(0, Size.height() / 2);
    QPainterPath Path;
    Path.addPolygon(Points);
    return Wrap(Path);
}

void cDoubles::repeatKey(int Key, const QString &Text)
{
    // A held key repeats as a release followed by a press, both marked as auto-repeat by the last
    // argument.
    for (const auto Type : {QEvent::KeyRelease, QEvent::KeyPress}) {
        QKeyEvent Event(Type, Key, Qt::NoModifier, Text, true);
        QCoreApplication::sendEvent(QGuiApplication::focusWindow(), &Event);
    }
}

void cDoubles::compose(const QString &Text)
{
    struct sInputMethod : QPlatformInputContext {
        QString mText;

        void commit() override
        {
            // The test context is taken away before the text is sent, so a second commit does not
            // reach it and write the text twice.
            QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = nullptr;
            QInputMethodEvent Event;
            Event.setCommitString(mText);
            QCoreApplication::sendEvent(QGuiApplication::focusObject(), &Event);
        }
    };
    // Static because testContext still points to it after this call, until commit() runs. A later
    // call replaces the waiting text.
    static sInputMethod InputMethod;
    InputMethod.mText = Text;
    QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = &InputMethod;
    QInputMethodEvent Event(Text, {});
    QCoreApplication::sendEvent(QGuiApplication::focusObject(), &Event);
}
