/*
 * Keeps the ticks of one grid between two axes that are trees. mChecked has a state for each pair
 * of leaves, in the order of Leaves on both axes, which the constructor fills and ForEachState
 * relies on when it hands them out. A cell may belong to headings, so statusAt sums up a rectangle
 * of states and setStatusAt fills one.
 */
#include "SafesFilterBackend.h"

cSafesFilterBackend::cSafesFilterBackend(const QString &Label, const cCheckBoxGridAxisNode &Columns,
                                         const cCheckBoxGridAxisNode &Rows,
                                         const std::function<bool(int, int)> &IsChecked)
    : mLabel(Label), mColumns(Columns), mRows(Rows)
{
    mColumns.setParent(this);
    mRows.setParent(this);
    for (const auto &Row : mRows.Leaves()) {
        // Chars rather than bools, as statusAt needs them contiguous in memory. A leaf that stands
        // for a stereo pair takes the state of its first flag.
        std::vector<char> &States = mChecked.emplace_back();
        for (const auto &Column : mColumns.Leaves())
            States.push_back(IsChecked(Column.mIndex, Row.mIndex));
    }
    FollowAxes();
}

void cSafesFilterBackend::FollowAxes()
{
    using cAxis = cCheckBoxGridAxis;
    using cSelf = cSafesFilterBackend;
    // The nodes of mColumns are rows in their own model and columns here. Each begin must come
    // before its end, with the change between them, as Qt demands.
    connect(&mColumns, &cAxis::rowsAboutToBeInserted, this, &cSelf::beginInsertColumns);
    connect(&mColumns, &cAxis::rowsInserted, this, &cSelf::endInsertColumns);
    connect(&mColumns, &cAxis::rowsAboutToBeRemoved, this, &cSelf::beginRemoveColumns);
    connect(&mColumns, &cAxis::rowsRemoved, this, &cSelf::endRemoveColumns);
    connect(&mRows, &cAxis::rowsAboutToBeInserted, this, &cSelf::beginInsertRows);
    connect(&mRows, &cAxis::rowsInserted, this, &cSelf::endInsertRows);
    connect(&mRows, &cAxis::rowsAboutToBeRemoved, this, &cSelf::beginRemoveRows);
    connect(&mRows, &cAxis::rowsRemoved, this, &cSelf::endRemoveRows);
    for (const cAxis *Axis : {&mColumns, &mRows})
        connect(Axis, &cAxis::dataChanged, this, &cSelf::axisNodesTotalVisibleChanged);
}

void cSafesFilterBackend::ForEachState(const std::function<void(int, int, bool)> &Take) const
{
    auto States = mChecked.begin();
    for (const auto &Row : mRows.Leaves()) {
        auto State = (States++)->begin();
        for (const auto &Column : mColumns.Leaves()) {
            // Spreads one state over all flags behind two leaves. Two pairs give the offsets 0,0
            // then 1,0 then 0,1 then 1,1, column first.
            for (int Pair = 0; Pair < Column.mCount * Row.mCount; ++Pair)
                Take(Column.mIndex + Pair % Column.mCount, Row.mIndex + Pair / Column.mCount, *State);
            ++State;
        }
    }
}

int cSafesFilterBackend::statusAt(int X, int Y) const
{
    if (!mColumns.Has(X) || !mRows.Has(Y))
        return CELL_UNCHECKED;
    const auto Columns = mColumns.SpanAt(X);
    const auto Rows = mRows.SpanAt(Y);
    const auto Any = [&](bool Checked) {
        // The view has an explicit end, so a search for false finds zeros instead of stopping at
        // them.
        return std::any_of(mChecked.begin() + Rows.mFirst, mChecked.begin() + Rows.mEnd, [&](const auto &States) {
            return std::string_view(States.data() + Columns.mFirst, States.data() + Columns.mEnd).find(Checked) !=
                   std::string_view::npos;
        });
    };
    return !Any(false) ? CELL_CHECKED : Any(true) ? CELL_PARTIAL : CELL_UNCHECKED;
}

void cSafesFilterBackend::setStatusAt(int X, int Y, bool Checked)
{
    if (!mColumns.Has(X) || !mRows.Has(Y))
        return;
    const auto Columns = mColumns.SpanAt(X);
    const auto Rows = mRows.SpanAt(Y);
    std::for_each(mChecked.begin() + Rows.mFirst, mChecked.begin() + Rows.mEnd, [&](auto &States) {
        std::fill(States.begin() + Columns.mFirst, States.begin() + Columns.mEnd, Checked);
    });
    // Reports the whole table, since headings that contain the cell, or leaves below it, may look
    // different now.
    emit dataChanged(index(0, 0), index(rowCount() - 1, columnCount() - 1));
    emit rootCellStatusChanged();
}
