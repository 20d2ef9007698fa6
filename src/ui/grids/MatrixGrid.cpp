/*
 * Keeps the two axes and the marks of a matrix in step with what Build returns, and turns clicks,
 * lines and boxes into SetOn calls or a picker. A refresh fills the axes first, then either
 * replaces the mark objects or updates them in place, and tells its listeners last. The gestures
 * meet in Draw, which lets OutlineOf decide what happens, so a preview and the gesture itself
 * follow the same rule.
 */
#include "MatrixGrid.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr int REFRESH_MS = 50;

// Pairs rows and columns by place and drops what is left over: rows 1, 2, 3 with columns 4, 5 give
// (4, 1) and (5, 2).
QVector<QPoint> LineOf(const QVector<int> &Rows, const QVector<int> &Columns)
{
    QVector<QPoint> Line;
    for (int i = 0; i < std::min(Rows.size(), Columns.size()); ++i)
        Line.append({Columns[i], Rows[i]});
    return Line;
}

QVector<QPoint> BoxOf(int MinRow, int MinColumn, int Rows, int Columns)
{
    QVector<QPoint> Box;
    for (int Row = MinRow; Row < MinRow + Rows; ++Row) {
        for (int Column = MinColumn; Column < MinColumn + Columns; ++Column)
            Box.append({Column, Row});
    }
    return Box;
}

/// Where each of its positions has gone; -1 where it stands for something that is no more.
QVector<int> Fill(cMatrixGrid::tAxis &Axis, const QVector<sGridHeader> &Headers)
{
    QHash<int, int> PlaceOf;
    QList<cIOGridAxisItemBackend *> Items;
    for (const sGridHeader &Header : Headers) {
        // The index has to be unique on its axis. Of two equal ones the later place wins, and the
        // axis would then count as moved at every refresh.
        PlaceOf[Header.mIndex] = Items.size();
        Items.append(new cIOGridAxisItemBackend(Header));
    }
    QVector<int> Places;
    // Worked out before the axis is cleared, while the former headers are still there. Former
    // indices 3, 5, 8 and new ones 5, 8, 9 give -1, 0, 1.
    for (int Place = 0; Place < Axis.count(); ++Place)
        Places.append(PlaceOf.value(Axis.itemAt(Place)->Get().mIndex, -1));
    Axis.clear();
    Axis.append(Items);
    return Places;
}

bool IsAsBefore(const QVector<int> &Places, const cMatrixGrid::tAxis &Axis)
{
    // The axis is already the new one here, so a row added at the end counts as a change too: 0, 1
    // is not 0, 1, 2.
    QVector<int> Same(Axis.count());
    std::iota(Same.begin(), Same.end(), 0);
    return Places == Same;
}

} // namespace

cMatrixGrid::cMatrixGrid(QObject *Parent) : cQObjectCppOwned(Parent)
{
    mRefreshTimer.setSingleShot(true);
    mRefreshTimer.setInterval(REFRESH_MS);
    mRefreshTimer.callOnTimeout(this, &cMatrixGrid::Refresh);
}

void cMatrixGrid::setShowing(bool Showing)
{
    mShowing = Showing;
    // Built before the signal, so that listeners find the contents there. Hiding only stops a
    // waiting refresh and leaves the contents as they are.
    Refresh();
    emit showingChanged();
}

void cMatrixGrid::ScheduleRefresh()
{
    // A running timer is not started again, or a steady flow of causes could put off the refresh
    // for ever.
    if (mShowing && !mRefreshTimer.isActive())
        mRefreshTimer.start();
}

void cMatrixGrid::Refresh()
{
    mRefreshTimer.stop();
    if (!mShowing)
        return;
    // Build runs while the axes still hold the former headers, so it can't take the new ones from
    // RowHeader or ColumnHeader.
    const sContents Contents = Build();
    const QVector<int> Rows = Fill(mLeftAxis, Contents.mRows);
    const QVector<int> Columns = Fill(mTopAxis, Contents.mColumns);
    const bool Moved = !IsAsBefore(Rows, mLeftAxis) || !IsAsBefore(Columns, mTopAxis);

    // Cells that stay what they were keep their controls, and the hand that is on one.
    if (Moved || mCells.size() != Contents.mCells.size()) {
        // Deleted later, because a signal handler of one of these cells may have led here.
        for (cIOGridCellBackend *Old : std::exchange(mCells, {}))
            Old->deleteLater();
        for (const sMatrixCell &Cell : Contents.mCells)
            mCells.append(new cIOGridCellBackend(Cell, this));
        // Also sent when only the number of cells differs; each row and column then maps to
        // itself.
        emit positionsChanged(Rows, Columns);
    } else {
        // Cells are matched by their place in the list, so Build has to keep the order of its
        // things.
        for (int Index = 0; Index < mCells.size(); ++Index)
            ShowCell(Index, Contents.mCells[Index]);
    }
    emit cellsChanged();
}

void cMatrixGrid::AvailabilityChanged()
{
    for (const tAxis *Axis : {&mLeftAxis, &mTopAxis}) {
        for (int Index = 0; Index < Axis->count(); ++Index)
            emit Axis->itemAt(Index)->availableChanged();
    }
}

sMatrixCell cMatrixGrid::Cell(int Index) const
{
    const cIOGridCellBackend *Found = mCells.value(Index);
    return Found ? Found->Get() : sMatrixCell();
}

void cMatrixGrid::ShowCell(int Index, const sMatrixCell &Cell)
{
    cIOGridCellBackend *Shown = mCells.value(Index);
    if (!Shown || Shown->Get() == Cell)
        return;
    // Only the contents are assigned; the object stays, and so do the connections to it.
    static_cast<sMatrixCell &>(*Shown) = Cell;
    Shown->mIsFollowed = false;
    emit Shown->changed();
    emit cellChanged();
}

std::vector<cIOGridCellBackend *> cMatrixGrid::DisplayedCells(const QRect &Within) const
{
    std::vector<cIOGridCellBackend *> Displayed;
    std::ranges::copy_if(mCells, std::back_inserter(Displayed), [&](const cIOGridCellBackend *Cell) {
        const QPoint Position(Cell->column(), Cell->row());
        // The view may reach beyond the axes, and cells there are left out.
        return Cell->displayed() && Within.contains(Position) && Contains(Position);
    });
    return Displayed;
}

QObject *cMatrixGrid::cellAt(int Row, int Column) const
{
    const auto Found = std::ranges::find_if(
        mCells, [&](const cIOGridCellBackend *Cell) { return Cell->row() == Row && Cell->column() == Column; });
    return Found == mCells.end() ? nullptr : *Found;
}

void cMatrixGrid::setView(const QRect &View)
{
    if (View == mView)
        return;
    mView = View;
    emit viewChanged();
}

bool cMatrixGrid::clicked(int Row, int Column)
{
    // Nothing is switched here; the page fetches the picker by clickedGridSelection, and only for
    // a position inside the grid.
    if (OpensPicker())
        return Contains({Column, Row});
    Draw({{Column, Row}}, eClick);
    return false;
}

int cMatrixGrid::getLineColour(const QVector<int> &Rows, const QVector<int> &Columns) const
{
    return OutlineOf(LineOf(Rows, Columns));
}

QObject *cMatrixGrid::shiftLineClick(const QVector<int> &Rows, const QVector<int> &Columns)
{
    return Draw(LineOf(Rows, Columns), eLine);
}

int cMatrixGrid::getBoxColour(int MinRow, int MinColumn, int Rows, int Columns) const
{
    return OutlineOf(BoxOf(MinRow, MinColumn, Rows, Columns));
}

QObject *cMatrixGrid::shiftBoxClick(int MinRow, int MinColumn, int Rows, int Columns)
{
    return Draw(BoxOf(MinRow, MinColumn, Rows, Columns), eBox);
}

cMatrixGrid::eOutline cMatrixGrid::OutlineOf(const tPositions &Positions) const
{
    if (OpensPicker())
        return eOpensPicker;
    // A position outside the grid counts as off, so a line that reaches past the edge switches on,
    // even if its cells inside are all on.
    const bool AllOn = std::ranges::all_of(Positions, [this](QPoint At) { return valueAt(At.y(), At.x()); });
    return AllOn ? eSwitchesOff : eSwitchesOn;
}

QObject *cMatrixGrid::Draw(tPositions Positions, eGesture Gesture)
{
    // Decided before the outside positions are dropped, so that the result is the one
    // getLineColour or getBoxColour gave for the same positions.
    const eOutline Outline = OutlineOf(Positions);
    Positions.erase(std::remove_if(Positions.begin(), Positions.end(), [this](QPoint At) { return !Contains(At); }),
                    Positions.end());
    if (Outline == eOpensPicker)
        return Positions.isEmpty() ? nullptr : CreatePicker(Positions, Gesture);
    const bool On = Outline == eSwitchesOn;
    for (const QPoint At : std::as_const(Positions)) {
        // Of a box of four with three on, only the fourth reaches SetOn. The state is asked anew
        // each time, so a position that an earlier step has already brought along is skipped.
        if (IsOn(At.y(), At.x()) != On)
            SetOn(At.y(), At.x(), On);
    }
    return nullptr;
}
